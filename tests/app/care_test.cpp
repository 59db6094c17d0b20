// A first visit to a room, played like a child would.

#include <filesystem>

#include "engine/play/driver.h"
#include "game/core/camera_movement_controller.h"
#include "game/core/game_manager.h"
#include "game/core/player_controller.h"
#include "game/core/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/session.h"

// Plays through a first visit, from the play button over hatching an egg to a few wishes, and
// leaves a numbered picture and a printed line with the pet's state at each stop. The results are
// there to be looked at, not compared with expected values. The pet is looked up only once the
// visit has begun, and look() reads it, so look() can't be called earlier.
TEST(Care, Look) {
  const auto data = std::filesystem::temp_directory_path() / ("pets-care-" + std::to_string(getpid()));
  engine::Driver play({.scene = "DogRoom", .seed = 3, .data = data, .content = PETS_CONTENT, .width = 1280, .height = 720});
  int shot = 0;
  Pet::RoomPetBehaviour* pet = nullptr;
  const auto look = [&](const char* what) {
    if (auto* camera = CameraMovementController::instance.get(); camera && shot > 10) camera->UpdateHorizontalPosition(pet->Position().x);
    play.Frames(1);
    // Counting from 100 keeps the pictures in order when their names are sorted.
    play.Picture("/tmp/look/" + std::to_string(100 + shot++) + "-" + what + ".png");
    std::printf("%-14s state %s after %s at %.2f %.2f %.2f need %d money %d xp %d lvl %d tut %d\n", what, std::string(engine::EnumName(pet->GetCurrentState())).c_str(),
                std::string(engine::EnumName(pet->GetPrevState())).c_str(), pet->Position().x, pet->Position().y, pet->Position().z, pet->GetCurrentNeedIndex(), PlayerController::player->GetMoney(), SavedStats::GetStat("DogsRoom_gift_box_xp"), SavedStats::GetStat("DogsRoom_gift_box_lvl"), SavedStats::GetStat(Stats::TUTORIAL_PROGRESS));
  };
  play.Wait(0.6f);
  play.Wait(1);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(2);
  pet = Pet::RoomPetBehaviour::PetsInRoom().at(0);
  look("egg");
  play.Wait(5); look("hand");
  play.Tap("Hatch");
  play.Wait(0.3f);
  look("hatch");
  play.Wait(3);
  look("hatched");
  for (int i = 0; i < 4; ++i) {
    play.Wait(3);
    // A wish may or may not have come by now, so it is tapped only when its tag is shown.
    if (pet->GetUiModule()->NeedTagIsActive()) {
      look("wish");
      play.Tap("Wish");
    }
    if (pet->GetUiModule()->WakeUpButtonEnabled()) play.Tap("Wake Up");
    look("on");
  }
}
