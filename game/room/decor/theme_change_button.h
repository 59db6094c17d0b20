#pragma once
// ThemeChangeButton: one look in the row that opens for a thing. A tap tries it on at once. What is free or owned is chosen with that;
// anything else has to be paid with the button that shows its price.

#include "game/room/decor/decor_item.h"

namespace Decor {

class DecorThemeChangeNotification;
class DecorUIController;

class ThemeChangeButton : public Component {
 public:
  Theme theme = Theme::Default;
  Ref<Image> buttonImage;  // the thing in this look
  Ref<Text> tagPriceText;  // on the tag that hangs on the button until it is bought
  Ref<Object> tagCoinsGO;
  Ref<Object> selectionFrameGO;  // around the look that is shown
  Ref<DecorUIController> decorUIController;
  Ref<Text> globalPriceText;  // on the one button for the whole row that buys
  Ref<Button> globalCoinButton;
  Ref<DecorThemeChangeNotification> themeChangeNotification;
  FIELDS(theme, buttonImage, tagPriceText, tagCoinsGO, selectionFrameGO, decorUIController, globalPriceText, globalCoinButton,
         themeChangeNotification)

  void OnCreated() override { ResetButton(); }
  void ResetButton();
  void OnItemSelected(DecorItem& item);
  void OnClick();
  void OnPurchaseWithCoins();

 private:
  bool IsUnlocked() const { return !selectedItem_ || selectedItem_->ItemThemeUnlocked(theme); }
  void DisableGlobalButtons();
  void SetupLockVisuals();
  void HandleNotifications();
  void UpdateItemSavedData();

  Ref<DecorItem> selectedItem_;
  DataHandling::ItemThemeChangeData itemThemeChangeData_;
};

}  // namespace Decor
