#pragma once
// EachRunning: all running components of a class, for modules that work through them every frame (renderers,
// skeletons, canvases). The lists are kept up to date as components start and stop running, so that walking one looks
// nothing up and allocates nothing. Order: as they started to run, which is scene order after a scene has loaded.
//
//   EachRunning<Renderer>([&](Renderer& one) { one.Draw(list); });
//
// T may be any class that components derive from, also one that is no component itself. While a list is walked,
// components may start, stop and end: what ended is skipped, what started comes along at the end.

#include <vector>

#include "engine/scene/component.h"

namespace engine {

// One kept list; engine/scene/running.cpp.
class RunningList {
 public:
  explicit RunningList(void* (*as)(Component&));
  template <class Do>
  void Each(Do&& work) {
    ++walks_;
    struct Leave {
      RunningList& list;
      ~Leave() { list.EndWalk(); }
    } leave{*this};
    for (std::size_t i = 0; i < entries_.size(); ++i)
      if (void* one = entries_[i].as) work(one);
  }
  int Count() const { return count_; }

 private:
  friend class SceneCore;
  struct Entry {
    Component* component;
    void* as;  // none: stopped running during a walk
  };
  void Add(Component& component);
  void Remove(Component& component);
  void EndWalk();
  void* (*as_)(Component&);
  std::vector<Entry> entries_;
  int walks_ = 0, count_ = 0;
  bool holes_ = false;
};

template <class T>
RunningList& Running() {
  static RunningList list([](Component& c) -> void* { return dynamic_cast<T*>(&c); });
  return list;
}
template <class T, class Do>
void EachRunning(Do&& work) {
  Running<T>().Each([&](void* one) { work(*static_cast<T*>(one)); });
}

}  // namespace engine
