#pragma once
// CompanionFlying: a friend that flutters after its pet, straight through the air.

#include "game/sanctuary/companions/companion_controller_base.h"

namespace Companion {

class CompanionFlying : public Component, public ICompanionMovement {
 public:
  Ref<CompanionControllerBase> companionController;
  Vec3 posOffset{0, 0, 0};  // from the follow point
  float maxDistance = 10;   // where the curve ends
  float maxFollowSpeed = 10;
  Curve speedCurve;
  float moveAnimThreshold = 0.15f;  // of the greatest distance; nearer by, it only hovers closer
  float moveAnimSpeedMult = 0.5f;
  FIELDS(NEEDED(companionController), posOffset, maxDistance, maxFollowSpeed, speedCurve, moveAnimThreshold, moveAnimSpeedMult)

  void OnCreated() override;
  void OnFrame() override;

  void EnableMovement() override { SetEnabled(true); }
  void Teleport(Object* target) override;
  void CancelMoving() override;

 private:
  void UpdatePosition();
  float PartOfWay(Vec3 target) const;

  static constexpr float TURN_MIN_TIME = 0.3f;  // who dances before its nose doesn't make it dizzy

  PetTypes::Rotation moveDir = PetTypes::Rotation::Left;
  float sinceTurn_ = TURN_MIN_TIME;
};

}  // namespace Companion
