// Shortcuts for developers: timers, needs and growth of the room's pets at once.

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/wardrobe_contract.h"

namespace Pet {

void RoomPetBehaviour::TestForceHatch() {
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (pet->stage == Stage::Baby) pet->SetHatchConfirmed();
}
void RoomPetBehaviour::TestEndSleep() {
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (pet->currentState == State::Sleeping) pet->TestWakeupFromSleep();
}
// Sleep that runs on a timer is ended by raising the skip value to the largest float before
// ReduceSleepTime reads it. With zero or less remaining there is nothing to shorten, so WakeUp is
// called directly.
void RoomPetBehaviour::TestWakeupFromSleep() {
  if (remainingStateTime <= 0) return WakeUp();  // it sleeps until somebody wakes it
  timerSkipValue = std::numeric_limits<float>::max();
  ReduceSleepTime(true);
}
void RoomPetBehaviour::TestRandomizeWalk() {
  for (RoomPetBehaviour* pet : PetsInRoom())
    if (pet->IsState({State::Idling, State::Walking})) pet->RandomizeWalkTarget();
}

void RoomPetBehaviour::TestAskNeed() {
  for (RoomPetBehaviour* pet : PetsInRoom()) {
    if (!pet->unlockedNeed) continue;
    pet->unlockedNeed->value = 0;
    pet->unlockedNeed->locked = false;
    pet->timeSinceLastNeed = 0;
  }
}
// Dirt, running actions and the old state are cleared before the need is chosen. The pointer is
// tested only after SetNextNeedStats, because that call may still leave the pet without an
// unlocked need.
void RoomPetBehaviour::TestAskSpecificNeed(int needIndex) {
  for (RoomPetBehaviour* pet : PetsInRoom()) {
    if (pet->stage == Stage::Baby) continue;
    pet->RemoveDirt();
    pet->CancelAllActions(false);
    pet->SetState(State::Idling);
    pet->SetNextNeedStats(needIndex);
    if (!pet->unlockedNeed) continue;
    pet->unlockedNeed->value = 0;
    pet->currentNeed = pet->unlockedNeed;
    // Counting from zero makes StartSomething treat the pet as asking, so it stays out of the
    // room's activities for LONGEST_ASKING seconds.
    pet->timeSinceLastNeed = 0;
    pet->UpdateNeedTag();
  }
}
void RoomPetBehaviour::TestRemoveNeeds() {
  for (RoomPetBehaviour* pet : PetsInRoom()) {
    if (!pet->unlockedNeed) continue;
    pet->unlockedNeed->value = 1;
    pet->unlockedNeed->locked = true;
    pet->timeSinceLastNeed = -10000;  // happy for a long while
  }
}

void RoomPetBehaviour::TestIncreaseAge() {
  // Only ageAlpha moves here, age does not; UpdateAgeAlpha compares the two and finds the birthday
  // on its next call.
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->ageAlpha += 2600;
}
void RoomPetBehaviour::TestSetToChild() {
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->SetToChild(), pet->TestIgnoreAgeUpdate();
}
void RoomPetBehaviour::TestSetToAdult() {
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->SetToAdult(), pet->TestIgnoreAgeUpdate();
}
void RoomPetBehaviour::TestSetAgeAlpha(float alpha) {
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->TestSetAge(alpha), pet->TestIgnoreAgeUpdate();
}
void RoomPetBehaviour::TestSetPetScale(float scaleAlpha) {
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->TestSetScale(scaleAlpha), pet->TestIgnoreAgeUpdate();
}
void RoomPetBehaviour::TestSetPetsToGrown() {
  for (RoomPetBehaviour* pet : PetsInRoom()) {
    pet->curHatchTime = 0;
    pet->SetHatchConfirmed();
    pet->SetAdultTransitionConfirmed(true);
    // This has to come last. SetHatchConfirmed resets the age to 0, and the stored adult
    // transition is what lets HandleAgeDataUpdate turn the age 0 given here into maxAge.
    pet->SetAge(5000, 0);
  }
}

void RoomPetBehaviour::Wear(const std::string& skin) {
  petAnimationsController->SetSkin(skin);
  RememberDefaultSkin();
  WardrobeContract::loadOriginAttachments(*this);
}

void RoomPetBehaviour::SetToStage(Stage newStage, float alpha) {
  if (stage == Stage::Baby) {  // out of its egg, without the greeting of a newborn
    // With this stat at 1, Hatch takes the pet for one that has hatched before: it needs no
    // confirmation and skips SayHello. The zero hatch time then lets that single call finish.
    SavedStats::SetStat(EnumName(breed) + "_" + Stats::PREVIOUSLY_HATCHED, 1);
    curHatchTime = 0;
    Hatch();
    if (petUiModule) petUiModule->DisableHatchButton();
  }
  // Hatch has just made a baby a child, so the wanted stage is set after it, and before the names
  // and the skin are looked up.
  stage = newStage;
  animNames.UpdateNames(*this);
  Wear(GetSkinName());
  petAnimationsController->StopAnimationOnTrack(6);
  petAnimationsController->StopAnimationOnTrack(7);
  petAnimationsController->UpdateSkeleton();
  TestSetAge(alpha);
}
void RoomPetBehaviour::SetToChild() { SetToStage(Stage::Child, 0); }
void RoomPetBehaviour::SetToAdult() {
  // SetToStage stops track 7, so the loop below must start after it.
  SetToStage(Stage::Adult, 1);
  petAnimationsController->SetAnimation("07ageDiaperPacifier", 7).SetLoop();
}
void RoomPetBehaviour::TestSetAge(float alpha) {
  if (IsAdult()) Wear(EnumName(breed) + "Child");  // the age shows over the child's skin
  petAnimationsController->StopAnimationOnTrack(6);
  ageChangerAlpha = alpha;
  agingTrackEntry = petAnimationsController->SetAnimation("06age", 6).SetLoop().CurrentEntry();
  agingTrackEntry->alpha = alpha;
  petAnimationsController->UpdateSkeleton();
}

}  // namespace Pet
