#pragma once
// LayoutCreator: draws boards for Match2. It is a developer's tool: it holds a grid of cells, can read a board into it, and writes the grid
// as a template that content takes as it is. The developer console has a page for it.

#include "game/minigames/match2/level_layout.h"

namespace Match2 {

// In the order of the level generator's cellKinds, which say what each one stands for.
NAMED_ENUM(GridTileType, n = 0, spread, emptyTop, emptyBot, bombA, bombH, bombV)

class LayoutCreator : public Component {
 public:
  struct Row {
    std::vector<GridTileType> cells;
    FIELDS(cells)
  };

  std::string saveFolderPath = "Assets/Scripts/MiniGames/Match2/", fileName = "Layout", namePrefix;  // below the folder of saved games
  bool appendDimensionsToName = false;
  int height = 6, width = 6;
  std::vector<Row> rows;  // the top one first
  Ref<LevelLayout> layoutToCopy;
  FIELDS(saveFolderPath, fileName, namePrefix, appendDimensionsToName, height, width, rows, layoutToCopy)

  void OnCreated() override { Resize(width, height); }
  void Resize(int newWidth, int newHeight);  // what is drawn stays
  void ResetValues();
  void CopyLayout();
  std::vector<std::string> TileLines() const;
  std::filesystem::path SaveAsPrefab() const;  // where it is now; empty when it can't be written

 private:
  GridTileType FindType(char letter) const;
};

}  // namespace Match2
