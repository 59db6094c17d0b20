#pragma once
// What a level of the Jumper is made of: its rows of platforms, written down or drawn by chance.

#include <vector>

#include "game/core/words.h"

namespace Jumper {

// The places on the way from the burrows to the stars. Their names are skins of platforms and hats too.
NAMED_ENUM(Environment, Dirt = 0, Sand = 1, Grass = 2, Sanctuary = 3, Snow = 4, Rainbow = 5, Space = 6)
NAMED_ENUM(PlatformType, Basic = 0, Spaceship = 1, Cracked = 2, Win = 3, Tutorial = 4)
NAMED_ENUM(SpawnModifier, IsTutorial = 0, MagnetPowerup = 1, Coin = 2)

struct SpawnPlatform {
  PlatformType type = PlatformType::Basic;
  std::vector<SpawnModifier> spawnModifiers;
  FIELDS(type, spawnModifiers)
  bool Has(SpawnModifier modifier) const {
    return std::find(spawnModifiers.begin(), spawnModifiers.end(), modifier) != spawnModifiers.end();
  }
};

struct PlatformSpawnChance {
  PlatformType type = PlatformType::Basic;
  float spawnChance = 0;  // 0..1
  FIELDS(type, spawnChance)
};

struct LevelParamsSO {
  bool isBonusLevel = false;
  float platformSpeed = 2;
  std::vector<SpawnPlatform> platforms;  // the lowest row first
  FIELDS(isBonusLevel, platformSpeed, platforms)
  virtual ~LevelParamsSO() = default;
  virtual std::vector<SpawnPlatform> GetPlatforms() const { return platforms; }
};

// Each call draws new rows, with one magnet at most.
struct GeneratedLevelParamsSO : LevelParamsSO {
  int platformCount = 0;
  float magnetSpawnChance = 0;
  std::vector<PlatformSpawnChance> extraPlatformSpawnChance;
  MORE_FIELDS(LevelParamsSO, platformCount, magnetSpawnChance, extraPlatformSpawnChance)
  std::vector<SpawnPlatform> GetPlatforms() const override;

 private:
  PlatformType GetRandomPlatformType() const;
};

}  // namespace Jumper
