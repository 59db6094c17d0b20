#pragma once
// BirthdaySequenceController: the party for a pet that grows a year older. Behind the closed curtain the room turns festive and everybody
// gathers in hats; there is a cake with a candle for each year, a box of coins, and a pet that grows up before all eyes. Each room with
// pets has one.
//
// The year and the coins belong to the player from the very first moment. What follows only shows them, so it may be cut short, or never
// come to its end, whenever the player likes.

#include "game/core/mono_singleton.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/dressup_controller.h"

class BallsMachineController;
class ConfettiHandler;

// A guest's place, and what the guest does there at each step of the party.
struct BirthdaySpot {
  Ref<Object> spot;
  PetTypes::Rotation rotation = PetTypes::Rotation::Right;
  std::vector<std::string> animationsSequence;
  FIELDS(NEEDED(spot), rotation, animationsSequence)

  const std::string& GetAnimationName(int step) const { return animationsSequence.at(static_cast<std::size_t>(step)); }
  Vec3 GetPosition() const { return spot->Position(); }
  PetTypes::Rotation GetRotation() const { return rotation; }
  bool IsOccupied() const { return occupied_; }
  void SetOccupied(bool state) { occupied_ = state; }

 private:
  bool occupied_ = false;
};

class BirthdaySequenceController : public MonoSingleton<BirthdaySequenceController> {
 public:
  Asset<Sprite> fadeSprite;  // the curtain's hole
  Ref<Object> jubileePos;    // where the birthday pet stands, with the cake at its left
  Vec3 cameraPos{0, 0, 0};
  std::vector<BirthdaySpot> spots;  // taken in this order; when there are too few, the others share the first
  std::vector<Ref<Object>> confettiSpots;
  Ref<AnimationsController> cakeAnimationsController;
  std::vector<Ref<Object>> objectsToDisable;  // out of the way meanwhile
  Ref<Object> decorations;                    // there only meanwhile
  Ref<Object> skipBirthdayButton;
  DressUp::Attachment jubileeHat, attendeeHat;
  Ref<engine::Particles> birthdayIdleParticles;
  Ref<AudioSource> mainSoundtrackSource, birthdaySoundtrackSource, birthdaySongSource;
  int maxConfettiCount = 4;
  Table<BirthdayProgressionSO> birthdayProgressionSO;
  float growthSequenceCameraHeight = 0, growthSequenceCameraZoomMultiplier = 1, growthSequenceCameraZoomDuration = 1;
  FIELDS(fadeSprite, NEEDED(jubileePos), cameraPos, NEEDED(spots), confettiSpots, NEEDED(cakeAnimationsController), objectsToDisable,
         decorations, skipBirthdayButton, jubileeHat, attendeeHat, birthdayIdleParticles, mainSoundtrackSource, birthdaySoundtrackSource,
         birthdaySongSource, maxConfettiCount, birthdayProgressionSO, growthSequenceCameraHeight, growthSequenceCameraZoomMultiplier,
         growthSequenceCameraZoomDuration)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void OnEnded() override;

  void StartBirthdaySequence(Pet::RoomPetBehaviour& jubilee);
  void FinishCurrentJubileeBirthday();  // the skip button
  bool IsBirthdayActive() const { return isBirthdayActive_; }
  float GetAnimationAlphaFromAge(int age) const { return birthdayProgressionSO ? birthdayProgressionSO->GetAnimationAlphaFromAge(age) : 0; }

 private:
  // --- the story ----------------------------------------------------------------------------------
  Routine Party();
  Routine Grow();
  Routine Finish(bool early);
  void SetFinalBirthdayStep();

  // --- the stage ----------------------------------------------------------------------------------
  void SetTheStage();
  void ClearTheStage();
  void SetObjectsTo(bool state);
  void PreparePets();
  void ReturnPets();
  void PutHatOn(Pet::RoomPetBehaviour& pet, const DressUp::Attachment& hat) const;
  BirthdaySpot& GetFreeSpot();
  void PrepareConfetti();
  void ShootBirthdayConfetti();
  void PlayAttendeeAnimations(int step);
  void Zoom(float height, float fieldOfView);
  void StopZoomTweens();
  void RestoreView();

  struct Guest {
    Ref<Pet::RoomPetBehaviour> pet;
    std::size_t spot;
  };
  bool isBirthdayActive_ = false, stageIsSet_ = false;
  Ref<Pet::RoomPetBehaviour> jubilee_;
  std::vector<Guest> guests_;
  int giftBoxIndex_ = -1;  // the coins, until they have been dropped
  std::string glitter_;    // what plays on the coat of its pet; the pacifier takes its track
  RoutineHandle party_, growth_, finish_;
  float initialCameraFieldOfView_ = 0, initialCameraHeight_ = 0;
  int cameraMoveTweenId_ = 0, cameraZoomTweenId_ = 0;
  std::vector<Ref<Object>> hiddenObjects_;
  std::vector<Ref<ConfettiHandler>> spawnedConfetti_;
};
