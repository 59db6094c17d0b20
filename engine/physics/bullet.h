#pragma once
// Bullet's types beside ours, for the few files that know it.

#include <btBulletDynamicsCommon.h>

#include "engine/base/math.h"

namespace engine {

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

}  // namespace engine
