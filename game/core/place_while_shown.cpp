/*
 * Registers the PlaceWhileShown component and holds no other code.
 */
#include "game/core/place_while_shown.h"

REGISTER_COMPONENT(PlaceWhileShown);
