#pragma once
// Puts a posed skeleton into a draw list: one mesh for each run of parts whose pictures share a texture.

#include "engine/base/math.h"
#include "engine/draw/draw_list.h"
#include "engine/skeleton/skeleton.h"

namespace engine {

struct SkeletonPlace {
  Mat4 matrix{1};                    // of the skeleton's own space
  float pixel = 1 / kPixelsPerUnit;  // length of an art pixel there
  Color color;
  GroupEffect effect;  // as a whole: alpha, flat colour, outline
};
// `parts`: which ones to draw, by their number in the rig; none = all.
void DrawSkeleton(Skeleton& skeleton, DrawList& list, const SkeletonPlace& place, const std::vector<char>* parts = nullptr);
// In the space that `matrix` leads to; empty when nothing is shown.
Box3 BoundsOf(Skeleton& skeleton, const Mat4& matrix, float pixel = 1 / kPixelsPerUnit);

}  // namespace engine
