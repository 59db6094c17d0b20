// The rules that sequences of the game hang on: who is told what, when, and what a callback may do.

#include "engine/skeleton/animation_state.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "small_rig.h"

using namespace engine;

namespace {

// The tests count on these times: a pass of walk takes 0.5 with its event in the middle at 0.25,
// sit lasts 1 and 01nod 0.5.
constexpr const char* kMotions = R"({ "animations": {
  "walk": { "loop": true, "length": 0.5, "keys": [ { "head": 10 }, { "at": 0.25, "event": "step" } ] },
  "sit": { "length": 1, "keys": [ { "body": [0, 20], "eyes": "happy" }, { "at": 1, "event": "done" } ] },
  "01nod": { "length": 0.5, "keys": [ { "head": 30 } ] } } })";

class Tracks : public testing::Test {
 protected:
  std::shared_ptr<const Rig> rig = RigWith(kMotions);
  std::shared_ptr<AnimationState> state = std::make_shared<AnimationState>(rig);
  Tracked owner;
  std::string told;

  // Writes down both ends an entry can have. IsComplete() is asked inside the callback, so a
  // completion that is told before the entry counts as complete shows up as "too early".
  Entry Tell(Entry entry) {
    entry->onComplete.Add(owner, [this](TrackEntry& e) { told += e.name + (e.IsComplete() ? " complete, " : " complete too early, "); });
    entry->onInterrupt.Add(owner, [this](TrackEntry& e) { told += e.name + " interrupted, "; });
    return entry;
  }
  std::string Told() { return std::exchange(told, ""); }
};

}  // namespace

TEST_F(Tracks, CompletionAndInterruptionReachWhoWaitsForThemAndNobodyElse) {
  const Entry sit = Tell(state->Set(0, "sit", false));
  state->Advance(0);
  state->Advance(0.99f);
  EXPECT_EQ(Told(), "");
  // This walk is not passed to Tell, so its own passes and its later replacement leave no text.
  state->Set(0, "walk", true);
  EXPECT_EQ(Told(), "sit interrupted, ") << "inside the call that replaces it";
  state->Advance(5);
  EXPECT_EQ(Told(), "") << "a replaced entry never completes";

  Tell(state->Set(0, "sit", false));
  state->Advance(1);
  EXPECT_EQ(Told(), "sit complete, ") << "by exactly one duration";
  state->Advance(1);
  state->Set(0, "walk", true);
  EXPECT_EQ(Told(), "") << "once complete, it can't be interrupted any more";

  // Neither the call of Clear nor the steps after it may report the entry, whether as interrupted
  // or as complete.
  Tell(state->Set(0, "sit", false));
  state->Clear(0);
  state->Advance(2);
  EXPECT_EQ(Told(), "") << "clearing tells nobody";
}

TEST_F(Tracks, ALoopCompletesOnEveryPassWhateverTheFrameRate) {
  // From 60 frames a second up to steps of 2.6, in which five passes end at once and each has to
  // be told.
  for (const float frame : {1 / 60.0f, 0.07f, 0.25f, 2.6f}) {
    int passes = 0, steps = 0;
    const Entry walk = state->Set(0, "walk", true);
    walk->onComplete.Add(owner, [&](TrackEntry&) { ++passes; });
    const Subscription steady = state->onEvent.Add(owner, [&](TrackEntry&, const SkeletonEvent& e) { steps += e.name == "step"; });
    // The last step is cut so that the sum is 5.1 for each frame length. Passes end at 0.5, 1.0 up
    // to 5.0 and events lie at 0.25 up to 4.75, ten of each, with none near 5.1 where rounding
    // could decide.
    for (float time = 0; time < 5.1f; time += frame) state->Advance(std::min(frame, 5.1f - time));
    EXPECT_EQ(passes, 10) << frame;
    EXPECT_EQ(steps, 10) << frame;
    // The state is shared by all rounds, and the listener refers to this round's steps, so it has
    // to go before the next round.
    state->onEvent.Remove(steady);
  }
}

TEST_F(Tracks, CallbacksMaySetClearAndAdvance) {
  // One after the other, each set by the completion of the one before.
  state->Set(0, "sit", false)->onComplete.Add(owner, [&](TrackEntry&) {
    Tell(state->Set(0, "sit", false));
    // An Advance inside the Advance that is telling the completion; with a step of 0 it must not
    // move the new entry.
    state->Advance(0);
  });
  // sit ends at 1, and the 0.5 left of this step is not passed on to the entry that follows.
  state->Advance(1.5f);
  EXPECT_EQ(state->Current(0)->trackTime, 0) << "it begins with the next update";
  state->Advance(1);
  EXPECT_EQ(Told(), "sit complete, ");

  // An earlier track clears a later one that would complete in the same step.
  Tell(state->Set(1, "01nod", false));
  state->Set(0, "walk", true)->onComplete.Add(owner, [&](TrackEntry&) {
    state->Clear(0);
    state->Clear(1);
  });
  // walk and 01nod both end at exactly 0.5. Track 0 is told first and clears track 1, so 01nod
  // stays silent.
  state->Advance(0.5f);
  EXPECT_EQ(Told(), "");
  EXPECT_FALSE(state->Current(0) || state->Current(1));
}

TEST_F(Tracks, WhatIsAskedForPlaysEvenIfAnInterruptionCallbackSetsSomethingElse) {
  // The callback runs inside the Set below and puts another walk on the same track. That second
  // walk is the one passed to Tell, so "walk interrupted" shows that it was replaced in turn and
  // sit has the last word.
  state->Set(0, "walk", true)->onInterrupt.Add(owner, [&](TrackEntry&) { Tell(state->Set(0, "walk", true)); });
  const Entry sit = Tell(state->Set(0, "sit", false));
  EXPECT_EQ(state->Current(0), sit);
  EXPECT_EQ(Told(), "walk interrupted, ");
  state->Advance(1);
  EXPECT_EQ(Told(), "sit complete, ");
}

TEST_F(Tracks, ACallbackMayDestroyTheSkeleton) {
  // Drops the fixture's pointer while Advance is still running, so Advance must itself keep alive
  // whatever it uses after a callback.
  state->Set(0, "sit", false)->onComplete.Add(owner, [&](TrackEntry&) { state.reset(); });
  state->Advance(2);
  EXPECT_FALSE(state);
}

TEST_F(Tracks, AMissingAnimationIsOverAtOnceAndLoggedOnce) {
  int lines = 0;
  const Subscription logged = Log::onLine.Add(owner, [&](const LogLine& line) { lines += line.text.find("jump") != line.text.npos; });
  // Quiet does not keep lines from onLine, so they can still be counted.
  Log::SetQuiet(true);
  for (int i = 0; i < 3; ++i) {
    Tell(state->Set(0, "jump", false));
    // A step of 0 does not complete the entry, and any real step does, so waiting for a missing
    // animation can't hang.
    state->Advance(0);
    EXPECT_EQ(Told(), "") << "its caller hasn't had a chance to ask for its completion";
    state->Advance(0.01f);
    EXPECT_EQ(Told(), "jump complete, ");
  }
  Log::SetQuiet(false);
  Log::onLine.Remove(logged);
  // Three attempts, one line.
  EXPECT_EQ(lines, 1);
}

TEST_F(Tracks, QueuedAnimationsFollowTheEndOfWhatPlays) {
  // An empty entry of 0.25 holds the track, and the queued nod follows when that time is over.
  state->SetEmpty(2, 0.25f);
  const Entry nod = state->Queue(2, "01nod", false);
  EXPECT_TRUE(state->Current(2)->IsEmpty());
  state->Advance(0.25f);
  EXPECT_EQ(state->Current(2), nod);

  state->Set(0, "walk", true);
  state->Advance(0.7f);
  const Entry sit = state->Queue(0, "sit", false);
  // From 0.7 to 0.9 the loop is still in its second pass, which ends at 1.0. The next step reaches
  // 1.1 and lets sit begin.
  state->Advance(0.2f);
  EXPECT_NE(state->Current(0), sit) << "not in the middle of a step";
  state->Advance(0.2f);
  EXPECT_EQ(state->Current(0), sit);
}

TEST_F(Tracks, SpeedAndDurationOfAnEntryCountAndAPausedStateStandsStill) {
  const Entry sit = Tell(state->Set(0, "sit", false));
  // end is 1, so the speed is 0.25 and the entry takes 4 seconds: after 3.9 it stands at 0.975.
  sit->speed = sit->end / 4;
  state->Advance(3.9f);
  EXPECT_EQ(Told(), "");
  // The speed of the state applies on top of the entry's own. At 0 even 10 seconds add nothing,
  // and the missing 0.1 is still missing afterwards.
  state->speed = 0;
  state->Advance(10);
  EXPECT_EQ(Told(), "");
  state->speed = 1;
  state->Advance(0.1f);
  EXPECT_EQ(Told(), "sit complete, ");

  const Entry hurried = Tell(state->Set(0, "sit", false));
  hurried->speed = kInfinity;  // a duration of 0 was asked for
  state->Advance(0.01f);
  EXPECT_EQ(Told(), "sit complete, ");
}
