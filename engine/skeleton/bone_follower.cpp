// Objects that follow bones, bones that follow objects, eyes that follow what moves.

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"
#include "engine/skeleton/skeleton_player.h"

namespace engine {

REGISTER_COMPONENT(BoneFollower).Operation("UpdateNow", &BoneFollower::UpdateNow).Check([](auto& follower, auto& context) {
  CheckBone(follower.skeleton.Player(), follower.bone, context);
});
REGISTER_COMPONENT(BoneOverride).Check([](auto& driver, auto& context) { CheckBone(driver.skeleton.get(), driver.bone, context); });
REGISTER_COMPONENT(EyeLook);

// The order matters: poses are refreshed first, gaze and overrides are laid on them next, and
// followers read the bones last.
AT_STAGE(Bones, 0, [] {
  EachRunning<SkeletonPlayer>([](SkeletonPlayer& one) { one.Refresh(); });
  EachRunning<EyeLook>([](EyeLook& one) { one.Apply(Time::Delta()); });
  EachRunning<BoneOverride>([](BoneOverride& one) { one.Apply(); });
  // Twice, because what follows a bone may itself carry a skeleton that others follow.
  for (int pass = 0; pass < 2; ++pass) EachRunning<BoneFollower>([](BoneFollower& one) { one.UpdateNow(); });
});

void BoneFollower::SetBone(std::string name) { bone = std::move(name); }

void BoneFollower::UpdateNow() {
  SkeletonPlayer* player = skeleton.Player();
  if (!player) return;
  Skeleton& pose = player->Pose();
  // The search by name runs again only when the skeleton's data or the bone's name changes. A name
  // that isn't found is remembered too, as a negative index.
  if (found_ != &pose.Data() || foundName_ != bone) {
    found_ = &pose.Data();
    foundName_ = bone;
    index_ = pose.FindBone(bone);
  }
  if (index_ < 0) return;

  const Object& carrier = skeleton->object();
  const float unit = dynamic_cast<InterfaceSkeleton*>(player) ? kPixelsPerUnit : 1;
  Vec3 place = carrier.ToWorld({pose.BonePosition(index_) * unit, 0});
  if (!followZ) place.z = object().Position().z;
  object().SetPosition(place);
  if (followRotation) {
    // Only a mirroring along one axis turns the angle round: with scale (-1, 1) a bone at 30
    // degrees gives -30, with (-1, -1) it stays 30.
    const Vec3 scale = carrier.WorldScale();
    const float angle = pose.BoneAngle(index_);  // mirrored, it turns the other way
    object().SetRotation(carrier.Rotation() * FromEuler({0, 0, scale.x * scale.y < 0 ? -angle : angle}));
  }
  if (followScale) object().SetLocalScale({pose.BoneScale(index_), 1});
}

void BoneOverride::Apply() {
  if (!skeleton) return;
  const int index = skeleton->Pose().FindBone(bone);
  if (index < 0) return;
  const Object& carrier = skeleton->object();
  const Vec3 scale = carrier.WorldScale();
  // The object's turn as its carrier sees it, so that the carrier's own rotation isn't counted
  // twice.
  const Quat turn = glm::inverse(carrier.Rotation()) * object().Rotation();
  const float angle = ToEuler(turn).z;
  skeleton->Pose().OverrideBone(index, Vec2(carrier.ToLocal(object().Position())), scale.x * scale.y < 0 ? -angle : angle);
}

void EyeLook::Apply(float seconds) {
  if (!skeleton) return;
  // Eyes jump quickly from one thing to the next, but not within one frame.
  const float part = 1 - std::exp(-18 * seconds);
  // The exponential makes the speed independent of the frame rate: a frame of 1/60 s covers about
  // 26% of what is left. Without a target the strength fades towards 0.
  strength_ = Lerp(strength_, target ? strength : 0.0f, part);
  // While the look is still weak, the gaze goes straight to the target instead of sweeping over
  // from an old place. Without a target it stays where it was while the strength fades.
  if (target)
    gaze_ = strength_ < 0.05f ? Vec2(skeleton->object().ToLocal(target->Position()))
                              : Lerp(gaze_, Vec2(skeleton->object().ToLocal(target->Position())), part);
  // The fading only comes near 0, so a tiny rest is passed on as exactly 0.
  skeleton->Pose().LookAt(gaze_, strength_ < 0.01f ? 0 : strength_);
}

}  // namespace engine
