/*
 * Lets bound events change a group's alpha and interactability, and can restore both when
 * disabled. Each change first makes sure that the starting values are recorded.
 */
#include "game/core/panels/canvas_group_modify.h"

#include "game/core/life/tween_animator.h"

REGISTER_COMPONENT(CanvasGroupModify)
    .Operation("ChangeInteractible", &CanvasGroupModify::ChangeInteractible)
    .Operation("ChangeAlpha", &CanvasGroupModify::ChangeAlpha);

void CanvasGroupModify::Initialize() {
  // Whichever call comes first records the values, so a change that arrives before OnCreated can't
  // be mistaken for the original state.
  if (std::exchange(initialized_, true)) return;
  canvas_ = Get<Group>();
  tweenAnimator_ = Get<TweenAnimator>();
  if (canvas_) initialAlpha_ = canvas_->alpha, initialInteractible_ = canvas_->interactable;
}
void CanvasGroupModify::ChangeInteractible(bool value) {
  Initialize();
  if (canvas_) canvas_->interactable = value;
}
void CanvasGroupModify::ChangeAlpha(float value) {
  Initialize();
  if (canvas_) canvas_->alpha = Clamp01(value);
}
void CanvasGroupModify::OnDisabled() {
  if (!resetValuesOnDisable) return;
  ChangeAlpha(initialAlpha_);
  ChangeInteractible(initialInteractible_);
  if (tweenAnimator_) tweenAnimator_->CancelTween();
}
