#pragma once
// CompanionBreed: the small creatures that ride with pets. The names form stats, events and skins, the values
// are saved.

#include "game/core/words.h"

NAMED_ENUM(CompanionBreed, None = 0, Frog1, Frog2, Frog3, Butterfly1, Butterfly2, Butterfly3, Alpaca1, Alpaca2, Alpaca3, Hamsters1,
           Hamsters2, Hamsters3, Gecko1, Gecko2, Gecko3, Duck1, Duck2, Duck3, Unicorn1, Unicorn2, Unicorn3)

// How one feels, also in the games.
NAMED_ENUM(CompanionEmotion, None = 0, Happy = 1, Sad = 2, Sleepy = 3, Sleeping = 4)
