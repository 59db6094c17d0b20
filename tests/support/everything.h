/*
 * Brings a new game to a state with purchases, buildings, grown pets and clothes in place, through
 * the game's own controllers and saved stats. OwnEverything ends the tutorial first, then fills
 * the player's record, and visits the three pet rooms after that. It leaves the player in the
 * Sanctuary, where a test goes on.
 */
#pragma once
// A player who has everything: all pets are grown, all houses and rides stand, all presents are unwrapped.

#include "engine/play/driver.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/shop_controller.h"
#include "game/pets/pet_data.h"
#include "game/pets/tutorial_pets.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "support/gifts.h"

inline void Enter(engine::Driver& play, const std::string& place) {
  ScenesManagement::instance->LoadScene(place);
  // The scene's name may be right while the fade still runs, so both are awaited.
  play.WaitUntil([&] { return engine::Scenes::Active().Name() == place && !ScenesManagement::instance->IsFading(); }, 8);
  play.Wait(0.5f);
}

// In a new game that has begun in the dogs' room.
inline void OwnEverything(engine::Driver& play) {
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
  engine::Scenes::Active().Get<::Room::Pet::TutorialDog>()->FinishTutorial();
  play.Wait(2);
  PlayerController& player = *PlayerController::instance;
  for (const auto& [value, name] : engine::EnumEntries<MapObjectEnum>()) {
    player.player->AddPurchasedItem(name);
    player.UnlockMapObject(static_cast<MapObjectEnum>(value), 0);
    player.SetMapObjectToBuilt(static_cast<MapObjectEnum>(value));
  }
  for (const auto& [value, name] : engine::EnumEntries<PetTypes::Breed>()) {
    player.player->AddPurchasedItem(name);
    // The stat's key is made of the breed's name, an underscore and the stat's own name.
    for (const char* done : {Stats::PREVIOUSLY_HATCHED, Stats::HATCH_CONFIRMED, Stats::ADULT_TRANSITION_CONFIRMED})
      SavedStats::SetStat(std::string(name) + "_" + done, 1);
    DataManager::SaveData(PetTypes::RecordKey(std::string(name)), PetData());
  }
  ShopController::instance->UnlockAllClothes();
  player.PerformMoneyAddition(5000);
  for (const char* room : {"DogRoom", "CatRoom", "BunnyRoom"}) {
    Enter(play, room);
    RoomContract::setLevel(30);
    // Gifts are looked for in the active scene only, so each room has to be entered for its own.
    OpenAllGifts();
    play.Wait(1);
  }
  Enter(play, "Sanctuary");
  SanctuaryDataController::instance->UnlockAllCompanions();
}
