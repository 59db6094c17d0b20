/*
 * Exchanges the element's place with the stored one, so the second exchange brings the first place
 * back.
 */
#include "game/core/life/place_while_shown.h"

REGISTER_COMPONENT(PlaceWhileShown);
