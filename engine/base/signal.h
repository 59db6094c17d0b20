#pragma once
// Signal: a multicast event. It is raised over a snapshot of its listeners, so listeners may add and
// remove listeners (and raise the signal again) from inside. Each listener belongs to an owner and is
// silent once that owner has ended.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"

namespace engine {

using Subscription = std::uint64_t;  // 0 = none; never reused
Subscription NextSubscription();
// Logs the exception that is being handled, after it left a listener, a hook or a routine.
void LogException(const char* where, const Tracked* owner = nullptr);
// Whoever knows what owners are (the scene) says how to name one in the log.
void SetOwnerNamer(std::string (*name)(const Tracked& owner));

template <class... Args>
class Signal {
 public:
  using Listener = std::function<void(Args...)>;

  Signal() = default;
  Signal(Signal&&) = default;
  Signal& operator=(Signal&&) = default;
  Signal(const Signal&) {}  // listeners belong to one signal; a copy starts without
  Signal& operator=(const Signal&) { return *this; }

  Subscription Add(Tracked& owner, Listener listener) { return Put(owner, std::move(listener), false); }
  // Called once, then dropped (before the call, so that it may add itself again).
  Subscription Once(Tracked& owner, Listener listener) { return Put(owner, std::move(listener), true); }
  void Remove(Subscription id) {
    std::erase_if(entries_, [&](auto& e) { return e->id == id && ((e->gone = true)); });
  }
  void RemoveAll(const Tracked& owner) {
    std::erase_if(entries_, [&](auto& e) { return e->owner.WasSetTo(&owner) && ((e->gone = true)); });
  }
  void Clear() {
    for (auto& e : entries_) e->gone = true;
    entries_.clear();
  }
  bool IsEmpty() const { return entries_.empty(); }
  template <class Visit>
  void EachListener(Visit&& visit) const {
    for (const auto& e : entries_)
      if (!e->gone && e->owner) visit(e->listener);
  }

  void operator()(Args... args) const {
    if (entries_.empty()) return;
    const auto snapshot = entries_;
    for (const auto& e : snapshot) {
      if (e->gone || !e->owner) continue;
      if (e->once) {
        e->gone = true;
        std::erase(entries_, e);
      }
      try {
        e->listener(args...);
      } catch (...) {
        LogException("event listener", e->owner.get());
      }
    }
    std::erase_if(entries_, [](auto& e) { return !e->owner; });
  }

 private:
  struct Entry {
    Subscription id;
    Ref<Tracked> owner;
    Listener listener;
    bool once, gone = false;
  };
  Subscription Put(Tracked& owner, Listener listener, bool once) {
    const Subscription id = NextSubscription();
    entries_.push_back(std::make_shared<Entry>(Entry{id, &owner, std::move(listener), once}));
    return id;
  }
  mutable std::vector<std::shared_ptr<Entry>> entries_;
};

}  // namespace engine
