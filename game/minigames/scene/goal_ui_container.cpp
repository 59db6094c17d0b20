/*
 * Shows one goal's remaining amount and its completion. PrepareForLevel has to come first in a
 * level, since it clears the state that the other calls build on: a previous amount of 0 marks the
 * next number as the first one, and the completed flag lets GoalCompleted act once. Number and
 * picture are animated separately, the number through `countTween_`, the picture through tweens on
 * the thumbnail's object.
 */
#include "game/minigames/scene/goal_ui_container.h"

REGISTER_COMPONENT(GoalUIContainer);

void GoalUIContainer::PrepareForLevel() {
  object().SetActive(true);
  if (amountObject) amountObject->SetActive(true);
  if (checkmark) checkmark->SetActive(false);
  if (outline) outline->SetActive(true);
  if (thumbnail) {
    // A pulse or fade still running would go on writing over the scale and colour that are reset
    // below.
    Tweens::Cancel(thumbnail->object());
    thumbnail->color = {};
    thumbnail->object().SetLocalScale(Vec3(1));
  }
  goalCompleted_ = false;
  previousGoalAmount_ = 0;
  if (auto* popup = Get<Popup>()) {
    object().SetLocalScale(Vec3(0));
    Tweens::Call(*popup, popup->GetDelay(), [popup] { popup->ScaleUp(); });
  }
}

void GoalUIContainer::SetThumbnailSprite(const Asset<Sprite>& sprite) {
  if (thumbnail && !(thumbnail->sprite == sprite)) thumbnail->sprite = sprite;
}

void GoalUIContainer::SetAmountText(int amount) {
  // After PrepareForLevel an amount of 0 also ends here and leaves the text as it was.
  if (amount == previousGoalAmount_) return;
  const auto* popup = Get<Popup>();
  const bool isFirst = previousGoalAmount_ == 0;
  if (isFirst && goalAmountText) goalAmountText->Set("0");
  if (!isFirst) PulsateThumbnailOnce();
  Tweens::Cancel(countTween_);
  // A first amount of 12 counts from 0 to 12 once the popup's delay is over; a following 11 pulses
  // the picture and counts from 12 to 11. The start is the last amount asked for, even if the text
  // had not reached it yet.
  countTween_ = Tweens::Value(*this, static_cast<float>(std::exchange(previousGoalAmount_, amount)), static_cast<float>(amount),
                              SCORE_CHANGE_DURATION,
                              [this](float value) {
                                if (goalAmountText) goalAmountText->Set(std::to_string(static_cast<int>(value)));
                              })
                    .SetDelay(isFirst && popup ? popup->GetDelay() : 0)
                    .Id();
}

void GoalUIContainer::GoalCompleted() {
  if (std::exchange(goalCompleted_, true)) return;
  // Must precede the clearing of the text, or the count would write its number back.
  Tweens::Cancel(countTween_);
  if (amountObject) amountObject->SetActive(false);
  if (checkmark) checkmark->SetActive(true);
  if (goalAmountText) goalAmountText->Set("");
  PulsateThumbnailOnce([this] { FadeThumbnailOut(); });
  if (!particles.empty()) engine::Templates::Make(particles, &object());
  DisableOutline();
}

void GoalUIContainer::DisableOutline() {
  if (outline) outline->SetActive(false);
}

void GoalUIContainer::PulsateThumbnailOnce(std::function<void()> then) {
  if (!thumbnail) return;
  Object& picture = thumbnail->object();
  Tweens::Cancel(picture);
  // Both sizes are absolute, so a pulse that interrupts another still ends at scale 1.
  Tweens::Scale(picture, Vec3(1.3f), 0.2f).OnComplete([&picture, then = std::move(then)]() mutable {
    Tweens::Scale(picture, Vec3(1), 0.2f).OnComplete(std::move(then));
  });
}
void GoalUIContainer::FadeThumbnailOut() {
  if (thumbnail) Tweens::Alpha(thumbnail->object(), 0.6f, ANIM_DURATION);
}
