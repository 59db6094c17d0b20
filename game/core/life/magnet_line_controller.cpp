/*
 * Each call shows the next picture after a delay and then orders the following call; the last
 * picture leads back to the first.
 */
#include "game/core/life/magnet_line_controller.h"

REGISTER_COMPONENT(MagnetLineController);

void MagnetLineController::Schedule() {
  if (lineTextures.empty()) return;
  Tweens::Call(*this, durationForTextureChange, [this] {
    textureIndex_ = (textureIndex_ + 1) % lineTextures.size();
    if (lineRend) lineRend->sprite = lineTextures[textureIndex_];
    Schedule();
  });
}
