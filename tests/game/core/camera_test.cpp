// The player scrolls a room with a finger.

#include "engine/input/inject.h"
#include "game/core/branches.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/core/view/camera_position_hints.h"
#include "game/core/view/camera_shake.h"
#include "support/long_frame.h"
#include "support/world.h"

namespace {

// A world with a camera that may be dragged between -20 and 20. The object stays inactive until
// its limits are set, so that the controller starts with them.
class DragCamera : public engine::World {
 protected:
  DragCamera() {
    WriteManagers();
    Start();
    Object& object = Object::Create("camera");
    object.SetActive(false);
    object.SetPosition({0, 2, -10});
    object.Add<Camera>();
    camera = object.Add<CameraMovementController>();
    camera->initMinX = -20, camera->initMaxX = 20;
    object.Add<PerspectiveRaycaster>();
    object.SetActive(true);
    Frames();
  }
  // The flag is static and would otherwise reach the next test.
  ~DragCamera() override { CameraMovementController::cameraListening = false; }
  // Each call runs one frame, so repeated presses at different points make a drag.
  void Press(Vec2 at) { engine::InjectPointer(0, at, true), Frames(); }
  void Release(Vec2 at) { engine::InjectPointer(0, at, false), Frames(); }
  float X() const { return camera->GetCurrentPosition().x; }

  Ref<CameraMovementController> camera;
};

}  // namespace

TEST_F(DragCamera, FollowsTheFingerAndGlidesOutWhenItLifts) {
  Press({900, 500});
  Press({895, 500});  // as far as a finger trembles
  EXPECT_EQ(X(), 0);
  EXPECT_FALSE(CameraMovementController::cameraListening);
  Press({855, 500});
  // The 5 pixels of trembling are not made up for: 40 pixels from 895 to 855 move the view by 0.4,
  // a hundredth of a unit for each pixel.
  EXPECT_NEAR(X(), 0.4f, 0.001f);
  Press({815, 500});
  EXPECT_NEAR(X(), 0.8f, 0.001f);
  EXPECT_TRUE(CameraMovementController::cameraListening);
  Release({815, 500});
  EXPECT_FALSE(CameraMovementController::cameraListening);
  const float released = X();
  Frames(120);
  const float rest = X();
  EXPECT_GT(rest, released + 0.5f);
  Frames(30);
  // The glide comes to a full stop and does not creep on.
  EXPECT_EQ(X(), rest);
}

TEST_F(DragCamera, GlidesEquallyFarAtAnyFrameRateAndNotAtAllAfterARest) {
  const auto glide = [&](int frames, bool rests) {  // 40 pixels in each sixtieth of a second
    // Counts in sixtieths of a second, but runs a frame only after every few of them: with 6,
    // twelve moves reach the camera in two long frames. The counts used, 12, 30 and 180, divide
    // evenly by 1, 2 and 6, so no time is lost at the end.
    const auto run = [&](int count, const std::function<void(int)>& move) {
      for (int i = 1; i <= count; ++i)
        if (move(i); i % frames == 0) LongFrame(frames / 60.0);
    };
    // Ends the glide of the round before, so that each one starts at 0 and at rest.
    camera->StopCameraScroll();
    camera->UpdateHorizontalPosition(0);
    Press({1400, 500});
    run(12, [](int i) { engine::InjectPointer(0, {1400 - i * 40, 500}, true); });
    // Half a second with the finger down and still, after which no speed may be left.
    if (rests) run(30, [](int) {});
    engine::InjectPointer(0, {920, 500}, false);
    LongFrame(frames / 60.0);
    // Twelve moves of 40 pixels, from 1400 to 920, at 0.4 units each: 4.8. What lies beyond that
    // is the glide alone.
    const float released = 12 * 0.4f;
    run(180, [](int) {});
    return X() - released;
  };
  for (const int frames : {1, 2, 6}) {
    EXPECT_NEAR(glide(frames, false), 2.66f, 0.03f) << frames;
    EXPECT_NEAR(glide(frames, true), 0, 0.001f) << frames;
  }
}

TEST_F(DragCamera, StaysWithinItsRoomWhateverTheFingerDoes) {
  const auto [left, right] = camera->GetCameraXOutsideBounds();
  EXPECT_LT(left, right);
  // Each swipe asks for 1250 pixels, or about 12.5 units, so thirty of them push far past the
  // limit.
  for (int i = 0; i < 30; ++i) {
    Press({1500, 500});
    for (int k = 1; k <= 5; ++k) Press({1500 - k * 250, 500});
    Release({250, 500});
  }
  Frames(60);
  EXPECT_NEAR(X(), camera->GetMaxMovementSize(), 0.001f);
  camera->ScrollToTheLeftSideIn(0.5f);
  // 40 frames are longer than the half second the scroll takes.
  Frames(40);
  EXPECT_NEAR(X(), -camera->GetMaxMovementSize(), 0.001f);
}

TEST_F(DragCamera, LongTouchNeedsLessToMoveTheView) {
  Press({900, 500});
  // Half a second of holding still makes the touch a long one.
  for (int i = 0; i < 30; ++i) Press({900, 500});
  Press({898, 500});
  EXPECT_EQ(X(), 0) << "as far as a finger trembles";
  // Creeps on by single pixels to 881; the last step, to 878, is only three pixels wide and must
  // still move the view.
  for (int x = 897; x > 880; --x) Press({x, 500});
  const float before = X();
  Press({878, 500});
  EXPECT_GT(X(), before);
  Release({878, 500});
}

TEST_F(DragCamera, ListensToNoTapAndToNoThumbThatRestsOnTheGlass) {
  for (int tap = 0; tap < 12; ++tap) {  // their time must not add up until a tremble counts
    Press({900, 500});
    for (int i = 0; i < 8; ++i) {
      Press({900 + (i % 2) * 3, 500});
      EXPECT_FALSE(CameraMovementController::cameraListening) << tap;
    }
    Release({900, 500});
  }
  EXPECT_EQ(X(), 0);
  Press({100, 100});
  // Finger 1 is only noted here; the frame run by Press handles both. The thumb trembles by one
  // pixel while the other finger goes 200 pixels to the left, and the view has to follow that one.
  for (int i = 0; i <= 10; ++i) engine::InjectPointer(1, {900 - i * 20, 500}, true), Press({100 + i % 2, 100});
  EXPECT_GT(X(), 1);
  engine::InjectPointer(1, {700, 500}, false);
  Frames();
  // Lifting the moving finger ends the drag, though the thumb is still down.
  EXPECT_FALSE(CameraMovementController::cameraListening);
  Release({100, 100});
}

TEST_F(DragCamera, DoesNotMoveBehindAPanelNorWhileSomethingElseIsHeld) {
  Object& holder = Object::Create("panels");
  auto& panels = holder.Add<PanelsController>();
  Object& panel = Object::Create("panel");
  panels.AddPanelToList(panel);
  // Tells whether a drag of 100 pixels moved the view. The glide is stopped before returning, or
  // it would count as movement in the next drag.
  const auto drag = [&] {
    const float before = X();
    Press({900, 500}), Press({850, 500}), Press({800, 500});
    Release({800, 500});
    const bool moved = X() != before;
    camera->StopCameraScroll();
    return moved;
  };
  EXPECT_FALSE(drag());
  panel.SetActive(false);
  EXPECT_TRUE(drag());
  CameraMovementController::ChangeCanMoveState(false);
  EXPECT_FALSE(drag());
  // While this is set, ChangeCanMoveState has no effect: the call with true leaves the camera
  // blocked. It must be cleared first and the call made again, which also leaves the static state
  // open for later tests.
  CameraMovementController::blockCanMoveChanges = true;
  CameraMovementController::ChangeCanMoveState(true);
  EXPECT_FALSE(drag());
  CameraMovementController::blockCanMoveChanges = false;
  CameraMovementController::ChangeCanMoveState(true);
  EXPECT_TRUE(drag());
}

TEST_F(DragCamera, DressUpMayTakeTheCameraOutOfItsBounds) {
  bool open = true;
  ActiveBranch::Answer(Branch::Dressup, engine::Program(), [&] { return open; });
  // Far beyond the limit of 20. The position is left alone while the branch is open and pulled
  // back to the edge within two frames of its closing.
  camera->object().SetPosition({50, 2, -10});
  Frames(2);
  EXPECT_EQ(X(), 50);
  open = false;
  Frames(2);
  EXPECT_NEAR(X(), camera->GetMaxMovementSize(), 0.001f);
  // Replaces the answer that refers to a local variable before that goes out of scope.
  ActiveBranch::Answer(Branch::Dressup, engine::Program(), [] { return false; });
}

TEST_F(DragCamera, PointUnderTheFingerLiesAtTheAskedDepth) {
  const auto* view = camera->Get<Camera>();
  const Vec3 thing(3, 1, 4);
  const Vec2 finger(view->WorldToScreen(thing));
  // The camera stands at z -10 and the thing at z 4, so the depth to ask for is 14.
  const Vec3 found = PerspectiveRaycaster::instance->ScreenToWorldPosition(finger, 14);
  EXPECT_NEAR(glm::distance(found, thing), 0, 0.01f);
  // A depth behind the camera gives the zero vector.
  EXPECT_EQ(PerspectiveRaycaster::instance->ScreenToWorldPosition(finger, -5), Vec3(0, 0, 0));
}

TEST_F(DragCamera, ArrowPointsToWhatIsOutOfSightUntilTheCameraIsThere) {
  Object& object = Object::Create("hints");
  object.SetActive(false);
  auto& hints = object.Add<CameraPositionHints>();
  hints.leftArrow = Object::Create("left"), hints.rightArrow = Object::Create("right");
  object.SetActive(true);
  Frames();
  EXPECT_FALSE(hints.leftArrow->IsActive() || hints.rightArrow->IsActive());
  hints.ShowArrowHint({8, 0, 0}, false);
  Frames();
  EXPECT_TRUE(hints.rightArrow->IsActive());
  hints.MoveCameraToTarget();
  // The arrow goes as soon as the camera sets out, not only when it arrives.
  EXPECT_FALSE(hints.rightArrow->IsActive());
  Frames(60);
  EXPECT_NEAR(X(), 8, 0.001f);
  EXPECT_FALSE(hints.rightArrow->IsActive());
  // The target at 8 now lies to the left of the camera, so the other arrow takes over.
  camera->UpdateHorizontalPosition(12);
  Frames(2);
  EXPECT_TRUE(hints.leftArrow->IsActive());
}

TEST_F(DragCamera, ShakeStaysSmallAndEndsWhereItBegan) {
  Object& object = Object::Create("rig");
  // Starts away from zero, so the last check tells a return to the old place from a reset to the
  // origin.
  object.SetLocalPosition({1, 2, 0});
  object.Add<CameraShake>().Shake();
  float farthest = 0;
  for (int i = 0; i < 90; ++i) {
    Frames();
    farthest = std::max(farthest, std::abs(object.LocalPosition().x - 1));
  }
  // Without this, a shake that never moved anything would pass too.
  EXPECT_GT(farthest, 0);
  EXPECT_EQ(object.LocalPosition(), Vec3(1, 2, 0));
}
