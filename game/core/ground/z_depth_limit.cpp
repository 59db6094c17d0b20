/*
 * Turns the child markers into a chain of short straight pieces and answers a query with the z of
 * the point on it nearest to the asked place. Each query first compares the markers with the
 * places it remembers, so the chain is built anew only after a change.
 */
#include "game/core/ground/z_depth_limit.h"

REGISTER_COMPONENT(ZDepthLimit);
REGISTER_COMPONENT(ZDepthLimitController);

namespace {

constexpr int kPieces = 16;  // between two markers

// A Catmull-Rom curve: it gives from at t = 0 and to at t = 1, while before and after only bend
// the way between.
Vec3 Smooth(Vec3 before, Vec3 from, Vec3 to, Vec3 after, float t) {
  return 0.5f * (2.0f * from + (to - before) * t + (2.0f * before - 5.0f * from + 4.0f * to - after) * (t * t) +
                 (3.0f * from - before - 3.0f * to + after) * (t * t * t));
}

}  // namespace

void ZDepthLimit::OnEnabled() {
  if (HasCurve()) return;
  engine::Log::Error(Name() + " has less than 4 child objects." + Name() +
                         " object should at least have four empty objects.\nEach empty object represents point in spline\n"
                         "Spline starts drawing from second object and finish with second object to last",
                     Name());
}

float ZDepthLimit::GetDepthAt(Vec3 pos) const {
  Follow();
  // With no piece of curve the asked z comes back unchanged.
  float nearest = kInfinity, depth = pos.z;
  for (std::size_t i = 0; i + 1 < curve_.size(); ++i) {
    const Vec3 along = curve_[i + 1] - curve_[i];
    const float length = glm::dot(along, along);
    // Two markers on one spot can make a piece without length; its start is taken then instead of
    // a division by zero.
    const Vec3 at = curve_[i] + along * (length > 0 ? Clamp01(glm::dot(pos - curve_[i], along) / length) : 0);
    if (const float distance = glm::distance(at, pos); distance < nearest) nearest = distance, depth = at.z;
  }
  return depth;
}

// Makes the curve anew when a marker has moved.
void ZDepthLimit::Follow() const {
  const int count = object().ChildCount();
  bool moved = count != static_cast<int>(markers_.size());
  markers_.resize(count);
  for (int i = 0; i < count; ++i) {
    const Vec3 at = object().Child(i).Position();
    moved |= at != markers_[i];
    markers_[i] = at;
  }
  if (!moved) return;
  curve_.clear();
  // Four markers give one stretch of 17 points, five give 33: a later stretch leaves out k = 0,
  // which is the end of the one before.
  for (int i = 1; i + 2 < count; ++i)
    for (int k = 0; k <= kPieces; ++k)
      if (i == 1 || k > 0) curve_.push_back(Smooth(markers_[i - 1], markers_[i], markers_[i + 1], markers_[i + 2], k / float(kPieces)));
}
