#pragma once
// LevelGenerator: puts the levels of Match2 together. A table says how difficult each level is and of which type; the preset of that
// stretch of levels gives its turns, goals, foods and boards. Boards of a kind take turns, foods and goals are drawn. The result is
// saved, so that a level stays the same until it is won. After the last level of the table its last twelve start over.

#include "game/core/mono_singleton.h"
#include "game/minigames/match2/level.h"
#include "game/minigames/match2/level_data.h"
#include "game/minigames/match2/level_layout.h"

namespace Match2 {

class LevelGenerator : public MonoSingleton<LevelGenerator> {
 public:
  static constexpr int PARAM_RESET_COUNT = 12;

  struct GoalVariation {
    std::vector<int> tilesPerGoal;  // goal i is for the i-th food drawn
    FIELDS(tilesPerGoal)
  };
  struct Layout {
    bool overrideParams = false;  // the three values below count
    int turns = 0, differentTileCount = 0;
    std::vector<GoalVariation> goalVariations;
    Ref<LevelLayout> levelLayout;
    FIELDS(overrideParams, turns, differentTileCount, goalVariations, NEEDED(levelLayout))
  };
  struct LayoutVariations {
    LevelType type = LevelType::TypeNormal;
    int differentTileCount = 3;
    std::vector<Layout> levelLayouts;
    FIELDS(type, differentTileCount, levelLayouts)
  };
  struct VariationsByDifficulty {
    Difficulty difficulty = Difficulty::Easy;
    int turns = 20;
    std::vector<GoalVariation> goalVariations;
    std::vector<TemplateName> tilePool;
    std::vector<LayoutVariations> layoutVariations;
    FIELDS(difficulty, turns, goalVariations, tilePool, layoutVariations)
  };
  struct DifficultyPreset {
    int applyFromLevel = 0;
    std::vector<VariationsByDifficulty> difficultyVariations;
    FIELDS(applyFromLevel, difficultyVariations)
  };
  struct CellKind {
    std::string letter;  // in layouts
    TemplateName tile;   // that it stands for
    FIELDS(letter, tile)
  };

  std::vector<LevelParams> levelParams;  // entry i for level i
  std::vector<DifficultyPreset> difficultyPresets;
  std::vector<CellKind> cellKinds;
  TemplateName baseLevel;  // the board
  FIELDS(NEEDED(levelParams), NEEDED(difficultyPresets), cellKinds, NEEDED(baseLevel))

  std::optional<LevelData> levelData;  // none before the first level was ever made

  void OnCreated() override;
  Level* GenerateLevel(int levelIndex);  // the saved one, or a new one
  Level* CreateNewLevel(int levelIndex);
  void OnLevelComplete();

  int GetLevelParamIndex(int level) const;
  const DifficultyPreset& GetDifficultyPreset(int level) const;
  int FindLayoutIndex(int applyFromLevel, int currentLevel, int layoutCount) const;
  // One tile of a template, to copy from and to compare with; it lives hidden below the generator.
  Ref<Tile> Example(const std::string& tile);
  std::vector<Tiles> GetTileLines(const LevelLayout& layout);

 private:
  Level* LoadLevel();
  Level* MakeLevel(const LevelConfiguration& configuration, const std::vector<std::string>& tiles, const LevelLayout& layout);
  const LevelLayout* GetLayoutPrefabByName(const std::string& name, int levelIndex) const;
  std::vector<std::string> GetAvailableTilesByName(const std::vector<std::string>& names, int levelIndex) const;
  std::vector<std::string> CheckTable() const;  // what is wrong with it
  void SaveLevelData(int levelIndex, LevelConfiguration configuration);

  Ref<Object> examplesRoot_;
  std::map<std::string, Ref<Tile>> examples_;
};

}  // namespace Match2
