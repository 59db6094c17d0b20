#pragma once
// MovementController: the dog on its skateboard. It rolls by itself, as fast as the zone of the road wants it; the player makes it jump,
// twice at most before it lands, and duck. It carries the rocket and the bubble, falls into puddles, and rolls out behind the finish.
//
// All that decides about the run happens in physics steps, so that it is the same run however many pictures are drawn; the frame step
// shows it. The road is no collider: nothing sinks below `startingY`.

#include "engine/physics2d/physics2d.h"
#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace MiniGames::Runner {

class MovementController : public MonoSingleton<MovementController> {
 public:
  static constexpr float DELAY_AFTER_INPUT = 0.1f, SPEED_LERP_TIME = 1, FINISH_DURATION = 1.3f;
  static constexpr float POWER_UP_SPAWN_FREQUENCY = 100;  // from one power-up to the next, in units
  static constexpr float BOOST_SPEED = 5, BOOST_END = 1.5f, SHIELD_END = 2;
  static constexpr float DROP_DURATION = 1, HOP_DURATION = 0.3f, DROP_DEPTH = 0.5f;

  static constexpr Vec3 ROPE_END{0.42f, 0.16f, 0};  // the nose of the friend's board
  static constexpr float FRIEND_HURRY = 12;         // how soon it does after the dog
  static constexpr float ABOVE_FLAME = 1.1f;        // where the rocket lifts it

  Vec2 movementSpeed{5, 8.5f};  // units a second, from easy to hard
  Ref<Text> distanceText;
  float jumpForce = 600, shieldDuration = 10, speedBoostDuration = 5;
  Ref<engine::Collider2D> fullCol, bodyCol;  // it stands; it ducks
  Ref<AudioSource> loopsAudioSource, effectsAudioSource;
  Ref<Object> finishParticles, pausePanel;
  Ref<engine::LineRenderer> ropeRenderer;  // to a friend that rolls along
  Ref<Object> enginePos;                   // its end on the board
  Vec2 idleAnimationsFrequencyRange{2, 3};
  Ref<AnimationsController> animationsController;
  FIELDS(movementSpeed, distanceText, jumpForce, shieldDuration, speedBoostDuration, NEEDED(fullCol), NEEDED(bodyCol), loopsAudioSource,
         effectsAudioSource, finishParticles, pausePanel, ropeRenderer, NEEDED(enginePos), idleAnimationsFrequencyRange,
         NEEDED(animationsController))

  float distanceTravelled = 0;

  void OnFirstRun() override;
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnContactBegin2D(const engine::Contact2D& contact) override;
  void OnAppPaused(bool paused) override {  // nobody comes back into the middle of a jump
    if (paused && rb_) PauseGame();
  }

  // --- the player's two buttons -------------------------------------------------------------------
  void Jump();
  void SetCrouch(bool state);
  void StopCrouchIn(float seconds);  // counted from when it ducked

  // --- what it meets ------------------------------------------------------------------------------
  void SetBoost();
  void SetShield();
  bool DisableShield();  // whether the bubble takes this hit
  void PerformDrop(float obstacleBounds, bool playSplash);
  bool CanSpawnPowerUp() const { return distanceTravelled >= powerUpSpawnedAt_ + POWER_UP_SPAWN_FREQUENCY; }
  void SetPowerUpSpawned() { powerUpSpawnedAt_ = distanceTravelled; }
  void PlayEffect(const std::string& sound, float volume = 1);

  // --- the round ----------------------------------------------------------------------------------
  void SetGamePause(bool pause);  // goes on only once the countdown is over
  void PauseGame();               // by the player: not once it is won or lost
  void UnpauseGame();
  void SetGameOver(bool state);
  void EnableCollider();
  void UpdateSpeed(float duration);
  void PauseAnimationsFor(float seconds) { animationsPausedLeft_ = seconds; }
  void SetCompanion(Companion::MinigameCompanionController& companion);
  void SetCompanionActive(bool state);  // with its rope
  void SetStartingDistance(float distance) { startingDistance_ = distance; }

  float GetCurrentSpeed() const { return currentSpeed_; }
  bool GetPause() const { return gamePaused_; }
  bool GetGameOver() const { return gameOver_; }
  int GetJumpsCount() const { return jumpsCount_; }
  bool GetIsCrouching() const { return crouching_; }
  bool GetFinished() const { return finished_; }
  bool IsDropping() const { return dropping_; }
  bool IsBoostEnabled() const { return boostEnabled_; }
  bool IsShieldEnabled() const { return shieldEnabled_; }

 private:
  float TargetSpeed() const;
  void AdvanceSpeed(float seconds);
  void AdvanceTimers(float seconds);
  void Run();
  void Measure();
  void Rest();
  Vec2 OnRoad(Vec2 velocity);
  void Land();
  void CheckFinish();
  bool HasRolledOut() const { return finished_ && speedTime_ >= speedDuration_; }  // only a last jump may still have to land
  void EndBoost();
  void FadeShield();
  void ClimbOut();
  void SetColliders(bool full, bool body);
  void ShowDistance();

  void Animate();
  void AnimateAir(float upwards);
  void AnimateRide();
  void PlayRideSound();
  void StopRideSound();
  void PauseLoops(bool pause);              // of the rocket and the bubble
  void StopMotionSound(std::size_t track);  // those that loop with a motion don't end with it
  void PullFriend();
  void DrawRope();
  AnimationsController* FriendOnWheels() const;

  Ref<engine::Body2D> rb_;
  Vec2 initialPos_{0, 0}, velocityBeforePause_{0, 0};
  float startingY_ = 0, startingDistance_ = 0, powerUpSpawnedAt_ = 0;
  int shownDistance_ = -1;

  float currentSpeed_ = 0, boostModifier_ = 0;
  float speedFrom_ = 0, speedTo_ = 0, speedTime_ = 0, speedDuration_ = 0;  // on its way from one to the other
  // Seconds that are left, counted while the round runs; 0 = nothing is waiting.
  float crouchLeft_ = 0, boostLeft_ = 0, shieldLeft_ = 0, shieldEndLeft_ = 0, dropLeft_ = 0, hopLeft_ = 0, animationsPausedLeft_ = 0;
  float timeSinceInput_ = 0, timeSinceCrouchingStarted_ = 0;
  float timeSinceLastIdleAnimation_ = 0, currentIdleAnimationWaitTime_ = 0;
  int jumpsCount_ = 0, shownJump_ = 0;
  bool boostEnabled_ = false, shieldEnabled_ = false;
  bool crouching_ = false, gamePaused_ = false, gameOver_ = false, finished_ = false, landSoundPlayed_ = true;
  bool dropping_ = false, splashes_ = false;  // it has fallen into something
  float hopFrom_ = 0, hopTo_ = 0;

  Ref<Companion::MinigameCompanionController> companion_;
  float friendHeight_ = 0;
};

}  // namespace MiniGames::Runner
