#pragma once
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace Companion {
using MinigameCompanion = MinigameCompanionController;
}  // namespace Companion
