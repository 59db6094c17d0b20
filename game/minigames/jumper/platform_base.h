#pragma once
// PlatformBase: a platform of the Jumper. It glides to and fro until the pet touches it, gives way a little under a landing, and is gone
// once the pet leaps off. It may carry a coin or a magnet.

#include "game/core/skeleton/animations_controller.h"
#include "game/minigames/jumper/level_params.h"

namespace Jumper {

class Collectable;

class PlatformBase : public Component {
 public:
  static constexpr float CENTER = 0.15f;  // of the width, on both sides: a landing here sparkles

  Ref<AnimationsController> animControl;  // its object is what one sees, and what shakes
  Ref<engine::Body2D> rb;
  Ref<engine::Collider2D> col;
  Ref<Object> particleGO;  // for a landing in the middle
  Ref<Object> collectableSpawnPoint;
  TemplateName coinCollectable, magnetPowerup;
  std::string baseSkeleton;  // a ground that carries itself
  std::string idleAnimation = "idle", landAnimation = "land";
  FIELDS(NEEDED(animControl), NEEDED(rb), NEEDED(col), particleGO, collectableSpawnPoint, NEEDED(coinCollectable), NEEDED(magnetPowerup),
         baseSkeleton, idleAnimation, landAnimation)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnPhysicsStep() override;

  void Initialize(bool isBase, Environment environment);
  void SpawnCoin();
  void SpawnMagnetPowerup();
  void StartShake();  // a magnet has brought it here

  // Called by the pet: it touched the platform anywhere, landed on it, leapt off.
  virtual void OnPlatformTouched();
  virtual void OnPlatformJumped(Vec2 jumpPoint);
  virtual void DestroySelf();
  virtual void SetSpeedMultiplier(float mult) { speedMult_ = mult; }
  virtual float GetWidth() const { return width_; }

  bool IsBase() const { return isBase_; }
  virtual bool IsWin() const { return false; }
  bool WasTouched() const { return wasTouched_; }
  bool WasJumped() const { return wasJumped_; }
  bool IsVisible() const;
  Environment GetEnvironment() const { return environment_; }
  void SetMoveState(bool shouldMove) { shouldMove_ = shouldMove; }
  bool IsMoving() const { return shouldMove_; }
  Collectable* GetCollectable() const;

 protected:
  virtual std::string SkinName() const;
  virtual void SetFirstMoveTarget();
  virtual void Move(float seconds);
  // Towards x; true when it is there.
  bool Glide(float toX, float speed, float seconds);
  float Speed() const;

  bool shouldMove_ = false, wasTouched_ = false, wasJumped_ = false;
  float target_ = 0;

 private:
  void Land();
  Routine Shake();

  bool isBase_ = false, powerupSpawned_ = false, isShaking_ = false;
  float speedMult_ = 1, width_ = 0;
  Environment environment_ = Environment::Dirt;
  Ref<Object> collectable_;
};

}  // namespace Jumper
