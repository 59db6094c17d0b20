/*
 * Runs coroutines on a component and reads from a log of words how far each one got and in which
 * frame. StartRoutine runs a routine at once up to its first wait; after that Frames(), or a
 * completion such as a signal, carries it on. The routines are members of the fixture and write
 * into its lines, so they can still log after their owner has ended. An entry "never" marks a
 * place that must not be reached.
 */
#include "support/world.h"

using namespace engine;

namespace {

class RoutineTest : public World {
 protected:
  struct Actor : Component {};
  // Make() calls Start() before it creates the object. It may not touch lines, which is declared
  // after actor and doesn't exist yet.
  RoutineTest() : actor(Make()) {}
  Actor& Make() {
    Start();
    return Object::Create("actor").Add<Actor>();
  }
  std::string Log() const {
    std::string all;
    for (auto& line : lines) all += line + ' ';
    return all;
  }
  Actor& actor;
  std::vector<std::string> lines;

  Routine Waits() {
    lines.push_back("begins");
    co_await NextFrame();
    lines.push_back("frame" + std::to_string(Time::Frame()));
    // The expected log puts this wait from frame 1 to frame 31, so 30 frames make 0.5 seconds,
    // 1/60 each.
    co_await Seconds(0.5f);
    lines.push_back("half" + std::to_string(Time::Frame()));
    // Even a wait of 0 seconds goes on in the next frame, whereas EndOfFrame below stays within
    // the same one.
    co_await Seconds(0);
    lines.push_back("next" + std::to_string(Time::Frame()));
    co_await EndOfFrame();
    lines.push_back("end" + std::to_string(Time::Frame()));
    // Five lines are in the log at this point, so the condition holds only after the test adds a
    // sixth.
    co_await Until([this] { return lines.size() > 5; });
    lines.push_back("condition" + std::to_string(Time::Frame()));
  }
  Routine Counts(int to) {
    for (int i = 0; i < to; ++i) {
      lines.push_back(std::to_string(i));
      co_await NextFrame();
    }
  }
  Routine WaitsForAnother() {
    co_await Finished(actor.StartRoutine(Counts(2)));
    lines.push_back("after" + std::to_string(Time::Frame()));
    const RoutineHandle stopped = actor.StartRoutine(Counts(100));
    // The handle is const, so a copy is stopped; both stand for the same routine.
    RoutineHandle(stopped).Stop();
    co_await Finished(stopped);
    lines.push_back("over");
  }
  Routine WaitsForASignal(Signal<>& signal) {
    co_await Completion([&](std::function<void()> resume) { signal.Once(actor, resume); });
    lines.push_back("resumed");
    // Resumes before the wait has even been set up, and twice. The routine must go on once, and
    // the second call must do nothing.
    co_await Completion([](std::function<void()> resume) { resume(), resume(); });
    lines.push_back("at once");
    co_await Seconds(1000);
    lines.push_back("never");
  }
  Routine Throws() {
    co_await NextFrame();
    // Using a Ref that is none throws, which ends the routine here.
    Ref<Object>()->SetActive(true);
    lines.push_back("never");
  }
  Routine EndsItself() {
    co_await NextFrame();
    // A routine that stops itself still runs on to its next co_await. There it ends, and the
    // function given to Completion is not called.
    actor.StopRoutines();
    lines.push_back("last words");
    co_await Completion([this](std::function<void()>) { lines.push_back("never"); });
  }
  Routine EndsItsOwner(std::unique_ptr<Tracked>& owner) {
    co_await NextFrame();
    // Destroys the owner from inside the routine that belongs to it. The code up to the next wait
    // still runs, but that wait may not begin.
    owner.reset();
    lines.push_back("last words");
    co_await Completion([this](std::function<void()>) { lines.push_back("never"); });
  }
  // Copies of guarded sit in the parameter, in both lambdas and in whatever the waits keep of
  // them, so its use count shows whether anything of the routine is left.
  Routine Guards(std::shared_ptr<int> guarded) {
    const auto isFree = [guarded] { return *guarded == 0; };
    co_await Until(isFree);
    const auto atOnce = [guarded](std::function<void()> resume) { resume(); };
    co_await Completion(atOnce);
    co_await Seconds(1000);
  }
};

TEST_F(RoutineTest, RunsUpToTheFirstWaitAtOnceAndEachWaitTakesItsTime) {
  const RoutineHandle routine = actor.StartRoutine(Waits());
  EXPECT_EQ(Log(), "begins ");
  Frames(33);
  EXPECT_EQ(Log(), "begins frame1 half31 next32 end32 ");
  lines.push_back("now");
  EXPECT_TRUE(routine.IsRunning());
  Frames(1);
  EXPECT_EQ(Log(), "begins frame1 half31 next32 end32 now condition34 ");
  EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, GoesOnInTheFrameInWhichTheAwaitedOneEndsAndIsNotStuckWithAStoppedOne) {
  actor.StartRoutine(WaitsForAnother());
  Frames(5);
  // Counts(2) writes 0 at once and 1 in frame 1, then ends in frame 2, where the waiting routine
  // goes on as well. The second 0 is from the routine stopped right after its start.
  EXPECT_EQ(Log(), "0 1 after2 0 over ");
}

TEST_F(RoutineTest, ACompletionSignalResumesInsideTheCompletingCall) {
  Signal<> signal;
  actor.StartRoutine(WaitsForASignal(signal));
  Frames(2);
  EXPECT_EQ(Log(), "");
  signal();
  EXPECT_EQ(Log(), "resumed at once ");
}

TEST_F(RoutineTest, EndsSilentlyWhenItsObjectIsHiddenOrDestroyedAndWhenItStopsItself) {
  actor.StartRoutine(Counts(9));
  Frames(1);
  actor.object().SetActive(false);
  Frames(3);
  EXPECT_EQ(Log(), "0 1 ");
  // Showing the object again does not revive the routine that ended when it was hidden.
  actor.object().SetActive(true);
  actor.StartRoutine(EndsItself());
  Frames(3);
  EXPECT_EQ(Log(), "0 1 last words ");
  actor.StartRoutine(Counts(9));
  actor.object().Destroy();
  Frames(3);
  EXPECT_EQ(Log(), "0 1 last words 0 ");
}

TEST_F(RoutineTest, BeginsNoWaitWithoutAnOwnerAndNoneThatNothingCanEnd) {
  auto owner = std::make_unique<Tracked>();
  Routines::Start(*owner, EndsItsOwner(owner));
  Frames(3);
  EXPECT_EQ(Log(), "last words ");

  auto signal = std::make_unique<Signal<>>();
  const RoutineHandle waiting = actor.StartRoutine(WaitsForASignal(*signal));
  actor.StartRoutine(Counts(1));
  Frames(2);
  EXPECT_TRUE(waiting.IsRunning());
  // With the signal goes the last thing that could resume the routine, so it ends at once, without
  // a frame, instead of waiting forever.
  signal.reset();
  EXPECT_FALSE(waiting.IsRunning());
  Frames(2);
  EXPECT_EQ(Log(), "last words 0 ");
}

TEST_F(RoutineTest, AnExceptionEndsOnlyTheRoutineItLeaves) {
  const RoutineHandle bad = actor.StartRoutine(Throws());
  actor.StartRoutine(Counts(3));
  Frames(3);
  EXPECT_EQ(Log(), "0 1 2 ");
  EXPECT_FALSE(bad.IsRunning());
  ASSERT_EQ(problems.size(), 1u);
  EXPECT_NE(problems[0].find("Actor on /actor"), std::string::npos) << problems[0];
}

TEST_F(RoutineTest, WhatItHoldsIsReleasedOnceWhateverTheWait) {
  const auto guarded = std::make_shared<int>(1);
  actor.StartRoutine(Guards(guarded));
  EXPECT_GT(guarded.use_count(), 1);
  Frames(2);
  *guarded = 0;
  Frames(2);
  actor.StopRoutines();
  Frames(1);
  // Just the test's own pointer is left.
  EXPECT_EQ(guarded.use_count(), 1);
}

}  // namespace
