/*
 * Lets the player tap an egg open and stages the hatching that follows. An egg is either restored
 * from the saved data in OnFirstRun or handed over through Incubate; in both cases recipe and egg
 * must be set before taps count. TryHatching counts the taps and, past the last crack, starts the
 * Hatch routine, which moves camera, companion and buttons on timers and whose zoom back ends in
 * FinishHatching. The static reference hatching is shared by the baskets: while it is set, taps on
 * them are ignored and hints stay hidden.
 */
#include "game/sanctuary/hatching/basket.h"

#include "game/core/log.h"
#include "game/core/panels/slide_up_panel.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "game/sanctuary/hatching/companion_hatching.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace Sanctuary {

REGISTER_COMPONENT(Basket);

void Basket::OnFirstRun() {
  CompanionHatching& machine = *CompanionHatching::instance;
  const CompanionBreed breed = SanctuaryDataController::instance->GetUnlockedBasketInfo(id).companion;
  if (breed != CompanionBreed::None) {
    recipeInfoSO_ = machine.GetRecipeInfoSO(breed);
    spawnedEgg_ = machine.SpawnEgg(object(), breed);
    if (spawnedEgg_) {
      spawnedEgg_->object().SetLocalScale(Vec3(eggScale));
      SetReady();
      LookHere();
    }
  }
  // Runs with or without an egg: CompanionHatching::OnCreated leaves the button off, and this call
  // turns it on if a basket is free, nothing is busy and the tutorial is finished.
  machine.UpdateRecipePanelButtonInteractable();
}

void Basket::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked() || IsHatching()) return;
  if (HasEgg()) TryHatching();
  else CompanionHatching::instance->SelectBasket(*this);
}

// --- an egg -----------------------------------------------------------------------------------------

void Basket::Incubate(Egg& egg) {
  // SetRecipeInfo must have run before, or HasEgg stays false and SetReady starts no hint.
  spawnedEgg_ = egg;
  egg.object().SetParent(&object());
  egg.object().SetLocalPosition({0, 0, 0});
  Tweens::Scale(egg.object(), Vec3(eggScale), 0.3f).SetEase(Ease::OutBack);
  if (wicker) wicker->SetAnimation("land", 0);
  SetReady();
  LookHere();
}

// Both callers store spawnedEgg_ first, as it is used unchecked here. The loops take tracks 1 and
// 2, which leaves track 0 to the cracks and the opening.
void Basket::SetReady() {
  SanctuaryDataController::instance->UpdateIncubateTime(id, 0);
  spawnedEgg_->animController->SetAnimation(EGG_ACCESSORY_ANIMATION_NAME, 2).SetLoop();
  spawnedEgg_->animController->SetAnimation(EGG_EXCITED_ANIMATION_NAME, 1).SetLoop();
  ShowHintLater();
}

void Basket::LookHere() {
  if (!SanctuaryManager::IsTutorialFinished() && CameraMovementController::instance)
    CameraMovementController::instance->UpdateHorizontalPosition(object().Position().x, 0.3f);
}

// Cancels the pending timer before starting a new one, so each crack restarts the wait and no two
// hints are pending for one basket. During the tutorial the delay is 0 instead of hatchHintDelay.
void Basket::ShowHintLater() {
  HideHint();
  if (!HasEgg() || IsHatching()) return;
  hatchHintTweenId_ = Tweens::Call(*this, SanctuaryManager::IsTutorialFinished() ? hatchHintDelay : 0, [this] {
                        if (hatchHintHand) hatchHintHand->SetActive(true);
                      }).Id();
}
void Basket::HideHint() {
  Tweens::Cancel(hatchHintTweenId_);
  if (hatchHintHand) hatchHintHand->SetActive(false);
}

void Basket::ShowOccupied() {
  if (wicker) wicker->SetAnimation("occupied", 0);
  // While a tween runs, the scale may be somewhere in between; reading it then would make that the
  // size the egg returns to.
  if (!spawnedEgg_ || Tweens::IsRunning(spawnedEgg_->object())) return;
  Object& egg = spawnedEgg_->object();
  const Vec3 scale = egg.LocalScale();
  Tweens::Scale(egg, scale * 1.2f, 0.25f).OnComplete([&egg, scale] { Tweens::Scale(egg, scale, 0.25f); });
}

void Basket::TryHatching() {
  if (!recipeInfoSO_ || !spawnedEgg_) return;
  // Taps 1 to 4 play "00crack1" to "00crack4"; the fifth raises crackIndex_ to 5 and goes on to
  // the hatching. FinishHatching sets the count back to 0 for the next egg.
  if (++crackIndex_ <= MAX_CRACK_CLICKS) {
    spawnedEgg_->animController->SetAnimation(EGG_CRACK_ANIMATION_NAME_PREFIX + std::to_string(crackIndex_), 0);
    HapticFeedbackController::Pulse(HapticDuration::Light);
    engine::Templates::Make(eggCrackParticles, &object());
    return ShowHintLater();
  }
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Sanctuary", "Companions Hatched",
                                           EnumName(recipeInfoSO_->Breed) + "_hatched",
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  HideHint();
  SanctuaryDataController::instance->HatchedEgg(id);
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  StartRoutine(Hatch());
}

// --- the newborn ------------------------------------------------------------------------------------

Routine Basket::Hatch() {
  // Set first, so that UpdateButtons and the hints below already see a hatching under way and
  // further taps are turned away.
  hatching = *this;
  SanctuaryManager::Passed(SanctuaryTutorial::HatchEgg, false);
  if (CameraMovementController::instance) CameraMovementController::instance->StopMoving();
  CameraMovementController::ChangeCanMoveState(false);
  UpdateButtons();
  const Ref<Egg> egg = spawnedEgg_;
  egg->animController->SetAnimation(EGG_OPEN_ANIMATION_NAME, 0).SetOnComplete(*egg, [egg](auto&) { egg->object().Destroy(); });
  // Must be read before the zoom moves the camera, as the way back leads here.
  const Vec3 cameraPosBeforeZoom = mainCamera->object().Position();
  Zoom(zoomPos->Position());
  CompanionHatching::instance->SetHatched(*recipeInfoSO_);
  const Ref<Companion::MinigameCompanionController> companion = ShowCompanion();
  if (collectedFruitsPanel) collectedFruitsPanel->Hide();

  co_await Seconds(companionShowTime);
  // Started before the companion is checked, so that FinishHatching also frees camera and buttons
  // when no companion could be made. By default the zoom in lasts 1 s and this one starts after 2
  // s, so the two don't overlap.
  Zoom(cameraPosBeforeZoom).OnComplete([this] { FinishHatching(); });
  if (!companion) co_return;
  companion->SetSortingOrder(companionOrderWhenFlying);
  Tweens::Scale(companion->object(), Vec3(0.5f), 0.35f);
  co_await Seconds(0.55f);
  FlyToButton(companion->object());
}

// hatching and the recipe are cleared before UpdateButtons: the first lets hints and buttons come
// back, the second makes this basket count as empty.
void Basket::FinishHatching() {
  hatching = nullptr;
  CameraMovementController::ChangeCanMoveState(true);
  recipeInfoSO_ = {};
  crackIndex_ = 0;
  if (collectedFruitsPanel) collectedFruitsPanel->Show();
  UpdateButtons();
  if (!SanctuaryManager::IsTutorialFinished() && SanctuaryManager::instance) SanctuaryManager::instance->SetupTutorialStep();
}

// Whatever would take the view away from a newborn waits, and so do the other eggs.
void Basket::UpdateButtons() {
  // While something hatches, ShowHintLater only hides the hint; afterwards it starts the timer
  // anew for baskets that have an egg.
  for (const auto& basket : CompanionHatching::instance->baskets)
    if (basket) basket->ShowHintLater();
  if (auto* button = dressupUIBtn ? dressupUIBtn->Get<Button>() : nullptr)
    button->interactable = !IsHatching() && SanctuaryManager::IsTutorialFinished();
  for (const auto& arrow : arrows)
    if (arrow) arrow->interactable = !IsHatching();
  CompanionHatching::instance->UpdateRecipePanelButtonInteractable();
  if (Gathering::instance) Gathering::instance->UpdateSeedButtonInteractable();
}

// The start is read once, so the path is fixed from the first step. The curve is added on top in
// x, so it has to end at 0 for the camera to arrive exactly at its goal.
Tween Basket::Zoom(Vec3 to) {
  const Vec3 from = mainCamera->object().Position();
  return Tweens::Value(*this, 0.0f, 1.0f, zoomDuration,
                       [this, from, to](float part) {
                         mainCamera->object().SetPosition(Lerp(from, to, Clamp01(part)) + Vec3(curve.At(part) * curveIntensity, 0, 0));
                       })
      .SetEase(Ease::InOutSine);
}

Companion::MinigameCompanionController* Basket::ShowCompanion() {
  engine::Templates::Make(hatchedEggParticles, &object());
  const CompanionBreed breed = recipeInfoSO_->Breed;
  Object* made = companionsPrefabs ? engine::Templates::Make(companionsPrefabs->Of(breed), &object()) : nullptr;
  auto* companion = made ? made->GetInChildren<Companion::MinigameCompanionController>(true) : nullptr;
  if (!companion) {
    Log::ErrorFormat(this, "Couldn't find {0} breed prefab in CompanionHatching", EnumName(breed));
    return nullptr;
  }
  companion->SetBreedAndSkin(breed);
  companion->SetRotation(PetTypes::Rotation::Left);
  companion->SetSortingOrder(companionOrder);
  companion->animControl->SetAnimation("02accessory", 2).SetLoop();
  companion->animControl->SetAnimation("04specialIdle", 4).SetLoop();
  // It hops out when the lid flies off.
  const Vec3 scale = made->LocalScale() * companionScaleMultiply;
  made->SetLocalRotation({1, 0, 0, 0});
  // It starts at the basket's centre with only the depth of the offset, then after 0.34 s grows
  // and moves to its full place within 0.45 s, so it has settled at about 0.79 s.
  made->SetLocalPosition({0, 0, companionSpawnOffset.z});
  made->SetLocalScale(Vec3(0));
  Tweens::Scale(*made, scale, 0.45f).SetEase(Ease::OutBack).SetDelay(LID_FLIES_AT);
  Tweens::MoveLocal(*made, companionSpawnOffset, 0.45f).SetEase(Ease::OutBack).SetDelay(LID_FLIES_AT);
  return companion;
}

void Basket::FlyToButton(Object& companion) {
  Sounds::SoundsController::Play(ANIMATE_FLY_SOUND_START);
  const Vec3 start = companion.Position();
  Tweens::Value(companion, 0.0f, 1.0f, 1, [this, &companion, start, isLanding = false](float part) mutable {
    // Worked out anew on each step because the camera may still be zooming back: by default the
    // flight starts 0.55 s into a zoom of 1 s. Without a button the goal is the start itself, and
    // the companion still shrinks and is announced.
    const Vec3 target = dressupUIBtn ? mainCamera->ScreenToWorld(Vec2(dressupUIBtn->Position()), flyZAxis) : start;
    companion.SetPosition(Lerp(start, target, Clamp01(part)) + Vec3(companionFlyCurve.At(part), 0, 0));
    // std::exchange returns the old flag, so only the first step at 0.93 or beyond starts the
    // shrinking; later steps leave here.
    if (part < 0.93f || std::exchange(isLanding, true)) return;
    Tweens::Scale(companion, Vec3(0), 0.15f).OnComplete([this, &companion] {
      companion.Destroy();
      Announce();
    });
  }).SetEase(Ease::OutCubic);
}

// The newborn waits in the wardrobe now.
void Basket::Announce() {
  Sounds::SoundsController::Play(ANIMATE_FLY_SOUND_END);
  if (dressupBtnNotification) dressupBtnNotification->ShowNotificationIfAvailable();
  if (dressupCategoryNotification) dressupCategoryNotification->ShowNotificationIfAvailable();
  if (!dressupUIBtn) return;
  Object& button = *dressupUIBtn;
  engine::Templates::Make(companionGainedParticles, &button);
  // A second pulse during the first would take the swollen scale for the normal one and leave the
  // button too large.
  if (Tweens::IsRunning(button)) return;
  const Vec3 scale = button.LocalScale();
  Tweens::Scale(button, scale * 1.3f, 0.2f).OnComplete([&button, scale] { Tweens::Scale(button, scale, 0.2f); });
}

}  // namespace Sanctuary
