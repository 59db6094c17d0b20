#pragma once
// ZDepthLimit: a curve over the floor that says how near or how far back a thing may be put. It runs smoothly
// through the object's children, from the second to the second last; the two ends only shape it. Markers may
// move.
// For rooms with niches that no obstacle closes: furniture pushes out by itself what is put down behind it.

#include "game/core/mono_singleton.h"

class ZDepthLimit : public Component {
 public:
  FIELDS()
  void OnEnabled() override;
  bool HasCurve() const { return object().ChildCount() >= 4; }
  float GetDepthAt(Vec3 pos) const;  // z of the curve's point nearest to pos

 private:
  void Follow() const;
  mutable std::vector<Vec3> markers_, curve_;  // the curve as a chain of short straight pieces
};

class ZDepthLimitController : public MonoSingleton<ZDepthLimitController> {
 public:
  Ref<ZDepthLimit> maxZSpline, minZSpline;
  FIELDS(maxZSpline, minZSpline)
  // Without a curve there is no limit.
  float GetMaxDepthAt(Vec3 pos) const { return maxZSpline && maxZSpline->HasCurve() ? maxZSpline->GetDepthAt(pos) : kInfinity; }
  float GetMinDepthAt(Vec3 pos) const { return minZSpline && minZSpline->HasCurve() ? minZSpline->GetDepthAt(pos) : -kInfinity; }
};
