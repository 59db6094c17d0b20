// What happens to the dog on its way: the rocket, the bubble, and a fall into a puddle.
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/movement_controller.h"

namespace MiniGames::Runner {

// --- the rocket -----------------------------------------------------------------------------------

void MovementController::SetBoost() {
  animationsController->SetAnimation("01speedBoost01", 1).PlaySound(false).SetOnComplete(*this, [this](auto&) {
    // The loop is started from the end of the opening motion and brings the sound that the opening
    // leaves out.
    animationsController->SetAnimation("01speedBoost02", 1).SetLoop().PlaySound(true);
  });
  if (companion_) companion_->EnableHat("Boost");
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce("VQ-powerup-speed-rocket", true, loopsAudioSource.get());
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  boostEnabled_ = true;
  // Has to be set before UpdateSpeed(), which reads it through TargetSpeed().
  boostModifier_ = BOOST_SPEED;
  // A second rocket starts the time afresh and doesn't add to what was left.
  boostLeft_ = speedBoostDuration;
  UpdateSpeed(0.2f);
  // Lasts beyond the flight by the closing motion: 5 + 1.5 = 6.5 s with the default duration.
  CollisionsHandler::instance->DisableObstacles(speedBoostDuration + BOOST_END);
}

void MovementController::EndBoost() {
  StopMotionSound(1);
  animationsController->SetAnimation("01speedBoost03", 1).SetDuration(BOOST_END).SetOnComplete(*this, [this](auto&) {
    // Clearing the track and returning to the setup pose take away what the rocket's motions left
    // on the skeleton.
    animationsController->StopAnimationOnTrack(1);
    animationsController->SetToSetupPose();
    if (companion_) companion_->DisableHat();
  });
  boostEnabled_ = false;
  boostModifier_ = 0;
  UpdateSpeed(0.2f);
}

// --- the bubble -----------------------------------------------------------------------------------

void MovementController::SetShield() {
  shieldEnabled_ = true;
  shieldLeft_ = shieldDuration;
  // A new bubble taken while the old one fades must stop that fade, or its end would switch the
  // new one off.
  shieldEndLeft_ = 0;
  animationsController->SetAnimation("02shieldBoost01", 2).PlaySound(false).SetOnComplete(*this, [this](auto&) {
    animationsController->SetAnimation("02shieldBoost02", 2).SetLoop().PlaySound(true);
  });
  if (companion_) {
    AnimationsController& little = *companion_->animControl;
    little.SetAnimation("05shieldBoost1", 5).SetOnComplete(*this, [&little](auto&) { little.SetAnimation("05shieldBoost2", 5).SetLoop(); });
  }
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
}

// It takes the first hit, and everything in the seconds in which it grows thin.
bool MovementController::DisableShield() {
  if (!shieldEnabled_) return false;
  // The first hit starts the fade, and a hit during it doesn't lengthen it. shieldEnabled_ stays
  // true until AdvanceTimers() clears it after those 2 s, so hits are taken until then.
  if (shieldEndLeft_ <= 0) FadeShield();
  return true;
}

void MovementController::FadeShield() {
  StopMotionSound(2);
  // After a hit there may be time left on the bubble; if it ran on, it would start a second fade.
  shieldLeft_ = 0;
  shieldEndLeft_ = SHIELD_END;
  animationsController->SetAnimation("02shieldBoost03", 2).SetDuration(SHIELD_END);
  if (companion_) companion_->animControl->SetAnimation("05shieldBoost3", 5).SetDuration(SHIELD_END);
}

// --- a fall ---------------------------------------------------------------------------------------

void MovementController::PerformDrop(float obstacleBounds, bool playSplash) {
  // The bubble is asked last because asking uses it up. A dog already in a drop or invincible
  // keeps it.
  if (dropping_ || CollisionsHandler::instance->playerIsInvincible || DisableShield()) return;
  dropping_ = true;
  splashes_ = playSplash;
  dropLeft_ = DROP_DURATION;
  hopFrom_ = object().Position().x;
  // The hop ends 2 units beyond the obstacle's bounds: from x = 40 with bounds of 3 it goes to 45.
  hopTo_ = hopFrom_ + obstacleBounds + 2;
  crouching_ = false;
  jumpsCount_ = shownJump_ = 0;
  StopRideSound();
  animationsController->SetAnimation(playSplash ? "00waterSplash" : "00lose", 0).PlaySound(false);
  // Without a splash the road itself is lowered by DROP_DEPTH, so the dog sinks in and OnRoad()
  // holds it there. ClimbOut() must add the same amount again.
  if (playSplash) PlayEffect("VQ-obstacle-water");
  else startingY_ -= DROP_DEPTH;
}

// Out of it in one hop, and on.
void MovementController::ClimbOut() {
  if (!splashes_) {
    startingY_ += DROP_DEPTH;
    PlayEffect("VQ-obstacle-hit");
  }
  hopLeft_ = HOP_DURATION;
  const float pull = -engine::Physics2D::Gravity().y * rb_->gravityScale, y = object().Position().y;
  // The body has to be back at road height before the hop, as it may still be down in the hole.
  object().SetPosition({object().Position().x, std::max(y, startingY_), 0});
  // Thrown upwards at half of pull times duration, it is back at its starting height just when the
  // hop ends. Over 5 units in 0.3 s it moves forward at about 16.7.
  rb_->SetVelocity({(hopTo_ - hopFrom_) / HOP_DURATION, pull * HOP_DURATION / 2});
  // If the fall took the last heart, it hops out all the same but stays in the losing motion.
  animationsController->SetAnimation(gameOver_ ? "00lose" : "00jump01", 0).SetLoop(gameOver_);
}

}  // namespace MiniGames::Runner
