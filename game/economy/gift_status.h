#pragma once
// GiftStatus: what the player gained while away from a room, for as long as the program runs: whether a room has a new level's gift to
// show, and how many gifts came since the present place was entered.

#include <map>

#include "game/core/places.h"
#include "game/core/words.h"

struct GiftStatus {
  static void RoomReceivedNewLevelGifts(MapObjectEnum room) { roomsNewGiftStatus[room] = true; }
  static bool HasRoomNewGifts(MapObjectEnum room) { return roomsNewGiftStatus[room]; }
  static void ResetRoomNewGiftStatus(MapObjectEnum room) { roomsNewGiftStatus[room] = false; }

  static void RoomReceivedGift(MapObjectEnum room) { ++roomsGiftGainedCount[room]; }
  static int GetGiftGainedCount(MapObjectEnum room) { return roomsGiftGainedCount[room]; }
  static void ResetRoomGiftGainedCount() { roomsGiftGainedCount.clear(); }

 private:
  static inline std::map<MapObjectEnum, bool> roomsNewGiftStatus;
  static inline std::map<MapObjectEnum, int> roomsGiftGainedCount;
};

// A badge with the number of gifts gained for a room.
class GiftGainedTracker : public Component {
 public:
  MapObjectEnum room = MapObjectEnum::DogsRoom;
  Ref<Object> container;
  Ref<Text> giftCountText;
  FIELDS(room, container, giftCountText)
  void OnEnabled() override;
  void TryToShowGainedGifts();
  void SetRoom(MapObjectEnum value) { room = value; }
};
