#pragma once
// CompanionWalking: a friend that runs after its pet on the floor. The further behind it is, the faster it goes.
//
// The pet moves every frame, so the way there changes all the time. A way is looked for only when its end has moved by a step: what one
// doesn't see costs nothing.

#include "game/core/ground/navmesh_movable.h"
#include "game/sanctuary/companions/companion_controller_base.h"

namespace Companion {

class CompanionWalking : public NavmeshMovable, public ICompanionMovement {
 public:
  NAMED_ENUM_IN_CLASS(WalkType, Default = 1, SeparateRunAnim = 2, ChangeAnimOnlyOnFinish = 3)

  Ref<CompanionControllerBase> companionController;
  WalkType walkType = WalkType::Default;
  bool useAnimationTimeScaling = true;
  Vec3 posOffset{0, 0, 0};  // from the follow point
  float maxDistance = 10;   // where the curves end
  float moveThreshold = 0.15f;
  float maxFollowSpeed = 10;
  Curve speedCurve;
  float runAnimThreshold = 0.15f;
  Curve animScaleCurve;
  MORE_FIELDS(NavmeshMovable, NEEDED(companionController), walkType, useAnimationTimeScaling, posOffset, maxDistance, moveThreshold,
              maxFollowSpeed, speedCurve, runAnimThreshold, animScaleCurve)

  void OnCreated() override;
  void OnFrame() override;

  void EnableMovement() override { SetEnabled(true); }
  void Teleport(Object* target) override;
  void CancelMoving() override;

 protected:
  void OnMoveTargetReached() override;

 private:
  static constexpr float STEP = 0.08f, ASKS_AGAIN_AFTER = 0.25f;

  void UpdateTarget();
  bool CanReach(Vec3 target);
  void WalkTo(Vec3 target);
  void UpdateSpeed();
  void Animate(float way);
  void ChangePace(bool run);
  void PlayNextCycle();

  Vec3 lastWalkPos{0, 0, 0};
  bool usingRunAnim = false, changingRunAnim = false;
  std::string nextAnim;
  Vec3 askedFor_{kInfinity, 0, 0};  // whether a way leads there, and when that was
  bool isReachable_ = true;
  double askedAt_ = 0;
};

}  // namespace Companion
