#include "engine/input/hit.h"

#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

// Flat things that stand at the same depth are hit at the same distance: the one drawn in front was meant.
constexpr float kSameDistance = 0.001f;

bool IsOver(const RayHit& a, const RayHit& b) {
  const auto* above = a.collider->object().GetInParents<Renderer>();
  const auto* below = b.collider->object().GetInParents<Renderer>();
  return above && below && IsDrawnOver(*above, *below);
}

const RayHit* Topmost(const std::vector<RayHit>& hits) {
  const RayHit* best = nullptr;
  for (const RayHit& hit : hits) {
    if (!hit.collider) continue;
    if (!best || hit.distance < best->distance - kSameDistance || (hit.distance < best->distance + kSameDistance && IsOver(hit, *best)))
      best = &hit;
  }
  return best;
}

}  // namespace

Hit HitWorld(Vec2 screen) {
  // The camera drawn last shows on top, so its things are touched first.
  Camera* last = nullptr;
  Hit found;
  EachRunning<Camera>([&](Camera& camera) {
    if (last && camera.depth < last->depth) return;
    const LayerMask layers{camera.layers.bits & camera.touchLayers.bits};
    const auto hits = Physics::CastAll(camera.ScreenRay(screen), camera.farPlane, layers);
    if (const RayHit* hit = Topmost(hits)) {
      last = &camera;
      found = {&hit->collider->object(), &camera, hit->point};
    }
  });
  return found;
}

}  // namespace engine
