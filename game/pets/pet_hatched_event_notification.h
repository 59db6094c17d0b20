#pragma once
// PetHatchedEventNotification: a badge that shows when an egg in another room is ready to hatch. It decides once, when created.

#include "game/core/places.h"
#include "game/pets/pet_types.h"

class PetHatchedEventNotification : public Component {
 public:
  std::vector<PetTypes::Breed> breeds;
  PetTypes::Species species = PetTypes::Species::dog;
  bool roomHasToBeBuiltFirst = false;
  MapObjectEnum roomNeeded = MapObjectEnum::DogsRoom;
  FIELDS(breeds, species, roomHasToBeBuiltFirst, roomNeeded)
  void OnCreated() override { TryToShowNotification(); }
  void TryToShowNotification();
  void ShowNotification() { object().SetActive(true); }
  void CloseNotification() { object().SetActive(false); }
  static bool IsAlwaysOwned(PetTypes::Breed breed);  // these wait as eggs in their rooms, and no shop sells them
  int GetStatByBreed(const std::string& statName, PetTypes::Breed breed) const;

 private:
  bool IsReadyToHatch(PetTypes::Breed breed) const;
};
