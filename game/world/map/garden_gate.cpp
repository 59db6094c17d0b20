/*
 * Answers a click on the gate by entering the sanctuary room or by a short rattle, unless input is
 * blocked.
 */
#include "game/world/map/garden_gate.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/world/map/map_manager.h"

REGISTER_COMPONENT(GardenGate);

bool GardenGate::IsOpen() {
  // Both are needed: with the stat at 1 but no such scene the gate stays shut.
  return SavedStats::GetStat(Stats::SANCTUARY_PANEL_SHOWN) == 1 && engine::Scenes::Exists(EnumName(Scenes::Sanctuary));
}

void GardenGate::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  Sounds::SoundsController::PlayShot("Click");
  // Without a map manager even an open gate falls through to the rattle, which then returns to its
  // idle loop.
  if (IsOpen() && MapManager::instance) {
    animationsController->SetAnimation("doorOpen", 0);
    return MapManager::instance->EnterRoom(camZoomPos, Curve(), 0, Scenes::Sanctuary, object());
  }
  animationsController->SetAnimation("click", 0).SetOnComplete(*this, [this](auto&) {
    animationsController->SetAnimation("idle", 0).SetLoop();
  });
}
