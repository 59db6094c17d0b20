/*
 * Gives buttons their press feel and carries out their clicks. A press tweens the scale target
 * down and a release tweens it back, while the touch area is scaled the opposite way on each
 * update. The pulsation is held from the press until the release tween completes, and each
 * subclass decides how it is held. OnCreated has to record the rest scale first, since the
 * shrinking, the springing back and the reset on disable all start from it.
 */
#include "game/core/panels/button_on_click.h"

#include "game/core/life/pulsate.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(ButtonOnClick).Operation("OnClick", &ButtonOnClick::OnClick);
REGISTER_COMPONENT(WorldSpaceButton).Operation("OnClick", &WorldSpaceButton::OnClick);

namespace {
constexpr const char* kBoundsName = "Generated Click Bounds";
}

// --- the common feel ----------------------------------------------------------------------------

void SpringyButton::OnPointerDown(PointerEvent&) {
  // At the default of 20 percent a button that rests at scale 1.5 shrinks to 1.5 * 0.8 = 1.2.
  const float percent = overrideScaleDownPercent ? scaleDownPercent : DEFAULT_SCALE_DOWN_PERCENT;
  pressed_ = true;
  AnimateScale(initialScale_ * (1 - percent / 100), false);
}
// Also when the press itself has made the button inert.
void SpringyButton::OnPointerUp(PointerEvent&) {
  // A release whose press was refused finds the flag unset and starts no tween.
  if (std::exchange(pressed_, false)) AnimateScale(initialScale_, true);
}

void SpringyButton::AnimateScale(Vec3 target, bool pulsateState) {
  if (!animateScale) return;
  Tweens::Cancel(tweenId_);
  // A release that starts at scale 0.8 still counts from the rest scale of 1; a press during an
  // overshoot to 1.1 counts from 1.1.
  const Vec3 rest = glm::max(ScaleTarget().LocalScale(), initialScale_);
  if (!pulsateState) SetPulsateState(false);
  tweenId_ = Tweens::Scale(ScaleTarget(), target, SCALE_DURATION)
                 .SetEase(Ease::Spring)
                 .SetUnscaled()
                 .OnUpdate([this, rest](float) { CounterScaleClickBounds(rest); })
                 .OnComplete([this, pulsateState] {
                   if (pulsateState) SetPulsateState(true);
                 })
                 .Id();
}

// A scale that passes through 0 leaves the touch area as it was.
void SpringyButton::CounterScaleClickBounds(Vec3 counterScaleTarget) {
  // At scale 0.8 with a rest of 1 a child gets 1 / 0.8 = 1.25, and 0.8 * 1.25 keeps the area at
  // full size. The x axis stands for all three.
  const float now = ScaleTarget().LocalScale().x;
  if (clickBounds_ && std::abs(now) > 1e-4f) clickBounds_->SetLocalScale(Vec3(counterScaleTarget.x / now));
}

void SpringyButton::OnDisabled() {
  // The cancelled tween can't bring the scale back any more, so it is set directly below.
  Tweens::Cancel(tweenId_);
  pressed_ = false;
  ScaleTarget().SetLocalScale(initialScale_);
  if (clickBounds_) clickBounds_->SetLocalScale(Vec3(1));
}

// --- interface buttons --------------------------------------------------------------------------

void ButtonOnClick::OnCreated() {
  btn_ = Get<Button>();
  if (btn_) btn_->onClick.Add(*this, [this] { OnClick(); });
  pulsate_ = Get<Pulsate>();
  // Has to come before the rest scale is read, or the scale of an ignored target would be
  // recorded.
  if (!overrideScaleTarget) scaleTarget = nullptr;
  InitializeScale(ScaleTarget().LocalScale());
  CreateClickBounds();
}

void ButtonOnClick::InitializeScale(Vec3 scale) {
  if (!std::exchange(initializedScale_, true)) initialScale_ = scale;
}

void ButtonOnClick::CreateClickBounds() {
  if (useCustomClickBounds && customClickBounds) {
    clickBounds_ = customClickBounds;
    return;
  }
  // Without a rectangle no touch area is made, and the counter-scaling then has nothing to do.
  if (!object().Rectangle()) return;
  Object& bounds = Object::Create(kBoundsName, &object());
  auto& rectangle = bounds.Add<engine::Rectangle>();
  if (useCustomClickBoundsSize) rectangle.SetSize(customClickBoundsSize);
  else rectangle.SetAnchors({0, 0}, {1, 1}), rectangle.SetOffsets({0, 0}, {0, 0});  // a layout may size the button later
  bounds.Add<Text>();                                                               // shows nothing and catches hits
  bounds.MoveToFirst();
  clickBounds_ = &bounds;
}

void ButtonOnClick::OnPointerDown(PointerEvent& event) {
  if (btn_ && !btn_->CanInteract()) return;
  Sounds::SoundsController::PlayShot(CLICK_SOUND_NAME);
  ShowPressed(true);
  SpringyButton::OnPointerDown(event);
}
void ButtonOnClick::OnPointerUp(PointerEvent& event) {
  ShowPressed(false);
  SpringyButton::OnPointerUp(event);
}

void ButtonOnClick::ShowPressed(bool pressed) {
  Image* picture = pressedSprite.Name().empty() ? nullptr : Get<Image>();
  // The picture's own sprite stays unchanged; an empty override lets it show again.
  if (picture) picture->overrideSprite = pressed ? pressedSprite : Asset<Sprite>();
}

void ButtonOnClick::SetPulsateState(bool active) {
  if (!pulsate_) return;
  if (active) pulsate_->UnpausePulsate();
  else pulsate_->PausePulsate();
}

void ButtonOnClick::OnDisabled() {
  SpringyButton::OnDisabled();
  ShowPressed(false);
  // A release tween that was cancelled above won't resume the pulsation, so without this it would
  // still be paused when the button comes back.
  SetPulsateState(true);
}

void ButtonOnClick::OnClick() {
  // A switch that the curtain drops would still be counted.
  if (loadScene && !ScenesManagement::instance->IsFading()) ScenesManagement::instance->LoadScene(scene, true);
}

// --- world buttons ------------------------------------------------------------------------------

void WorldSpaceButton::OnCreated() {
  initialScale_ = ScaleTarget().LocalScale();
  pulsate_ = Get<Pulsate>();
  const Collider* own = Get<Collider>();
  if (!own) return;
  Object& bounds = Object::Create(std::string(kBoundsName) + " (" + Name() + ")", &object());
  bounds.SetLocalPosition(Vec3(0));
  bounds.SetLayer(object().Layer());
  auto& box = bounds.Add<Collider>();
  // The same box on a child at the origin covers the same space, but can be scaled against the
  // button's shrinking.
  box.center = own->center, box.size = own->size, box.trigger = own->trigger;
  clickBounds_ = &bounds;
}

void WorldSpaceButton::OnPointerClick(PointerEvent&) {
  Sounds::SoundsController::Play(CLICK_SOUND_NAME);
  OnClick();
}

void WorldSpaceButton::SetPulsateState(bool active) {
  if (!pulsate_) return;
  if (active) pulsate_->StartPulsate(true);
  else pulsate_->StopPulsate();
}
