/*
 * Runs the pet of the Jumper with its leaps, landings and falls. A press leads to Jump at once or
 * is queued, and OnPhysicsStep tries a queued one again. Contacts reach OnTouchedPlatform, which
 * opens a short time of grace for leaping; a contact from above goes on to OnLanded, which sends
 * the pet to the platform's middle. A fall below the last platform leads to DeployParachute, whose
 * gameOver_ holds off presses, contacts and idling until Respawn. Grace and queue are timed by
 * now_, a clock that advances with the physics steps.
 */
#include "game/minigames/jumper/bunny.h"

#include "game/core/log.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/jumper/collectable.h"
#include "game/minigames/jumper/jumper_pets_skin_controller.h"
#include "game/minigames/jumper/level_generator.h"
#include "game/minigames/jumper/level_manager.h"
#include "game/minigames/jumper/platforms.h"
#include "game/minigames/jumper/tutorial_manager.h"

namespace Jumper {

REGISTER_COMPONENT(Bunny);
REGISTER_COMPONENT(JumpControl);

void JumpControl::OnPointerDown(PointerEvent&) {
  if (bunny) bunny->OnJumpPressed();
}

void Bunny::OnFirstRun() {
  // Both are taken before anything changes them: the parachute lowers the gravity and Squash bends
  // the scale, and each returns to its value here.
  initialGravityScale_ = rb->gravityScale;
  lookScale_ = animController->object().LocalScale();
  SetIdleAnimation();
}

// --- time goes on ---------------------------------------------------------------------------------

void Bunny::OnPhysicsStep() {
  now_ += Time::kPhysicsStep;
  if (gameOver_) return;
  const float y = object().Position().y;
  // Needs a landing first, so a pet that has not stood anywhere yet cannot lose. The height to
  // beat is that of the last touched platform other than the goal.
  if (!LevelManager::instance->IsFlyModeEnabled() && landedPlatform_ && respawnPlatformReference_ &&
      y < respawnPlatformReference_->object().Position().y)
    return DeployParachute();
  if (shouldMoveToCenter_) Centre();
  TryQueuedJump();
}

void Bunny::Centre() {
  const float x = object().Position().x;
  // The band around the middle is 0.1 wide, so one step must cover less than that, or the pet
  // could run to and fro across it.
  if (std::abs(centerXTarget_ - x) < 0.05f) return StopHorizontalMovement(true);
  // The setting is multiplied by the step to make a velocity: with a step of 0.02 s, 100 would
  // mean 2 units a second.
  rb->SetVelocity({engine::Sign(centerXTarget_ - x) * moveToCenterSpeed * Time::kPhysicsStep, rb->Velocity().y});
}

void Bunny::OnFrame() {
  LeadFriend();
  if (gameOver_ || !shouldMoveToCenter_ || !isTouchingGround_) return;
  FlipTowards(centerXTarget_);
  if (animController->IsAnimationPlaying(0, RUN_ANIM)) return;
  animController->SetAnimation(RUN_ANIM, 0).SetLoop();
}

// The drawing looks to the left.
void Bunny::FlipTowards(float targetX) {
  const float yaw = object().Position().x >= targetX ? 0.0f : 180.0f;
  Object& look = animController->object();
  if (std::abs(look.LocalEuler().y - yaw) > 1) look.SetLocalEuler({0, yaw, 0});
}

void Bunny::StopHorizontalMovement(bool changeAnim) {
  rb->SetVelocity({0, rb->Velocity().y});
  shouldMoveToCenter_ = false;
  if (changeAnim) SetIdleAnimation();
}

void Bunny::SetIdleAnimation() {
  // A leap's animation can end after the fall has begun; its callback would then put idling in
  // place of the fall.
  if (gameOver_) return;
  animController->SetAnimation(IDLE_ANIM, 0).SetLoop();
  PlayCompanion("00idle", true);
}

// --- leaps ----------------------------------------------------------------------------------------

bool Bunny::TakeGraceTime() {
  // Grace is spent when it is found, so one contact gives one leap. With 0.1 s allowed and a
  // contact at 5.00, a press at 5.08 is in time and one at 5.12 is not.
  if (onCollisionTime_ <= now_ - allowJumpTimeAfterCollision) return false;
  onCollisionTime_ = NEVER;
  return true;
}

void Bunny::Press(bool checkJumpCondition) {
  if (!LevelManager::instance->InputAllowed || gameOver_) return;
  if (TutorialManager::instance) TutorialManager::instance->DisableHints();
  // TakeGraceTime must be asked first: a leap from the ground has to spend the grace too, or a
  // second press right after it would leap again in the air.
  if (checkJumpCondition && !TakeGraceTime() && !isTouchingGround_) {
    queuedJumpInput_ = true;
    queuedJumpInputTime_ = now_;
    return;
  }
  Jump();
}

void Bunny::TryQueuedJump() {
  // With a timer of 0.2 s, a press at 3.00 still leaps on a landing at 3.15, but not at 3.25. An
  // expired press stays flagged and is passed over until a leap clears it or a new press renews
  // its time.
  if (!queuedJumpInput_ || !LevelManager::instance->InputAllowed || queuedJumpInputTime_ <= now_ - queuedJumpInputTimer) return;
  if (!TakeGraceTime() && !isTouchingGround_) return;
  Log::Message(">>>>> Queued jump!", Colors::white);
  queuedJumpInput_ = false;
  // The grace may just have been spent, so Press must not ask for it again, or it would queue the
  // press anew.
  Press(false);
}

void Bunny::Jump() {
  isTouchingGround_ = false;
  queuedJumpInput_ = false;
  StopHorizontalMovement(false);
  // Otherwise the speed of a fall would eat into the push, and leaps would differ in height.
  rb->SetVelocity({0, 0});
  rb->Push({0, force});
  const Vec3 feet = object().Position() + Vec3(floorCollider->center, 0);
  engine::Templates::Make(smokeParticles, nullptr, &feet);
  PlayOnPet("VQ-jumper-jump");
  // The base stays for now; OnTouchedPlatform removes it once another platform is reached.
  if (touchedPlatform_ && !touchedPlatform_->IsBase()) touchedPlatform_->DestroySelf();
  JumpAnimation();
  Squash({0.78f, 1.24f});
}

// A second leap from a platform's edge, without having landed, is a somersault.
void Bunny::JumpAnimation() {
  // Landing on A makes both references A, and the leap draws a new number, say 2. Touching B
  // without landing changes only touchedPlatform_, so a leap from there plays the same name with
  // "Second" added.
  const bool extends = touchedPlatform_ != landedPlatform_ && !currentJumpAnim_.empty();
  if (extends) Log::Message("Extend animation!");
  else currentJumpAnim_ = Format("adult00minigameJumper{0}", Random::Range(1, JUMP_ANIMS + 1));
  animController->SetAnimation(extends ? currentJumpAnim_ + "Second" : currentJumpAnim_, 0, 0.0f, true).SetOnComplete(*this, [this](auto&) {
    SetIdleAnimation();
  });
  PlayCompanion(extends ? "00minigameJumperSecond" : "00minigameJumper", false);
}

// As if it were made of rubber: back to its shape in a third of a second.
void Bunny::Squash(Vec2 factors) {
  Object& look = animController->object();
  // Starts from lookScale_ and not from the present scale, so quick repeats do not add up.
  look.SetLocalScale({lookScale_.x * factors.x, lookScale_.y * factors.y, lookScale_.z});
  Tweens::Scale(look, lookScale_, 0.35f).SetEase(Ease::OutBack);
}

// --- platforms ------------------------------------------------------------------------------------

void Bunny::OnContactBegin2D(const engine::Contact2D& contact) {
  if (gameOver_ || contact.other->Tag() != PLATFORM_TAG) return;
  auto* platform = contact.other->object().GetInParents<PlatformBase>();
  if (!platform) return;
  Log::Message("-----     Hit platform     -----", LogArea::JumperCollision);
  // A side hit in a fall is dropped before it can give grace; one on the way up still counts as a
  // touch.
  if (rb->Velocity().y < 0 && std::abs(contact.normal.y) < 0.001f)
    return Log::Message("Hit SIDE of the platform while FALLING", LogArea::JumperCollision);
  OnTouchedPlatform(*platform, contact);
  Log::Message("-------------------------------", LogArea::JumperCollision);
}

void Bunny::OnContactEnd2D(const engine::Contact2D& contact) {
  // Parting from a platform it merely brushed must not lift the pet off the one it stands on.
  if (landedPlatform_ && contact.other->object().GetInParents<PlatformBase>() == landedPlatform_.get()) isTouchingGround_ = false;
}

void Bunny::OnTouchedPlatform(PlatformBase& platform, const engine::Contact2D& contact) {
  Log::Message(" - Touched platform...", LogArea::JumperCollision);
  onCollisionTime_ = now_;
  touchedPlatform_ = platform;
  platform.OnPlatformTouched();
  if (!platform.IsWin()) respawnPlatformReference_ = platform;
  TryToApplyEnvironmentChanges(platform.GetEnvironment());
  if (IsAbovePlatform(contact)) OnLanded(platform);

  if (std::find(platformsTouched_.begin(), platformsTouched_.end(), &platform) == platformsTouched_.end())
    platformsTouched_.emplace_back(platform);
  // Each platform is listed once, so two entries mean that the pet has reached another one, not
  // the base twice.
  if (platformsTouched_.size() < 2 || !platformsTouched_.front() || !platformsTouched_.front()->IsBase()) return;
  platformsTouched_.front()->DestroySelf();  // the ground it came from
  platformsTouched_.erase(platformsTouched_.begin());
}

bool Bunny::IsAbovePlatform(const engine::Contact2D& contact) const {
  const engine::LayerMask platforms{1u << engine::Layers::Named(PLATFORM_LAYER)};
  // A normal that does not point up skips the loop, as does a contact without points. Otherwise
  // one ray that meets a platform is enough.
  for (int i = 0; i < contact.count && contact.normal.y > 0; ++i) {
    engine::RayHit2D hit;
    const Vec2 from = contact.points[i] - Vec2(0, FLOOR_DETECTION_HEIGHT_MARGIN);
    if (!engine::Physics2D::Cast(from, {0, -1}, hit, floorCollisionDetectionDistance, platforms) || hit.collider->Tag() != PLATFORM_TAG)
      continue;
    Log::Message(" - Is ABOVE platform...", LogArea::JumperCollision);
    return true;
  }
  Log::Message(" - Is BELOW platform...", LogArea::JumperCollision);
  return false;
}

void Bunny::OnLanded(PlatformBase& platform) {
  Log::Message(" - On landed...", LogArea::JumperCollision);
  isTouchingGround_ = true;
  platform.OnPlatformJumped(object().Position());
  landedPlatform_ = platform;
  shouldMoveToCenter_ = true;
  centerXTarget_ = platform.object().Position().x;
  // The first landing has no sound, pulse or squash. Respawn clears the flag, so the first one
  // after it is quiet too.
  if (!std::exchange(landedOnFirstPlatform_, true)) return;
  PlayOnPet("VQ-jumper-landing");
  HapticFeedbackController::Pulse(HapticDuration::Light);
  Squash({1.26f, 0.72f});
}

// --- from place to place --------------------------------------------------------------------------

void Bunny::TryToApplyEnvironmentChanges(Environment environment) {
  // The first touch goes through even if its environment equals the value activeEnvironment_
  // starts with, so that hat and ambience get set.
  if (std::exchange(initialEnvironmentApplied_, true) && environment == activeEnvironment_) return;
  activeEnvironment_ = environment;
  if (petsSkinController) petsSkinController->SetHatSkin(EnumName(environment));
  OnEnvironmentChange(EnumName(environment));
  LevelGenerator::instance->SetEnvironmentAmbience(environment);
  if (environment != Environment::Sand) {
    if (bubbles_) bubbles_->Destroy();
  } else if (!bubbles_ && maskBubbleSpawnBone) {
    bubbles_ = engine::Templates::Make(bubbleParticles, maskBubbleSpawnBone.get());
  }
}

// --- down -----------------------------------------------------------------------------------------

void Bunny::DeployParachute() {
  gameOver_ = true;
  queuedJumpInput_ = false;
  PlayCompanion("00minigameJumperFall", false);
  animController->SetAnimation(FALL_ANIM, 0);
  PlayOnPet("VQ-jumper-fall");
  if (parachute) {
    parachute->object().SetActive(true);
    parachute->SetAnimation("open", 0, true).SetOnComplete(*this, [this](auto&) { parachute->SetAnimation("sway", 0).SetLoop(); });
  }
  rb->SetVelocity({0, 0});
  rb->gravityScale = initialGravityScale_ * 0.1f;
  // The magnet and the level go on until the delay is over; only then is the game reported lost.
  Tweens::Call(*this, gameOverDelay, [this] {
    if (magnetPowerup_) magnetPowerup_->DisableMagnetEffect();
    LevelManager::instance->GameLost();
  });
}

void Bunny::Respawn() {
  // Cleared before SetIdleAnimation below, which does nothing while it is set.
  gameOver_ = false;
  landedOnFirstPlatform_ = shouldMoveToCenter_ = isTouchingGround_ = false;
  if (parachute) parachute->object().SetActive(false);
  rb->SetVelocity({0, 0});
  rb->gravityScale = initialGravityScale_;
  // Read before the platform is destroyed, as RespawnPlatform needs it. The pet must have touched
  // some platform other than the goal by now.
  const float height = respawnPlatformReference_->object().Position().y;
  respawnPlatformReference_->DestroySelf();
  platformsTouched_.clear();
  if (auto* goal = dynamic_cast<WinPlatform*>(touchedPlatform_.get())) goal->GoOn();
  // The references to the touched and landed platforms are kept and may differ; with an empty name
  // the next leap still starts a new animation.
  currentJumpAnim_.clear();
  LevelGenerator::instance->RespawnPlatform(height);
  SetIdleAnimation();
}

// --- the magnet -----------------------------------------------------------------------------------

void Bunny::EnableMagnetPowerup(MagnetPowerup& magnet) {
  magnetPowerup_ = magnet;
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce("VQ-jumper-magnet-active", true, powerupAudioSource.get());
  if (petsSkinController) petsSkinController->SetMagnetSkin();
  animController->SetAnimation("adult01minigameJumperMagnetStart", 1).SetOnComplete(*this, [this](auto&) {
    animController->SetAnimation("adult01minigameJumperMagnet", 1).SetLoop();
  });
}

float Bunny::SetMagnetFadingAnimation() {
  if (auto* sounds = Sounds::SoundsController::instance.get()) {
    sounds->StopPlaying("VQ-jumper-magnet-active", powerupAudioSource.get());
    sounds->PlayOnce("VQ-jumper-magnet-end", false, powerupAudioSource.get());
  }
  const char* fading = "adult01minigameJumperMagnetFading";
  animController->SetAnimation(fading, 1).SetOnComplete(*this, [this](auto&) {
    animController->SetAnimation("adult01minigameJumperMagnetEnd", 1).SetOnComplete(*this, [this](auto&) {
      animController->SetEmptyAnimation(1);
      if (petsSkinController) petsSkinController->RemoveMagnetSkin();
    });
  });
  // Counts the fading alone. The End part plays after it, and the magnet's skin goes when that is
  // over.
  return animController->GetAnimationDuration(fading);
}

// --- the little friend ----------------------------------------------------------------------------

// It has a life of its own beside the pet.
void Bunny::SetCompanion(Companion::MinigameCompanionController& companion) {
  friend_ = companion;
  // It needs no parent, as LeadFriend sets its place in the world. One that flies gets its
  // movement from its own controller, and LeadFriend and PlayCompanion pass it by.
  companion.object().SetParent(nullptr);
  if (companion.Flies()) return companion.EnableMovement(*animController->GetSkeletonAnimation());
  companion.animControl->SetAnimation("06shadowOff", 6).SetLoop();
  PlayCompanion("00idle", true);
}

// Who walks leaps and lands a moment after the pet, and keeps to the platform.
void Bunny::LeadFriend() {
  if (!friend_ || friend_->Flies() || Time::Delta() <= 0) return;
  const Vec3 pet = object().Position(), at = friend_->object().Position();
  float x = pet.x + FRIEND_BESIDE;
  if (isTouchingGround_ && landedPlatform_) {
    const engine::Box2 floor = landedPlatform_->col->Bounds();
    // On a floor from -1 to 1 with a margin of 0.3, a goal of 1.4 becomes 0.7. The floor must be
    // wider than twice the margin.
    x = Clamp(x, floor.min.x + FRIEND_FROM_EDGE, floor.max.x - FRIEND_FROM_EDGE);
  }
  const float step = FRIEND_SPEED * Time::Delta(), way = Clamp(x - at.x, -step, step),
              feet = pet.y + animController->object().LocalPosition().y;
  // The share of the height made up does not depend on the frame rate: for a pet at rest, two
  // frames of 0.01 s do the same as one of 0.02 s.
  friend_->object().SetPosition({at.x + way, Lerp(at.y, feet, 1 - std::exp(-FRIEND_HURRY * Time::Delta())), at.z});
  if (!isTouchingGround_ || gameOver_) return;
  // A way of half a step or less is a mere remainder and counts as standing, so the friend does
  // not start to run for it.
  const bool runs = std::abs(way) > step / 2;
  if (runs) friend_->SetRotation(way > 0 ? PetTypes::Rotation::Right : PetTypes::Rotation::Left);
  if (const char* motion = runs ? "00run" : "00idle"; friend_->animControl->GetCurrentAnimationName(0) != motion)
    PlayCompanion(motion, true);
}

void Bunny::PlayCompanion(const char* animation, bool loop) {
  if (friend_ && !friend_->Flies() && friend_->animControl->AnimationExists(animation))
    friend_->animControl->SetAnimation(animation, 0).SetLoop(loop);
}

void Bunny::PlayOnPet(const char* sound) {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot(sound, petAudioSource.get());
}

void Bunny::Fade(float from, float to) {
  // Unscaled time lets the fade go on while the game's own time stands still.
  Tweens::Value(*this, from, to, 0.1f, [this](float alpha) {
    animController->SetAlpha(alpha);
    if (friend_) friend_->animControl->SetAlpha(alpha);
  }).SetUnscaled();
}

// --- for developers -------------------------------------------------------------------------------

void Bunny::Fly(float direction) {
  // Kinematic, so that gravity does not pull against the flight; fly mode also switches off the
  // check for falls in OnPhysicsStep.
  if (!rb->kinematic) rb->SetKinematic(true);
  LevelManager::instance->EnableFlyMode();
  object().SetPosition(object().Position() + Vec3(0, direction * flySpeed * Time::Delta(), 0));
}

}  // namespace Jumper
