#pragma once
// Whether a tap on something in the game's world counts. It doesn't while a panel is open or the game is
// paused, nor when it ends a drag of the camera.

#include "game/core/session/game_manager.h"
#include "game/core/view/camera_movement_controller.h"

inline bool WorldTapsAreRefused() { return CameraMovementController::cameraListening || GameManager::instance->InputShouldBeBlocked(); }
