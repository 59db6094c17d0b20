#pragma once
// FreePlace: where a thing may stay that was put down. Things don't stand in each other, and pets still get to this one and to all that
// is beside it. So it goes to the nearest place on the floor where its obstacle meets no other and covers no spot where pets use
// something, where its own spots are free, and where a finger still reaches it past all that stands before it. Pets are in nobody's way,
// since they walk on; an egg stays.

#include "game/core/words.h"

struct FreePlace {
  static constexpr float FARTHEST = 12;  // nothing free within that: the thing stays where it is
  static Vec3 Near(engine::WalkObstacle& thing);
};
