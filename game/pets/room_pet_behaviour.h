#pragma once
// Pet::RoomPetBehaviour: a pet that lives in a room. It hatches, grows, gets hungry, tired and dirty one need at a time, plays by
// itself when nothing is to do, and remembers everything over restarts.
//
// The class is large because a pet is one; its files tell one side each: room_pet_life.cpp (start, frame, time away),
// room_pet_states.cpp (states and activities), room_pet_needs.cpp, room_pet_growth.cpp, room_pet_idle.cpp (idling and feelings).
// The order of the steps in OnFirstRun and OnFrame matters: many of them look at what an earlier one has set.

#include "game/pets/pet_behaviour.h"
#include "game/pets/pet_data.h"
#include "game/pets/pet_need.h"

namespace Pet {

class RoomPetBehaviour : public PetBehaviour {
 public:
  static constexpr int TUTORIAL_STEP_AFTER_FIRST_MINI_GAME = 5, LAST_STEP_IN_THE_FRONT_ROOM = 5, MAX_TUTORIAL_STEP = 7, AGE_STEPS = 100;
  static constexpr int MOST_ASKING = 2;  // young pets at a time
  static constexpr int MIN_NEEDS_PASSED_FOR_ASSIGNING_AGAIN = 2, MAX_NEEDS_FOR_MANDATORY_SLEEP = 8;
  static constexpr float SLEEPY_ANIMATION_FREQUENCY = 15, TIME_FOR_UNHAPPY_STATE = 15, IDLE_ACTION_COOLDOWN = 20, WALKING_COOLDOWN = 10,
                         CLOSE_UP_COOLDOWN = 150, SPECIAL_ACTION_COOLDOWN = 25, STOP_GROWING_WITH_NO_ACTION_IN = 120,
                         TUTORIAL_SLEEP_TIME = 5, A_SHORT_WAY = 20;

  // --- set in content ---------------------------------------------------------------------------
  std::vector<PetNeed> needs;  // their order is that of the saved entries
  Ref<AnimationsController> cradleAnimationsController;
  Ref<Object> cameraEyesTarget, eyesTargetInFront;
  TemplateName heartParticles, hatchParticlesPrefab, birthdayParticlesPrefab;
  float arcadeCameraX = 0;
  std::vector<State> tutorialSequence{State::Eating, State::Drinking, State::Sleeping, State::Wc, State::Bathing};
  Vec2 idleAnimationsFrequencyRange{4, 9}, happyEmotionFrequencyRange{5, 10}, sadEmotionFrequencyRange{10, 15},
      sadIdleAnimationFrequencyRange{15, 20};
  float hatchTime = 0;  // full hatch time; the price tables know better
  MORE_FIELDS(PetBehaviour, needs, cradleAnimationsController, cameraEyesTarget, eyesTargetInFront, heartParticles, hatchParticlesPrefab,
              birthdayParticlesPrefab, arcadeCameraX, tutorialSequence, idleAnimationsFrequencyRange, happyEmotionFrequencyRange,
              sadEmotionFrequencyRange, sadIdleAnimationFrequencyRange, hatchTime)
  bool ignoreGamePause = false;  // keeps living while the game stands still: the pet whose party it is

  // --- the room's pets --------------------------------------------------------------------------
  static inline std::vector<Ref<RoomPetBehaviour>> petsInRoom;  // the enabled ones, in the order they came
  static inline Ref<RoomPetBehaviour> selectedMiniGamePet;
  static inline int tutorialProgress = 0;
  static void InitializeStaticLists() { petsInRoom.clear(); }
  static std::vector<RoomPetBehaviour*> PetsInRoom();  // a snapshot of those that live

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstRun() override;
  void OnFrame() override;

  // --- record, bed, time away (room_pet_life.cpp) -------------------------------------------------
  PetData MakeRecord();
  int GetStatByBreed(const std::string& statName) const;
  void SetNeeds(const std::vector<PetNeedData>& needData);
  void SetHatchTime(float time, float timeSinceSave) { curHatchTime = time - timeSinceSave; }
  void SetSleepTime(float time, float timeSinceSave);
  void SetBedPositionIndex(int index);
  bool SetToSleepIfNeeded();  // back into its bed, if it has one
  void FreeBed();
  void SetupSleepState() { isInBed = true; }
  void RepositionSleepingUI();
  bool IsInBed() const { return isInBed; }
  int GetBedPositionIndex() const { return isInBed ? bedPositionIndex : -1; }
  int GetReservedBed() const { return bedPositionIndex; }
  float GetSleepTime() const { return std::max(0.0f, curSleepTime); }
  float GetSleepProgress() const { return 1 - GetSleepTime() / TUTORIAL_SLEEP_TIME; }
  static void UpdateTimersBy(float seconds);
  void ReduceHatchTimeForMoney(float reduceBy);
  void ReduceSleepTimeForMoney(float reduceBy);
  void ReduceHatchTime(bool completed);
  void ReduceSleepTime(bool completed);
  float GetHatchTime() const { return curHatchTime; }
  float GetTotalHatchTime() const { return hatchTime; }
  float GetHatchProgress(float timeLeft) const { return hatchTime > 0 ? 1 - timeLeft / hatchTime : 1; }

  // --- states and activities (room_pet_states.cpp) ------------------------------------------------
  void SetState(State state) override;
  void ExecuteState();
  void HandleAction();
  void WalkTargetReached() override;
  void ExecuteMidSnapActions(ActionControllerBase& action) override;
  void FinishSnapping(ActionControllerBase& action) override;
  void AfterSnappingActions(ActionControllerBase& action);
  void ExecuteAfterRepositionSequence() override;
  void PerformTeleport(float targetZ) override;
  void OnPetPickUp() override;
  void OnStroked() override;
  void CancelAllActions(bool isMidAction) override;
  void ResetActions(bool resetState, bool allowToSetSleep);
  static void ResetRoomPetActions();
  void RemoveFromAction(bool allowToSetSleep);
  void ReturnToAction(bool randomizePos);
  void EnableUiModule() override;
  void ResetParent() override;
  void SetAlpha(float val);
  void ResetCloseUpTimer() { timeSinceLastCloseUp = 0; }
  void SetMaxTimeSinceLastCloseUp() { timeSinceLastCloseUp = CLOSE_UP_COOLDOWN; }

  bool IsAvailableForDressup() override { return object().IsActiveInHierarchy() && stage != Stage::Baby; }
  void PrepareForDressUp(Vec3 startPosition, Rotation rotation) override;
  void ReturnFromDressUp() override;
  void ResetPreviewAttachments() override { previewAttachments = std::make_shared<std::vector<std::string>>(*originAttachments); }
  Clothes GetPreviewAttachments() override { return previewAttachments; }
  bool IsInDressUp() const { return dressUpEnabled; }
  void PrepareForDecor() { decorEnabled = true; }
  void MovePetFromScene(Vec3 newPos) override;
  void ReturnPetToScene() override;

  virtual bool CameBackFromMiniGame();
  void CompleteArcadeAction();
  static void RemovePetFromArcade();
  std::string GetMiniGameSkinName() const { return EnumName(breed) + (adultTransitionConfirmed ? "Adult" : "Child"); }
  static std::pair<std::string, std::string> GetMiniGamePetNameAndSkin();

  // --- needs (room_pet_needs.cpp) -----------------------------------------------------------------
  PetNeed* GetNeed(State type);
  PetNeed* GetCurrentNeed() const { return currentNeed; }
  int GetCurrentNeedIndex() const;
  bool IsCurrentNeedNull() { return !currentNeed || !GetNeed(currentNeed->state); }
  bool HasActiveNeed() { return !IsCurrentNeedNull() && currentNeed->ShouldBeActivated(); }
  bool HasNeed() override;
  bool HasBirthday() const;  // and waits for somebody who opens the party
  bool WantsToBeSeen() const override { return currentNeed || HasBirthday() || PetBehaviour::WantsToBeSeen(); }
  bool NeedShouldBeActivated(State state) override;
  bool CanPerformAction(State state, State beforeAction) override;
  bool CanPerformActionAutonomously();
  bool ShouldDropMiniBall();
  bool WasActionCompletedBefore(const std::string& actionName) const;
  bool IsPerformingNeedAutonomously() const { return performingNeedAutonomously; }
  void SetNextNeedStats(int needIndex);  // -1: a new choice
  State GetNextNeed();
  State SelectNeedRandomly();
  int GetNextNotTriedNeedIndex() const;
  void LockAllStats(const PetNeed* unlocked);
  void ChangeNeed();
  void RandomizeUnlockedNeedValue();
  void DecreaseNeedsValues();
  void SetCurrentNeed();
  void UpdateNeedTag();
  void PerformNeedTagAction();  // the tap on the bubble
  void IncreaseNeed();          // the pet is at its activity
  void FinishNeedIncrease(bool skip);
  void WakeUp() { FinishNeedIncrease(true); }  // the wake-up button
  void RecheckNeedAfter(State state);          // an activity that asks for itself again would never end
  void SetActionCompletedStat(const std::string& actionName);
  static RoomPetBehaviour* GetPetWithNeed(State type);
  static void ShowActivity(State need);  // the player has sent a pet there and wants to see it happen
  static void ShowPlace(Vec3 at);
  static void CheckForPetsWithoutNeeds();
  static bool AllPetsDoNotNeedAnything();
  static RoomPetBehaviour* GetNearestFree(Vec3 place);  // who could come at once

  // --- growth (room_pet_growth.cpp) ---------------------------------------------------------------
  void Hatch();
  void SetHatchConfirmed();  // the hatch button
  static bool IsAnyPetHatched();
  void SetAge(float newAgeAlpha, int newAge);
  void SetAgeAlpha(float newAgeAlpha);
  void HandleAgeDataUpdate(int newAge);
  void SetAgeAlphaAnimation();
  void SetAgeScale();
  void SetPetScale(float scale);
  void UpdatePetScale();
  void UpdateAgeAlpha(bool skipAgeCheck, bool skipBirthdayCheck);
  void SetAdultTransitionConfirmed(bool skipMaxAgeCheck);
  void IncreaseAge();
  void AnimatePetGrowth();
  void StartBirthday();  // the growth button
  float GetAgeAlpha(bool ignoreAgeChanger) override { return ageChangerActive && !ignoreAgeChanger ? ageChangerAlpha : ageAlpha; }
  int GetAge() const { return age; }
  void SetBirthdayEnabled(bool state) { birthdayEnabled = state; }
  bool IsBirthdayEnabled() const { return birthdayEnabled; }
  bool HasReachedMaxAnimationAlpha() const { return birthdayProgressionSO && birthdayProgressionSO->HasReachedMaxAnimationAlpha(age - 1); }

  // --- idling and feelings (room_pet_idle.cpp) ----------------------------------------------------
  void ChooseIdleAction();
  void PlaySpecialIdleAnimation();
  bool StartSpecialActionSequence();
  void StartWalkingSequence();
  void SetFeeling();
  void SetEmotion(bool enableSettingEmotion);
  void SetEmotion(const std::string& name);
  void SetRandomHappyEmotion(bool resetTimer);
  void SetRandomSadEmotion(bool resetTimer);
  void SetEyesTarget();
  void MovePetsThatAreTooClose();
  void PerformDragging();
  void UpdateDirt();
  void RemoveDirt();
  void HandleDirtActiveStateEvents(const std::string& event) override;
  PetBehaviour* FindPetToInteractWith() override;
  bool HasMiniBall() const { return ballsMachineData && ballsMachineData->HasMiniBall(); }
  bool WantsToDropMiniBall() const { return ballsMachineData && ballsMachineData->WantsToDropMiniBall(); }
  static float GetMiniBallDropDuration() { return 0.668f; }

  // --- the tutorial's hooks: what the first pet of a room does differently ------------------------
  static bool IsTutorialPet(Breed breed) { return IsTutorialBreed(breed); }
  bool TutorialFinished() override;
  virtual void UpdateTutorial() {}
  virtual bool SetFullSleepTimer() { return false; }
  virtual void DisableTutorialHands() {}
  virtual void IncreaseTutorialStep() {}
  virtual void SetDraggingLearned() {}
  virtual bool CanSleepDuringTutorial() { return true; }
  virtual void SetXpIfFirstAction(const std::string& actionName);

  // --- developer operations (room_pet_developer.cpp) ----------------------------------------------
  // The static ones act on every pet of the room. A pet whose age was set by hand stops growing until its scene starts again.
  static void TestForceHatch();
  static void TestEndSleep();
  void TestWakeupFromSleep();
  static void TestRandomizeWalk();
  static void TestAskNeed();
  static void TestAskSpecificNeed(int needIndex);
  static void TestRemoveNeeds();
  static void TestIncreaseAge();
  static void TestSetToChild();
  static void TestSetToAdult();
  static void TestSetAgeAlpha(float alpha);
  static void TestSetPetScale(float scaleAlpha);
  void TestIgnoreAgeUpdate() { ageChangerActive = true; }
  static void TestSetPetsToGrown();
  void SetToChild();
  void SetToAdult();
  void TestSetAge(float alpha);
  void TestSetScale(float scaleAlpha) { SetPetScale(minScale + (maxScale - minScale) * scaleAlpha); }

 protected:
  bool IsGoodToStandAt(Vec3 place) const override;
  void LoadTutorialProgress() const;
  void LoadRecord();
  void StartAsEgg();
  bool ReturnFromMiniGame();  // true when the pet has found its place
  void UpdateStatesTimers();
  void UpdateNeedBubble();
  void ReduceSleepTimeBy(float seconds);
  void CatchUpPause();
  void RememberDefaultSkin();  // the skin without clothes
  void BecomeAdult();
  void SetIdleState(bool asleep);
  Routine SayHello();
  Routine Rejoice();
  void Wear(const std::string& skin);
  void SetToStage(Stage newStage, float alpha);
  Routine IncreaseNeedCoroutine();
  void PrepareNeed(State need, int index, float passedTime);
  void WakeUpAndLeaveBed();
  bool PlaySadIdle();
  bool PlayOrdinaryIdle();
  bool StartSomething();
  static void StayAround(std::vector<ActionControllerBase*>& actions);
  bool IsItsTurnToAsk() const;
  bool ComeCloser();
  void TellCompanion(PetCompanion::Emotion emotion);
  void DropMiniBall(bool resetToIdleState);

  PetNeed* currentNeed = nullptr;   // shown now; points into `needs`
  PetNeed* unlockedNeed = nullptr;  // the one that falls
  Ref<CarriedBall> ballsMachineData;
  float curHatchTime = 0, remainingStateTime = 0, curSleepTime = 0, timerSkipValue = 0;
  int bedPositionIndex = -1;
  bool isInBed = false;
  float timeSinceLastIdleAction = 0, currentIdleAnimationWaitTime = 0, timeSinceLastNeed = 0, timeSinceLastIdleAnimation = 15;
  float timeSinceLastHappyEmotion = 5, timeSinceLastSadEmotion = 5, timeSinceLastSadIdleAnimation = 30, timeSinceLastSleepyAnimation = 30;
  float timeSinceLastCloseUp = 0, timeSinceLastWalking = 0, timeSinceLastSpecialAction = 0, timePassedSinceDragging = 0;
  float happyEmotionCurrentWaitTime = 0, sadEmotionCurrentWaitTime = 0, sadIdleAnimationCurrentWaitTime = 0, timeSinceLastAction = 0;
  int previousAgeStep = 0;
  bool hatchConfirmed = false, adultTransitionConfirmed = false, dressUpEnabled = false, decorEnabled = false, birthdayEnabled = false;
  bool dirt1Set = false, dirt2Set = false, dirt3Set = false, performingNeedAutonomously = false, initialized = false;
  double branchEnterTime = 0;
  engine::Entry agingTrackEntry;
  std::array<int, 2> growthTweens{};
  int miniBallDropDelay = 0;
  bool ageChangerActive = false;
  float ageChangerAlpha = 0;
  RoutineHandle needRoutine;
};

}  // namespace Pet
