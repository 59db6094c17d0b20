/*
 * Presents a button by letting introductionButton grow, fly to the place of finalUIButton and give
 * way to it. StartIntroductionSequence hides the parts and waits for a turn; from then on
 * IntroduceButton, Fly and Arrive follow one another through the callbacks of their tweens. Arrive
 * leaves the real button raised and waiting for a tap. Whatever stage was reached, OnDisabled
 * gives back what was borrowed: the hidden button, its extra canvas, the open fold and the place
 * in the panel list.
 */
#include "game/core/panels/button_introduction_panel.h"

#include "game/core/life/pulsate.h"
#include "game/core/panels/folding_button.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/turns.h"
#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(ButtonIntroductionPanel).Operation("Close", &ButtonIntroductionPanel::Close);

namespace {

constexpr int kAboveTheShade = 1;  // canvas orders, counted from the panel's own

// On the screen, in pixels.
float Width(const Object& element) { return element.Rectangle() ? element.Rectangle()->Local().Size().x * element.WorldScale().x : 0; }

}  // namespace

void ButtonIntroductionPanel::StartIntroductionSequence(std::function<void()> onBegin) {
  // A panel that is already active turns a second start down, and that call's onBegin is dropped.
  if (!finalUIButton || !introductionButton || object().IsActiveInHierarchy()) return;
  onBegin_ = std::move(onBegin);
  object().SetActive(true);
  finalUIButton->SetActive(true);
  ShowButton(false);
  for (const Ref<Object>& part : {introductionButton, closeButton, trail, pointer}) SetActive(part, false);
  if (shade) shade->alpha = 0, shade->object().SetActive(false);
  StartRoutine(TakeTurn());
}

Routine ButtonIntroductionPanel::TakeTurn() {
  // Nothing outside the panel is told before the turn comes: the panel list, onBegin and
  // PlaceAllObjects all wait for it.
  co_await Turns::Of(*this, Turns::Introduction);
  if (PanelsController::instance) PanelsController::instance->AddPanelToList(object());  // the world waits
  if (onBegin_) onBegin_();
  GameManager::instance->PlaceAllObjects();
  if (shade) shade->object().SetActive(true);
  co_await Seconds(INITIAL_DELAY);
  IntroduceButton();
}

void ButtonIntroductionPanel::IntroduceButton() {
  if (shade) Tweens::GroupAlpha(shade->object(), 1, SCALE_IN_DURATION);
  if (fold) fold->HoldOpen(true);
  introductionButton->SetActive(true);
  if (light) light->SetPosition(introductionButton->Position());
  // Must be read before ScaleIn sets the scale to zero. FlyTo measures against this scale, and
  // Arrive puts both values back.
  restPlace_ = introductionButton->LocalPosition(), restScale_ = introductionButton->LocalScale();
  ScaleIn(*introductionButton, [this] {
    if (introductionButton->Parent()) Burst(*introductionButton->Parent(), introductionButton->Position());
    Tweens::Call(*this, beamDuration, [this] { Fly(); });
  });
}

void ButtonIntroductionPanel::Fly() {
  flownFrom_ = introductionButton->Position();
  SetActive(trail, true);
  // Put out first, because FlyTo passes over steps that are already active.
  for (int i = 0; trail && i < trail->ChildCount(); ++i) trail->Child(i).SetActive(false);
  Tweens::Value(*this, 0.0f, 1.0f, FLY_DURATION, [this](float part) { FlyTo(part); }).SetEase(Ease::InOutSine).OnComplete([this] {
    Arrive();
  });
}

// The steps lie on the same way, on its second half; each lights up when it is passed.
void ButtonIntroductionPanel::FlyTo(float part) {
  if (!finalUIButton || !introductionButton) return;
  const Vec3 to = finalUIButton->Position();
  // The bow is a parabola: nothing at both ends, its full height at 0.5 and three quarters of it
  // at 0.25. The panel's scale turns it into world units.
  const auto way = [&](float at) { return Lerp(flownFrom_, to, at) + Vec3(0, 4 * at * (1 - at) * bow * object().WorldScale().y, 0); };
  introductionButton->SetPosition(way(part));
  if (light) light->SetPosition(way(part)), light->SetLocalScale(Vec3(Lerp(1.0f, 0.55f, part)));
  // Its width at rest scale, worked out afresh although the scale changes in flight: 100 wide at
  // scale 0.5 with rest scale 1 gives 200. If the real button is 100 wide, the factor then runs
  // from 1 to 0.5.
  const float whole = Width(*introductionButton) / std::max(introductionButton->LocalScale().x, 1e-4f) * restScale_.x;
  introductionButton->SetLocalScale(restScale_ * Lerp(1.0f, whole > 0 ? Width(*finalUIButton) / whole : 1, part));
  for (int i = 0; trail && i < trail->ChildCount(); ++i) {
    // Four steps light up at 0.46, 0.58, 0.70 and 0.82. The lower limit of 1 keeps a single step
    // from dividing by zero.
    const float at = Lerp(0.46f, 0.82f, static_cast<float>(i) / static_cast<float>(std::max(trail->ChildCount() - 1, 1)));
    if (part < at || trail->Child(i).IsActive()) continue;
    trail->Child(i).SetPosition(way(at));
    trail->Child(i).SetActive(true);
  }
}

void ButtonIntroductionPanel::Arrive() {
  introductionButton->SetActive(false);
  // Put back while it is out of sight, so that the next run reads the same rest values.
  introductionButton->SetLocalPosition(restPlace_), introductionButton->SetLocalScale(restScale_);
  if (!finalUIButton) return Close();
  ShowButton(true);
  RaiseButton();
  Burst(*finalUIButton, finalUIButton->Position());
  const Vec3 rest = finalUIButton->LocalScale();
  // PULSATE_SCALE_DURATION serves as a size factor here, not as a time. Pulsate starts only once
  // the button is back at rest.
  Tweens::Scale(*finalUIButton, rest * PULSATE_SCALE_DURATION, PULSATE_DURATION / 2).OnComplete([this, rest] {
    Tweens::Scale(*finalUIButton, rest, PULSATE_DURATION / 2).OnComplete([this] {
      if (auto* pulse = finalUIButton->Get<Pulsate>()) pulse->StartPulsate(true);
    });
  });
  if (auto* button = finalUIButton->Get<Button>()) tapped_ = button->onClick.Add(*this, [this] { Close(); });
  PointAtButton();
  if (closeButton) {
    closeButton->SetActive(true);
    ScaleIn(*closeButton);
  }
}

// The hand lies towards the middle of the screen.
void ButtonIntroductionPanel::PointAtButton() {
  if (!pointer) return;
  // The width in pixels is brought into the panel's units and divided by pointerSize: 300 pixels
  // at panel scale 1.5 with pointerSize 100 gives scale 2.
  const float size = Width(*finalUIButton) / object().WorldScale().x / pointerSize;
  const bool left = finalUIButton->Position().x < engine::Screen::Size().x / 2;
  pointer->SetPosition(finalUIButton->Position());
  pointer->SetLocalScale({left ? -size : size, size, 1});
  pointer->SetActive(true);
}

// Hides through a Group rather than by deactivating, so the button stays active as the goal of the
// flight. Hits go off with the alpha, or an unseen button could be tapped.
void ButtonIntroductionPanel::ShowButton(bool show) {
  if (!finalUIButton) return;
  auto* group = finalUIButton->Get<Group>();
  if (!group) group = &finalUIButton->Add<Group>();
  group->alpha = show ? 1 : 0;
  group->interactable = group->catchesHits = show;
}

void ButtonIntroductionPanel::RaiseButton() {
  const auto* own = object().GetInParents<engine::Canvas>();
  // A second canvas is never added while one is held. Without a canvas above the panel there is no
  // order to count from.
  if (raised_ || !own) return;
  raised_ = &finalUIButton->Add<engine::Canvas>();
  raised_->order = own->order + kAboveTheShade;
}
void ButtonIntroductionPanel::LowerButton() {
  if (raised_) Object::Destroy(*raised_);
  raised_ = nullptr;
}

void ButtonIntroductionPanel::ScaleIn(Object& target, std::function<void()> then) {
  // The present scale is taken as the final one, so a call during an earlier growth would settle
  // on too small a size.
  const Vec3 rest = target.LocalScale();
  target.SetLocalScale(Vec3(0));
  Tweens::Scale(target, rest, SCALE_IN_DURATION).OnComplete(std::move(then));
}

void ButtonIntroductionPanel::Burst(Object& parent, Vec3 place) {
  if (starsParticles.empty()) return;
  if (Object* stars = engine::Templates::Make(starsParticles, &parent)) stars->SetPosition(place);
}

// May come before Arrive, when the button is still hidden and not yet raised, so each step here
// must also work on an unfinished run.
void ButtonIntroductionPanel::OnDisabled() {
  LowerButton();
  ShowButton(true);
  if (finalUIButton)
    if (auto* button = finalUIButton->Get<Button>()) button->onClick.Remove(std::exchange(tapped_, 0));
  if (fold) fold->HoldOpen(false);
  if (PanelsController::instance) PanelsController::instance->RemovePanelFromList(object());
}
