/*
 * Takes one ball through its life. Until Throw it only shows a picture; Throw hands it to the
 * physics and to LevelManager's list, and from then on the physics step limits its speed while the
 * frame step watches for the end. Leave then takes it off the list and destroys it. The flag
 * thrown_ guards these steps, and the body's kinematic state tells a held ball from a moving one.
 */
#include "game/minigames/bubble_shooter/ball.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/power_up_spawner.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(Ball);

void Ball::OnCreated() {
  body_ = Get<engine::Body2D>();
  collider_ = Get<engine::Collider2D>();
  initialGravityScale_ = body_->gravityScale;
  Wear(ballMaterial);
  if (yarn && !colours.empty()) yarn->sprite = Random::Pick(colours);
}

void Ball::Wear(const Material& material) {
  collider_->bounce = material.bounce;
  collider_->friction = material.friction;
}

void Ball::Appear() {
  Object& looks = visualAnimator->object();
  looks.SetLocalScale(Vec3(0.2f));
  Tweens::Scale(looks, Vec3(1), 0.25f).SetEase(Ease::OutBack);
}
void Ball::ShowAt(Vec3 place) { visualAnimator->object().SetPosition(place); }

// --- thrown ---------------------------------------------------------------------------------------

// The solver adds a step's gravity before it moves the ball. Half a step given back at the start keeps the flight exactly on the
// curve that the dotted line shows.
void Ball::Throw(Object* parent) {
  // LevelManager deactivates the waiting ball once the goals are met, so a throw that comes after
  // that does nothing here.
  if (thrown_ || !object().IsActiveInHierarchy()) return;
  thrown_ = true;
  if (PowerUpSpawner::instance) PowerUpSpawner::instance->OnBallThrown();
  object().SetParent(parent);
  // Read after the change of parent, because a local scale depends on the parent. GrowBig
  // multiplies this value and ShrinkBack returns to it.
  initialScale_ = object().LocalScale();
  // The picture may have been shifted to the paw by ShowAt; it slides back onto the body while the
  // ball is already flying.
  Tweens::MoveLocal(visualAnimator->object(), Vec3(0), 0.1f);
  collider_->SetEnabled(true);
  body_->SetKinematic(false);
  // Multiplying by the mass makes the start of the flight the same however heavy the ball is.
  body_->Push(throwForce_ * body_->mass);
  const Vec2 gravity = engine::Physics2D::Gravity() * body_->gravityScale;
  body_->SetVelocity(body_->Velocity() - gravity * (Time::kPhysicsStep / 2));
  body_->SetSpin(throwForce_.x > 0 ? -200.0f : 200.0f);
  LevelManager::instance->AddBallToList(*this);
}

void Ball::OnPhysicsStep() {
  if (!thrown_) return;
  const Vec2 velocity = body_->Velocity();
  // Both parts shrink by the same factor, so the direction stays: at a speed of 50 and a limit of
  // 25 the velocity is halved.
  if (const float speed = glm::length(velocity); speed > maxVelocity) body_->SetVelocity(velocity * (maxVelocity / speed));
}

void Ball::OnFrame() {
  if (!thrown_ || body_->kinematic) return;
  const bool rests = glm::length(body_->Velocity()) < 0.05f;
  // One faster frame sets the time back to zero, so a ball that is slow for a moment at the top of
  // its curve stays in play.
  restTime_ = rests ? restTime_ + Time::Delta() : 0;
  if (object().Position().y < LOWEST || restTime_ > LONGEST_REST) Leave();
}

void Ball::Leave() {
  thrown_ = false;
  // The power-up comes before the removal, since the removal checks the game status and may end
  // the level.
  if (combo_ >= COMBO_FOR_POWER_UP && PowerUpSpawner::instance) PowerUpSpawner::instance->SpawnBigBallPowerUp();
  LevelManager::instance->RemoveBallFromList(*this);
  object().Destroy();
}

void Ball::OnContactBegin2D(const engine::Contact2D&) {
  visualAnimator->PerformTween(0);
  static std::int64_t heardIn = -1;  // several balls that hit in one frame sound as one
  if (std::exchange(heardIn, Time::Frame()) != Time::Frame()) Sounds::SoundsController::PlayShot("BallHit");
  HapticFeedbackController::Pulse(isBigBall_ ? HapticDuration::Medium : HapticDuration::Light);
}

void Ball::PlayPop() {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!sounds || !pops) return;
  // Combo 1 plays at pitch 1, combo 3 at 1.16, and from combo 10 on it stays at 1.72.
  pops->pitch = 1 + 0.08f * static_cast<float>(std::min(combo_, 10) - 1);
  sounds->PlayRandom("VQ-match2-tile-pop", false, pops.get(), 0.3f, false);
}

// --- the big ball ---------------------------------------------------------------------------------

void Ball::OnTriggerEnter2D(engine::Collider2D& other) {
  if (!thrown_ || other.Tag() != PowerUpSpawner::TAG || !PowerUpSpawner::instance) return;
  if (PowerUpSpawner::instance->Take(other.object())) GrowBig();
}

void Ball::GrowBig() {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot("VQ-powerup-shield", 0.3f);
  isBigBall_ = true;
  if (picture) picture->SetActive(false);
  if (bigPicture) bigPicture->SetActive(true);
  body_->gravityScale = 1;
  Wear(bigBallMaterial);
  Tweens::Scale(object(), initialScale_ * bigBallScaleModifier, 0.2f).SetEase(Ease::InBounce);
  Tweens::Call(*this, bigBallDuration, [this] { ShrinkBack(); });
}
void Ball::ShrinkBack() {
  isBigBall_ = false;
  body_->gravityScale = initialGravityScale_;
  Wear(ballMaterial);
  // The grip and gravity of the small ball are back at once, but the big picture stays until the
  // shrinking is over.
  Tweens::Scale(object(), initialScale_, 0.2f).SetEase(Ease::InBounce).OnComplete([this] {
    if (picture) picture->SetActive(true);
    if (bigPicture) bigPicture->SetActive(false);
  });
}

// --- pause ----------------------------------------------------------------------------------------

void Ball::Pause() {
  // A ball that is held already keeps the velocities saved by the first pause.
  if (body_->kinematic) return;
  prevVelocity_ = body_->Velocity();
  prevAngularVelocity_ = body_->Spin();
  body_->SetKinematic(true);
  Tweens::Pause(object());
}
void Ball::Unpause() {
  // Without the check of thrown_ a ball still waiting in the paw would be let go and fall.
  if (!thrown_ || !body_->kinematic) return;
  body_->SetKinematic(false);
  body_->SetVelocity(prevVelocity_);
  body_->SetSpin(prevAngularVelocity_);
  Tweens::Resume(object());
}

}  // namespace MiniGames::BubbleShooter
