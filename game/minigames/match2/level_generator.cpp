/*
 * Turns a level number into a playable board. The number picks an entry of levelParams and a
 * preset, and these lead to turns, goals, foods and layout, gathered in a LevelConfiguration. It
 * is stored through Match2DataHandler before the board is built, and a later GenerateLevel for the
 * same number rebuilds from it instead of drawing again. Both ways meet in MakeLevel.
 * OnLevelComplete marks the configuration as used up, so the next level is drawn anew.
 */
#include "game/minigames/match2/level_generator.h"

#include "game/minigames/match2/match2_data_handler.h"

namespace Match2 {

REGISTER_COMPONENT(LevelGenerator).Priority(-10);
REGISTER_COMPONENT(LevelLayout);

namespace {

// "match2/Item3" is saved as "Item3".
std::string NameOf(const std::string& tile) { return tile.substr(tile.rfind('/') + 1); }

// Gives a reference into the list itself, so the list must outlive its use. Of several matching
// entries the first counts, and none at all throws.
template <class List, class Member, class Value>
auto& OfKind(const List& list, Member member, Value value) {
  const auto at = std::find_if(list.begin(), list.end(), [&](auto& one) { return one.*member == value; });
  if (at == list.end()) throw std::runtime_error("the level table has no entry for " + EnumName(value));
  return *at;
}

}  // namespace

void LevelGenerator::OnCreated() {
  if (!Claim()) return;
  // What CheckTable finds is logged and does not stop the game here; a level that needs a missing
  // entry throws later, in OfKind.
  for (const std::string& problem : CheckTable()) engine::Log::Error(problem, Name());
}

// --- which entry of the table ---------------------------------------------------------------------

int LevelGenerator::GetLevelParamIndex(int level) const {
  const int count = static_cast<int>(levelParams.size());
  if (level < count) return level;
  // Division rounded up: how many times twelve must be taken off to land inside the table. With 30
  // entries, level 30 gives (1 + 11) / 12 = 1 and entry 18, level 41 gives entry 29, and level 42
  // takes two rounds back to 18. A table shorter than twelve can lead below zero, which the clamp
  // turns into entry 0.
  const int rounds = (level + 1 - count + PARAM_RESET_COUNT - 1) / PARAM_RESET_COUNT;
  return Clamp(level - PARAM_RESET_COUNT * rounds, 0, count - 1);
}

// The last preset in list order that begins at or before the level wins, so the list has to be
// sorted by applyFromLevel. The first one also serves levels before its own start; an empty list
// throws.
const LevelGenerator::DifficultyPreset& LevelGenerator::GetDifficultyPreset(int level) const {
  const DifficultyPreset* found = &difficultyPresets.at(0);
  for (const DifficultyPreset& preset : difficultyPresets)
    if (preset.applyFromLevel <= level) found = &preset;
  return *found;
}

// Levels of one difficulty and type take the boards of their kind in turn.
int LevelGenerator::FindLayoutIndex(int applyFromLevel, int currentLevel, int layoutCount) const {
  const auto paramsOf = [&](int level) { return levelParams.at(static_cast<std::size_t>(GetLevelParamIndex(level))); };
  const LevelParams own = paramsOf(currentLevel);
  // No turn is stored: the count is replayed from the preset's first level. With three boards, the
  // first four levels of equal params get 0, 1, 2 and 0. If the loop never runs, -1 is clamped to
  // 0.
  int index = -1;
  for (int level = applyFromLevel; level <= currentLevel; ++level)
    if (paramsOf(level) == own) index = index + 1 < layoutCount ? index + 1 : 0;
  return Clamp(index, 0, layoutCount - 1);
}

// --- putting a level together ---------------------------------------------------------------------

Level* LevelGenerator::GenerateLevel(int levelIndex) {
  return levelData && levelData->Holds(levelIndex) ? LoadLevel() : CreateNewLevel(levelIndex);
}

Level* LevelGenerator::CreateNewLevel(int levelIndex) {
  const int paramIndex = GetLevelParamIndex(levelIndex);
  const LevelParams params = levelParams.at(static_cast<std::size_t>(paramIndex));
  const DifficultyPreset& preset = GetDifficultyPreset(levelIndex);
  const auto& variation = OfKind(preset.difficultyVariations, &VariationsByDifficulty::difficulty, params.difficulty);
  const auto& kind = OfKind(variation.layoutVariations, &LayoutVariations::type, params.type);
  const int index = FindLayoutIndex(preset.applyFromLevel, levelIndex, static_cast<int>(kind.levelLayouts.size()));
  const Layout& layout = kind.levelLayouts.at(static_cast<std::size_t>(index));

  LevelConfiguration configuration{.turnsLeft = variation.turns, .currentParamIndex = paramIndex, .levelParams = params};
  configuration.tilesPerGoal = Random::Pick(variation.goalVariations).tilesPerGoal;
  int count = kind.differentTileCount;
  // An overriding layout replaces goals, turns and number of foods together, so all three must be
  // filled in for it.
  if (layout.overrideParams) {
    configuration.tilesPerGoal = Random::Pick(layout.goalVariations).tilesPerGoal;
    configuration.turnsLeft = layout.turns;
    count = layout.differentTileCount;
  }
  std::vector<TemplateName> pool = variation.tilePool;
  std::vector<std::string> tiles;
  // Drawn foods leave the pool, so none comes twice unless the pool lists it twice. Range has to
  // leave out its upper end, or pick could be the end of the pool. A small pool yields fewer
  // foods, but MakeLevel needs one for each goal.
  while (static_cast<int>(tiles.size()) < count && !pool.empty()) {
    const auto pick = pool.begin() + Random::Range(0, static_cast<int>(pool.size()));
    tiles.push_back(*pick);
    configuration.availableTilesNames.push_back(NameOf(*pick));
    pool.erase(pick);
  }
  configuration.layoutName = layout.levelLayout->Name();
  SaveLevelData(levelIndex, configuration);
  return MakeLevel(configuration, tiles, *layout.levelLayout);
}

// The table may have changed since the level was saved; then there is a new one in its place.
Level* LevelGenerator::LoadLevel() {
  const int index = levelData->currentLevel;
  const LevelConfiguration& saved = levelData->levelConfig;
  const LevelLayout* layout = GetLayoutPrefabByName(saved.layoutName, index);
  const std::vector<std::string> tiles = GetAvailableTilesByName(saved.availableTilesNames, index);
  // Foods are matched to goals by position, so a single lost one makes the saved level unusable.
  // The second size check keeps kinds.at(i) in MakeLevel within range.
  const char* problem = !layout ? "Cannot find previously saved layout in project files"
                        : tiles.size() < saved.availableTilesNames.size() || tiles.size() < saved.tilesPerGoal.size()
                            ? "Cannot find previously saved tiles in project files"
                            : nullptr;
  if (!problem) return MakeLevel(saved, tiles, *layout);
  engine::Log::Error(std::string("Exception thrown while loading level >\n") + problem, Name());
  return CreateNewLevel(index);
}

Level* LevelGenerator::MakeLevel(const LevelConfiguration& configuration, const std::vector<std::string>& tiles,
                                 const LevelLayout& layout) {
  Object* board = engine::Templates::Make(baseLevel);
  Level* level = board ? board->Get<Level>() : nullptr;
  if (!level) return nullptr;
  board->SetName(Format("Level[{0}]-{1} ({2})", levelData ? levelData->currentLevel : 0, EnumName(configuration.levelParams.difficulty),
                        EnumName(configuration.levelParams.type)));
  Tiles kinds;
  for (const std::string& tile : tiles) kinds.push_back(Example(tile));
  std::vector<Goal> goals;
  for (std::size_t i = 0; i < configuration.tilesPerGoal.size(); ++i)
    goals.push_back({kinds.at(i)->GetSprite(), kinds.at(i)->type, configuration.tilesPerGoal[i]});
  level->SetInitialParams(configuration.turnsLeft, kinds, GetTileLines(layout), std::move(goals));
  return level;
}

std::vector<Tiles> LevelGenerator::GetTileLines(const LevelLayout& layout) {
  std::vector<Tiles> lines;
  for (const std::string& drawn : layout.tileLines) {
    lines.emplace_back();
    for (const char letter : drawn) {
      // Equal letters share one example tile. Every character needs a kind, a blank too.
      const auto kind = std::find_if(cellKinds.begin(), cellKinds.end(), [&](auto& one) { return one.letter == std::string(1, letter); });
      if (kind == cellKinds.end())
        throw std::runtime_error(Format("{0} has an unknown letter: {1}", layout.Name(), std::string(1, letter)));
      lines.back().push_back(Example(kind->tile));
    }
  }
  return lines;
}

Ref<Tile> LevelGenerator::Example(const std::string& tile) {
  // A failed template leaves a null entry, which is tried again on the next call. The reference
  // stays valid because a std::map does not move its entries.
  Ref<Tile>& known = examples_[tile];
  if (known) return known;
  if (!examplesRoot_) {
    examplesRoot_ = Object::Create("Examples", &object());
    examplesRoot_->SetActive(false);
  }
  Object* made = engine::Templates::Make(tile, examplesRoot_.get());
  return known = made ? made->Get<Tile>() : nullptr;
}

// --- the record -----------------------------------------------------------------------------------

void LevelGenerator::SaveLevelData(int levelIndex, LevelConfiguration configuration) {
  if (!levelData) levelData.emplace();
  levelData->UpdateToNewLevel(levelIndex, std::move(configuration));
  Match2DataHandler::SaveLevelData(*levelData);
}
void LevelGenerator::OnLevelComplete() {
  if (!levelData) return;
  // Saved at once, so that a won level does not come back after a restart.
  levelData->OnLevelComplete();
  Match2DataHandler::SaveLevelData(*levelData);
}

const LevelLayout* LevelGenerator::GetLayoutPrefabByName(const std::string& name, int levelIndex) const {
  for (const auto& variation : GetDifficultyPreset(levelIndex).difficultyVariations)
    for (const auto& kind : variation.layoutVariations)
      for (const Layout& layout : kind.levelLayouts)
        if (layout.levelLayout && layout.levelLayout->Name() == name) return layout.levelLayout.get();
  return nullptr;
}

std::vector<std::string> LevelGenerator::GetAvailableTilesByName(const std::vector<std::string>& names, int levelIndex) const {
  std::vector<std::string> found;
  // Keeps the order of the names, takes the first match for each and leaves out what is missing;
  // LoadLevel notices by the shorter list.
  for (const std::string& name : names) {
    bool isFound = false;
    for (const auto& variation : GetDifficultyPreset(levelIndex).difficultyVariations)
      for (const std::string& tile : variation.tilePool)
        if (!isFound && NameOf(tile) == name) found.push_back(tile), isFound = true;
  }
  return found;
}

}  // namespace Match2
