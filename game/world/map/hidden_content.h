#pragma once
// Hidden content: what shows itself only once certain houses or rides stand.

#include "game/core/places.h"
#include "game/core/words.h"

class HiddenContentBase : public Component {
 public:
  virtual bool IsAvailable() const = 0;
  void OnEnabled() override { UnlockIfAvailable(); }
  void UnlockIfAvailable() { object().SetActive(IsAvailable()); }
};

class HiddenContentByRoom : public HiddenContentBase {
 public:
  MapObjectEnum roomNeeded = MapObjectEnum::DogsRoom;
  FIELDS(roomNeeded)
  bool IsAvailable() const override;
};

// Looks only when it is shown: what waits for several buildings is a surprise of the next visit.
class HiddenContentByMultipleRooms : public HiddenContentBase {
 public:
  std::vector<MapObjectEnum> roomsNeeded;
  FIELDS(roomsNeeded)
  bool IsAvailable() const override;
};
