#pragma once
// The kinds of platforms that behave in their own way.

#include "game/minigames/jumper/platform_base.h"

class Popup;

namespace Jumper {

class BasicPlatform : public PlatformBase {
 public:
  MORE_FIELDS(PlatformBase)
};

// A row of ships that flies past without end: who leaves on one side comes back on the other. Touching one sends the others away.
class SpaceshipPlatform : public PlatformBase {
 public:
  static constexpr float PLATFORM_WIDTH = 2.5f;
  MORE_FIELDS(PlatformBase)

  void InitializeSpaceship(float spawnStepSize, Environment environment);
  void InitializeSpaceshipNeighbour(float spawnStepSize, Environment environment, const SpaceshipPlatform& initial);
  void AddNeighbours(const std::vector<Ref<SpaceshipPlatform>>& all) { neighbours_ = all; }
  bool IsMovingLeft() const { return movingLeft_; }

  void OnPlatformTouched() override;
  void SetSpeedMultiplier(float mult) override;
  float GetWidth() const override { return PLATFORM_WIDTH; }

 protected:
  void SetFirstMoveTarget() override {}
  void Move(float seconds) override;

 private:
  void SetPoints(float spawnStepSize, bool movingLeft);
  float leftXPoint_ = 0, rightXPoint_ = 0;
  bool movingLeft_ = false;
  std::vector<Ref<SpaceshipPlatform>> neighbours_;  // and itself
};

// Holds for some seconds only; a clock shows them.
class CrackedPlatform : public PlatformBase {
 public:
  float destroyTimer = 5.5f;
  Ref<AnimationsController> clock;
  Ref<AudioSource> audioSource;
  MORE_FIELDS(PlatformBase, destroyTimer, NEEDED(clock), audioSource)

  void OnFirstRun() override;
  void OnPlatformJumped(Vec2 jumpPoint) override;
  void DestroySelf() override;

 protected:
  std::string SkinName() const override { return PlatformBase::SkinName() + "Crumble"; }

 private:
  void StopClock();
  void StartFall();
  bool wasJumpedOn_ = false;
};

// The very first one: it comes from the left, stops over the pet and waits until the player has learned to leap.
class TutorialPlatform : public PlatformBase {
 public:
  static constexpr float PLATFORM_WIDTH = 2.5f;
  float speed = 3;
  MORE_FIELDS(PlatformBase, speed)
  float GetWidth() const override { return PLATFORM_WIDTH; }

 protected:
  void SetFirstMoveTarget() override;
  void Move(float seconds) override;

 private:
  bool reachedCenter_ = false;
};

// The goal.
class WinPlatform : public PlatformBase {
 public:
  Ref<AnimationsController> finish;
  MORE_FIELDS(PlatformBase, finish)
  void OnPlatformTouched() override;
  void OnPlatformJumped(Vec2 jumpPoint) override;
  bool IsWin() const override { return true; }
  void GoOn();  // it was touched, but nobody landed: it glides again
};

}  // namespace Jumper
