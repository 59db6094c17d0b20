/*
 * Gives buttons their press feel: a press springs the scale down and a release springs it back,
 * while a child object that catches the touches is scaled the opposite way. Interface buttons get
 * press and release from pointer events but load their scene from the Button's own click; world
 * buttons take all three from pointer events. Creation has to come first, because it measures the
 * rest scale that the later steps build on. Both kinds keep one tween id, so that a new animation
 * replaces the running one, and both halt pulsation until the release has finished.
 */
#include "game/core/button_on_click.h"

#include "game/core/camera_movement_controller.h"
#include "game/core/pulsate.h"
#include "game/core/scenes_management.h"
#include "game/core/sounds_controller.h"

REGISTER_COMPONENT(ButtonOnClick).Operation("OnClick", &ButtonOnClick::OnClick);
REGISTER_COMPONENT(WorldSpaceButton).Operation("OnClick", &WorldSpaceButton::OnClick);

namespace {

constexpr const char* kBoundsName = "Generated Click Bounds";

// Keeps the touch area as large as the button at rest. A scale that passes through 0 leaves it as it was.
void CounterScale(const Ref<Object>& bounds, Vec3 restScale, const Object& target) {
  // Only x is read, and the result goes to all three axes. With a rest scale of 1 and a button now
  // at 0.8 the bounds get 1.25, and 0.8 * 1.25 is 1 again. Near 0 the division would blow up,
  // hence the limit.
  const float now = target.LocalScale().x;
  if (bounds && std::abs(now) > 1e-4f) bounds->SetLocalScale(Vec3(restScale.x / now));
}

// Springs to a scale, also while the game is paused; `update` runs on every step.
int SpringScale(Object& target, Vec3 to, std::function<void(float)> update, std::function<void()> done) {
  return Tweens::Scale(target, to, ButtonOnClick::SCALE_DURATION).SetEase(Ease::Spring).SetUnscaled().OnUpdate(std::move(update)).OnComplete(std::move(done)).Id();
}

// Puts everything back at once, without an animation. The tween is cancelled first, or its next
// step would overwrite the scale set here.
void Rest(int tween, Object& target, Vec3 scale, const Ref<Object>& bounds) {
  Tweens::Cancel(tween);
  target.SetLocalScale(scale);
  if (bounds) bounds->SetLocalScale(Vec3(1));
}

}  // namespace

// --- interface buttons --------------------------------------------------------------------------

void ButtonOnClick::OnCreated() {
  btn_ = Get<Button>();
  if (btn_) btn_->onClick.Add(*this, [this] { OnClick(); });
  pulsate_ = Get<Pulsate>();
  // The order counts: the reduced scale is computed from the rest scale, so that has to be known
  // before SetReducedScaleSize runs.
  InitializeScale(ScaleTarget().LocalScale());
  CreateClickBounds();
  SetReducedScaleSize();
}

void ButtonOnClick::InitializeScale(Vec3 scale) {
  // The exchange returns the old flag, so a scale handed in before OnCreated wins over the one
  // measured there.
  if (!std::exchange(initializedScale_, true)) initialScale_ = scale;
}

void ButtonOnClick::SetReducedScaleSize() {
  const float percent = overrideScaleDownPercent ? scaleDownPercent : DEFAULT_SCALE_DOWN_PERCENT;
  // The default of 20 percent turns a rest scale of 1 into 0.8. The result is stored, so a changed
  // percentage has no effect until this is called again.
  reducedScale_ = initialScale_ * (1 - percent / 100);
}

void ButtonOnClick::CreateClickBounds() {
  if (useCustomClickBounds && customClickBounds) {
    clickBounds_ = customClickBounds;
    return;
  }
  const engine::Rectangle* own = object().Rectangle();
  // Without a rectangle there are no bounds; CounterScale then finds an empty reference and does
  // nothing.
  if (!own) return;
  Object& bounds = Object::Create(kBoundsName, &object());
  auto& rectangle = bounds.Add<engine::Rectangle>();
  rectangle.SetSize(useCustomClickBoundsSize ? customClickBoundsSize : own->Local().Size());
  bounds.Add<Text>();  // shows nothing and catches hits
  bounds.MoveToFirst();
  clickBounds_ = &bounds;
}

void ButtonOnClick::OnPointerDown(PointerEvent&) {
  // A Button that cannot interact neither sounds nor shrinks. An object without a Button reacts to
  // every press.
  if (btn_ && !btn_->CanInteract()) return;
  Sounds::SoundsController::PlayShot(CLICK_SOUND_NAME);
  AnimateScale(reducedScale_, false);
}
void ButtonOnClick::OnPointerUp(PointerEvent&) {
  if (!btn_ || btn_->CanInteract()) AnimateScale(initialScale_, true);
}

void ButtonOnClick::AnimateScale(Vec3 target, bool pulsateState) {
  if (!animateScale) return;
  Tweens::Cancel(tweenId_);
  // Taken per axis before the tween starts, and kept for its whole run. A button that pulsation
  // has just grown to 1.1 keeps a touch area of 1.1 while it shrinks; on release from 0.8 the rest
  // scale of 1 is the larger one.
  const Vec3 rest = glm::max(ScaleTarget().LocalScale(), initialScale_);
  // Pulsation halts before the tween starts, so that the two do not both write the scale, and goes
  // on only when the tween back has completed.
  if (!pulsateState) SetPulsateState(false);
  tweenId_ = SpringScale(ScaleTarget(), target, [this, rest](float) { CounterScaleClickBounds(rest); }, [this, pulsateState] {
    if (pulsateState) SetPulsateState(true);
  });
}
void ButtonOnClick::CounterScaleClickBounds(Vec3 counterScaleTarget) { CounterScale(clickBounds_, counterScaleTarget, ScaleTarget()); }

void ButtonOnClick::SetPulsateState(bool active) {
  if (!pulsate_) return;
  if (active) pulsate_->UnpausePulsate();
  else pulsate_->PausePulsate();
}

void ButtonOnClick::OnDisabled() {
  Rest(tweenId_, ScaleTarget(), initialScale_, clickBounds_);
  // A button disabled in mid-press does not get to the end of its release tween, so pulsation is
  // resumed here.
  SetPulsateState(true);
}

void ButtonOnClick::OnClick() {
  if (!loadScene) return;
  if (auto* scenes = ScenesManagement::instance.get()) {
    if (!scenes->IsFading()) scenes->LoadScene(scene, true);  // a switch that the curtain drops would still be counted
    return;
  }
  engine::Log::Error(Format("Cannot load new scene ({0}), as {1} instance is not found in current active scene", EnumName(scene), "ScenesManagement"));
}

// --- world buttons ------------------------------------------------------------------------------

void WorldSpaceButton::OnCreated() {
  // The current scale counts as the rest scale, so nothing may have shrunk or grown the target
  // before this.
  initialScale_ = ScaleTarget().LocalScale();
  pulsate_ = Get<Pulsate>();
  const Collider* own = Get<Collider>();
  if (!own) return;
  Object& bounds = Object::Create(std::string(kBoundsName) + " (" + Name() + ")", &object());
  // The child sits exactly on its parent, so the centre and size copied from the parent's box
  // describe the same space.
  bounds.SetLocalPosition(Vec3(0));
  bounds.SetLayer(object().Layer());
  auto& box = bounds.Add<Collider>();
  box.center = own->center, box.size = own->size, box.trigger = own->trigger;
  clickBounds_ = &bounds;
}

void WorldSpaceButton::OnPointerClick(PointerEvent&) {
  // While this flag is set, a click is dropped before the sound and the event. The press and
  // release animations do not ask for it.
  if (CameraMovementController::cameraListening) return;
  Sounds::SoundsController::Play(ButtonOnClick::CLICK_SOUND_NAME);
  OnClick();
}
void WorldSpaceButton::OnPointerDown(PointerEvent&) {
  // Worked out at every press, so a changed percentage counts from the next one, unlike in
  // ButtonOnClick.
  const float percent = overrideScaleDownPercent ? scaleDownPercent : ButtonOnClick::DEFAULT_SCALE_DOWN_PERCENT;
  AnimateScale(initialScale_ * (1 - percent / 100), false);
}
void WorldSpaceButton::OnPointerUp(PointerEvent&) { AnimateScale(initialScale_, true); }

void WorldSpaceButton::AnimateScale(Vec3 target, bool pulsateState) {
  if (!animateScale) return;
  Tweens::Cancel(tweenId_);
  const Vec3 rest = glm::max(ScaleTarget().LocalScale(), initialScale_);
  if (!pulsateState) SetPulsateState(false);
  tweenId_ = SpringScale(ScaleTarget(), target, [this, rest](float) { CounterScaleClickBounds(rest); }, [this, pulsateState] {
    if (pulsateState) SetPulsateState(true);
  });
}
void WorldSpaceButton::CounterScaleClickBounds(Vec3 counterScaleTarget) { CounterScale(clickBounds_, counterScaleTarget, ScaleTarget()); }
void WorldSpaceButton::SetPulsateState(bool active) {
  if (!pulsate_) return;
  // Here pulsation is stopped and started, where ButtonOnClick pauses and resumes it.
  if (active) pulsate_->StartPulsate(true);
  else pulsate_->StopPulsate();
}
void WorldSpaceButton::OnDisabled() { Rest(tweenId_, ScaleTarget(), initialScale_, clickBounds_); }
