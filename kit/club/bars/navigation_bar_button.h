#pragma once
// SubscriptionNavigationBarButton: one of the buttons in the club's bar. While another one is chosen it is small and has its name below it.
// The chosen one is large and sits in the bar's swell; Play even more so, and it breathes. The bar says when; every change starts from
// whatever the button looks like at that moment.

#include "engine/engine.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription::UI {

class SubscriptionNavigationBarButton : public engine::Component {
 public:
  static constexpr engine::Color WHITE_TRANSPARENT_COLOR{1, 1, 1, 0};

  ContentTabType type = ContentTabType::Play;
  engine::Ref<engine::Rectangle> root;  // its place in the bar
  engine::Ref<engine::Object> scaler;   // grows, and slides in from the edge
  engine::Ref<engine::Object> holder;   // moves aside when it is chosen
  engine::Ref<engine::Object> button;   // breathes
  engine::Ref<engine::Text> text;
  engine::Color mainTint;  // of a waiting tab's picture, and of what lies behind a chosen one's
  engine::Ref<engine::Image> background, icon;
  bool playButton = false;
  engine::Ref<engine::Group> small, big;  // Play: waiting and chosen
  engine::Ref<engine::Image> blurImage;   // the glow behind the big one
  engine::Vec2 normalButtonSelectedOffset{0, -20}, playButtonSelectedOffset{-31, -20};
  float narrowestNormalScale = 1, widestNormalScale = 1.5f, narrowestSelectedScale = 1.1f, widestSelectedScale = 1.6f;
  float narrowestSelectedPlayScale = 1.8f, widestSelectedPlayScale = 2.3f;
  engine::Curve pulsingCurve;  // of one breath; under a finger it stops half-way
  float pulsingSpeed = 1, pulsingIntensity = 1;
  bool comingSoon = false;  // what it leads to may not be there yet
  engine::Color comingSoonBackgroundColor, comingSoonIconColor;
  engine::Ref<engine::Image> comingSoonImage;
  FIELDS(type, NEEDED(root), NEEDED(scaler), NEEDED(holder), NEEDED(button), text, mainTint, background, icon, playButton, small, big,
         blurImage, normalButtonSelectedOffset, playButtonSelectedOffset, narrowestNormalScale, widestNormalScale, narrowestSelectedScale,
         widestSelectedScale, narrowestSelectedPlayScale, widestSelectedPlayScale, pulsingCurve, pulsingSpeed, pulsingIntensity, comingSoon,
         comingSoonBackgroundColor, comingSoonIconColor, comingSoonImage)

  engine::Signal<SubscriptionNavigationBarButton&> OnClick;
  bool ComingSoon() const;
  float PreferredSize() const { return preferredSize_; }  // beyond what every button has, along the bar
  static float PlaySize();                                // the same for Play when it is chosen
  void CaptureTransitionableValues();
  void UpdateTransitionValues(float transitionProgress, bool selected, bool selectedIsPlay);
  void UpdateShowHidePos(float transitionProgress);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnPointerClick(engine::PointerEvent&) override;
  void OnPointerDown(engine::PointerEvent&) override { isClicked_ = true; }
  void OnPointerUp(engine::PointerEvent&) override { isClicked_ = false; }

 private:
  struct Size {
    float along, scale;
  };
  Size TargetSize(bool selected) const;
  void BlendPlay(float part, bool selected);
  void BlendTab(float part, bool selected);
  void BlendPlace(float part, bool selected);
  void ShowBadge();

  // How it looked when the change began.
  engine::Color lastTextColor_, lastBackgroundColor_, lastIconColor_, lastComingSoonImageColor_;
  float lastLocalScale_ = 1, lastPreferredHeight_ = 0, lastSmallAlpha_ = 1;
  engine::Vec2 lastLocalPosition_{0, 0};

  engine::Subscription onLoad_ = 0;
  float preferredSize_ = 0;
  bool allowPulsing_ = false, isClicked_ = false;
  float pulsingTimer_ = 0, pulsingTimerDecreaseVelocity_ = 0;
};

}  // namespace Quillon::Subscription::UI
