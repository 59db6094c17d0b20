#pragma once
// What calls the player to the map, on the button that leads there: something is ready to be revealed; the map is there at all.

#include "game/core/life/pulsate.h"
#include "game/core/places.h"

class MapObjectBuiltEventNotification : public Component {
 public:
  std::vector<MapObjectEnum> mapObjects;
  FIELDS(mapObjects)
  void OnCreated() override;
  void ShowNotification() { object().SetActive(true); }
  void CloseNotification() { object().SetActive(false); }
};

// Until the first visit.
class MapUnlockedNotification : public Component {
 public:
  Ref<Pulsate> mapBtnPulsate;
  FIELDS(mapBtnPulsate)
  void OnEnabled() override;
};
