/*
 * Starts the game on a given data folder and scene, presses play, and holds on to the one resident
 * pet of the wanted breed. Hatch ends by expecting the Child stage and GrowUp by expecting an
 * adult; a miss is reported as a failed expectation and the test runs on.
 */
#pragma once
// A room in which the egg of a magical breed waits. With MAGIC_PICTURES naming a folder, the tests also leave pictures there.

#include <cstdlib>
#include <filesystem>

#include "engine/play/driver.h"
#include "game/core/room_contract.h"
#include "game/core/session/game_manager.h"
#include "game/core/view/camera_movement_controller.h"
#include "support/company.h"
#include "support/gifts.h"

class MagicRoom : public engine::Driver {
 public:
  // The Driver base is built before `pet` is bound, so the scene is already there when Resident
  // searches it.
  MagicRoom(const std::filesystem::path& data, const std::string& scene, PetTypes::Breed breed)
      : Driver({.draw = WantsPictures(), .scene = scene, .seed = 5, .data = data}), pet(*Resident(breed)) {
    Wait(1.6f);
    Tap("Club/Frame/Bar/PlayButton");
    EXPECT_TRUE(WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
  }
  // Everything stands there, and nobody but the test begins anything.
  void Furnish() {
    if (pet.species != PetTypes::Species::dog) RoomContract::setLevel(3);
    OpenAllGifts();
    MakePetsShy();
    KeepToysForTheTest();
    Wait(0.5f);
  }
  static Pet::RoomPetBehaviour* Resident(PetTypes::Breed breed) {
    for (Pet::RoomPetBehaviour* one : Pet::RoomPetBehaviour::PetsInRoom())
      if (one->breed == breed) return one;
    // `pet` is a reference and needs something to refer to, so a missing breed throws instead of
    // giving null.
    throw std::runtime_error("no egg waits for " + EnumName(breed));
  }
  void Hatch() {
    pet.SetHatchConfirmed();
    EXPECT_TRUE(WaitUntil([&] { return pet.stage == PetTypes::Stage::Child; }, 6));
  }
  void GrowUp() {
    pet.SetAdultTransitionConfirmed(true);
    Wait(1);
    EXPECT_TRUE(pet.IsAdult());
  }
  static bool WantsPictures() { return std::getenv("MAGIC_PICTURES") != nullptr; }
  // Without MAGIC_PICTURES it returns before the camera moves, so calls may stay in tests that
  // leave no pictures.
  static void Look(engine::Driver& play, const Object& at, const std::string& name) {
    if (!WantsPictures()) return;
    CameraMovementController::instance->UpdateHorizontalPosition(at.Position().x);
    play.Frames(2);
    play.Picture(std::string(std::getenv("MAGIC_PICTURES")) + "/" + name + ".png");
  }
  void Look(const std::string& name) { Look(*this, pet.object(), name); }

  Pet::RoomPetBehaviour& pet;
};
