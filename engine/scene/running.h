#pragma once
// EachRunning: all running components of a class, for modules that work through them every frame (renderers,
// skeletons, canvases). The lists are kept up to date as components start and stop running, so that walking
// one looks nothing up and allocates nothing. Order: by the priority of their types, else as they started to
// run, which is scene order after a scene has loaded.
//
//   EachRunning<Renderer>([&](Renderer& one) { one.Draw(list); });
//
// T may be any class that components derive from, also one that is no component itself. While a list is
// walked, components may start, stop and end: what stopped is skipped, what started waits for the next walk.

#include <vector>

#include "engine/scene/component.h"

namespace engine {

// One kept list; engine/scene/running.cpp.
class RunningList {
 public:
  explicit RunningList(void* (*as)(Component&));  // gives none for components that don't belong here
  template <class Do>
  void Each(Do&& work) {
    if (!sorted_ && walks_ == 0) Sort();
    struct Walk {
      int& count;
      explicit Walk(int& count) : count(++count) {}
      ~Walk() { --count; }
    } walk(walks_);
    for (std::size_t i = 0, end = entries_.size(); i < end; ++i)
      if (const Entry entry = entries_[i]; entry.component->running_ && entry.component->IsAlive())
        work(entry.as);
  }
  int Count() const;

 private:
  friend class SceneCore;
  struct Entry {
    Component* component;
    void* as;
  };
  static std::vector<RunningList*>& All();
  static void Enlist(Component& component);
  static void DropStopped();
  static inline bool somethingStopped = false;  // since the last DropStopped
  bool Take(Component& component);
  void Sort();

  void* (*as_)(Component&);
  std::vector<Entry> entries_;
  int walks_ = 0;
  bool sorted_ = true;
};

template <class T>
RunningList& Running() {
  static auto* list = new RunningList([](Component& c) -> void* { return dynamic_cast<T*>(&c); });
  return *list;
}
template <class T, class Do>
void EachRunning(Do&& work) {
  Running<T>().Each([&](void* one) { work(*static_cast<T*>(one)); });
}

}  // namespace engine
