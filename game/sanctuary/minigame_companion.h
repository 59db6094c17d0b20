#pragma once
// MinigameCompanion: the short name under which the games know the little friend that came along.

#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace Companion {
using MinigameCompanion = MinigameCompanionController;
}  // namespace Companion
