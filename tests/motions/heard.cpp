#include "motions/heard.h"

#include <cmath>
#include <cstdio>

#include "engine/skeleton/pose.h"

namespace motions {

namespace {

constexpr float kFrame = 1 / 60.0f, kFalls = 4, kStops = 1;  // pixels of the drawing in a frame
constexpr float kApart = 0.06f, kElsewhere = 0.4f;           // seconds; beyond that it belongs to something else

// The lowest paw, as the body has it by now.
float LowestPaw(engine::Skeleton::Pose& pose) {
  pose.Place();
  float lowest = engine::kInfinity;
  for (const int paw : pose.rig.paws)
    if (paw >= 0) lowest = std::min(lowest, pose.bones[paw](pose.rig.file.bones[paw].place).y);
  return lowest;
}

}  // namespace

// Paws that fall and then stop have come down, on the floor or on a toy.
int TellLateLandings(const std::string& rig, const std::string& name, engine::AnimationState& state, engine::Skeleton& skeleton, float length) {
  std::vector<float> landings, sounds;
  float time = 0, before = engine::kInfinity, fall = 0;
  state.onEvent.Add(engine::Program(), [&](engine::TrackEntry&, const engine::SkeletonEvent& event) {
    if (event.name.ends_with("-land")) sounds.push_back(time);
  });
  for (; time < length; time += kFrame) {
    state.Apply(skeleton);
    const float now = LowestPaw(skeleton.pose()), way = std::isfinite(before) ? now - before : 0;
    if (fall < -kFalls && way > -kStops) landings.push_back(time);
    fall = way, before = now;
    state.Advance(kFrame);
  }
  int late = 0;
  for (const float sound : sounds) {
    float apart = kElsewhere;
    for (const float landing : landings)
      if (std::abs(sound - landing) < std::abs(apart)) apart = sound - landing;
    if (std::abs(apart) > kApart && std::abs(apart) < kElsewhere)
      std::printf("%-50s lands at %.2f, heard %.2f s %s\n", (rig + " " + name).c_str(), sound - apart, std::abs(apart), apart > 0 ? "later" : "earlier"), ++late;
  }
  return late;
}

}  // namespace motions
