/*
 * Restores the developers' switches from the saved stats and makes their canvases late. OnFrame
 * waits until the console is open or a switch is on, then PrepareCheats makes all the canvases in
 * one go. A switch is changed through Set, which keeps its flag, its saved stat and the visibility
 * of its canvas in step. ToggleHideUi hides and shows things without touching the switches.
 */
#include "tools/cheats/cheats_controller.h"

#include "game/core/save/saved_stats.h"
#include "tools/console/debug_console.h"

using Quillon::Utils::Debug::Console::DebugConsole;

REGISTER_COMPONENT(UiHider);
REGISTER_COMPONENT(CheatsController);

void CheatsController::OnCreated() {
  if (!DebugConsole::instance) return object().Destroy();
  if (!Claim()) return;
  for (Switch* one : {&cheats_, &marketing_, &fpsTracking_, &ageChanger_, &skeletonAnimsView_, &cameraControlView_})
    one->enabled = SavedStats::GetStat(one->stat) == 1;
}

// The age changer's own switch doesn't count: it only matters to whoever has the cheats.
void CheatsController::OnFrame() {
  if (cheatsInstantiated_) return;
  if (DebugConsole::console_open || cheats_.enabled || marketing_.enabled || fpsTracking_.enabled || skeletonAnimsView_.enabled ||
      cameraControlView_.enabled)
    PrepareCheats();
}

void CheatsController::PrepareCheats() {
  cheatsInstantiated_ = true;
  Make(cheats_, testCanvasPrefab);
  Make(marketing_, marketingCanvasPrefab);
  if (auto* hider = marketing_.canvas ? marketing_.canvas->GetInChildren<UiHider>(true) : nullptr)
    hider->hideButton->onClick.Add(*this, [this] { ToggleHideUi(); });
  Make(fpsTracking_, "performance/fps-tracking");
  Make(ageChanger_, "cheats/age-changer");
  Make(skeletonAnimsView_, "performance/skeleton-anims");
  Make(cameraControlView_, "performance/camera-settings");
}
void CheatsController::Make(Switch& one, const std::string& canvasTemplate) {
  // Without a template the canvas stays empty. Set then applies the restored wish, so a new canvas
  // is hidden at once if its switch is off.
  if (engine::Templates::Exists(canvasTemplate)) one.canvas = engine::Templates::Make(canvasTemplate);
  Set(one, one.enabled);
}

void CheatsController::Set(Switch& one, bool enabled) {
  one.enabled = enabled;
  SavedStats::SetStat(one.stat, enabled);
  SetActive(one.canvas, enabled);
}

// currentUiState_ holds what the next call will do, not what is seen now. It starts as false, so
// the first call hides everything; the flip at the end makes the second call show it again.
void CheatsController::ToggleHideUi() {
  for (const auto& element : elementsToHide) SetActive(element, currentUiState_);
  // Wishes, timers and hands float in the room or right before it.
  for (auto* canvas : engine::Scenes::Active().GetAll<engine::Canvas>(true))
    if (canvas->place == engine::CanvasPlace::World || canvas->order < 0) canvas->SetEnabled(currentUiState_);
  // The cheats come back only if their own switch is still on.
  SetActive(cheats_.canvas, currentUiState_ && cheats_.enabled);
  marketing_.canvas->Get<engine::Group>()->alpha = currentUiState_ ? 1 : 0;  // it is still there to be tapped
  currentUiState_ = !currentUiState_;
}
