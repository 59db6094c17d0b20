#pragma once
// PetBehaviour: base of every pet that stands in a room or on the map. It knows what the pet does, which activity it is on its way
// to or busy with, how it moves, and how the player picks it up.
//
// A standing pet is an obstacle that others walk around; a walking one is an agent; a held one is neither. Changing from obstacle
// to agent takes a tenth of a second, in which the ground under the pet becomes free.

#include "game/core/ground/walk_progress.h"
#include "game/core/mono_singleton.h"
#include "game/pets/action_controller.h"
#include "game/pets/animations_names.h"
#include "game/pets/birthday_progression.h"
#include "game/pets/pet_ui_module.h"
#include "game/pets/special_power_controller.h"
#include "game/pets/wardrobe/dressup_character.h"

class PetBehaviour : public DressupCharacter, public PetTypes {
 public:
  static constexpr float INTERACTION_WITH_PETS_COOLDOWN = 45;
  static constexpr float AGENT_STOPPING_DISTANCE = 0.1f, AGENT_RANDOMIZED_WALK_STOPPING_DISTANCE = 1.2f;
  static constexpr float DEFAULT_AGENT_ACCELERATION = 4, BUNNIES_ACCELERATION = 100;
  static constexpr float CORGI_TELEPORT_CHANCE_ADULT = 0.85f, CORGI_TELEPORT_CHANCE_CHILD = 0.5f;
  static constexpr float GALAXY_CAT_FLY_MIN_DISTANCE = 4.5f, GALAXY_CAT_CHILD_FLY_CD = 4.5f;
  static constexpr float FLIP_MIN_TIME = 0.3f, FLIP_THRESHOLD = 0.25f, MIN_ANIMATION_TIME_SCALE = 0.35f;
  static constexpr float PET_WIDTH = 2.2f;  // so far from things and others it stands about
  static constexpr float SNAP_REF_MAX_DISTANCE = 2.5f, SNAP_DURATION = 0.1f, SNAP_ARC_HEIGHT = 0.12f;

  // --- set in content ---------------------------------------------------------------------------
  Species species = Species::dog;
  Breed breed = Breed::retriever;
  Stage stage = Stage::Baby;
  Ref<Object> kidAdultStageVisual;  // its turn carries the facing
  Ref<Object> babyStageVisual;
  float wanderingSpeed = 1.2f, walkingSpeed = 2, runningSpeed = 4;
  float speedModifier = 1.5f, accelerationModifier = 2;  // of a Zoomies walk
  float minDistanceToRun = 6;
  Ref<AnimationsController> petAnimationsController;
  Ref<AudioSource> petAudioSource;
  Ref<PetHandle> petDragController;
  Ref<Object> collidersHolder, adultCol, childCol;
  Ref<engine::SortingGroup> sortingGroup;
  Ref<engine::BoneFollower> boneFollower;
  Ref<engine::WalkAgent> agent;
  Ref<engine::WalkObstacle> obstacle;
  Ref<SpecialPowerController> specialPower;
  float initialScale = 1, minScale = 1, maxScale = 1.2f;
  std::vector<Ref<engine::BoneFollower>> collidersBoneFollowers;
  Ref<PetUiModule> petUiModule;
  Ref<Object> petsContainer;
  Table<BirthdayProgressionSO> birthdayProgressionSO;
  FIELDS(species, breed, stage, kidAdultStageVisual, babyStageVisual, wanderingSpeed, walkingSpeed, runningSpeed, speedModifier,
         accelerationModifier, minDistanceToRun, NEEDED(petAnimationsController), petAudioSource, petDragController, collidersHolder,
         adultCol, childCol, sortingGroup, boneFollower, agent, obstacle, specialPower, initialScale, minScale, maxScale,
         collidersBoneFollowers, petUiModule, petsContainer, birthdayProgressionSO)

  PetBehaviour();
  void OnCreated() override;
  void OnFirstRun() override;
  void OnDestroying() override { ResetCurrentActionControllerMidAction(); }  // its place is free again

  // --- the pet as somebody to dress -------------------------------------------------------------
  bool IsAvailableForDressup() override { return false; }
  void PrepareForDressUp(Vec3, Rotation) override {}
  void ReturnFromDressUp() override {}
  void SetRotation(Rotation rotation) override;
  Rotation GetRotationEnum() override;
  void ResetPreviewAttachments() override {}
  Clothes GetOriginAttachments() override { return originAttachments; }
  Clothes GetPreviewAttachments() override { return nullptr; }
  Object& GetTransform() override { return object(); }
  Breed GetBreed() const override { return breed; }
  std::shared_ptr<engine::SkinData>& GetDefaultSkin() override { return defaultSkin; }
  AnimationsController* GetAnimControl() override { return petAnimationsController.get(); }
  PetCompanion* GetAttachedCompanion() override { return companion.get(); }
  void SetAttachedCompanion(int companionBreed) override;
  void RemoveAttachedCompanion() override;
  void SetAttachments(Clothes attachments);  // keeps the given list itself; the tried-on list is a copy

  // --- what subclasses decide -------------------------------------------------------------------
  virtual float GetAgeAlpha(bool ignoreAgeChanger) = 0;
  virtual void CancelAllActions(bool isPetMidAction);
  virtual void OnPetPickUp();
  virtual void OnStroked() {}  // a tap or a stroke of the player's finger
  virtual void SetState(State state) = 0;
  virtual void WalkTargetReached() = 0;
  virtual void PerformTeleport(float targetZ);
  virtual void OnActionFinish(bool randomizeOffset);  // activities call it when they release the pet
  virtual void ExecuteAfterRepositionSequence() = 0;
  virtual PetBehaviour* FindPetToInteractWith() = 0;
  virtual void ExecuteMidSnapActions(ActionControllerBase& action) = 0;
  virtual void FinishSnapping(ActionControllerBase& action) = 0;
  virtual void ResetParent() = 0;
  virtual void HandleDirtActiveStateEvents(const std::string& event) {}
  virtual void MovePetFromScene(Vec3 newPos);
  virtual void ReturnPetToScene();
  virtual void EnableUiModule();
  virtual bool TutorialFinished() { return true; }
  virtual bool CanPerformAction(State state, State beforeAction) { return true; }
  virtual bool HasNeed() = 0;
  virtual bool WantsToBeSeen() const { return currentFeeling == Feeling::Sad; }  // it stays where the player looks
  virtual bool NeedShouldBeActivated(State state) = 0;  // true when that need is NOT due: callers count on this sense
  bool IsTired() { return !NeedShouldBeActivated(State::Sleeping); }

  // --- who and what -----------------------------------------------------------------------------
  Vec3 Position() const { return object().Position(); }
  Species GetSpecies() const { return species; }
  PetUiModule* GetUiModule() const { return petUiModule.get(); }
  Object* GetPetContainer() const { return petsContainer.get(); }
  bool IsAdult() const { return stage == Stage::Adult; }
  bool IsExtraSmallDog() const { return breed == Breed::pomeranian || breed == Breed::rainbowCorgi || breed == Breed::portoDog; }
  std::string GetSkinName() const { return EnumName(breed) + EnumName(stage); }
  float GetAgeAnimationAlpha() const { return birthdayProgressionSO ? birthdayProgressionSO->GetAnimationAlphaFromAge(age) : 0; }
  std::vector<std::string> FilterAvailableAnimations(const std::vector<std::string>& names) const;

  // --- states -----------------------------------------------------------------------------------
  State GetCurrentState() const { return currentState; }
  State GetPrevState() const { return prevState; }
  bool IsState(std::initializer_list<State> states) const;
  bool WasState(std::initializer_list<State> states) const;
  State GetStateAfterWalking() const;  // the current activity's kind, None without one
  bool IsStateAfterWalking(std::initializer_list<State> states) const;
  void SetOnlyState(State state) { prevState = std::exchange(currentState, state); }  // without the state's entry
  bool IsBusy() const { return !IsFree(currentState); }
  void SetToIdle(bool resetState);

  // --- activities -------------------------------------------------------------------------------
  ActionControllerBase* GetCurrentActionController() const { return currentActionController.get(); }
  void SetWalkToAction(ActionControllerBase* action);
  void ChangeActionSequence(ActionControllerBase& action);  // one activity hands the pet on to another
  void ResetCurrentActionController();
  void ResetCurrentActionControllerMidAction();
  void ResetPetMidAction();
  void CancelActionSequence();

  // --- facing, place, looks ---------------------------------------------------------------------
  Vec3 GetRotation() const { return kidAdultStageVisual ? kidAdultStageVisual->LocalEuler() : Vec3(0); }
  void SetRotationToLookAt(Vec3 pos);
  Signal<Rotation> onPetRotation;
  void DisableUiModule();
  void EnableSortingGroup();
  void DisableSortingGroup();
  void SetSortingGroupSortingOrder(int order);
  void ResetSortingOrder();
  void SetParent(Object* parent);  // of the pet's root object
  void EnableBoneFollower(engine::WorldSkeleton& skeleton, const std::string& boneName);
  void DisableBoneFollower();
  void SetPosition(Vec3 pos);

  // --- movement ---------------------------------------------------------------------------------
  void WalkToTarget(Vec3 target);
  void Walk();  // every frame
  void RandomizeWalkTarget(Vec2 overrideClampX = {0, 0}, Vec2 overrideClampZ = {0, 0});
  void SetToObstacle();
  void DisableObstacle();
  void PrepareAgentForAction(float stoppingDistance, bool changeAvoidanceType);
  void UpdateAgentDestination(Vec3 pos);
  bool IsPetWalkingOrFlying() const { return isWalking || isFlying; }
  Vec3 WhereItStands() const;  // or will, when it has arrived
  void PlacePetToAvailableSpot();
  void StandInPicture();  // at once, where the player sees it whole
  void AnimateMovementToPosition(Vec3 targetPosition, bool startWalkAnimation, State state, std::function<void()> onFinish);
  void CancelPositionAdjustment();
  void FindAvailablePositionAfterSequence(bool randomizeOffset) { FindAvailablePositionAfterSequence(-1.5f, 1.5f, randomizeOffset); }
  void FindAvailablePositionAfterSequence(float xOffsetFrom, float xOffsetTo, bool randomizeOffset);
  // The pet's height follows a bone that carries the jump's arc, its x and z go straight to the target.
  void SimulateJumpAnimation(float durationVertical, float durationHorizontal, Object& bone, Vec3 targetPos);
  void SimulateMovementInFixedDuration(float duration, Object& target, bool followRotation);
  void SimulateMovementInFixedDuration(float duration, Vec3 target, bool followRotation, Vec3 targetRotation);
  void SnapToAction(ActionControllerBase& action);
  void CancelSnappingTween();

  // --- in the player's hand ---------------------------------------------------------------------
  bool CanDrag();
  void OnPetDown(bool playRefuseAnimation);
  void PlayRefuseAnimation();
  static void StopDraggingAllPets();
  static std::vector<Ref<PetBehaviour>> Everybody();  // the pets on the map and in the room

  AnimationsNames animNames;
  float timeSinceLastInteractionWithPets = 15;

 protected:
  bool IsBehindInterface(Vec3 place) const;
  virtual bool IsGoodToStandAt(Vec3 place) const { return !IsBehindInterface(place); }
  void StopWalking(bool setToObstacle);
  void ResetState(bool setToObstacle);
  void ResetAgent();
  void SetRandomPosition();
  void CancelCurrentActionController();
  void ResetSpecialActionController();
  // Whether the pet stands near enough to its activity's start; otherwise the activity hears that it is not coming.
  bool EnsureTargetReachedIsCorrect(float targetMagnitude);
  float CalculateDistanceFromTarget();
  void CancelActionAfterWalk(float magnitude, float targetMagnitude);
  // Plays an animation on the body track and does something when it ends undisturbed.
  void PlayThen(const std::string& animation, std::function<void()> then);
  void LoopIdle();
  virtual bool ChoosesItsIdle() const { return false; }  // the state Idling itself picks what is played

  State currentState = State::Idling, prevState = State::Idling;
  std::shared_ptr<engine::SkinData> defaultSkin;
  Clothes originAttachments, previewAttachments;
  Feeling currentFeeling = Feeling::Happy;
  bool isWalking = false, isFlying = false, canSetEmotion = true, wasRecentlyPickedUp = false;
  Ref<ActionControllerBase> currentActionController;
  Vec3 posBeforeBranchChange{0, 0, 0};
  double lastPickUpTime = 0;
  float ageAlpha = 0;  // seconds of play
  int age = 0;         // birthdays had
  Ref<PetCompanion> companion;
  Subscription dirtEvents_ = 0;  // while a teleport hides and shows the dirt

 private:
  Routine StartWalk(Vec3 target);
  Routine PlaceOnFreeSpot();
  Routine AdjustPosition(Vec3 target, std::function<void()> onFinish, float speed);
  bool CanFly(Vec3 target);
  void TurnWhileWalking();
  void CheckStuck();
  void AnimateWalk();
  void ChooseMovingAnimation();
  void Arrive();
  void ChooseSpeed(Vec3 target);
  bool IsInView(float margin) const;
  float RoomAround(Vec3 place) const;
  float RoomToStandAt(Vec3 place) const;
  void SetCollidersFollow(bool follow);
  bool RefuseBaby(const char* what);

  WalkProgress progress_;
  Vec3 colliderScale_{1, 1, 1};
  int walkAnimIndex_ = 1, snappingTweenId_ = 0;
  float timeSinceLastFlip_ = 0, agentAcceleration_ = DEFAULT_AGENT_ACCELERATION;
  double flyStartTime_ = -1e9;
  float targetMovementSpeed_ = 1, currentMovementSpeed_ = 0;
  RoutineHandle walkStart_, placement_, adjustment_;
  Curve snapHeightCurve_{{{0, 0, 0, 10}, {0.5f, 2, 0, 0}, {1, 0, -10, 0}}};
};

// One particle effect each, shared by all pets of the scene.
class TeleportController : public MonoSingleton<TeleportController> {
 public:
  Ref<Object> teleportParticles;
  FIELDS(teleportParticles)
  static void PlayTeleportParticles();
  static void StopTeleportParticles();
};
class FlyingController : public MonoSingleton<FlyingController> {
 public:
  Ref<Object> flyingParticles;
  FIELDS(flyingParticles)
  static void StartFlyingEffects();
  static void StopFlyingEffects();
};
