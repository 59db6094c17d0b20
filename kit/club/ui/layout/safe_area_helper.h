#pragma once
// SafeAreaHelper: watches what cut-outs of the display leave free, and tells when it changes. An upright screen only cares about what is cut
// out above and below, one held sideways about left and right. Notches are measured in pixels; the components below turn them into the units
// of their canvas.
// For what changes while it is looked at; for the rest anchors, Layout and "when" are enough, and work once.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

NAMED_ENUM(DeviceOrientation, Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight)

// As a component, it keeps its own rectangle inside the safe area.
class SafeAreaHelper : public engine::Component {
 public:
  FIELDS()
  // A device with cut-outs answers these. Without an answer all of the window is free, and stands the way the club does.
  static inline engine::Question<engine::Box2()> FreeArea;
  static inline engine::Question<DeviceOrientation()> HowHeld;

  static inline engine::Signal<> OnSafeAreaChanged;
  static float TopNotchSize();
  static float BottomNotchSize();
  static float LeftNotchSize();
  static float RightNotchSize(const engine::Canvas* canvas);
  static engine::Vec2 OffsetMin();
  static engine::Vec2 OffsetMax();
  static void UpdateRectTransform(engine::Rectangle& rect) { UpdateRectTransform(rect, OffsetMin(), OffsetMax()); }
  static void UpdateRectTransform(engine::Rectangle& rect, engine::Vec2 offsetMin, engine::Vec2 offsetMax);
  static void Check();  // once a frame

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static inline std::vector<engine::Ref<engine::Object>> safeAreaTransforms;
  static inline engine::Box2 lastSafeArea{{0, 0}, {0, 0}};
  static inline DeviceOrientation lastScreenOrientation = DeviceOrientation::Unknown;
};

// Moves its target by a notch, from where it was authored.
class ReactToNotch : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  FIELDS(target)
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual float Way() const = 0;  // upwards, in pixels

 private:
  void React();
  engine::Vec2 initialAnchoredPosition_{0, 0};
};

class ReactToTopNotch : public ReactToNotch {
 public:
  bool down = true;
  MORE_FIELDS(ReactToNotch, down)

 protected:
  float Way() const override { return SafeAreaHelper::TopNotchSize() * (down ? -1.0f : 1.0f); }
};

// By half of the notch: the strip at the lower edge is thin.
class ReactToBottomNotch : public ReactToNotch {
 public:
  bool up = true;
  MORE_FIELDS(ReactToNotch, up)

 protected:
  float Way() const override { return SafeAreaHelper::BottomNotchSize() * (up ? 0.5f : -0.5f); }
};

// Fills its parent except for the notches and the club's bar. What a page shows stands in one of these.
class DynamicContainer : public engine::Component {
 public:
  bool leftNotch = false, topNotch = false, rightNotch = false, bottomNotch = false;
  bool subscriptionSidebar = false;
  bool checkIfSubscriptionBarIsOpen = false;  // sideways: no room for a bar that is not there
  engine::Ref<engine::Canvas> canvas;
  FIELDS(leftNotch, topNotch, rightNotch, bottomNotch, subscriptionSidebar, checkIfSubscriptionBarIsOpen, canvas)
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Fit();
};

}  // namespace Quillon::Subscription::UI
