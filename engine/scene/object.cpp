/*
 * Checks and forwards what callers ask of an object or component. Methods here change a switch or
 * settle whether a request makes sense, then leave the tree and the hooks to SceneCore, mostly
 * through Refresh, Move and Doom. FindComponent at the end resolves references to components while
 * content is read.
 */
#include "engine/scene/object.h"

#include <cassert>

#include "engine/base/log.h"
#include "engine/scene/core.h"
#include "engine/scene/registry.h"
#include "engine/scene/routines.h"

namespace engine {

Object::Object() = default;
Object::~Object() = default;

Object& Object::Create(std::string name, Object* parent) {
  Object& object = SceneCore::Make(std::move(name), parent);
  SceneCore::Refresh(object);
  return object;
}

void Object::Destroy() { SceneCore::Doom(*this); }
void Object::DestroyNow() { SceneCore::EndNow(*this); }
void Object::Destroy(Component& component) { SceneCore::Doom(component); }

void Object::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  SceneCore::Refresh(*this);
}

void Object::SetLayer(int layer, bool withChildren) {
  assert(layer >= 0 && layer < 32);  // a mask has a bit for each
  // The clamp still holds where assert is compiled out.
  layer_ = Clamp(layer, 0, 31);
  if (withChildren)
    for (auto& child : children_) child->SetLayer(layer, true);
}

Component& Object::Add(const ComponentType& type) {
  Component& component = SceneCore::Attach(*this, type);
  // On a hidden object this runs no hook; OnCreated waits until the object is shown.
  SceneCore::Refresh(component);
  return component;
}

engine::Scene& Object::Scene() const { return *SceneCore::SceneOf(*this); }

// --- tree --------------------------------------------------------------------------------------------

std::vector<Ref<Object>> Object::Children() const {
  std::vector<Ref<Object>> all;
  all.reserve(children_.size());
  for (auto& child : children_)
    if (child->IsAlive()) all.emplace_back(child.get());
  return all;
}

Object* Object::Find(std::string_view path) const { return SceneCore::Find(children_, path); }

// Counts dead siblings that still await Sweep, so it can differ from the position in Children().
int Object::SiblingIndex() const {
  const auto& siblings = SceneCore::Siblings(*this);
  return static_cast<int>(std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.get() == this; }) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  auto& siblings = SceneCore::Siblings(*this);
  const auto from = siblings.begin() + SiblingIndex();
  const auto to = siblings.begin() + Clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  // Only the stretch between the two places shifts. In A B C D, moving B to index 3 rotates B C D
  // into C D B and gives A C D B.
  if (from < to) std::rotate(from, from + 1, to + 1);
  else std::rotate(to, from, from + 1);
}
void Object::MoveToLast() { SetSiblingIndex(static_cast<int>(SceneCore::Siblings(*this).size()) - 1); }

bool Object::IsInside(const Object& other) const {
  for (const Object* at = this; at; at = at->parent_)
    if (at == &other) return true;
  return false;
}

void Object::SetParent(Object* parent, bool keepWorldPlace) {
  if (parent == parent_ || !IsAlive()) return;
  // A loop of parents would have no root, and SceneOf would never finish climbing it.
  if (parent && parent->IsInside(*this)) return Log::Error("An object cannot go below itself", SceneCore::PathOf(*this));
  // Without a parent it becomes a root of the scene it is already in.
  SceneCore::Move(*this, parent, parent ? nullptr : &Scene(), keepWorldPlace);
}

void Object::KeepAcrossScenes() {
  // A root of the persistent scene stays as it is, but a child in that scene is still lifted to
  // the root.
  if (IsAlive() && (parent_ || !IsKeptAcrossScenes())) SceneCore::Move(*this, nullptr, &SceneCore::Persistent(), true);
}
bool Object::IsKeptAcrossScenes() const { return Scene().IsPersistent(); }

// --- components --------------------------------------------------------------------------------------

const std::string& Component::Name() const { return object_->Name(); }
bool Component::Has(Hook hook) const { return type_->hooks & hook; }
bool Component::IsRunning() const { return running_ && IsAlive(); }

void Component::SetEnabled(bool on) {
  if (enabled_ == on) return;
  enabled_ = on;
  if (created_) SceneCore::Refresh(*this);  // else its object brings it to life when it is shown
}

RoutineHandle Component::StartRoutine(Routine routine) { return Routines::Start(*this, std::move(routine)); }
void Component::StopRoutines() { Routines::StopAll(*this); }

// A null value, or a context that is not a ContentReader, leaves found untouched. Otherwise it is
// cleared first, so a failed search ends with none; of several that fit, the first live one wins.
void FindComponent(const Json& in, ReadContext& context, bool (*fits)(const Component*), std::string_view type, Component*& found) {
  auto* content = dynamic_cast<ContentReader*>(&context);
  if (!content || in.is_null()) return;
  found = nullptr;
  Object* object = content->Find(in);
  if (!object) return;
  for (auto& component : object->Components())
    if (component->IsAlive() && fits(component.get())) return void(found = component.get());
  content->Problem(TextOf(in) + " has no " + std::string(type));
}

}  // namespace engine
