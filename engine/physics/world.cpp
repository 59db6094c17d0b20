/*
 * Mirrors running colliders and bodies in records and carries poses between the scene's objects
 * and the solver. A step first takes in what others have moved or changed, lets the solver run,
 * writes the new poses back, and then compares this step's meetings with the last one's to find
 * what began and ended. Listeners hear of it at the very end, when the lists are no longer being
 * read. Between steps bodies are shown at blended poses, and the version of an object's place
 * tells these own writes from moves made by others.
 */
#include "engine/physics/world.h"

#include "engine/base/signal.h"
#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"

namespace engine {

AT_STAGE(Physics, -1, [] { PhysicsWorld::Get().BackToStep(); });
AT_STAGE(Physics, 1, [] { PhysicsWorld::Get().Step(Time::kPhysicsStep); });
AT_STAGE(Walking, -1, [] { PhysicsWorld::Get().ShowBetweenSteps(PhysicsPart()); });

PhysicsWorld& PhysicsWorld::Get() {
  static auto* world = new PhysicsWorld;  // never ended: components may outlive everything that is
  return *world;
}

// --- what there is ---------------------------------------------------------------------------------

void PhysicsWorld::Add(Collider& collider) {
  // Held by pointer, so its address survives the growth of the list: Bullet shapes, parts and
  // meetings all refer to it.
  auto& record = *colliders_.emplace_back(std::make_unique<ColliderRecord>());
  record.collider = &collider;
  record.id = ++lastId_;
  collider.record_ = &record;
  byX_.push_back(&record);
  Sync(record);
}

void PhysicsWorld::Remove(Collider& collider) {
  // Clearing the pointer first makes a second removal harmless, and Tell passes over news about
  // this collider.
  ColliderRecord* record = std::exchange(collider.record_, nullptr);
  if (!record) return;
  const auto met = [&](const Meeting& one) { return one.a == record || one.b == record; };
  // Forgotten here, these meetings are never reported as ended.
  std::erase_if(touching_, met);
  std::erase_if(inside_, met);
  std::erase(byX_, record);
  // The body's shape must let go of this record and the wall must leave Bullet before the record
  // is freed below.
  JoinBody(*record, nullptr);
  solver.RemoveWall(*record);
  std::erase_if(colliders_, [&](auto& one) { return one.get() == record; });
  // With nothing left, ids start again from 1, so the next scene gets the same order of reports.
  if (colliders_.empty() && bodies_.empty()) solver.Reset(), lastId_ = 0;
}

void PhysicsWorld::Add(Body& body) {
  auto& record = *bodies_.emplace_back(std::make_unique<BodyRecord>());
  record.body = &body;
  body.record_ = &record;
  solver.Add(record);
  // All poses start equal, so there is no way to blend until the first step.
  record.now = record.before = record.shown = {body.object().Position(), body.object().Rotation()};
  record.shownVersion = body.object().PlaceVersion();
  // Comes before TakeFields, while the record isn't yet marked kinematic, so a kinematic body
  // doesn't get a speed from the jump to its first place.
  solver.Place(record, record.now);
  // Makes Sync look at every collider again, so that those on this object or below it stop being
  // walls and become parts.
  for (auto& one : colliders_) one->placeVersion = 0;
  Sync();
  solver.TakeFields(record);
}

void PhysicsWorld::Remove(Body& body) {
  BodyRecord* record = std::exchange(body.record_, nullptr);
  if (!record) return;
  solver.Remove(*record);
  // No collider may keep pointing to the freed record. The next Sync gives each a body further up,
  // or makes it a wall.
  for (auto& one : colliders_)
    if (one->body == record) one->body = nullptr, one->placeVersion = 0;
  std::erase_if(bodies_, [&](auto& one) { return one.get() == record; });
  if (colliders_.empty() && bodies_.empty()) solver.Reset(), lastId_ = 0;
}

BodyRecord* PhysicsWorld::BodyAbove(const Object& object) const {
  if (bodies_.empty()) return nullptr;
  // Climbs from the object itself towards the root, so the nearest body wins.
  for (const Object* at = &object; at; at = at->Parent())
    for (auto& one : bodies_)
      if (&one->body->object() == at) return one.get();
  return nullptr;
}

// --- places ----------------------------------------------------------------------------------------

void PhysicsWorld::Sync() {
  for (auto& one : colliders_) Sync(*one);
}

void PhysicsWorld::Sync(ColliderRecord& record) {
  const Collider& from = *record.collider;
  const unsigned version = from.object().PlaceVersion();
  // The usual case: neither the object's place nor a field has changed since the last look, and
  // nothing needs to be worked out.
  if (version == record.placeVersion && from.shape == record.kind && from.center == record.center && from.size == record.size &&
      from.radius == record.radius && from.trigger == record.trigger)
    return;
  record.placeVersion = version;
  record.kind = from.shape, record.center = from.center, record.size = from.size, record.radius = from.radius;
  record.trigger = from.trigger;
  record.placed = PlaceShape(from);
  record.bounds = record.placed.Bounds();
  BodyRecord* body = BodyAbove(from.object());
  JoinBody(record, body);
  // Only a solid without a body stands in the solver as a wall; triggers are handled by
  // FindOverlaps alone.
  if (body || record.trigger) solver.RemoveWall(record);
  else solver.PlaceWall(record);
}

// A solid is a part of its body, and the body's shape is made anew only when the part has moved within it.
void PhysicsWorld::JoinBody(ColliderRecord& record, BodyRecord* body) {
  if (record.body && (record.body != body || record.trigger)) solver.Drop(*record.body, record);
  // A trigger remembers its body too, though it is no part of its shape: FindOverlaps and Tell
  // need to know it.
  record.body = body;
  if (!body || record.trigger) return;

  const Object& center = body->body->object();
  const Quat back = glm::inverse(center.Rotation());
  PlacedShape seen = record.placed;
  // Seen from the body, a part keeps its place when both move together: an unturned body at x 10
  // with a collider at x 12 gives 2, and still 2 at 20 and 22.
  seen.center = back * (seen.center - center.Position());
  for (Vec3& axis : seen.axes) axis = back * axis;
  auto part = std::find_if(body->parts.begin(), body->parts.end(), [&](auto& one) { return one.collider == &record; });
  if (part == body->parts.end()) {
    part = body->parts.insert(part, BodyRecord::Part{&record, {}, nullptr});
  } else {
    // Rounding must not count as a change, or a turning body would be rebuilt in every step. Two
    // axes are enough, since the third follows from them.
    const auto near = [](Vec3 a, Vec3 b) { return glm::length(a - b) < 0.001f; };
    const PlacedShape& was = part->shape;
    if (seen.round == was.round && near(seen.center, was.center) && near(seen.half, was.half) &&
        (seen.round || (near(seen.axes[0], was.axes[0]) && near(seen.axes[1], was.axes[1]))))
      return;
  }
  part->shape = seen;
  body->stale = true;
}

// An object that somebody has moved takes its body along. Only the directions that were changed count: who
// keeps a ball inside a box by setting its place every frame must not hold it back in the others.
void PhysicsWorld::TakeMove(BodyRecord& record) {
  const Object& object = record.body->object();
  if (object.PlaceVersion() == record.shownVersion) return;
  const Pose at{object.Position(), object.Rotation()};
  record.shownVersion = object.PlaceVersion();
  if (at == record.shown) return;
  // Suppose the object was shown at x 1.1 while the step had reached 1.2. If only y is set, x
  // stays 1.2 here. Changing before as well as now keeps the body from gliding to its new place.
  for (int i = 0; i < 3; ++i)
    if (at.position[i] != record.shown.position[i]) record.now.position[i] = record.before.position[i] = at.position[i];
  if (at.rotation != record.shown.rotation) record.now.rotation = record.before.rotation = at.rotation;
  record.shown = at;
  record.atRest = false;
  solver.Place(record, record.now);
}

void PhysicsWorld::Show(BodyRecord& record, const Pose& pose) {
  Object& object = record.body->object();
  object.SetPosition(pose.position);
  object.SetRotation(pose.rotation);
  // Read back instead of copied from the pose, because the object may return slightly different
  // numbers; TakeMove would take the difference for a move.
  record.shown = {object.Position(), object.Rotation()};
  record.shownVersion = object.PlaceVersion();
}

void PhysicsWorld::BackToStep() {
  for (auto& one : bodies_) {
    TakeMove(*one);
    // A kinematic body follows its object, so its pose isn't written back.
    if (!one->kinematic && !one->atRest) Show(*one, one->now);
  }
}

void PhysicsWorld::ShowBetweenSteps(float part) {
  for (auto& one : bodies_) {
    TakeMove(*one);
    if (one->kinematic || one->atRest) continue;
    // With part 0.25, a way from 1 to 2 is shown at 1.25.
    Show(*one, {Lerp(one->before.position, one->now.position, part), glm::slerp(one->before.rotation, one->now.rotation, part)});
    // Set only after the final pose has been shown; from then on the object is left alone until
    // the body wakes or is moved.
    one->atRest = one->body->IsSleeping() && one->before == one->now;
  }
}

// --- a step ----------------------------------------------------------------------------------------

void PhysicsWorld::Step(float seconds) {
  for (auto& one : bodies_) TakeMove(*one);
  // Must come before TakeFields, which rebuilds the bodies whose parts this marks as stale.
  Sync();
  for (auto& one : bodies_) solver.TakeFields(*one);
  solver.Step(seconds);
  for (auto& one : bodies_) {
    one->atRest &= one->body->IsSleeping();  // something may have woken it
    if (one->kinematic || one->atRest) continue;
    one->before = one->now;
    one->now = solver.PoseOf(*one);
    Show(*one, one->now);
  }
  // Colliders have moved along with their bodies, and FindOverlaps reads their bounds and placed
  // shapes.
  Sync();
  FindOverlaps();
  // Both comparisons need the last step's lists, so these are replaced only afterwards.
  WriteNews(touching_, solver.Touches(), false);
  WriteNews(inside_, insideNow_, true);
  touching_ = solver.Touches();
  std::swap(inside_, insideNow_);
  TellNews();
}

void PhysicsWorld::FindOverlaps() {
  insideNow_.clear();
  // An insertion sort, because little changes between steps and a list nearly in order costs
  // hardly more than one pass.
  for (std::size_t i = 1; i < byX_.size(); ++i)
    for (std::size_t k = i; k > 0 && byX_[k]->bounds.min.x < byX_[k - 1]->bounds.min.x; --k) std::swap(byX_[k], byX_[k - 1]);
  for (std::size_t i = 0; i < byX_.size(); ++i) {
    ColliderRecord* a = byX_[i];
    // If a reaches from 0 to 2, one that starts at 1 is tested, and one at 2.5 ends the search:
    // all after it start further right.
    for (std::size_t k = i + 1; k < byX_.size() && byX_[k]->bounds.min.x <= a->bounds.max.x; ++k) {
      ColliderRecord* b = byX_[k];
      if (!(a->trigger || b->trigger) || !Overlap(a->bounds, b->bounds)) continue;
      if (&a->collider->object() == &b->collider->object() || (a->body && a->body == b->body)) continue;  // one thing
      if (!Overlap(a->placed, b->placed) || a->collider->Ignores(*b->collider)) continue;
      // Lower id first, as in the solver's touches, so that WriteNews can compare the lists.
      insideNow_.push_back(a->id < b->id ? Meeting{a, b} : Meeting{b, a});
    }
  }
  std::sort(insideNow_.begin(), insideNow_.end());
}

// Both lists are in order, so one walk finds what is new, what stayed and what has ended.
void PhysicsWorld::WriteNews(const std::vector<Meeting>& before, const std::vector<Meeting>& now, bool triggers) {
  const auto write = [&](Component::Hook hook, const Meeting& one) {
    news_.push_back({hook, one.a->collider, one.b->collider, one.point, one.normal, one.speed});
  };
  auto old = before.begin();
  // With 1-2 and 1-4 before and 1-3 and 1-4 now, 1-2 has ended, 1-3 is new and 1-4 stayed. Neither
  // list may name a pair twice.
  for (const Meeting& one : now) {
    for (; old != before.end() && *old < one; ++old) write(triggers ? Component::kTriggerExit : Component::kContactEnd, *old);
    const bool stayed = old != before.end() && !(one < *old);
    if (stayed) ++old;
    else write(triggers ? Component::kTriggerEnter : Component::kContactBegin, one);
    if (triggers) write(Component::kTriggerStay, one);
  }
  for (; old != before.end(); ++old) write(triggers ? Component::kTriggerExit : Component::kContactEnd, *old);
}

// --- telling ---------------------------------------------------------------------------------------

void PhysicsWorld::TellNews() {
  // A listener must not start a step from here, since that would add to the list being walked.
  for (const News& one : news_) {
    Tell(one, true);
    Tell(one, false);
  }
  news_.clear();
}

// Tells one side of a meeting: the listeners on its collider's object, then those on its body's
// object if that is another one. They are gathered before the first call, because a callback may
// change the components.
void PhysicsWorld::Tell(const News& news, bool toFirst) {
  const Ref<Collider>&own = toFirst ? news.a : news.b, &other = toFirst ? news.b : news.a;
  // An earlier listener may have hidden or ended either.
  const auto both = [&] { return own && other && own->record_ && other->record_; };
  if (!both()) return;

  listeners_.clear();
  const auto gather = [&](const Object& object) {
    for (auto& one : object.Components())
      if (one->IsAlive() && one->Has(news.hook)) listeners_.push_back(one.get());
  };
  gather(own->object());
  const BodyRecord* body = own->record_->body;
  if (body && &body->body->object() != &own->object()) gather(body->body->object());

  for (const Ref<Component>& one : listeners_) {
    if (!both()) return;
    // An earlier callback may have destroyed this listener or switched it off.
    if (!one || !one->IsRunning()) continue;
    try {
      const Contact contact{own, other, news.point, toFirst ? news.normal : -news.normal, news.speed};
      switch (news.hook) {
        case Component::kTriggerEnter: one->OnTriggerEnter(*other); break;
        case Component::kTriggerStay: one->OnTriggerStay(*other); break;
        case Component::kTriggerExit: one->OnTriggerExit(*other); break;
        case Component::kContactBegin: one->OnContactBegin(contact); break;
        default: one->OnContactEnd(contact); break;
      }
    } catch (...) {
      LogException("physics callback", one.get());
    }
  }
}

}  // namespace engine
