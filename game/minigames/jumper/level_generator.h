#pragma once
// LevelGenerator: builds a level of the Jumper: the sky, a ground for the pet to start from, row above row of platforms, and the goal on
// top. While the level is played it knows in which row the pet is.

#include "game/core/mono_singleton.h"
#include "game/minigames/jumper/level_background.h"
#include "game/minigames/jumper/level_params.h"

namespace Jumper {

class PlatformBase;

// The platforms at one height: one, or a whole row of spaceships.
struct PlatformRow {
  std::vector<Ref<PlatformBase>> platforms;
};

class LevelGenerator : public MonoSingleton<LevelGenerator> {
 public:
  NAMED_ENUM_IN_CLASS(Difficulty, Easy = 0, Medium = 1, Hard = 2)
  struct PlatformPrefab {
    PlatformType type = PlatformType::Basic;
    TemplateName prefab;
    FIELDS(type, prefab)
  };
  struct LevelData {
    Table<LevelParamsSO> levelParams;
    Table<GeneratedLevelParamsSO> generatedLevelParams;  // instead: another level every time
    Ref<LevelBackground> levelBackground;
    float startHeight = 0;
    Vec2 startHeightRange{0, 0};  // instead, when neither is 0
    FIELDS(levelParams, generatedLevelParams, levelBackground, startHeight, startHeightRange)
    const LevelParamsSO* Params() const;
    std::string ParamsName() const;
  };
  struct EnvironmentAmbience {
    Environment environment = Environment::Dirt;
    Ref<AudioSource> audioSource;
    float maxVolume = 1;
    FIELDS(environment, audioSource, maxVolume)
  };
  static constexpr float SPACESHIP_SPAWN_DISTANCE_TARGET_SPEED = 4, MAGNET_SPEED = 1.6f, PET_HEIGHT = 1.2f;
  static constexpr const char *PARALLAX = "parallax_value", *PARALLAX_INCREMENT = "parallaxIncrement_value";  // preferences

  float platformSpeedToBoundsMult = 1, maxBoundsDistance = 6;  // the faster platforms are, the wider they swing
  float heightDistance = 3, spaceshipPlatformSpawnDistance = 3.5f;
  Ref<Object> bunny;
  Vec2 parallaxRange{0, 0.9f}, parallaxIncrementRange{0, 0.1f};
  float defaultParallax = 0.75f, defaultParallaxIncrement = 0.01f;
  float ambienceTransitionDur = 1;
  std::vector<EnvironmentAmbience> environmentsAmbiences;
  LevelData easyLevelDynamicPreset, mediumLevelDynamicPreset, hardLevelDynamicPreset;
  std::vector<Difficulty> loopLevelDifficulties;
  std::vector<PlatformPrefab> platformsPrefabs;
  std::vector<LevelData> levels;
  FIELDS(platformSpeedToBoundsMult, maxBoundsDistance, heightDistance, spaceshipPlatformSpawnDistance, bunny, parallaxRange,
         parallaxIncrementRange, defaultParallax, defaultParallaxIncrement, ambienceTransitionDur, environmentsAmbiences,
         easyLevelDynamicPreset, mediumLevelDynamicPreset, hardLevelDynamicPreset, loopLevelDifficulties, NEEDED(platformsPrefabs), levels)

  float leftBound = 0, rightBound = 0;        // how far platforms swing
  float leftMaxBound = 0, rightMaxBound = 0;  // the edges of the view
  float platformMovementSpeed = 0;
  float parallax = 0, parallaxIncrement = 0;

  void OnCreated() override;
  // Gives what a win pays.
  int SpawnLevel(int levelIndex, float screenHeight);
  const LevelData& GetDynamicLevel(int currentLevel) const;
  static int CalculateLevelReward(const std::vector<SpawnPlatform>& platforms);
  void RespawnPlatform(float lastPlatformHeight);
  void UpdateRow(const PlatformBase& currentPlatform);
  void SetEnvironmentAmbience(Environment environment);
  void ChangeParallaxStrength(float value);  // 0..1, for developers; counts from the next level on
  void ChangeParallaxLayers(float value);

  int GetCurrentRow() const { return currentRow_; }
  const std::vector<PlatformRow>& GetPlatformRows() const { return platformRows_; }

 private:
  void SetBounds(const LevelParamsSO& params);
  Object& MakePlatform(PlatformType type, Vec3 position);
  void SpawnRow(const SpawnPlatform& spawn);
  void SpawnBase(float height);
  void SpawnSpaceships(const SpawnPlatform& spawn, Object& first, Environment environment);
  void ApplyPlatformModifiers(const SpawnPlatform& spawn, PlatformBase& platform);

  std::vector<PlatformRow> platformRows_;  // from below; every second chance adds a ground at the end
  Ref<LevelBackground> levelBackground_;
  float levelStartHeight_ = 0;
  int currentRow_ = 0;
  bool ambienceWasSet_ = false;
};

}  // namespace Jumper
