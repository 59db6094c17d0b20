#pragma once
// Whether one hears a body land when one sees it.

#include <string>

#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/skeleton.h"

namespace motions {

// Plays the state's motion to its end and tells every landing that sounds more than 60 ms beside its picture; how many there are.
int TellLateLandings(const std::string& rig, const std::string& name, engine::AnimationState& state, engine::Skeleton& skeleton, float length);

}  // namespace motions
