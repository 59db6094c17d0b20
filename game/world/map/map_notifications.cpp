/*
 * Decides whether the signs on the map button show: one for things that were bought and have
 * served their build time but aren't revealed, the other for a map not yet entered.
 */
#include "game/world/map/map_notifications.h"

#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(MapObjectBuiltEventNotification);
REGISTER_COMPONENT(MapUnlockedNotification);

void MapObjectBuiltEventNotification::OnCreated() {
  const PlayerController* player = PlayerController::instance.get();
  const bool waits =
      player && std::any_of(mapObjects.begin(), mapObjects.end(), [&](MapObjectEnum one) {
        // A clock that was set back counts as no time away. With 60 seconds left, 45 away don't
        // call yet, 60 do.
        const int away = std::max(0, player->GetPassedTimeSinceLastMapSave());
        return player->WasMapObjectUnlocked(one) && player->GetBuildTime(one) <= static_cast<float>(away) && !player->IsMapObjectBuilt(one);
      });
  if (waits) ShowNotification();
  else CloseNotification();
}

void MapUnlockedNotification::OnEnabled() {
  const bool isNew = SavedStats::GetStat(Stats::MAP_ENTER_TIMES) == 0;
  if (isNew && mapBtnPulsate) mapBtnPulsate->StartPulsate(true);
  // Hides its own object once there has been a visit.
  object().SetActive(isNew);
}
