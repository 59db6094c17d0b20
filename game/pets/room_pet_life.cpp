// A room pet's life from start to start: its record, its frame, its bed, and the time that passed without it.

#include "game/core/branches.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/turns.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/pet_hatched_event_notification.h"
#include "game/pets/pet_sleep_ui_pos_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/wardrobe_contract.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace Pet {

REGISTER_COMPONENT(RoomPetBehaviour)
    .Operation("SetHatchConfirmed", &RoomPetBehaviour::SetHatchConfirmed)
    .Operation("StartBirthday", &RoomPetBehaviour::StartBirthday)
    .Operation("FinishNeedIncrease", &RoomPetBehaviour::FinishNeedIncrease);

namespace {

// Time away counts forwards only: a clock that was set back takes nothing from a pet.
float SecondsSinceSave() {
  // Without a PlayerController no time counts as passed, so LoadRecord takes the hatch and sleep
  // times just as they were stored. A clock set back by 120 seconds gives 0, not -120.
  return PlayerController::instance ? static_cast<float>(std::max(0, PlayerController::instance->secondsSinceLastSave)) : 0;
}

// The key is made from the breed alone, the same key that LoadRecord reads, so the store holds one
// record per breed.
void SaveRoomPets() {
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom())
    DataManager::SaveData(PetTypes::RecordKey(EnumName(pet->breed)), pet->MakeRecord());
}
// A pet that sleeps is saved with its bed.
void SetPetsToSleepIfNeeded() {
  // MakeRecord reads the bed index, so this has its own save group and is not left to
  // SaveRoomPets. It picks out the pets whose state is already Sleeping while they are not yet in
  // bed.
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom())
    if (pet->GetCurrentState() == PetTypes::State::Sleeping && !pet->IsInBed()) pet->SetupSleepState();
}

// On its way there, at it, or making room afterwards. Grown pets that help themselves don't count, nor does who sleeps until it is woken.
bool IsCaredFor(RoomPetBehaviour& pet) {
  using State = PetTypes::State;
  // The state that counts is the one the pet is heading for, the one it is in, or the one it has
  // just left. A pet on its way to eat counts as Eating.
  const State care = pet.IsState({State::WalkingToAction, State::SnappingToAction}) ? pet.GetStateAfterWalking()
                     : pet.IsState({State::AfterActionAdjustingPos})                ? pet.GetPrevState()
                                                                                    : pet.GetCurrentState();
  // A state without a need, such as one that is only play, is not care. With no main camera nobody
  // can be watching, so the answer is no.
  if (!pet.GetNeed(care) || pet.IsPerformingNeedAutonomously() || pet.IsInBed() || !Camera::Main()) return false;
  // The screen runs from 0 to 1 in viewport units, so one more screen width counts on either side:
  // 1.4 is still watched, 2.3 is not.
  const float x = Camera::Main()->WorldToViewport(pet.Position()).x;
  return x >= -1 && x <= 2;  // the player may only have looked aside
}

// A grown pet's face is higher up: all of it is larger, and its legs have grown most.
float GrownBy(const Object& look, float age) {
  // At scale 1 and age 0 the result is 0, so a child's bubble stays where it is. At scale 1.2 and
  // age 1 it is 3.9 * 1.2 - 3.4 = 1.28.
  constexpr float kChild = 3.4f, kLegs = 0.5f;
  return (kChild + age * kLegs) * look.LocalScale().y - kChild;
}

}  // namespace

// These hooks are tied to the program and not to a pet or a room. So none of them captures a pet:
// each goes through the statics or PetsInRoom() when it is called.
AT_START(ProgramStart, [] {
  engine::Tracked& always = engine::Program();
  RoomContract::onPrepareRegistries.Add(always, [] {
    RoomPetBehaviour::InitializeStaticLists();
    PanelsController* panels = PanelsController::instance.get();  // of this scene, as it is created earlier
    // Tied to the panel and not to the program, because this runs again whenever registries are
    // prepared, and each scene brings its own panel.
    if (panels) panels->onMiniGamesPanelClosed.Add(*panels, [] { RoomPetBehaviour::RemovePetFromArcade(); });
  });
  // One pet in care is enough. An empty room answers no.
  Turns::isCareWatched.Answer(always, [] {
    const auto pets = RoomPetBehaviour::PetsInRoom();
    return std::any_of(pets.begin(), pets.end(), [](RoomPetBehaviour* pet) { return IsCaredFor(*pet); });
  });
  RoomContract::onResetActions.Add(always, [] { RoomPetBehaviour::ResetRoomPetActions(); });
  // Compared anew at each call, so the answer follows the shared progress as the lesson moves on.
  CameraMovementController::tutorialRuns.Answer(
      always, [] { return RoomPetBehaviour::tutorialProgress < RoomPetBehaviour::TUTORIAL_STEP_AFTER_FIRST_MINI_GAME; });
  RoomContract::getMiniGamePetNameAndSkin.Answer(always, [] { return RoomPetBehaviour::GetMiniGamePetNameAndSkin(); });
  TimeAway::onPassed.Add(always, [](float seconds) { RoomPetBehaviour::UpdateTimersBy(seconds); });
  // Beds come before records: a pet written first could be stored without the place that it is
  // about to take.
  SaveGroups::Add(always, SaveGroup::BeforePets, [] { SetPetsToSleepIfNeeded(); });
  SaveGroups::Add(always, SaveGroup::RoomPets, [] { SaveRoomPets(); });
  // The list and the chosen pet are static and outlive the scene, so both are cleared here, or
  // they would still refer to pets of a room that is gone.
  engine::Scenes::onUnloaded.Add(always, [] {
    RoomPetBehaviour::InitializeStaticLists();
    RoomPetBehaviour::selectedMiniGamePet = nullptr;
  });
});

// Returns a copy without the empty entries, so a caller may loop over it while pets are enabled or
// disabled and petsInRoom changes. The pointers are for use at once, not for keeping.
std::vector<RoomPetBehaviour*> RoomPetBehaviour::PetsInRoom() {
  std::vector<RoomPetBehaviour*> living;
  for (const auto& pet : petsInRoom)
    if (pet) living.push_back(pet.get());
  return living;
}

// --- created, shown, hidden ---------------------------------------------------------------------

void RoomPetBehaviour::OnCreated() {
  PetBehaviour::OnCreated();
  // This is only the first value of hatchTime. LoadRecord replaces it with the stored total, and
  // StartAsEgg may replace it for a purchased pet. A breed that is not in the settings keeps the
  // value it had. GameManager must exist by now.
  for (const PetPurchasableInfoSO& info : GameManager::instance->GetCurrentGameSettings().pets)
    if (info.breed == EnumName(breed)) {
      hatchTime = static_cast<float>(info.GetUnlockTime());
      break;
    }
  ballsMachineData = Get<CarriedBall>();
  LoadTutorialProgress();
  if (tutorialProgress == 4 && CameBackFromMiniGame()) IncreaseTutorialStep();
}

// Only dogs give the lesson: in every other room it is over.
void RoomPetBehaviour::LoadTutorialProgress() const {
  // The progress is static, one value for the whole room, which is why a const method can set it.
  // Whoever loads it sets it for the others too.
  tutorialProgress = species == Species::dog ? SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) : MAX_TUTORIAL_STEP;
}

void RoomPetBehaviour::OnEnabled() {
  // A pet may be enabled many times but must be listed once. Listed twice, it would be saved twice
  // and count double among those who ask in IsItsTurnToAsk.
  if (std::none_of(petsInRoom.begin(), petsInRoom.end(), [this](auto& pet) { return pet == this; })) petsInRoom.emplace_back(this);
  // Before OnFirstRun has set initialized there is no record to go by, so the first enabling only
  // lists the pet and shows its companion.
  if (initialized && stage == Stage::Baby) {
    EnableUiModule();
  } else if (initialized) {
    ResetActions(false, false);  // it may still hang on the thing that it used
    ReturnToAction(true);
  }
  if (companion) companion->object().SetActive(true);
}

void RoomPetBehaviour::OnDisabled() {
  const Object* home = GetPetContainer();
  if (home && home->IsActiveInHierarchy()) ResetCurrentActionControllerMidAction();  // others may come; not when the whole room goes
  // Entries that have become empty are swept out along with this pet.
  std::erase_if(petsInRoom, [this](auto& pet) { return !pet || pet == this; });
  WardrobeContract::removeFromAvailablePets(*this);
  if (companion) companion->object().SetActive(false);
}

// --- start --------------------------------------------------------------------------------------

void RoomPetBehaviour::LoadRecord() {
  // No record means a pet that has never been saved, and it starts as an egg.
  const std::optional<PetData> record = DataManager::LoadData<PetData>(RecordKey(EnumName(breed)));
  if (!record) return StartAsEgg();
  // Needs must be restored before SetNextNeedStats, which fills and locks all needs but the
  // current one. The other way round, the stored values would overwrite that. A stored index of -1
  // makes it choose a new need.
  SetNeeds(record->needs);
  SetAge(record->ageAlpha, record->age);
  SetNextNeedStats(record->currentNeedIndex);
  // With 600 seconds stored and 250 away, 350 are left. The result is not clamped and may fall
  // below zero.
  curHatchTime = record->hatchTime - SecondsSinceSave();
  SetBedPositionIndex(record->bedPositionIndex);
  SetSleepTime(record->sleepTime, SecondsSinceSave());
  SetAttachments(std::make_shared<std::vector<std::string>>(record->attachments));
  hatchTime = record->totalHatchTime;
  SetAttachedCompanion(record->attachedCompanion);
}

// The egg needs a place, so pets that are idling move to a free spot. Eggs stay, and so do pets in
// the middle of something.
void RoomPetBehaviour::StartAsEgg() {
  // The hook is optional. Where it is set, it gets the time from the settings and its answer
  // becomes both the total and the time left.
  if (PetNeighbours::getPurchasedPetUnlockTime) hatchTime = PetNeighbours::getPurchasedPetUnlockTime(breed, hatchTime);
  curHatchTime = hatchTime;
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (pet != this && pet->stage != Stage::Baby && pet->currentState == State::Idling) pet->PlacePetToAvailableSpot();
  GameManager::instance->DraggableObjectsResetOffsetGranted();
  const bool isNews = !PetHatchedEventNotification::IsAlwaysOwned(breed);  // those were here from the beginning
  if (isNews && CameraMovementController::instance) CameraMovementController::instance->UpdateHorizontalPosition(Position().x, 0.6f);
  SetNextNeedStats(-1);
}

// The order matters. The record comes first, because the bed index it restores is read further
// down, and initialized is set before the base class runs, as OnEnabled ignores the pet until
// then.
void RoomPetBehaviour::OnFirstRun() {
  LoadRecord();
  initialized = true;
  PetBehaviour::OnFirstRun();
  // Cool-downs begin part-way, so that the pets of one room do not act in step.
  timeSinceLastIdleAction = Random::Range(0.0f, 0.8f) * IDLE_ACTION_COOLDOWN;
  // A draw of 0.5 leaves half of the cool-down to wait. As 0.8 is the most, at least a fifth
  // remains and no pet acts at the very start.
  timeSinceLastWalking = Random::Range(0.0f, 0.8f) * WALKING_COOLDOWN;
  timeSinceLastCloseUp = Random::Range(0.0f, 0.8f) * CLOSE_UP_COOLDOWN;
  timeSinceLastSpecialAction = Random::Range(0.0f, 0.8f) * SPECIAL_ACTION_COOLDOWN;
  canSetEmotion = true;
  currentIdleAnimationWaitTime = Random::Range(0.0f, idleAnimationsFrequencyRange.y);
  hatchConfirmed = GetStatByBreed(Stats::HATCH_CONFIRMED) == 1;
  adultTransitionConfirmed = GetStatByBreed(Stats::ADULT_TRANSITION_CONFIRMED) == 1;
  LoadTutorialProgress();
  if (petAnimationsController) petAnimationsController->InitializeSkeleton();
  if (cradleAnimationsController) {  // eggs don't knock in step either
    // Multiples of 0.618 without their whole part lie far apart for neighbouring breeds: breed 1
    // gives 0.618, breed 2 gives 0.236, breed 3 gives 0.854. For an idle animation of 2 seconds,
    // breed 2 starts at 0.472.
    const float part = std::fmod(0.618f * static_cast<float>(breed), 1.0f);
    const float start = part * cradleAnimationsController->GetAnimationDuration("idle");
    cradleAnimationsController->SetAnimation("idle", 0).SetLoop().SetStartTime(start);
  }
  if (PetNeed* sleeping = GetNeed(State::Sleeping)) sleeping->refillTime = TUTORIAL_SLEEP_TIME;
  if (tutorialProgress <= LAST_STEP_IN_THE_FRONT_ROOM && WalkBoundsManager::instance)
    WalkBoundsManager::instance->SetToTutorialWalkingClampX();
  Hatch();
  // The stage must be settled by now, since this ends in IncreaseNeed, which does nothing for a
  // baby.
  SetToSleepIfNeeded();
  SetToObstacle();
  if (stage != Stage::Baby && petAnimationsController) {
    if (IsSparkleBreed(breed)) petAnimationsController->SetAnimation("08sparkle", 8).SetLoop();
    // The plain skin is put on and remembered before the wardrobe adds its attachments, so that
    // the default skin holds none of them.
    petAnimationsController->SetSkin(GetSkinName());
    RememberDefaultSkin();
    WardrobeContract::loadOriginAttachments(*this);
  }
  UpdateAgeAlpha(false, true);
  // An adult does not go on with its stored need: it draws a new one at each start, partly used
  // up. Of the stored needs only the counts of how long each was left out still matter, as weights
  // for that draw.
  if (IsAdult()) {
    SetNextNeedStats(-1);
    RandomizeUnlockedNeedValue();
  }
  // A pet back from the mini game already has its place, so the random position, the tutorial and
  // the move out of the scene are all skipped.
  if (ReturnFromMiniGame()) return;
  if (currentState != State::Sleeping) SetRandomPosition();
  if (!TutorialFinished()) UpdateTutorial();
  if (ActiveBranch::IsDecorBranchActive()) PetNeighbours::movePetFromScene(*this);
}

void RoomPetBehaviour::RememberDefaultSkin() {
  // With no skin worn the list is empty, and the default is combined from nothing instead of from
  // a null entry.
  const auto worn = petAnimationsController->GetSkeletonAnimation()->Pose().Skin();
  defaultSkin =
      engine::Skeleton::CombineSkins("Default Skin", worn ? std::vector{worn} : std::vector<std::shared_ptr<const engine::SkinData>>{});
}

bool RoomPetBehaviour::ReturnFromMiniGame() {
  if (!CameBackFromMiniGame() || ScenesManagement::instance->GetMiniGamePetName() != EnumName(breed)) return false;
  // True also ends OnFirstRun, so the bed that SetToSleepIfNeeded gave it stays its place. The
  // arcade action is not completed for it.
  if (bedPositionIndex != -1) return true;  // stays in its bed
  if (auto* camera = CameraMovementController::instance.get()) {
    // Only x changes, so the camera keeps its height and depth.
    const Vec3 at = camera->GetCurrentPosition();
    camera->UpdatePosition({arcadeCameraX, at.y, at.z});
  }
  // An infinite x is how the arcade says that it has no place to offer. The pet then goes on from
  // where it stands.
  if (ActionControllerBase* arcade = ActionControllerBase::GetSpecificAction(State::Arcade))
    if (const Vec3 place = arcade->GetActionStartPosition(*this); place.x < kInfinity) SetPosition(place);
  PlacePetToAvailableSpot();
  CompleteArcadeAction();
  return true;
}

// --- every frame --------------------------------------------------------------------------------

void RoomPetBehaviour::OnFrame() {
  // The early returns below are in order of strength: each state that ends the frame keeps
  // everything after it from running, so a new step belongs above or below them by whether it
  // should go on in that state.
  if (dressUpEnabled || currentState == State::Disabled) return;
  // Tweens run without OnFrame, so they must be paused by hand. The first frame after the pause
  // resumes them below.
  if (GameManager::instance->IsGamePaused() && !ignoreGamePause) return Tweens::Pause(object());
  curHatchTime = 0;  // an egg never waits
  Tweens::Resume(object());
  if (wasRecentlyPickedUp && Time::Now() - lastPickUpTime >= 0.7) wasRecentlyPickedUp = false;
  if (currentState == State::Closeup) return SetEyesTarget();
  if (stage == Stage::Baby) return Hatch();
  timeSinceLastAction += Time::Delta();
  // Growth comes before the birthday check, so a pet still ages during its birthday while its
  // needs stand still.
  UpdateAgeAlpha(false, false);
  if (birthdayEnabled) return;
  SetFeeling();
  // The need must be chosen first: the autonomy check reads it, and the bubble below shows it.
  SetCurrentNeed();
  if (CanPerformActionAutonomously()) {
    // Set before the action begins, because IsCaredFor uses it to tell a pet that helps itself
    // from one that the player looks after.
    performingNeedAutonomously = true;
    PerformNeedTagAction();
  }
  UpdateNeedBubble();
  if (currentState == State::Bathing) return;
  if (!IsCurrentNeedNull()) timeSinceLastNeed += Time::Delta();
  // Needs and dirt stand still during sleep. Bathing has returned already, so they stand still
  // there too.
  if (currentState != State::Sleeping) {
    DecreaseNeedsValues();
    UpdateDirt();
  }
  SetEyesTarget();
  if (currentState == State::Dragged) return PerformDragging();
  MovePetsThatAreTooClose();
  if (adultCol && adultCol->IsActive() != IsAdult()) adultCol->SetActive(IsAdult());
  if (childCol && childCol->IsActive() != (stage == Stage::Child)) childCol->SetActive(stage == Stage::Child);
  UpdateStatesTimers();
  Walk();
  ChooseIdleAction();
}

void RoomPetBehaviour::UpdateNeedBubble() {
  if (!petUiModule) return;
  // Set even while no bubble shows, so that the next one appears at the right height. Without an
  // aging track the age counts as 0.
  if (kidAdultStageVisual) petUiModule->SetFaceHeight(GrownBy(*kidAdultStageVisual, agingTrackEntry ? agingTrackEntry->alpha : 0));
  if (IsCurrentNeedNull() || !petUiModule->CanShowNeedsBubble()) {
    petUiModule->DisableNeedTagHolder();
  } else if (!petUiModule->NeedTagIsActive()) {
    if (ButtonsController::instance) ButtonsController::instance->DisableArcadeHint();
    UpdateNeedTag();
  }
}

void RoomPetBehaviour::UpdateStatesTimers() {
  // Sleep is counted only once the pet has arrived. On its way to bed the state's time runs, but
  // curSleepTime keeps its value. When the time is up, curSleepTime becomes 0, and UpdateTimersBy
  // then leaves the pet's sleep alone.
  if (remainingStateTime > 0) {
    remainingStateTime -= Time::Delta();
    if (currentState == State::Sleeping && !IsPetWalkingOrFlying()) curSleepTime = remainingStateTime;
    if (petUiModule) petUiModule->UpdateTimer(remainingStateTime, *this);
  } else {
    curSleepTime = 0;
  }
  if (currentState != State::Sleeping && petUiModule) petUiModule->UpdateTimer(remainingStateTime, *this);
}

// --- record -------------------------------------------------------------------------------------

PetData RoomPetBehaviour::MakeRecord() {
  // Needs are stored by their position in the list, and so is the current one. Changing the order
  // of needs would hand stored values to the wrong need.
  PetData record;
  for (std::size_t i = 0; i < needs.size(); ++i)
    record.needs.push_back({static_cast<int>(i), needs[i].value, needs[i].needsFulfilledSinceSelected});
  // Mind the names: the record's hatchTime is what is left, while the member hatchTime is the
  // total and goes into totalHatchTime.
  record.hatchTime = curHatchTime;
  record.sleepTime = GetSleepTime();
  record.currentNeedIndex = GetCurrentNeedIndex();
  record.bedPositionIndex = GetBedPositionIndex();
  record.age = age;
  record.attachments = *originAttachments;
  record.ageAlpha = GetAgeAlpha(true);
  record.totalHatchTime = hatchTime;
  // Zero stands for no companion.
  record.attachedCompanion = companion ? companion->Breed() : 0;
  return record;
}

// The pet's own stat wins over its breed's. As 0 also means never set, an own value of 0 cannot
// hide a breed value of 1.
int RoomPetBehaviour::GetStatByBreed(const std::string& statName) const {
  const int own = SavedStats::GetStat(Name() + "_" + statName);
  return own != 0 ? own : SavedStats::GetStat(EnumName(breed) + "_" + statName);
}

void RoomPetBehaviour::SetNeeds(const std::vector<PetNeedData>& needData) {
  if (needs.empty()) return;
  for (const PetNeedData& saved : needData) {
    // A position past the end goes to the last need: with five needs, 7 becomes 4. The check for
    // an empty list above is needed, as there would be no last one.
    PetNeed& need = needs[static_cast<std::size_t>(Clamp(saved.typeIndex, 0, static_cast<int>(needs.size()) - 1))];
    need.SetValue(saved.value);
    need.needsFulfilledSinceSelected = saved.needsPassedSinceAssigned;
  }
}

void RoomPetBehaviour::SetSleepTime(float time, float timeSinceSave) {
  // With 300 seconds stored and 120 away, 180 are left and the need's value is set to match. With
  // 400 away the rest is -100: the need's value is left alone, and the next UpdateStatesTimers
  // clears curSleepTime.
  curSleepTime = remainingStateTime = time - timeSinceSave;
  if (PetNeed* sleeping = GetNeed(State::Sleeping); sleeping && curSleepTime > 0) sleeping->SetSleepValueByTime(curSleepTime);
}

// --- bed ----------------------------------------------------------------------------------------

void RoomPetBehaviour::SetBedPositionIndex(int index) {
  // A stored place may belong to a bed that this room does not have.
  if (index == -1 || (SleepPlaces::current && !SleepPlaces::current->HasBed(index))) return;
  // Without SleepPlaces the index is kept unchecked, and SetToSleepIfNeeded checks it again before
  // using it.
  bedPositionIndex = index;
  if (SleepPlaces::current) SleepPlaces::current->OccupyBed(index);
}

bool RoomPetBehaviour::SetToSleepIfNeeded() {
  if (bedPositionIndex == -1 || !SleepPlaces::current || !SleepPlaces::current->HasBed(bedPositionIndex)) return false;
  currentActionController = ActionControllerBase::GetSpecificAction(State::Sleeping);
  if (petUiModule) petUiModule->EnableWakeUpButton();
  // Place, state and controller must all be set before IncreaseNeed, whose routine works on the
  // current ones and stops at once for a pet that idles.
  isInBed = true;
  SetPosition(SleepPlaces::current->GetBedPosition(bedPositionIndex));
  SetRotation(SleepPlaces::current->GetBedRotation(bedPositionIndex));
  currentState = prevState = State::Sleeping;
  IncreaseNeed();
  if (companion) {
    companion->ResetToSleep();
    companion->SetUseTeleport(false);
  }
  return true;
}

void RoomPetBehaviour::FreeBed() {
  if (SleepPlaces::current) SleepPlaces::current->FreeBed(bedPositionIndex);
  isInBed = false;
  // Takes the old index and clears it in one step. A second call, or one for a pet without a bed,
  // ends here and leaves the sleeping UI of the others alone.
  if (std::exchange(bedPositionIndex, -1) == -1) return;
  if (petUiModule) {
    petUiModule->DisableWakeUpButton();  // also for a pet that is lifted in the moment it falls asleep
    petUiModule->ResetPosition();
  }
  RepositionSleepingUI();
}

void RoomPetBehaviour::RepositionSleepingUI() {
  if (PetSleepUIPosController::instance) PetSleepUIPosController::instance->AdjustSleepingUIPositions(PetsInRoom());
}

// --- time away and shortened waits --------------------------------------------------------------

void RoomPetBehaviour::UpdateTimersBy(float seconds) {
  if (ActiveBranch::IsDressupBranchActive()) return;  // the wardrobe hands its time on when it closes
  for (RoomPetBehaviour* pet : PetsInRoom()) {
    pet->curHatchTime -= seconds;
    if (pet->stage == Stage::Baby) continue;
    // An hour away adds 0.1 at most, while a gap of 0.05 seconds adds just that.
    pet->ageAlpha += std::min(0.1f, seconds);  // growth needs play
    if (pet->curSleepTime > 0) pet->ReduceSleepTimeBy(seconds);
  }
}

void RoomPetBehaviour::ReduceSleepTimeBy(float seconds) {
  if (PetNeed* sleeping = GetNeed(State::Sleeping)) sleeping->ReduceRefillTimeBy(seconds);
  if (remainingStateTime <= 0 || dressUpEnabled) return;
  // Worked out before IncreaseNeed, which may set the remaining time anew, and written back after
  // it. With 90 seconds left and 120 taken off it becomes -30, which counts as run out.
  const float left = remainingStateTime - seconds;
  IncreaseNeed();  // the bed sees the new value; a first sleep begins anew there
  curSleepTime = remainingStateTime = left;
  if (petUiModule) petUiModule->UpdateTimer(remainingStateTime, *this);
}

// The time passes for every pet in the room, not only for the one whose wait was shortened.
void RoomPetBehaviour::CatchUpPause() {
  UpdateTimersBy(static_cast<float>(std::max(0.0, Time::WallSeconds() - GameManager::instance->GetPauseTime())));
}

namespace {
void SendShortened(const std::string& statName) {
  QuillPulseEventsManager::SendCustomEvent("Monetization", "Ads", "Rewarded", statName,
                                           static_cast<int>(Quillon::SavedData::total_play_time));
}
}  // namespace

void RoomPetBehaviour::ReduceHatchTimeForMoney(float reduceBy) {
  // Both values must be set before the call: the skip is read from the member, and the pause is
  // counted from here.
  timerSkipValue = reduceBy;
  GameManager::instance->SetPauseTime();
  ReduceHatchTime(true);
}
void RoomPetBehaviour::ReduceSleepTimeForMoney(float reduceBy) {
  timerSkipValue = reduceBy;
  GameManager::instance->SetPauseTime();
  ReduceSleepTime(true);
}
void RoomPetBehaviour::ReduceHatchTime(bool completed) {
  CatchUpPause();
  // An offer that was not completed still catches up the pause, but takes nothing off and sends no
  // event.
  if (!completed) return;
  curHatchTime -= timerSkipValue;
  SendShortened(Format("reduce_{0}_hatch_time", EnumName(breed)));
}
void RoomPetBehaviour::ReduceSleepTime(bool completed) {
  CatchUpPause();
  if (!completed) return;
  // Comes after the pause was caught up, so the paid part goes on top of it, and for this pet
  // alone.
  ReduceSleepTimeBy(timerSkipValue);
  SendShortened(Format("reduce_{0}_sleep_time", EnumName(species)));
}

}  // namespace Pet
