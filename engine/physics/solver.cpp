/*
 * Keeps a Bullet world in agreement with the records it is given: a solid without a body becomes a
 * static object, a body becomes a rigid one shaped by its parts. Every part's or wall's shape
 * carries a pointer to its collider's record, and through it both the filter and the gathering of
 * contacts find their way back from Bullet. Walls are placed and fields taken first, then a step
 * runs, and its touches stand until the next step. Bullet holds plain pointers to what the records
 * own, so things leave its world before they are freed.
 */
#include "engine/physics/solver.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionShapes/btEmptyShape.h>

namespace engine {
namespace {

// TakeFields multiplies this by half the body's height: a ball 1 high gets 0.1 * 1 / 2 = 0.05.
constexpr float kRollingShare = 0.1f;  // of the weight, as resistance to rolling

std::unique_ptr<btCollisionShape> MakeShape(const PlacedShape& placed, ColliderRecord& owner) {
  // No side gets thinner than a millimetre's half: half sizes of 0.5, 0, 0.5 become 0.5, 0.001,
  // 0.5.
  const Vec3 half = glm::max(placed.half, Vec3(0.001f));
  std::unique_ptr<btCollisionShape> shape;
  if (placed.round) shape = std::make_unique<btSphereShape>(half.x);
  else shape = std::make_unique<btBoxShape>(ToBullet(half));
  // The record must stay at its address as long as the shape is in use, since MayTouch and PartOf
  // follow this pointer.
  shape->setUserPointer(&owner);
  return shape;
}

// Asked about every two shapes that come close. What holds several parts together has no collider of its own.
bool MayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  const auto* x = static_cast<const ColliderRecord*>(a->getUserPointer());
  const auto* y = static_cast<const ColliderRecord*>(b->getUserPointer());
  // A compound or empty shape has no record, so the pair passes here; the compound's children are
  // asked about separately.
  return !x || !y || !x->collider->Ignores(*y->collider);
}

void WhenNear(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
  const auto shape = [](const btBroadphaseProxy* proxy) {
    return static_cast<btCollisionObject*>(proxy->m_clientObject)->getCollisionShape();
  };
  if (MayTouch(shape(pair.m_pProxy0), shape(pair.m_pProxy1))) btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
}

// The collider that took part in a contact: a body of several parts says which one.
ColliderRecord* PartOf(const btCollisionObject& object, int part) {
  // The index in a contact point counts only for a compound, where it names the child. One out of
  // range yields null, and GatherTouches skips that contact.
  const btCollisionShape* shape = object.getCollisionShape();
  if (shape->isCompound()) {
    const auto* whole = static_cast<const btCompoundShape*>(shape);
    if (part < 0 || part >= whole->getNumChildShapes()) return nullptr;
    shape = whole->getChildShape(part);
  }
  return static_cast<ColliderRecord*>(shape->getUserPointer());
}

Box3 BoundsOf(const BodyRecord& body) {
  btVector3 low, high;
  body.rigid->getAabb(low, high);
  return {FromBullet(low), FromBullet(high)};
}

// A wall counts as standing still, even if it was just placed elsewhere.
Vec3 VelocityBefore(const ColliderRecord& collider) { return collider.body ? collider.body->velocityBefore : Vec3(0, 0, 0); }

}  // namespace

// The order of the members matters: each is built after those it points to, and the world,
// declared last, is destroyed first.
struct BodySolver::Bullet {
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};

BodySolver::BodySolver() : bullet_(std::make_unique<Bullet>()) {
  bullet_->dispatcher.setNearCallback(WhenNear);
  // The near callback sees only whole shapes; this one lets Bullet ask about a compound's
  // children. It is a global of the library and so holds for the whole process.
  gCompoundChildShapePairCallback = MayTouch;
}

BodySolver::~BodySolver() = default;

// Moving or turning keeps the Bullet object and changes only its transform; another kind or size
// builds a new one. Bodies are woken both where the wall stood and where it stands now, so that
// what rested on it starts to fall.
void BodySolver::PlaceWall(ColliderRecord& solid) {
  const PlacedShape& placed = solid.placed;
  if (solid.wall) {
    Wake(solid.standing.Bounds());
    if (placed.round != solid.standing.round || placed.half != solid.standing.half) RemoveWall(solid);
  }
  if (!solid.wall) {
    // The old shape is freed by this assignment, which is why RemoveWall must have taken out the
    // object that used it.
    solid.wallShape = MakeShape(placed, solid);
    solid.wall = std::make_unique<btCollisionObject>();
    solid.wall->setCollisionShape(solid.wallShape.get());
    // Bullet multiplies the two values of a pair, so 1 leaves the body's own: 0.4 * 1 = 0.4.
    solid.wall->setFriction(1), solid.wall->setRestitution(1);  // whoever moves decides how it slides
    // The mask leaves out other static objects, so two walls never form a pair.
    bullet_->world.addCollisionObject(solid.wall.get(), btBroadphaseProxy::StaticFilter,
                                      btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
  }
  solid.wall->setWorldTransform(ToBullet(Pose{placed.center, placed.Rotation()}));
  bullet_->world.updateSingleAabb(solid.wall.get());
  solid.standing = placed;
  Wake(placed.Bounds());
}

// Wakes the neighbours, then takes the object out of the world before freeing it. The shape stays
// with the record until another replaces it.
void BodySolver::RemoveWall(ColliderRecord& solid) {
  if (!solid.wall) return;
  Wake(solid.standing.Bounds());
  bullet_->world.removeCollisionObject(solid.wall.get());
  solid.wall = nullptr;
}

// The mass of 1 and the empty shape only fill the place: a new record is stale, so the first
// TakeFields builds the real shape and weight.
void BodySolver::Add(BodyRecord& body) {
  bodies_.push_back(&body);
  body.whole = std::make_unique<btEmptyShape>();
  body.rigid = std::make_unique<btRigidBody>(1.0f, nullptr, body.whole.get());
  body.rigid->setSleepingThresholds(0.05f, 0.2f);
  bullet_->world.addRigidBody(body.rigid.get());
}

void BodySolver::Remove(BodyRecord& body) {
  std::erase(bodies_, &body);
  Wake(BoundsOf(body));
  bullet_->world.removeRigidBody(body.rigid.get());
}

void BodySolver::Drop(BodyRecord& body, const ColliderRecord& part) {
  const auto at = std::find_if(body.parts.begin(), body.parts.end(), [&](auto& one) { return one.collider == &part; });
  if (at == body.parts.end()) return;
  // Bullet still points to this part's shape, so it may be freed only after Shape has given the
  // body another one, at the end of this function.
  const BodyRecord::Part kept = std::move(*at);  // until the body has another shape
  body.parts.erase(at);
  Shape(body);
}

// One part that sits in the middle is the body's shape itself: only then is a fast ball kept from flying
// through thin things.
void BodySolver::Shape(BodyRecord& body) {
  btRigidBody& rigid = *body.rigid;
  // The body leaves the world while its shapes are replaced, which also drops the pairs and
  // contacts made with the old ones.
  bullet_->world.removeRigidBody(&rigid);
  for (auto& part : body.parts) part.solid = MakeShape(part.shape, *part.collider);
  // A lone box takes the compound way, even when it is centred.
  const bool simple = body.parts.size() == 1 && body.parts[0].shape.round && glm::length(body.parts[0].shape.center) < 0.001f;
  if (simple) {
    const float radius = body.parts[0].shape.half.x;
    rigid.setCollisionShape(body.parts[0].solid.get());
    // A ball of radius 0.5 is swept once it moves more than 0.5 in a step, with a sphere of 0.25.
    rigid.setCcdMotionThreshold(radius), rigid.setCcdSweptSphereRadius(radius * 0.5f);
    body.whole = nullptr;
  } else if (body.parts.empty()) {
    body.whole = std::make_unique<btEmptyShape>();
    rigid.setCollisionShape(body.whole.get());
  } else {
    auto whole = std::make_unique<btCompoundShape>(false, static_cast<int>(body.parts.size()));
    for (auto& part : body.parts) whole->addChildShape(ToBullet(Pose{part.shape.center, part.shape.Rotation()}), part.solid.get());
    rigid.setCollisionShape(whole.get());
    body.whole = std::move(whole);
  }
  body.stale = false;
  SetWeight(body);
  // Comes after SetWeight, because Bullet chooses the body's collision group by whether it is
  // kinematic.
  bullet_->world.addRigidBody(&rigid);
  rigid.activate(true);
}

void BodySolver::SetWeight(BodyRecord& body) {
  btRigidBody& rigid = *body.rigid;
  body.mass = body.body->mass, body.kinematic = body.body->kinematic;
  const float mass = std::max(body.mass, 0.001f);
  // An empty shape can't work out an inertia, so a body without parts gets a nominal one: 0.2
  // about each axis for a mass of 2.
  btVector3 inertia(0.1f * mass, 0.1f * mass, 0.1f * mass);
  if (!body.parts.empty()) rigid.getCollisionShape()->calculateLocalInertia(mass, inertia);
  rigid.setMassProps(body.kinematic ? 0 : mass, inertia);
  rigid.updateInertiaTensor();
  // Must follow setMassProps, which marks a body of zero mass as static; this replaces that mark
  // with the kinematic one.
  rigid.setCollisionFlags(body.kinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
}

// Compares the component's fields with the copies kept in the record and rebuilds only on a
// difference. SetWeight, called through Shape, renews the copies.
void BodySolver::TakeFields(BodyRecord& body) {
  const Body& from = *body.body;
  btRigidBody& rigid = *body.rigid;
  if (body.kinematic != from.kinematic) {
    rigid.setLinearVelocity({0, 0, 0}), rigid.setAngularVelocity({0, 0, 0});
    body.stale = true;
  }
  if (body.stale || body.mass != from.mass) Shape(body);
  // Set after Shape, since adding a body to the world gives it the world's own gravity.
  rigid.setGravity(from.gravity && !from.kinematic ? ToBullet(gravity) : btVector3(0, 0, 0));
  // Drag is the share of speed lost each second; a share of what is left is lost in every moment.
  rigid.setDamping(1 - std::exp(-std::max(from.drag, 0.0f)), 1 - std::exp(-std::max(from.spinDrag, 0.0f)));
  rigid.setRestitution(from.bounce), rigid.setFriction(from.friction);
  // Floors are soft: whatever its size, a ball that rolls slows down evenly and comes to rest.
  rigid.setRollingFriction(kRollingShare * BoundsOf(body).Size().y / 2);
  rigid.setLinearFactor(btVector3(!from.lockX, !from.lockY, !from.lockZ));
  rigid.setAngularFactor(from.lockRotation ? 0.0f : 1.0f);
}

// The body keeps its velocity. Neighbours are woken at the old place before the move and at the
// new one after it.
void BodySolver::Place(BodyRecord& body, const Pose& pose) {
  Wake(BoundsOf(body));
  body.rigid->setWorldTransform(ToBullet(pose));
  // A kinematic body gets its speed from where it was; everything else starts anew at its place.
  if (!body.kinematic) body.rigid->setInterpolationWorldTransform(ToBullet(pose));
  body.rigid->activate(true);
  Wake(BoundsOf(body));
}

Pose BodySolver::PoseOf(const BodyRecord& body) const {
  const btTransform& at = body.rigid->getWorldTransform();
  const btQuaternion q = at.getRotation();
  return {FromBullet(at.getOrigin()), Quat(q.w(), q.x(), q.y(), q.z())};
}

void BodySolver::Wake(const Box3& near) {
  // The margin also catches neighbours slightly apart: above a top at 1, a body whose underside is
  // at 1.05 still wakes.
  const Box3 around{near.min - 0.1f, near.max + 0.1f};
  for (BodyRecord* body : bodies_)
    if (Overlap(BoundsOf(*body), around)) body->rigid->activate();
}

void BodySolver::LetGo(const ColliderRecord& solid) {
  btCollisionObject* object = solid.body ? solid.body->rigid.get() : solid.wall.get();
  if (!object || !object->getBroadphaseHandle()) return;
  // Without this, contacts already found would outlive the change; now the pair is put to the
  // filter again.
  bullet_->broadphase.getOverlappingPairCache()->cleanProxyFromPairs(object->getBroadphaseHandle(), &bullet_->dispatcher);
  Wake(solid.bounds);
}

void BodySolver::Step(float seconds) {
  touches_.clear();
  if (bodies_.empty()) return;
  // Taken before the solver changes it, so that a meeting reports the speed of the impact and not
  // of the rebound.
  for (BodyRecord* body : bodies_) body->velocityBefore = FromBullet(body->rigid->getLinearVelocity());
  // With 0 substeps Bullet makes a single step of exactly this length and doesn't interpolate.
  bullet_->world.stepSimulation(seconds, 0);
  GatherTouches();
}

void BodySolver::GatherTouches() {
  for (int i = 0; i < bullet_->dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& meeting = *bullet_->dispatcher.getManifoldByIndexInternal(i);
    for (int k = 0; k < meeting.getNumContacts(); ++k) {
      const btManifoldPoint& at = meeting.getContactPoint(k);
      ColliderRecord* a = PartOf(*meeting.getBody0(), at.m_index0);
      ColliderRecord* b = PartOf(*meeting.getBody1(), at.m_index1);
      if (!a || !b) continue;
      Meeting touch{a, b, FromBullet(at.getPositionWorldOnB()), FromBullet(at.m_normalWorldOnB),
                    glm::distance(VelocityBefore(*a), VelocityBefore(*b))};
      // The lower id comes first and the normal keeps pointing towards it: a pair of 7 and 3
      // becomes 3 and 7, with the normal reversed.
      if (a->id > b->id) std::swap(touch.a, touch.b), touch.normal = -touch.normal;
      touches_.push_back(touch);
    }
  }
  // Sorting brings all points of a pair together, and one of them is kept. WriteNews relies on
  // both the order and the single entry.
  std::sort(touches_.begin(), touches_.end());
  const auto same = [](const Meeting& x, const Meeting& y) { return x.a == y.a && x.b == y.b; };
  touches_.erase(std::unique(touches_.begin(), touches_.end(), same), touches_.end());
}

// Bullet resets the broadphase's pool only when no objects are left in it, so the caller must have
// removed everything.
void BodySolver::Reset() {
  bullet_->broadphase.resetPool(&bullet_->dispatcher);
  bullet_->solver.reset();
}

}  // namespace engine
