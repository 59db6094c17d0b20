/*
 * Registers the component; its swapping of pictures is written in the class.
 */
#include "game/room/decor/decor_sprite_swap_handler.h"

REGISTER_COMPONENT(DecorSpriteSwapHandler);
