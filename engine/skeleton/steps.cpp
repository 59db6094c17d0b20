#include "engine/skeleton/steps.h"

#include <cmath>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/running.h"
#include "engine/skeleton/pose.h"
#include "engine/skeleton/skeleton_player.h"

namespace engine {
namespace {

constexpr float kLongest = 1.3f;  // as a part of the drawn step
constexpr float kQuickest = 20;   // parts a second in which steps change, so that no foot leaps at a corner

Vec2 Towards(Vec2 from, Vec2 to, float most) {
  const float way = glm::distance(from, to);
  return way <= most ? to : from + (to - from) * (most / way);
}

// Whoever turns round in the middle of a step has its feet where they were, from the first picture on.
void KeepFeet(WorldSkeleton& skeleton) {
  auto& pose = skeleton.Pose().pose();
  const bool isMirrored = skeleton.object().WorldMatrix()[0].x < 0;
  if (std::exchange(pose.isMirrored, isMirrored) == isMirrored) return;
  pose.stride.x *= -1;
  skeleton.Update(0);
}
AT_STAGE(Bones, -10, [] {
  EachRunning<WorldSkeleton>([](WorldSkeleton& one) {
    if (one.Pose().pose().walk) KeepFeet(one);
  });
});

}  // namespace

// On the floor a foot goes back evenly: the longest stretch of that tells the pace.
float WalkingPace(const SkeletonData& skeleton, const AnimationData& animation) {
  const auto* rig = dynamic_cast<const Rig*>(&skeleton);
  float longest = 0, pace = 0;
  for (const BoneTimeline& line : animation.bones) {
    if (!rig || line.channel != static_cast<int>(Channel::MoveX) || !rig->Walks(line.bone)) continue;
    for (std::size_t i = 1; i < line.keys.size(); ++i) {
      const float way = line.keys[i - 1].value - line.keys[i].value, time = line.keys[i].time - line.keys[i - 1].time;
      if (way > longest && time > 0) longest = way, pace = way / time;
    }
  }
  return pace / kPixelsPerUnit;
}

void FitSteps(WorldSkeleton& skeleton, Vec3 velocity) {
  const Entry walk = skeleton.State().Current(0);
  auto& pose = skeleton.Pose().pose();
  const float pace = walk && walk->animation ? WalkingPace(pose.rig, *walk->animation) * walk->speed * skeleton.timeScale : 0;
  if (pace <= 0) return;
  KeepFeet(skeleton);
  Vec2 step = Vec2(glm::inverse(skeleton.object().WorldMatrix()) * glm::vec4(velocity, 0)) / pace;
  if (const float length = glm::length(step); length > kLongest) step *= kLongest / length;
  // From a walk into a run, no foot changes its turn.
  if (walk->loop && pose.walk && pose.walk->animation != walk->animation && walk->trackTime < 0.05f)
    walk->trackTime = std::fmod(walk->end * pose.walk->AnimationTime() / pose.walk->end, walk->end);
  pose.stride = pose.walk && pose.walk->animation == walk->animation ? Towards(pose.stride, step, kQuickest * Time::Delta()) : step;
  pose.walk = walk;
}

}  // namespace engine
