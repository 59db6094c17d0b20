/*
 * Keeps a Box2D world in line with the scene's objects, and carries results back to them. A step
 * takes in moved objects, outlines and fields, lets Box2D run, writes the new poses to the
 * objects, looks for trigger overlaps and then calls the listeners. Box2D's callbacks and the
 * overlap search only append to `news_`, which is told last. Between steps the objects show a
 * blend of the last two poses, so each body remembers what it was shown as, to tell a foreign move
 * from its own.
 */
#include "engine/physics2d/world2d.h"

#include "engine/base/signal.h"
#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/scene/registry.h"

namespace engine {

AT_STAGE(Physics, -1, [] { PhysicsWorld2D::Get().BackToStep(); });
AT_STAGE(Physics, 1, [] { PhysicsWorld2D::Get().Step(Time::kPhysicsStep); });
AT_STAGE(Walking, -1, [] { PhysicsWorld2D::Get().ShowBetweenSteps(PhysicsPart()); });

namespace {

constexpr float kThinnest = 0.005f;  // Box2D knows no flatter polygons
constexpr float kTopSide = 0.5f;     // cosine: a slope of 60 degrees still carries

// The angle of the turned x axis, between -pi and pi. A body's own angle is not wrapped, so the
// two may differ by whole turns.
float TurnOf(const Object& object) {
  const Vec3 right = object.Rotation() * Vec3(1, 0, 0);
  return std::atan2(right.y, right.x);
}

// PlaceSolid stores this pointer. Records are held by unique_ptr, so their address stays the same
// while the list grows.
ColliderRecord2D* RecordOf(b2Fixture* fixture) { return reinterpret_cast<ColliderRecord2D*>(fixture->GetUserData().pointer); }

// Set builds a convex hull, so the winding of a mirrored outline does not matter, and nearly equal
// corners may leave fewer than came in.
b2PolygonShape PolygonOf(const PlacedShape2D& shape) {
  b2Vec2 points[b2_maxPolygonVertices];
  for (int i = 0; i < shape.count; ++i) points[i] = ToBox2d(shape.points[i]);
  b2PolygonShape polygon;
  polygon.Set(points, shape.count);
  return polygon;
}

// Box2D lets a shape change in place as long as it has as many corners; then nothing that it touches is let go.
bool Reshape(b2Fixture& fixture, const PlacedShape2D& shape) {
  if (shape.IsCircle() != (fixture.GetType() == b2Shape::e_circle)) return false;
  if (shape.IsCircle()) {
    auto& circle = static_cast<b2CircleShape&>(*fixture.GetShape());
    circle.m_p = ToBox2d(shape.points[0]), circle.m_radius = shape.radius;
    return true;
  }
  auto& polygon = static_cast<b2PolygonShape&>(*fixture.GetShape());
  const b2PolygonShape fresh = PolygonOf(shape);
  // Compares hulls, not the given corners: welding may have changed the count. The caller then
  // makes a new fixture.
  if (fresh.m_count != polygon.m_count) return false;
  polygon = fresh;
  return true;
}

}  // namespace

PhysicsWorld2D& PhysicsWorld2D::Get() {
  static auto* world = new PhysicsWorld2D;  // never ended: components may outlive everything that is
  return *world;
}

b2World& PhysicsWorld2D::World() {
  if (!world_) {
    // Gravity starts at zero because Step sets it before each run.
    world_ = std::make_unique<b2World>(b2Vec2(0, 0));
    world_->SetContactListener(this);
    world_->SetContactFilter(this);
  }
  return *world_;
}

// --- what there is ---------------------------------------------------------------------------------

void PhysicsWorld2D::Add(Collider2D& collider) {
  auto& record = *colliders_.emplace_back(std::make_unique<ColliderRecord2D>());
  record.collider = &collider;
  record.id = ++lastId_;
  collider.record_ = &record;
  byX_.push_back(&record);
  Sync(record);
}

// The solid goes first: destroying it makes Box2D call EndContact, which still reads this record.
// Trigger pairs are unknown to Box2D, so their exits are written here. A second call finds no
// record and does nothing.
void PhysicsWorld2D::Remove(Collider2D& collider) {
  ColliderRecord2D* record = std::exchange(collider.record_, nullptr);
  if (!record) return;
  RemoveSolid(*record);
  std::erase_if(inside_, [&](const Pair& one) {
    if (one.a != record && one.b != record) return false;
    news_.push_back({Component::kTriggerExit2D, {one.a->collider, one.b->collider}});
    return true;
  });
  std::erase(byX_, record);
  std::erase_if(colliders_, [&](auto& one) { return one.get() == record; });
  EndIfEmpty();
}

void PhysicsWorld2D::Add(Body2D& body) {
  auto& record = *bodies_.emplace_back(std::make_unique<BodyRecord2D>());
  record.body = &body;
  body.record_ = &record;
  b2BodyDef fresh;
  fresh.type = b2_dynamicBody;
  record.solid = World().CreateBody(&fresh);
  TakeMove(record);
  // Forgets the places so that the Sync below looks at each collider again: those under this
  // object now belong to the new body instead of standing as walls.
  for (auto& one : colliders_) one->placeVersion = 0;
  Sync();
  // Comes last because the mass is worked out from the fixtures that Sync has just made.
  TakeFields(record);
}

void PhysicsWorld2D::Remove(Body2D& body) {
  BodyRecord2D* record = std::exchange(body.record_, nullptr);
  if (!record) return;
  // Fixtures are taken off before the body dies, so no record keeps a dead pointer. The next Sync
  // gives these colliders to a body further up or makes them walls.
  for (auto& one : colliders_)
    if (one->body == record) RemoveSolid(*one), one->body = nullptr, one->placeVersion = 0;
  World().DestroyBody(record->solid);
  std::erase_if(bodies_, [&](auto& one) { return one.get() == record; });
  EndIfEmpty();
}

// With the last collider and body gone, untold news is dropped and ids and gravity start over. A
// listener may cause this while news is being told; that loop runs over `telling_`, which is left
// alone here.
void PhysicsWorld2D::EndIfEmpty() {
  if (!colliders_.empty() || !bodies_.empty()) return;
  world_ = nullptr;
  news_.clear(), told_.clear(), passing_.clear();
  lastId_ = 0;
  gravity = {0, -9.81f};
}

BodyRecord2D* PhysicsWorld2D::BodyAbove(const Object& object) const {
  if (bodies_.empty()) return nullptr;
  // Walks upwards from the object itself, so the nearest body wins.
  for (const Object* at = &object; at; at = at->Parent())
    for (auto& one : bodies_)
      if (&one->body->object() == at) return one.get();
  return nullptr;
}

// --- places ----------------------------------------------------------------------------------------

void PhysicsWorld2D::Sync() {
  for (auto& one : colliders_) Sync(*one);
}

void PhysicsWorld2D::Sync(ColliderRecord2D& record) {
  const Collider2D& from = *record.collider;
  const auto& was = record.fields;
  const bool same = from.shape == was.shape && from.center == was.center && from.size == was.size && from.radius == was.radius &&
                    from.bounce == was.bounce && from.friction == was.friction && from.trigger == was.trigger &&
                    from.touches.bits == was.touches && from.object().Layer() == was.layer && from.points == was.points;
  const unsigned version = from.object().PlaceVersion();
  if (same && version == record.placeVersion) return;
  record.placeVersion = version;
  record.placed = PlaceShape(from);
  record.bounds = record.placed.Bounds();
  BodyRecord2D* body = BodyAbove(from.object());
  // Triggers and outlines that are too thin get no solid, but `placed` still serves rays and
  // overlaps.
  if (from.trigger || record.placed.Thickness() < kThinnest) RemoveSolid(record);
  else PlaceSolid(record, body);
  // Set only now: PlaceSolid and RemoveSolid need the former body to know where the old fixture
  // hangs.
  record.body = body;
  if (!same) TakeFields(record);
}

void PhysicsWorld2D::TakeFields(ColliderRecord2D& record) {
  const Collider2D& from = *record.collider;
  // Must be compared before the fields are overwritten.
  const bool others = from.touches.bits != record.fields.touches || from.object().Layer() != record.fields.layer;
  record.fields = {from.shape,    from.center,  from.size,         from.radius,           from.bounce,
                   from.friction, from.trigger, from.touches.bits, from.object().Layer(), from.points};
  if (!record.fixture) return;
  record.fixture->SetFriction(from.friction), record.fixture->SetRestitution(from.bounce);
  // A contact mixes friction and bounce when it is created and keeps the result, so those that
  // exist are told to mix again.
  for (b2ContactEdge* edge = record.fixture->GetBody()->GetContactList(); edge; edge = edge->next)
    edge->contact->ResetFriction(), edge->contact->ResetRestitution();
  // Makes Box2D ask ShouldCollide again for pairs that already touch.
  if (others) record.fixture->Refilter();
}

// A solid is a part of its body, or a wall at its object's place. It is made anew only when it must be: whatever
// touches it stays in touch.
void PhysicsWorld2D::PlaceSolid(ColliderRecord2D& record, BodyRecord2D* body) {
  if (record.fixture && record.body != body) RemoveSolid(record);
  const Object& center = body ? body->body->object() : record.collider->object();
  b2Transform at;
  // A wall is never turned itself; its object's rotation is already in the corners. With a body at
  // (10, 0) turned by 90 degrees, the world corner (10, 1) is seen as (1, 0).
  at.Set(ToBox2d(Vec2(center.Position())), body ? TurnOf(center) : 0);
  const PlacedShape2D seen = record.placed.SeenFrom(at);
  if (!body) {
    if (!record.wall) {
      const b2BodyDef still;
      record.wall = World().CreateBody(&still);
    }
    const b2Vec2 from = record.wall->GetPosition();
    if (from != at.p) record.wall->SetTransform(at.p, 0);
    // Moving a static body wakes nobody in Box2D, so sleepers whose bounds overlap the wall's new
    // ones are woken by hand.
    for (auto& one : colliders_)  // who leaned on it or is pushed by it
      if (one->body && one->fixture && one->bounds.Overlaps(record.bounds)) one->body->solid->SetAwake(true);
  }
  b2Body& solid = body ? *body->solid : *record.wall;
  if (record.fixture) {
    // A body that merely moves changes its colliders' world outlines but not the seen ones, so it
    // ends here. `seen` is left as it was, so small rounding errors cannot add up unnoticed.
    if (Near(seen, record.seen)) return;
    record.seen = seen;
    solid.SetAwake(true);
    // Setting the same transform again makes Box2D refresh the fixture's bounding box, which a
    // shape changed in place does not do by itself.
    if (Reshape(*record.fixture, seen)) return solid.SetTransform(solid.GetPosition(), solid.GetAngle());
    solid.DestroyFixture(record.fixture);
  }
  record.seen = seen;
  b2FixtureDef fresh;
  fresh.userData.pointer = reinterpret_cast<uintptr_t>(&record);
  fresh.density = 1;
  fresh.friction = record.collider->friction, fresh.restitution = record.collider->bounce;
  // Both shapes must live until CreateFixture, which clones the one it is given.
  b2CircleShape circle;
  b2PolygonShape polygon;
  if (seen.IsCircle()) circle.m_p = ToBox2d(seen.points[0]), circle.m_radius = seen.radius, fresh.shape = &circle;
  else polygon = PolygonOf(seen), fresh.shape = &polygon;
  record.fixture = solid.CreateFixture(&fresh);
  if (body) body->newParts = true;
}

// Destroying the wall takes its fixture along. A body stays and only loses the part, so its mass
// has to be worked out again.
void PhysicsWorld2D::RemoveSolid(ColliderRecord2D& record) {
  if (record.wall) World().DestroyBody(record.wall);
  else if (record.fixture) record.body->solid->DestroyFixture(record.fixture), record.body->newParts = true;
  record.wall = nullptr, record.fixture = nullptr;
}

void PhysicsWorld2D::TakeFields(BodyRecord2D& record) {
  const Body2D& from = *record.body;
  b2Body& solid = *record.solid;
  if (record.kinematic != from.kinematic) {
    record.kinematic = from.kinematic;
    solid.SetType(from.kinematic ? b2_kinematicBody : b2_dynamicBody);
    solid.SetLinearVelocity({0, 0}), solid.SetAngularVelocity(0);
    solid.SetAwake(true);
    // SetType has reset the mass to that of the fixtures, so the wanted one must be set again
    // below. A journey towards `target` ends too.
    record.newParts = true, record.moving = false;
    if (from.kinematic) {  // it stops where it is seen
      record.now = record.before = {Vec2(from.object().Position()), TurnOf(from.object())};
      solid.SetTransform(ToBox2d(record.now.position), record.now.turn);
    }
  }
  solid.SetGravityScale(from.gravityScale);
  solid.SetLinearDamping(from.drag), solid.SetAngularDamping(from.spinDrag);
  // SetFixedRotation also resets the mass data, and is therefore called only on a change.
  if (solid.IsFixedRotation() != from.lockRotation) solid.SetFixedRotation(from.lockRotation), record.newParts = true;
  if (!record.newParts && record.mass == from.mass) return;
  record.newParts = false, record.mass = from.mass;
  solid.ResetMassData();  // of density 1
  // Keeps the spread of the mass and scales its amount: a 2 by 1 box has mass 2 at density 1, so a
  // wanted mass of 10 gives a share of 5 and five times the inertia. The floors keep zero out of
  // the division and the mass.
  const float share = std::max(from.mass, 0.001f) / std::max(solid.GetMass(), 1e-6f);
  b2MassData weight;
  // The centre of mass is put on the object's place, wherever the colliders lie. GetInertia is
  // measured about that same point, so it needs no shift.
  weight.mass = std::max(from.mass, 0.001f), weight.center = {0, 0};
  weight.I = std::max(solid.GetInertia() * share, 1e-6f);
  solid.SetMassData(&weight);
}

// An object that somebody has moved takes its body along. Only the directions that were changed count: who drives a
// leaping body forwards by setting its place every frame must not hold it back in the air.
void PhysicsWorld2D::TakeMove(BodyRecord2D& record) {
  const Object& object = record.body->object();
  if (object.PlaceVersion() == record.shownVersion) return;
  const bool fresh = record.shownVersion == 0;
  const Vec3 at = object.Position();
  const Quat turn = object.Rotation();
  record.shownVersion = object.PlaceVersion();
  // Say the object is drawn at y 4.8 on its way to 5 and somebody sets only x: x is taken over,
  // while y stays 5 rather than falling back to 4.8. `before` changes along with `now`, so a jump
  // is not drawn as a slide.
  for (int i = 0; i < 2; ++i)
    if (fresh || at[i] != record.shownAt[i]) record.now.position[i] = record.before.position[i] = at[i];
  if (fresh || turn != record.shownTurn) record.now.turn = record.before.turn = TurnOf(object);
  // A new version with the same flat place and turn, such as after a change of z, wakes nobody.
  if (!fresh && Vec2(at) == Vec2(record.shownAt) && turn == record.shownTurn) return;
  record.shownAt = at, record.shownTurn = turn;
  record.atRest = record.kinematic;  // it stands where it shall
  record.solid->SetTransform(ToBox2d(record.now.position), record.now.turn);
  record.solid->SetAwake(true);
}

void PhysicsWorld2D::Show(BodyRecord2D& record, const Pose2D& pose) {
  Object& object = record.body->object();
  // The flat pose knows no z, so the object keeps its own.
  object.SetPosition({pose.position, object.Position().z});
  // The half angle makes whole turns count as nothing: 7 against 0.717 radians differ by 2 pi, and
  // the sine of pi is 0. Turning about the world's z keeps any tilt the object has.
  if (const float by = pose.turn - TurnOf(object); std::abs(std::sin(by * 0.5f)) > 1e-6f)
    object.SetRotation(glm::angleAxis(by, Vec3(0, 0, 1)) * object.Rotation());
  // Read back because the object may return slightly other values than it was given, and TakeMove
  // compares exactly.
  record.shownAt = object.Position(), record.shownTurn = object.Rotation();
  record.shownVersion = object.PlaceVersion();
}

void PhysicsWorld2D::BackToStep() {
  for (auto& one : bodies_) {
    // Foreign moves are taken in first, or Show would overwrite them.
    TakeMove(*one);
    if (!one->atRest) Show(*one, one->now);
  }
}

void PhysicsWorld2D::ShowBetweenSteps(float part) {
  for (auto& one : bodies_) {
    TakeMove(*one);
    if (one->atRest) continue;
    // With `part` 0.25, a body that went from x 1 to x 2 is drawn at 1.25.
    Show(*one, {Lerp(one->before.position, one->now.position, part), Lerp(one->before.turn, one->now.turn, part)});
    // A body that did not move in the last step has now been shown at its final pose and is
    // skipped until something moves it.
    one->atRest = one->before == one->now;
  }
}

// --- a step ----------------------------------------------------------------------------------------

void PhysicsWorld2D::Step(float seconds) {
  if (colliders_.empty() && bodies_.empty()) return;
  // The order matters: moves come first, then Sync, which may add or remove fixtures, then
  // TakeFields, which weighs them.
  for (auto& one : bodies_) TakeMove(*one);
  Sync();
  for (auto& one : bodies_) {
    TakeFields(*one);
    // The speed that reaches the target in exactly one step: 0.1 away with a step of 0.02 gives 5.
    // Moving by speed rather than by transform lets it push what is in the way.
    if (one->moving) one->solid->SetLinearVelocity(ToBox2d((one->target - one->now.position) / seconds));
    const b2Vec2 speed = one->solid->GetLinearVelocity();
    if (one->body->lockX || one->body->lockY)
      one->solid->SetLinearVelocity({one->body->lockX ? 0 : speed.x, one->body->lockY ? 0 : speed.y});
  }
  World().SetGravity(ToBox2d(gravity));
  World().Step(seconds, 8, 3);
  for (auto& one : bodies_) Follow(*one);
  // Once more, because Follow has moved the objects and the triggers need the outlines of now. For
  // colliders that only rode along, the fixtures stay untouched.
  Sync();
  FindOverlaps();
  TellNews();
}

// Takes over where the step has left a body.
void PhysicsWorld2D::Follow(BodyRecord2D& record) {
  b2Body& solid = *record.solid;
  Pose2D pose{FromBox2d(solid.GetPosition()), solid.GetAngle()};
  b2Vec2 speed = solid.GetLinearVelocity();
  // Lands exactly on the target without rounding, and stops, or the speed would carry it on in the
  // next step.
  if (std::exchange(record.moving, false)) pose.position = record.target, speed = {0, 0};
  // Pushes from contacts may have moved a locked axis during the step, so place and speed are put
  // back.
  if (record.body->lockX) pose.position.x = record.now.position.x, speed.x = 0;
  if (record.body->lockY) pose.position.y = record.now.position.y, speed.y = 0;
  if (pose.position != FromBox2d(solid.GetPosition())) solid.SetTransform(ToBox2d(pose.position), pose.turn);
  if (speed != solid.GetLinearVelocity()) solid.SetLinearVelocity(speed);
  record.before = record.now;
  // Already shown and still in the same pose: the object is not written to.
  if (pose == record.now && record.atRest) return;
  record.now = pose;
  record.atRest = false;
  Show(record, pose);
}

void PhysicsWorld2D::FindOverlaps() {
  insideNow_.clear();
  // Insertion sort, which costs little because the order hardly changes from one step to the next.
  for (std::size_t i = 1; i < byX_.size(); ++i)
    for (std::size_t k = i; k > 0 && byX_[k]->bounds.min.x < byX_[k - 1]->bounds.min.x; --k) std::swap(byX_[k], byX_[k - 1]);
  for (std::size_t i = 0; i < byX_.size(); ++i) {
    ColliderRecord2D* a = byX_[i];
    // Sorted by left edge, so the first one that starts beyond a's right edge ends the search:
    // with a from 0 to 2, a start at 1 is looked at and one at 3 stops it.
    for (std::size_t k = i + 1; k < byX_.size() && byX_[k]->bounds.min.x <= a->bounds.max.x; ++k) {
      ColliderRecord2D* b = byX_[k];
      if (!(a->fields.trigger || b->fields.trigger) || !a->bounds.Overlaps(b->bounds)) continue;
      if (&a->collider->object() == &b->collider->object() || (a->body && a->body == b->body)) continue;  // one thing
      if (!MayMeet(*a, *b) || !Overlap(a->placed, b->placed)) continue;
      // Ordered by id, not by x, so that a pair is recognised again after the two have passed each
      // other.
      insideNow_.push_back(a->id < b->id ? Pair{a, b} : Pair{b, a});
    }
  }
  // Needed for the binary searches, and it makes the order of reports depend on ids alone.
  // `inside_` is last step's sorted list; Remove erases from it without disturbing the order.
  std::sort(insideNow_.begin(), insideNow_.end());
  const auto write = [&](Component::Hook hook, const Pair& one) { news_.push_back({hook, {one.a->collider, one.b->collider}}); };
  for (const Pair& one : inside_)
    if (!std::binary_search(insideNow_.begin(), insideNow_.end(), one)) write(Component::kTriggerExit2D, one);
  for (const Pair& one : insideNow_)
    if (!std::binary_search(inside_.begin(), inside_.end(), one)) write(Component::kTriggerEnter2D, one);
  std::swap(inside_, insideNow_);
}

// --- what Box2D asks and reports, while its world is locked ---------------------------------------------

bool PhysicsWorld2D::MayMeet(const ColliderRecord2D& a, const ColliderRecord2D& b) {
  // Both sides must agree: one that leaves out the other's layer is enough to keep them apart.
  return a.collider->touches.Has(b.collider->object().Layer()) && b.collider->touches.Has(a.collider->object().Layer());
}

bool PhysicsWorld2D::ShouldCollide(b2Fixture* a, b2Fixture* b) { return MayMeet(*RecordOf(a), *RecordOf(b)); }

void PhysicsWorld2D::BeginContact(b2Contact* touch) {
  ColliderRecord2D *a = RecordOf(touch->GetFixtureA()), *b = RecordOf(touch->GetFixtureB());
  b2WorldManifold where;
  touch->GetWorldManifold(&where);
  Contact2D contact{a->collider, b->collider};
  contact.count = touch->GetManifold()->pointCount;
  for (int i = 0; i < contact.count; ++i) contact.points[i] = FromBox2d(where.points[i]);
  // Turned round, so that it points from `other` to `own`.
  contact.normal = -FromBox2d(where.normal);  // Box2D's points from a to b
  const Vec2 closing =
      FromBox2d(touch->GetFixtureA()->GetBody()->GetLinearVelocity()) - FromBox2d(touch->GetFixtureB()->GetBody()->GetLinearVelocity());
  contact.speed = glm::length(closing);
  // Each side is asked from its own view. For a, the other lies along -normal and moves at
  // -closing; for b both signs flip.
  if ((a->collider->oneWay && !Carries(*a, -contact.normal, -closing)) || (b->collider->oneWay && !Carries(*b, contact.normal, closing)))
    passing_.push_back(touch);
  // The collider that came first is `own`, as in trigger pairs, so that Tell finds the begin that
  // belongs to an end.
  if (a->id > b->id) std::swap(contact.own, contact.other), contact.normal = -contact.normal;
  news_.push_back({Component::kContactBegin2D, contact});
}

void PhysicsWorld2D::EndContact(b2Contact* touch) {
  ColliderRecord2D *a = RecordOf(touch->GetFixtureA()), *b = RecordOf(touch->GetFixtureB());
  if (a->id > b->id) std::swap(a, b);
  // Box2D frees the contact after this call, and a later one may get the same address and would
  // then wrongly pass through.
  std::erase(passing_, touch);
  news_.push_back({Component::kContactEnd2D, {a->collider, b->collider}});
}

void PhysicsWorld2D::PreSolve(b2Contact* touch, const b2Manifold*) {
  // Box2D enables a contact again at every update, so it has to be switched off in each step.
  if (std::find(passing_.begin(), passing_.end(), touch) != passing_.end()) touch->SetEnabled(false);
}

// Decided when they meet: who came from below or from the side goes through, however long it takes.
bool PhysicsWorld2D::Carries(const ColliderRecord2D& oneWay, Vec2 towardsOther, Vec2 otherMoves) {
  const Vec2 up = oneWay.collider->object().Rotation() * Vec3(0, 1, 0);
  // Landing on a level platform at (0, -3) gives 1 and -3, so it carries. Coming from below gives
  // -1 for the first and passes.
  return glm::dot(towardsOther, up) > kTopSide && glm::dot(otherMoves, up) < 0.01f;
}

// --- telling ---------------------------------------------------------------------------------------

void PhysicsWorld2D::TellNews() {
  std::swap(telling_, news_);  // what listeners cause is told after the next step
  for (const News& one : telling_) Tell(one);
  telling_.clear();
  // Touches with an ended collider can no longer be told, so they are not kept.
  std::erase_if(told_, [](const Told& one) { return !one.a || !one.b; });
}

void PhysicsWorld2D::Tell(const News& news) {
  const bool trigger = news.hook == Component::kTriggerEnter2D || news.hook == Component::kTriggerExit2D;
  const bool begins = news.hook == Component::kTriggerEnter2D || news.hook == Component::kContactBegin2D;
  const Ref<Collider2D>&a = news.contact.own, &b = news.contact.other;
  // An earlier listener may have hidden or ended either.
  const auto both = [&] { return a && b && (!begins || (a->record_ && b->record_)); };
  if (!both()) return;
  // Noted before anybody is called. An end passes only if its beginning is found here, so a
  // beginning that was skipped leaves a silent end.
  if (begins) told_.push_back({a, b, trigger});
  else if (!std::erase_if(told_, [&](const Told& one) { return one.a == a && one.b == b && one.trigger == trigger; })) return;

  // Collected before the first call, since a listener may change the very component lists that are
  // walked here.
  listeners_.clear();
  const auto gather = [&](const Object& object, bool first) {
    for (auto& one : object.Components())
      if (one->IsAlive() && one->Has(news.hook)) listeners_.push_back({one.get(), first});
  };
  for (const bool first : {true, false}) {
    const Collider2D& own = first ? *a : *b;
    gather(own.object(), first);
    const Body2D* body = own.GetBody();
    // A body on a parent hears of it too. On the same object it would be gathered twice.
    if (body && &body->object() != &own.object()) gather(body->object(), first);
  }
  // Stable, so at equal priority the side of `own` hears first.
  std::stable_sort(listeners_.begin(), listeners_.end(),
                   [](auto& x, auto& y) { return x.component->Type().priority < y.component->Type().priority; });
  for (const Listener& one : listeners_) {
    // Asked again before each call, as the one before may have ended or hidden a collider.
    if (!both()) return;
    if (one.component && one.component->IsRunning()) Call(news, one);
  }
}

void PhysicsWorld2D::Call(const News& news, const Listener& listener) {
  Component& to = *listener.component;
  Contact2D contact = news.contact;
  // Each listener sees itself as `own`, so for the second side the normal turns round as well.
  if (!listener.first) std::swap(contact.own, contact.other), contact.normal = -contact.normal;
  // An exception ends only this one call; the remaining listeners and news still get their turn.
  try {
    switch (news.hook) {
      case Component::kTriggerEnter2D: to.OnTriggerEnter2D(*contact.other); break;
      case Component::kTriggerExit2D: to.OnTriggerExit2D(*contact.other); break;
      case Component::kContactBegin2D: to.OnContactBegin2D(contact); break;
      default: to.OnContactEnd2D(contact); break;
    }
  } catch (...) {
    LogException("physics callback", &to);
  }
}

}  // namespace engine
