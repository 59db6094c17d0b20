/*
 * Keeps lists of components so that a frame can walk the running ones without a lookup. Enlisting
 * appends a component to each list whose cast accepts it; one that stops stays in place and is
 * skipped until DropStopped erases it. The `listed_` flag is shared by all lists.
 */
#include "engine/scene/running.h"

#include "engine/scene/registry.h"
#include "engine/scene/scene.h"

namespace engine {

std::vector<RunningList*>& RunningList::All() {
  static auto* all = new std::vector<RunningList*>;
  return *all;
}

// A list made late catches up here. Stopped components that are still listed elsewhere are taken
// too, since Enlist would pass them by when they run again.
RunningList::RunningList(void* (*as)(Component&)) : as_(as) {
  All().push_back(this);
  for (Component* c : Scenes::GetAll<Component>(true))
    if (c->running_ || c->listed_) Take(*c);
}

bool RunningList::Take(Component& c) {
  void* as = as_(c);
  if (!as) return false;
  const int priority = c.Type().priority;
  // Priorities 0, 5, 5 stay sorted; a 3 after them clears the flag.
  if (!entries_.empty() && entries_.back().component->Type().priority > priority) sorted_ = false;
  entries_.push_back({&c, as});
  c.listed_ = true;
  return true;
}

void RunningList::Sort() {
  std::stable_sort(entries_.begin(), entries_.end(), [](const Entry& a, const Entry& b) {
    return a.component->Type().priority < b.component->Type().priority;
  });
  sorted_ = true;
}

int RunningList::Count() const {
  return static_cast<int>(std::count_if(entries_.begin(), entries_.end(), [](const Entry& e) {
    return e.component->running_ && e.component->IsAlive();
  }));
}

// A component that stopped and runs again before it was dropped keeps its place.
void RunningList::Enlist(Component& component) {
  if (component.listed_) return;
  for (RunningList* list : All()) list->Take(component);
}

// Not to be called during a walk: Each fixes its end index beforehand.
void RunningList::DropStopped() {
  if (!std::exchange(somethingStopped, false)) return;
  for (RunningList* list : All())
    std::erase_if(list->entries_, [](const Entry& entry) {
      if (entry.component->running_) return false;
      entry.component->listed_ = false;
      return true;
    });
}

}  // namespace engine
