#pragma once
// What pets need of the floors above, each as a contract of its own: companions, beds, gift boxes, the ball in a pet's mouth, the
// rolling husky, coins, the birthday party, the wardrobe. Where nobody has plugged in, pets manage without.

#include <functional>

#include "game/pets/companion_breed.h"
#include "game/pets/pet_types.h"

class PetBehaviour;
namespace Pet {
class RoomPetBehaviour;
}

// The thing that the player's hand holds a pet by.
class PetHandle : public Component {
 public:
  virtual void PerformPlacement(bool shouldPerform) = 0;  // ends a drag; false: no activity is chosen
  virtual void BecomeLastPicked() = 0;                    // as if the player had picked it last
};

// A companion as its pet knows it. What only a pet's own companion is told means nothing to the others.
class PetCompanion : public Component {
 public:
  using Emotion = CompanionEmotion;
  virtual int Breed() const = 0;  // a CompanionBreed
  virtual bool Flies() const = 0;
  virtual void SetState(PetTypes::State state) = 0;
  virtual void SetUseTeleport(bool use) = 0;
  virtual void TeleportToPet(bool ignoreAgent) = 0;
  virtual void TeleportToPos(Vec3 target) = 0;
  virtual void SetRotation(PetTypes::Rotation rotation) = 0;
  virtual void ResetToSleep() = 0;
  virtual void JumpOutOfBed() = 0;  // beside its pet, when that one gets up
  virtual void FinishAction() = 0;  // forgets what it was about to do
  virtual void Remove() = 0;
  virtual void MoveFromScene() {}
  virtual void PrepareForDressup() {}
  virtual void PrepareForBirthday() {}
  virtual void OnEmotionChange(Emotion) {}
  virtual void OnHandleAction(PetTypes::State) {}

  static inline Question<PetCompanion*(int breed, Object* parent, Vec3 place, PetBehaviour& pet)> spawn;
  static inline Question<bool(int breed)> isUnlocked;  // whether the player has it
};

// The beds of a room: places that are taken and freed by number, -1 being none.
class SleepPlaces {
 public:
  virtual ~SleepPlaces() = default;
  virtual bool HasBed(int index) const = 0;
  virtual Vec3 GetBedPosition(int index) const = 0;
  virtual PetTypes::Rotation GetBedRotation(int index) const = 0;
  virtual void OccupyBed(int index) = 0;
  virtual void FreeBed(int index) = 0;
  virtual void ExecuteMidSnapAction(Pet::RoomPetBehaviour& pet) = 0;
  virtual void EnableBedBoneFollower(Pet::RoomPetBehaviour& pet) = 0;
  virtual void JumpOutOfBedAndFinishSleeping(Pet::RoomPetBehaviour& pet) = 0;
  static inline SleepPlaces* current = nullptr;  // of the scene; kept by the beds themselves
};

// The gift box that brings a need's activity into the room. A need without a box counts as opened.
class NeedGift : public Component {
 public:
  virtual bool IsUnboxed() const = 0;
  virtual bool WasSpawned() const = 0;
  virtual void Unbox(bool playSound) = 0;
  virtual void EnableHintHand(float duration, bool doNotTurnOff = false) = 0;
  virtual bool IsShownBehind(Vec3 place) const = 0;  // a hand points at it, and who stands at that place would be tapped instead
  static inline double lastGiftOpenTime = -1e9;  // game time
};

// The small ball that a pet carries in its mouth.
class CarriedBall : public Component {
 public:
  virtual bool HasMiniBall() const = 0;
  virtual bool WantsToDropMiniBall() const = 0;
  virtual void ExecuteDropMiniBallSequence(bool resetToIdleState) = 0;
  virtual void Lose() = 0;  // at once
};

// Rolls the rolling breed along as a snowball while it runs.
class RollController : public Component {
 public:
  bool isRolling = false;
  float rollStopDistance = 2, rollSpeedMultiplier = 1, rollAccelerationMultiplier = 1;
  virtual void SetToRoll() = 0;
  virtual void EndRoll(std::function<void()> actionBeforeRoll) = 0;
  virtual void ConvertToDrag() = 0;
  static inline Ref<RollController> instance;
};

struct PetNeighbours {
  // Coins for an activity: many when it met a need.
  static inline Question<void(bool hadNeed, PetTypes::State state)> spawnCoins;
  // The party for a pet's birthday. Without one the pet simply grows.
  static inline Question<void(Pet::RoomPetBehaviour& jubilee)> startBirthday;
  // Whether the bath's sponge is out, so that the pet in the bath may not be taken.
  static inline Question<bool()> isSpongeActive;
  // What the player drags now, if it is something that pets look at.
  static inline Question<Object*()> clickedObject;
  // How long the pet that is being bought takes to hatch.
  static inline Question<float(PetTypes::Breed breed, float otherwise)> getPurchasedPetUnlockTime;
  // Map pets in the player's hand, when the world map is there.
  static inline Question<std::vector<PetBehaviour*>()> getMapPets;
  // Moves a pet away while decor mode is open.
  static inline Question<void(PetBehaviour&)> movePetFromScene;
};
