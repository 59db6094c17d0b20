/*
 * Turns the letters of a layout into a grid of cell types and back, and writes the grid as a JSON
 * template. Both ways go through the level generator's cellKinds, so its instance must exist.
 * Whatever replaces the rows ends in Resize, which makes them all equally long.
 */
#include "game/minigames/match2/layout_creator.h"

#include "game/minigames/match2/level_generator.h"

namespace Match2 {

REGISTER_COMPONENT(LayoutCreator);

void LayoutCreator::Resize(int newWidth, int newHeight) {
  width = std::max(1, newWidth), height = std::max(1, newHeight);
  rows.resize(static_cast<std::size_t>(height));
  // New cells become n; a smaller size cuts off cells at the right and rows at the bottom.
  for (Row& row : rows) row.cells.resize(static_cast<std::size_t>(width), GridTileType::n);
}

void LayoutCreator::ResetValues() {
  rows.clear();
  Resize(width, height);
}

// A letter that nobody knows becomes a bomb: it can't be overlooked.
GridTileType LayoutCreator::FindType(char letter) const {
  const auto& kinds = LevelGenerator::instance->cellKinds;
  const auto at = std::find_if(kinds.begin(), kinds.end(), [&](auto& kind) { return kind.letter == std::string(1, letter); });
  return at == kinds.end() ? GridTileType::bombA : static_cast<GridTileType>(at - kinds.begin());
}

void LayoutCreator::CopyLayout() {
  if (!layoutToCopy) return;
  rows.clear();
  for (const std::string& line : layoutToCopy->tileLines) {
    rows.emplace_back();
    for (const char letter : line) rows.back().cells.push_back(FindType(letter));
  }
  // The last line sets the width: lines of 6, 6 and 5 letters give 5, and longer rows are cut.
  Resize(rows.empty() ? 1 : static_cast<int>(rows.back().cells.size()), static_cast<int>(rows.size()));
}

std::vector<std::string> LayoutCreator::TileLines() const {
  std::vector<std::string> lines;
  for (const Row& row : rows) {
    lines.emplace_back();
    for (const GridTileType cell : row.cells) lines.back() += LevelGenerator::instance->cellKinds.at(static_cast<std::size_t>(cell)).letter;
  }
  return lines;
}

std::filesystem::path LayoutCreator::SaveAsPrefab() const {
  // Height comes first: 6 rows of 8 cells add "(6x8)".
  const std::string name = fileName + (appendDimensionsToName ? Format("({0}x{1})", height, width) : "");
  std::string text = "{ \"name\": \"" + name + "\", \"active\": false, \"components\": { \"Match2::LevelLayout\": { \"tileLines\": [";
  const char* separator = "\n";
  // The first line gets a bare line break and the later ones a comma too, as JSON allows no comma
  // at the end.
  for (const std::string& line : TileLines()) text += std::exchange(separator, ",\n") + ("  \"" + line + "\"");
  const auto file = engine::Files::Persistent() / (saveFolderPath + namePrefix + name + ".json");
  return engine::Files::Write(file, text + " ] } } }\n") ? file : std::filesystem::path();
}

}  // namespace Match2
