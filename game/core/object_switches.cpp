/*
 * Enters two components in the engine's registry and does nothing else.
 */
#include "game/core/object_switches.h"

REGISTER_COMPONENT(DestroyOnDisable);
REGISTER_COMPONENT(DisableOnAwake);
