// A pet's life as the player sees it, over restarts and hours away, and under the hands of a child that picks it up whenever it likes.

#include <filesystem>

#include "engine/play/driver.h"
#include "game/core/camera_movement_controller.h"
#include "game/core/data_manager.h"
#include "game/core/game_manager.h"
#include "game/core/player_controller.h"
#include "game/core/room_contract.h"
#include "game/core/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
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
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("pets-life-" + std::to_string(getpid()));
  ~PetLife() override { std::filesystem::remove_all(data); }

  static inline double today = 1.8e9;  // the wall clock when the program starts

  class Room : public engine::Driver {
   public:
    Room(const std::filesystem::path& data, const std::string& scene)
        : Driver({.draw = false, .scene = scene, .seed = 11, .data = data, .content = PETS_CONTENT}), pet(*RoomPetBehaviour::PetsInRoom().at(0)) {}
    void BeginToPlay() {
      Wait(1.6f);
      Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      Wait(1);
    }
    void Hatch() {
      ASSERT_TRUE(WaitUntil([&] { return pet.GetUiModule()->hatchButton->IsActive(); }, 5));
      Tap("Hatch");
      ASSERT_TRUE(WaitUntil([&] { return pet.stage == Stage::Child; }, 2));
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
      Press(body);
      Wait(0.15f);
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
  record.ageAlpha += std::min(static_cast<float>(PlayerController::instance->secondsSinceLastSave), 0.1f * 150 * 60);
  return record;
}

}  // namespace

TEST_F(PetLife, GoesOnSixHoursLaterWhereItWasLeft) {
  Play([](Room& room) {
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
  }, 120);
  Play([](Room& room) {
    EXPECT_EQ(Saved(room.pet.MakeRecord()), Saved(LaterRecord()));
    EXPECT_FLOAT_EQ(room.pet.GetNeed(State::Drinking)->value, 0.8f);
    room.BeginToPlay();
    EXPECT_TRUE(room.pet.GetNeed(State::Drinking)->ShouldBeActivated()) << "two minutes without water";
    EXPECT_TRUE(room.pet.GetUiModule()->NeedTagIsActive());

    Room::Wish(room.pet, State::Sleeping);
    room.Wait(0.5f);
    room.LookAt(room.pet.Position());
    room.Tap("Wish");
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.IsInBed() && room.pet.GetUiModule()->WakeUpButtonEnabled(); }, 30));
  }, 6 * 3600);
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
    room.pet.SetAgeAlpha(8 * 60 - 2);  // the first birthday comes after eight minutes of play
    room.Wait(1);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetUiModule()->IsTransitionButtonActive(); }, 30));
    EXPECT_FALSE(room.pet.HasNeed());
    const float childHeight = room.pet.kidAdultStageVisual->LocalScale().y;
    room.LookAt(room.pet.Position());
    room.Tap("Grow");
    room.Wait(2.5f);
    isGrown(room);
    EXPECT_GT(room.pet.kidAdultStageVisual->LocalScale().y, childHeight);
    EXPECT_FALSE(room.pet.GetUiModule()->IsTransitionButtonActive());
  });
  Play(isGrown);
}

namespace {

// Lets time pass and looks at every pet's timers in each frame.
class Watched {
 public:
  explicit Watched(engine::Driver& play) : play_(play) {}

  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) Frame();
  }
  void Frame() {
    struct Before {
      RoomPetBehaviour* pet;
      float age;
      std::vector<Pet::PetNeed> needs;
    };
    std::vector<Before> all;
    for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) all.push_back({pet, pet->GetAgeAlpha(true), pet->needs});
    play_.Frames(1);
    for (const Before& before : all) {
      EXPECT_LE(before.pet->GetAgeAlpha(true), before.age + Time::Delta() * 1.01f) << "grew twice in a frame";
      for (std::size_t i = 0; i < before.needs.size(); ++i)
        EXPECT_GE(before.pet->needs[i].value, before.needs[i].value - Time::Delta() * 1.01f * std::max(before.needs[i].decreaseRate, before.pet->needs[i].decreaseRate) - 1e-6f)
            << "a wish fell twice in a frame";
    }
  }

 private:
  engine::Driver& play_;
};

// Each room with a small pet and a grown one that gets about in its own way.
struct Household {
  const char *room, *kind;
  PetTypes::Breed grown;
};
class Hands : public PetLife, public testing::WithParamInterface<Household> {};

}  // namespace

TEST_P(Hands, MayTakePetsAtAnyMoment) {
  Play([](Room& room) {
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
    ASSERT_TRUE(grown.IsAdult());

    const std::vector<RoomPetBehaviour*> pets{&room.pet, &grown};
    const std::vector<State> care{State::Eating, State::Drinking, State::Sleeping, State::Wc, State::Bathing};
    const auto activity = [&](State kind) { return ActionControllerBase::GetSpecificAction(kind); };
    const int errors = engine::Log::ErrorCount();
    Watched life(room);

    const auto comeToRest = [&] {
      for (int second = 0; second < 90; ++second) {
        if (std::none_of(pets.begin(), pets.end(), [](auto* pet) { return pet->IsBusy(); })) return;
        for (RoomPetBehaviour* pet : pets) {
          if (!pet->IsBusy()) pet->LockAllStats(nullptr);
          if (pet->GetUiModule()->WakeUpButtonEnabled()) pet->WakeUp();
        }
        life.Wait(1);
      }
    };
    const auto expectNothingLeft = [&] {
      for (RoomPetBehaviour* pet : pets) {
        SCOPED_TRACE(EnumName(pet->breed) + " " + EnumName(pet->GetCurrentState()) + " after " + EnumName(pet->GetPrevState()));
        EXPECT_FALSE(pet->IsBusy()) << "stuck";
        EXPECT_EQ(pet->object().Parent()->Parent(), pet->GetPetContainer());
        EXPECT_NEAR(pet->Position().y, 0, 0.05f);
        EXPECT_TRUE(pet->sortingGroup->IsEnabled());
        EXPECT_FALSE(pet->boneFollower->IsEnabled());
        EXPECT_TRUE(pet->GetUiModule()->object().IsActive());
        EXPECT_EQ(pet->GetReservedBed(), -1);
      }
      for (State kind : care)
        if (const auto& left = activity(kind)->assignedPet) ADD_FAILURE() << EnumName(kind) << " still waits for " << EnumName(left->breed) << EnumName(left->GetCurrentState()) << EnumName(left->GetPrevState()) << EnumName(left->GetStateAfterWalking());
    };

    int taken = 0;
    std::set<State> takenFrom;
    for (int attempt = 0; attempt < 500 && taken < 100 && !HasFailure(); ++attempt) {
      RoomPetBehaviour& pet = *Random::Pick(pets);
      const State wish = Random::Pick(care);
      const Vec3 there = activity(wish)->object().Position();
      if (!pet.IsBusy()) {
        pet.SetPosition({there.x + Random::Range(-3.0f, 3.0f), 0, 1.5f});
        Room::Wish(pet, wish);
        life.Wait(0.1f);
        if (!pet.IsBusy() && pet.GetCurrentNeed()) pet.PerformNeedTagAction();
      }
      life.Wait(Random::Range(0.0f, 6.0f));
      if (pet.GetUiModule()->WakeUpButtonEnabled() && Random::Value() < 0.5f) {
        pet.WakeUp();
        life.Wait(Random::Range(0.0f, 3.0f));
      }
      const State before = pet.GetCurrentState();
      if (room.Take(pet)) ++taken, takenFrom.insert(before);
      const Vec3 floor = pet.Position() + Vec3(Random::Range(-4.0f, 4.0f), 0, -2);
      room.PutDownAt(Random::Value() < 0.5f ? floor : there + Vec3(0, 0.8f, 0));
      if (attempt % 25 == 24) {
        comeToRest();
        expectNothingLeft();
      }
    }
    EXPECT_EQ(taken, 100);
    EXPECT_GE(takenFrom.size(), 7u) << "the hands came always at the same moment";
    comeToRest();
    expectNothingLeft();
    EXPECT_EQ(engine::Log::ErrorCount(), errors);

    std::vector<Vec3> places;  // and they live on
    for (RoomPetBehaviour* pet : pets) places.push_back(pet->Position());
    life.Wait(60);
    for (std::size_t i = 0; i < pets.size(); ++i) EXPECT_GT(glm::distance(pets[i]->Position(), places[i]), 0.1f);
  }, 0, GetParam().room);
}

INSTANTIATE_TEST_SUITE_P(Rooms, Hands,
                         testing::Values(Household{"DogRoom", "pets/dog", PetTypes::Breed::rainbowCorgi},
                                         Household{"CatRoom", "pets/cat", PetTypes::Breed::galaxyCat},
                                         Household{"BunnyRoom", "pets/bunny", PetTypes::Breed::blackBunny}),
                         [](const auto& household) { return std::string(household.param.room); });
