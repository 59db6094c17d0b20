/*
 * Checks tweens, easing and keyed curves by stepping a small world and comparing object state and
 * recorded callbacks with expected numbers. The fixture starts the world and makes one object, on
 * which the tests start tweens that then advance through Frames. The counts rest on a frame of a
 * sixtieth of a second: 0.1 seconds are 6 frames, 0.5 seconds are 30. Callbacks capture test
 * locals by reference, so those locals must live as long as the tweens that use them. The easing
 * and keyed curve tests call plain functions and need no world.
 */
#include "support/world.h"

using namespace engine;

namespace {

class TweenTest : public World {
 protected:
  // A reference member must be bound here, so Create starts the world first and then makes the
  // object. It runs while ball is still unbound and must not use it.
  TweenTest() : ball(Create()) {}
  Object& Create() {
    Start();
    return Object::Create("ball");
  }
  Object& ball;
};

TEST_F(TweenTest, TheLastUpdateIsExactlyTheEndAndCompletionComesAfterItAndCountsAsNotRunning) {
  std::vector<float> values;
  bool wasRunning = true;
  int id = 0;
  // The callback reads id by reference: it runs in a later frame, when the assignment from the
  // finished chain is long done. OutElastic swings past its end, which makes an exact last value
  // of 0.7 worth checking.
  id = Tweens::Value(ball, 0.1f, 0.7f, 0.35f, [&](float value) { values.push_back(value); })
           .SetEase(Ease::OutElastic)
           .OnComplete([&] {
             EXPECT_EQ(values.back(), 0.7f);
             wasRunning = Tweens::IsRunning(id) || Tweens::IsRunning(ball);
           })
           .Id();
  Frames(20);
  EXPECT_TRUE(Tweens::IsRunning(id));
  Frames(1);
  EXPECT_EQ(values.size(), 21u) << "0.35 seconds are 21 frames, not 22";
  EXPECT_FALSE(wasRunning);
  Frames(2);
  EXPECT_EQ(values.size(), 21u);
}

TEST_F(TweenTest, TheStartValueIsReadWhenTheDelayIsOverAndLoopsBeginThereAgain) {
  // The delay takes 30 frames, and x is set to 4 during it. After 45 frames the first loop is half
  // done: 4 + (10 - 4) / 2 = 7. Thirty frames later the second loop is at its own middle, again 7,
  // which shows that it restarted from 4. The y tween is over after 6 frames, before the position
  // is overwritten.
  Tweens::MoveLocalX(ball, 10, 0.5f).SetDelay(0.5f).SetLoops(2);
  Tweens::MoveLocalY(ball, 1, 0.1f);
  Frames(10);
  ball.SetLocalPosition({4, 1, 0});
  Frames(20 + 15);
  EXPECT_NEAR(ball.LocalPosition().x, 7, 1e-3);
  Frames(30);
  EXPECT_NEAR(ball.LocalPosition().x, 7, 1e-3);
  Frames(15);
  EXPECT_EQ(ball.LocalPosition(), Vec3(10, 1, 0));
  EXPECT_FALSE(Tweens::IsRunning(ball));

  // Ping-pong counts each direction as one run, so 2 means 15 frames up to 3 and 15 back to 1.
  Tweens::Scale(ball, Vec3(3), 0.25f).SetPingPong(2);
  Frames(15);
  EXPECT_EQ(ball.LocalScale(), Vec3(3));
  Frames(15);
  EXPECT_EQ(ball.LocalScale(), Vec3(1)) << "there and back again";
  EXPECT_EQ(Tweens::RunningCount(), 0);
}

TEST_F(TweenTest, AMovingTargetIsFollowedAndTurnsTakeTheWayTheyAreTold) {
  Object& target = Object::Create("target");
  Tweens::MoveTo(ball, target, 0.5f);
  // RotateLocal takes the short way: from 0 to 350 is a turn of -10 degrees, and a quarter of it
  // gives -2.5, read back as 357.5.
  Tweens::RotateLocal(ball, {0, 0, 350}, 1);
  Frames(15);
  EXPECT_NEAR(ball.LocalEuler().z, 357.5f, 0.1f);
  target.SetPosition({5, 5, 5});
  Frames(15);
  EXPECT_EQ(ball.Position(), Vec3(5, 5, 5));
  // The one-second turn is only half done here and would fight the next one over the same angle.
  Tweens::Cancel(ball);
  ball.SetLocalEuler({0, 0, 0});
  // RotateEuler runs through the numbers as given, so halfway to 350 is 175 and not -5.
  Tweens::RotateEuler(ball, {0, 0, 350}, 1);
  Frames(30);
  EXPECT_NEAR(ball.LocalEuler().z, 175, 0.1f);
}

TEST_F(TweenTest, CancellingFromAnUpdateCallsNothingMore) {
  int updates = 0, completions = 0;
  // With no duration, the first update is also the last. Cancelling inside it must still hold back
  // the OnUpdate listener, the completion and the separate call that is due at once, which leaves
  // one update in total.
  Tweens::Value(ball, 0, 1, 0, [&](float) {
    ++updates;
    Tweens::Cancel(ball);
  }).OnUpdate([&](float) {
      ++updates;
    }).OnComplete([&] { ++completions; });
  Tweens::Call(ball, 0, [&] { ++completions; });
  Frames(3);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(completions, 0);
}

TEST_F(TweenTest, CompletionMayStartTheNextOnTheSameObjectCancelEverythingOrReplaceItself) {
  std::vector<int> order;
  // A lambda cannot name itself, so it is handed itself as an argument. The completions keep a
  // reference to step, which lives until the end of the test.
  const auto step = [&](auto& self, int number) -> void {
    order.push_back(number);
    if (number == 3) return Tweens::CancelAll();
    Tweens::Move(ball, {float(number), 0, 0}, 0).OnComplete([&self, number] { self(self, number + 1); });
  };
  step(step, 0);
  Tweens::Call(Program(), 0.2f, [&] { order.push_back(99); });
  Tween replaced = Tweens::Value(ball, 0, 1, 10, [](float) {});
  // The first update replaces the very function that is running, so only later updates record 50.
  // The tween is older than the moves started by later steps and runs before them in a frame: 1,
  // then 50 and 2, then 50 and 3. Step 3 cancels everything, so 99, due after 12 frames, is not
  // recorded.
  replaced.OnUpdate([&](float) { replaced.OnUpdate([&](float) { order.push_back(50); }); });
  Frames(20);
  EXPECT_EQ(order, (std::vector<int>{0, 1, 50, 2, 50, 3}));
  EXPECT_EQ(Tweens::RunningCount(), 0);
}

TEST_F(TweenTest, ASceneChangeInsideACompletionCallsNothingThatItCancelled) {
  Write("scenes/next.json", R"({ "objects": [ { "name": "new" } ] })");
  int id = 0, wrong = 0;
  id = Tweens::Call(ball, 0.1f, [&] {
         Tweens::CancelAll();
         Scenes::Load("next");
         wrong += Tweens::IsRunning(id);
       }).Id();
  // These end in the same frame as the call above but were started after it, so they are still
  // waiting in the middle of that frame's pass when it cancels them and loads a scene.
  for (int i = 0; i < 100; ++i) Tweens::Move(ball, {1, 1, 1}, 0.1f).OnComplete([&] { ++wrong; });
  Frames(30);
  EXPECT_EQ(Scenes::Active().Name(), "next");
  EXPECT_EQ(wrong, 0);
}

TEST_F(TweenTest, TweensAndCallsEndSilentlyWithTheirOwnerAndGoOnWhileItIsHidden) {
  struct Part : Component {};
  Object& other = Object::Create("other");
  int calls = 0;
  // The owner is a component here, and hiding its object does not stop the call. The one count
  // expected comes from it; the tween on the destroyed ball adds none.
  Tweens::Call(other.Add<Part>(), 0.1f, [&] { ++calls; });
  Tweens::Value(ball, 0, 1, 0.1f, [&](float) { ++calls; });
  ball.DestroyNow();
  other.SetActive(false);
  Frames(10);
  EXPECT_EQ(calls, 1);
}

TEST_F(TweenTest, OneStartedForSomebodyEndsWithThemAndWithWhatItMoves) {
  Object& carried = Object::Create("carried");
  Object& lost = Object::Create("lost");
  auto carrier = std::make_unique<Tracked>();
  // For adds a second owner beside the moved object, and the end of either one ends the tween.
  // Destroying lost leaves one running, and resetting carrier then freezes carried about halfway,
  // at 30.
  Tweens::MoveX(carried, 60, 1).For(*carrier);
  Tweens::MoveX(lost, 60, 1).For(*carrier);
  Frames(30);
  lost.Destroy();
  EXPECT_EQ(Tweens::RunningCount(), 1);
  const float x = carried.Position().x;
  EXPECT_NEAR(x, 30, 1);
  carrier.reset();
  Frames(30);
  EXPECT_EQ(carried.Position().x, x);
}

TEST_F(TweenTest, PauseOfAnObjectHoldsAllThatIsItsOwnHoweverOftenItIsAsked) {
  struct Part : Component {};
  int calls = 0;
  Tweens::Move(ball, {1, 0, 0}, 0.1f);
  Tweens::Call(ball.Add<Part>(), 0.1f, [&] { ++calls; });
  // Twenty frames are far more than the 6 both need. Pausing again each time must not add up,
  // because a single Resume follows.
  for (int i = 0; i < 20; ++i) Tweens::Pause(ball), Frames();
  EXPECT_EQ(ball.Position(), Vec3(0));
  EXPECT_TRUE(Tweens::IsRunning(ball));
  Tweens::Resume(ball);
  Frames(7);
  EXPECT_EQ(ball.Position(), Vec3(1, 0, 0));
  EXPECT_EQ(calls, 1);
}

TEST_F(TweenTest, LooksAndElementsMoveWhereTheyHaveThem) {
  ball.Add<SpriteRenderer>();
  Tweens::Alpha(ball, 0.25f, 0.1f);
  Object& canvas = Object::Create("canvas");
  canvas.Add<Canvas>();
  Object& button = Object::Create("button", &canvas);
  button.Add<Rectangle>();
  button.Add<Group>();
  button.Add<Image>();
  Tweens::Tint(button, {1, 0, 0, 0.5f}, 0.1f);
  Tweens::GroupAlpha(button, 0, 0.1f);
  Tweens::MoveAnchored(button, {30, 40}, 0.1f);
  Tweens::Size(button, {5, 6}, 0.1f);
  Frames(6);
  EXPECT_EQ(ball.Get<SpriteRenderer>()->color, (Color{1, 1, 1, 0.25f}));
  EXPECT_EQ(button.Get<Image>()->color, (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(button.Get<Group>()->alpha, 0);
  EXPECT_EQ(button.Rectangle()->position, Vec2(30, 40));
  EXPECT_EQ(button.Rectangle()->size, Vec2(5, 6));
  EXPECT_TRUE(problems.empty());

  // A canvas has no colour to fade, so no tween starts: the id is 0 and one problem is reported.
  const int id = Tweens::Alpha(canvas, 0, 1).Id();
  EXPECT_EQ(id, 0);
  EXPECT_EQ(problems.size(), 1u) << "nothing there has a colour";
}

TEST_F(TweenTest, UnscaledOnesIgnoreTheGamesTime) {
  int scaled = 0, unscaled = 0;
  Time::SetScale(0);
  Tweens::Call(ball, 0.1f, [&] { ++scaled; });
  Tweens::Call(ball, 0.1f, [&] { ++unscaled; }).SetUnscaled();
  Frames(10);
  EXPECT_EQ(scaled, 0);
  EXPECT_EQ(unscaled, 1);
}

TEST(Ease, EveryCurveBeginsAndEndsExactlyAndStaysNearItsWay) {
  for (const auto& [number, name] : EnumEntries<Ease>()) {
    const auto ease = static_cast<Ease>(number);
    EXPECT_EQ(Eased(ease, 0), 0) << name;
    // Shake and Punch swing around the start and come back to it, so they end at 0 instead of 1.
    EXPECT_EQ(Eased(ease, 1), ease == Ease::Shake || ease == Ease::Punch ? 0 : 1) << name;
    EXPECT_LT(std::abs(Eased(ease, 0.999f) - Eased(ease, 1)), 0.05f) << name << " jumps at its end";
    EXPECT_LT(std::abs(Eased(ease, 0.4999f) - Eased(ease, 0.5001f)), 0.02f) << name << " jumps in its middle";
    for (float part = 0; part < 1; part += 0.01f) EXPECT_LT(std::abs(Eased(ease, part) - 0.5f), 1.6f) << name;
  }
  EXPECT_NEAR(Eased(Ease::InBack, 0.5f), -0.0877f, 1e-4);
  // In its first half this curve is 2 * t * t, so 0.25 gives 0.125.
  EXPECT_NEAR(Eased(Ease::InOutQuad, 0.25f), 0.125f, 1e-6);
  EXPECT_NEAR(Eased(Ease::OutBounce, 0.5f), 0.765625f, 1e-6);
}

TEST(Curve, HoldsItsEndsAndFollowsItsTangents) {
  // A key holds time, value and the tangents before and after it. Flat tangents between 1 and 3
  // give 2 halfway. The infinite one after time 2 holds 3 until the next key takes over at time 3.
  const Curve curve{{{0, 1, 0, 0}, {1, 3, 0, 0}, {2, 3, 0, kInfinity}, {3, 0, 0, 0}}};
  EXPECT_EQ(curve.At(-5), 1);
  EXPECT_NEAR(curve.At(0.5f), 2, 1e-6);
  EXPECT_EQ(curve.At(2.9f), 3) << "an endless tangent is a step";
  EXPECT_EQ(curve.At(3), 0);
  EXPECT_EQ(curve.At(99), 0);
  EXPECT_EQ(Curve().At(1), 0);
}

}  // namespace
