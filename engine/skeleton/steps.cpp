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
  pose.walk.step.x *= -1, pose.walkBefore.step.x *= -1;
  skeleton.Update(0);
}
AT_STAGE(Bones, -10, [] {
  EachRunning<WorldSkeleton>([](WorldSkeleton& one) {
    auto& pose = one.Pose().pose();
    if (!pose.walk.entry) return;
    const Entry now = one.State().Current(0);
    if (now == pose.walk.entry || (now && now->mixTime < now->mixDuration)) KeepFeet(one);
    else pose.walk = pose.walkBefore = {};  // it stands
  });
});

// What a step of 1 becomes that keeps up with the body.
Vec2 StepOf(WorldSkeleton& skeleton, const TrackEntry& walk, Vec3 velocity) {
  const float pace = walk.animation ? WalkingPace(skeleton.Pose().Data(), *walk.animation) * walk.speed * skeleton.timeScale : 0;
  if (pace <= 0) return {0, 0};
  const Vec2 step = Vec2(glm::inverse(skeleton.object().WorldMatrix()) * glm::vec4(velocity, 0)) / pace;
  return step * std::min(1.0f, kLongest / std::max(0.01f, glm::length(step)));
}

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
  const Entry now = skeleton.State().Current(0);
  if (!now || !now->animation || WalkingPace(skeleton.Pose().Data(), *now->animation) <= 0) return;
  KeepFeet(skeleton);
  auto &walk = skeleton.Pose().pose().walk, &before = skeleton.Pose().pose().walkBefore;
  const Vec2 step = StepOf(skeleton, *now, velocity);
  if (!walk.entry || walk.entry->animation != now->animation) {
    before = std::exchange(walk, {now, step});
    // From a walk into a run, no foot changes its turn, and none drags while the one fades into the other.
    if (before.entry && now->trackTime < 0.05f) {
      now->trackTime = std::fmod(now->end * before.entry->AnimationTime() / before.entry->end, now->end);
      before.entry->loop = true;
    }
  }
  walk = {now, Towards(walk.step, step, kQuickest * Time::Delta())};
  if (before.entry) before.step = Towards(before.step, StepOf(skeleton, *before.entry, velocity), kQuickest * Time::Delta());
}

}  // namespace engine
