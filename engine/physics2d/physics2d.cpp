/*
 * Answers questions about the flat world at once, from the placed shapes in the colliders'
 * records. All casts end in CastCircle, which brings the records up to date, rejects by layer and
 * bounds, and tests exactly what is left.
 */
#include "engine/physics2d/physics2d.h"

#include "engine/physics2d/world2d.h"
#include "engine/scene/object.h"
#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(Collider2D);

void Collider2D::OnEnabled() { PhysicsWorld2D::Get().Add(*this); }
void Collider2D::OnDisabled() { PhysicsWorld2D::Get().Remove(*this); }
Box2 Collider2D::Bounds() const { return PlaceShape(*this).Bounds(); }
const std::string& Collider2D::Tag() const { return object().Tag(); }
Body2D* Collider2D::GetBody() const { return object().GetInParents<Body2D>(); }

bool Physics2D::Cast(Vec2 from, Vec2 direction, RayHit2D& hit, float maxDistance, LayerMask layers, bool triggers) {
  const auto all = CastAll(from, direction, maxDistance, layers, triggers);
  if (all.empty()) return false;
  // The list is sorted by distance, so the first is the nearest.
  hit = all.front();
  return true;
}

std::vector<RayHit2D> Physics2D::CastAll(Vec2 from, Vec2 direction, float maxDistance, LayerMask layers, bool triggers) {
  return CastCircle(from, 0, direction, maxDistance, layers, triggers);
}

std::vector<RayHit2D> Physics2D::CastCircle(Vec2 from, float radius, Vec2 direction, float maxDistance, LayerMask layers, bool triggers) {
  std::vector<RayHit2D> hits;
  const float length = glm::length(direction);
  // Written this way round, the test also turns away a direction that is not a number.
  if (!(length > 0)) return hits;
  // Distances are then in world units: direction (3, 4) becomes (0.6, 0.8), and a maxDistance of
  // 10 ends at (6, 8) from the start.
  direction /= length;
  const Vec2 to = from + direction * maxDistance;
  const Box2 way{glm::min(from, to) - radius, glm::max(from, to) + radius};
  PhysicsWorld2D::Get().Sync();
  for (auto& one : PhysicsWorld2D::Get().Colliders()) {
    if ((one->fields.trigger && !triggers) || !layers.Has(one->collider->object().Layer()) || !way.Overlaps(one->bounds)) continue;
    RayHit2D hit;
    if (!one->placed.Meets(from, radius, direction, maxDistance, hit.distance, hit.point, hit.normal)) continue;
    hit.collider = one->collider;
    hits.push_back(hit);
  }
  // Hits at equal distances keep the order of the collider list.
  std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return hits;
}

bool Physics2D::Overlap(const Collider2D& a, const Collider2D& b) {
  // Places both shapes anew from their components, so no Sync is needed.
  return a.IsRunning() && b.IsRunning() && engine::Overlap(PlaceShape(a), PlaceShape(b));
}

Vec2 Physics2D::Gravity() { return PhysicsWorld2D::Get().gravity; }

}  // namespace engine
