// ShopButtonNotification: the badge on the shop's button. It announces what the coins reach, and is lit as long as anything in the shop
// has a badge of its own.

#include "game/core/life/pulsate.h"
#include "game/core/panels/notification.h"

class ShopButtonNotification : public Notification {
 public:
  std::vector<Ref<Notification>> activeNotifications;
  MORE_FIELDS(Notification, activeNotifications)
  void AddActiveNotification(Notification& one);
  void RemoveActiveNotification(Notification& one);
  void CloseActiveNotifications();  // the player has gone to look
};
REGISTER_COMPONENT(ShopButtonNotification).Operation("CloseActiveNotifications", &ShopButtonNotification::CloseActiveNotifications);

void ShopButtonNotification::AddActiveNotification(Notification& one) {
  activeNotifications.emplace_back(one);
  ShowNotification();
}
void ShopButtonNotification::RemoveActiveNotification(Notification& one) {
  std::erase(activeNotifications, &one);
  if (activeNotifications.empty()) CloseNonPersistentNotification();
}
void ShopButtonNotification::CloseActiveNotifications() {
  for (const auto& one : std::exchange(activeNotifications, {}))
    if (one) one->CloseNonPersistentNotification();
  CloseNonPersistentNotification();
}
