#pragma once
// The badges of decor mode. A look that was won puts one on the way to it: on the button that enters, on the thing's marker, and, when the
// thing is tapped, for a moment on the look itself. Another one shows until decor mode has been tried once.

#include "game/core/life/pulsate.h"
#include "game/room/decor/item_click_bounds.h"

namespace Decor {

class DecorThemeChangeNotification : public Component {
 public:
  static constexpr float CLOSE_DURATION = 3;
  Ref<Image> image;
  FIELDS(image)
  void OnCreated() override;
  void ShowAndCloseWithAnimation();

 private:
  int tweenId_ = 0;
  Color initialColor_;
};

}  // namespace Decor

// Shown while something new waits there.
class DecorNotification : public Component {
 public:
  void OnFirstRun() override;
  void SetCorrectNotificationState() { object().SetActive(HasNews()); }

 protected:
  virtual bool HasNews() const = 0;
};

class DecorNavigationNotification : public DecorNotification {
 public:
  FIELDS()

 protected:
  bool HasNews() const override;
};

class DecorClickButtonNotification : public DecorNotification {
 public:
  Ref<Decor::ItemClickBounds> itemClickBounds;  // none: those above
  FIELDS(itemClickBounds)
  void OnCreated() override {
    if (!itemClickBounds) itemClickBounds = object().GetInParents<Decor::ItemClickBounds>();
  }

 protected:
  bool HasNews() const override { return itemClickBounds && itemClickBounds->HasNewNotification(); }
};

class CustomizationUnlockedNotification : public Component {
 public:
  Ref<Pulsate> customizationBtnPulsate;
  FIELDS(customizationBtnPulsate)
  void OnEnabled() override;
};
