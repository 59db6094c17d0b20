// The hooks that run with the frames.
#include "engine/scene/core.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

std::vector<Component*>& AwaitingFirstRun() {
  static auto* waiting = new std::vector<Component*>;
  return *waiting;
}

template <Component::Hook kHook>
RunningList& ListOf() {
  static auto* list = new RunningList([](Component& c) -> void* { return c.Has(kHook) ? &c : nullptr; });
  return *list;
}

}  // namespace

void SceneCore::EnableIfDue(Component& c) {
  if (c.running_ || !c.created_ || !c.enabled_ || !c.IsAlive() || !c.object_->shown_) return;
  c.running_ = true;
  RunningList::Enlist(c);
  if (!c.Has(Component::kFirstRun)) c.ranFirst_ = true;
  if (!c.ranFirst_) AwaitingFirstRun().push_back(&c);
  if (c.Has(Component::kEnabled)) CallHook(c, "OnEnabled", [](Component& c) { c.OnEnabled(); });
}

// What is created by a first run has its own in the same frame, so that nothing is seen half-made. A chain
// without end goes on in later frames.
void SceneCore::FirstRuns() {
  for (int round = 0; round < 16 && !AwaitingFirstRun().empty(); ++round) {
    auto due = std::exchange(AwaitingFirstRun(), {});
    SortByPriority(due);
    for (Component* c : due) {
      if (c->ranFirst_ || !c->running_ || !c->IsAlive())
        continue;  // hidden again: waits for the next time it is shown
      c->ranFirst_ = true;
      CallHook(*c, "OnFirstRun", [](Component& c) { c.OnFirstRun(); });
    }
  }
}

void SceneCore::DropFirstRuns() {
  std::erase_if(AwaitingFirstRun(), [](Component* c) { return !c->IsAlive(); });
}

template <class Step>
void SceneCore::EachStep(RunningList& list, const char* name, Step&& step) {
  list.Each([&](void* one) {
    Component& c = *static_cast<Component*>(one);
    if (c.ranFirst_) CallHook(c, name, step);
  });
}

void SceneCore::PhysicsSteps() {
  EachStep(ListOf<Component::kPhysicsStep>(), "OnPhysicsStep", [](Component& c) { c.OnPhysicsStep(); });
}
void SceneCore::Frames() {
  EachStep(ListOf<Component::kFrame>(), "OnFrame", [](Component& c) { c.OnFrame(); });
}
void SceneCore::LateFrames() {
  EachStep(ListOf<Component::kLateFrame>(), "OnLateFrame", [](Component& c) { c.OnLateFrame(); });
}

void SceneCore::AppPaused(bool paused) {
  ListOf<Component::kAppPaused>().Each([&](void* one) {
    CallHook(*static_cast<Component*>(one), "OnAppPaused", [&](Component& c) { c.OnAppPaused(paused); });
  });
}
void SceneCore::AppQuit() {
  ListOf<Component::kAppQuit>().Each([](void* one) {
    CallHook(*static_cast<Component*>(one), "OnAppQuit", [](Component& c) { c.OnAppQuit(); });
  });
}

}  // namespace engine
