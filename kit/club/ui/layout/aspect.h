#pragma once
// What follows the shape of the screen: scale, place and size between what was set for the narrowest screen and for the widest. They work again
// only when that shape has changed.
// For what changes while it is looked at; for the rest anchors, Layout and "when" are enough, and work once.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class AspectDriven : public engine::Component {
 public:
  float narrowestAspect = 1, widestAspect = 1;
  FIELDS(narrowestAspect, widestAspect)
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 protected:
  virtual void Apply(float towardsNarrow) = 0;  // 0 at the widest, 1 at the narrowest

 private:
  float previousAspect_ = 0;  // 0: look again
};

class AspectRatioScaler : public AspectDriven {
 public:
  engine::Ref<engine::Object> targetTransform;
  float scaleAtNarrowestResolution = 1, scaleAtWidestResolution = 0.6f;
  bool x = true, y = true, z = true;
  engine::Signal<> onScaleChanged;
  MORE_FIELDS(AspectDriven, targetTransform, scaleAtNarrowestResolution, scaleAtWidestResolution, x, y, z, onScaleChanged)
  void OnCreated() override;

 protected:
  void Apply(float towardsNarrow) override;

 private:
  engine::Vec3 initialScale_{1, 1, 1};
};

class AspectPositionInterpolator : public AspectDriven {
 public:
  engine::Ref<engine::Object> targetTransform;
  engine::Vec2 positionAtNarrowestResolution{0, 0}, positionAtWidestResolution{0, 0};
  bool affectX = true, affectY = true;
  MORE_FIELDS(AspectDriven, targetTransform, positionAtNarrowestResolution, positionAtWidestResolution, affectX, affectY)

 protected:
  void Apply(float towardsNarrow) override;
};

class SizeDeltaBasedOnAspectRatio : public AspectDriven {
 public:
  engine::Ref<engine::Object> targetTransform;
  engine::Vec2 sizeDeltaAtNarrowestResolution{0, 0}, sizeDeltaAtWidestResolution{0, 0};
  bool affectWidth = true, affectHeight = true;
  MORE_FIELDS(AspectDriven, targetTransform, sizeDeltaAtNarrowestResolution, sizeDeltaAtWidestResolution, affectWidth, affectHeight)

 protected:
  void Apply(float towardsNarrow) override;
};

// Letters grow the way everything of the club does; see SubscriptionRoot::GetDynamicSize.
class RichTextFontSizeBasedOnAspectRatio : public AspectDriven {
 public:
  engine::Ref<engine::Text> targetText;
  float narrowestSize = 100, widestSize = 100;
  MORE_FIELDS(AspectDriven, targetText, narrowestSize, widestSize)

 protected:
  void Apply(float towardsNarrow) override;
};

}  // namespace Quillon::Subscription::UI
