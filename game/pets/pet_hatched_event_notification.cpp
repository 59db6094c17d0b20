/*
 * Shows or hides the notification's object, depending on whether at least one of its breeds is
 * ready to hatch. Saved stats and the fixed lists of breeds are asked first, and a breed they
 * don't settle is judged by its saved record and the time passed for its species' room. A room
 * that must be built first holds back all breeds alike.
 */
#include "game/pets/pet_hatched_event_notification.h"

#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/pet_data.h"

REGISTER_COMPONENT(PetHatchedEventNotification);

using Breed = PetTypes::Breed;

void PetHatchedEventNotification::TryToShowNotification() {
  const PlayerController* player = PlayerController::instance.get();
  const bool isBuilt = !roomHasToBeBuiltFirst || (player && player->IsMapObjectBuilt(roomNeeded));
  const bool isReady = isBuilt && std::any_of(breeds.begin(), breeds.end(), [this](Breed breed) { return IsReadyToHatch(breed); });
  if (isReady) ShowNotification();
  else CloseNotification();
}

bool PetHatchedEventNotification::IsAlwaysOwned(Breed breed) {
  static constexpr Breed kAlwaysOwned[] = {Breed::rainbowCorgi, Breed::galaxyCat, Breed::glitterBunny,
                                           Breed::portoDog,     Breed::moodiCat,  Breed::multiBunny};
  return std::find(std::begin(kAlwaysOwned), std::end(kAlwaysOwned), breed) != std::end(kAlwaysOwned);
}

bool PetHatchedEventNotification::IsReadyToHatch(Breed breed) const {
  if (GetStatByBreed(Stats::PREVIOUSLY_HATCHED, breed) == 1) return false;
  if (PetTypes::IsTutorialBreed(breed) || IsAlwaysOwned(breed)) return true;
  const auto record = DataManager::LoadData<PetData>(PetTypes::RecordKey(EnumName(breed)));
  if (!record || !PlayerController::instance) return false;
  const Scenes room = species == PetTypes::Species::dog   ? Scenes::DogRoom
                      : species == PetTypes::Species::cat ? Scenes::CatRoom
                                                          : Scenes::BunnyRoom;
  // A negative time counts as none, so it can't lengthen the wait. A hatchTime of 300 is over
  // after 320 away, but not after 200.
  const int away = std::max(0, PlayerController::instance->GetPassedTimeSinceLastSaveByScene(room));
  return record->hatchTime - static_cast<float>(away) <= 0;
}

int PetHatchedEventNotification::GetStatByBreed(const std::string& statName, Breed breed) const {
  const int own = SavedStats::GetStat(Name() + "_" + statName);
  // A stat under this object's own name goes before the breed's, but a stored 0 can't override it.
  return own != 0 ? own : SavedStats::GetStat(EnumName(breed) + "_" + statName);
}
