/*
 * Lays the road ahead of the dog and takes it away behind. The first run chooses the saved level,
 * puts the dog at its start, finds the intensity zone and lays the first chunk; this order
 * matters, because the zone depends on the dog's distance and the laying on the zone. Afterwards
 * each physics step checks the zone and trades old pieces for new ones. The counters in
 * groundCountFrom_ keep things apart: plain tiles raise them, and a new obstacle, platform or wave
 * sets its own back to 0.
 */
#include "game/minigames/runner/level_generator.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/runner/themes.h"
#include "game/minigames/scene/way_shown.h"

namespace MiniGames::Runner {

// Before the dog, which starts where this puts it.
REGISTER_COMPONENT(LevelGenerator).Operation("PlaySpecificLevel", &LevelGenerator::PlaySpecificLevel).Priority(-10);

namespace {

void MoveToX(const Ref<Object>& element, float x) {
  if (element && element->Rectangle()) element->Rectangle()->SetPosition({x, element->Rectangle()->position.y});
}

}  // namespace

// --- the level ------------------------------------------------------------------------------------

bool LevelGenerator::IsPlayable() const {
  const auto complain = [this](const char* what) {
    engine::Log::Error(what, Name());
    return false;
  };
  // The loop needs at least one level and one zone from this index on. With 5 levels and an offset
  // of 5, looped in ChooseLevel would be 0 and the modulo would divide by it.
  if (static_cast<int>(levels.size()) <= zoneIndexOffsetAfterLoop) return complain("levels must go on after zoneIndexOffsetAfterLoop");
  if (static_cast<int>(intensityZones.size()) <= zoneIndexOffsetAfterLoop)
    return complain("intensityZones must go on after zoneIndexOffsetAfterLoop");
  return MovementController::instance ? true : complain("there is no dog to lay a road for");
}

void LevelGenerator::OnFirstRun() {
  if (!IsPlayable()) return SetEnabled(false);
  ChooseLevel();
  PlaceEverything();
  kRunner.Report("play_times");
  RecalculateModifiers();
  PrepareLevel(levelChunkSize);
}

// After the last level those from the loop's first one on come again and again. The way that is shown grows on.
void LevelGenerator::ChooseLevel() {
  visibleLevel_ = currentLevel_ = std::max(0, SavedStats::GetStat(Stats::CURRENT_RUNNER_LEVEL));
  kRunner.CountEntry();
  for (const auto& text : levelTexts)
    if (text) text->Set(Format("LEVEL {0}", visibleLevel_ + 1));
  const int count = static_cast<int>(levels.size()), first = zoneIndexOffsetAfterLoop, looped = count - first;
  if (visibleLevel_ < count) return;
  // With 10 levels and a loop from index 4, six levels repeat: visible level 10 plays 4, 15 plays
  // 9 and 16 plays 4 again.
  currentLevel_ = first + (visibleLevel_ - count) % looped;
  // From now on FindZone passes over the zones before the loop.
  firstZone_ = static_cast<std::size_t>(first);
  // In the same example levels 10 to 15 are pass 1 and 16 begins pass 2. If the looped stretch
  // runs from 800 to 2000, pass 2 hands over 2400, while distanceTravelled itself stays within the
  // level's range.
  const int passes = (visibleLevel_ - count) / looped + 1;
  const float length = levels.back().range.y - levels[static_cast<std::size_t>(first)].range.x;
  MovementController::instance->SetStartingDistance(static_cast<float>(passes) * length);
}

void LevelGenerator::PlaceEverything() {
  const LevelInfo& level = GetCurrentLevelInfo();
  currentGroundX_ = level.range.x + GROUND_OFFSET;
  MoveToX(finishMarker, level.finishTagPosX);
  MoveToX(distanceBar, level.distancePanelPosX);
  MovementController& dog = *MovementController::instance;
  // Gives 0 at the start and 1 at the finish: 250 in a range of 200 to 400 is 0.25. The lambda
  // keeps a reference into levels, so that list must not change while it is in use.
  WayShown::part.Answer(*this, [&dog, &level] { return (dog.distanceTravelled - level.range.x) / (level.range.y - level.range.x); });
  dog.object().SetPosition({level.range.x, dog.object().Position().y, 0});
  // RecalculateModifiers and PrepareLevel read this distance, so it must be set before they run.
  dog.distanceTravelled = level.range.x;
  if (startFlag) startFlag->SetPosition({level.range.x, 0, 0});
  if (finishFlag) finishFlag->SetPosition({level.range.y, 0, 0});
}

// Raised before it is booked: a win with 3 levels done passes on 4. A second call for the same win
// would count another level.
void LevelGenerator::SaveCurrentLevel(int reward, float playTime) { kRunner.BookWin(++visibleLevel_, reward, playTime); }

void LevelGenerator::PlaySpecificLevel(int level) {
  SavedStats::SetStat(Stats::CURRENT_RUNNER_LEVEL, std::max(0, level));
  ScenesManagement::instance->ReloadCurrentScene();
}

// --- how hard it is now ---------------------------------------------------------------------------

float LevelGenerator::Distance() const { return MovementController::instance->distanceTravelled; }

// The last one that has been reached; before all of them the first.
std::size_t LevelGenerator::FindZone() const {
  std::size_t best = firstZone_;
  float gap = kInfinity;
  for (std::size_t i = firstZone_; i < intensityZones.size(); ++i) {
    const float passed = Distance() - intensityZones[i].minDistance;
    // With zones at 0, 100 and 250 and a distance of 180, the gaps are 180, 80 and -70, so the
    // second is chosen. Of two zones with the same distance the later wins.
    if (passed >= 0 && passed <= gap) best = i, gap = passed;
  }
  return best;
}

void LevelGenerator::RecalculateModifiers() {
  const std::size_t zone = FindZone();
  // hasZone_ lets the first call through even when the zone is 0, which zone_ holds from the
  // start; otherwise the spaces would stay 0 and the speed would not be set.
  if (hasZone_ && zone == zone_) return;
  hasZone_ = true;
  zone_ = zone;
  // GetModifiedValue reads zone_, so that is set first. The cast cuts off: from 8 to 3 at
  // difficulty 0.5 gives 5.5, hence 5 tiles.
  minSpaceFrom_[SmallObstacle] = static_cast<int>(GetModifiedValue(minSpaceFromSmallObstacle));
  minSpaceFrom_[BigObstacle] = static_cast<int>(GetModifiedValue(minSpaceFromBigObstacle));
  minSpaceFrom_[SmallPlatform] = static_cast<int>(GetModifiedValue(minSpaceFromSmallPlatform));
  minSpaceFrom_[BigPlatform] = static_cast<int>(GetModifiedValue(minSpaceFromBigPlatform));
  MovementController::instance->UpdateSpeed(MovementController::SPEED_LERP_TIME);
}

void LevelGenerator::OnPhysicsStep() {
  RecalculateModifiers();
  // With 16 pieces and a share of 0.25, pieces 0 to 3 may go and piece 4 is the one measured. The
  // check below also covers an empty list.
  const auto behind = static_cast<std::size_t>(chunkSizeToDestroy * static_cast<float>(objectsToDestroy_.size()));
  if (behind >= objectsToDestroy_.size()) return;
  const Ref<Object>& kept = objectsToDestroy_[behind];
  const float dog = MovementController::instance->object().Position().x;
  // If the measured piece is already gone, there is no distance to test and the older ones are
  // cleared at once.
  if (kept && dog - kept->Position().x <= minDistanceToDestroyedObject) return;
  for (std::size_t i = 0; i < behind; ++i)
    if (objectsToDestroy_[i]) objectsToDestroy_[i]->Destroy();
  // Also drops entries whose objects were ended elsewhere, so they do not count in the next share.
  std::erase_if(objectsToDestroy_, [](const Ref<Object>& piece) { return !piece; });
  PrepareLevel(static_cast<int>(chunkSizeToDestroy * static_cast<float>(levelChunkSize)));
}

// --- laying the road ------------------------------------------------------------------------------

// What stands on the road or hangs above it takes the time of two pieces, whether it comes or not.
void LevelGenerator::PrepareLevel(int size) {
  for (int i = 0; i < size; ++i) {
    Object* piece = nullptr;
    if (CanSpawnObstacle() && !IsRest()) {
      if (Random::Value() < GetModifiedValue(smallPlatformChance)) {
        // The extra count is spent here, but piece stays null, so a plain tile is still laid
        // underneath.
        ++i;
        PlaceAboveRoad();
      } else if (Distance() >= minDistanceForSmallGroundObstacles) {
        piece = LayGroundObstacle();
      }
    }
    // A ground obstacle whose template gave nothing ends up here too, so a plain tile fills its
    // place. The wave is tried first, while currentGroundX_ is still the near edge of the coming
    // tile.
    if (!piece) {
      TryBonesWave();
      piece = engine::Templates::Make(groundPrefab, groundParent.get());
      for (int& count : groundCountFrom_) ++count;
    }
    if (piece) Append(*piece);
  }
}

Object* LevelGenerator::LayGroundObstacle() {
  const float difficulty = GetCurrentIntensityZone().difficultyModifier;
  // Distance() is the dog's, not that of the place being laid, so a limit it passes affects only
  // pieces laid afterwards.
  const bool isBig = Random::Value() < GetModifiedValue(bigGroundObstacleChance) && difficulty >= HARD &&
                     Distance() >= minDistanceForBigGroundObstacle && difficulty >= minDifficultyForBigObstacles;
  groundCountFrom_[isBig ? BigObstacle : SmallObstacle] = 0;
  return engine::Templates::Make(isBig ? bigGroundObstaclePrefab : smallGroundObstaclePrefab, groundParent.get());
}

void LevelGenerator::PlaceAboveRoad() {
  if (Random::Value() < GetModifiedValue(smallRoadObstacleChance)) PlaceRoadObstacle();
  else if (Distance() >= minDistanceForSmallPlatform) PlacePlatform();
}

void LevelGenerator::PlaceRoadObstacle() {
  // Append lowers z by 0.0001 a piece, so 0.1 is as much as a thousand pieces.
  const float z = currentGroundZ_ - 0.1f;
  // The first kind whose limits are met is the only one tried: if a big obstacle then fails its
  // chance, no hoop or small one takes its place.
  if (Distance() >= minDistanceForBigRoadObstacle && GetCurrentIntensityZone().difficultyModifier >= minDifficultyForBigObstacles)
    SpawnObstacle(bigRoadObstaclePrefab, {currentGroundX_, roadObstacleHeight, z}, BigObstacle, GetModifiedValue(bigRoadObstacleChance));
  else if (Distance() >= minDistanceForHoop)
    SpawnObstacle(hoopPrefab, {currentGroundX_, hoopHeight, z}, SmallObstacle, GetModifiedValue(hoopChance));
  else SpawnObstacle(smallRoadObstaclePrefab, {currentGroundX_, roadObstacleHeight, z}, SmallObstacle, -1);
}

void LevelGenerator::PlacePlatform() {
  const Vec3 place(currentGroundX_, platformHeight, 0);
  if (GetCurrentIntensityZone().difficultyModifier >= HARD && Distance() >= minDistanceForBigPlatform)
    SpawnObstacle(bigPlatformPrefab, place, BigPlatform, GetModifiedValue(bigPlatformChance));
  else SpawnObstacle(platformPrefab, place, SmallPlatform, -1);
}

void LevelGenerator::TryBonesWave() {
  if (!IsRest() || currentGroundX_ >= GetCurrentLevelInfo().range.y - BONELESS_BEFORE_FINISH || !CanSpawnBonesWave()) return;
  if (static_cast<float>(groundCountFrom_[BonesWave]) < minDistanceBetweenBonesPatterns) return;
  SpawnObstacle(bonesWavePatternPrefab, {currentGroundX_, bonesWavePatternHeight, 0}, BonesWave, bonesWavePatternChance);
}

void LevelGenerator::Append(Object& piece) {
  objectsToDestroy_.emplace_back(piece);
  Vec3 offset(0);
  if (const auto* obstacle = piece.Get<GroundObstacle>()) offset = obstacle->offset;
  else if (const auto* ground = piece.Get<Ground>()) offset = ground->offset;
  const auto* picture = piece.Get<SpriteRenderer>();
  // The position is taken as the picture's middle, so half the width is added before placing and
  // half after. From 10, a tile 4 wide without offset stands at 12 and the next begins at 14.
  // Without a picture only the offset moves the road on.
  const float half = picture ? picture->Bounds().Size().x / 2 : 0;
  currentGroundX_ += offset.x + half;
  piece.SetPosition({currentGroundX_, offset.y + groundHeight, currentGroundZ_});
  currentGroundZ_ -= 0.0001f;
  currentGroundX_ += half;
}

bool LevelGenerator::CanSpawnBonesWave() const {
  // Relies on BonesWave standing after the obstacle and platform kinds in the enum. The counters
  // start at 0, so a round begins as if each kind had just been laid.
  for (int kind = 0; kind < BonesWave; ++kind)
    if (groundCountFrom_[kind] < minSpaceFrom_[kind]) return false;
  return true;
}

bool LevelGenerator::CanSpawnObstacle() const {
  // The wave's counter stands for the rest zone: obstacles wait until enough plain tiles follow
  // the last wave. With a finish at 200, none come from 187 on.
  return CanSpawnBonesWave() && static_cast<float>(groundCountFrom_[BonesWave]) >= minSpaceFromRestZone &&
         currentGroundX_ < GetCurrentLevelInfo().range.y - FREE_BEFORE_FINISH;
}

// A chance below 0: always.
void LevelGenerator::SpawnObstacle(const std::string& prefab, Vec3 place, Kind counter, float chance) {
  const float roll = Random::Value();
  // A chance of 0 never passes, as no roll is below it; 0.3 passes a roll of 0.1 but not one of
  // 0.3.
  if (chance >= 0 && chance <= roll) return;
  Object* made = engine::Templates::Make(prefab, platformsParent.get(), &place);
  if (!made) return;
  objectsToDestroy_.emplace_back(*made);
  // Reached only when something was made, so a failed draw leaves the counter alone and the next
  // tile may try again.
  groundCountFrom_[counter] = 0;
}

}  // namespace MiniGames::Runner
