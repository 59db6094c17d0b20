/*
 * Registers two components whose whole behaviour is one call each in the header.
 */
#include "game/core/life/object_switches.h"

REGISTER_COMPONENT(DestroyOnDisable);
REGISTER_COMPONENT(DisableOnAwake);
