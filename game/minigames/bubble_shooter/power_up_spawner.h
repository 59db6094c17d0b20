#pragma once
// PowerUpSpawner: whoever hits five fruits with one ball finds a big ball where a fruit has been. Taken within three throws, another one
// may come.

#include "game/core/mono_singleton.h"

namespace MiniGames::BubbleShooter {

class Target;

class PowerUpSpawner : public MonoSingleton<PowerUpSpawner> {
 public:
  static constexpr const char* TAG = "BubbleShooterBigBallPowerUp";
  static constexpr int THROWS_TO_TAKE_IT = 3, TRIES = 1000;

  TemplateName bigBallPowerUp;
  FIELDS(NEEDED(bigBallPowerUp))

  void OnFirstRun() override;
  void OnFrame() override;
  void SpawnBigBallPowerUp();
  void OnBallThrown();
  bool Take(Object& powerUp);  // false when another ball was faster
  Vec3 GetAvailablePosition() const;
  void SetSpawnPositions();

 private:
  void Spawn();
  std::vector<Ref<Target>> targets_;
  std::vector<Vec3> spawnParentsPositions_;  // theirs, in the layout, which follows the window's shape
  Ref<Object> layout_;
  bool powerUpActive_ = false;  // one waits to be taken
  bool spawned_ = false;        // no new one may appear
  int ballsToShootLeft_ = 0;
};

}  // namespace MiniGames::BubbleShooter
