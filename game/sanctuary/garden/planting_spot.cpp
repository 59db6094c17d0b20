/*
 * Takes one bed from seed to harvest in a chain of routines. Plant starts Tend, which waits at
 * each hand step for PerformAction; Grow then shows three stages while Ripen counts the time down,
 * and a click on the ripe plant starts Harvest. isPerformingAction_ is the gate between them: true
 * while something plays, false while the player may act. Stage and time are stored as they change,
 * and Restore enters the chain at Grow.
 */
#include "game/sanctuary/garden/planting_spot.h"

#include "game/core/log.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/utilities.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/room/decor/decoratables.h"
#include "game/sanctuary/garden/garden_neighbours.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/planting_drag_object.h"
#include "game/sanctuary/garden/sanctuary_manager.h"

REGISTER_COMPONENT(Sanctuary::PlantingSpot);

namespace Sanctuary {

// What the player does with a hand. A tool's animations are called like it, with Appear, Idle and Disappear.
struct PlantingSpot::HandStep {
  PlantingSequence step;
  const char* action;
  int actionTrack;
  std::string tool;
  int toolTrack;
  // A pointer to a member, so that one table serves all beds and Tend looks up the tool of its
  // own.
  Ref<PlantingDragObject> PlantingSpot::*handle;
};
// The order is the order of the work. "01dig" stands for "01digAppear", "01digIdle" and
// "01digDisappear", and the shovel comes twice, once to dig and once to bury.
const PlantingSpot::HandStep PlantingSpot::kHandSteps[] = {
    {PlantingSequence::Digging, "00dig", 0, "01dig", 1, &PlantingSpot::shovel},
    {PlantingSequence::Planting, "00seeds", 0, "02seeds", 2, &PlantingSpot::seeds},
    {PlantingSequence::Burying, "00digBury", 0, "01dig", 1, &PlantingSpot::shovel},
    {PlantingSequence::Watering, "03watering", 3, "03watering", 3, &PlantingSpot::wateringCan},
};

// A plant named Abc wears the skin "abc", so a new plant needs a skin spelled that way.
static std::string SkinOf(PlantEnum plant) { return ExtensionMethods::ToLowerFirst(EnumName(plant)); }

void PlantingSpot::OnFirstRun() {
  if (timerCanvas) timerCanvas->SetActive(false);
  // Remembered before any hint moves the hand, since each round of ShowHowToDrag starts from here.
  if (dragHintHand) initialDragHintPos_ = dragHintHand->object().LocalPosition();
  Restore();
  if (Gathering::instance) Gathering::instance->UpdateSeedButtonInteractable();
}

// What was sown grows on while the player is away, watered or not.
void PlantingSpot::Restore() {
  const PlantingSpotData entry = SanctuaryDataController::instance->GetPlantingSpotInfo(id);
  const SeedPurchasableInfoSO* seed = Gathering::instance ? Gathering::instance->GetSeedPurchasableInfoSO(entry.seedName) : nullptr;
  if (entry.seedName == PlantEnum::None || !seed) return;
  seedInfoSO_ = *seed;
  // A clock that was set back gives a negative time, which counts as 0 and adds nothing to the
  // wait.
  const int away = PlayerController::instance ? std::max(0, PlayerController::instance->GetPassedTimeSinceLastSave()) : 0;
  // Grow reads the time from this entry, so it is stored first. With 100 seconds left and 40 away,
  // 60 remain; with 130 away it is -30, and the plant needs no more waiting.
  SanctuaryDataController::instance->UpdateGrowingTime(id, entry.timeLeft - static_cast<float>(away));
  Dress();
  // The limits keep the stage within the three that Grow can show; a value before the first starts
  // at Growing1.
  StartRoutine(Grow(Clamp(entry.lastPlantingSequence, PlantingSequence::Growing1, PlantingSequence::Growing3)));
  // It has grown and its flag stands: nothing of that is seen or heard again.
  AudioSource* sounds = animController->Get<AudioSource>();
  if (sounds) sounds->SetEnabled(false);
  animController->GetSkeletonAnimation()->Update(animController->GetCurrentAnimationDuration());
  if (sounds) sounds->SetEnabled(true);
  if (!SanctuaryManager::IsTutorialFinished() && CameraMovementController::instance)
    CameraMovementController::instance->UpdateHorizontalPosition(object().Position().x, 0.3f);
}

void PlantingSpot::Dress() {
  animController->SetSkin(SkinOf(seedInfoSO_.PlantName));
  // The flag has track 4 to itself, so it stands through all the stages until Harvest plays its
  // removal there.
  animController->SetAnimation("04flagPlant", 4);
}

// With its tool, which floats beside it, and clear of the buttons at the screen's sides.
bool PlantingSpot::IsWellSeen() const {
  const Vec2 window = engine::Screen::Size();
  const float at = Camera::Main()->WorldToScreen(object().Position()).x;
  // The margin is a share of the height: in a window of 2000 by 1000 the bed must lie between 380
  // and 1620. A window no wider than 0.76 of its height has no such place, so there the view moves
  // each time.
  return std::min(at, window.x - at) > window.y * 0.38f;
}

void PlantingSpot::Plant(const SeedPurchasableInfoSO& seed) {
  if (HasPlant()) return Log::Error("Something went wrong. Plant function reached, when the selected plant spot already has a plant!");
  const bool lesson = !SanctuaryManager::IsTutorialFinished();
  if ((lesson || !IsWellSeen()) && CameraMovementController::instance)
    CameraMovementController::instance->UpdateHorizontalPosition(object().Position().x, 0.3f);
  seedInfoSO_ = seed;
  // Stored before anything is shown. In the lesson the time is 0, so the plant ripens without a
  // wait.
  SanctuaryDataController::instance->Planted(id, seed.PlantName, lesson ? 0 : static_cast<float>(seed.GetUnlockTime()));
  // Closed already here, so that a click while the pictures load does nothing.
  isPerformingAction_ = true;
  StartRoutine(Tend());
}

// --- what the player does -----------------------------------------------------------------------

Routine PlantingSpot::Tend() {
  const auto& bed = animController->GetSkeletonAnimation()->skeleton;
  const auto plant = bed->FindSkin(SkinOf(seedInfoSO_.PlantName));
  const auto isReady = [plant] { return Decor::PrepareSkin(plant); };  // its pictures are large
  // The bed is dressed once the skin's pictures are ready, so none of them is missing when it
  // shows.
  co_await Until(isReady);
  Dress();
  for (const HandStep& hand : kHandSteps) {
    curPlantingSequence_ = hand.step;
    isPerformingAction_ = true;
    const std::string appears = hand.tool + "Appear", waits = hand.tool + "Idle", leaves = hand.tool + "Disappear";
    co_await Played(*animController, appears, 0, hand.toolTrack);
    animController->SetAnimation(waits, hand.toolTrack).SetLoop();
    if (PlantingDragObject* handle = (this->*hand.handle).get()) handle->Offer();
    SetHintState(false);
    // Opens the gate once the tool waits and can be taken. From here a drag, a letting go or a
    // plain click may call PerformAction, which closes the gate again and so ends the wait below.
    isPerformingAction_ = false;
    co_await Until([this] { return isPerformingAction_; });
    animController->StopAnimationOnTrack(hand.toolTrack);               // or the tool would float on instead of working
    animController->SetAnimation(hand.action, hand.actionTrack, true);  // the tool is in the hand at once
    co_await Played(*animController, hand.action, 0, hand.actionTrack);
    co_await Played(*animController, leaves, 0, hand.toolTrack);
  }
  animController->StopAnimationOnTrack(3);  // the ground is as dark as it gets
  StartRoutine(Grow(PlantingSequence::Growing1));
}

void PlantingSpot::PerformAction() {
  // A drag may report several times near the bed and then comes the lift; the first call closes
  // the gate and the others end here, so each step is done once.
  if (isPerformingAction_ || !HasPlant()) return;
  isPerformingAction_ = true;
  // Does none of the work itself: it stores the step and clears hints and tools away, and Tend
  // goes on because the gate is closed.
  SanctuaryDataController::instance->UpdatePlantingSequence(id, curPlantingSequence_);
  DisableHints();
  for (const auto& tool : {shovel, seeds, wateringCan})
    if (tool) tool->PutAway();
}

void PlantingSpot::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  if (!HasPlant()) {
    if (Gathering::instance) Gathering::instance->SelectPlantingSpot(*this);
  } else if (isPerformingAction_) {
    return;
  } else if (curPlantingSequence_ == PlantingSequence::Growing3) {
    StartRoutine(Harvest());
  } else if (!IsGrowing()) {
    PerformAction();
  }
}

// --- what the plant does ------------------------------------------------------------------------

Routine PlantingSpot::Grow(PlantingSequence stage) {
  // Limited to GROW_TIME so that the timer's bar doesn't start below empty.
  timeLeft_ = std::min(GROW_TIME, SanctuaryDataController::instance->GetPlantingSpotInfo(id).timeLeft);
  // Runs beside this routine and lowers the timeLeft_ that the waits below look at.
  StartRoutine(Ripen());
  for (;; stage = static_cast<PlantingSequence>(static_cast<int>(stage) + 1)) {
    curPlantingSequence_ = stage;
    isPerformingAction_ = true;
    SanctuaryDataController::instance->UpdatePlantingSequence(id, stage);
    // Growing1 to Growing3 give 1 to 3, so the second stage plays "00stage2" and rests in
    // "00stage2idle".
    const int number = static_cast<int>(stage) - static_cast<int>(PlantingSequence::Growing1) + 1;
    const std::string grows = Format("00stage{0}", number), rests = grows + "idle";
    co_await Played(*animController, grows);
    animController->SetAnimation(rests, 0).SetLoop();
    isPerformingAction_ = false;
    if (stage == PlantingSequence::Growing3) break;
    // The first stage lasts until SECOND_STAGE_AT seconds are left, the second until none are.
    // With no time left both waits pass at once, though each stage still plays its growing.
    const float until = stage == PlantingSequence::Growing1 ? SECOND_STAGE_AT : 0;
    co_await Until([this, until] { return timeLeft_ <= until; });
  }
  if (plantCollider) plantCollider->SetActive(true);
  SetHintState(true);
}

Routine PlantingSpot::Ripen() {
  // With nothing left at the start the timer isn't shown at all. The last frame may take the time
  // a little below 0, which the waits in Grow allow for.
  while (timeLeft_ > 0) {
    ShowTimeLeft();
    co_await NextFrame();
    timeLeft_ -= Time::Delta();
    SanctuaryDataController::instance->UpdateGrowingTime(id, timeLeft_);
  }
  if (timerCanvas) timerCanvas->SetActive(false);
}

void PlantingSpot::ShowTimeLeft() {
  if (timerCanvas) timerCanvas->SetActive(true);
  if (timerBarImage) timerBarImage->fillAmount = 1 - timeLeft_ / GROW_TIME;
  const int seconds = static_cast<int>(timeLeft_);
  // The text is set when the whole second changes, not each frame. Fractions are dropped: 125.9
  // shows as 02:05.
  if (timerLeftText && std::exchange(shownSeconds_, seconds) != seconds)
    timerLeftText->Set(Format("{0:00}:{1:00}", seconds / 60, seconds % 60));
}

void PlantingSpot::SetToGrownCheat() {
  // Ripen ends on its next frame, and Grow then passes through the stages that remain.
  if (HasPlant() && IsGrowing()) timeLeft_ = 0;
}

Routine PlantingSpot::Harvest() {
  isPerformingAction_ = true;
  picked_ = false;
  // Kept from before Passed, so that the end of this routine still knows the harvest began in the
  // lesson.
  const bool lesson = !SanctuaryManager::IsTutorialFinished();
  SanctuaryManager::Passed(SanctuaryTutorial::GatherPlant, false);
  DisableHints();
  // This stage isn't stored. Until PickFruit reports the harvest, the entry still says Growing3.
  curPlantingSequence_ = PlantingSequence::Harvesting;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  if (plantCollider) plantCollider->SetActive(false);
  const Subscription events = animController->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "disappear") PickFruit();
  });
  co_await Played(*animController, "00harvest");
  animController->RemoveEventHandleCallback(events);
  PickFruit();  // also where the drawing says nothing
  animController->SetAnimation("01digDisappear", 1);
  co_await Played(*animController, "04flagRemove", 0, 4);
  // Cleared after PickFruit, which needs the plant's name, and before the buttons are refreshed,
  // so that the bed counts as empty.
  seedInfoSO_ = {};
  curPlantingSequence_ = PlantingSequence::None;
  isPerformingAction_ = false;
  if (Gathering::instance) Gathering::instance->UpdateSeedButtonInteractable();
  if (lesson && SanctuaryManager::instance) SanctuaryManager::instance->SetupTutorialStep();
}

void PlantingSpot::PickFruit() {
  // Called by the drawing's event and again after the animation; the first call wins, so one
  // harvest gives one vegetable.
  if (std::exchange(picked_, true)) return;
  animController->SetAnimation("01digAppear", 1);  // it comes to level the ground
  SanctuaryDataController::instance->Harvested(id, seedInfoSO_);
  GardenNeighbours::spawnVegetable(object().Position(), seedInfoSO_.PlantName);
}

// --- hints --------------------------------------------------------------------------------------

void PlantingSpot::SetHintState(bool harvestHint) {
  // The old hint ends first, so there is one at a time and hint_ holds the one that runs.
  DisableHints();
  hint_ = StartRoutine(harvestHint ? PointAtPlant() : ShowHowToDrag());
}

void PlantingSpot::DisableHints() {
  hint_.Stop();
  // The movement runs apart from the routine: stopping that alone would leave the hand travelling.
  Tweens::Cancel(dragHintTweenId_);
  if (harvestHintHand) harvestHintHand->SetActive(false);
  if (dragHintHand) dragHintHand->object().SetActive(false);
}

Routine PlantingSpot::PointAtPlant() {
  co_await Seconds(SanctuaryManager::IsTutorialFinished() ? HINT_DELAY : 0);
  if (harvestHintHand) harvestHintHand->SetActive(true);
}

// It presses on the tool and goes to the bed with it, again and again.
Routine PlantingSpot::ShowHowToDrag() {
  // Goes round until DisableHints stops it, or doesn't start if the hand or its goal is missing.
  // Outside the lesson each round begins with the delay.
  while (dragHintHand && dragHintHandToPos) {
    co_await Seconds(SanctuaryManager::IsTutorialFinished() ? HINT_DELAY : 0);
    Object& hand = dragHintHand->object();
    hand.SetLocalPosition(initialDragHintPos_);
    hand.SetActive(true);
    dragHintHand->SetAlpha(1);
    co_await Played(*dragHintHand, "Tap");
    dragHintHand->SetAnimation("Idle", 0).SetLoop();
    // Carries the hand from its first place to the goal while the curve sets how clearly it shows.
    // The id is kept for the wait below and for DisableHints.
    dragHintTweenId_ = Tweens::Value(*this, 0, 1, 1,
                                     [this](float way) {
                                       const Vec3 to = dragHintHandToPos->LocalPosition();
                                       dragHintHand->object().SetLocalPosition(Lerp(initialDragHintPos_, to, Clamp01(way)));
                                       dragHintHand->SetAlpha(dragHintAlpha.At(way));
                                     })
                           .SetEase(Ease::OutQuart)
                           .Id();
    co_await Until([this] { return !Tweens::IsRunning(dragHintTweenId_); });
  }
}

}  // namespace Sanctuary
