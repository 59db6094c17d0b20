/*
 * Builds a level from the bottom up and keeps count of the pet's row. SpawnLevel picks the level's
 * data, works out swing and view edges, has the sky made, then appends the ground, the rows and
 * the goal to platformRows_. The length of that list sets the height of the next row, so the order
 * of spawning is the order of heights. Each platform takes its environment from the sky at its own
 * height. During play UpdateRow looks a platform up in the same list, and progress is read from
 * the result.
 */
#include "game/minigames/jumper/level_generator.h"

#include "game/core/game_settings.h"
#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/minigames/jumper/platforms.h"
#include "game/minigames/scene/way_shown.h"

namespace Jumper {

REGISTER_COMPONENT(LevelGenerator);

// --- what a level is made of ----------------------------------------------------------------------

std::vector<SpawnPlatform> GeneratedLevelParamsSO::GetPlatforms() const {
  std::vector<SpawnPlatform> rows;
  // One magnet at most in a level: once it is placed, the chance is no longer rolled.
  bool hasMagnet = false;
  for (int i = 0; i < platformCount; ++i) {
    SpawnPlatform row{GetRandomPlatformType(), {}};
    if (!hasMagnet && Random::Value() < magnetSpawnChance) {
      row.spawnModifiers.push_back(SpawnModifier::MagnetPowerup);
      hasMagnet = true;
    }
    rows.push_back(row);
  }
  return rows;
}

// Two draws: each type first passes or fails its own chance, then one of those that passed is
// picked. With two types at 0.5 each, a quarter of the rows has no candidate and becomes Basic,
// and either type gets 37.5 percent.
PlatformType GeneratedLevelParamsSO::GetRandomPlatformType() const {
  std::vector<PlatformType> candidates;
  for (const PlatformSpawnChance& one : extraPlatformSpawnChance)
    if (Random::Value() < one.spawnChance) candidates.push_back(one.type);
  return candidates.empty() ? PlatformType::Basic : Random::Pick(candidates);
}

// The generated table wins when both are set. With neither the result is null, which SpawnLevel
// checks before it builds.
const LevelParamsSO* LevelGenerator::LevelData::Params() const {
  if (generatedLevelParams) return generatedLevelParams.get();
  return levelParams.get();
}

std::string LevelGenerator::LevelData::ParamsName() const {
  return generatedLevelParams ? generatedLevelParams.Name() : levelParams.Name();
}

// The difficulty goes by the whole level index, not by how far it is past the last level: index 20
// with a list of three gives 20 % 3 = 2, the third entry. An empty list means Easy and also avoids
// a remainder by zero.
const LevelGenerator::LevelData& LevelGenerator::GetDynamicLevel(int currentLevel) const {
  const Difficulty difficulty = loopLevelDifficulties.empty()
                                    ? Difficulty::Easy
                                    : loopLevelDifficulties[static_cast<std::size_t>(currentLevel) % loopLevelDifficulties.size()];
  Log::Message(Format("-Max levels reached, spawning dynamic level. Difficulty: {0}", EnumName(difficulty)), Color(0, 1, 1, 1));
  return difficulty == Difficulty::Easy   ? easyLevelDynamicPreset
         : difficulty == Difficulty::Hard ? hardLevelDynamicPreset
                                          : mediumLevelDynamicPreset;
}

// In whole hundredths: 1.6 ten times is 16, not a little more.
int LevelGenerator::CalculateLevelReward(const std::vector<SpawnPlatform>& platforms) {
  int hundredths = 0;
  for (const SpawnPlatform& one : platforms)
    hundredths += one.type == PlatformType::Cracked ? 185 : one.type == PlatformType::Spaceship ? 170 : 160;
  // Adding 99 rounds up to whole coins: seven Basic and two Cracked make 1490, so (1490 + 99) /
  // 100 = 15. The limits hold before the modifier, so the payout itself can lie outside 10 to 50.
  // The last cast drops fractions: 15 times 1.5 pays 22.
  const int coins = Clamp((hundredths + 99) / 100, 10, 50);
  return static_cast<int>(GameSettings::GetJumperRewardModifier() * static_cast<float>(coins));
}

// --- building -------------------------------------------------------------------------------------

void LevelGenerator::OnCreated() {
  if (!Claim()) return;
  // -1 stands for "nothing stored", so the parallax ranges must not be able to produce it.
  const auto saved = [](const char* key, float otherwise) {
    const float value = engine::Preferences::GetFloat(key, -1);
    return value == -1 ? otherwise : value;
  };
  parallax = saved(PARALLAX, defaultParallax), parallaxIncrement = saved(PARALLAX_INCREMENT, defaultParallaxIncrement);
  // All start silent; SetEnvironmentAmbience later fades in the one that fits.
  for (const EnvironmentAmbience& one : environmentsAmbiences)
    if (one.audioSource) one.audioSource->volume = 0;
  // The lower limit of 1 prevents a division by zero while no rows exist yet.
  WayShown::part.Answer(*this,
                        [this] { return static_cast<float>(currentRow_) / std::max(1.0f, static_cast<float>(platformRows_.size())); });
}

int LevelGenerator::SpawnLevel(int levelIndex, float screenHeight) {
  const LevelData& level =
      levelIndex < static_cast<int>(levels.size()) ? levels[static_cast<std::size_t>(levelIndex)] : GetDynamicLevel(levelIndex);
  const LevelParamsSO* params = level.Params();
  levelBackground_ = level.levelBackground;
  // Gives a reward of 0 and leaves the level unbuilt, before anything uses the missing pointers.
  if (!params || !levelBackground_) return engine::Log::Error(Format("level {0} lacks its table or its sky", levelIndex + 1), Name()), 0;
  const Vec2 range = level.startHeightRange;
  levelStartHeight_ = range.x != 0 && range.y != 0 ? Random::Range(range.x, range.y) : level.startHeight;
  // Must come before the sky and the rows: the sky needs the edges of the view, the rows the
  // limits of the swing.
  SetBounds(*params);
  levelBackground_->SpawnParallaxLayers(parallax, parallaxIncrement, {screenHeight / 2, leftMaxBound, rightMaxBound});

  const std::vector<SpawnPlatform> rows = params->GetPlatforms();
  // The ground has to be row 0, so that the first row of the table stands one heightDistance above
  // it.
  SpawnBase(levelStartHeight_);
  for (const SpawnPlatform& row : rows) SpawnRow(row);
  // The goal is not part of rows, so it adds nothing to the reward below.
  SpawnRow({PlatformType::Win, {}});
  Log::Message(Format("Spawning level: {0} | Params: {1} | Background: {2} | Start height: {3}", levelIndex + 1, level.ParamsName(),
                      levelBackground_->Name(), levelStartHeight_),
               Colors::green);
  const int reward = CalculateLevelReward(rows);
  Log::Message(Format("Reward for win: {0}", reward), Colors::white);
  return reward;
}

void LevelGenerator::SetBounds(const LevelParamsSO& params) {
  const Camera& camera = *Camera::Main();
  platformMovementSpeed = params.platformSpeed;
  // With a multiplier of 1 and a limit of 6, speed 4 swings 4 units to each side, while speed 8 is
  // held at 6.
  float swing = params.platformSpeed * platformSpeedToBoundsMult;
  if (swing > maxBoundsDistance) {
    Log::Message(Format("Bounds distance too big: {0} changing to: {1}...", swing, maxBoundsDistance), Colors::red);
    swing = maxBoundsDistance;
  }
  Log::Message(Format("Platform speed: {0}  |  Bounds: {1}", platformMovementSpeed, swing), Colors::green);
  const float middle = camera.object().Position().x;
  leftBound = middle - swing, rightBound = middle + swing;
  // The edges are measured at the generator's distance from the camera, since in a perspective
  // view they depend on depth.
  const float depth = object().Position().z - camera.object().Position().z;
  leftMaxBound = camera.ViewportToWorld({0, 0}, depth).x, rightMaxBound = camera.ViewportToWorld({1, 0}, depth).x;
}

// A type without an entry falls back to the first prefab, so the list must not be empty: at(0)
// would throw. It also throws when the template makes nothing, so callers get a real object.
Object& LevelGenerator::MakePlatform(PlatformType type, Vec3 position) {
  const auto found = std::find_if(platformsPrefabs.begin(), platformsPrefabs.end(), [&](auto& one) { return one.type == type; });
  const PlatformPrefab& prefab = found == platformsPrefabs.end() ? platformsPrefabs.at(0) : *found;
  Object* made = engine::Templates::Make(prefab.prefab, nullptr, &position);
  if (!made) throw std::runtime_error("there is no platform " + prefab.prefab);
  return *made;
}

// Serves both the start and the second chance. The pet is placed before it is switched on, and
// keeps its own z.
void LevelGenerator::SpawnBase(float height) {
  Object& made = MakePlatform(PlatformType::Basic, {0, height, 0});
  auto& platform = *made.Get<PlatformBase>();
  platform.Initialize(true, levelBackground_->GetPlatformEnvironment(height));
  platformRows_.push_back({{platform}});
  if (!bunny) return;
  bunny->SetPosition({0, height + PET_HEIGHT, bunny->Position().z});
  bunny->SetActive(true);
}

void LevelGenerator::SpawnRow(const SpawnPlatform& spawn) {
  // With start height 2 and distance 3, the row after the ground stands at 2 + 3 * 1 = 5 and the
  // next at 8. A ground added by RespawnPlatform counts as well, so rows spawned after one would
  // leave a gap.
  const float height = levelStartHeight_ + heightDistance * static_cast<float>(platformRows_.size());
  Object& made = MakePlatform(spawn.type, {Random::Range(leftBound, rightBound), height, 0});
  const Environment environment = levelBackground_->GetPlatformEnvironment(height);
  if (spawn.type == PlatformType::Spaceship) return SpawnSpaceships(spawn, made, environment);
  auto& platform = *made.Get<PlatformBase>();
  platform.Initialize(false, environment);
  ApplyPlatformModifiers(spawn, platform);
  platformRows_.push_back({{platform}});
}

// As many as fill the view and one more, evenly. A narrow view still needs one that follows.
void LevelGenerator::SpawnSpaceships(const SpawnPlatform& spawn, Object& made, Environment environment) {
  const float width = SpaceshipPlatform::PLATFORM_WIDTH;
  // Slower ships fly closer together: at speed 2 of 4 a gap of 3.5 becomes 1.75, though not less
  // than a ship's width. The tutorial keeps the full gap.
  float gap = spaceshipPlatformSpawnDistance;
  if (!spawn.Has(SpawnModifier::IsTutorial))
    gap = Clamp(gap * Clamp01(platformMovementSpeed / SPACESHIP_SPAWN_DISTANCE_TARGET_SPEED), width, gap);
  // This is the width of the view only while its middle is at x 0.
  const float span = 2 * rightMaxBound;
  const int count = std::max(1, static_cast<int>(std::floor(span / (width + gap))));
  // Shares out what is left over: a span of 10 with 3 per ship gives 3 ships at steps of 3.33. The
  // first ship comes on top of these.
  const float step = span / static_cast<float>(count);

  auto& first = *made.Get<SpaceshipPlatform>();
  first.InitializeSpaceship(step, environment);
  std::vector<Ref<SpaceshipPlatform>> all;
  PlatformRow row;
  for (int k = 1; k <= count; ++k) {
    // The others queue behind the first, so to its right when it moves left.
    const float behind = (first.IsMovingLeft() ? 1.0f : -1.0f) * step * static_cast<float>(k);
    auto& next = *MakePlatform(PlatformType::Spaceship, made.Position() + Vec3(behind, 0, 0)).Get<SpaceshipPlatform>();
    next.InitializeSpaceshipNeighbour(step, environment, first);
    all.emplace_back(next), row.platforms.emplace_back(next);
  }
  all.emplace_back(first), row.platforms.emplace_back(first);
  // Only now is the list complete, so each ship gets the whole row, itself included.
  for (const auto& one : all) one->AddNeighbours(all);
  ApplyPlatformModifiers(spawn, first);
  // The whole group is one entry, so it raises the next row by one step only.
  platformRows_.push_back(row);
}

// Modifiers other than coin and magnet spawn nothing here. IsTutorial only keeps the magnet's
// platform at its usual speed.
void LevelGenerator::ApplyPlatformModifiers(const SpawnPlatform& spawn, PlatformBase& platform) {
  for (const SpawnModifier modifier : spawn.spawnModifiers) {
    if (modifier == SpawnModifier::Coin) platform.SpawnCoin();
    if (modifier != SpawnModifier::MagnetPowerup) continue;
    platform.SpawnMagnetPowerup();
    if (!spawn.Has(SpawnModifier::IsTutorial)) platform.SetSpeedMultiplier(MAGNET_SPEED);
  }
}

// --- while it is played ---------------------------------------------------------------------------

void LevelGenerator::RespawnPlatform(float lastPlatformHeight) { SpawnBase(lastPlatformHeight); }

void LevelGenerator::UpdateRow(const PlatformBase& currentPlatform) {
  const auto has = [&](const PlatformRow& row) {
    return std::any_of(row.platforms.begin(), row.platforms.end(), [&](auto& one) { return one == &currentPlatform; });
  };
  // A platform found in no row gives the number of rows, one past the last valid index.
  currentRow_ = static_cast<int>(std::find_if(platformRows_.begin(), platformRows_.end(), has) - platformRows_.begin());
}

void LevelGenerator::SetEnvironmentAmbience(Environment environment) {
  // The exchange gives the old flag, so the very first fade takes 2.5 times as long as later ones.
  const float seconds = (std::exchange(ambienceWasSet_, true) ? 1.0f : 2.5f) * ambienceTransitionDur;
  for (const EnvironmentAmbience& one : environmentsAmbiences) {
    if (!one.audioSource) continue;
    const float volume = one.environment == environment ? one.maxVolume : 0;
    if (one.audioSource->volume != volume) Tweens::Volume(*one.audioSource, volume, seconds);
  }
}

// Stored at once, for OnCreated to read back. With a range of 0 to 0.9, a value of 0.5 becomes
// 0.45.
void LevelGenerator::ChangeParallaxStrength(float value) {
  engine::Preferences::Set(PARALLAX, parallax = Lerp(parallaxRange.x, parallaxRange.y, value));
}
void LevelGenerator::ChangeParallaxLayers(float value) {
  engine::Preferences::Set(PARALLAX_INCREMENT, parallaxIncrement = Lerp(parallaxIncrementRange.x, parallaxIncrementRange.y, value));
}

}  // namespace Jumper
