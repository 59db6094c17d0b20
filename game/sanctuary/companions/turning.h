#pragma once
// A little friend that looks the other way is seen turning round: game/sanctuary/companions/companion_controller_base.cpp.

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace Companion {

void ShowTurn(engine::Object& look, engine::Quat from);  // when it may have turned; "from" is how it looked before

}  // namespace Companion
