#pragma once
// BaseNavigationBar: the club's bar, with Play and the tabs. It slides in from the screen's edge, its buttons follow one by one, and it
// swells around the chosen one: a mask lies on its rim and runs from button to button. There are two of them, one along the right edge and
// one along the lower edge of screens that are held upright. Nothing of the club ever covers the bar, because a child leaves through it;
// pages learn from BarRoom how much it takes.

#include <vector>

#include "engine/engine.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription {

namespace UI {
class SubscriptionNavigationBarButton;
}

class BaseNavigationBar : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> holder;  // all that moves
  engine::Ref<engine::Image> mask;
  engine::Ref<engine::Rectangle> buttonGroup;              // its buttons share its length
  std::vector<engine::Asset<engine::Sprite>> maskSprites;  // from Play's to the tabs'
  float transitionTime = 0.3f;                             // from one chosen button to the next
  // For the narrowest screens and for the widest; see SubscriptionRoot::GetDynamicSize.
  float normalButtonMaskHeight_narrow = 185, playButtonMaskHeight_narrow = 300;
  float normalButtonMaskHeight_wide = 300, playButtonMaskHeight_wide = 450;
  float holderWidth_narrow = 300, holderWidth_wide = 193;
  float hiddenHolderXPos_narrow = 0, hiddenHolderXPos_wide = 0;
  float openCloseTimeBackground = 0.5f, openCloseTimeTotal = 0.5f;  // of the bar alone, and with its buttons
  FIELDS(NEEDED(holder), NEEDED(mask), NEEDED(buttonGroup), maskSprites, transitionTime, normalButtonMaskHeight_narrow,
         playButtonMaskHeight_narrow, normalButtonMaskHeight_wide, playButtonMaskHeight_wide, holderWidth_narrow, holderWidth_wide,
         hiddenHolderXPos_narrow, hiddenHolderXPos_wide, openCloseTimeBackground, openCloseTimeTotal)

  bool ShouldClose = true;
  engine::Signal<ContentTabType> OnButtonClicked;
  float OpenCloseTransition() const { return openCloseTransition_; }
  bool IsClosed() const { return openCloseTimer_ <= 0; }
  float GetSizeY() const { return AppearedAnchoredPos().y; }
  void SwitchToButton(ContentTabType type);

  void OnCreated() override;
  void OnFrame() override;

 protected:
  using Button = UI::SubscriptionNavigationBarButton;
  virtual engine::Vec2 AppearedAnchoredPos() const = 0;
  virtual engine::Vec2 DisappearedAnchoredPos() const = 0;
  virtual void SetupTransition() = 0;
  virtual void UpdateHolderSize() = 0;
  virtual void SetMaskSizeBasedOnAnchors(float finalMaskHeight, float transitionProgress) = 0;
  virtual void SetMaskLeanPosition(float transitionProgress) = 0;

  void StartTransition(float maskLength, float maskPlace);
  engine::Vec3 SelectedPlace() const;
  float HolderWidth() const { return SubscriptionRoot::GetDynamicSize(holderWidth_narrow, holderWidth_wide); }
  float HiddenPlace() const { return SubscriptionRoot::GetDynamicSize(hiddenHolderXPos_narrow, hiddenHolderXPos_wide); }

  float startingMaskHeight = 0, startingMaskPositionY = 0;

 private:
  void StayOnTop();
  void MoveBar();
  void Reset();
  void MoveButtons();
  void ShareLength();
  void ShowSelection();
  const engine::Asset<engine::Sprite>& GetMaskSpriteFrame(float part) const;

  std::vector<engine::Ref<Button>> buttons_;
  engine::Ref<Button> selected_;
  bool basicButtonTransitionFinised_ = false;  // the mask has the tabs' shape, and keeps it while it runs between them
  float transitionTimer_ = 0, openCloseTimer_ = 0, openCloseTransition_ = 0;
  int order_ = 0;  // of its canvas, while nothing is loading
};

namespace UI {

// Along the right edge.
class SubscriptionLandscapeNavigationBar : public BaseNavigationBar {
 public:
  MORE_FIELDS(BaseNavigationBar)

 protected:
  engine::Vec2 AppearedAnchoredPos() const override { return {0, 0}; }
  engine::Vec2 DisappearedAnchoredPos() const override { return {HiddenPlace(), 0}; }
  void SetupTransition() override;
  void UpdateHolderSize() override;
  void SetMaskSizeBasedOnAnchors(float finalMaskHeight, float transitionProgress) override;
  void SetMaskLeanPosition(float transitionProgress) override;
};

// Along the lower edge. One number says how high it stands when it is shown, and how deep when it is hidden.
class SubscriptionPortraitNavigationBar : public BaseNavigationBar {
 public:
  MORE_FIELDS(BaseNavigationBar)

 protected:
  engine::Vec2 AppearedAnchoredPos() const override { return {0, HiddenPlace()}; }
  engine::Vec2 DisappearedAnchoredPos() const override { return {0, -HiddenPlace()}; }
  void SetupTransition() override;
  void UpdateHolderSize() override;
  void SetMaskSizeBasedOnAnchors(float finalMaskHeight, float transitionProgress) override;
  void SetMaskLeanPosition(float transitionProgress) override;
};

}  // namespace UI

}  // namespace Quillon::Subscription
