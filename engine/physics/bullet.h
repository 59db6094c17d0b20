#pragma once
// Bullet's types beside ours, for the few files that know it.

#include <btBulletDynamicsCommon.h>

#include "engine/base/math.h"

namespace engine {

struct Pose {
  Vec3 position{0, 0, 0};
  Quat rotation{1, 0, 0, 0};
  bool operator==(const Pose&) const = default;
};

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btTransform ToBullet(const Pose& pose) {
  const Quat& q = pose.rotation;
  return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(pose.position));
}

}  // namespace engine
