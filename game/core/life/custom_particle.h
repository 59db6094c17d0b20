#pragma once
// CustomParticle: a sparkle of the interface: it pops in, turns, fades and is gone.
// For a single one; for a shower there are InterfaceParticles.

#include "game/core/words.h"

class CustomParticle : public Component {
 public:
  float scaleInTime = 0.2f, fadeOutDuration = 0.3f;
  Ref<Image> img;
  Ref<Object> imgRect;  // what fades
  Vec2 rotationIntensityRange{0, 90}, sizeRange{1, 1}, lifetimeRange{1, 1};
  std::vector<Asset<Sprite>> sprites;
  FIELDS(scaleInTime, fadeOutDuration, img, imgRect, rotationIntensityRange, sizeRange, lifetimeRange, sprites)
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  void End();
  float turn_ = 0;  // degrees a second
};
