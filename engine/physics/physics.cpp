/*
 * Registers colliders with the physics world and answers ray queries by testing each of its
 * records in turn, after taking over moved objects. Ignored pairs are kept in the colliders
 * themselves.
 */
#include "engine/physics/physics.h"

#include "engine/physics/world.h"
#include "engine/scene/object.h"
#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(Collider);

void Collider::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*this); }
Box3 Collider::Bounds() const { return PlaceShape(*this).Bounds(); }
const std::string& Collider::Tag() const { return object().Tag(); }
bool Collider::Ignores(const Collider& other) const {
  return std::any_of(ignored_.begin(), ignored_.end(), [&](auto& one) { return one == &other; });
}

bool Physics::Cast(const Ray& ray, RayHit& hit, float maxDistance, LayerMask layers, bool triggers) {
  const auto all = CastAll(ray, maxDistance, layers, triggers);
  if (all.empty()) return false;
  hit = all.front();
  return true;
}

std::vector<RayHit> Physics::CastAll(const Ray& ray, float maxDistance, LayerMask layers, bool triggers) {
  Sync();
  std::vector<RayHit> hits;
  for (auto& one : PhysicsWorld::Get().Colliders()) {
    if ((one->trigger && !triggers) || !layers.Has(one->collider->object().Layer())) continue;
    RayHit hit;
    if (!one->placed.Meets(ray, maxDistance, hit.distance, hit.normal)) continue;
    hit.collider = one->collider;
    // The direction may have any length, while distances are in world units. A zero direction
    // never gets here, because Meets refuses it.
    hit.point = ray.from + glm::normalize(ray.direction) * hit.distance;
    hits.push_back(hit);
  }
  // Hits at equal distance keep the world's order, so Cast picks the same one each time that order
  // is the same.
  std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return hits;
}

void Physics::Ignore(Collider& a, Collider& b, bool ignore) {
  // Ignores() reads only its own list, so both sides are entered. Erasing first drops ended
  // colliders and prevents duplicates when a pair is ignored twice.
  const auto set = [&](Collider& from, Collider& to) {
    std::erase_if(from.ignored_, [&](auto& one) { return !one || one == &to; });
    if (ignore) from.ignored_.push_back(&to);
    if (from.record_) PhysicsWorld::Get().solver.LetGo(*from.record_);
  };
  set(a, b);
  set(b, a);
}

void Physics::Sync() { PhysicsWorld::Get().Sync(); }

}  // namespace engine
