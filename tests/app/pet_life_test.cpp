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

class PetLife : public testing::Test {
 protected:
  const TemporaryFolder data{"life"};

  static inline double today = 1.8e9;  // the wall clock when the program starts

  class Room : public engine::Driver {
   public:
    Room(const std::filesystem::path& data, const std::string& scene)
        : Driver({.draw = false, .scene = scene, .seed = 11, .data = data}),
          pet(*RoomPetBehaviour::PetsInRoom().at(0)) {}
    void BeginToPlay() {
      Wait(1.6f);
      Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      OpenAllGifts();
      MakePetsShy();
      KeepToysForTheTest();
      Wait(1);
    }
    void Hatch() {
      ASSERT_TRUE(WaitUntil([&] { return pet.GetUiModule()->hatchButton->IsActive(); }, 5));
      Tap("Hatch");
      ASSERT_TRUE(WaitUntil([&] { return pet.stage == Stage::Child && !pet.IsBusy(); }, 6));
    }
    static void EndTutorial() {
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
      if (engine::Scenes::Active().Name() != "DogRoom") RoomContract::setLevel(3);
    }
    static void Wish(RoomPetBehaviour& one, State care, float fullness = 0) {
      one.SetNextNeedStats(static_cast<int>(one.GetNeed(care) - one.needs.data()));
      one.GetNeed(care)->value = fullness;
    }
    void LookAt(Vec3 place) {
      CameraMovementController::instance->UpdateHorizontalPosition(place.x);
      Frames(1);
    }
    static Vec2 OnScreen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    // Takes a pet by its body, if it lets itself be taken.
    bool Take(RoomPetBehaviour& one) {
      LookAt(one.Position());
      const Vec2 body = OnScreen(one.GetAnimControl()->object().ToWorld({0, 1, 0}));
      for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) coin->object().SetLayer(engine::Layers::Named("Walls"), true);
      Press(body);
      Wait(0.5f);  // a shorter touch only pets it
      MoveTo(body + Vec2(20, -40));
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
        EXPECT_EQ(Saved(room.pet.MakeRecord()), Saved(LaterRecord()));
        EXPECT_FLOAT_EQ(room.pet.GetNeed(State::Drinking)->value, 0.8f);
        room.BeginToPlay();
        room.Wait(4);  // it says hello first
        EXPECT_TRUE(room.pet.GetNeed(State::Drinking)->ShouldBeActivated()) << "two minutes without water";
        EXPECT_TRUE(room.pet.GetUiModule()->NeedTagIsActive());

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
    EXPECT_EQ(room.pet.GetReservedBed(), -1);
    EXPECT_NE(room.pet.GetCurrentNeedIndex(), -1);
  });
}

TEST_F(PetLife, SleepsOnWhileThePlayerIsAway) {
  Play([](Room& room) {
    room.BeginToPlay();
    room.Hatch();
    room.pet.SetActionCompletedStat("Eating");  // the lesson that comes now is sleeping
    room.pet.SetActionCompletedStat("Drinking");
    RoomPetBehaviour::tutorialProgress = 3;
    room.pet.SetNextNeedStats(-1);
    room.pet.SnapToAction(*ActionControllerBase::GetSpecificAction(State::Sleeping));
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetSleepTime() > 0; }, 5));
    room.Wait(1);
    EXPECT_NEAR(room.pet.GetSleepTime(), RoomPetBehaviour::TUTORIAL_SLEEP_TIME - 1, 0.1f);
    TimeAway::Pass(2);
    EXPECT_NEAR(room.pet.GetSleepTime(), RoomPetBehaviour::TUTORIAL_SLEEP_TIME - 3, 0.1f);
    EXPECT_FALSE(room.pet.GetUiModule()->WakeUpButtonEnabled());
    room.pet.ReduceSleepTimeForMoney(60);
    room.Frames(2);
    EXPECT_TRUE(room.pet.GetUiModule()->WakeUpButtonEnabled());
  });
}

TEST_F(PetLife, BeginsAtTheHatchingHoweverLongTheEggLay) {
  Play([](Room& room) { room.BeginToPlay(); }, 3 * 86400);
  Play([](Room& room) {
    room.BeginToPlay();
    room.Hatch();
    EXPECT_LT(room.pet.GetAgeAlpha(true), 10);
    EXPECT_EQ(room.pet.GetAge(), 0);
  });
}

TEST_F(PetLife, GrowsUpOnItsFirstBirthday) {
  const auto isGrown = [](Room& room) {
    EXPECT_EQ(room.pet.stage, Stage::Adult);
    EXPECT_EQ(room.pet.GetAge(), 1);
    AnimationsController& look = *room.pet.GetAnimControl();
    EXPECT_FLOAT_EQ(look.GetSkeletonAnimation()->State().Current(6)->alpha, room.pet.GetAgeAnimationAlpha());
    EXPECT_NE(room.pet.GetCurrentNeedIndex(), -1);
    EXPECT_EQ(std::count_if(room.pet.needs.begin(), room.pet.needs.end(), [](auto& need) { return !need.locked; }), 1);
    EXPECT_TRUE(room.pet.GetNeed(State::Sleeping)->locked);
  };
  Play([&](Room& room) {
    room.BeginToPlay();
    Room::EndTutorial();
    room.Hatch();
    room.pet.SetAgeAlpha(30 * 60 - 2);  // the first birthday comes after half an hour of play
    room.Wait(1);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetUiModule()->IsTransitionButtonActive(); }, 30));
    EXPECT_FALSE(room.pet.HasNeed());
    const float childHeight = room.pet.kidAdultStageVisual->LocalScale().y;
    room.LookAt(room.pet.Position());
    room.Tap("Grow");
    ASSERT_TRUE(room.WaitUntil([] { return GameManager::instance->IsGamePaused(); }, 1)) << "no party";
    ASSERT_TRUE(room.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 40));
    room.Wait(1);
    isGrown(room);
    EXPECT_GT(room.pet.kidAdultStageVisual->LocalScale().y, childHeight);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
  });
  Play(isGrown);
}

namespace {

constexpr State kCare[] = {State::Eating, State::Drinking, State::Sleeping, State::Wc, State::Bathing};

// Each room with a small pet and a grown one that gets about in its own way.
struct Household {
  const char *room, *kind;
  PetTypes::Breed grown;
};

class Hands : public PetLife, public testing::WithParamInterface<Household> {
 protected:
  static ActionControllerBase& Activity(State care) { return *ActionControllerBase::GetSpecificAction(care); }

  // The room's first pet, and a grown one beside it.
  static std::vector<RoomPetBehaviour*> MoveIn(Room& room) {
    room.BeginToPlay();
    Room::EndTutorial();
    room.Hatch();
    auto& grown = *engine::Templates::Make(GetParam().kind, room.pet.GetPetContainer())->GetInChildren<RoomPetBehaviour>();
    grown.breed = GetParam().grown;
    room.Frames(5);
    grown.SetHatchConfirmed();
    room.Frames(5);
    grown.SetAdultTransitionConfirmed(true);
    room.Wait(1);
    EXPECT_TRUE(grown.IsAdult());
    return {&room.pet, &grown};
  }

  // Time passes, and no timer may count twice in a frame.
  static void Live(Room& room, float seconds) {
    struct Before {
      RoomPetBehaviour* pet;
      float age;
      std::vector<Pet::PetNeed> needs;
    };
    for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame) {
      std::vector<Before> all;
      for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) all.push_back({pet, pet->GetAgeAlpha(true), pet->needs});
      room.Frames(1);
      const float passed = Time::Delta() * 1.01f;
      for (const auto& [pet, age, needs] : all) {
        EXPECT_LE(pet->GetAgeAlpha(true), age + passed);
        for (std::size_t i = 0; i < needs.size(); ++i)
          EXPECT_GE(pet->needs[i].value, needs[i].value - passed * std::max(needs[i].decreaseRate, pet->needs[i].decreaseRate) - 1e-6f);
      }
    }
  }

  // A free pet goes off to do something. Whatever it does: wait until some moment of it.
  static void LetBegin(Room& room, RoomPetBehaviour& pet, State care) {
    if (!pet.IsBusy()) {
      pet.SetPosition({Activity(care).object().Position().x + Random::Range(-3.0f, 3.0f), 0, 1.5f});
      Room::Wish(pet, care);
      Live(room, 0.1f);
      if (!pet.IsBusy() && pet.GetCurrentNeed()) pet.PerformNeedTagAction();
    }
    Live(room, Random::Range(0.0f, 6.0f));
    if (!pet.GetUiModule()->WakeUpButtonEnabled() || Random::Range(0, 2) == 0) return;
    pet.WakeUp();
    Live(room, Random::Range(0.0f, 3.0f));
  }

  static void ExpectAllComeToRest(Room& room, const std::vector<RoomPetBehaviour*>& pets) {
    const auto isBusy = [](RoomPetBehaviour* pet) { return pet->IsBusy(); };
    for (int second = 0; second < 90 && std::any_of(pets.begin(), pets.end(), isBusy); ++second) {
      for (RoomPetBehaviour* pet : pets) {
        if (!pet->IsBusy()) pet->LockAllStats(nullptr);
        if (pet->GetUiModule()->WakeUpButtonEnabled()) pet->WakeUp();
      }
      Live(room, 1);
    }
    for (RoomPetBehaviour* pet : pets) {
      SCOPED_TRACE(EnumName(pet->breed) + ": " + EnumName(pet->GetCurrentState()) + " after " + EnumName(pet->GetPrevState()));
      EXPECT_FALSE(pet->IsBusy()) << "stuck";
      EXPECT_EQ(pet->object().Parent()->Parent(), pet->GetPetContainer());
      EXPECT_NEAR(pet->Position().y, 0, 0.05f);
      EXPECT_TRUE(pet->sortingGroup->IsEnabled());
      EXPECT_FALSE(pet->boneFollower->IsEnabled());
      EXPECT_TRUE(pet->GetUiModule()->object().IsActive());
      EXPECT_EQ(pet->GetReservedBed(), -1);
    }
    for (State care : kCare) EXPECT_FALSE(Activity(care).assignedPet) << EnumName(care) << " waits for nobody";
  }
};

}  // namespace

TEST_P(Hands, MayTakePetsAtAnyMoment) {
  Play(
      [](Room& room) {
        const std::vector<RoomPetBehaviour*> pets = MoveIn(room);
        const int errors = engine::Log::ErrorCount();
        int taken = 0;
        std::set<State> takenFrom;
        for (int attempt = 1; attempt < 500 && taken < 100 && !HasFailure(); ++attempt) {
          RoomPetBehaviour& pet = *Random::Pick(pets);
          const State care = kCare[Random::Range(0, 5)];
          LetBegin(room, pet, care);
          const State before = pet.GetCurrentState();
          if (room.Take(pet)) ++taken, takenFrom.insert(before);
          const Vec3 floor = pet.Position() + Vec3(Random::Range(-4.0f, 4.0f), 0, -2);
          room.PutDownAt(Random::Range(0, 2) == 0 ? floor : Activity(care).object().Position() + Vec3(0, 0.8f, 0));
          if (attempt % 25 == 0) ExpectAllComeToRest(room, pets);
        }
        EXPECT_EQ(taken, 100);
        EXPECT_GE(takenFrom.size(), 7u) << "the hands came always at the same moment";
        ExpectAllComeToRest(room, pets);
        EXPECT_EQ(engine::Log::ErrorCount(), errors);

        const Vec3 places[] = {pets[0]->Position(), pets[1]->Position()};  // and they live on
        Live(room, 60);
        for (int i : {0, 1}) EXPECT_GT(glm::distance(pets[static_cast<std::size_t>(i)]->Position(), places[i]), 0.1f);
      },
      0, GetParam().room);
}

INSTANTIATE_TEST_SUITE_P(Rooms, Hands,
                         testing::Values(Household{"DogRoom", "pets/dog", PetTypes::Breed::rainbowCorgi},
                                         Household{"CatRoom", "pets/cat", PetTypes::Breed::galaxyCat},
                                         Household{"BunnyRoom", "pets/bunny", PetTypes::Breed::blackBunny}),
                         [](const auto& household) { return std::string(household.param.room); });
