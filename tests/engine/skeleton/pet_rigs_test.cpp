// The pets as they are built: every animation that the game plays on them is there, and nothing in it jumps.

#include <gtest/gtest.h>

#include <array>

#include "engine/base/files.h"
#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/pose.h"
#include "engine/skeleton/rig_check.h"

using namespace engine;

namespace {

// Rig names as SkeletonData::Load takes them. The tests below run over all three; the dog alone
// gets the breeds and one more sequence.
const std::vector<std::string> kPets = {"dog", "cat", "bunny"};

// "{s}" stands for child and adult, "{n}" for the numbers up to the one behind the colon.
const std::vector<std::string> kPlayed = {"{s}00idle{n}:5",
                                          "adult00idle6",
                                          "{s}00walk{n}:3",
                                          "{s}00run",
                                          "{s}00refuseAction",
                                          "{s}00sleepyCondition",
                                          "{s}00unhappyCondition",
                                          "{s}00userInteraction",
                                          "{s}00careActivityDrinkFirst",
                                          "{s}00careActivityDrinkSecond",
                                          "{s}00careActivityDrinkThird",
                                          "{s}00careActivityEatFirst",
                                          "{s}00careActivityEatSecond",
                                          "{s}00careActivityEatThird",
                                          "{s}00careActivityShower{n}:7",
                                          "{s}00careActivityShowerIdle",
                                          "{s}00careActivityWc{n}:2",
                                          "{s}00careActivityWc3smell",
                                          "{s}01careActivityDrinkWaterDepletion",
                                          "{s}01careActivityDrinkWaterFilling",
                                          "{s}01careActivityEatFoodDepletion",
                                          "{s}01careActivityEatFoodFilling",
                                          "{s}01talkingHead{n}:4",
                                          "{s}01unhappyEmotion",
                                          "{s}01sleepyEyes",
                                          "{s}01sleepyYawning",
                                          "{s}01toyEmotion",
                                          "02emotionConfident",
                                          "02emotionGoofy",
                                          "02emotionLaugh",
                                          "02emotionMischievous",
                                          "02emotionOops",
                                          "02emotionSurprised",
                                          "02emotionThinking",
                                          "02emotionAngry",
                                          "02emotionBored",
                                          "02emotionSad",
                                          "03dirty",
                                          "04dirt0",
                                          "04dirt{n}:3",
                                          "adult00sleep{n}:4",
                                          "adult00sleepPrepare",
                                          "adult00sleepJump",
                                          "adult00sleepJumpStart",
                                          "adult00sleepJumpEnd",
                                          "adult00sleepWakeUp{n}:2",
                                          "adult00dressupJump",
                                          "adult00dressupJumpEnd",
                                          "dressupHappy{n}:4",
                                          "adult00closeUpDown",
                                          "adult00closeUpIdle{n}:2",
                                          "adult00closeUpIdleInteraction",
                                          "adult00closeUpIdleReaction",
                                          "adult00closeUpStand",
                                          "adult00birthdaySurprised2",
                                          "adult00birthdayHappy{n}:3",
                                          "adult00birthdayAppear",
                                          "adult00birthdayJubilee",
                                          "adult00birthdayBlow",
                                          "adult00birthdayEat",
                                          "adult00birthdayGrow",
                                          "adult00birthdayGrowHappy",
                                          "06age",
                                          "07ageDiaperPacifier",
                                          "07agePacifierRemove",
                                          "07ageDiaperRemove"};

// Expands a pattern into the names it stands for by calling itself, the stage first and then the
// number. "{s}00walk{n}:3" becomes "child00walk{n}:3" and "adult00walk{n}:3", which give three
// names apiece, six together. A pattern with neither mark comes back as it is, which ends the
// recursion.
std::vector<std::string> Written(const std::string& pattern) {
  const std::size_t stage = pattern.find("{s}"), number = pattern.find("{n}:");
  if (stage == pattern.npos && number == pattern.npos) return {pattern};
  std::vector<std::string> all;
  const auto add = [&](std::string name) {
    for (auto& one : Written(name)) all.push_back(one);
  };
  if (stage != pattern.npos) {
    // Replaces the three characters of "{s}". Each word gets a fresh copy of the pattern, so the
    // second one still finds the mark.
    for (const char* word : {"child", "adult"}) add(std::string(pattern).replace(stage, 3, word));
  } else {
    // The digit stands behind the four characters of "{n}:". Just one is read, so the highest
    // count is 9, and anything after it is dropped: the number has to end the pattern.
    for (int i = 1; i <= pattern[number + 4] - '0'; ++i) add(pattern.substr(0, number) + std::to_string(i));
  }
  return all;
}

class PetRigs : public testing::Test {
 protected:
  void SetUp() override { Files::SetFolders({}, {}); }
};

}  // namespace

TEST_F(PetRigs, HaveEveryAnimationThatTheGamePlaysOnThem) {
  AnimationWishes wishes;
  for (const std::string& pet : kPets)
    for (const std::string& pattern : kPlayed)
      for (const std::string& name : Written(pattern)) wishes.push_back({pet, name});
  for (const char* breed : {"Retriever", "Dalmatian", "Bernese", "Pomeranian", "Cockapoo", "RainbowCorgi", "PortoDog", "HuskyDog"})
    wishes.push_back({"dog", std::string("adult00idleSpecial") + breed});
  // The patterns come to 136 names a pet, 408 for three, and the breeds add 8, which makes 416.
  // Without this floor, a Written that yields few names or none would let the test pass, as
  // nothing would be missing.
  ASSERT_GT(wishes.size(), 400u);
  // These failures don't end the test, so one run lists all that is missing.
  for (const AnimationWish& missing : MissingAnimations(wishes)) ADD_FAILURE() << missing.rig << ": " << missing.animation;
}

// The eye would see it pop. (Those that turn on the spot may: they are as thin as paper then.)
TEST_F(PetRigs, NeverJumpFromOneFrameToTheNext) {
  // The limit holds for a sixtieth of a second, so 36 pixels mean 2160 a second.
  constexpr float kFurthest = 36;  // art pixels; a fast tail does 30
  for (const std::string& pet : kPets) {
    const auto data = SkeletonData::Load(pet);
    ASSERT_TRUE(data);
    for (const std::string& name : data->AnimationNames()) {
      if (!data->FindAnimation(name)->whole) continue;
      // Made anew for each animation, so that no fade or leftover pose from the one before gets
      // into the measurement.
      Skeleton skeleton(data);
      AnimationState state(data);
      // Not looped, because the frame loop below ends when this entry is complete.
      const Entry entry = state.Set(0, name, false);
      // Growth at 0.6 measures the pet at a size between child and adult.
      state.Set(6, "06age", true)->alpha = 0.6f;
      std::array<Vec2, 3> before;
      // Starts as true so that the first frame isn't compared: before holds no measured places
      // yet.
      bool wasTurning = true;
      float furthest = 0;
      for (; !entry->IsComplete(); state.Advance(1 / 60.0f)) {
        state.Apply(skeleton);
        std::array<Vec2, 3> now;
        for (std::size_t i = 0; i < now.size(); ++i)
          now[i] = skeleton.BonePosition(skeleton.FindBone(std::array{"head", "tail-3", "paw-front-near"}[i])) * kPixelsPerUnit;
        // The x axis of bone 0 has an x part of 1 while the pet faces us squarely. Turning on the
        // spot makes it narrower, so anything off by more than a thousandth counts as turning.
        const bool isTurning = std::abs(skeleton.pose().bones[0].x.x - 1) > 1e-3f;
        // Both ends of a step must be free of turning, so the first frame after a turn is left out
        // too and just becomes the new starting place.
        for (std::size_t i = 0; i < now.size() && !isTurning && !wasTurning; ++i)
          furthest = std::max(furthest, glm::distance(now[i], before[i]));
        before = now;
        wasTurning = isTurning;
      }
      // Checked once with the widest step, so a bad animation gives one message instead of one for
      // each frame.
      EXPECT_LT(furthest, kFurthest) << pet << " " << name;
    }
  }
}

// What follows on each other in the game must meet; a fade of a fifth of a second hides no more than this.
TEST_F(PetRigs, EndWhereTheNextAnimationOfASequenceBegins) {
  constexpr float kApart = 30;  // art pixels
  const std::vector<std::string> onTheLawn = {"adult00idle1", "adult00careActivityWc1", "adult00careActivityWc2", "adult00idle1"};
  // Neighbours in a list are compared, end against beginning, so a name in the middle is tested on
  // both sides.
  const std::vector<std::vector<std::string>> sequences = {
      {"child00idle1", "child00careActivityEatFirst", "child00careActivityEatSecond", "child00careActivityEatThird", "child00idle1"},
      {"child00idle1", "child00careActivityDrinkFirst", "child00careActivityDrinkSecond", "child00careActivityDrinkThird", "child00idle1"},
      {"adult00idle1", "adult00careActivityShower1", "adult00careActivityShower2", "adult00careActivityShower3",
       "adult00careActivityShower4", "adult00careActivityShower5", "adult00careActivityShower6", "adult00careActivityShower7",
       "adult00idle1"},
      {"adult00idle1", "adult00sleepJumpStart", "adult00sleepJump", "adult00sleepJumpEnd", "adult00sleepPrepare", "adult00sleep1",
       "adult00sleepWakeUp1", "adult00sleepJumpStart"},
      {"adult00sleep4", "adult00sleepWakeUp2", "adult00sleepJumpStart"},
      {"adult00idle1", "adult00closeUpStand", "adult00closeUpIdle1", "adult00closeUpIdleInteraction", "adult00closeUpIdleReaction",
       "adult00closeUpDown", "adult00idle1"},
      {"adult00birthdayGrow", "adult00birthdayGrowHappy", "adult00idle1"}};
  for (const std::string& pet : kPets) {
    const auto data = SkeletonData::Load(pet);
    ASSERT_TRUE(data);
    // Poses a new skeleton for each question, so the answer depends on the name and the moment
    // alone, with no fade from another animation.
    const auto headAt = [&](const std::string& name, bool atEnd) {
      Skeleton skeleton(data);
      AnimationState state(data);
      const Entry entry = state.Set(0, name, false);
      // Sets the time directly, which gives the exact last or first pose without running any
      // frames.
      entry->trackTime = atEnd ? entry->end : 0;
      // The comparison becomes 1 or 0: adult names are measured fully grown, the others without
      // growth. Each sequence keeps to one stage, so its heads are compared at one size.
      state.Set(6, "06age", true)->alpha = name.starts_with("adult");
      state.Apply(skeleton);
      return skeleton.BonePosition(skeleton.FindBone("head")) * kPixelsPerUnit;
    };
    const auto expectToMeet = [&](const std::vector<std::string>& sequence) {
      // Starts at 1 to look back at the name before: five names make four pairs.
      for (std::size_t i = 1; i < sequence.size(); ++i)
        EXPECT_LT(glm::distance(headAt(sequence[i - 1], true), headAt(sequence[i], false)), kApart)
            << pet << ": " << sequence[i - 1] << " -> " << sequence[i];
    };
    for (const auto& sequence : sequences) expectToMeet(sequence);
    if (pet == "dog") expectToMeet(onTheLawn);  // the others hop out of their litter box
  }
}
