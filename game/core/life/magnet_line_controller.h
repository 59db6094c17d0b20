#pragma once
// MagnetLineController: lets the pictures of a line follow each other, so that it seems to pull.

#include "game/core/words.h"

class MagnetLineController : public Component {
 public:
  Ref<engine::LineRenderer> lineRend;
  float durationForTextureChange = 0.1f;
  std::vector<Asset<Sprite>> lineTextures;
  FIELDS(lineRend, durationForTextureChange, lineTextures)
  void OnFirstRun() override { Schedule(); }

 private:
  void Schedule();
  std::size_t textureIndex_ = 0;
};
