#pragma once
// Watcher: looks at the running game as a finger does. What one sees must answer where one sees it, so it compares what is drawn at each
// place of the screen with who would get a tap there, and tells in a line of whatever is wrong:
//
//   Watcher watcher;
//   watcher.LookAround(play);
//   EXPECT_TRUE(watcher.Told().empty()) << watcher;
//
// Things count in their best view: a toy that lies under a button is fine if the room can be moved until it doesn't.

#include <map>
#include <ostream>
#include <set>
#include <string>
#include <vector>

#include "engine/play/driver.h"
#include "engine/ui/widgets.h"

class Watcher {
 public:
  // Who has opened a drawer asks only what is in it: it hides a part of the room for a while.
  explicit Watcher(const engine::Object* drawer = nullptr) : within_(drawer) {}
  // At what the screen shows now. The first view of a place that has come to rest has what its pets wish for, and no shade without a panel.
  void Look(bool isFirstView = false);
  void LookAround(engine::Driver& play);  // all over a scene that is wider than the window, and in all lists
  std::vector<std::string> Told() const;
  int Things() const { return static_cast<int>(things_.size()); }  // so many were seen that can be touched
  int Looks() const { return looks_; }
  bool HasSeen(const engine::Object& thing) const { return things_.contains(&thing); }
  friend std::ostream& operator<<(std::ostream& out, const Watcher& watcher);

 private:
  class Glance;
  struct Thing {
    engine::Ref<engine::Object> body;
    std::string name, problem;  // in its best view
  };
  void LookThroughLists(engine::Driver& play);
  void LookAlong(engine::Driver& play);
  void LookAlongTheFair(engine::Driver& play);
  const engine::Object* within_;
  std::map<const engine::Object*, Thing> things_;
  std::set<const engine::ScrollView*> lists_;  // it has looked through them
  int looks_ = 0;
  std::map<std::string, std::string> told_;  // of hands, panels and bubbles, which nobody scrolls
};
