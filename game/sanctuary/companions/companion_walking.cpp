/*
 * Walks a friend over the floor to its controller's follow point by means of NavmeshMovable. Each
 * frame picks a target, then sets speed and animation by the distance, and only then lets the base
 * class have its turn. The controller's state steers this: WalkTo sets it to walking, and an
 * arrival is passed on to the controller. lastWalkPos keeps the last target given out, with zero
 * standing for none.
 */
#include "game/sanctuary/companions/companion_walking.h"

#include "engine/skeleton/steps.h"
#include "game/sanctuary/companions/turning.h"

namespace Companion {

REGISTER_COMPONENT(CompanionWalking);

using Base = CompanionControllerBase;
using State = PetTypes::State;

void CompanionWalking::OnCreated() {
  NavmeshMovable::OnCreated();
  if (companionController) companionController->SetMoveController(*this);
}

void CompanionWalking::OnFrame() {
  if (!companionController || !companionController->GetFollowTransform()) return;
  // The state is asked anew for each step because UpdateTarget may set it to walking; speed and
  // animation then follow in the same frame.
  if (companionController->IsState({State::Idling, State::Walking})) UpdateTarget();
  if (companionController->IsState({State::Walking})) UpdateSpeed();
  if (companionController->IsState({State::Idling})) DisableAgent();
  const Quat before = rotationTransform->Rotation();
  NavmeshMovable::OnFrame();
  ShowTurn(*rotationTransform, before);
}

// --- where to -----------------------------------------------------------------------------------

void CompanionWalking::UpdateTarget() {
  if (companionController->useUnscaledTime) companionController->animControl->UpdateSkeleton(Time::UnscaledDelta());
  if (companionController->UsesTeleport()) return companionController->TeleportToPet(false);
  const Vec3 follow = companionController->GetFollowTransform()->Position(), own = object().Position();
  Vec3 target(follow.x + posOffset.x, 0, follow.z + posOffset.z);
  const float nearEnough = own.z < follow.z || companionController->IsPetBusy() ? moveThreshold : defaultStoppingDistance;
  if (glm::distance(own, target) <= nearEnough) return;
  EnableAgent();
  // With no way to the target it keeps to the last one given out. The distance is measured again
  // below, since it may already stand there.
  if (lastWalkPos != Vec3(0) && !CanReach(target)) target = lastWalkPos;
  if (glm::distance(own, target) > nearEnough) WalkTo(target);
}

// Things come and go, so the answer holds only for a moment.
bool CompanionWalking::CanReach(Vec3 target) {
  // askedFor_ changes only when the question is really put, so a target that creeps along in small
  // bits still adds up to STEP and is asked about afresh.
  if (glm::distance(target, askedFor_) < STEP && Time::Now() - askedAt_ < ASKS_AGAIN_AFTER) return isReachable_;
  askedFor_ = target, askedAt_ = Time::Now();
  return isReachable_ = CanReachTarget(target);
}

void CompanionWalking::WalkTo(Vec3 target) {
  const bool isOnItsWay = companionController->IsState({State::Walking}) && IsMoving();
  if (isOnItsWay && glm::distance(target, lastWalkPos) < STEP) return;
  lastWalkPos = target;
  if (isOnItsWay) return ChangeTarget(target);
  companionController->SetState(State::Walking);
  ForgetDirection();
  MoveToTarget(target);
}

void CompanionWalking::OnMoveTargetReached() {
  DisableAgent();
  companionController->OnTargetReached(true);
}

void CompanionWalking::Teleport(Object* target) {
  if (target) return TeleportTo(target->Position());
  if (const Object* follow = companionController->GetFollowTransform()) object().SetPosition(follow->Position() + posOffset);
}

void CompanionWalking::CancelMoving() {
  StopMovement(true);
  lastWalkPos = Vec3(0);  // it may be somewhere else when it sets out again
  // UpdateTarget adds the offset back, so the friend's own place becomes its target.
  companionController->SetWalkToPos(object().Position() - posOffset);
}

// --- how fast -----------------------------------------------------------------------------------

void CompanionWalking::UpdateSpeed() {
  const float way = Clamp01(GetDistance() / maxDistance);
  SetMoveSpeed(maxFollowSpeed * speedCurve.At(way));
  if (Agent()) Agent()->speed = moveSpeed;
  Animate(way);
  if (Agent()) engine::FitSteps(*companionController->animControl->GetSkeletonAnimation(), Agent()->Velocity());
}

void CompanionWalking::Animate(float way) {
  AnimationsController& look = *companionController->animControl;
  // way is at most 1, so a product of 1 or more means it never runs. A threshold of 0.05 with a
  // top speed of 10 lets it run beyond half of maxDistance.
  const bool run = runAnimThreshold * maxFollowSpeed < way;
  const char* name = run ? Base::RUN_ANIM : Base::WALK_ANIM;
  if (useAnimationTimeScaling) {
    look.SetEmptyAnimation(Base::MOVEMENT_TRACK);
    look.SetEmptyAnimation(Base::SPECIAL_TRACK);
  }
  switch (walkType) {
    case WalkType::Default: look.KeepLooping(name, 0); break;
    case WalkType::SeparateRunAnim:
      // While the clip between the two paces plays, the loop is held back, as it would cut that
      // clip short.
      if (run != usingRunAnim) ChangePace(run);
      else if (!changingRunAnim) look.KeepLooping(name, 0);
      break;
    case WalkType::ChangeAnimOnlyOnFinish:
      // Noted every frame but read by PlayNextCycle only when a clip has ended, so a change of
      // pace waits for the end of the cycle.
      nextAnim = name;
      if (const std::string now = look.GetCurrentAnimationName(); now != Base::RUN_ANIM && now != Base::WALK_ANIM)
        look.SetAnimation(name, 0).SetOnComplete(*this, [this](auto&) { PlayNextCycle(); });
      break;
  }
  const float size = std::abs(object().WorldScale().y);  // small legs go faster
  // At half size, a curve value of 0.2 gives (0.2 + 1) / 0.5 = 2.4.
  if (useAnimationTimeScaling && size > 0) look.SetCurrentTrackTimeScale((animScaleCurve.At(maxFollowSpeed / 100 * way) + 1) / size);
}

// usingRunAnim changes at the start and not at the end, so that Animate doesn't begin the same
// change again in the next frame.
void CompanionWalking::ChangePace(bool run) {
  changingRunAnim = true;
  usingRunAnim = run;
  companionController->animControl->SetAnimation(run ? Base::RUN_START_ANIM : Base::RUN_END_ANIM, 0)
      .SetOnInterrupt(*this, [this](auto&) { changingRunAnim = false; })
      .SetOnComplete(*this, [this, run](auto&) {
        changingRunAnim = false;
        companionController->animControl->SetAnimation(run ? Base::RUN_ANIM : Base::WALK_ANIM, 0).SetLoop();
      });
}

// One that hops changes between hops only.
void CompanionWalking::PlayNextCycle() {
  companionController->animControl->SetAnimation(nextAnim, 0, true).SetOnComplete(*this, [this](auto&) { PlayNextCycle(); });
}

}  // namespace Companion
