/*
 * Runs one button in the row of looks. OnItemSelected fills it from the item's data for its look;
 * OnClick tries the look on, then either saves it or sets up the shared buy button;
 * OnPurchaseWithCoins pays, saves and tells the item. The buy button and its price serve the whole
 * row, so a click on a look that must be paid for takes them over. ResetButton belongs before a
 * new item, since OnItemSelected only ever switches the frame on.
 */
#include "game/room/decor/theme_change_button.h"

#include "game/core/save/player_controller.h"
#include "game/room/decor/decor_badges.h"
#include "game/room/decor/decor_ui_controller.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace Decor {

using DataHandling::DecorDataHandler;
using DataHandling::LockType;

REGISTER_COMPONENT(ThemeChangeButton).Operation("OnClick", &ThemeChangeButton::OnClick);

void ThemeChangeButton::ResetButton() {
  if (selectionFrameGO) selectionFrameGO->SetActive(false);
  DisableGlobalButtons();
  SetupLockVisuals();
}
void ThemeChangeButton::DisableGlobalButtons() {
  if (globalCoinButton) globalCoinButton->object().SetActive(false);
}

void ThemeChangeButton::OnItemSelected(DecorItem& item) {
  selectedItem_ = item;
  itemThemeChangeData_ = item.GetItemThemeChangeData(theme);
  // Changed in the button's own copy only. The coin tag then stays hidden and OnClick saves the
  // look at once.
  if (itemThemeChangeData_.lockType == LockType::Ad) itemThemeChangeData_.lockType = LockType::None;
  if (buttonImage) buttonImage->sprite = itemThemeChangeData_.buttonImage;
  HandleNotifications();
  if (selectionFrameGO && item.GetCurrentTheme() == theme) selectionFrameGO->SetActive(true);
  if (tagPriceText) tagPriceText->Set(std::to_string(itemThemeChangeData_.price));
  SetupLockVisuals();
}

void ThemeChangeButton::HandleNotifications() {
  // Being shown is enough: the notification is removed when the item is selected, not when the
  // look is tapped.
  if (!selectedItem_->itemData->HasNotification(theme)) return;
  if (themeChangeNotification) themeChangeNotification->ShowAndCloseWithAnimation();
  selectedItem_->itemData->RemoveNotification(theme);
  DecorDataHandler::OnNotificationStateChanged();
}

void ThemeChangeButton::SetupLockVisuals() {
  // IsUnlocked also says yes without an item, so no tag shows before one is selected.
  if (tagCoinsGO) tagCoinsGO->SetActive(!IsUnlocked() && itemThemeChangeData_.lockType == LockType::Coins);
}

// --- choosing and paying ------------------------------------------------------------------------

void ThemeChangeButton::OnClick() {
  if (!selectedItem_ || !decorUIController) return;
  decorUIController->ChangeTheme(theme);
  if (selectionFrameGO) selectionFrameGO->SetActive(true);
  if (itemThemeChangeData_.lockType == LockType::None || IsUnlocked()) return UpdateItemSavedData();
  if (tagCoinsGO) tagCoinsGO->SetActive(false);
  if (!globalCoinButton) return;
  if (globalPriceText) globalPriceText->Set(std::to_string(itemThemeChangeData_.price));  // the row shares it
  // Removes the handler of a look tapped before, or one tap would try to buy that one as well.
  globalCoinButton->onClick.Clear();
  globalCoinButton->onClick.Add(*this, [this] { OnPurchaseWithCoins(); });
  globalCoinButton->object().SetActive(true);
}

void ThemeChangeButton::UpdateItemSavedData() {
  if (DecorDataHandler::instance) DecorDataHandler::instance->UpdateDecoratableData(selectedItem_->itemData, itemThemeChangeData_.theme);
}

void ThemeChangeButton::OnPurchaseWithCoins() {
  if (!selectedItem_ || IsUnlocked() || !PlayerController::instance) return;  // a second finger pays nothing twice
  // If the payment fails, the price shakes, nothing is saved and the buy button stays.
  if (!PlayerController::instance->PerformPurchase(itemThemeChangeData_.price))
    return Purchases::ShakePrice(globalCoinButton ? &globalCoinButton->object() : nullptr);
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Purchases",
                                           Format("{0}_{1}_purchase_time", selectedItem_->itemData.Name(), EnumName(theme)),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  DisableGlobalButtons();
  UpdateItemSavedData();
  selectedItem_->OnSuccessfulPurchase(theme);
  // Comes after the item has heard of the purchase, because the tag depends on IsUnlocked.
  SetupLockVisuals();
}

}  // namespace Decor
