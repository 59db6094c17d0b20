/*
 * Scenery is laid out once, on the first run: each prefab is repeated from left to right at random
 * gaps under one parent, and then pieces too close to a more important one are removed.
 */
#include "game/minigames/runner/background_objects.h"

#include "game/core/utilities.h"
#include "game/minigames/runner/movement_controller.h"

REGISTER_COMPONENT(BackgroundObject);
REGISTER_COMPONENT(BackgroundObjectsGenerator);

void BackgroundObjectsGenerator::OnFirstRun() {
  parent->SetPosition({MiniGames::Runner::MovementController::instance->object().Position().x, 0, 0});
  for (const std::string& prefab : backgroundObjects) Scatter(prefab);
  ClearOverlaps();
}

void BackgroundObjectsGenerator::Scatter(const std::string& prefab) {
  float way = 0;
  for (int count = 0;; ++count) {
    Object* made = engine::Templates::Make(prefab, parent.get());
    const auto* kind = made ? made->Get<BackgroundObject>() : nullptr;
    // A largest gap of 0 or less would never carry the row to its right end.
    if (!kind || kind->distanceBetweenObjects.y <= 0) return engine::Log::Error("cannot be scattered", prefab);
    const float y = Random::Range(kind->minMaxPosY.x, kind->minMaxPosY.y);
    way += Random::Range(kind->distanceBetweenObjects.x, kind->distanceBetweenObjects.y);
    // With a left edge of 0 and gaps from 3 to 5, draws of 4 and 5 give x = 1 and 6.
    const float x = kind->minMaxPosX.x + way - kind->distanceBetweenObjects.x;
    // The piece is made before its place is known, so the surplus one is destroyed here.
    if (x > kind->minMaxPosX.y || count >= kind->limit) return made->Destroy();
    // A flat range would leave Remap no span to divide by.
    const bool isFlat = kind->minMaxPosY.x == kind->minMaxPosY.y;
    const float scale = isFlat
                            ? kind->maxMinScale.x
                            : ExtensionMethods::Remap(y, kind->minMaxPosY.x, kind->minMaxPosY.y, kind->maxMinScale.x, kind->maxMinScale.y);
    const bool flips = kind->canBeFlipped && Random::Range(0, 2) == 1;
    made->SetLocalPosition({x, y, y * 0.05f});
    made->SetLocalScale({flips ? -scale : scale, scale, scale});
  }
}

void BackgroundObjectsGenerator::ClearOverlaps() {
  const auto all = parent->GetAllInChildren<BackgroundObject>();
  // Equal priorities both stay.
  for (const auto* one : all)
    for (const auto* other : all)
      if (one->priority < other->priority && glm::distance(one->object().Position(), other->object().Position()) < 1)
        one->object().Destroy();
}
