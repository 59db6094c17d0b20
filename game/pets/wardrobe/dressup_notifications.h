#pragma once
// Marks on things to wear that the player has not looked at yet. Badges on the tabs and on the room's
// dress-up button sum them up. Once seen, a thing is never new again: its stat says so.

#include "game/core/panels/scroll_rect_extended.h"

class ClothesPurchasable;
class DressupCompanionSelectionButton;
class DressupNotificationHintController;

// What marks and badges look like: an icon that fades a little after the new thing was seen.
class DressupIcon : public Component {
 public:
  static constexpr float CLOSE_ANIMATION_DURATION = 0.5f, DELAY_BEFORE_CLOSE_ANIMATION = 0.5f;
  Ref<Image> icon;
  FIELDS(icon)

 protected:
  void SetIcon(bool shown);  // at once
  void FadeIcon();

 private:
  int tweenId_ = 0;
};

// The mark of one thing. It is due from the moment the player has the thing until he has seen it.
class DressupNotificationBase : public DressupIcon {
 public:
  Ref<engine::Rectangle> rectTransform;  // of the thing's card
  Ref<DressupNotificationHintController> notificationHintController;
  MORE_FIELDS(DressupIcon, rectTransform, notificationHintController)
  Signal<> OnNotificationSeen;

  virtual bool IsAvailable() const = 0;
  virtual std::string GetWasSeenStatKey() const = 0;
  bool ShouldShowNotification() const;

  void OnEnabled() override { ResetNotification(); }
  void ResetNotification();                // whenever the thing's card is prepared
  void SaveEquipableStatOnFirstPreview();  // the player has seen it
};

class DressupClothesNotification : public DressupNotificationBase {
 public:
  Ref<ClothesPurchasable> clothesPurchasable;
  MORE_FIELDS(DressupNotificationBase, clothesPurchasable)
  bool IsAvailable() const override;
  std::string GetWasSeenStatKey() const override;
};

class DressupCompanionNotification : public DressupNotificationBase {
 public:
  Ref<DressupCompanionSelectionButton> companionSelection;
  MORE_FIELDS(DressupNotificationBase, companionSelection)
  bool IsAvailable() const override;
  std::string GetWasSeenStatKey() const override;
};

// A tab's badge: shows while anything behind the tab is new.
class DressupCategoryNotification : public DressupIcon {
 public:
  Ref<Object> notificationsHolder;  // the marks are somewhere below it
  MORE_FIELDS(DressupIcon, notificationsHolder)
  void OnEnabled() override;
  void ShowNotificationIfAvailable();

 private:
  bool AnyIsDue() const;
  std::vector<Ref<DressupNotificationBase>> dressupNotification_;
};

// The same on the room's dress-up button, for the whole wardrobe. Whoever brings new things tells it.
class DressupButtonNotification : public DressupCategoryNotification {
 public:
  MORE_FIELDS(DressupCategoryNotification)
};

// Leads to new things outside the visible part of a panel: its row glides to the nearest one when the panel opens, and again whenever the
// hint is tapped, which shows while there are more. Those that come wholly into view have been seen.
//
// Arrows at both ends turn over to what else the row has: who has never pushed a list finds it all the same.
class DressupNotificationHintController : public Component {
 public:
  static constexpr float DELAY_BEFORE_GLIDE = 0.5f, GLIDE_DURATION = 0.7f;  // first one sees where the row begins
  Ref<Object> hint;
  Ref<engine::Rectangle> dressupMaskRect;  // the visible part
  Ref<ScrollRectExtended> scrollRect;
  Ref<Object> back, onward;  // the arrows; the hint takes the second one's place
  FIELDS(hint, dressupMaskRect, scrollRect, back, onward)

  void OnFirstRun() override;
  void OnEnabled() override;
  void OnFrame() override;
  void AssignToHintController(DressupNotificationBase& notification);
  bool ItemFullyVisible(const engine::Rectangle& item) const;

 private:
  void ShowHint(bool state);
  void GlideToNearest();
  void GlideTo(float place);  // of the view's left edge in the row
  void TurnOver(float pages);
  void ShowArrows();
  float Outside() const;  // how much longer the row is than what is visible
  void StopGliding();
  std::vector<Ref<DressupNotificationBase>> dressupNotifications_;
  int waitId_ = 0, glideId_ = 0;
};
