#pragma once
// For tests of what a room has: everything is unwrapped, and no card greets the player.

#include "engine/scene/scene.h"
#include "game/economy/gift_item.h"

inline void OpenAllGifts() {
  if (Object* bonus = engine::Scenes::Active().Find("Daily Bonus/Panel")) bonus->SetActive(false);
  for (GiftItem* gift : engine::Scenes::Active().GetAll<GiftItem>(true)) {
    gift->object().SetActive(true);
    gift->Unbox(false);
  }
}
