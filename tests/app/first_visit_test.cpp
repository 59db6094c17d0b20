// The first minutes of a new player, who cannot read and taps what offers itself: an egg, the wishes in the bubbles, a sleeping pet.

#include "engine/play/driver.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/economy/gift_item.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/little_game.h"
#include "support/session.h"

namespace {

constexpr std::size_t kWishes = 5;  // food, water, bed, toilet, bath

class FirstVisit : public testing::TestWithParam<const char*> {};

}  // namespace

TEST_P(FirstVisit, LeadsFromTheEggThroughEveryKindOfCare) {
  const TemporaryFolder data("visit");
  Session([&] {
    engine::Driver play({.draw = false, .scene = GetParam(), .seed = 3, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    auto pets = Pet::RoomPetBehaviour::PetsInRoom();
    ASSERT_FALSE(pets.empty());
    Pet::RoomPetBehaviour& pet = *pets.front();
    PetUiModule& bubbles = *pet.GetUiModule();
    ASSERT_TRUE(play.WaitUntil([&] { return bubbles.hatchButton->IsActive(); }, 5));
    play.Tap("Hatch");
    ASSERT_TRUE(play.WaitUntil([&] { return pet.stage == PetTypes::Stage::Child; }, 2));
    play.Wait(3);
    for (const auto* opening : engine::Scenes::Active().GetAll<engine::Animator>())
      EXPECT_NE(opening->Name(), "Opening") << "nothing should be left of the egg";
    EXPECT_NEAR(std::abs(pet.petAnimationsController->object().LocalScale().x), 1, 0.001f);

    std::set<PetTypes::State> met;
    for (int second = 0; second < 1800 && met.size() < kWishes; ++second) {
      play.Wait(1);
      Pet::RoomPetBehaviour& pet = *Pet::RoomPetBehaviour::PetsInRoom().at(0);  // another one after each visit elsewhere
      PetUiModule& bubbles = *pet.GetUiModule();
      if (pet.GetNeed(pet.GetCurrentState())) met.insert(pet.GetCurrentState());  // grown pets also help themselves
      const auto tapOn = [&](engine::Object& button) {  // by its name it could be another pet's
        const auto corners = button.Rectangle()->WorldCorners();
        play.TapAt(engine::Vec2(engine::Camera::Main()->WorldToScreen((corners[0] + corners[2]) * 0.5f)));
      };
      if (const auto* coins = play.Find("Daily Bonus/Panel/Collect"); coins && coins->IsActiveInHierarchy()) {
        play.Tap("Daily Bonus/Panel/Collect");
        continue;
      }
      if (bubbles.WakeUpButtonEnabled()) tapOn(*bubbles.wakeUpButton);
      if (bubbles.IsTransitionButtonActive()) play.Tap("Grow");  // a birthday comes before further wishes
      if (bubbles.NeedTagIsActive() && !pet.IsBusy()) tapOn(*bubbles.needTagHolder);
      StrokeWhoWaits(play);
      for (GiftItem* gift : engine::Scenes::Active().GetAll<GiftItem>())
        if (gift->WasSpawned() && !gift->IsUnboxed()) gift->Unbox(true);
      if (pet.species == PetTypes::Species::dog && Pet::RoomPetBehaviour::tutorialProgress == 4) VisitLittleGame(play);
    }
    EXPECT_EQ(met.size(), kWishes) << "some wishes never came or could not be met: " << testing::PrintToString(met);
    play.Wait(15);  // the last coins are collected by themselves
    EXPECT_GE(PlayerController::player->GetMoney(), static_cast<int>(kWishes));
  });
}

INSTANTIATE_TEST_SUITE_P(Rooms, FirstVisit, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& room) { return std::string(room.param); });
