/*
 * Checks how a TweenAnimator runs its steps and how Pulsate swings a scale, by advancing frames
 * and reading the object's transform. The fixture builds a half-transparent box with two steps of
 * half a second, and each completed step puts its index into a shared list, so a test can tell
 * from the list which steps really ended and in what order. Steps are started by index, and the
 * frame counts are chosen to fall inside a step or just past its end.
 */
#include "game/core/life/tween_animator.h"

#include "game/core/life/pulsate.h"
#include "support/world.h"

namespace {

class TweenSteps : public engine::World {
 protected:
  TweenSteps() {
    Start();
    Object& object = Object::Create("box");
    object.Add<SpriteRenderer>().color = {1, 1, 1, 0.5f};
    animator = object.Add<TweenAnimator>();
    animator->data = {Step({1, 0, 0}), Step({2, 0, 0})};
    animator->customBeginEvents.resize(2), animator->customCompleteEvents.resize(2);
    // These listeners are added before those of a test, and each notes its own step.
    for (int i = 0; i < 2; ++i) animator->customCompleteEvents[i].Add(object, [this, i] { done.push_back(i); });
  }
  static TweenData Step(Vec3 position) {
    TweenData step;
    step.move = step.changeScale = step.changeAlpha = step.performCompleteEvent = true;
    step.position = position, step.scale = {2, 2, 2}, step.alpha = 1, step.duration = 0.5f;
    return step;
  }
  Vec3 At() const { return animator->object().LocalPosition(); }

  Ref<TweenAnimator> animator;
  std::vector<int> done;
};

}  // namespace

TEST_F(TweenSteps, EventAtTheEndOfAStepCanStartTheNext) {
  // The second step starts from within the first one's completion event, while the animator is
  // still finishing that step.
  animator->customCompleteEvents[0].Add(animator->object(), [this] { animator->PerformTween(1); });
  animator->PerformTween(0);
  // 31 frames must be enough for a step of half a second.
  Frames(31);
  EXPECT_EQ(animator->object().LocalScale(), Vec3(2));  // exactly, though other things began already
  EXPECT_TRUE(animator->IsObjectTweening());
  Frames(31);
  EXPECT_EQ(At(), Vec3(2, 0, 0));
  EXPECT_EQ(done, (std::vector<int>{0, 1}));
}

TEST_F(TweenSteps, OnlyAStepThatMayInterruptDoes) {
  animator->PerformTween(0);
  Frames(5);
  // Step 0 is still running and step 1 lacks doNotWaitForComplete, so this request is dropped, not
  // queued: the box stays at 1 long after step 0 has ended.
  animator->PerformTween(1);
  Frames(40);
  EXPECT_EQ(At(), Vec3(1, 0, 0));
  animator->data[0].doNotWaitForComplete = true;
  animator->PerformTween(1);
  Frames(5);
  // Now step 0 may interrupt. Step 1 is cut off and never reports its completion, hence 0 twice in
  // the list and no 1.
  animator->PerformTween(0);
  Frames(40);
  EXPECT_EQ(At(), Vec3(1, 0, 0));
  EXPECT_EQ(done, (std::vector<int>{0, 0}));
}

TEST_F(TweenSteps, HiddenAndShownAgainItIsAsBeforeItsFirstStep) {
  animator->PerformTween(0);
  Frames(10);
  // Without pauseOnDisable, hiding the box abandons the step and puts back the place and alpha it
  // had before, and the completion event is not sent.
  animator->object().SetActive(false);
  animator->PerformTween(1);  // nobody sees it: not started
  animator->object().SetActive(true);
  Frames(40);
  EXPECT_EQ(At(), Vec3(0, 0, 0));
  EXPECT_FLOAT_EQ(animator->Get<SpriteRenderer>()->color.a, 0.5f);
  EXPECT_TRUE(done.empty());

  // With pauseOnDisable the step freezes where it is and goes on when shown: 10 frames before and
  // 25 after make 35, enough for its half second, while the 60 hidden ones don't count.
  animator->pauseOnDisable = true;
  animator->PerformTween(0);
  Frames(10);
  const Vec3 half = At();
  animator->object().SetActive(false);
  Frames(60);
  EXPECT_EQ(At(), half);
  animator->object().SetActive(true);
  Frames(25);
  EXPECT_EQ(At(), Vec3(1, 0, 0));
}

TEST_F(TweenSteps, StepThatChangesNothingBeginsButNeverCompletes) {
  int begun = 0;
  // The reset step moves the box to where it already stands, so there is nothing to animate.
  animator->data[0] = {};
  animator->data[0].move = animator->data[0].performBeginEvent = animator->data[0].performCompleteEvent = true;
  animator->customBeginEvents[0].Add(animator->object(), [&] { ++begun; });
  animator->PerformTween(0);
  Frames(70);
  EXPECT_EQ(begun, 1);
  EXPECT_TRUE(done.empty());
}

TEST_F(TweenSteps, PulseGoesOnWhileTheGameStandsStillAndLeavesNoTrace) {
  Object& button = Object::Create("button");
  button.SetLocalScale({2, 2, 1});
  auto& pulse = button.Add<Pulsate>();
  pulse.StartPulsate(false);
  // Game time stands still from here, so a pulse that followed scaled time would not move at all.
  Time::SetScale(0);
  // Both start beyond the expected range, so the first frame replaces them.
  float least = 9, most = 0;
  for (int i = 0; i < 90; ++i) {
    Frames();
    least = std::min(least, button.LocalScale().x), most = std::max(most, button.LocalScale().x);
  }
  Time::SetScale(1);
  // The swing is a tenth of the button's own scale to either side: 2 - 0.2 and 2 + 0.2.
  EXPECT_NEAR(least, 1.8f, 0.01f);
  EXPECT_NEAR(most, 2.2f, 0.01f);
  // Disabling in the middle of a swing has to restore the scale the button had before the pulse.
  pulse.SetEnabled(false);
  EXPECT_EQ(button.LocalScale(), Vec3(2, 2, 1));
}
