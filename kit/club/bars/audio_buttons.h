/*
 * Declares one switch and the group that drives several of them. A switch reports taps and takes
 * orders for its look and place; the group finds the switches below its holder, decides what a tap
 * does and hands each its progress. Opening and closing are asked for through ShouldClose, which
 * the group reads every frame, and IsClosed tells when the way back is done.
 */
#pragma once
// The switches beside the club's bar: sounds, music and, on devices that can shake, vibration. They slide in one by one while the club is
// open without a tab. The game's own settings show the same switches.

#include <vector>

#include "engine/engine.h"
#include "kit/club/ui/effects/click_scale_animation.h"

namespace Quillon::Subscription::UI {

NAMED_ENUM(SubscriptionAudioType, Sound = 0, Music = 1, Vibrations = 2)

class SubscriptionAudioButton : public engine::Component {
 public:
  SubscriptionAudioType type = SubscriptionAudioType::Sound;
  engine::Ref<engine::Rectangle> root;
  engine::Ref<engine::Object> holder;  // slides in
  engine::Ref<engine::Image> image;
  engine::Asset<engine::Sprite> enabledSprite, disabledSprite;
  engine::Ref<ClickScaleAnimation> clickScaleAnimation;
  // UpdateShowHidePos uses root and holder unchecked, while a button without image or
  // clickScaleAnimation still works.
  FIELDS(type, NEEDED(root), NEEDED(holder), image, enabledSprite, disabledSprite, clickScaleAnimation)

  engine::Signal<SubscriptionAudioType> OnClick;
  void SetState(bool on);
  void UpdateShowHidePos(float transitionProgress);

  void OnCreated() override;
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent&) override;
  void OnPointerClick(engine::PointerEvent&) override;
};

class SubscriptionAudioButtonGroup : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;
  engine::Ref<engine::Object> holder;
  // The group's x while it is closed; its shown place is x 0.
  float hiddenHolderXPos_narrow = 0, hiddenHolderXPos_wide = 0;
  engine::Vec2 holderSize2Items_narrow{0, 0}, holderSize2Items_wide{0, 0}, holderSize3Items_narrow{0, 0}, holderSize3Items_wide{0, 0};
  float openTime = 0.5f, closeTime = 0.25f;
  FIELDS(NEEDED(root), NEEDED(holder), hiddenHolderXPos_narrow, hiddenHolderXPos_wide, holderSize2Items_narrow, holderSize2Items_wide,
         holderSize3Items_narrow, holderSize3Items_wide, openTime, closeTime)

  bool ShouldClose = true;
  // Also true before the first opening, as the timer starts at 0.
  bool IsClosed() const { return openCloseTimer_ <= 0; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  engine::Vec2 AppearedAnchoredPos() const { return {0, root->position.y}; }
  engine::Vec2 DisappearedAnchoredPos() const;
  void Slide();
  void FitButtons();
  void UpdateAudioButtonStates();
  void AudioButtonClicked(SubscriptionAudioType type);
  std::vector<engine::Ref<SubscriptionAudioButton>> buttons_;
  // In seconds: 0 is closed, and the upper end is openTime, or closeTime while closing.
  float openCloseTimer_ = 0;
};

}  // namespace Quillon::Subscription::UI
