#pragma once
// Living things scattered along the road once, before the run: butterflies over the grass, birds on the fence. Each template says where
// its kind may be and how close to the next.

#include "game/core/words.h"

class BackgroundObject : public Component {
 public:
  Vec2 minMaxPosX{0, 200}, minMaxPosY{0, 0}, maxMinScale{1, 1}, distanceBetweenObjects{10, 20};
  bool canBeFlipped = false;
  float priority = 0;  // of two that overlap the lower one goes
  int limit = 100;
  FIELDS(minMaxPosX, minMaxPosY, maxMinScale, distanceBetweenObjects, canBeFlipped, priority, limit)
};

class BackgroundObjectsGenerator : public Component {
 public:
  std::vector<TemplateName> backgroundObjects;
  Ref<Object> parent;
  FIELDS(backgroundObjects, NEEDED(parent))
  void OnFirstRun() override;

 private:
  void Scatter(const std::string& prefab);
  void ClearOverlaps();
};
