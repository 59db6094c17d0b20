/*
 * Lets a pet walk up to a ball and kick it, and lets a portal move the ball. GetWalkPosition picks
 * the side to stand on, Course checks the distance and plays the animation, and the animation's
 * kick event calls Kick, which pushes the ball away from the pet. The scale methods serve the
 * portal and share initialScale_.
 */
#include "game/room/toys/ball_controller.h"

#include "game/core/branches.h"
#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/log.h"
#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(BallController);

void BallController::OnCreated() {
  Activity::OnCreated();
  // Recorded before ScaleIn or ScaleOut can change it, as ScaleIn and ResetScale return to this
  // size.
  initialScale_ = object().LocalScale();
  ActiveBranch::onDecorEnter.Add(*this, [this] { throwableObject->StopMovement(); });
}

bool BallController::CanPetBeAssigned() { return Activity::CanPetBeAssigned() && !throwableObject->IsNotAvailable(); }

void BallController::AssignPetToAction(PetBehaviour& pet) {
  Activity::AssignPetToAction(pet);
  pet.PrepareAgentForAction(0.13f, false);
}

Vec3 BallController::GetWalkPosition(PetBehaviour& pet, bool assign) {
  if (assign) AssignPetToAction(pet);
  const Vec3 at = object().Position();
  const bool isRight = pet.Position().x > at.x,
             atLeftEnd = at.x<xRangeToKick.x + NEAR_THE_END, atRightEnd = at.x> xRangeToKick.y - NEAR_THE_END;
  // The pet stays on its own side unless the ball is near that end of the range. A pet to the
  // right of a ball at the left end is sent to the ball's left, so that the kick drives it back
  // towards the middle. With assign false this just computes the place.
  const bool fromRight = isRight ? !atLeftEnd : atRightEnd;
  return {at.x + (fromRight ? offset : -offset), 0, at.z};
}

bool BallController::CanTrigger(const PetBehaviour* pet) const {
  const bool isPaused = GameManager::instance->IsGamePaused();
  // Kick sets curKickDelay, so the ball can't trigger again until that has run out.
  return !isPaused && pet && IsInRange() && throwableObject->curKickDelay <= 0;
}

// --- a kick -------------------------------------------------------------------------------------

Routine BallController::Course(PetBehaviour& pet) {
  if (!IsNearEnough(pet)) {
    CancelPetGoingToAction(&pet);
    co_return;
  }
  const auto& ball = pet.animNames.toys.ball;
  const bool isFirst = Random::Value() < 0.5f;
  objectDragController->DisableDrag();
  pet.SetRotationToLookAt(object().Position());
  // Registered before the animation starts. The done flag lets one kick through even if the event
  // comes twice.
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), [this, &pet, done = false](auto&, const engine::SkeletonEvent& event) mutable {
    if (event.name == "kick" && !std::exchange(done, true)) Kick(pet);
  });
  co_await Played(*pet.GetAnimControl(), isFirst ? ball.toyBall1 : ball.toyBall2);
  // Drag stays off until the animation has finished, so the ball can't be dragged away before the
  // kick.
  objectDragController->EnableDrag();
  Leave(pet);
}

// The ball may have rolled on while the pet was on its way.
bool BallController::IsNearEnough(PetBehaviour& pet) {
  const float away = glm::distance(pet.Position(), GetWalkPosition(pet, false)), height = std::abs(object().Position().y);
  // A pet 1.2 from its place passes the first test, but with the ball at a height of 1.4 the
  // second fails and the kick is called off.
  if (away < 1.5f && height < 1) return true;
  Log::MessageFormat(LogArea::Default, "[{0}] Cannot handle {1}, distance too big: zx = {2} | y = {3}", Name(),
                     EnumName(pet.GetCurrentState()), away, height, Colors::red);
  return false;
}

void BallController::Kick(PetBehaviour& pet) {
  const float away = pet.Position().x > object().Position().x ? -1 : 1;
  throwableObject->PreparePlacementParamsForKick();
  throwableObject->curKickDelay = kickDelay;
  // With a kickForce of 3 and the pet on the right, the force is (-6, 6, 0): up and to the left.
  if (auto* body = Get<engine::Body>()) body->AddForce(Vec3(away, 1, 0) * 2.0f * kickForce);
}

// --- portals ------------------------------------------------------------------------------------

bool BallController::CanBeMovedWithPortal(PetBehaviour& pet, Vec3 target) {
  const auto isFloor = [](Vec3 place) {
    // Height is set to 0 for the test, so it asks about the floor below the place. Without a nav
    // mesh the answer is no, and the portal falls back to its mini ball.
    return NavMeshController::instance && NavMeshController::instance->FindPositionWithinNavmesh({place.x, 0, place.z}, 1).first;
  };
  return CanPetBeAssigned() && PosIsInKickRange(target) && target.z >= throwableObject->zClampMin &&
         target.z <= throwableObject->zClampMax && isFloor(GetWalkPosition(pet, false)) && isFloor(target);
}

void BallController::ScaleIn(float duration) {
  // An older scale tween would otherwise go on and work against the new one.
  Tweens::Cancel(object());
  object().SetLocalScale({0, 0, 0});
  Tweens::Scale(object(), initialScale_, duration);
}
void BallController::ScaleOut(float duration) {
  Tweens::Cancel(object());
  Tweens::Scale(object(), {0, 0, 0}, duration);
}
void BallController::ResetScale() {
  Tweens::Cancel(object());
  object().SetLocalScale(initialScale_);
}
