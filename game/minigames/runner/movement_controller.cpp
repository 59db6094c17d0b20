/*
 * Moves the runner through a level in fixed steps: OnPhysicsStep counts down the timers, looks for
 * the finish, moves the speed along its ramp and gives the body a velocity that keeps it on the
 * road. Jumps, ducking and contacts leave flags, counters and timers behind, which later steps
 * read. Pause, game over and a drop cut the step short at different points, so the order of its
 * checks matters. OnFirstRun has to come before all this, as it fetches the body and takes the
 * height of the road from where the object stands.
 */
#include "game/minigames/runner/movement_controller.h"

#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/lessons.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/player_stats_controller.h"

namespace MiniGames::Runner {

REGISTER_COMPONENT(MovementController)
    .Operation("PauseGame", &MovementController::PauseGame)
    .Operation("UnpauseGame", &MovementController::UnpauseGame)
    .Operation("SetGamePause", &MovementController::SetGamePause);

// --- the start ------------------------------------------------------------------------------------

void MovementController::OnFirstRun() {
  rb_ = Get<engine::Body2D>();
  initialPos_ = object().Position();
  startingY_ = initialPos_.y;
  // The run begins at full target speed. No ramp is under way, since speedDuration_ is still 0.
  currentSpeed_ = speedTo_ = TargetSpeed();
  distanceTravelled = LevelGenerator::instance->GetCurrentLevelInfo().range.x;
  ShowDistance();
  SetGamePause(true);
  // The pause above has stopped the countdown as well. It must run again, because
  // SetGamePause(false) lets the round go only once it is finished.
  if (CountdownController::instance) CountdownController::instance->SetCountdownPause(false);
}

void MovementController::ShowDistance() {
  const int distance = static_cast<int>(distanceTravelled + startingDistance_);
  // The text is set only when the whole number changes; shownDistance_ begins at -1, so even 0 is
  // written once.
  if (std::exchange(shownDistance_, distance) == distance || !distanceText) return;
  distanceText->Set(Format("{0}m", distance));
}

// --- speed ----------------------------------------------------------------------------------------

float MovementController::TargetSpeed() const {
  // With the default speeds a modifier of 0.5 gives 6.75, and the rocket adds its 5 on top for
  // 11.75, however hard the zone is.
  return boostModifier_ + Lerp(movementSpeed.x, movementSpeed.y, LevelGenerator::instance->GetCurrentIntensityZone().speedModifier);
}

// Behind the finish it only rolls out.
void MovementController::UpdateSpeed(float duration) {
  if (finished_) return;
  // A new ramp starts from the speed of this moment, so one that interrupts another causes no
  // jerk.
  speedFrom_ = currentSpeed_;
  speedTo_ = TargetSpeed();
  speedTime_ = 0;
  speedDuration_ = duration;
}

void MovementController::AdvanceSpeed(float seconds) {
  if (speedTime_ >= speedDuration_) return;
  speedTime_ += seconds;
  // The last step may run past the duration; the clamp makes it end exactly on speedTo_. From 6 to
  // 11 in 0.2 s, it is 8.5 after 0.1 s.
  currentSpeed_ = Lerp(speedFrom_, speedTo_, Clamp01(speedTime_ / speedDuration_));
}

// --- a step of the run ----------------------------------------------------------------------------

void MovementController::OnPhysicsStep() {
  constexpr float step = Time::kPhysicsStep;
  // The timers below don't run in a pause, so rocket, bubble and drop keep the seconds they had
  // left.
  if (gamePaused_) {
    if (!rb_->IsSleeping()) rb_->Sleep();
    return;
  }
  // Comes before the check for game over, so that a dog that lost its last heart in a drop still
  // climbs out.
  AdvanceTimers(step);
  if (gameOver_ || dropping_) return Rest();
  CheckFinish();
  AdvanceSpeed(step);
  // Whoever rolls out in the air goes on running until Land() has set the jumps to 0, and only
  // then is the level finished.
  if (HasRolledOut() && jumpsCount_ == 0) return PlayerStatsController::instance->FinishLevel();
  Run();
}

void MovementController::Run() {
  Measure();
  timeSinceInput_ += Time::kPhysicsStep;
  timeSinceCrouchingStarted_ = crouching_ ? timeSinceCrouchingStarted_ + Time::kPhysicsStep : 0;
  // Right after a jump the dog is still at road height. Without the delay this would count as
  // landing, give the jumps back and allow a third.
  if (timeSinceInput_ >= DELAY_AFTER_INPUT && object().Position().y <= startingY_ + 0.001f) Land();
  rb_->SetVelocity(OnRoad({currentSpeed_, rb_->Velocity().y}));
}

void MovementController::Measure() {
  const float way = glm::distance(Vec2(object().Position()), initialPos_);
  distanceTravelled = LevelGenerator::instance->GetCurrentLevelInfo().range.x + std::floor(way);
  PlayerStatsController::instance->pd.maxDistance = static_cast<int>(distanceTravelled);
}

// It stands, or hops out of what it fell into. Nothing touches it meanwhile; the touch that began it has been told to everybody by now.
void MovementController::Rest() {
  SetColliders(false, false);
  const Vec2 velocity = rb_->Velocity();
  rb_->SetVelocity(OnRoad({hopLeft_ > 0 ? velocity.x : 0, velocity.y}));
}

// The upward speed with which the next step ends on the road at the lowest.
Vec2 MovementController::OnRoad(Vec2 velocity) {
  constexpr float step = Time::kPhysicsStep;
  const float y = object().Position().y;
  if (y < startingY_ - 0.001f) object().SetPosition({object().Position().x, startingY_, 0});
  const float pull = -engine::Physics2D::Gravity().y * rb_->gravityScale * step;
  const float least = (startingY_ - std::max(y, startingY_)) / step + pull;
  return {velocity.x, std::max(velocity.y, least)};
}

void MovementController::Land() {
  // Runs in every step on the road, so the sound hangs on its own flag, which a jump or a platform
  // clears.
  jumpsCount_ = shownJump_ = 0;
  if (!std::exchange(landSoundPlayed_, true)) PlayEffect("VQ-skateboard-land");
}

void MovementController::OnContactBegin2D(const engine::Contact2D& contact) {
  // Touching a platform while rising, or just after the jump began, is no landing and must not
  // give the jumps back.
  if (!contact.other || contact.other->Tag() != "Platform" || rb_->Velocity().y > 0.5f || timeSinceInput_ < DELAY_AFTER_INPUT) return;
  landSoundPlayed_ = false;
  Land();
}

void MovementController::CheckFinish() {
  if (finished_ || distanceTravelled < LevelGenerator::instance->GetCurrentLevelInfo().range.y) return;
  PlayEffect("VQ-runner-fireworks");
  if (finishParticles) finishParticles->SetActive(true);
  finished_ = true;
  // The ramp is set by hand, as UpdateSpeed() refuses once finished_ is true and would aim at the
  // zone's speed. At 8 units a second the dog is down to 4 after 0.65 s.
  speedFrom_ = currentSpeed_;
  speedTo_ = speedTime_ = 0;
  speedDuration_ = FINISH_DURATION;
}

// What ends by itself, in the order in which it may end in the same step.
void MovementController::AdvanceTimers(float seconds) {
  // True only in the one step in which the time runs out; a timer at or below 0 rests until it is
  // set again.
  const auto isOver = [seconds](float& left) {
    if (left <= 0) return false;
    left -= seconds;
    return left <= 0;
  };
  isOver(animationsPausedLeft_);
  if (isOver(crouchLeft_)) SetCrouch(false);
  if (isOver(boostLeft_)) EndBoost();
  if (isOver(shieldLeft_)) FadeShield();
  if (isOver(shieldEndLeft_)) {
    shieldEnabled_ = false;
    animationsController->StopAnimationOnTrack(2);
    animationsController->SetToSetupPose();
  }
  if (isOver(dropLeft_)) ClimbOut();
  else if (isOver(hopLeft_)) {
    dropping_ = false;
    if (!gameOver_) SetColliders(true, false);
  }
}

// --- the player's two buttons ---------------------------------------------------------------------

void MovementController::Jump() {
  // Standing up comes first, or a ducking dog would be turned away by the check for crouching_
  // below.
  SetCrouch(false);
  if (jumpsCount_ > 1 || dropping_ || crouching_ || gameOver_ || gamePaused_ || HasRolledOut()) return;
  if (jumpsCount_ > 0 && timeSinceInput_ == 0) return;  // two fingers at once are one jump, not one twice as strong
  timeSinceInput_ = 0;
  // The upward speed starts from 0, so the second jump is as strong while falling as while rising.
  rb_->SetVelocity({currentSpeed_, 0});
  rb_->AddForce({0, jumpForce});
  PlayEffect(jumpsCount_ == 0 ? "VQ-jump01" : "VQ-jump02");
  landSoundPlayed_ = false;
  ++jumpsCount_;
}

void MovementController::SetCrouch(bool state) {
  crouchLeft_ = 0;
  if ((dropping_ && state) || gameOver_ || gamePaused_) return;
  if (state && !crouching_) PlayEffect("VQ-crouch");
  timeSinceCrouchingStarted_ = 0;  // who ducks again under the next lantern stays down as long as the first time
  crouching_ = state;
  // During a drop the colliders stay off; the end of the hop switches them on.
  if (!dropping_) SetColliders(!state, state);
}

void MovementController::StopCrouchIn(float seconds) {
  // Ducked for 0.2 s and asked for 0.5, it stays down for 0.3 more. If that time has already
  // passed, 0.001 ends it in the next step, as 0 would mean that nothing is waiting.
  if (crouching_) crouchLeft_ = std::max(0.001f, seconds - timeSinceCrouchingStarted_);
}

void MovementController::SetColliders(bool full, bool body) {
  fullCol->SetEnabled(full);
  bodyCol->SetEnabled(body);
}
void MovementController::EnableCollider() { SetColliders(true, false); }

// --- pause and game over --------------------------------------------------------------------------

void MovementController::SetGamePause(bool pause) {
  if (pause) {
    // A second pause in a row must not overwrite the stored velocity with that of a sleeping body.
    if (!std::exchange(gamePaused_, true)) velocityBeforePause_ = rb_->Velocity();
    rb_->Sleep();
    StopRideSound();
    PauseLoops(true);
    animationsController->PauseAnimations();
    if (auto* little = FriendOnWheels()) little->PauseAnimations();
  } else {
    // Before the countdown is over gamePaused_ stays set, though motions and loops already go on.
    if (!CountdownController::instance || CountdownController::instance->GetCountdownFinished()) {
      if (std::exchange(gamePaused_, false)) rb_->SetVelocity(velocityBeforePause_);
    }
    PauseLoops(false);
    animationsController->UnpauseAnimations();
    if (auto* little = FriendOnWheels()) little->UnpauseAnimations();
    if (pausePanel) pausePanel->SetActive(false);
  }
  if (CountdownController::instance) CountdownController::instance->SetCountdownPause(pause);
}

void MovementController::PauseGame() {
  if (gameOver_ || finished_) return;
  SetGamePause(true);
  if (pausePanel) pausePanel->SetActive(true);
}

// A lesson that waited before the pause waits on.
void MovementController::UnpauseGame() {
  if (TutorialController::instance && TutorialController::instance->IsWaiting()) {
    if (pausePanel) pausePanel->SetActive(false);
  } else {
    SetGamePause(false);
  }
}

void MovementController::SetGameOver(bool state) {
  gameOver_ = state;
  if (!state) return;
  crouching_ = false;
  StopRideSound();
  // A dog hit while rising at 4 stops and drops from there; one falling at -3 keeps falling. In a
  // drop the velocity is left alone, since the hop out still needs it.
  if (!dropping_) rb_->SetVelocity({0, std::min(0.0f, rb_->Velocity().y)});
  SetColliders(false, false);
}

}  // namespace MiniGames::Runner
