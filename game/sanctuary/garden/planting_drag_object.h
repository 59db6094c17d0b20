#pragma once
// PlantingDragObject: a tool that floats over its bed: the shovel, the bag of seeds, the watering can. While the player holds it, it moves
// its picture in the bed's skeleton along; near the bed, or let go anywhere, it sets to work.

#include "game/core/words.h"

namespace Sanctuary {

class PlantingSpot;

class PlantingDragObject : public Component {
 public:
  static constexpr float FLIGHT_BACK = 0.1f;  // seconds

  Ref<engine::BoneOverride> skeletonBone;
  Ref<PlantingSpot> plantSpot;
  float minDistToPos = 2.7f;  // so near the bed it begins
  float maxDistToPos = 3;     // so far aside from its place as well
  Vec2 yClamp{0, 10};         // how low and how high it can be held
  FIELDS(skeletonBone, plantSpot, minDistToPos, maxDistToPos, yClamp)

  void OnCreated() override { home_ = object().LocalPosition(); }
  void OnDisabled() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  void Offer();    // it can be taken
  void PutAway();  // its work begins, or there is none

 private:
  Vec3 FingerPoint(const PointerEvent& event) const;
  void FlyHome();

  Vec3 home_{0, 0, 0}, clickOffset_{0, 0, 0};
  int finger_ = -1;
  bool held_ = false, offered_ = false;
};

}  // namespace Sanctuary
