/*
 * On its first run, hides the invitation and its own object while the saved stat
 * SANCTUARY_PANEL_SHOWN is zero.
 */
#include "game/sanctuary/garden/sanctuary_building_handler.h"

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(SanctuaryBuildingHandler);

void SanctuaryBuildingHandler::OnFirstRun() {
  if (SavedStats::GetStat(Stats::SANCTUARY_PANEL_SHOWN) != 0) return;
  SetActive(sanctuaryHandler, false);
  object().SetActive(false);
}
