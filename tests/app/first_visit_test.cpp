// The first minutes of a new player, who cannot read and taps what offers itself: an egg, the wishes in the bubbles, a sleeping pet.

#include <filesystem>

#include "engine/play/driver.h"
#include "game/core/panels/button_introduction_panel.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/session.h"

namespace {

constexpr std::size_t kWishes = 5;  // food, water, bed, toilet, bath

class FirstVisit : public testing::TestWithParam<const char*> {};

}  // namespace

TEST_P(FirstVisit, LeadsFromTheEggThroughEveryKindOfCare) {
  const auto data = std::filesystem::temp_directory_path() / ("pets-visit-" + std::to_string(getpid()));
  Session([&] {
    engine::Driver play({.draw = false, .scene = GetParam(), .seed = 3, .data = data, .content = PETS_CONTENT});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    auto pets = Pet::RoomPetBehaviour::PetsInRoom();
    ASSERT_EQ(pets.size(), 1u);
    Pet::RoomPetBehaviour& pet = *pets.front();
    PetUiModule& bubbles = *pet.GetUiModule();
    ASSERT_TRUE(play.WaitUntil([&] { return bubbles.hatchButton->IsActive(); }, 5));
    play.Tap("Hatch");
    ASSERT_TRUE(play.WaitUntil([&] { return pet.stage == PetTypes::Stage::Child; }, 2));
    play.Wait(2);
    EXPECT_FALSE(play.Find("Opening")) << "nothing should be left of the egg";
    EXPECT_NEAR(std::abs(pet.petAnimationsController->object().LocalScale().x), 1, 0.001f);

    std::set<PetTypes::State> met;
    for (int second = 0; second < 900 && met.size() < kWishes; ++second) {
      play.Wait(1);
      if (Pet::RoomPetBehaviour::tutorialProgress == 4) {  // the first dog wants to play at the arcade machine now; as if it had
        pet.IncreaseTutorialStep();
        pet.UpdateTutorial();
        pet.SetNextNeedStats(-1);
      }
      for (auto* news : engine::Scenes::Active().GetAll<ButtonIntroductionPanel>()) news->Close();  // a tap elsewhere
      if (pet.GetNeed(pet.GetCurrentState())) met.insert(pet.GetCurrentState());                    // grown pets also help themselves
      if (bubbles.WakeUpButtonEnabled()) play.Tap("Wake Up");
      if (bubbles.IsTransitionButtonActive()) play.Tap("Grow");  // a birthday comes before further wishes
      if (bubbles.NeedTagIsActive() && !pet.IsBusy()) play.Tap("Wish");
      if (pet.GetCurrentState() == PetTypes::State::Closeup)  // wants to be stroked before anything else
        play.TapAt(Vec2(Camera::Main()->WorldToScreen(pet.Position() + Vec3(0, 1.8f, 0))));
    }
    EXPECT_EQ(met.size(), kWishes) << "some wishes never came or could not be met";
    play.Wait(15);  // the last coins are collected by themselves
    EXPECT_GE(PlayerController::player->GetMoney(), static_cast<int>(kWishes));
  });
  std::filesystem::remove_all(data);
}

INSTANTIATE_TEST_SUITE_P(Rooms, FirstVisit, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& room) { return std::string(room.param); });
