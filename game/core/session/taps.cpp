/*
 * Lets GameManager decide about taps, except during the birthday sequence, when only an open panel
 * silences them.
 */
#include "game/core/session/taps.h"

#include "game/core/branches.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"

bool TapsAreHeard() {
  if (!ActiveBranch::IsBirthdaySequenceActive()) return !GameManager::instance->InputShouldBeBlocked();
  return !PanelsController::instance || !PanelsController::instance->AnyPanelEnabled();
}
