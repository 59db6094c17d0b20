#pragma once
// NavmeshMovable: base of walkers that are no pets: companions, a magician's doubles. It walks its object to
// a point, turns it left or right, and picks a walk or run animation by its speed. A walker that stands is an
// obstacle to the others, if it has one; one that is held up makes itself thinner until it gets through.

#include "game/core/ground/walk_progress.h"
#include "game/core/skeleton/animations_controller.h"

class NavmeshMovable : public Component {
 public:
  static constexpr float FLIP_MIN_TIME = 0.3f, FLIP_THRESHOLD = 0.25f, MIN_ANIMATION_TIME_SCALE = 0.5f, ANIM_CHANGE_MIN_TIME = 0.3f;
  NAMED_ENUM_IN_CLASS(Direction, NotSet = 0, Left = 1, Right = 2)
  struct DirectionRotation {
    Direction dir = Direction::NotSet;
    Vec3 rotation{0, 0, 0};
    FIELDS(dir, rotation)
  };
  struct MoveAnimation {
    std::string animName;
    float speedPercentActivation = 0;  // of moveSpeed, from which on it plays
    FIELDS(animName, speedPercentActivation)
  };

  float moveSpeed = 4, defaultStoppingDistance = 0.1f, obstacleAvoidanceRadius = 0.5f;
  bool setToObstacleOnAwake = false, logDestination = true, useAnimations = false;
  std::vector<MoveAnimation> moveAnimations;
  Ref<Object> rotationTransform;  // what turns; none: the own object
  std::vector<DirectionRotation> directionRotations{{Direction::Left, {25, 0, 0}}, {Direction::Right, {-25, 180, 0}}};
  FIELDS(moveSpeed, defaultStoppingDistance, obstacleAvoidanceRadius, setToObstacleOnAwake, logDestination, useAnimations, moveAnimations,
         rotationTransform, directionRotations)

  void OnCreated() override;
  void OnFrame() override;

  void MoveToTarget(Vec3 target) { MoveToTarget(target, defaultStoppingDistance); }
  void MoveToTarget(Vec3 target, float stoppingDistance);
  void StopMovement(bool disableAgent);
  void SetToObstacle() { StopMovement(true); }
  void TargetReached();
  bool CanReachTarget(Vec3 target) const;
  void TeleportTo(Vec3 target);
  void EnableAgent() { SetAgent(true); }
  void DisableAgent() { SetAgent(false); }
  void DisableObstacle();
  Direction GetCurrentDirection() const { return currentDirection_; }
  float GetAgentOffset() const { return agent_ ? agent_->baseOffset : 0; }
  float GetDistance() const { return agent_ ? agent_->RemainingDistance() : kInfinity; }
  void SetMoveSpeed(float speed) { moveSpeed = speed; }  // from the next walk on

 protected:
  virtual void OnMoveTargetReached() = 0;
  void ChangeTarget(Vec3 target);                                    // of the walk that is under way, without a new start
  void ForgetDirection() { currentDirection_ = Direction::NotSet; }  // somebody else has turned it
  bool IsMoving() const { return isMoving_; }
  engine::WalkAgent* Agent() const { return agent_.get(); }

 private:
  Routine StartWalk(Vec3 target);
  void SetAgent(bool on);
  void Face(float velocityX);
  void SetDirection(Direction direction);
  void Animate(Vec3 velocity);

  Ref<engine::WalkAgent> agent_;
  Ref<engine::WalkObstacle> obstacle_;
  Ref<AnimationsController> animationsController_;
  RoutineHandle walk_;
  WalkProgress progress_;
  Vec3 walkTarget_{0, 0, 0};
  Direction currentDirection_ = Direction::NotSet;
  bool isMoving_ = false;
  float timeSinceLastFlip_ = 0;
  double animChangeTime_ = 0;
};
