#pragma once
// CompanionControllerBase: a little friend, wherever it lives. It follows a point: a joint of its pet, or a place to stroll to. It
// feels and talks with its pet, sleeps in its bed and dances when there is music.
//
// A friend is three objects: this one, the body below it that moves about, and beside the body the follow point. In bed all of them
// hang on the pet, so that whatever moves the pet takes the friend along.

#include "game/core/skeleton/animations_controller.h"
#include "game/pets/pet_behaviour.h"
#include "game/sanctuary/companions/companion_breeds.h"
#include "game/sanctuary/companions/companion_movement.h"

namespace Companion {

class CompanionControllerBase : public PetCompanion {
 public:
  using State = PetTypes::State;
  using Rotation = PetTypes::Rotation;

  static constexpr const char *IDLE_ANIM = "00idle", *TALK_ANIM = "00talk", *MOVEMENT_01_ANIM = "01secondaryMovement",
                              *ACCESSORY_02_ANIM = "02accessory", *EMOTION_HAPPY_ANIM = "03happy", *EMOTION_SAD_ANIM = "03sad",
                              *EMOTION_SLEEPY_ANIM = "03sleepy", *EMOTION_SLEEPING_ANIM = "03sleeping",
                              *SPECIAL_COMPANION_ANIM = "04specialIdle", *DANCE_ANIM = "04dance", *JUMP_START_ANIM = "00jumpStart",
                              *JUMP_ANIM = "00jump", *JUMP_END_ANIM = "00jumpEnd", *FLY_ANIM = "00move", *WALK_ANIM = "00walk",
                              *RUN_ANIM = "00run", *RUN_START_ANIM = "00runStart", *RUN_END_ANIM = "00runEnd",
                              *SHADOW_OFF_ANIMATION = "06shadowOff";
  static constexpr int MOVEMENT_TRACK = 1, ACCESSORY_TRACK = 2, EMOTION_TRACK = 3, SPECIAL_TRACK = 4;
  static constexpr int IN_BED_ORDER = 100;

  CompanionBreed breed = CompanionBreed::None;
  CompanionMovementType movementType = CompanionMovementType::Walking;
  CompanionEmotion emotion = CompanionEmotion::None;  // a happy one does something special now and then
  Ref<AnimationsController> animControl;
  Ref<engine::BoneFollower> boneFollower;  // the follow point
  Ref<Object> companionMovementContainer;  // the body
  Ref<engine::SortingGroup> sortingGroup;
  Ref<Object> particles;      // of the third tier
  Ref<Object> tapHintHand;    // over a dancing friend, until the player has tapped one
  bool resetToSleep = false;  // lies in bed at once the next time
  bool useUnscaledTime = false;
  FIELDS(breed, movementType, emotion, NEEDED(animControl), boneFollower, companionMovementContainer, sortingGroup, particles, tapHintHand,
         resetToSleep, useUnscaledTime)

  static inline std::vector<Ref<CompanionControllerBase>> companionsInRoom;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerEvent&) override;

  // --- whose it is --------------------------------------------------------------------------------
  virtual bool IsPetWalking() const = 0;
  virtual Rotation GetPetRotation() const = 0;
  virtual bool IsPetBusy() const = 0;
  virtual PetBehaviour* GetPet() const = 0;

  // --- who it is ----------------------------------------------------------------------------------
  int Breed() const override { return static_cast<int>(breed); }
  bool Flies() const override { return movementType == CompanionMovementType::Flying; }
  CompanionBreed GetCompanionBreed() const { return breed; }
  bool IsBreed(std::initializer_list<CompanionBreed> breeds) const {
    return std::find(breeds.begin(), breeds.end(), breed) != breeds.end();
  }
  bool IsTierThree() const { return Companion::IsTierThree(breed); }
  void SetBreedAndSkin(CompanionBreed newBreed);

  // --- states -------------------------------------------------------------------------------------
  State GetCurrentState() const { return currentState; }
  bool IsState(std::initializer_list<State> states) const { return std::find(states.begin(), states.end(), currentState) != states.end(); }
  void SetState(State state) override { currentState = state; }
  void SetToIdle();
  void OnTargetReached(bool canPlaySpecial);
  void SetAction();  // what waited for it to arrive
  void FinishAction() override;
  void CancelAllActions();

  // --- feelings -----------------------------------------------------------------------------------
  void SetToHappy();
  void SetToSad() { Feel(EMOTION_SAD_ANIM); }
  void SetToSleepy() { Feel(EMOTION_SLEEPY_ANIM); }
  void PlaySpecialAnimation();

  // --- bed ----------------------------------------------------------------------------------------
  void SetToSleeping();
  void ResetToSleep() override;
  void JumpIntoBed();
  void JumpOutOfBed() override;

  // --- dancing ------------------------------------------------------------------------------------
  void StartDancing();
  void ChangeDanceAnim();
  void EndDancing();
  void TryEnableTapHint();
  void TryDisableTapHint();
  void DisableTapHint();

  // --- places -------------------------------------------------------------------------------------
  Vec3 Position() const;  // of the body
  Object* GetFollowTransform() const;
  void SetMoveController(Component& mover) { moveController_ = mover; }  // the mover reports itself
  void EnableMovement();
  void CancelMoving();
  void TeleportToPet(bool ignoreAgent) override;
  void TeleportToPos(Vec3 position) override;
  void SetWalkToPos(Vec3 position);
  void SetUseTeleport(bool use) override { useTeleport_ = use; }  // stays right on its follow point instead of going there
  bool UsesTeleport() const { return useTeleport_; }
  void SetRotation(Rotation rotation) override;
  void SetRotationToLookAt(Vec3 position);
  void SetSortingOrder(int order);
  void SetSortingLayer(const std::string& layerName);
  void EnableBoneFollower(engine::WorldSkeleton& skeleton, const std::string& boneName);
  void DisableBoneFollower();
  void UpdateBoneFollower();
  void SimulateMovementInFixedDuration(float duration, Object& target);
  void SimulateMovementInFixedDuration(float duration, Vec3 targetPosition);

  // --- the rest -----------------------------------------------------------------------------------
  void SetParticlesState(bool on);
  void ResetParticles();
  void RemoveAudioSource();
  void Remove() override;

 protected:
  State currentState = State::Idling;
  State stateAfterWalking = State::None;

 private:
  ICompanionMovement* MoveController() const { return dynamic_cast<ICompanionMovement*>(moveController_.get()); }
  void Loop(const std::string& animation, int track);
  void PlayThen(const char* animation, std::function<void()> then);
  void Feel(const std::string& animation);
  void Glide(float duration, std::function<Vec3()> target);
  void SetTouchable(bool on);
  void LieDown();
  void Sleep();
  void LandBesideBed();
  void LeaveBed();

  Ref<Component> moveController_;
  bool useTeleport_ = false;
  int glide_ = 0, changesPlace_ = 0;
};

}  // namespace Companion
