/*
 * Sorts out what a touch between the dog and the road does. On the dog, CollisionsHandler filters
 * by tag and by the state of the round, takes a life and starts a harmless time, which
 * OnPhysicsStep counts down and ends together with the blinking. Platform and TouchMotion work
 * from the other side and react to the dog's tag.
 */
#include "game/minigames/runner/collisions.h"

#include "game/minigames/runner/lessons.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/runner/player_stats_controller.h"

namespace MiniGames::Runner {

// A hole takes the dog before the hit makes it harmless.
REGISTER_COMPONENT(CollisionsHandler).Priority(5);
REGISTER_COMPONENT(Platform);
REGISTER_COMPONENT(TouchMotion);

bool IsDog(const engine::Collider2D& other) { return other.Tag() == "Dog"; }

void CollisionsHandler::OnTriggerEnter2D(engine::Collider2D& other) {
  const std::string& tag = other.Tag();
  if (playerIsInvincible || (tag != "Platform" && tag != "Obstacles" && tag != "GroundObstacles")) return;
  MovementController& dog = *MovementController::instance;
  // DisableShield stands last, so it is called only if nothing before it has already excused the
  // hit.
  if (dog.GetPause() || dog.GetGameOver() || dog.GetFinished() || dog.IsBoostEnabled() || dog.DisableShield()) return;
  RemoveLife();
  TutorialCollider::AfterFall(other.object());
  // A ground obstacle costs the heart and starts the blinking, but not the stop, sound and motion
  // below.
  if (tag == "GroundObstacles") return;
  dog.PauseAnimationsFor(1);
  dog.PlayEffect("VQ-obstacle-hit");
  AnimationsController& motions = *dog.animationsController;
  motions.SetAnimation("00loseLife", 0).SetLoop(false);
  // RemoveLife has already run, so 0 here means this hit took the last heart.
  if (PlayerStatsController::instance->pd.livesAmount == 0)
    motions.SetOnComplete(*this, [&motions](auto&) { motions.SetAnimation("00lose", 0).SetLoop(); });
}

void CollisionsHandler::RemoveLife() {
  PlayerStatsController::instance->RemoveLife();
  MovementController::instance->animationsController->SetAnimation("04blink", 4).SetLoop();
  DisableObstacles(HARMLESS_AFTER_HIT);
}

void CollisionsHandler::DisableObstacles(float duration) {
  playerIsInvincible = true;
  // Set, not added: with 1 second left, a call with 3 leaves 3, not 4.
  harmlessLeft_ = duration;
}

void CollisionsHandler::OnPhysicsStep() {
  if (!playerIsInvincible || MovementController::instance->GetPause()) return;
  harmlessLeft_ -= Time::kPhysicsStep;
  if (harmlessLeft_ > 0) return;
  playerIsInvincible = false;
  MovementController::instance->animationsController->StopAnimationOnTrack(4);
  MovementController::instance->animationsController->SetToSetupPose();
}

void Platform::OnTriggerEnter2D(engine::Collider2D& other) {
  if (IsDog(other) && col) col->SetEnabled(false);
}

void TouchMotion::OnTriggerEnter2D(engine::Collider2D& other) {
  if (!IsDog(other) || !skeleton) return;
  skeleton->State().Set(0, touched, false);
  skeleton->State().Queue(0, idle, true);
}

}  // namespace MiniGames::Runner
