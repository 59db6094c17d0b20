/*
 * Walks an object by switching between two states: a moving agent and, where there is one, a
 * standing obstacle. MoveToTarget starts a routine that clears the obstacle, waits a frame and
 * sends the agent off; OnFrame then follows the progress, turns the object, picks the animation
 * and notices the arrival. StopMovement is the way back to standing, and the arrival goes through
 * it too. The flag isMoving_ decides whether OnFrame does anything.
 */
#include "game/core/ground/navmesh_movable.h"

#include "game/core/log.h"

void NavmeshMovable::OnCreated() {
  agent_ = object().GetInChildren<engine::WalkAgent>(true);
  obstacle_ = object().GetInChildren<engine::WalkObstacle>(true);
  if (!rotationTransform) rotationTransform = object();
  if (!agent_) engine::Log::Error("a walker needs a WalkAgent on itself or below", Name());
  if (setToObstacleOnAwake) StopMovement(true);
  if (!useAnimations) return;
  animationsController_ = object().GetInChildren<AnimationsController>(true);
  if (moveAnimations.empty()) engine::Log::Error("If [useAnimations] option is used, make sure to define [moveAnimations]!", Name());
  // Animate takes the last entry whose threshold is reached, so the list has to ascend. Among
  // equal thresholds the one listed last wins.
  std::stable_sort(moveAnimations.begin(), moveAnimations.end(),
                   [](auto& a, auto& b) { return a.speedPercentActivation < b.speedPercentActivation; });
}

// --- starting and stopping -------------------------------------------------------------------------

void NavmeshMovable::MoveToTarget(Vec3 target, float stoppingDistance) {
  if (!agent_) return;
  agent_->stoppingDistance = stoppingDistance;
  // Ends a start that may still be waiting for its frame, so that two of them never send the agent
  // to different targets.
  walk_.Stop();
  walk_ = StartRoutine(StartWalk(target));
}

// The ground under a standing walker is taken by itself: it has to be free before the agent sets out.
Routine NavmeshMovable::StartWalk(Vec3 target) {
  if (obstacle_) {
    obstacle_->SetEnabled(false);
    co_await NextFrame();
    // Something switched the obstacle on again during the wait, so the start begins anew with
    // another frame of waiting.
    if (obstacle_ && obstacle_->IsEnabled()) {
      walk_ = StartRoutine(StartWalk(target));
      co_return;
    }
  }
  // Set only after the wait: from a standstill, OnFrame would otherwise check for arrival before
  // the agent has its destination.
  isMoving_ = true;
  SetAgent(true);
  agent_->Resume();
  progress_ = {.gotStuck = progress_.gotStuck};  // who once was too thick stays careful
  walkTarget_ = target;
  agent_->radius = obstacleAvoidanceRadius;
  agent_->speed = moveSpeed;
  timeSinceLastFlip_ = FLIP_MIN_TIME;  // the first frame may turn it already
  if (logDestination) Log::MessageFormat(LogArea::Movement, "[{0}] Walk to {1:F3}", Name(), Colors::orange, target);
  agent_->SetDestination(target);
}

void NavmeshMovable::ChangeTarget(Vec3 target) {
  // Speed, stopping distance and progress stay as the walk began with them.
  walkTarget_ = target;
  if (agent_) agent_->SetDestination(target);
}

void NavmeshMovable::StopMovement(bool disableAgent) {
  isMoving_ = false;
  // A start that is still waiting has to end first, or it would switch the agent on again a frame
  // later.
  walk_.Stop();
  if (agent_ && agent_->IsEnabled()) agent_->Stop();
  if (obstacle_) {
    // With an obstacle the agent goes off whatever disableAgent says, and before the obstacle
    // comes on, since the two would compete for the same ground.
    SetAgent(false);
    obstacle_->SetEnabled(true);
  }
  if (disableAgent) SetAgent(false);
}

void NavmeshMovable::TargetReached() {
  // Stopping comes before the hook, so that a new walk begun inside the hook is not ended again.
  StopMovement(false);
  OnMoveTargetReached();
}

// Also false while the agent is off, as it is for a standing walker with an obstacle.
bool NavmeshMovable::CanReachTarget(Vec3 target) const { return agent_ && agent_->IsEnabled() && agent_->CanReach(target); }
void NavmeshMovable::TeleportTo(Vec3 target) {
  if (agent_) agent_->Warp(target);
}
void NavmeshMovable::SetAgent(bool on) {
  if (agent_) agent_->SetEnabled(on);
}
void NavmeshMovable::DisableObstacle() {
  if (obstacle_) obstacle_->SetEnabled(false);
}

// --- on the way ------------------------------------------------------------------------------------

void NavmeshMovable::OnFrame() {
  if (!isMoving_ || !agent_) return;
  if (progress_.Follow(*agent_, object().Position()) && progress_.isStuck)
    Log::MessageFormat(LogArea::Movement, "[{0}] Got stuck while moving!", Name(), Colors::red);
  Face(agent_->Velocity().x);
  if (useAnimations && animationsController_) Animate(agent_->Velocity());
  // The remaining distance counts only once the path has been found.
  if (!agent_->IsEnabled() || agent_->IsPathPending() || agent_->RemainingDistance() > agent_->stoppingDistance) return;
  if (logDestination)
    Log::MessageFormat(LogArea::Movement, "[{0}] Finish walk! Target: {1:F3} | Position: {2:F3}", Name(), Colors::green, walkTarget_,
                       object().Position());
  TargetReached();
}

void NavmeshMovable::Face(float velocityX) {
  // Two brakes against flickering: at least 0.3 seconds between turns, and a sideways speed above
  // 0.25. Slower drifting keeps the last direction.
  if (timeSinceLastFlip_ >= FLIP_MIN_TIME) {
    if (velocityX > FLIP_THRESHOLD && currentDirection_ != Direction::Right) SetDirection(Direction::Right);
    else if (velocityX < -FLIP_THRESHOLD && currentDirection_ != Direction::Left) SetDirection(Direction::Left);
  }
  timeSinceLastFlip_ += Time::Delta();
}

void NavmeshMovable::SetDirection(Direction direction) {
  // The wait starts over even when no rotation is listed for the direction; currentDirection_ then
  // stays as it was.
  timeSinceLastFlip_ = 0;
  for (const DirectionRotation& one : directionRotations) {
    if (one.dir != direction) continue;
    currentDirection_ = direction;
    if (rotationTransform) rotationTransform->SetLocalEuler(one.rotation);
    return;
  }
}

void NavmeshMovable::Animate(Vec3 velocity) {
  // Also protects the division by moveSpeed below.
  if (moveAnimations.empty() || moveSpeed <= 0) return;
  const float speed = progress_.isStuck ? 0 : glm::length(velocity);
  // The slowest entry is the fallback. With a moveSpeed of 4 and thresholds of 0 and 60 percent,
  // the second plays from a speed of 2.4 on. A stuck walker counts as standing, whatever its
  // agent's velocity.
  const MoveAnimation* chosen = &moveAnimations.front();
  for (const MoveAnimation& one : moveAnimations)
    if (moveSpeed * one.speedPercentActivation / 100 <= speed) chosen = &one;
  if (Time::Now() > animChangeTime_ + ANIM_CHANGE_MIN_TIME && animationsController_->GetCurrentAnimationName(0) != chosen->animName) {
    animationsController_->SetAnimation(chosen->animName, 0).SetLoop();
    animChangeTime_ = Time::Now();
  }
  if (animationsController_->IsMixing()) return;
  // Sideways movement weighs more than depth: full speed along x gives 1.5 * 1.4 = 2.1, along z
  // 0.9, and standing still the minimum of 0.5.
  const Vec3 share = glm::abs(velocity) / moveSpeed;
  animationsController_->SetCurrentTrackTimeScale(std::max(MIN_ANIMATION_TIME_SCALE, 1.5f * (1.4f * share.x + 0.6f * share.z)));
}
