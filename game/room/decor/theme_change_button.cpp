#include "game/room/decor/theme_change_button.h"

#include "engine/skeleton/data.h"
#include "engine/skeleton/pose.h"
#include "game/core/save/player_controller.h"
#include "game/room/decor/decor_badges.h"
#include "game/room/decor/decor_ui_controller.h"
#include "game/room/decor/decoratables.h"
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
  if (itemThemeChangeData_.lockType == LockType::Ad) itemThemeChangeData_.lockType = LockType::None;
  ShowThing();
  HandleNotifications();
  if (selectionFrameGO && item.GetCurrentTheme() == theme) selectionFrameGO->SetActive(true);
  if (tagPriceText) tagPriceText->Set(std::to_string(itemThemeChangeData_.price));
  SetupLockVisuals();
}

// A thing of one skeleton shows itself; anything else has a picture.
void ThemeChangeButton::ShowThing() {
  const auto& parts = selectedItem_->Parts();
  auto* skin = parts.empty() ? nullptr : dynamic_cast<DecoratableSkin*>(parts.front().get());
  engine::WorldSkeleton* thing = skin && figure ? skin->Figure() : nullptr;
  if (figure) figure->object().SetActive(false);
  if (buttonImage) buttonImage->object().SetActive(!thing);
  if (buttonImage && !thing) buttonImage->sprite = itemThemeChangeData_.buttonImage;
  comingSkin_ = nullptr;
  if (!thing) return;

  figure->skeleton = thing->skeleton;
  figure->skin = skin->GetSkinName(theme);
  comingSkin_ = thing->skeleton->FindSkin(figure->skin);
}

void ThemeChangeButton::OnFrame() {
  if (!comingSkin_ || !PrepareSkin(comingSkin_)) return;
  figure->object().SetActive(true);
  figure->Pose().SetSkin(std::exchange(comingSkin_, nullptr));
  figure->Update(0);
  const Box2 seen = figure->Pose().pose().Bounds();
  const float scale = figureSize / std::max(seen.Size().x, seen.Size().y);
  figure->object().SetLocalScale(Vec3(scale));
  figure->object().Rectangle()->SetPosition(seen.Center() * -scale);
}

void ThemeChangeButton::HandleNotifications() {
  if (!selectedItem_->itemData->HasNotification(theme)) return;
  if (themeChangeNotification) themeChangeNotification->ShowAndCloseWithAnimation();
  selectedItem_->itemData->RemoveNotification(theme);
  DecorDataHandler::OnNotificationStateChanged();
}

void ThemeChangeButton::SetupLockVisuals() {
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
  globalCoinButton->onClick.Clear();
  globalCoinButton->onClick.Add(*this, [this] { OnPurchaseWithCoins(); });
  globalCoinButton->object().SetActive(true);
}

void ThemeChangeButton::UpdateItemSavedData() {
  if (DecorDataHandler::instance) DecorDataHandler::instance->UpdateDecoratableData(selectedItem_->itemData, itemThemeChangeData_.theme);
}

void ThemeChangeButton::OnPurchaseWithCoins() {
  if (!selectedItem_ || IsUnlocked() || !PlayerController::instance) return;  // a second finger pays nothing twice
  if (!PlayerController::instance->PerformPurchase(itemThemeChangeData_.price)) return;
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Purchases",
                                           Format("{0}_{1}_purchase_time", selectedItem_->itemData.Name(), EnumName(theme)),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  DisableGlobalButtons();
  UpdateItemSavedData();
  selectedItem_->OnSuccessfulPurchase(theme);
  SetupLockVisuals();
}

}  // namespace Decor
