/*
 * Builds and changes the object tree, works out which objects are shown, and takes components
 * through their hooks until their memory is freed. Changes to parents and switches normally end in
 * Refresh, where Show gathers the affected components and Start or Stop runs their hooks.
 * Destruction comes in two stages: Doom makes a thing read as dead and queues it in Leavers, and
 * Sweep later runs the last hooks, takes it out of the tree and frees it. Awaken and End apply the
 * same steps to a whole scene at once.
 */
#include "engine/scene/core.h"

#include <cassert>

#include "engine/base/log.h"
#include "engine/base/tasks.h"
#include "engine/scene/rectangle.h"
#include "engine/scene/registry.h"
#include "engine/scene/routines.h"
#include "engine/scene/running.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

// What was destroyed and awaits its last hooks, and what has had them and awaits the end of the frame.
struct Leaving {
  std::vector<Object*> objects;
  std::vector<Component*> components;
  std::vector<std::unique_ptr<Object>> endedObjects;
  std::vector<std::unique_ptr<Component>> endedComponents;
};
// Allocated once and not deleted, so it can still be reached while static objects are destroyed at
// exit.
Leaving& Leavers() {
  static auto* leaving = new Leaving;
  return *leaving;
}

const bool named = (SetOwnerNamer(&SceneCore::Describe), true);

}  // namespace

// --- the tree ----------------------------------------------------------------------------------------

Object& SceneCore::Make(std::string name, Object* parent, Scene* scene) {
  assert(Tasks::IsMainThread());  // the tree has no locks
  std::unique_ptr<Object> made(new Object);
  Object& object = *made;
  object.name_ = std::move(name);
  // Active() makes a scene when there is none, so objects can be created before any scene is
  // activated.
  if (!parent && !scene) scene = &Active();
  object.parent_ = parent;
  object.scene_ = parent ? nullptr : scene;
  (parent ? parent->children_ : scene->roots_).push_back(std::move(made));
  // Dead from birth, it is passed over by a later Refresh, so no creation hook runs in a tree that
  // is going away.
  if (parent ? !parent->IsAlive() : scene->state_ == Scene::State::Ending) Forget(object);  // it goes with them
  return object;
}

Component& SceneCore::Attach(Object& object, const ComponentType& type) {
  if (!type.make) throw std::logic_error(type.name + " cannot be made: it is abstract or wants arguments");
  object.components_.push_back(type.make());
  Component& component = *object.components_.back();
  component.object_ = &object;
  // Only the address is kept, so the type must outlive its components.
  component.type_ = &type;
  if (auto* rectangle = dynamic_cast<Rectangle*>(&component)) object.rectangle_ = rectangle;
  if (!object.IsAlive()) component.Forget();
  return component;
}

std::vector<std::unique_ptr<Object>>& SceneCore::Siblings(const Object& object) {
  return object.parent_ ? object.parent_->children_ : object.scene_->roots_;
}

// Without a parent a scene must be given, since Siblings reaches the root list through it.
void SceneCore::Move(Object& object, Object* parent, Scene* scene, bool keepWorldPlace) {
  // Taken before the parent changes, because afterwards the same calls would answer for the new
  // place.
  const Vec3 position = object.Position();
  const Quat rotation = object.Rotation();
  const Mat4 world = object.WorldMatrix();
  auto& old = Siblings(object);
  const auto own = old.begin() + object.SiblingIndex();
  // Ownership is taken out first; erasing the pointer while it still owned the object would
  // destroy it.
  std::unique_ptr<Object> moved = std::move(*own);
  old.erase(own);
  object.parent_ = parent;
  object.scene_ = parent ? nullptr : scene;
  Siblings(object).push_back(std::move(moved));
  object.PlaceChanged();
  if (keepWorldPlace) object.KeepWorldPlace(position, rotation, world);
  if (parent && !parent->IsAlive()) Doom(object);
  else Refresh(object);
}

Object* SceneCore::Find(const std::vector<std::unique_ptr<Object>>& among, std::string_view path) {
  const std::string_view name = path.substr(0, path.find('/'));
  // Equal names are tried in turn: for "a/b", name is "a" and the rest is "b", and if the first
  // "a" has no "b" below it, the next "a" is searched.
  for (auto& one : among) {
    if (one->name_ != name || !one->IsAlive()) continue;
    if (name.size() == path.size()) return one.get();
    if (Object* found = Find(one->children_, path.substr(name.size() + 1))) return found;
  }
  return nullptr;
}

// --- showing and hiding ------------------------------------------------------------------------------

void SceneCore::Show(Object& object, bool shown, std::vector<Component*>& changed) {
  if (object.shown_ == shown || (shown && !object.IsAlive())) return;
  object.shown_ = shown;
  for (auto& component : object.components_) changed.push_back(component.get());
  // A child with its own switch off is not shown by its parent, so its whole branch is skipped.
  for (auto& child : object.children_)
    if (child->active_) Show(*child, shown, changed);
}

void SceneCore::Refresh(Object& root) {
  if (!root.IsAlive()) return;
  // A root asks its scene instead of a parent. Until that is Awake the answer is false, so a tree
  // can be put together there without running hooks.
  const bool stage = root.parent_ ? root.parent_->shown_ : SceneOf(root)->state_ == Scene::State::Awake;
  const bool shown = root.active_ && stage;
  if (shown == root.shown_) return;
  std::vector<Component*> changed;
  Show(root, shown, changed);
  if (shown) {
    Start(changed);
  } else {
    RoutineCore::StopBelow(root);
    Stop(changed);
  }
}

void SceneCore::Refresh(Component& component) {
  if (!component.IsAlive()) return;
  std::vector<Component*> changed{&component};
  if (component.object_->shown_ && component.enabled_) Start(changed);
  else Stop(changed);
}

void SceneCore::SortByPriority(std::vector<Component*>& components) {
  // Lower numbers go first and equal ones keep their order: 0, -5, 0 becomes -5 and then the two
  // zeros as they were. When all are 0 the sort is skipped.
  if (components.size() > 1 && std::any_of(components.begin(), components.end(), [](Component* c) { return c->Type().priority != 0; }))
    std::stable_sort(components.begin(), components.end(),
                     [](Component* a, Component* b) { return a->Type().priority < b->Type().priority; });
}

void SceneCore::Start(std::vector<Component*>& components) {
  SortByPriority(components);
  // Creation goes over the whole list before the first EnableIfDue. State is checked at each turn,
  // as an earlier hook may have destroyed or hidden a later entry.
  for (Component* c : components) {
    if (c->created_ || !c->IsAlive() || !c->object_->shown_) continue;
    // Set before the hook, so that a hook which hides and shows its own object is not run a second
    // time.
    c->created_ = true;
    if (c->Has(Component::kCreated)) CallHook(*c, "OnCreated", [](Component& c) { c.OnCreated(); });
  }
  for (Component* c : components) EnableIfDue(*c);
}

void SceneCore::Stop(const std::vector<Component*>& components) {
  for (Component* c : components) DisableIfDue(*c);
}

void SceneCore::DisableIfDue(Component& c) {
  if (!c.running_ || (c.enabled_ && c.object_->shown_)) return;
  // Cleared before the hook: if OnDisabled leads to another Stop, the check above ends it.
  c.running_ = false;
  RunningList::somethingStopped = true;
  if (c.Has(Component::kDisabled)) CallHook(c, "OnDisabled", [](Component& c) { c.OnDisabled(); });
}

// --- ending ------------------------------------------------------------------------------------------

void SceneCore::Announce(Component& c) {
  // The flag is raised before the hook, so destroying the object again from inside OnDestroying
  // does not repeat it. A component that was never created is not told.
  if (c.created_ && c.Has(Component::kDestroying) && !std::exchange(c.leaving_, true))
    CallHook(c, "OnDestroying", [](Component& c) { c.OnDestroying(); });
}
void SceneCore::Announce(Object& object) {
  std::vector<Component*> told;  // first, as they may move objects about
  const auto gather = [&](auto& self, Object& at) -> void {
    for (auto& component : at.components_)
      if (component->Has(Component::kDestroying)) told.push_back(component.get());
    for (auto& child : at.children_) self(self, *child);
  };
  gather(gather, object);
  // An earlier hook may have moved an object out of this branch; its components are then left
  // alone.
  for (Component* c : told)
    if (c->object_->IsInside(object)) Announce(*c);
}

void SceneCore::Forget(Object& object) {
  // A dead object took everything below it along, so the walk can stop here.
  if (!object.IsAlive()) return;
  object.Forget();
  for (auto& component : object.components_) component->Forget();
  for (auto& child : object.children_) Forget(*child);
}

void SceneCore::Doom(Object& object) {
  if (object.IsAlive()) Announce(object);
  // Asked again because OnDestroying may itself destroy this object. The inner call then forgets
  // and queues it, and the outer one must not queue it twice.
  if (!object.IsAlive()) return;
  Forget(object);
  Leavers().objects.push_back(&object);
}

void SceneCore::Doom(Component& component) {
  if (component.IsAlive()) Announce(component);
  if (!component.IsAlive()) return;
  component.Forget();
  Leavers().components.push_back(&component);
}

void SceneCore::EndNow(Object& object) {
  if (object.IsAlive()) Announce(object);
  // Goes by ended_ and not IsAlive, since Sweep passes in objects that are already dead but still
  // owe their last hooks.
  if (object.ended_) return;
  Forget(object);
  RunEnd(object);
  Detach(object);
}

// The last hooks of everything from here down.
void SceneCore::RunEnd(Object& object) {
  std::vector<Component*> all;
  const auto gather = [&](auto& self, Object& at) -> void {
    at.ended_ = true;
    // With shown_ off throughout, Stop finds each running component due, and their OnDisabled
    // hooks come before the first OnEnded.
    at.shown_ = false;
    for (auto& component : at.components_) all.push_back(component.get());
    for (auto& child : at.children_) self(self, *child);
  };
  gather(gather, object);
  Stop(all);
  for (Component* c : all) {
    if (!c->created_ || c->ended_) continue;
    c->ended_ = true;
    if (c->Has(Component::kEnded)) CallHook(*c, "OnEnded", [](Component& c) { c.OnEnded(); });
  }
}

void SceneCore::Detach(Object& object) {
  auto& siblings = Siblings(object);
  const auto own = std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.get() == &object; });
  if (own == siblings.end()) return;
  // Ownership moves here instead of ending, so pointers held by hooks under way stay valid until
  // Sweep.
  Leavers().endedObjects.push_back(std::move(*own));
  siblings.erase(own);
}

void SceneCore::Sweep() {
  Leaving& leaving = Leavers();
  while (!leaving.objects.empty() || !leaving.components.empty()) {  // last hooks may destroy more
    // The exchange leaves an empty list behind, so hooks can queue more without disturbing this
    // loop; the outer loop picks those up.
    for (Object* object : std::exchange(leaving.objects, {})) EndNow(*object);
    for (Component* c : std::exchange(leaving.components, {})) {
      if (c->object_->ended_) continue;  // went with its object
      // Its object may well stay shown, so switching the component off is what makes DisableIfDue
      // act.
      c->enabled_ = false;
      DisableIfDue(*c);
      if (c->created_ && !std::exchange(c->ended_, true) && c->Has(Component::kEnded))
        CallHook(*c, "OnEnded", [](Component& c) { c.OnEnded(); });
      auto& parts = c->object_->components_;
      const auto own = std::find_if(parts.begin(), parts.end(), [&](auto& one) { return one.get() == c; });
      leaving.endedComponents.push_back(std::move(*own));
      parts.erase(own);
    }
  }
  RoutineCore::Sweep();  // while what they hold still exists
  // Done before anything is freed, so that neither list is left pointing at freed components.
  RunningList::DropStopped();
  DropFirstRuns();
  // Each pass frees what its two locals hold at the closing brace, components before objects, as
  // locals go in reverse order. What destructors add lands in the emptied lists for the next pass.
  while (!leaving.endedObjects.empty() || !leaving.endedComponents.empty()) {  // destructors may end more
    const auto objects = std::exchange(leaving.endedObjects, {});
    const auto components = std::exchange(leaving.endedComponents, {});
  }
}

// --- scenes ------------------------------------------------------------------------------------------

namespace {
struct World {
  std::unique_ptr<Scene> active, persistent;
};
World& TheWorld() {
  static auto* world = new World;
  return *world;
}
}  // namespace

std::unique_ptr<Scene> SceneCore::MakeScene(std::string name) {
  auto scene = std::make_unique<Scene>();
  scene->name_ = std::move(name);
  return scene;
}

Scene& SceneCore::Active() {
  auto& active = TheWorld().active;
  if (!active) {
    active = MakeScene("");
    active->state_ = Scene::State::Awake;
  }
  return *active;
}

Scene& SceneCore::Persistent() {
  auto& persistent = TheWorld().persistent;
  if (!persistent) {
    persistent = MakeScene("");
    persistent->persistent_ = true;
    persistent->state_ = Scene::State::Awake;
  }
  return *persistent;
}

void SceneCore::Awaken(Scene& scene) {
  // Set before any hook, so that objects which creation hooks add to this scene are shown by their
  // own Refresh.
  scene.state_ = Scene::State::Awake;
  std::vector<Component*> changed;
  for (auto& root : scene.roots_)
    if (root->active_) Show(*root, true, changed);
  Start(changed);
}

void SceneCore::Keep(std::unique_ptr<Scene> scene) {
  scene->persistent_ = true;
  // An earlier persistent scene would be freed here without its last hooks, so this must come
  // before Persistent() is first used.
  TheWorld().persistent = std::move(scene);
  Awaken(Persistent());
}

// All objects are still there while the disable hooks run; from then on every Ref to them reads as none. What
// hooks create in a scene that ends never wakes.
void SceneCore::End(Scene& scene) {
  scene.state_ = Scene::State::Ending;
  std::vector<Component*> changed;
  for (auto& root : scene.roots_) {
    Show(*root, false, changed);
    RoutineCore::StopBelow(*root);
  }
  Stop(changed);
  // Plain pointers are walked because OnEnded may add or remove roots. They stay valid, as nothing
  // is freed before Sweep.
  std::vector<Object*> roots;
  for (auto& root : scene.roots_) {
    // There is no Announce before this, so the end of a scene does not by itself run OnDestroying.
    Forget(*root);
    roots.push_back(root.get());
  }
  for (Object* root : roots)
    if (!root->ended_) RunEnd(*root);
  for (auto& root : scene.roots_) Leavers().endedObjects.push_back(std::move(root));
  scene.roots_.clear();
  Sweep();
}

void SceneCore::EndActive() {
  End(Active());
  Scenes::onUnloaded();
}

// The old scene is swept completely before the new one wakes. Creation hooks then precede
// onLoaded, and first runs come last. If next is null, Active() supplies an empty scene.
void SceneCore::Activate(std::unique_ptr<Scene> next) {
  EndActive();
  TheWorld().active = std::move(next);
  Scene& scene = Active();
  Awaken(scene);
  SceneChange::RunStart(StartPhase::AfterFirstScene);
  Scenes::onLoaded(scene, false);
  FirstRuns();
}

void SceneCore::EndAll() {
  EndActive();
  // The persistent scene goes second, so the last hooks of the active one can still reach kept
  // objects.
  End(Persistent());
  TheWorld() = {};
}

Scene* SceneCore::SceneOf(const Object& object) {
  const Object* root = &object;
  while (root->parent_) root = root->parent_;
  return root->scene_;
}

// An object "Paws" below a root "Card" gives "/Card/Paws". Find expects paths without the leading
// slash.
std::string SceneCore::PathOf(const Object& object) {
  return (object.parent_ ? PathOf(*object.parent_) : std::string()) + "/" + object.name_;
}

std::string SceneCore::Describe(const Tracked& owner) {
  if (auto* component = dynamic_cast<const Component*>(&owner)) return component->Type().name + " on " + PathOf(component->object());
  if (auto* object = dynamic_cast<const Object*>(&owner)) return PathOf(*object);
  return "the program";
}

}  // namespace engine
