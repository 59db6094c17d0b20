// What can be wrong with the level table, said when the game is loaded.

#include "game/minigames/match2/level_generator.h"

namespace Match2 {

namespace {

// The check walks the table from preset to difficulty, type and single layout, and writes down
// what breaks a rule together with the path that leads there. Each level adds its own part to that
// path. Nothing stops at the first problem, so one run lists them together. The size of a
// variation's tile pool is kept in pool_ while the levels below it are checked against it.
class TableCheck {
 public:
  std::vector<std::string> problems;

  void Check(const LevelGenerator::DifficultyPreset& preset) {
    const std::string place = Format("LOCATION: From lvl: {0}", preset.applyFromLevel);
    Expect(preset.difficultyVariations.size() == engine::EnumEntries<Difficulty>().size(),
           "Difficulty variation count must be equal to Difficulty enum count!", place);
    for (const auto& variation : preset.difficultyVariations)
      Check(variation, Format("{0} | Difficulty: {1}", place, EnumName(variation.difficulty)));
  }
  // The condition is the one that should hold; the problem is recorded when it does not.
  void Expect(bool fine, const char* problem, const std::string& place) {
    if (!fine) problems.push_back(std::string(problem) + "\n" + place);
  }

 private:
  void Check(const LevelGenerator::VariationsByDifficulty& variation, const std::string& place) {
    // This comes first, since Fits and IsCount measure against it in the checks below.
    pool_ = variation.tilePool.size();
    Expect(variation.layoutVariations.size() == engine::EnumEntries<LevelType>().size(),
           "Layout variation count must be equal to Types enum count!", place);
    Expect(Fits(variation.goalVariations), "Goal variation cannot contain more tiles per goal than there are available tiles! ", place);
    for (const auto& kind : variation.layoutVariations) Check(kind, Format("{0} | Type: {1}", place, EnumName(kind.type)));
  }
  void Check(const LevelGenerator::LayoutVariations& kind, const std::string& place) {
    Expect(IsCount(kind.differentTileCount), "Different tile count cannot be higher than pool count, or lower than 1!", place);
    for (std::size_t i = 0; i < kind.levelLayouts.size(); ++i) {
      const LevelGenerator::Layout& layout = kind.levelLayouts[i];
      const std::string element = Format("{0} | Element: {1}", place, static_cast<int>(i));
      // A layout finds itself too, so a count of 1 means unique. One that stands there twice is
      // reported at both places, and two empty entries count as duplicates of each other.
      const auto isSame = [&](auto& other) { return other.levelLayout.get() == layout.levelLayout.get(); };
      Expect(static_cast<bool>(layout.levelLayout), "Empty layout found, remove it!", element);
      Expect(std::count_if(kind.levelLayouts.begin(), kind.levelLayouts.end(), isSame) == 1, "Duplicate layouts found!", element);
      // A layout's own numbers matter when its override is switched on; otherwise they are left
      // unchecked.
      if (layout.overrideParams) CheckOwn(layout, element);
    }
  }
  void CheckOwn(const LevelGenerator::Layout& layout, const std::string& place) {
    const auto& goals = layout.goalVariations;
    // Both are asked for: at least one goal variation, and none among them without tiles.
    const bool hasGoals = !goals.empty() && std::none_of(goals.begin(), goals.end(), [](auto& one) { return one.tilesPerGoal.empty(); });
    Expect(layout.turns != 0, "**[Override Params]** Turns cannot be 0 ", place);
    Expect(IsCount(layout.differentTileCount),
           "**[Override Params]** Different Tile Count cannot be higher than pool count, or lower than 1!", place);
    Expect(hasGoals, "**[Override Params]** Empty goals ", place);
    Expect(Fits(goals), "**[Override Params]** Goal variation cannot contain more tiles per goal than there are available tiles! ", place);
  }
  // An empty list passes here, so whether there are goals at all has to be asked separately.
  bool Fits(const std::vector<LevelGenerator::GoalVariation>& goals) const {
    return std::all_of(goals.begin(), goals.end(), [&](auto& one) { return one.tilesPerGoal.size() <= pool_; });
  }
  // With a pool of 5 the counts 1 to 5 pass; with an empty pool no count does.
  bool IsCount(int count) const { return count >= 1 && count <= static_cast<int>(pool_); }
  std::size_t pool_ = 0;
};

}  // namespace

// An empty result means that no problem was found. A table without presets gives the one message
// about being empty, as the loop then has nothing to visit.
std::vector<std::string> LevelGenerator::CheckTable() const {
  TableCheck check;
  check.Expect(!levelParams.empty() && !difficultyPresets.empty(), "The level table is empty!", Name());
  for (const DifficultyPreset& preset : difficultyPresets) check.Check(preset);
  return check.problems;
}

}  // namespace Match2
