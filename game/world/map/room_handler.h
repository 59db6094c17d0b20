#pragma once
// RoomHandler: a house of the map. A tap on it opens its door, and the camera flies into its room.

#include "game/world/map/map_object_handler.h"

class RoomHandler : public MapObjectHandler {
 public:
  Ref<Object> roomButton, lockedRoomButton;  // what is tapped: the house, and the site in its place
  Ref<Object> constructionGO, roomGO;
  Ref<Object> resident;  // who comes to the door
  Scenes sceneToEnter = Scenes::DogRoom;
  std::string idleAnimName = "idle";
  Vec3 camZoomPos{0, 0, 0};  // where the camera is when it has flown in
  float curveIntensity = 1;
  Curve curve;  // the flight's sideways swing
  MORE_FIELDS(MapObjectHandler, roomButton, lockedRoomButton, constructionGO, roomGO, resident, sceneToEnter, idleAnimName, camZoomPos,
              curveIntensity, curve)

  void OnFirstRun() override;
  void OnPointerClick(PointerEvent&) override;
  void HouseClicked();

 protected:
  void TrySettingTimer() override;
  void ShowMapObject(bool useTransition) override;

 private:
  void OpenDoor();
  bool isSelected_ = false;
};
