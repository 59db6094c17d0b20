// FindMissingObjects played by somebody who taps anywhere in the box, pauses, takes the second chance or doesn't.
#include <cstdlib>

#include "engine/play/driver.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/core/stats.h"
#include "game/minigames/find_missing/cat_controller.h"
#include "game/minigames/find_missing/difficulty_controller.h"
#include "game/minigames/find_missing/level_manager.h"
#include "game/minigames/find_missing/transition_controller.h"
#include "game/minigames/scene/base_companions_skin_controller.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/session.h"

using FindMissingObjects::DifficultyController;
using FindMissingObjects::DroppedItem;
using FindMissingObjects::LevelCreator;
using FindMissingObjects::LevelManager;

namespace {

// Plays the game through a driver that draws nothing: the constructor gets past the club screen,
// StartLevel loads a chosen level, and the tests then tap food in the box until a popup says won
// or lost. Game() looks the manager up anew at each call, because loading a level replaces it; a
// reference kept across StartLevel would belong to the old scene. Analytics events are counted by
// name in sent.
class FindMissingTest : public testing::Test {
 protected:
  FindMissingTest() : data("find-missing"), play({.draw = false, .scene = "FindMissingObjects", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  static LevelManager& Game() { return *LevelManager::instance; }
  void StartLevel(int level) {
    SavedStats::SetStat(Stats::TRASH_PANDA_LVL, level);
    // The old manager may still be the instance right after LoadScene, so a check for null alone
    // could pass too early. Its address is kept for comparison and isn't dereferenced. A failed
    // assertion leaves just this helper, and the calling test runs on.
    const LevelManager* before = LevelManager::instance.get();
    ScenesManagement::instance->LoadScene("FindMissingObjects");
    ASSERT_TRUE(play.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5));
    play.Frames(3);
  }
  static bool HasEnded() { return Game().gameWonPopup->IsActive() || Game().gameOverPopup->IsActive(); }

  void TouchFood(const DroppedItem& item) { play.TapAt(Vec2(engine::Camera::Main()->WorldToScreen(item.object().Position()))); }

  // A guess every third of a second; about half of them are good.
  void PlayRound(bool takesTheChance) {
    // The frame limit turns a round that hangs into a failed assertion below instead of an endless
    // test.
    for (int frame = 0; frame < 30000 && !HasEnded(); ++frame) {
      // Set again in each frame without a pause, so that the speed holds after anything else has
      // changed it. During a pause it is left alone, because this loop would otherwise overrule
      // it.
      if (!Game().isPaused) Time::SetScale(5);
      if (Game().noMoreLivesPopup->IsActive()) takesTheChance ? Game().OnWatchAdClicked() : Game().EnableLoseScreen();
      if (Game().inputAllowed && frame % 5 == 0) {
        const auto& box = Game().CurrentStage().dropped;
        Ref<DroppedItem> item = Random::Pick(box);
        // A wrong pick is sometimes drawn once more, and the second draw may be wrong as well.
        // With a third of the box right and a redraw half the time, a guess is good with 1/3 + 2/3
        // * 1/2 * 1/3 = 4/9.
        if (!item->isTarget && Random::Range(0, 2) == 0) item = Random::Pick(box);
        TouchFood(*item);
      }
      if (Random::Range(0, 90) == 0) Game().OnPause();
      play.Frames(1);
      if (Game().isPaused && Random::Range(0, 4) == 0) Game().OnResume();
    }
    Time::SetScale(1);
    ASSERT_TRUE(HasEnded());
  }

  const TemporaryFolder data;
  engine::Driver play;
  std::map<std::string, int> sent;
  // Declared last and therefore destroyed first: the event handler is registered with it and
  // writes to sent, which still exists at that moment. In the same way data outlives play, which
  // is given that folder.
  Tracked life;
};

}  // namespace

// PETS_ROUNDS=1000 plays as many.
TEST_F(FindMissingTest, AnyRoundEndsOnceAndIsPaidOnce) {
  const char* wish = std::getenv("PETS_ROUNDS");
  const int rounds = wish ? std::atoi(wish) : 8;
  int won = 0;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE("round " + std::to_string(round));
    Random::Seed(static_cast<std::uint64_t>(round));
    // Money is read before the level loads, so a payment made while loading would count too.
    // Levels run from 0 to 13 and then start over: round 14 plays level 0 again.
    const int level = round % 14, money = PlayerController::player->GetMoney();
    StartLevel(level);
    sent.clear();
    PlayRound(round % 3 != 0);
    const bool isWon = Game().gameWonPopup->IsActive();
    won += isWon;
    // One more second, in which a repeated win, loss or payment would still show up in the checks
    // below.
    play.Wait(1);
    // A bool counts as 0 or 1 here: a win at level 4 must store 5, a loss must leave 4.
    EXPECT_EQ(SavedStats::GetStat(Stats::TRASH_PANDA_LVL), level + isWon);
    EXPECT_EQ(sent["session_time_won"], isWon);
    EXPECT_EQ(sent["session_time_lost"], !isWon);
    const char* number = isWon ? "End Screens/Win/Panel/Stars/Number" : "End Screens/Lose/Panel/Level";
    EXPECT_EQ(play.Find(number)->Get<engine::Text>()->text, engine::Format("LEVEL {0}", level + 1));
    // At this point a win hasn't changed the money, while a loss has already added the reward.
    EXPECT_EQ(PlayerController::player->GetMoney() - money, isWon ? 0 : Game().GetReward());
  }
  EXPECT_GT(won, 0);
  RecordProperty("won", won);
}

// Whoever touches nothing but what was stolen wins every level, and no heart breaks.
TEST_F(FindMissingTest, WhatWasStolenIsNeverTheWrongFood) {
  for (int level = 0; level < LevelCreator::instance->LevelCount(); ++level) {
    SCOPED_TRACE("level " + std::to_string(level));
    StartLevel(level);
    Time::SetScale(5);
    std::size_t next = 0;
    for (int frame = 0; frame < 3000 && !HasEnded(); ++frame) {
      const auto& box = Game().CurrentStage().dropped;
      // While input is locked the position goes back to 0, so a new stage is searched from its
      // first item. Each open frame looks at one item and wraps at the end: in a box of 5,
      // position 5 is item 0 again. Wrong food costs a frame but gets no tap.
      if (!Game().inputAllowed) next = 0;
      else if (const Ref<DroppedItem> item = box.at(next++ % box.size()); item->isTarget) TouchFood(*item);
      play.Frames(1);
    }
    Time::SetScale(1);
    EXPECT_TRUE(Game().gameWonPopup->IsActive());
    for (const auto& heart : Game().livesImages) EXPECT_FALSE(heart->overrideSprite);
  }
}

TEST_F(FindMissingTest, WhoFindsWhatTheChefThinksOfWinsTheFirstLevel) {
  StartLevel(0);
  const auto* lesson = &Game().CurrentStage();
  Time::SetScale(5);
  for (int frame = 0; frame < 3000 && !HasEnded(); ++frame) {
    play.Frames(1);
    if (!Game().inputAllowed || !Game().thought->IsActiveInHierarchy()) continue;
    const auto& box = Game().CurrentStage().dropped;
    // The bubble must show a food that lies in the box: the search goes by sprite and its result
    // is used at once.
    auto& food = **std::find_if(box.begin(), box.end(), [](auto& item) { return item->GetSprite() == Game().thoughtImage->sprite; });
    EXPECT_EQ(food.hand->IsActive(), &Game().CurrentStage() == lesson) << "a hand shows how it is done";
    TouchFood(food);
  }
  Time::SetScale(1);
  EXPECT_TRUE(Game().gameWonPopup->IsActive());
}

TEST_F(FindMissingTest, ThereIsOneChefWhenAllHeartsAreBroken) {
  StartLevel(3);
  ASSERT_TRUE(play.WaitUntil([] { return Game().inputAllowed; }, 20));
  // Input closes with the last heart, so it is asked again before each tap. The assertion below
  // then proves that the box held enough wrong food.
  for (const auto& item : Game().CurrentStage().dropped)
    if (!item->isTarget && Game().inputAllowed) TouchFood(*item);
  ASSERT_FALSE(Game().inputAllowed);
  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  if (Game().isPaused) play.Tap("End Screens/Pause/Panel/Play");
  ASSERT_TRUE(play.WaitUntil([] { return Game().noMoreLivesPopup->IsActive(); }, 5));
  play.Wait(1);
  EXPECT_FALSE(FindMissingObjects::CatController::instance->animControlUI->object().IsActive()) << "another one stands in the box";
}

// A small child can't read the dishes: whoever finds nothing for a while is helped, in every level.
TEST_F(FindMissingTest, WhoIsAtALossIsHelped) {
  StartLevel(LevelCreator::TUTORIAL_LEVEL_COUNT);
  ASSERT_TRUE(play.WaitUntil([] { return Game().inputAllowed; }, 20));
  play.Wait(1);
  EXPECT_FALSE(Game().thought->IsActive());
  // One second has passed already, so the bubble is checked at TIME_TO_THINK + 1 and the hand,
  // after waiting the difference, at TIME_TO_SHOW_HAND + 1. The extra second keeps both checks off
  // the exact moment of change.
  play.Wait(LevelManager::TIME_TO_THINK);
  EXPECT_TRUE(Game().thought->IsActive());
  const auto& box = Game().CurrentStage().dropped;
  const auto shown = [&] { return std::find_if(box.begin(), box.end(), [](auto& item) { return item->hand->IsActive(); }); };
  EXPECT_EQ(shown(), box.end());
  play.Wait(LevelManager::TIME_TO_SHOW_HAND - LevelManager::TIME_TO_THINK);
  ASSERT_NE(shown(), box.end());
  TouchFood(**shown());
  play.Frames(2);
  EXPECT_EQ(shown(), box.end());
  EXPECT_FALSE(Game().thought->IsActive());
}

TEST_F(FindMissingTest, TheLittleFriendComesIntoTheBoxWithTheChefAndLeavesWithHim) {
  for (const CompanionBreed breed : {CompanionBreed::Frog1, CompanionBreed::Butterfly1}) {
    StartLevel(0);
    play.Find("Friends")->Get<MiniGames::BaseCompanionsSkinController>()->SpawnCompanions(breed);
    const auto friends = play.Find("Friends")->GetAllInChildren<Companion::MinigameCompanionController>();
    ASSERT_EQ(friends.size(), 2u);
    const Object& little = friends.back()->object();  // the first one waits at the juicer
    ASSERT_TRUE(play.WaitUntil([] { return FindMissingObjects::TransitionController::instance->IsInsideBox(); }, 20));
    // Just after the box is entered the friend is still off to the side; a second later it must
    // stand at exactly 0. A pause sends it out and hides the one at the juicer, and resuming
    // undoes both.
    EXPECT_GT(little.LocalPosition().x, 3);
    play.Wait(1);
    EXPECT_EQ(little.LocalPosition().x, 0);
    play.Tap("HUD/Frame/Pause");
    play.Wait(0.5f);
    EXPECT_GT(little.LocalPosition().x, 3);
    EXPECT_EQ(friends.front()->animControl->GetAlpha(), 0);
    play.Tap("End Screens/Pause/Panel/Play");
    play.Wait(1);
    EXPECT_EQ(little.LocalPosition().x, 0);
    EXPECT_EQ(friends.front()->animControl->GetAlpha(), 1);
  }
}

TEST_F(FindMissingTest, TheKitchenAnswersTaps) {
  StartLevel(0);
  play.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 5);
  const std::tuple<const char*, int, std::string> things[] = {
      {"Kitchen/Juicer", 2, "01toot"}, {"Kitchen/Bread Box", 3, "01knock"}, {"Kitchen/Chef", 1, "adult00minigameChefHappy"}};
  for (const auto& [thing, track, animation] : things) {
    play.Tap(std::string(thing) + "/Touch");
    EXPECT_TRUE(play.Find(thing)->Get<AnimationsController>()->GetCurrentAnimationName(track).starts_with(animation)) << thing;
  }
  Object& food = Game().CurrentStage().initial.front()->object();  // not the one that will be stolen
  play.Wait(1);
  const Vec3 before = food.LocalScale();
  play.TapAt(Vec2(engine::Camera::Main()->WorldToScreen(food.Position())));
  play.Wait(0.1f);
  EXPECT_NE(food.LocalScale(), before);
}

TEST_F(FindMissingTest, EveryStolenFoodLiesInTheBoxAndFindsItsWayHome) {
  const LevelCreator& creator = *LevelCreator::instance;
  for (int level = 0; level < creator.LevelCount(); ++level)
    for (const auto& saved : creator.GetLevel(level).stages)
      for (const int offset : {0, 3}) {
        const auto stage = creator.MakeStage(saved, offset);
        int missing = 0, found = 0;
        for (const auto& item : stage.initial) missing += item->isTarget;
        // A stolen food counts when a stolen one of the same sprite stood exactly where this one
        // is to return. The right picture with the wrong place leaves found below missing.
        for (const auto& item : stage.dropped)
          for (const auto& home : stage.initial)
            if (item->isTarget && home->isTarget && item->GetSprite() == home->GetSprite() &&
                Vec2(home->object().Position()) == item->syncedPos)
              ++found;
        EXPECT_GT(missing, 0) << "level " << level;
        EXPECT_EQ(found, missing) << "level " << level << ", offset " << offset;
        stage.root->Destroy();
      }
}

TEST_F(FindMissingTest, LevelsGoOnForEver) {
  const LevelCreator& creator = *LevelCreator::instance;
  // Behind the last level the ones after the tutorial repeat. With 10 levels and 3 tutorials 7
  // repeat: index 9 stays 9, 10 becomes 3, 16 becomes 9 and 17 becomes 3 again.
  const int count = creator.LevelCount(), repeated = count - LevelCreator::TUTORIAL_LEVEL_COUNT;
  EXPECT_EQ(creator.CalculateActualLevelIndex(count - 1), count - 1);
  EXPECT_EQ(creator.CalculateActualLevelIndex(count), 3);
  EXPECT_EQ(creator.CalculateActualLevelIndex(count + repeated - 1), count - 1);
  EXPECT_EQ(creator.CalculateActualLevelIndex(count + repeated), 3);
  const DifficultyController& difficulty = *DifficultyController::instance;
  // Past the list its last three entries take turns: with 10 entries, levels 10, 11, 12 and 13 get
  // entries 7, 8, 9 and 7.
  const int last = static_cast<int>(difficulty.difficultyList.size());
  for (int i = 0; i < 4; ++i)
    EXPECT_EQ(difficulty.GetLevelDifficulty(last + i), difficulty.difficultyList[static_cast<std::size_t>(last - 3 + i % 3)]);
}
