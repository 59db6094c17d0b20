/*
 * Checks when the controller tells that an animation has completed or was interrupted, and that
 * each callback stays with the animation it was chained to. A small rig with three animations of
 * known length is stepped frame by frame, at 60 frames a second, so the tests can count the
 * callbacks due by a given frame. Several of them set new animations from inside a callback, the
 * case in which old and new are most easily mixed up.
 */
#include "game/core/skeleton/animations_controller.h"

#include "engine/skeleton/small_rig.h"
#include "game/core/session/scenes_management.h"
#include "support/world.h"

namespace {

class Animations : public engine::World {
 protected:
  Animations() {
    Start();
    Object& pet = Object::Create("pet");
    pet.Add<engine::WorldSkeleton>().skeleton = Asset<engine::SkeletonData>(rig);
    control = pet.Add<AnimationsController>();
  }
  // Keeps a reference, so the counter must live as long as the callback can be called.
  auto Count(int& counter) {
    return [&counter](engine::TrackEntry&) { ++counter; };
  }

  std::shared_ptr<const engine::Rig> rig = engine::RigWith(R"({ "animations": {
    "idle": { "length": 1, "keys": [ { "body": [0, -10] } ] },
    "walk": { "length": 1, "keys": [ { "body": [0, 10] } ] },
    "jump": { "length": 0.5, "keys": [ { "body": [0, 50] } ] } } })");
  Ref<AnimationsController> control;
};

}  // namespace

TEST_F(Animations, ChainedCallbackBelongsToItsOwnAnimationWhateverIsSetInside) {
  int landed = 0, dropped = 0, idled = 0;
  control->SetAnimation("jump", 0)
      .SetOnComplete(*control,
                     [&](auto&) {
                       ++landed;
                       control->SetAnimation("idle", 0).SetOnComplete(*control, Count(idled)).SetOnInterrupt(*control, [&](auto&) {
                         ++dropped;
                         control->SetAnimation("idle", 1, 0.7f);
                       });
                     })
      .SetOnInterrupt(*control, [&](auto&) { FAIL() << "the jump had ended"; });
  // The jump is over after 30 frames; its callback then starts the idle, which has a second to run
  // and is still going.
  Frames(40);
  EXPECT_EQ(control->GetCurrentAnimationName(0), "idle");
  EXPECT_EQ(landed, 1);

  int walked = 0;
  control->SetAnimation("walk", 0, 0.25f).SetLoop().SetOnComplete(*control, Count(walked));
  // Replacing the idle tells it at once. Its callback sets track 1, so the walk on track 0 is not
  // disturbed.
  EXPECT_EQ(dropped, 1);
  EXPECT_EQ(control->CurrentEntry()->name, "walk");
  EXPECT_EQ(control->CurrentEntry()->trackTime, 0.25f);
  // Starting at 0.25, 110 frames lead to about 2.08 seconds: two full rounds of the one-second
  // walk.
  Frames(110);
  EXPECT_EQ(walked, 2);
  EXPECT_EQ(landed, 1);
  EXPECT_EQ(idled, 0) << "a replaced animation never completes";
}

TEST_F(Animations, SetInEveryFrameItPlaysThroughAndTellsOnce) {
  int done = 0, interrupted = 0;
  const auto set = [&] {
    // With true, setting the animation that already plays keeps its entry. The callbacks are
    // replaced and do not pile up: after more than 25 calls, done is still 1.
    control->SetAnimation("jump", 0, true).SetOnComplete(*control, Count(done)).SetOnInterrupt(*control, Count(interrupted));
    return control->CurrentEntry();
  };
  const engine::Entry first = set();
  for (int frame = 0; frame < 25; ++frame, Frames()) ASSERT_EQ(set(), first);
  Frames(10);
  EXPECT_EQ(done, 1);
  EXPECT_NE(set(), first) << "after its end it starts again";
  control->SetAnimation("walk", 0);
  EXPECT_EQ(done, 1);
  // This is the second jump, started by the last set() and cut off by the walk.
  EXPECT_EQ(interrupted, 1);
}

TEST_F(Animations, WhatIsStillPendingCleansUpOnceBeforeTheSceneGoes) {
  int replaced = 0, completed = 0, stopped = 0, reset = 0;
  control->SetAnimation("idle", 0).SetOnInterrupt(*control, [&](auto&) {
    ++replaced;
    control->SetAnimation("walk", 0);
  });
  control->SetAnimation("idle", 2).SetOnInterrupt(*control, Count(stopped));
  control->StopAnimationOnTrack(2);
  control->SetAnimation("idle", 3).SetOnInterrupt(*control, Count(reset));
  control->ResetTrack(3);
  // ResetTrack tells of the interruption at once, while StopAnimationOnTrack leaves it pending.
  EXPECT_EQ(stopped, 0);
  EXPECT_EQ(reset, 1);
  control->SetAnimation("jump", 1)
      .SetOnComplete(*control, [](auto&) { ScenesManagement::onStartLoadingScene(); })
      .SetOnInterrupt(*control, Count(completed));
  // The jump completes after 30 frames and announces the loading of a scene. That interrupts what
  // is pending, once each, though the idle's callback sets a new animation meanwhile.
  Frames(35);
  EXPECT_EQ(replaced, 1);
  EXPECT_EQ(stopped, 1);
  EXPECT_EQ(reset, 1);
  EXPECT_EQ(completed, 0) << "its own animation had ended";
}
