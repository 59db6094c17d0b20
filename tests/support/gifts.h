#pragma once
// For tests of what a room has: everything is unwrapped, and nothing is introduced to the player or greets them, today and later.

#include "engine/scene/scene.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/economy/gift_box_controller.h"
#include "game/economy/gift_item.h"

inline void OpenAllGifts(const std::string& except = {}) {
  for (const char* shown : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
    SavedStats::SetStat(shown, 1);
  if (Object* bonus = engine::Scenes::Active().Find("Daily Bonus")) bonus->SetActive(false);
  for (GiftItem* gift : engine::Scenes::Active().GetAll<GiftItem>(true)) {
    if (gift->Name() == except) continue;
    if (GiftBoxController::instance && GiftBoxController::instance->WasGiftboxOpened(gift->Name())) continue;  // yesterday
    gift->object().SetActive(true);
    gift->Unbox(false);
  }
}
