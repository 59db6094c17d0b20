#include "engine/skeleton/steps.h"

#include <algorithm>
#include <cmath>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/scene/running.h"
#include "engine/skeleton/pose.h"
#include "engine/skeleton/skeleton_player.h"

namespace engine {
namespace {

constexpr float kLongest = 1.3f;  // as a part of the drawn step
constexpr float kQuickest = 20;   // parts a second in which steps change, so that no foot leaps at a corner
constexpr float kLifted = 4;      // pixels from which on a foot is in the air
constexpr float kDown = 1;        // and up to which it comes down again
constexpr float kCatchesUp = 12;  // how fast it is where the walk wants it then

bool Hops(const AnimationData& animation) {
  return std::any_of(animation.bones.begin(), animation.bones.end(),
                     [](const BoneTimeline& line) { return line.bone == 0 && line.channel == static_cast<int>(Channel::MoveX); });
}

Vec2 Towards(Vec2 from, Vec2 to, float most) {
  const float way = glm::distance(from, to);
  return way <= most ? to : from + (to - from) * (most / way);
}

// In the drawing, which may be slim for a moment while it turns round.
Vec2 InDrawing(const WorldSkeleton& skeleton, Vec3 velocity) {
  const Mat4 matrix = skeleton.object().WorldMatrix();
  const Vec2 seen(glm::inverse(matrix) * glm::vec4(velocity, 0));
  return {seen.x * glm::length(Vec3(matrix[0])) / glm::length(Vec3(matrix[1])), seen.y};
}

// Steps that get longer or shorter would push the feet that stand. What they lack is added to them, and made up for in the air.
void HoldFeet(WorldSkeleton& skeleton, Vec3 velocity) {
  auto& pose = skeleton.Pose().pose();
  const Vec2 way = InDrawing(skeleton, velocity) * Time::Delta() * kPixelsPerUnit;
  const bool hops = Hops(*pose.walks[0].entry->animation);
  const auto height = [&](int paw) { return pose.moves[paw].move.y - pose.feet[paw].drawn.y; };  // whatever way into the depth it goes
  float highest = 0;
  for (const int paw : pose.rig.paws)
    if (paw >= 0) highest = std::max(highest, height(paw));
  for (int bone = 0; bone < static_cast<int>(pose.feet.size()); ++bone) {
    if (!pose.rig.Walks(bone)) continue;
    auto& foot = pose.feet[bone];
    const Vec2 drawn = foot.drawn - std::exchange(foot.before, foot.drawn), slip = drawn + way;
    if (bone == 0) foot.stands = hops && highest < kLifted && glm::dot(drawn, way) <= 0;  // it flies while it gets ahead
    else foot.stands = !hops && height(bone) < (foot.stands ? kLifted : kDown);
    foot.held = foot.stands ? foot.held - slip : foot.held * std::exp(-kCatchesUp * Time::Delta());
  }
  pose.holdsFeet = true, pose.placed = false;
}

// Whoever turns round in the middle of a step has its feet where they were, from the first picture on.
void KeepFeet(WorldSkeleton& skeleton) {
  auto& pose = skeleton.Pose().pose();
  const bool isMirrored = skeleton.object().WorldMatrix()[0].x < 0;
  if (std::exchange(pose.isMirrored, isMirrored) == isMirrored) return;
  for (auto& walk : pose.walks) walk.step.x *= -1;
  for (auto& foot : pose.feet) foot.held.x *= -1, foot.before.x *= -1;
  skeleton.Update(0);
}

// Who stops puts its feet where they belong, with a small step: first one and the one across, then the others.
void SettleFeet(Skeleton::Pose& pose) {
  constexpr float kLift = 6, kNearly = 0.5f, kQuick = 14;
  const float part = 1 - std::exp(-kQuick * Time::Delta());
  bool waits = false;
  pose.holdsFeet = false;
  const auto settle = [&](Vec2& held) {
    if (held == Vec2(0, 0)) return;
    const bool isThere = std::abs(held.x) < kNearly;
    held.y = Lerp(held.y, isThere ? 0 : kLift, std::min(1.0f, 2 * part));
    held.x *= 1 - part * Clamp01(held.y / kLifted);
    if (isThere && std::abs(held.y) < kNearly) held = {0, 0};
    else pose.holdsFeet = true;
  };
  settle(pose.feet[0].held);
  std::vector<int> paws;
  for (const int paw : pose.rig.paws)
    if (paw >= 0) paws.push_back(paw);
  for (const bool second : {false, true}) {
    for (std::size_t i = 0; i < paws.size(); ++i)
      if ((i == 1 || i == 2) == second && !waits) settle(pose.feet[paws[i]].held);
    waits = pose.holdsFeet;
  }
  pose.placed = false;
}

AT_STAGE(Bones, -10, [] {
  EachRunning<WorldSkeleton>([](WorldSkeleton& one) {
    auto& pose = one.Pose().pose();
    if (const Entry walk = pose.walks[0].entry) {
      const Entry now = one.State().Current(0);
      if (now != walk && (!now || now->mixTime >= now->mixDuration)) pose.walks = {};  // it stands
      else KeepFeet(one);
      if (now != walk && pose.walks[0].entry) HoldFeet(one, {0, 0, 0});
    } else if (pose.holdsFeet) {
      SettleFeet(pose);
    }
  });
});

// What a step of 1 becomes that keeps up with the body.
Vec2 StepOf(WorldSkeleton& skeleton, const TrackEntry& walk, Vec3 velocity) {
  const float pace = walk.animation ? WalkingPace(skeleton.Pose().Data(), *walk.animation) * walk.speed * skeleton.timeScale : 0;
  if (pace <= 0) return {0, 0};
  const Vec2 step = InDrawing(skeleton, velocity) / pace;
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
  auto& walks = skeleton.Pose().pose().walks;
  if (!walks[0].entry)
    for (auto& foot : skeleton.Pose().pose().feet) foot.before = foot.drawn;
  if (!walks[0].entry || walks[0].entry->animation != now->animation) {
    std::rotate(walks.begin(), walks.end() - 1, walks.end());
    walks[0] = {now, StepOf(skeleton, *now, velocity)};
    // From a walk into a run, no foot changes its turn, and none drags while the one fades into the other.
    if (const Entry& before = walks[1].entry; before && now->trackTime < 0.05f) {
      now->trackTime = std::fmod(now->end * before->AnimationTime() / before->end, now->end);
      before->loop = true;
    }
  }
  walks[0].entry = now;
  for (auto& walk : walks)
    if (walk.entry) walk.step = Towards(walk.step, StepOf(skeleton, *walk.entry, velocity), kQuickest * Time::Delta());
  HoldFeet(skeleton, velocity);
}

}  // namespace engine
