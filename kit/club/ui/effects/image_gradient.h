#pragma once
// ImageGradient: an interface picture whose four corners have colours of their own. ImageGradientLoadingAnimation: a band of light that passes
// over a place where something is still to come.
// A drawn band of light is softer than four colours; these are for plain surfaces.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ImageGradient : public engine::Graphic {
 public:
  engine::Asset<engine::Sprite> sprite;  // none: a plain rectangle
  engine::Color topLeftColor{1, 1, 1, 1}, topRightColor{0, 0, 0, 1}, bottomLeftColor{1, 1, 1, 1}, bottomRightColor{0, 0, 0, 1};
  MORE_FIELDS(engine::Graphic, sprite, topLeftColor, topRightColor, bottomLeftColor, bottomRightColor)
  void Build(engine::DrawList& list) override;
};

}  // namespace Quillon::Subscription::UI

class ImageGradientLoadingAnimation : public engine::Component {
 public:
  engine::Ref<engine::Object> root, gradient;  // the place, and the band that passes over it
  float animTime = 1, delay = 1;
  FIELDS(root, gradient, animTime, delay)
  void OnEnabled() override;
  void OnFrame() override;

 private:
  float gradientOffset_ = 0, animTimer_ = 0;
  engine::Vec2 minPos_{0, 0}, maxPos_{0, 0};
};
