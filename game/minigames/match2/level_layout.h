#pragma once
// LevelLayout: a board as it is drawn in content, one text for each line, one letter for each cell. What a letter stands for is said by
// the level generator.

#include "game/core/words.h"

namespace Match2 {

class LevelLayout : public Component {
 public:
  std::vector<std::string> tileLines;  // the top one first
  FIELDS(tileLines)
};

}  // namespace Match2
