/*
 * Dragging a list has to hold the camera still, and the camera has to come free again even when no
 * end of the drag is ever reported. The test calls the drag handlers of the list by hand and then
 * asks CameraMovementController. The screen lock and the panel both listen to that one list, so
 * the second half switches the lock off to see the panel work alone.
 */
#include "game/core/panels/slide_up_panel.h"
#include "game/core/view/camera_movement_controller.h"
#include "support/world.h"

using ListOrCamera = engine::World;

TEST_F(ListOrCamera, ListHiddenWhileItMovesGivesTheCameraBack) {
  Start();
  Object& panel = Object::Create("panel");
  panel.SetActive(false);
  auto& list = panel.Add<ScrollRectExtended>();
  auto& lock = panel.Add<ScrollRectScreenLockController>();
  lock.scrollRect = list;
  panel.Add<SlideUpPanel>().scrollRect = list;
  panel.Add<ScrollbarController>().scrollRect = list;  // wants to be the only one to hear of some things
  panel.SetActive(true);
  Frames();

  PointerEvent finger;
  list.OnPotentialDrag(finger);
  list.OnBeginDrag(finger);
  EXPECT_FALSE(CameraMovementController::CanMove());
  panel.SetActive(false);
  EXPECT_TRUE(CameraMovementController::CanMove());

  panel.SetActive(true);
  // From here on only the panel can hold the camera. No finger is really down, so a single frame
  // is enough for it to let go.
  lock.useScreenLock = false;
  list.OnBeginDrag(finger);
  EXPECT_FALSE(CameraMovementController::CanMove()) << "the panel does not hear of the drag";
  Frames();
  EXPECT_TRUE(CameraMovementController::CanMove()) << "no finger is down";
}
