/*
 * Builds a number from one image per character, kept as children and reused from one number to the
 * next. Show sets it at once, and CountUpTo rewrites it as a tween passes whole numbers. Both fix
 * the width from the final amount first, and Write then lays the characters out around the middle.
 */
#include "game/minigames/scene/gold_number.h"

REGISTER_COMPONENT(GoldNumber);

Image& GoldNumber::Digit(std::size_t index) {
  // A child's index is its place in the text. Write asks in rising order, so a missing digit
  // always becomes the next child.
  if (static_cast<int>(index) < object().ChildCount()) return *object().Child(static_cast<int>(index)).Get<Image>();
  Object& made = Object::Create(Format("Digit {0}", static_cast<int>(index)), &object());
  made.Add<engine::Rectangle>().SetSize({height * 80 / 104, height});
  Image& image = made.Add<Image>();
  image.catchesHits = false;
  return image;
}

void GoldNumber::Show(int amount) {
  if (amount > 0) TakeWidthOf(amount);
  Write(amount);
}
// So that the whole can be centred with what stands beside it.
void GoldNumber::TakeWidthOf(int amount) {
  const float signs = static_cast<float>(std::to_string(amount).size() + 1);
  // For 45 at the default sizes there are three characters: 80 for one digit plus two steps of
  // 62.4 make 204.8.
  object().Rectangle()->SetSize({height * (80.0f / 104 + spacing * (signs - 1)), height});
}

void GoldNumber::Write(int amount) {
  value = amount;
  const std::string text = amount > 0 ? "+" + std::to_string(amount) : "";
  // "+45" has a step of 62.4, so its characters stand at -62.4, 0 and 62.4. An empty text makes
  // `first` meaningless, but then the loop does not run.
  const float step = height * spacing, first = -step * static_cast<float>(text.size() - 1) / 2;
  for (std::size_t i = 0; i < text.size(); ++i) {
    Image& digit = Digit(i);
    digit.sprite = Asset<Sprite>(std::string("match2/end-screens:number-") + (text[i] == '+' ? "plus" : std::string(1, text[i])));
    digit.object().Rectangle()->SetPosition({first + step * static_cast<float>(i), 0});
  }
  // Surplus digits of a longer number are hidden and wait for reuse.
  for (int i = 0; i < object().ChildCount(); ++i) object().Child(i).SetActive(i < static_cast<int>(text.size()));
}

void GoldNumber::CountUpTo(int amount, float seconds) {
  // Taken from the final amount, so the width does not jump when the count gains a digit.
  if (amount > 0) TakeWidthOf(amount);
  Tweens::Value(*this, 0.0f, static_cast<float>(amount), seconds, [this](float now) {
    if (static_cast<int>(now) != value) Write(static_cast<int>(now));
  }).SetEase(Ease::OutQuad);
}

void PulsateOnce(Object& object, float factor, float seconds) {
  // A call in mid-swell would take the swollen scale for the rest scale, and the object would stay
  // too big.
  if (Tweens::IsRunning(object)) return;
  const Vec3 rest = object.LocalScale();
  Tweens::Scale(object, rest * factor, seconds / 2).OnComplete([&object, rest, seconds] { Tweens::Scale(object, rest, seconds / 2); });
}
