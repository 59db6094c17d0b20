#pragma once
// Bunny: the pet that leaps. One tap, one leap, straight up; where it lands it trots to the middle of the platform. Who taps a little too
// early or too late still leaps: a press in the air waits for the landing, and any touch of a platform gives a short time to push off
// again. Below its last platform a parachute opens, and the round is lost for now.
//
// What decides the game runs in physics steps, so that it is the same game however many pictures a second are drawn.

#include "game/core/skeleton/animations_controller.h"
#include "game/minigames/jumper/level_params.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

class JumperPetsSkinController;

namespace Jumper {

class MagnetPowerup;
class PlatformBase;

class Bunny : public Component {
 public:
  static constexpr const char *PLATFORM_LAYER = "Platform", *PLATFORM_TAG = "Platform";
  static constexpr const char *IDLE_ANIM = "adult00minigameJumperIdle", *RUN_ANIM = "adult00minigameJumperRun",
                              *FALL_ANIM = "adult00minigameJumperFall";
  static constexpr float FLOOR_DETECTION_HEIGHT_MARGIN = 0.005f, NEVER = -1e9f;
  static constexpr int JUMP_ANIMS = 3;  // adult00minigameJumper1 to 3
  // Its little friend: how far beside it, how near to a platform's edge, how fast on its feet, and how soon after it.
  static constexpr float FRIEND_BESIDE = 0.85f, FRIEND_FROM_EDGE = 0.35f, FRIEND_SPEED = 3.5f, FRIEND_HURRY = 22;

  Ref<engine::Body2D> rb;
  TemplateName smokeParticles, bubbleParticles;
  Ref<AnimationsController> animController;
  Ref<engine::Collider2D> floorCollider;  // the feet
  Ref<JumperPetsSkinController> petsSkinController;
  Ref<Object> maskBubbleSpawnBone;
  Ref<AnimationsController> parachute;
  Ref<AudioSource> petAudioSource, powerupAudioSource;
  float floorCollisionDetectionDistance = 0.1f;
  float force = 15, moveToCenterSpeed = 100;
  float allowJumpTimeAfterCollision = 0.15f, queuedJumpInputTimer = 0.25f;  // seconds
  float gameOverDelay = 1.2f;                                               // under the parachute
  float flySpeed = 12;                                                      // for developers
  FIELDS(NEEDED(rb), NEEDED(smokeParticles), NEEDED(bubbleParticles), NEEDED(animController), NEEDED(floorCollider), petsSkinController,
         maskBubbleSpawnBone, parachute, petAudioSource, powerupAudioSource, floorCollisionDetectionDistance, force, moveToCenterSpeed,
         allowJumpTimeAfterCollision, queuedJumpInputTimer, gameOverDelay, flySpeed)

  Signal<std::string> OnEnvironmentChange;  // with the place's name

  void OnFirstRun() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void OnContactBegin2D(const engine::Contact2D& contact) override;
  void OnContactEnd2D(const engine::Contact2D& contact) override;

  void OnJumpPressed() { Press(true); }
  void Respawn();
  void FadeOut() { Fade(1, 0); }
  void FadeIn() { Fade(0, 1); }
  void EnableMagnetPowerup(MagnetPowerup& magnet);
  float SetMagnetFadingAnimation();  // gives its length
  void SetCompanion(Companion::MinigameCompanionController& companion);
  void FlyUp() { Fly(1); }  // for developers
  void FlyDown() { Fly(-1); }

  Environment GetEnvironment() const { return activeEnvironment_; }
  bool IsTouchingGround() const { return isTouchingGround_; }
  const PlatformBase* LandedPlatform() const { return landedPlatform_.get(); }

 private:
  void Press(bool checkJumpCondition);
  bool TakeGraceTime();
  void Jump();
  void JumpAnimation();
  void TryQueuedJump();
  void Centre();
  void StopHorizontalMovement(bool changeAnim);
  void SetIdleAnimation();
  void FlipTowards(float targetX);
  void Squash(Vec2 factors);
  void OnTouchedPlatform(PlatformBase& platform, const engine::Contact2D& contact);
  bool IsAbovePlatform(const engine::Contact2D& contact) const;
  void OnLanded(PlatformBase& platform);
  void TryToApplyEnvironmentChanges(Environment environment);
  void DeployParachute();
  void Fade(float from, float to);
  void Fly(float direction);
  void LeadFriend();
  void PlayCompanion(const char* animation, bool loop);
  void PlayOnPet(const char* sound);

  double now_ = 0;  // game time in whole steps
  double onCollisionTime_ = NEVER, queuedJumpInputTime_ = NEVER;
  bool isTouchingGround_ = false, shouldMoveToCenter_ = false, queuedJumpInput_ = false, gameOver_ = false;
  bool initialEnvironmentApplied_ = false, landedOnFirstPlatform_ = false;
  float centerXTarget_ = 0, initialGravityScale_ = 1;
  Environment activeEnvironment_ = Environment::Dirt;
  Ref<PlatformBase> touchedPlatform_, landedPlatform_, respawnPlatformReference_;
  std::vector<Ref<PlatformBase>> platformsTouched_;
  Ref<Object> bubbles_;
  Ref<MagnetPowerup> magnetPowerup_;
  Ref<Companion::MinigameCompanionController> friend_;
  std::string currentJumpAnim_;
  Vec3 lookScale_{1, 1, 1};
};

// The whole screen: a finger that comes down makes the pet leap.
class JumpControl : public Component {
 public:
  Ref<Bunny> bunny;
  FIELDS(bunny)
  void OnPointerDown(PointerEvent&) override;
};

}  // namespace Jumper
