/*
 * Moves a friend through the air towards its controller's follow point, a little each frame.
 * OnFrame does so only while the controller is idling or walking. UpdatePosition may turn idling
 * into walking, and once the friend is close to the point, OnFrame reports the arrival to the
 * controller.
 */
#include "game/sanctuary/companions/companion_flying.h"

namespace Companion {

REGISTER_COMPONENT(CompanionFlying);

using Base = CompanionControllerBase;
using State = PetTypes::State;
using Rotation = PetTypes::Rotation;

namespace {
// A share of maxDistance, not a length: with a maxDistance of 10 it means 0.1 units.
constexpr float kArrived = 0.01f;
}

void CompanionFlying::OnCreated() {
  if (companionController) companionController->SetMoveController(*this);
}

void CompanionFlying::OnFrame() {
  if (!companionController || !companionController->GetFollowTransform()) return;
  if (companionController->IsState({State::Idling, State::Walking})) UpdatePosition();
  if (companionController->IsState({State::Walking}) && PartOfWay(companionController->GetFollowTransform()->Position()) < kArrived)
    companionController->OnTargetReached(true);
}

float CompanionFlying::PartOfWay(Vec3 target) const { return Clamp01(glm::distance(object().Position(), target) / maxDistance); }

void CompanionFlying::UpdatePosition() {
  const float seconds = companionController->useUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
  if (companionController->useUnscaledTime) companionController->animControl->UpdateSkeleton(seconds);
  const Vec3 target = companionController->GetFollowTransform()->Position() + posOffset, own = object().Position();
  const Rotation facing = own.x > target.x ? Rotation::Left : Rotation::Right;
  sinceTurn_ += seconds;
  // Near the target the side may change from frame to frame, so more than TURN_MIN_TIME must pass
  // between turns.
  if (moveDir != facing && sinceTurn_ > TURN_MIN_TIME) companionController->SetRotation(moveDir = facing), sinceTurn_ = 0;
  if (companionController->UsesTeleport()) return companionController->TeleportToPet(false);
  const float way = PartOfWay(target);
  if (way > moveAnimThreshold) {
    companionController->SetState(State::Walking);
    AnimationsController& look = *companionController->animControl;
    look.SetEmptyAnimation(Base::MOVEMENT_TRACK);
    look.SetEmptyAnimation(Base::SPECIAL_TRACK);
    look.KeepLooping(Base::FLY_ANIM, 0);
    // Halfway, with the default values, (0.5 - 0.15) / 0.85 * 0.5 + 1 gives about 1.2.
    look.SetCurrentTrackTimeScale((way - moveAnimThreshold) / (1 - moveAnimThreshold) * moveAnimSpeedMult + 1);
  }
  // Below the threshold it moves too. A step that would overshoot lands on the target, which also
  // keeps a distance of zero out of the division.
  const float step = maxFollowSpeed * speedCurve.At(way) * seconds, distance = glm::distance(own, target);
  object().SetPosition(distance <= step ? target : own + (target - own) * (step / distance));
}

void CompanionFlying::Teleport(Object* target) {
  if (!target) target = companionController->GetFollowTransform();
  if (target) object().SetPosition(target->Position() + posOffset);
}
// UpdatePosition adds posOffset again, so it is taken off here to make the friend's own place the
// target.
void CompanionFlying::CancelMoving() { companionController->SetWalkToPos(object().Position() - posOffset); }

}  // namespace Companion
