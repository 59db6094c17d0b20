#pragma once
// What the mini-games know of the little friend that a pet brings along. The friends live in the garden; a game says where one stands
// and with which face, and drives it from there.

#include "game/pets/companion_breed.h"
#include "game/pets/neighbours.h"

namespace Companion {

NAMED_ENUM(CompanionMovementType, Walking = 0, Flying = 1)

// One place of a game's scene where the friend shows, beside the board or on the end screen.
struct SpawnCompanionInfo {
  Ref<Object> flyPos, sitPos;  // where one that flies and where one that walks belongs, as its parent
  PetCompanion::Emotion startingEmotion = PetCompanion::Emotion::Happy;
  PetTypes::Rotation startingRotation = PetTypes::Rotation::Right;
  float scale = 1;
  std::string gameObjectLayer;  // of the object and of its drawing
  int sortingOrder = 0;
  bool shouldBeControlled = false;  // the one that the game itself moves
  FIELDS(flyPos, sitPos, startingEmotion, startingRotation, scale, gameObjectLayer, sortingOrder, shouldBeControlled)
};

class MinigameCompanion : public Component {
 public:
  CompanionMovementType movementType = CompanionMovementType::Walking;
  virtual void Initialize(CompanionBreed breed, const SpawnCompanionInfo& info) = 0;
  virtual void EnableHat(const std::string&) {}  // one of those that games give it
};

}  // namespace Companion
