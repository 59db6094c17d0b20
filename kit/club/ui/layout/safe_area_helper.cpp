/*
 * Watches which part of the screen is free and keeps interface elements inside it. A routine
 * started with the program calls Check once a frame; when the free area or the way the device is
 * held has changed, Check refits the registered elements and then raises OnSafeAreaChanged. Notch
 * followers and DynamicContainer listen to that signal while they are enabled and work out their
 * place anew, the container also when the bar changes its size. Screen areas are in pixels and
 * element offsets in canvas units, so InUnits stands between the two.
 */
#include "kit/club/ui/layout/safe_area_helper.h"

#include "kit/club/subscription_root.h"
#include "kit/club/ui/layout/bar_room.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SafeAreaHelper);
REGISTER_COMPONENT(ReactToTopNotch);
REGISTER_COMPONENT(ReactToBottomNotch);
REGISTER_COMPONENT(DynamicContainer);

namespace {

// FreeArea, when it is set, takes the place of what the screen reports.
engine::Box2 Free() { return SafeAreaHelper::FreeArea ? SafeAreaHelper::FreeArea() : engine::Screen::SafeArea(); }
// Without HowHeld the answer is Portrait or LandscapeLeft, and BottomNotchSize is then 0 in either
// mode.
DeviceOrientation Held() {
  if (SafeAreaHelper::HowHeld) return SafeAreaHelper::HowHeld();
  return SubscriptionRoot::PortraitMode ? DeviceOrientation::Portrait : DeviceOrientation::LandscapeLeft;
}
// Some devices report a safe area beyond the window; then that is what there is.
float Whole(float screen, float safe) { return std::max(screen, safe); }

float InUnits(float pixels, const engine::Object& element) {
  const auto* canvas = element.GetInParents<engine::Canvas>();
  // At a scale factor of 1.5, 90 pixels are 60 units; an element outside a canvas keeps the
  // pixels.
  return canvas ? pixels / canvas->ScaleFactor() : pixels;
}

}  // namespace

// --- the watch ----------------------------------------------------------------------------------

engine::Vec2 SafeAreaHelper::OffsetMin() {
  const engine::Box2 free = Free();
  // Upright only the lower edge counts, lying only the left one; the other axis stays at 0.
  return SubscriptionRoot::PortraitMode ? engine::Vec2(0, free.min.y) : engine::Vec2(free.min.x, 0);
}
engine::Vec2 SafeAreaHelper::OffsetMax() {
  const engine::Box2 free = Free();
  const engine::Vec2 size = free.Size(), screen = engine::Screen::Size();
  // Measured from the far corner, so a notch gives a negative number: free up to 2300 of 2400 is
  // -100. A reported area from 0 to 2500 in the same window gives 0 instead of reaching 100 beyond
  // it.
  return SubscriptionRoot::PortraitMode ? engine::Vec2(0, free.max.y - Whole(screen.y, size.y))
                                        : engine::Vec2(free.max.x - Whole(screen.x, size.x), 0);
}

float SafeAreaHelper::TopNotchSize() {
  // Upside down the notch is at the other end, where BottomNotchSize answers for it.
  if (!SubscriptionRoot::PortraitMode || Held() == DeviceOrientation::PortraitUpsideDown) return 0;
  return std::abs(OffsetMax().y);
}
float SafeAreaHelper::BottomNotchSize() {
  if (!SubscriptionRoot::PortraitMode || Held() == DeviceOrientation::Portrait) return 0;
  return std::abs(Free().min.y);
}
float SafeAreaHelper::LeftNotchSize() {
  if (SubscriptionRoot::PortraitMode || Held() == DeviceOrientation::LandscapeRight) return 0;
  return std::abs(Free().min.x);
}
float SafeAreaHelper::RightNotchSize(const engine::Canvas*) { return 0; }  // the bar lies there, and copes

void SafeAreaHelper::UpdateRectTransform(engine::Rectangle& rect, engine::Vec2 offsetMin, engine::Vec2 offsetMax) {
  const engine::Object& element = rect.object();
  rect.SetOffsets({InUnits(offsetMin.x, element), InUnits(offsetMin.y, element)},
                  {InUnits(offsetMax.x, element), InUnits(offsetMax.y, element)});
}

void SafeAreaHelper::Check() {
  const engine::Box2 free = Free();
  const DeviceOrientation held = Held();
  if (free.min == lastSafeArea.min && free.max == lastSafeArea.max && held == lastScreenOrientation) return;
  // Stored before anything is called, so whoever is called finds the new values.
  lastSafeArea = free, lastScreenOrientation = held;
  // Elements that are gone must leave the list before the loop follows its references. OnEnabled
  // lets in only objects with a rectangle, which is why the loop doesn't ask for one.
  std::erase_if(safeAreaTransforms, [](const auto& element) { return !element; });
  for (const auto& element : safeAreaTransforms) UpdateRectTransform(*element->Rectangle());
  // Raised last, so that listeners measure against elements already refitted.
  OnSafeAreaChanged();
}

// The program outlives every scene, and so does the watch.
AT_START(ProgramStart, [] {
  static constexpr auto watch = []() -> engine::Routine {
    while (true) {
      SafeAreaHelper::Check();
      // Gives the frame back to the program; without it the loop would never let go.
      co_await engine::NextFrame();
    }
  };
  engine::Routines::Start(engine::Program(), watch());
});

void SafeAreaHelper::OnEnabled() {
  if (!object().Rectangle()) return;
  safeAreaTransforms.emplace_back(object());
  // Check acts only on a change, so a newcomer has to be fitted here.
  UpdateRectTransform(*object().Rectangle());
}
void SafeAreaHelper::OnDisabled() {
  std::erase_if(safeAreaTransforms, [this](const auto& element) { return !element || element == &object(); });
}

// --- who follows it -----------------------------------------------------------------------------

void ReactToNotch::OnCreated() {
  // React adds to this first place and not to the present one, so repeated calls don't add up.
  if (target && target->Rectangle()) initialAnchoredPosition_ = target->Rectangle()->position;
}
void ReactToNotch::OnEnabled() {
  SafeAreaHelper::OnSafeAreaChanged.Add(*this, [this] { React(); });
  React();
}
void ReactToNotch::OnDisabled() { SafeAreaHelper::OnSafeAreaChanged.RemoveAll(*this); }
void ReactToNotch::React() {
  if (target && target->Rectangle()) target->Rectangle()->SetPosition(initialAnchoredPosition_ + engine::Vec2(0, InUnits(Way(), *target)));
}

void DynamicContainer::OnEnabled() {
  if (!canvas) canvas = object().GetInParents<engine::Canvas>();
  SafeAreaHelper::OnSafeAreaChanged.Add(*this, [this] { Fit(); });
  // Only a container that leaves room for the bar needs to hear of its size.
  if (subscriptionSidebar) BarRoom::OnSizeChange.Add(*this, [this](float) { Fit(); });
  Fit();
}
void DynamicContainer::OnDisabled() {
  SafeAreaHelper::OnSafeAreaChanged.RemoveAll(*this);
  BarRoom::OnSizeChange.RemoveAll(*this);
}
void DynamicContainer::Fit() {
  if (!object().Rectangle()) return;
  const bool upright = SubscriptionRoot::PortraitMode;
  const float bar = subscriptionSidebar ? BarRoom::Size() : 0;
  // Lying, the bar takes room at the right edge, and with checkIfSubscriptionBarIsOpen only while
  // the club is open. Upright it counts at the lower edge below, without that test.
  const float beside = upright || (checkIfSubscriptionBarIsOpen && !SubscriptionRoot::IsOpen()) ? 0 : bar;
  const auto notch = [&](bool counts, float pixels) { return counts ? InUnits(pixels, object()) : 0; };
  // The second pair is negative because it draws the upper right corner inwards. With a bar of 165
  // and no notches, a lying screen gives -165 at the right and an upright one 165 at the bottom.
  // The bar's size goes in as it is; only notches are converted from pixels.
  object().Rectangle()->SetOffsets(
      {notch(leftNotch, SafeAreaHelper::LeftNotchSize()), notch(bottomNotch, SafeAreaHelper::BottomNotchSize()) + (upright ? bar : 0)},
      {-notch(rightNotch, SafeAreaHelper::RightNotchSize(canvas.get())) - beside, -notch(topNotch, SafeAreaHelper::TopNotchSize())});
}

}  // namespace Quillon::Subscription::UI
