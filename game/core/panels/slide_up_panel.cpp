/*
 * Slides a panel between two heights, moveYPos_ and its negative, and holds the camera from the
 * start of a list drag until no pointer is down or the panel is hidden.
 */
#include "game/core/panels/slide_up_panel.h"

#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(SlideUpPanel).Operation("Show", &SlideUpPanel::Show).Operation("Hide", &SlideUpPanel::Hide);

void SlideUpPanel::OnCreated() {
  // Half the height for a pivot in the middle: 400 high at scale 1 gives 200 shown and -200
  // hidden.
  if (const engine::Rectangle* rectangle = object().Rectangle())
    moveYPos_ = (1 - rectangle->pivot.y) * rectangle->Local().Size().y * object().LocalScale().x;
  if (scrollRect) scrollRect->onDragStartAction.Add(*this, [this](PointerEvent&) { DisableCameraMovement(); });
}

void SlideUpPanel::OnFrame() {
  if (!engine::Pointer::IsDown()) ReleaseCamera();
}
void SlideUpPanel::ReleaseCamera() {
  // The flag keeps this from unlocking, in each idle frame, a camera that somebody else has
  // stopped.
  if (std::exchange(isUsingScrollRect_, false)) CameraMovementController::ChangeCanMoveState(true);
}

void SlideUpPanel::Show() {
  object().SetActive(true);
  SlideTo(moveYPos_);
}
void SlideUpPanel::Hide() {
  // Switched off after the slide, or the way down would not be seen.
  SlideTo(-moveYPos_, [this] { object().SetActive(false); });
}
void SlideUpPanel::SlideTo(float y, std::function<void()> then) {
  Tweens::Cancel(slideTweenId_);
  const engine::Rectangle* rectangle = object().Rectangle();
  if (!rectangle) return;
  slideTweenId_ = Tweens::MoveAnchored(object(), {rectangle->position.x, y}, duration).OnComplete(std::move(then)).Id();
}

void SlideUpPanel::DisableCameraMovement() {
  CameraMovementController::ChangeCanMoveState(false);
  isUsingScrollRect_ = true;
}
