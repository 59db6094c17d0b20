#pragma once
// LevelGenerator: lays the road of Runner. The saved level says where on the long way the dog starts and how far the finish is; from
// there pieces are laid ahead of the dog and taken away behind it. What comes depends on the distance: zones of rest, where bones
// hang in waves, and harder ones, which draw closer together.

#include "game/core/mono_singleton.h"
#include "game/core/stats.h"
#include "game/minigames/scene/mini_game.h"

namespace MiniGames::Runner {

inline constexpr MiniGame kRunner{"Runner", Stats::RUNNER_PLAY_TIMES, Stats::CURRENT_RUNNER_LEVEL};

struct LevelInfo {
  Vec2 range{0, 200};                              // where it starts and ends
  float finishTagPosX = 0, distancePanelPosX = 0;  // of the distance bar, in canvas units
  FIELDS(range, finishTagPosX, distancePanelPosX)
};

struct IntensityZone {
  float minDistance = 0;
  float difficultyModifier = 0;  // 0: rest; else how far all pairs below go from their first number to their second
  float speedModifier = 0;       // the same for the dog's speed
  FIELDS(minDistance, difficultyModifier, speedModifier)
};

class LevelGenerator : public MonoSingleton<LevelGenerator> {
 public:
  // The road begins before the dog; the last units before the finish are free of obstacles, and a little later of bones.
  static constexpr float GROUND_OFFSET = -6, FREE_BEFORE_FINISH = 13, BONELESS_BEFORE_FINISH = 10;
  static constexpr float REST = 0.001f, HARD = 0.4f;

  std::vector<LevelInfo> levels;
  Ref<Object> startFlag, finishFlag;
  TemplateName groundPrefab, smallGroundObstaclePrefab, bigGroundObstaclePrefab;
  Ref<Object> groundParent;
  float groundHeight = 0;
  Vec2 bigGroundObstacleChance{0, 0};
  TemplateName platformPrefab, bigPlatformPrefab, smallRoadObstaclePrefab, bigRoadObstaclePrefab, hoopPrefab;
  Ref<Object> platformsParent;
  float platformHeight = 0, roadObstacleHeight = 0, hoopHeight = 0;
  float minDistanceForSmallGroundObstacles = 0, minDistanceForBigGroundObstacle = 0, minDistanceForSmallPlatform = 0;
  float minDistanceForBigPlatform = 0, minDistanceForHoop = 0, minDistanceForBigRoadObstacle = 0, minDifficultyForBigObstacles = 0;
  Vec2 smallPlatformChance{0, 0}, bigPlatformChance{0, 0}, smallRoadObstacleChance{0, 0}, bigRoadObstacleChance{0, 0}, hoopChance{0, 0};
  Vec2 minSpaceFromSmallPlatform{0, 0}, minSpaceFromBigPlatform{0, 0}, minSpaceFromSmallObstacle{0, 0}, minSpaceFromBigObstacle{0, 0};
  TemplateName bonesWavePatternPrefab;
  float bonesWavePatternChance = 0, bonesWavePatternHeight = 0, minDistanceBetweenBonesPatterns = 0, minSpaceFromRestZone = 0;
  std::vector<IntensityZone> intensityZones;  // nearest first
  int zoneIndexOffsetAfterLoop = 0;           // after the last level this one comes again
  int levelChunkSize = 16;
  float chunkSizeToDestroy = 0.25f, minDistanceToDestroyedObject = 10;
  Ref<Object> finishMarker, distanceBar;
  std::vector<Ref<Text>> levelTexts;
  float groundOffset = 0;  // moves themes and music against the road
  FIELDS(NEEDED(levels), startFlag, finishFlag, NEEDED(groundPrefab), smallGroundObstaclePrefab, bigGroundObstaclePrefab, groundParent,
         groundHeight, bigGroundObstacleChance, platformPrefab, bigPlatformPrefab, smallRoadObstaclePrefab, bigRoadObstaclePrefab,
         hoopPrefab, platformsParent, platformHeight, roadObstacleHeight, hoopHeight, minDistanceForSmallGroundObstacles,
         minDistanceForBigGroundObstacle, minDistanceForSmallPlatform, minDistanceForBigPlatform, minDistanceForHoop,
         minDistanceForBigRoadObstacle, minDifficultyForBigObstacles, smallPlatformChance, bigPlatformChance, smallRoadObstacleChance,
         bigRoadObstacleChance, hoopChance, minSpaceFromSmallPlatform, minSpaceFromBigPlatform, minSpaceFromSmallObstacle,
         minSpaceFromBigObstacle, bonesWavePatternPrefab, bonesWavePatternChance, bonesWavePatternHeight, minDistanceBetweenBonesPatterns,
         minSpaceFromRestZone, NEEDED(intensityZones), zoneIndexOffsetAfterLoop, levelChunkSize, chunkSizeToDestroy,
         minDistanceToDestroyedObject, finishMarker, distanceBar, levelTexts, groundOffset)

  void OnFirstRun() override;
  void OnPhysicsStep() override;

  const LevelInfo& GetCurrentLevelInfo() const { return levels.at(static_cast<std::size_t>(currentLevel_)); }
  int GetCurrentLevel() const { return visibleLevel_; }  // completed ones: what the player sees is one more
  const IntensityZone& GetCurrentIntensityZone() const { return intensityZones.at(zone_); }
  void SaveCurrentLevel(int reward, float playTime);  // it is won
  void PlaySpecificLevel(int level);

 private:
  // How many tiles have been laid since the last of each kind.
  enum Kind { SmallObstacle, BigObstacle, SmallPlatform, BigPlatform, BonesWave, KindCount };

  bool IsPlayable() const;
  void ChooseLevel();
  void PlaceEverything();
  std::size_t FindZone() const;
  void RecalculateModifiers();
  float GetModifiedValue(Vec2 range) const { return Lerp(range.x, range.y, GetCurrentIntensityZone().difficultyModifier); }
  float Distance() const;
  bool IsRest() const { return std::abs(GetCurrentIntensityZone().difficultyModifier) < REST; }

  void PrepareLevel(int size);
  Object* LayGroundObstacle();
  void PlaceAboveRoad();
  void PlaceRoadObstacle();
  void PlacePlatform();
  void TryBonesWave();
  void Append(Object& piece);
  bool CanSpawnBonesWave() const;
  bool CanSpawnObstacle() const;
  void SpawnObstacle(const std::string& prefab, Vec3 place, Kind counter, float chance);

  int currentLevel_ = 0, visibleLevel_ = 0;
  std::size_t zone_ = 0, firstZone_ = 0;
  bool hasZone_ = false;
  float currentGroundX_ = 0, currentGroundZ_ = 0;
  std::vector<Ref<Object>> objectsToDestroy_;  // in the order they were laid
  int groundCountFrom_[KindCount] = {};
  int minSpaceFrom_[KindCount] = {};
};

}  // namespace MiniGames::Runner
