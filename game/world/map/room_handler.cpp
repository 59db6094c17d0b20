/*
 * Takes a house on the map from building site to open door. The overrides add to what the base
 * class does for the timer and the finished object, and swap the site, the house and their buttons
 * to match. A tap, whether it comes by pointer or as a named operation, ends in HouseClicked,
 * which opens the door and asks the map manager to enter the room. The selected flag is set there
 * and cleared when the closing timer runs out.
 */
#include "game/world/map/room_handler.h"

#include "game/core/panels/notification.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/world/map/map_manager.h"

REGISTER_COMPONENT(RoomHandler)
    .Operation("HouseClicked", &RoomHandler::HouseClicked)
    .Operation("TryToPurchaseMapObject", &RoomHandler::TryToPurchaseMapObject)
    .Operation("OnSuccessfulBuy", &RoomHandler::OnSuccessfulBuy)
    .Operation("LockedMapObjectButtonClicked", &RoomHandler::LockedMapObjectButtonClicked)
    .Operation("OnBuildMapObjectButtonClicked", &RoomHandler::OnBuildMapObjectButtonClicked);

void RoomHandler::OnFirstRun() {
  // Set before the base class's first run, so that the base finds the build time in place.
  SetBuildTime(GameManager::instance->GetCurrentGameSettings().rooms);
  MapObjectHandler::OnFirstRun();
}

void RoomHandler::TrySettingTimer() {
  Show(roomGO, false);
  Show(constructionGO, true);
  MapObjectHandler::TrySettingTimer();
}

void RoomHandler::ShowMapObject(bool useTransition) {
  MapObjectHandler::ShowMapObject(useTransition);
  Show(roomGO, true);
  const auto breathe = [this] {
    if (objectAnimController) objectAnimController->SetAnimation(idleAnimName, 0).SetLoop();
  };
  // The map object's enum name is looked up among the room types. If none has that name, no
  // notification is shown, so the two enums have to agree in spelling.
  const auto room = EnumFromName<Decor::DataHandling::RoomType>(EnumName(mapObject));
  if (useTransition && room) NavigationButtonNotification::ShowNotification(*room);  // for who goes home first
  // Without a transition the idle loop starts at once. With one, the click animation starts 0.2
  // seconds later and the loop follows when it completes.
  if (!useTransition) breathe();
  else
    Tweens::Call(*this, 0.2f, [this, breathe] {
      if (objectAnimController) objectAnimController->SetAnimation("click", 0).SetOnComplete(*this, [breathe](auto&) { breathe(); });
    });
  if (builtByDefault) return;
  Show(constructionGO, false);
  Show(lockedRoomButton, false);
  Show(roomButton, true);
}

void RoomHandler::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  HouseClicked();
}

void RoomHandler::HouseClicked() {
  if (!IsMapObjectBuilt()) return;
  if (!builtByDefault) Show(sparkleParticles, false);
  // std::exchange gives back the old value, so another tap while the door is open neither restarts
  // its animation nor adds a second closing timer, but still asks to enter the room.
  if (!std::exchange(isSelected_, true)) OpenDoor();
  if (MapManager::instance) MapManager::instance->EnterRoom(camZoomPos, curve, curveIntensity, sceneToEnter, object());
}

void RoomHandler::OpenDoor() {
  Show(resident, true);
  if (MapManager::instance)  // nobody came in after all
    Tweens::Call(*this, MapManager::instance->closeHouseTimer, [this] {
      Show(resident, false);
      isSelected_ = false;
    });
  if (!objectAnimController) return;
  // The door has track 1 and the click has track 0, so both play at once. Track 1 is emptied
  // afterwards, while track 0 goes back to the idle loop.
  objectAnimController->SetAnimation("doorOpen", 1).SetOnComplete(*this, [this](auto&) { objectAnimController->SetEmptyAnimation(1); });
  objectAnimController->SetAnimation("click", 0).SetOnComplete(*this, [this](auto&) {
    objectAnimController->SetAnimation(idleAnimName, 0).SetLoop();
  });
}
