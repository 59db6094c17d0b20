/*
 * Decides from the player's built map objects whether content is shown; without a player
 * controller nothing counts as built.
 */
#include "game/world/map/hidden_content.h"

#include "game/core/save/player_controller.h"

REGISTER_COMPONENT(HiddenContentByRoom);
REGISTER_COMPONENT(HiddenContentByMultipleRooms);

namespace {
bool IsBuilt(MapObjectEnum mapObject) { return PlayerController::instance && PlayerController::instance->IsMapObjectBuilt(mapObject); }
}  // namespace

bool HiddenContentByRoom::IsAvailable() const { return IsBuilt(roomNeeded); }
// An empty list is fulfilled, so such content shows at once.
bool HiddenContentByMultipleRooms::IsAvailable() const { return std::all_of(roomsNeeded.begin(), roomsNeeded.end(), IsBuilt); }
