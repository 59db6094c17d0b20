// What a room pet needs. Exactly one need falls at a time; when it is due the pet shows it in a bubble, a child waits for the
// player, an adult goes by itself. Meeting it pays coins and chooses the next, which is more likely the longer it was left out.

#include "game/core/log.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"

namespace Pet {

// --- questions ----------------------------------------------------------------------------------

PetNeed* RoomPetBehaviour::GetNeed(State type) {
  // The pointer leads into the needs list, as unlockedNeed and currentNeed do, so the list must
  // not grow or be reordered while a pet lives. Null means that the state is not a need, and
  // callers use it as that test.
  for (PetNeed& need : needs)
    if (need.state == type) return &need;
  return nullptr;
}
// The distance from the start of the list is the index. It goes into the record, where -1 later
// asks SetNextNeedStats for a new choice.
int RoomPetBehaviour::GetCurrentNeedIndex() const { return unlockedNeed ? static_cast<int>(unlockedNeed - needs.data()) : -1; }
// Asks the needs themselves and not currentNeed, so a young pet still waiting for its turn to ask
// has a need here as well.
bool RoomPetBehaviour::HasNeed() {
  return std::any_of(needs.begin(), needs.end(), [](const PetNeed& need) { return need.ShouldBeActivated(); });
}
bool RoomPetBehaviour::NeedShouldBeActivated(State state) {
  const PetNeed* need = GetNeed(state);
  return !need || !need->ShouldBeActivated();
}

// A pet that needs something does only what it needs.
bool RoomPetBehaviour::CanPerformAction(State state, State beforeAction) {
  ActionControllerBase* action = ActionControllerBase::GetSpecificAction(state);
  // The action itself may refuse first. A pet that is being snapped on is asked about differently
  // from one that would walk there, and a state without an action controller has nobody to refuse.
  if (action && !(beforeAction == State::SnappingToAction ? action->CanPetBeSnappedOn() : action->CanPetBeAssigned())) return false;
  PetNeed* need = GetNeed(state);
  // Something that is not a need, such as play, is open only to a pet that needs nothing.
  if (!need) return !HasActiveNeed();
  const bool wants = need->CanPerform() || !HasActiveNeed();
  return wants && (state != State::Sleeping || CanSleepDuringTutorial());
}

// One that couldn't get there shakes its head before it tries again.
bool RoomPetBehaviour::CanPerformActionAutonomously() {
  // The null check must stand before the line that reads the need's state. A pet just let go by
  // the player is left alone for that moment too.
  return IsAdult() && !IsCurrentNeedNull() && !IsState({State::Dragged, State::SnappingToAction}) && !WasState({State::Dragged}) &&
         CanPerformAction(currentNeed->state, currentState) &&
         petAnimationsController->GetCurrentAnimationName() != animNames.sadEmotions.refuseAction;
}

bool RoomPetBehaviour::ShouldDropMiniBall() {
  if (!HasMiniBall()) return false;
  // The action in use decides alone. The special power is asked only when there is no action.
  if (currentActionController) return currentActionController->needsMouth;
  return specialPower && specialPower->needsMouth && currentState == specialPower->GetSpecialActionState();
}

namespace {
// The key holds the species and not the breed, so what one pet has learnt counts for its whole
// kind.
std::string CompletedKey(PetTypes::Species species, const std::string& action) {
  return Format("{0}_{1}_completed", EnumName(species), action);
}
}  // namespace
bool RoomPetBehaviour::WasActionCompletedBefore(const std::string& actionName) const {
  return SavedStats::GetStat(CompletedKey(species, actionName)) != 0;
}
void RoomPetBehaviour::SetActionCompletedStat(const std::string& actionName) {
  if (!WasActionCompletedBefore(actionName)) SavedStats::SetStat(CompletedKey(species, actionName), 1);
}
void RoomPetBehaviour::SetXpIfFirstAction(const std::string& actionName) {
  // This key has no species in it, so the first time counts once across all species that get here.
  // Dogs are left out, as theirs is paid in FinishNeedIncrease during the tutorial.
  const std::string key = actionName + "_completed";
  if (species == Species::dog || SavedStats::GetStat(key) != 0) return;
  RoomContract::addXp(1, false);
  SavedStats::SetStat(key, 1);
}

// --- choosing the next need ---------------------------------------------------------------------

void RoomPetBehaviour::SetNextNeedStats(int needIndex) {
  // With five needs, 9 becomes 4 and -3 becomes -1. An empty list leaves only -1, so the index
  // used below is a real one.
  needIndex = Clamp(needIndex, -1, static_cast<int>(needs.size()) - 1);
  State need;
  float passedTime = 0;
  if (needIndex == -1) {
    need = GetNextNeed();
    // Nothing to choose from: no need is current, and all are locked at full.
    if (need == State::None) {
      unlockedNeed = nullptr;
      return LockAllStats(nullptr);
    }
    const PetNeed* sleeping = GetNeed(State::Sleeping);
    // A child that has gone too long without sleep gets it whatever was drawn. Adults never have
    // sleep chosen for them here.
    if (sleeping && sleeping->needsFulfilledSinceSelected > MAX_NEEDS_FOR_MANDATORY_SLEEP && !IsAdult()) need = State::Sleeping;
    // These counts are the weights in GetNextNeed, so each need left out now is likelier next
    // time. A need resumed from the record is not a new choice and does not raise them.
    for (PetNeed& other : needs)
      if (other.state != need) ++other.needsFulfilledSinceSelected;
  } else {
    need = needs[static_cast<std::size_t>(needIndex)].state;
    // Only a need resumed from the record falls by the time away. A new one starts with nothing
    // passed.
    if (PlayerController::instance) passedTime = static_cast<float>(std::max(0, PlayerController::instance->secondsSinceLastSave));
  }
  PrepareNeed(need, needIndex, passedTime);
  // PrepareNeed has set unlockedNeed by now. It is spared here, so its value survives, and only
  // then is its lock opened.
  LockAllStats(unlockedNeed);
  if (unlockedNeed) unlockedNeed->locked = false;
}

void RoomPetBehaviour::PrepareNeed(State need, int index, float passedTime) {
  const bool finished = TutorialFinished();
  // The first pet of a room learns its needs in a fixed order; past its end the normal choice goes on.
  const int step = GetNextNotTriedNeedIndex();
  // With three needs of the sequence done, step is 3 and the fourth comes next, whatever was
  // drawn. A need that this pet does not have is passed over, and the draw stands.
  if (!finished && step < static_cast<int>(tutorialSequence.size()) && GetNeed(tutorialSequence[static_cast<std::size_t>(step)]))
    need = tutorialSequence[static_cast<std::size_t>(step)];
  unlockedNeed = GetNeed(need);
  if (!unlockedNeed) return;
  // A weight of 0 also means that the next weighted draw cannot pick the same need again.
  unlockedNeed->needsFulfilledSinceSelected = 0;
  unlockedNeed->SetDecreaseRate(passedTime, index != -1, finished || !IsTutorialBreed(breed));
}

int RoomPetBehaviour::GetNextNotTriedNeedIndex() const {
  // Counts the finished steps instead of looking for the first gap, so it gives the next step only
  // if they are done in order.
  return static_cast<int>(
      std::count_if(tutorialSequence.begin(), tutorialSequence.end(), [&](State s) { return WasActionCompletedBefore(EnumName(s)); }));
}

PetTypes::State RoomPetBehaviour::GetNextNeed() {
  // A need whose gift box is still closed is no candidate, except for the tutorial breed. Sleep is
  // none for an adult.
  const auto isCandidate = [&](const PetNeed& need) {
    return need.CanAssign() && (IsTutorialBreed(breed) || need.CorrespondingGiftBoxUnboxed()) &&
           !(IsAdult() && need.state == State::Sleeping);
  };
  int total = 0;
  for (const PetNeed& need : needs)
    if (isCandidate(need)) total += need.needsFulfilledSinceSelected;
  float r = Random::Value() * static_cast<float>(total);
  // Weights 0, 1 and 3 make a total of 4. A draw of 2.5 passes the first, loses 1 at the second
  // and, with 1.5 left, falls within the third.
  for (const PetNeed& need : needs) {
    if (!isCandidate(need)) continue;
    const auto weight = static_cast<float>(need.needsFulfilledSinceSelected);
    if (r < weight) return need.state;
    r -= weight;
  }
  // Reached when all weights are 0, as no draw is below 0, or when the draw lands right at the
  // total.
  return SelectNeedRandomly();
}

// The last resort: it looks neither at the weights nor at the gift boxes. None comes back only if
// there is nothing but an adult's sleep, or no need at all.
PetTypes::State RoomPetBehaviour::SelectNeedRandomly() {
  std::vector<State> all;
  for (const PetNeed& need : needs)
    if (!(IsAdult() && need.state == State::Sleeping)) all.push_back(need.state);
  return all.empty() ? State::None : Random::Pick(all);
}

// Null locks all of them.
void RoomPetBehaviour::LockAllStats(const PetNeed* unlocked) {
  for (PetNeed& need : needs)
    if (&need != unlocked) need.value = 1, need.locked = true;
}
void RoomPetBehaviour::ChangeNeed() {
  // The same need may be drawn again, and LockAllStats would then spare it. Filled here, it starts
  // from the top in that case too.
  if (unlockedNeed) unlockedNeed->value = 1;
  SetNextNeedStats(-1);
}
void RoomPetBehaviour::RandomizeUnlockedNeedValue() {
  if (unlockedNeed) unlockedNeed->value = Random::Range(0.2f, 1.0f);
}
void RoomPetBehaviour::DecreaseNeedsValues() {
  for (PetNeed& need : needs) need.Decrease();
}

// Young pets wait for the player, who can't help all at once, and only one can eat at a time. Until it is their turn they play on.
bool RoomPetBehaviour::IsItsTurnToAsk() const {
  // A pet that asks already must keep its turn, or its bubble would go out in the next frame, as
  // this is decided anew each time.
  if (IsAdult() || currentNeed || !unlockedNeed) return true;
  int asking = 0;
  for (const auto& pet : petsInRoom) {
    if (!pet || pet->IsAdult() || !pet->currentNeed) continue;
    // This pet has no current need here, so only others are counted. The first one that asks for
    // the same thing ends the search, even if there is still room for more to ask.
    if (++asking == MOST_ASKING || pet->currentNeed->state == unlockedNeed->state) return false;
  }
  return true;
}

void RoomPetBehaviour::SetCurrentNeed() {
  // A busy pet skips the choice and loses its current need below, which hides the bubble. One that
  // is snapping to an action keeps it until it arrives.
  if (!(IsBusy() && currentState != State::Dragged) && currentState != State::AskingBubbleMachine) {
    for (PetNeed& need : needs) {
      if (!need.ShouldBeActivated()) continue;
      ActionControllerBase* action = ActionControllerBase::GetSpecificAction(need.state);
      const bool there = need.WasGiftSpawned() || need.WasGiftUnboxed();
      // Only the first need that is due is looked at. If its gift, its place or the pet's turn is
      // missing, the pet asks for nothing and does not try another.
      currentNeed = there && action && action->CanPetBeAssigned() && IsItsTurnToAsk() ? &need : nullptr;
      return;
    }
  }
  if (currentState != State::SnappingToAction) currentNeed = nullptr;
}

// --- the bubble ---------------------------------------------------------------------------------

void RoomPetBehaviour::ShowActivity(State need) {
  if (const ActionControllerBase* action = ActionControllerBase::GetSpecificAction(need)) ShowPlace(action->object().Position());
}
void RoomPetBehaviour::ShowPlace(Vec3 at) {
  constexpr float kBeside = 3.5f;  // there lies the sponge
  const Camera* camera = Camera::Main();
  if (!camera || !CameraMovementController::instance) return;
  const Vec3 beside(kBeside, 0, 0);
  // The camera stays where it is if 3.5 units on both sides of the place are in view. For a place
  // at 10, that means 6.5 and 13.5.
  if (camera->WorldToViewport(at - beside).x < 0 || camera->WorldToViewport(at + beside).x > 1)
    CameraMovementController::instance->UpdateHorizontalPosition(at.x, 1.2f, Ease::InOutSine);
}

void RoomPetBehaviour::UpdateNeedTag() {
  if (!petUiModule || !currentNeed) return;
  // The callback runs later, when the need may have changed or gone. So it reads currentNeed again
  // and does not capture it.
  petUiModule->UpdateNeedTag(*currentNeed, [this] {
    if (currentNeed) ShowActivity(currentNeed->state);
    PerformNeedTagAction();
  });
}

void RoomPetBehaviour::PerformNeedTagAction() {
  if (!currentNeed) return;
  // The pet refuses as long as the gift that belongs to the need has neither appeared nor been
  // opened.
  if (!currentNeed->WasGiftSpawned() && !currentNeed->WasGiftUnboxed()) return PlayRefuseAnimation();
  if (currentNeed->state != State::Sleeping && petAnimationsController) petAnimationsController->SetEmptyAnimation(1);
  if (petDragController) petDragController->BecomeLastPicked();
  currentNeed->UnboxGift();
  const double sinceGift = Time::Now() - NeedGift::lastGiftOpenTime;
  // Soon after a gift was opened the pet waits out the rest: opened 0.1 seconds ago, it comes back
  // in 0.2. That second call starts from the top, as the need may be gone by then.
  if (sinceGift < 0.3) {
    Tweens::Call(*this, static_cast<float>(0.3 - sinceGift), [this] {
      if (!IsState({State::Dragged, State::SnappingToAction})) PerformNeedTagAction();  // the player was quicker
    });
    return;
  }
  // A tween still moving the pet would pull against the walk that begins here, so both are
  // cancelled first.
  CancelPositionAdjustment();
  CancelSnappingTween();
  SetWalkToAction(ActionControllerBase::GetSpecificAction(currentNeed->state));
}

// --- meeting a need -----------------------------------------------------------------------------

void RoomPetBehaviour::IncreaseNeed() {
  if (stage == Stage::Baby) return;
  // An earlier routine that still waits would go on and meet the need a second time.
  needRoutine.Stop();
  // Most activities begin at once, and may have come back here by now.
  if (const RoutineHandle started = StartRoutine(IncreaseNeedCoroutine())) needRoutine = started;
}

Routine RoomPetBehaviour::IncreaseNeedCoroutine() {
  SetFeeling();
  SetEmotion(false);
  if (ShouldDropMiniBall()) {
    DropMiniBall(false);
    // The only place where the routine waits. Without a ball it runs to its end inside
    // StartRoutine, before IncreaseNeed has its handle. After the wait the state may be another,
    // so it is read only below.
    co_await Seconds(GetMiniBallDropDuration());
  }
  HandleAction();
  if (!currentActionController || currentState == State::Idling) co_return;
  if (!TutorialFinished()) {
    DisableTutorialHands();
    // In the tutorial, sleep has its own short time and ends here, before the usual steps. Other
    // needs go on as they do later.
    if (currentState == State::Sleeping) {
      SetSleepTime(TUTORIAL_SLEEP_TIME, 0);
      EnableUiModule();
      if (petUiModule) petUiModule->UpdateTimer(TUTORIAL_SLEEP_TIME, *this);
      isInBed = true;
      co_return;
    }
  }
  timeSinceLastNeed = 0;
  // Activities that are not needs stop here: nothing is filled, and no next need is chosen.
  if (!GetNeed(currentState)) co_return;
  if (IsStateAfterWalking({State::Sleeping})) {
    SetupSleepState();
    RepositionSleepingUI();
    DisableObstacle();
    if (petUiModule) petUiModule->EnableWakeUpButton();
  }
  if (dressUpEnabled) co_return;
  if (currentState != State::Sleeping) {
    FinishNeedIncrease(true);
    co_return;
  }
  if (petUiModule) petUiModule->EnableWakeUpButton();
  EnableUiModule();  // it sleeps until somebody wakes it
}

void RoomPetBehaviour::FinishNeedIncrease(bool skip) {
  if (petUiModule) petUiModule->DisableWakeUpButton();
  // Kept in a copy, because the calls below may change the current state while the rest still asks
  // what was done.
  const State state = currentState;
  if (PetNeed* met = GetNeed(state)) {
    met->SetValue(1);
    if (state == State::Sleeping && petUiModule) petUiModule->ResetPosition();
  }
  if (object().IsActiveInHierarchy() && currentActionController) {
    const State type = currentActionController->actionType;
    PetNeighbours::spawnCoins(unlockedNeed && unlockedNeed->state == type, type);
  }
  // A pet making room after eating is no longer in Eating, so the state before tells what it did.
  const State done = state == State::AfterActionAdjustingPos ? prevState : state;
  if (skip && unlockedNeed && unlockedNeed->state == done) {
    if (!TutorialFinished()) {
      // Must come before SetNextNeedStats, which counts these stats to find the next step.
      // Otherwise the same lesson would be given again.
      SetActionCompletedStat(EnumName(done));
      if (IsStateAfterWalking({State::Eating, State::Drinking, State::Sleeping})) RoomContract::addXp(1, false);
      IncreaseTutorialStep();
    }
    // Only the unlocked need leads to a new choice. A pet that did something else still has its
    // old one to be met.
    SetNextNeedStats(-1);
  }
  if (AllPetsDoNotNeedAnything() && ButtonsController::instance) ButtonsController::instance->EnableArcadeHint();
  if (breed == Breed::moodiCat) ResetSpecialActionController();
  // A sleeper leaves through its wake-up animation. Others go idle here only if their state has no
  // action controller.
  if (state == State::Sleeping && GetNeed(state)) WakeUpAndLeaveBed();
  else if (state != State::AfterActionAdjustingPos && !ActionControllerBase::GetSpecificAction(state)) SetState(State::Idling);
}

void RoomPetBehaviour::RecheckNeedAfter(State state) {
  if (!unlockedNeed || unlockedNeed->state != state) return;
  // At 0.3 the need is filled, at 0.7 it stays. This matters only if the draw picks the same need
  // again, as otherwise the lock fills it.
  if (unlockedNeed->value < 0.5f) unlockedNeed->value = 1;
  SetNextNeedStats(-1);
}

void RoomPetBehaviour::WakeUpAndLeaveBed() {
  DisableUiModule();
  if (companion) companion->OnHandleAction(State::None);  // wakes, too
  // Played to its end, it lets the pet jump out of bed. If something else interrupts it, for
  // instance when the pet is lifted, the bed is only freed, or it would stay taken.
  petAnimationsController->SetAnimation(animNames.wakeUp.GetRandom(), 0)
      .SetOnComplete(*this,
                     [this](auto&) {
                       if (SleepPlaces::current) SleepPlaces::current->JumpOutOfBedAndFinishSleeping(*this);
                       else OnActionFinish(true);
                     })
      .SetOnInterrupt(*this, [this](auto&) { FreeBed(); });
}

// --- the room's pets ----------------------------------------------------------------------------

RoomPetBehaviour* RoomPetBehaviour::GetPetWithNeed(State type) {
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (!pet->IsBusy() && !pet->IsCurrentNeedNull() && pet->currentNeed->state == type && pet->currentNeed->CanPerform()) return pet;
  return nullptr;
}
// At equal distance the one listed first stays. Null means that nobody is free.
RoomPetBehaviour* RoomPetBehaviour::GetNearestFree(Vec3 place) {
  RoomPetBehaviour* nearest = nullptr;
  const auto away = [&](const RoomPetBehaviour& pet) { return glm::distance(pet.Position(), place); };
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (pet->stage != Stage::Baby && !pet->IsBusy() && !pet->HasMiniBall() && !pet->HasActiveNeed() &&
        (!nearest || away(*pet) < away(*nearest)))
      nearest = pet;
  return nearest;
}
void RoomPetBehaviour::CheckForPetsWithoutNeeds() {
  // With every need locked nothing falls, and the pet would never ask again, so it gets a new
  // choice. Pets of the tutorial breed are left out.
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (!IsTutorialBreed(pet->breed) && std::all_of(pet->needs.begin(), pet->needs.end(), [](auto& need) { return need.locked; }))
      pet->SetNextNeedStats(-1);
}
// A pet that waits for its turn to ask counts as content, since only current needs are looked at.
// So does an empty room.
bool RoomPetBehaviour::AllPetsDoNotNeedAnything() {
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (!pet->IsCurrentNeedNull()) return false;
  return true;
}

}  // namespace Pet
