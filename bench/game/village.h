#pragma once
// A saved game in which the whole village is built and all pets have grown up. It shows when a scene begins.

#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/pet_data.h"

inline void OwnTheVillage() {
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
  SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1);
  for (const auto& [value, breed] : engine::EnumEntries<PetTypes::Breed>()) {
    DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
    SavedStats::SetStat(breed + "_" + Stats::PREVIOUSLY_HATCHED, 1);
    SavedStats::SetStat(breed + "_" + Stats::ADULT_TRANSITION_CONFIRMED, 1);
  }
  for (const auto& [value, name] : engine::EnumEntries<MapObjectEnum>()) {
    PlayerController::player->AddPurchasedItem(name);
    PlayerController::player->UnlockObject(static_cast<MapObjectEnum>(value), 0);
    PlayerController::player->SetMapObjectToBuilt(static_cast<MapObjectEnum>(value));
  }
}
