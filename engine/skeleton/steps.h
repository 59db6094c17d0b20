#pragma once
// Steps: feet that are put down stay where they are. A walk is drawn on the spot, straight on and at one pace; here its
// steps become as long as the way that the body makes meanwhile, and lead where it goes: up the picture when it goes
// into the depth of a room, and short when it sets out or slows down.
//
// A walk moves its paws, or, if it hops, "root": back while they are on the floor, and ahead through the air.

#include "engine/base/math.h"

namespace engine {

struct AnimationData;
class SkeletonData;
class WorldSkeleton;

// How fast an animation's feet carry a body of size 1 straight on, in units a second; 0 = it doesn't walk.
float WalkingPace(const SkeletonData& skeleton, const AnimationData& animation);

// In every frame of a walk, with the body's velocity in the world: what plays on track 0 keeps up with it.
void FitSteps(WorldSkeleton& skeleton, Vec3 velocity);

}  // namespace engine
