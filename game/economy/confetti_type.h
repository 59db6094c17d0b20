#pragma once
// The kinds of confetti. Their names are those of the cannons' looks and sounds, and are saved with what the player owns.

#include "engine/base/enum.h"

NAMED_ENUM(ConfettiType, Love = 0, Flower = 1, Snowflake = 2, Unicorn = 3, Party = 4)
