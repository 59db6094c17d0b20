/*
 * Decides when two kinds of badge are visible. SetupPurchasables takes the player's money, gathers
 * what he can buy with it, and switches the badge on or off by whether something was found.
 * Closing the badge puts the names of those items on a static list that later calls consult. News
 * about a place is a saved stat per room: announcing writes 1, arriving writes 0, and a room's
 * badge reads it when a scene has loaded.
 */
#include "game/core/panels/notification.h"

#include "game/core/life/pulsate.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(Notification).Operation("CloseNonPersistentNotification", &Notification::CloseNonPersistentNotification);
REGISTER_COMPONENT(NavigationButtonNotification);

void Notification::OnCreated() { object().SetActive(activeState); }
void Notification::OnEnabled() {
  if (usePulsate && pulsate) Tweens::Call(*this, 0, [this] { pulsate->StartPulsate(true); });  // which is shown only after this
}

void Notification::SetupPurchasables(int currentMoney) {
  PlayerController* player = PlayerController::instance.get();
  // Without a player, or with a progress of 4 or less, the badge stays as it is, neither shown nor
  // hidden.
  if (!player || SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) <= 4) return;
  availablePurchasables_.clear();
  for (const auto& item : purchasables) {
    if (roomHasToBeBuiltFirst && !player->IsMapObjectBuilt(roomNeeded)) return;
    // A price equal to the money is affordable: with 100 an item for 100 passes, one for 101 is
    // skipped.
    if (!item || item->IsLocked() || item->GetPrice() > currentMoney || player->ItemPurchased(*item)) continue;
    if (isPersistent || !NotificationController::WasClosedThisSession(item->GetName())) availablePurchasables_.push_back(item);
  }
  if (!availablePurchasables_.empty()) return ShowNotification();
  activeState = false;
  object().SetActive(false);
}

void Notification::ShowNotification() {
  // Set before the object is switched on, because OnCreated applies activeState and would hide the
  // badge again if it ran at that moment.
  activeState = alreadyShowed_ = true;
  object().SetActive(true);
}

void Notification::CloseNonPersistentNotification() {
  if (!alreadyShowed_ || isPersistent) return;
  activeState = false;
  object().SetActive(false);
  // The names are remembered, not the badge: when another item becomes affordable later, it shows
  // again for that one.
  for (const auto& item : availablePurchasables_)
    if (item) NotificationController::AddToClosedList(item->GetName());
}

bool NotificationController::WasClosedThisSession(const std::string& name) {
  return std::find(closedNotifications.begin(), closedNotifications.end(), name) != closedNotifications.end();
}
void NotificationController::AddToClosedList(const std::string& name) {
  if (!WasClosedThisSession(name)) closedNotifications.push_back(name);
}

// --- ways ---------------------------------------------------------------------------------------

namespace {
std::string KeyOf(Decor::DataHandling::RoomType room) { return EnumName(room) + Stats::NEWS_IN_PLACE_SUFFIX; }
}  // namespace

void NavigationButtonNotification::ShowNotification(Decor::DataHandling::RoomType room) {
  // Saved before the signal goes out, so a badge that doesn't exist yet finds the news when its
  // scene loads.
  SavedStats::SetStat(KeyOf(room), 1);
  onNavigationNotificationAppear(room);
}

void NavigationButtonNotification::OnArrival() {
  for (const auto& [value, name] : engine::EnumEntries<Decor::DataHandling::RoomType>())
    if (const auto room = static_cast<Decor::DataHandling::RoomType>(value); ScenesManagement::IsActiveScene(room))
      SavedStats::SetStat(KeyOf(room), 0);
}

void NavigationButtonNotification::OnCreated() {
  onNavigationNotificationAppear.Add(*this, [this](RoomType room) {
    if (room == roomType) object().SetActive(true);
  });
  engine::Scenes::onLoaded.Add(*this, [this](engine::Scene&, bool) {  // only now it is known where the player is
    if (SavedStats::GetStat(KeyOf(roomType)) == 1 && !ScenesManagement::IsActiveScene(roomType)) object().SetActive(true);
  });
  object().SetActive(false);
}
