/*
 * Moves a platform between the level's bounds on each physics step until something stops it, then
 * reacts to the pet's touch, landing and departure. Initialize has to come before the first run,
 * since OnFirstRun picks a target only for a platform that is already set to move. The protected
 * flags steer everything: shouldMove_ gates the gliding, while wasTouched_ and wasJumped_ let
 * one-time effects happen once. Subclasses change the motion by overriding Move and
 * SetFirstMoveTarget, and share Glide for the single step.
 */
#include "game/minigames/jumper/platform_base.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/jumper/collectable.h"
#include "game/minigames/jumper/level_generator.h"

namespace Jumper {

REGISTER_COMPONENT(PlatformBase);

void PlatformBase::OnCreated() {
  if (particleGO) particleGO->SetActive(false);
  // Measured once, here. Without a collider it stays 0, and then no landing counts as one in the
  // middle.
  width_ = col ? col->Bounds().Size().x : 0;
}

void PlatformBase::OnFirstRun() {
  if (shouldMove_) SetFirstMoveTarget();
}

void PlatformBase::OnPhysicsStep() {
  if (shouldMove_) Move(Time::kPhysicsStep);
}

void PlatformBase::Initialize(bool isBase, Environment environment) {
  isBase_ = isBase, shouldMove_ = !isBase;
  environment_ = environment;
  if (!animControl) return;
  // The skeleton is swapped before skin and animation are set, because both are looked up by name
  // in the skeleton in use.
  engine::WorldSkeleton& look = *animControl->GetSkeletonAnimation();
  if (isBase && !baseSkeleton.empty()) look.skeleton = Asset<engine::SkeletonData>(baseSkeleton);
  animControl->SetSkin(SkinName());
  animControl->SetAnimation(idleAnimation, 0).SetLoop();
}

std::string PlatformBase::SkinName() const {
  std::string name = EnumName(environment_);
  name[0] = static_cast<char>(std::tolower(name[0]));
  return name;
}

// --- gliding --------------------------------------------------------------------------------------

float PlatformBase::Speed() const { return LevelGenerator::instance->platformMovementSpeed * speedMult_; }

void PlatformBase::SetFirstMoveTarget() {
  target_ = Random::Range(0, 2) == 1 ? LevelGenerator::instance->rightBound : LevelGenerator::instance->leftBound;
}

void PlatformBase::Move(float seconds) {
  const LevelGenerator& level = *LevelGenerator::instance;
  // The exact comparison works because target_ is a plain copy of a bound. A target that isn't the
  // left bound, such as the initial 0, is followed by the left one.
  if (Glide(target_, Speed(), seconds)) target_ = target_ == level.leftBound ? level.rightBound : level.leftBound;
}

// Arrival is checked before moving, so it is reported on a step after the last move. At speed 2, a
// step of 0.02 s covers at most 0.04 units.
bool PlatformBase::Glide(float toX, float speed, float seconds) {
  const Vec3 at = object().Position();
  if (std::abs(toX - at.x) < 0.001f) return true;
  rb->MoveTo({engine::MoveTowards(at.x, toX, speed * seconds), at.y});
  return false;
}

// --- the pet --------------------------------------------------------------------------------------

void PlatformBase::OnPlatformTouched() {
  // Only the first touch counts, so the generator hears of this platform once. Setting wasTouched_
  // also ends a running Shake.
  if (std::exchange(wasTouched_, true)) return;
  shouldMove_ = false;
  LevelGenerator::instance->UpdateRow(*this);
}

void PlatformBase::OnPlatformJumped(Vec2 jumpPoint) {
  Land();
  // The exchange stands first, so a base is marked as jumped on too, though it never sparkles.
  if (std::exchange(wasJumped_, true) || isBase_) return;
  // With a width of 2, the middle reaches 0.15 * 2 = 0.3 units to each side of the centre.
  if (std::abs(jumpPoint.x - object().Position().x) >= CENTER * width_) return;
  if (particleGO) particleGO->SetActive(true);
  Sounds::SoundsController::PlayShot("VQ-bath-star-pop");
  HapticFeedbackController::Pulse(HapticDuration::Medium);
}

void PlatformBase::Land() {
  if (!animControl || !animControl->AnimationExists(landAnimation)) return;
  animControl->SetAnimation(landAnimation, 0).SetOnComplete(*this, [this](auto&) {
    animControl->SetAnimation(idleAnimation, 0).SetLoop();
  });
}

// What one sees takes its leave by itself; the platform is gone at once.
void PlatformBase::DestroySelf() {
  // A second call ends here, so the farewell isn't started twice.
  if (!object().IsActive()) return;
  if (animControl && animControl->AnimationExists("vanish")) {
    Ref<Object> look = animControl->object();
    // Detached first, or switching off the platform would hide it as well. The callback belongs to
    // the look, which destroys itself when the animation is over.
    look->SetParent(nullptr);
    animControl->SetAnimation("vanish", 0).SetOnComplete(*look, [look](auto&) { look->Destroy(); });
  }
  object().SetActive(false);
}

bool PlatformBase::IsVisible() const { return animControl && animControl->GetSkeletonAnimation()->IsOnScreen(); }

// --- what it carries ------------------------------------------------------------------------------

void PlatformBase::SpawnCoin() {
  if (powerupSpawned_ || collectable_) return;
  collectable_ = engine::Templates::Make(coinCollectable, collectableSpawnPoint.get());
}

void PlatformBase::SpawnMagnetPowerup() {
  // A magnet takes the place of a coin in whatever order they are asked for: it removes one that
  // is there, and SpawnCoin makes none after it.
  if (std::exchange(powerupSpawned_, true)) return;
  engine::Templates::Make(magnetPowerup, collectableSpawnPoint.get());
  if (collectable_) collectable_->Destroy();
}

Collectable* PlatformBase::GetCollectable() const { return collectable_ ? collectable_->Get<Collectable>() : nullptr; }

void PlatformBase::StartShake() {
  shouldMove_ = false;
  // isShaking_ is never reset, so the routine starts at most once for a platform.
  if (!std::exchange(isShaking_, true)) StartRoutine(Shake());
}

Routine PlatformBase::Shake() {
  // Swings the look alone, so body and collider stay where they are. A touch ends it, and so does
  // SetMoveState(true).
  for (float side = 1; !shouldMove_ && !wasTouched_; side = -side) {
    Tweens::MoveLocalX(animControl->object(), 0.023f * side, 0.125f);
    co_await Seconds(0.125f);
  }
}

}  // namespace Jumper
