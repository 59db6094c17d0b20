/*
 * Checks how animation texts are compiled: RigWith or CompileMotions turns JSON into a rig, and
 * the tests read its keys, durations and events or play it through AnimationState and Skeleton.
 * The texts count y downwards and angles the other way round from the compiled values, so expected
 * signs differ from the written ones. Mistakes in a text arrive as strings in a list that the
 * caller passes in.
 */
#include <gtest/gtest.h>

#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/pose.h"
#include "small_rig.h"

using namespace engine;

TEST(Motions, ProblemsAreNamedWithFileAndPlaceAndTheRestStillWorks) {
  std::vector<std::string> problems;
  const auto rig = RigWith(R"({
    "poses": { "sit": { "bodi": 10 } },
    "movements": { "nod": { "lenght": 2, "keys": [ { "head": 10 } ] }, "round": { "moves": [ "round" ] } },
    "animations": {
      "a": { "length": 1, "moves": [ "nod", "wink" ] },
      "b": { "keys": [ { "pose": "sit", "eyes": "blue", "at": 1 }, { "at": 0.5, "head": "up" } ] },
      "c": { "keys": [ { "at": 1, "ease": "Zoom", "head": { "turn": 5 } } ] },
      "d": { "length": 1, "moves": [ "round" ] },
      "fine": { "length": 1, "keys": [ { "head": 10 } ] } } })",
                           &problems);
  for (const char* expected :
       {"pose sit / bodi: there is no joint or group \"bodi\"", "puppy.json: movements / nod: unknown word \"lenght\"",
        "puppy.json: animations / a / move 2: there is no movement \"wink\"", "has no look \"blue\"",
        "puppy.json: animations / b / key 2: lies before the key above it", "there is no slot \"head\"",
        "puppy.json: animations / c / key 1: ease: there is no \"Zoom\"",
        "puppy.json: animations / c / key 1 / head: unknown word \"turn\"", "uses itself"}) {
    // A problem counts if it contains the expected words anywhere, so their order and the wording
    // around them stay free.
    const auto isThat = [&](const std::string& one) { return one.find(expected) != one.npos; };
    EXPECT_TRUE(std::any_of(problems.begin(), problems.end(), isThat)) << expected;
  }
  EXPECT_TRUE(rig->FindAnimation("fine"));

  // Not valid JSON. That exactly one problem is left also shows that the list is emptied first, as
  // the call above left many in it.
  RigWith("{ \"animations\": { \"walk\" }", &problems);
  ASSERT_EQ(problems.size(), 1u);
  EXPECT_NE(problems[0].find("puppy.json"), std::string::npos);
}

TEST(Motions, LoopsEndWhereTheyBeginAlsoWithWhatHangsLoosely) {
  // The swing's 0.7 seconds don't divide the walk's 2 evenly (about 2.86 times), and the head's
  // last key says -20 while its first says 20, so neither closes the loop by itself.
  const auto rig = RigWith(R"({
    "loose": { "tail": { "towards": [-40, -50], "stiff": 120, "damp": 6 } },
    "movements": { "breathe": { "loop": true, "length": 0.7, "swings": { "body": { "move": [0, 9] } } } },
    "animations": { "walk": { "loop": true, "length": 2, "moves": [ "breathe" ], "keys": [ { "at": 0.3, "head": 20 }, { "at": 1.2, "head": -20 } ] } } })");
  const AnimationData& walk = *rig->FindAnimation("walk");
  bool tailFollows = false;
  for (const BoneTimeline& line : walk.bones) {
    EXPECT_NEAR(line.keys.front().value, line.keys.back().value, 0.1f) << rig->file.bones[line.bone].name;
    // Without this, a tail that doesn't move at all would pass the check for equal ends.
    for (const KeyFrame& key : line.keys) tailFollows |= rig->file.bones[line.bone].name == "tail" && std::abs(key.value) > 1;
  }
  EXPECT_TRUE(tailFollows);
}

// A whole turn about the belly: the tail streams behind, and half-way round nothing happens to it.
TEST(Motions, ATailStaysCalmInASomersault) {
  const auto rig = RigWith(R"({
    "loose": { "tail": { "towards": [-40, -50], "stiff": 120, "damp": 12, "hang": 0.3 } },
    "animations": { "roll": { "length": 1, "keys": [ { "body": 60 }, { "at": 1, "body": 300, "ease": "Linear" } ] } } })");
  // Divides by the time between two keys, so their spacing doesn't matter. The body turns 240
  // degrees in its second; the tail's own angle has to change by less than 200 a second.
  for (const BoneTimeline& line : rig->FindAnimation("roll")->bones)
    for (std::size_t i = 1; rig->file.bones[line.bone].name == "tail" && i < line.keys.size(); ++i)
      EXPECT_LT(std::abs(line.keys[i].value - line.keys[i - 1].value) / (line.keys[i].time - line.keys[i - 1].time), 200)
          << line.keys[i].time;
}

TEST(Motions, WhatHasWeightDoesNotStopWithinAFrame) {
  RigFile file = SmallRig();
  file.bones[5].name = "paw-near";  // whoever has paws is a body
  std::vector<std::string> problems;
  file.animations = CompileMotions(file, {{"puppy.json", R"({ "animations": { "stop": {
    "length": 1, "keys": [ { "body": [0, 0] }, { "at": 0.2, "body": [120, 0], "ease": "Linear" }, { "at": 1, "body": [120, 0] } ] } } })"}},
                                   problems);
  ASSERT_TRUE(problems.empty());
  const auto rig = std::make_shared<const Rig>(file, std::vector<std::shared_ptr<const SkinData>>{PlainSkin(file)});
  Skeleton skeleton(rig);
  AnimationState state(rig);
  state.Set(0, "stop", false);
  float before = 0, speed = 10, hardest = 0;  // pixels a frame
  for (int frame = 0; frame < 60; ++frame, state.Advance(1 / 60.0f)) {
    state.Apply(skeleton);
    const float x = skeleton.BonePosition(1).x * kPixelsPerUnit;
    // Compares this step with the one before, which takes three places, hence the start at frame
    // 2. 120 pixels in 0.2 seconds are 10 a frame, so a dead stop would show as 10 and break the
    // limit of 6.
    if (frame > 1) hardest = std::max(hardest, std::abs(x - before - speed));
    if (frame > 0) speed = x - before;
    before = x;
  }
  EXPECT_LT(hardest, 6);
  EXPECT_NEAR(before, -6 + 120, 0.5f) << "it didn't arrive";
}

TEST(Motions, AFootIsLiftedOnItsWayUnlessItGoesSlowlyOrScrapes) {
  // Speed decides: step covers 30 pixels in 0.3 seconds, stretch takes a whole second for them.
  // wait creeps at 5 a second, then hurries 28 pixels in 0.2. scrape is as fast as step but holds
  // its paw 4 pixels lower.
  const auto rig = RigWith(R"({ "animations": {
    "step": { "length": 1, "keys": [ { "paw": { "stand": 1, "move": [0, 0] } }, { "at": 0.3, "paw": [30, 0] } ] },
    "wait": { "length": 1, "keys": [ { "paw": { "stand": 1, "move": [0, 0] } }, { "at": 0.8, "paw": [4, 0] }, { "at": 1, "paw": [32, 0] } ] },
    "stretch": { "length": 1, "keys": [ { "paw": { "stand": 1, "move": [0, 0] } }, { "at": 1, "paw": [30, 0] } ] },
    "scrape": { "length": 1, "keys": [ { "paw": { "stand": 1, "move": [0, 4] } }, { "at": 0.3, "paw": [30, 4] } ] } } })");
  // Starts at 0, so a paw held below its rest place counts as 0.
  const auto height = [&](const char* animation) {
    float highest = 0;
    for (const BoneTimeline& line : rig->FindAnimation(animation)->bones)
      for (const KeyFrame& key : line.keys)
        if (line.channel == static_cast<int>(Channel::MoveY)) highest = std::max(highest, key.value);
    return highest;
  };
  EXPECT_GT(height("step"), 10);
  EXPECT_GT(height("wait"), 10) << "it crept before";
  EXPECT_LT(height("stretch"), 1);
  EXPECT_LT(height("scrape"), 1);
}

TEST(Motions, OneTextMakesAnAnimationForEachStageUnlessOneIsWrittenOut) {
  const auto rig = RigWith(R"({ "animations": {
    "{stage}00idle1": { "length": 2, "child": { "speed": 2 } }, "{stage}00run": { "length": 2 }, "adult00run": { "length": 5 } } })");
  // 2 seconds at the child's speed of 2 make 1.
  EXPECT_EQ(rig->Duration("child00idle1"), 1);
  EXPECT_EQ(rig->Duration("adult00idle1"), 2);
  EXPECT_EQ(rig->Duration("child00run"), 2);
  EXPECT_EQ(rig->Duration("adult00run"), 5);
}

TEST(Motions, ARigReadsBackAsItWasPacked) {
  RigFile rig =
      RigWith(R"({ "animations": { "a": { "keys": [ { "head": 10 }, { "after": 1, "head": 30, "event": "VQ-woof" } ] } } })")->file;
  const std::string bytes = PackRig(rig);
  RigFile again;
  ReadContext context;
  const auto first = [&](std::size_t length) { return std::make_shared<const std::string_view>(bytes.data(), length); };
  ASSERT_TRUE(UnpackRig(first(bytes.size()), again, context));
  ASSERT_EQ(again.animations.size(), 1u);
  // Written as 30: the sign of an angle turns round on compiling.
  EXPECT_EQ(again.animations[0].bones[0].keys.back().value, -30);
  EXPECT_EQ(again.animations[0].events[0].name, "VQ-woof");
  // Lengths 0, 7, 14 and so on stay below the full size, so what is read ends too early and must
  // be refused, the empty text included.
  for (std::size_t length = 0; length < bytes.size(); length += 7)
    EXPECT_FALSE(UnpackRig(first(length), again, context)) << "cut off at " << length;
}
