/*
 * Scales an element between nothing and the size it had at creation. ScaleUp and ScaleDown wait
 * for the delay, then AnimateScale runs the tween and onFinishScale tells its end in both
 * directions.
 */
#include "game/core/panels/popup.h"

#include "game/core/panels/button_on_click.h"

REGISTER_COMPONENT(Popup).Operation("ScaleUp", &Popup::ScaleUp).Operation("ScaleDown", &Popup::ScaleDown);

void Popup::OnCreated() {
  initialScale_ = object().LocalScale();
  if (auto* button = Get<ButtonOnClick>()) button->InitializeScale(initialScale_);
}
void Popup::OnFirstRun() {
  if (setZeroScaleOnce) object().SetLocalScale(Vec3(0));
}
void Popup::OnEnabled() {
  if (autoStart) ScaleUp();
}
void Popup::OnDisabled() {
  CancelScale();
  setZeroScaleOnce = false;
}
void Popup::ScaleUp() {
  // With setZeroScaleOnce the zero comes from OnFirstRun instead, until OnDisabled clears the
  // flag.
  if (!setZeroScaleOnce) object().SetLocalScale(Vec3(0));
  tweenId_ = Tweens::Call(*this, delay, [this] { AnimateScale(initialScale_); }).SetUnscaled().Id();
}
void Popup::ScaleDown() {
  tweenId_ = Tweens::Call(*this, delay, [this] { AnimateScale(Vec3(0)); }).SetUnscaled().Id();
}
void Popup::AnimateScale(Vec3 target) {
  // Replaces the id of the delayed call, so CancelScale reaches whichever of the two is under way.
  tweenId_ =
      Tweens::Scale(object(), target, scaleDuration).SetEase(Ease::Spring).SetUnscaled().OnComplete([this] { onFinishScale(); }).Id();
}
