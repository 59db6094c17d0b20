#pragma once
// Where the game's pointing hands want a child to tap: the tips of their fingers, as they are seen on the screen.

#include <vector>

#include "engine/engine.h"
#include "engine/ui/painting.h"
#include "game/core/session/game_manager.h"

inline std::vector<engine::Vec2> PointingHands() {
  using namespace engine;
  std::vector<Vec2> tips;
  const auto add = [&](Vec2 tip) {
    const Vec2 window = Screen::Size();
    if (tip.x > 0 && tip.y > 0 && tip.x < window.x && tip.y < window.y) tips.push_back(tip);
  };
  const bool isCovered = GameManager::instance->InputShouldBeBlocked();  // a panel lies over the world
  for (const Image* hand : engine::Scenes::Active().GetAll<Image>()) {
    if (hand->sprite.Name().find("hint-hand-point") == std::string::npos || hand->color.a * Surroundings::Of(hand->object()).alpha < 0.5f)
      continue;
    if (hand->Name() == "Drag") continue;                             // leads from one thing to another
    const auto corners = hand->object().Rectangle()->WorldCorners();  // from the lower left one, clockwise
    const Vec3 tip = Lerp(corners[0], corners[3], 0.33f) + (corners[1] - corners[0]) * 0.86f;
    const auto* canvas = hand->object().GetInParents<Canvas>();
    const bool isInWorld = canvas && canvas->IsInWorld();
    if (!isInWorld || !isCovered) add(Vec2(isInWorld ? Camera::Main()->WorldToScreen(tip) : tip));
  }
  if (isCovered) return tips;
  for (const WorldSkeleton* hand : engine::Scenes::Active().GetAll<WorldSkeleton>())
    if (hand->skeleton.Name().find("garden-hand") != std::string::npos) add(Vec2(Camera::Main()->WorldToScreen(hand->object().Position())));
  return tips;
}
