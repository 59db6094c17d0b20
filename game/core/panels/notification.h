#pragma once
// Badges. Notification shows when the player can afford something new in the shop; NavigationButtonNotification when something
// waits in another place.

#include <string>
#include <vector>

#include "game/core/purchasable.h"

class Pulsate;

class Notification : public Component {
 public:
  bool isPersistent = false;  // cannot be closed
  bool roomHasToBeBuiltFirst = false;
  MapObjectEnum roomNeeded = MapObjectEnum::DogsRoom;
  std::vector<Ref<Purchases::Purchasable>> purchasables;
  bool usePulsate = false;
  Ref<Pulsate> pulsate;
  bool activeState = false;
  FIELDS(isPersistent, roomHasToBeBuiltFirst, roomNeeded, purchasables, usePulsate, pulsate, activeState)

  void OnCreated() override;
  void OnEnabled() override;
  void SetupPurchasables(int currentMoney);
  void ShowNotification();
  void CloseNonPersistentNotification();
  void SetPersistent(bool value) { isPersistent = value; }

 private:
  bool alreadyShowed_ = false;
  std::vector<Ref<Purchases::Purchasable>> availablePurchasables_;
};

// What the player closed stays closed until the app starts again.
class NotificationController {
 public:
  static bool WasClosedThisSession(const std::string& name);
  static void AddToClosedList(const std::string& name);
  static void RemoveFromClosedList(const std::string& name) { std::erase(closedNotifications, name); }
  static int GetClosedCount() { return static_cast<int>(closedNotifications.size()); }

 private:
  static inline std::vector<std::string> closedNotifications;
};

// It stays until the player has been there, whatever he does before.
class NavigationButtonNotification : public Component {
 public:
  using RoomType = Decor::DataHandling::RoomType;
  RoomType roomType = RoomType::MainMap;
  FIELDS(roomType)
  static inline Signal<Decor::DataHandling::RoomType> onNavigationNotificationAppear;
  static void ShowNotification(Decor::DataHandling::RoomType room);
  static void OnArrival();  // in a place, whose news the player finds now
  void OnCreated() override;
};
