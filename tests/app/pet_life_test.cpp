// A pet's life as the player sees it, over restarts and hours away, and under the hands of a child that picks it up whenever it likes.

#include <filesystem>

#include "engine/play/driver.h"
#include "engine/scene/layers.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/coin_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/company.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using State = PetTypes::State;
using Stage = PetTypes::Stage;

// What is saved of a pet, as text.
std::string Saved(PetData record) {
  record.hatchTime = 0;  // of no meaning once it has hatched
  return engine::ToJsonText(record, 1);
}

// Each test is a chain of Play calls over one data folder. Every call is a separate run of the
// game that loads what the one before it saved, with a wall clock moved on by the hours away.
class PetLife : public testing::Test {
 protected:
  const TemporaryFolder data{"life"};

  // Static, so that the clock's function needs no capture and the time never runs back from one
  // run to the next. Only the time away is added after a run, not the time played.
  static inline double today = 1.8e9;  // the wall clock when the program starts

  class Room : public engine::Driver {
   public:
    Room(const std::filesystem::path& data, const std::string& scene)
        : Driver({.draw = false, .scene = scene, .seed = 11, .data = data}),
          pet(*RoomPetBehaviour::PetsInRoom().at(0)) {}
    // ASSERT needs a function that returns nothing, and it leaves only that function. If play does
    // not begin, the test goes on after the call and fails further down as well.
    void BeginToPlay() {
      Wait(1.6f);
      Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      OpenAllGifts();
      MakePetsShy();
      KeepToysForTheTest();
      Wait(1);
    }
    // Goes the player's way, through the button over the egg, which may take up to 5 seconds to
    // appear.
    void Hatch() {
      ASSERT_TRUE(WaitUntil([&] { return pet.GetUiModule()->hatchButton->IsActive(); }, 5));
      Tap("Hatch");
      ASSERT_TRUE(WaitUntil([&] { return pet.stage == Stage::Child && !pet.IsBusy(); }, 6));
    }
    static void EndTutorial() {
      // The step is set in the saved stats and in the running game alike, so that the two agree.
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
      if (engine::Scenes::Active().Name() != "DogRoom") RoomContract::setLevel(3);
    }
    static void Wish(RoomPetBehaviour& one, State care, float fullness = 0) {
      // GetNeed points into the pet's own needs, so the distance from their beginning is the
      // index: the third need gives 2.
      one.SetNextNeedStats(static_cast<int>(one.GetNeed(care) - one.needs.data()));
      one.GetNeed(care)->value = fullness;
    }
    void LookAt(Vec3 place) {
      CameraMovementController::instance->UpdateHorizontalPosition(place.x);
      // The frame lets the camera arrive before places are turned into points on the screen.
      Frames(1);
    }
    static Vec2 OnScreen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    // Takes a pet by its body, if it lets itself be taken.
    bool Take(RoomPetBehaviour& one) {
      LookAt(one.Position());
      const Vec2 body = OnScreen(one.GetAnimControl()->object().ToWorld({0, 1, 0}));
      // Moved to another layer, so that a coin lying in front of the pet doesn't catch the touch.
      for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) coin->object().SetLayer(engine::Layers::Named("Walls"), true);
      Press(body);
      Wait(0.5f);  // a shorter touch only pets it
      MoveTo(body + Vec2(20, -40));
      // The finger is still down, whatever the answer; PutDownAt is what lifts it.
      return one.GetCurrentState() == State::Dragged;
    }
    void PutDownAt(Vec3 place) {
      MoveTo(OnScreen(place));
      Wait(0.1f);
      Release();
    }

    RoomPetBehaviour& pet;
  };

  // Plays, then leaves the game alone for that long.
  void Play(const std::function<void(Room&)>& play, double secondsAway = 60, const std::string& scene = "DogRoom") {
    Session([&] {
      // Set before the room is made, because the time since the last save is worked out when it
      // loads.
      Time::SetWallClock([] { return today + Time::Unscaled(); });
      Room room(data, scene);
      play(room);
    });
    today += secondsAway;
  }
};

// What a pet's record must be when it comes back: as it was saved, but older by at most a tenth of the time that growing up takes.
PetData LaterRecord() {
  PetData record = DataManager::LoadData<PetData>("retriever_Data").value();
  EXPECT_GT(PlayerController::instance->secondsSinceLastSave, 60);
  // The limit is 0.1 * 240 * 60 = 1440 seconds. Two minutes away count in full, while of six
  // hours, 21600 seconds, only 1440 do.
  record.ageAlpha += std::min(static_cast<float>(PlayerController::instance->secondsSinceLastSave), 0.1f * 240 * 60);
  return record;
}

}  // namespace

TEST_F(PetLife, GoesOnSixHoursLaterWhereItWasLeft) {
  Play(
      [](Room& room) {
        room.BeginToPlay();
        room.Hatch();
        ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetUiModule()->NeedTagIsActive(); }, 10));
        room.Tap("Wish");
        ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetCurrentState() == State::Eating; }, 20));
        room.Wait(0.5f);
        ASSERT_TRUE(room.Take(room.pet)) << "in the middle of its meal";
        room.PutDownAt(room.pet.Position() + Vec3(3, 0, -2));
        room.Wait(1);
        EXPECT_FALSE(room.pet.IsBusy());
        Room::EndTutorial();
        Room::Wish(room.pet, State::Drinking, 0.8f);
      },
      120);
  Play(
      [](Room& room) {
        // Compared before play begins, as the needs and the age change once time runs.
        EXPECT_EQ(Saved(room.pet.MakeRecord()), Saved(LaterRecord()));
        EXPECT_FLOAT_EQ(room.pet.GetNeed(State::Drinking)->value, 0.8f);
        room.BeginToPlay();
        EXPECT_TRUE(room.pet.GetNeed(State::Drinking)->ShouldBeActivated()) << "two minutes without water";
        EXPECT_TRUE(room.WaitUntil([&] { return room.pet.GetUiModule()->NeedTagIsActive(); }, 10));  // it says hello first

        Room::Wish(room.pet, State::Sleeping);
        room.Wait(0.5f);
        room.LookAt(room.pet.Position());
        room.Tap("Wish");
        ASSERT_TRUE(room.WaitUntil([&] { return room.pet.IsInBed() && room.pet.GetUiModule()->WakeUpButtonEnabled(); }, 30));
      },
      6 * 3600);
  Play([](Room& room) {
    EXPECT_EQ(Saved(room.pet.MakeRecord()), Saved(LaterRecord()));
    room.BeginToPlay();
    EXPECT_EQ(room.pet.GetCurrentState(), State::Sleeping);
    EXPECT_TRUE(room.pet.IsInBed());
    room.LookAt(room.pet.Position());
    room.Tap("Wake Up");
    ASSERT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 15));
    // Once awake, the pet must have given its bed back; -1 stands for none.
    EXPECT_EQ(room.pet.GetReservedBed(), -1);
    EXPECT_NE(room.pet.GetCurrentNeedIndex(), -1);
  });
}

TEST_F(PetLife, SleepsOnWhileThePlayerIsAway) {
  Play([](Room& room) {
    room.BeginToPlay();
    room.Hatch();
    // With eating and drinking marked as done and the step at 3, sleeping is the lesson in turn,
    // and its sleep has a length of its own.
    room.pet.SetActionCompletedStat("Eating");  // the lesson that comes now is sleeping
    room.pet.SetActionCompletedStat("Drinking");
    RoomPetBehaviour::tutorialProgress = 3;
    room.pet.SetNextNeedStats(-1);
    room.pet.SnapToAction(*ActionControllerBase::GetSpecificAction(State::Sleeping));
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetSleepTime() > 0; }, 5));
    room.Wait(1);
    EXPECT_NEAR(room.pet.GetSleepTime(), RoomPetBehaviour::TUTORIAL_SLEEP_TIME - 1, 0.1f);
    // Two seconds away count like two seconds of play: with the one already waited, 3 are gone.
    TimeAway::Pass(2);
    EXPECT_NEAR(room.pet.GetSleepTime(), RoomPetBehaviour::TUTORIAL_SLEEP_TIME - 3, 0.1f);
    EXPECT_FALSE(room.pet.GetUiModule()->WakeUpButtonEnabled());
    room.pet.ReduceSleepTimeForMoney(60);
    room.Frames(2);
    EXPECT_TRUE(room.pet.GetUiModule()->WakeUpButtonEnabled());
  });
}

TEST_F(PetLife, BeginsAtTheHatchingHoweverLongTheEggLay) {
  // Three days pass over an egg that has not hatched.
  Play([](Room& room) { room.BeginToPlay(); }, 3 * 86400);
  Play([](Room& room) {
    room.BeginToPlay();
    room.Hatch();
    // Had the days before hatching counted, even the limited 1440 seconds would be far above 10.
    EXPECT_LT(room.pet.GetAgeAlpha(true), 10);
    EXPECT_EQ(room.pet.GetAge(), 0);
  });
}

TEST_F(PetLife, GrowsUpOnItsFirstBirthday) {
  // Checked twice, right after the party and again after a restart, so what it asks for must also
  // be in the save.
  const auto isGrown = [](Room& room) {
    EXPECT_EQ(room.pet.stage, Stage::Adult);
    EXPECT_EQ(room.pet.GetAge(), 1);
    AnimationsController& look = *room.pet.GetAnimControl();
    // Track 6 carries the look of the age, so its strength must follow the pet's age.
    EXPECT_FLOAT_EQ(look.GetSkeletonAnimation()->State().Current(6)->alpha, room.pet.GetAgeAnimationAlpha());
    EXPECT_NE(room.pet.GetCurrentNeedIndex(), -1);
    EXPECT_EQ(std::count_if(room.pet.needs.begin(), room.pet.needs.end(), [](auto& need) { return !need.locked; }), 1);
    EXPECT_TRUE(room.pet.GetNeed(State::Sleeping)->locked);
  };
  Play([&](Room& room) {
    room.BeginToPlay();
    Room::EndTutorial();
    room.Hatch();
    // Two seconds short of 1800: after one more second the button must still be missing, and soon
    // after that it must come.
    room.pet.SetAgeAlpha(30 * 60 - 2);  // the first birthday comes after half an hour of play
    room.Wait(1);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetUiModule()->IsTransitionButtonActive(); }, 30));
    EXPECT_FALSE(room.pet.HasNeed());
    // Kept from before the party, to see that the pet has really grown.
    const float childHeight = room.pet.kidAdultStageVisual->LocalScale().y;
    room.LookAt(room.pet.Position());
    room.Tap("Grow");
    // The pause is the sign that the party has begun, and its end the sign that it is over.
    ASSERT_TRUE(room.WaitUntil([] { return GameManager::instance->IsGamePaused(); }, 1)) << "no party";
    ASSERT_TRUE(room.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 40));
    room.Wait(1);
    isGrown(room);
    EXPECT_GT(room.pet.kidAdultStageVisual->LocalScale().y, childHeight);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
  });
  // Checked as loaded, without pressing play first.
  Play(isGrown);
}
