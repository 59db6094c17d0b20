#pragma once
// Finds the outlines of pictures. Each begins as the border of all that isn't clear, in steps of some pixels, and then loses corner after
// corner: always the one that adds least, until any further one would add more than a corner is worth. It only ever grows, so nothing of the
// picture gets lost.

#include "engine/draw/pack.h"

namespace forge {

// Which sides of a picture may meet others of the same drawing; to its left and right that is always so.
struct Seams {
  bool above = false, below = false;
};
// Gives the page the outline of a picture that lies on it, if that pays. `scale`: pixels per art pixel.
void AddOutline(engine::Page& page, engine::Vec2 uvMin, engine::Vec2 uvMax, float scale, Seams seams = {});

}  // namespace forge
