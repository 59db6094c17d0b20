#pragma once
// ParcelWrapping: dresses a gift box of the interface. Its skins lie over each other: shape, pattern, bow; the last one colours them.

#include "game/core/words.h"

class ParcelWrapping : public Component {
 public:
  std::vector<std::string> skins{"shapeCube", "patternDots", "bowBig", "colorPreset1"};
  FIELDS(skins)
  void OnEnabled() override { Wrap(); }
  void Wrap();
};
