/*
 * Runs the lesson as one saved number that moves up a step at a time. OnFirstRun corrects that
 * number by what the garden holds, locks the garden and sets up the step; later Passed moves it on
 * as steps are reported. SetupTutorialStep places the locks and the view, while OnFrame shows the
 * hints by the saved step alone. The last step starts Celebrate, which unlocks everything at its
 * end.
 */
#include "game/sanctuary/garden/sanctuary_manager.h"

#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/pets/wardrobe/dressup_menus.h"
#include "game/sanctuary/companions/companion_controller_base.h"
#include "game/sanctuary/garden/garden_neighbours.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/room_modules.h"
#include "game/sanctuary/garden/sanctuary_data.h"

REGISTER_COMPONENT(Sanctuary::SanctuaryTutorialDressupHint);
REGISTER_COMPONENT(Sanctuary::SanctuaryManager).Operation("SkipTutorial", &Sanctuary::SanctuaryManager::SkipTutorial);

namespace Sanctuary {

// Who never had the introduction to the garden needs no lesson.
SanctuaryTutorial SanctuaryManager::Progress() {
  constexpr int kFinished = static_cast<int>(SanctuaryTutorial::FinishTutorial);
  // Clamping keeps a saved number within the steps: -1 reads as BuySeeds, 9 as FinishTutorial.
  return static_cast<SanctuaryTutorial>(Clamp(SavedStats::GetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, kFinished), 0, kFinished));
}
void SanctuaryManager::SetProgress(SanctuaryTutorial step) {
  SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, static_cast<int>(step));
}

SanctuaryTutorial SanctuaryManager::WhereToGoOn() {
  const auto* record = SanctuaryDataController::instance.get();
  if (!record) return Progress();
  const SanctuaryData& data = record->GetSanctuaryData();
  // The latest achievement is asked for first, because traces of earlier steps may remain: with a
  // radish in store and another plant in a bed, the lesson goes on at ChooseEgg, not at
  // GatherPlant.
  if (record->IsCompanionUnlocked(CompanionBreed::Frog1)) return SanctuaryTutorial::ChooseCompanion;
  for (const BasketData& basket : data.basketsData)
    if (basket.companion == CompanionBreed::Frog1) return SanctuaryTutorial::HatchEgg;
  if (record->GetPlantsAmount(PlantEnum::Radish) > 0) return SanctuaryTutorial::ChooseEgg;
  for (const PlantingSpotData& spot : data.plantingSpotsData)
    if (spot.seedName != PlantEnum::None) return SanctuaryTutorial::GatherPlant;
  return SanctuaryTutorial::BuySeeds;
}

void SanctuaryManager::OnFirstRun() {
  // Stands before the return, so visits after the lesson are reported too.
  ScenesManagement::SendEnterTimesEvent("Sanctuary", "", Stats::SANCTUARY_ENTER_TIMES);
  if (IsTutorialFinished()) return;
  SetProgress(WhereToGoOn());
  // Locking comes before the set-up, whose MoveToModule works despite the lock as long as the
  // lesson isn't finished.
  SetLocked(true);
  // A choice made at another step does no harm, since Passed compares the step.
  DressUp::DressupController::onCompanionChosen.Add(*this, [] { Passed(SanctuaryTutorial::ChooseCompanion, true); });
  if (tutorialRecipeTransform) tutorialRecipeTransform->SetSiblingIndex(0);
  SetupTutorialStep();
}

// In an open panel another hand points.
void SanctuaryManager::OnFrame() {
  const bool free = !GameManager::instance->InputShouldBeBlocked();
  SetActive(selectPlantingSpotHint, free && Progress() == SanctuaryTutorial::BuySeeds);
  SetActive(pressHatchingMachineHint, free && Progress() == SanctuaryTutorial::ChooseEgg);
  // By now both hints are off, since the finished step matches neither of them.
  if (IsTutorialFinished()) SetEnabled(false);
}

void SanctuaryManager::SetLocked(bool locked) {
  // Unlocking alone doesn't free the seed button; a bed must be empty too.
  if (Gathering::instance) Gathering::instance->SetSeedButtonInteractable(!locked && Gathering::instance->CheckIfAnySpotEmpty());
  GardenNeighbours::setRecipePanelButtonInteractable(!locked);
  SetActive(dressupButtonNotification, !locked);
  if (dressupButton) dressupButton->interactable = !locked;
  SetActive(scrollLeftArrow, !locked);
  SetActive(scrollRightArrow, !locked);
  // The block is lifted for this one change and then set again if locked, so that the state holds
  // during the lesson.
  CameraMovementController::blockCanMoveChanges = false;
  CameraMovementController::ChangeCanMoveState(!locked);
  CameraMovementController::blockCanMoveChanges = locked;
}

void SanctuaryManager::Passed(SanctuaryTutorial step, bool setupTutorialStep) {
  // The comparison makes repeated reports harmless: a second GatherPlant finds the lesson at
  // ChooseEgg and is ignored. The check for the end keeps the number from growing beyond
  // FinishTutorial.
  if (instance && !IsTutorialFinished() && Progress() == step) instance->IncreaseTutorialProgress(setupTutorialStep);
}

void SanctuaryManager::IncreaseTutorialProgress(bool setupTutorialStep) {
  SetProgress(static_cast<SanctuaryTutorial>(static_cast<int>(Progress()) + 1));
  // Without the set-up the panel locks and the view stay as they were, but OnFrame already follows
  // the new step.
  if (setupTutorialStep) SetupTutorialStep();
}

void SanctuaryManager::SetupTutorialStep() {
  const SanctuaryTutorial step = Progress();
  SetActive(seedPanelLock, step == SanctuaryTutorial::BuySeeds);
  SetActive(hatchPanelLock, step == SanctuaryTutorial::ChooseEgg);
  RoomModules* ring = RoomModules::instance.get();
  const bool atMachine = step == SanctuaryTutorial::ChooseEgg || step == SanctuaryTutorial::HatchEgg;
  // Both steps at the machine ask for the same part; if it is already current, MoveToModule does
  // nothing.
  if (ring && atMachine && hatchingModule) ring->MoveToModule(hatchingModule->object());
  if (ring && step == SanctuaryTutorial::ChooseCompanion && dressupModule) ring->MoveToModule(dressupModule->object());
  if (step == SanctuaryTutorial::FinishTutorial) StartRoutine(Celebrate());
}

// The view goes close to the pet and its new friend, and both are beside themselves with joy. It waits for time and not for them: whatever
// happens to the two, the garden opens in the end.
Routine SanctuaryManager::Celebrate() {
  const auto wardrobe = DressUp::DressupController::instance;
  const Ref<DressupCharacter> pet = wardrobe ? wardrobe->GetSelectedPet() : nullptr;
  CameraMovementController* view = CameraMovementController::instance.get();
  // If anything needed for the close-up is missing, the whole scene is skipped and only the
  // unlocking below remains.
  if (pet && pet->GetAnimControl() && view && camPos) {
    const auto* companion = dynamic_cast<Companion::CompanionControllerBase*>(pet->GetAttachedCompanion());
    const Ref<AnimationsController> body = pet->GetAnimControl(), friendBody = companion ? companion->animControl : nullptr;
    view->StopCameraScroll();  // a quick child chooses while the view is still on its way
    Vec3 initialCamPos = view->GetCurrentPosition();
    // The view may have been stopped halfway, so it later returns to the middle of the wardrobe's
    // part and not to where it stood.
    if (dressupModule) initialCamPos.x = dressupModule->object().Position().x;
    wardrobe->SetBlockInput(true);
    if (heartParticles) heartParticles->Play();
    for (const auto& button : disableInteractableButtonsOnZoom)
      if (button) button->interactable = false;
    Tweens::Move(view->object(), camPos->Position(), 1).SetEase(Ease::InOutSine);
    co_await Seconds(1);
    // The bodies are checked again after each wait, as either may be gone by then.
    if (friendBody) friendBody->SetAnimation("04specialIdle", 0).SetLoop();
    if (body) body->SetAnimation("adult00birthdayHappy1", 0);
    // Without a body the wait is zero, and the view goes back at once.
    co_await Seconds(body ? body->GetAnimationDuration("adult00birthdayHappy1") : 0);
    if (heartParticles) heartParticles->Stop();
    Tweens::Move(view->object(), initialCamPos, 1).SetEase(Ease::InOutSine);
    co_await Seconds(1);
    if (friendBody) friendBody->SetAnimation("00idle", 0).SetLoop();
    if (body) body->SetAnimation("adult00idle1", 0).SetLoop();
    wardrobe->SetBlockInput(false);
    for (const auto& button : disableInteractableButtonsOnZoom)
      if (button) button->interactable = true;
  }
  // Outside the condition, so the garden opens with or without the close-up.
  SetLocked(false);
}

void SanctuaryTutorialDressupHint::OnFrame() {
  // IsTutorialStep is also true after the lesson, hence the separate check that it isn't finished.
  const bool wanted = !SanctuaryManager::IsTutorialFinished() && SanctuaryManager::IsTutorialStep(SanctuaryTutorial::ChooseCompanion);
  const bool open = category && category->IsCategoryOpen();
  SetActive(tabHand, wanted && !open);
  SetActive(friendHand, wanted && open);
  // Only while no finger is down, so that the row doesn't pull against the player.
  if (row && wanted && open && !engine::Pointer::IsDown()) {
    row->StopMoving();
    // Brings the row back to its start at a pace that doesn't depend on the frame rate: after 0.1
    // seconds about 45% of the way is left, whether in one frame or in two.
    row->SetNormalized(row->Normalized() * std::exp(-8 * Time::Delta()));
  }
  if (SanctuaryManager::IsTutorialFinished()) SetEnabled(false);
}

void SanctuaryManager::SkipTutorial() {
  Log::Message("Skipping Sanctuary tutorial.");
  // Saved before the reload, so that OnFirstRun then returns before it locks anything.
  SetProgress(SanctuaryTutorial::FinishTutorial);
  // The flag is static and outlives the scene, so it has to be lifted here, and before the change
  // of state below.
  CameraMovementController::blockCanMoveChanges = false;
  CameraMovementController::ChangeCanMoveState(true);
  ScenesManagement::instance->ReloadCurrentScene();
}

}  // namespace Sanctuary
