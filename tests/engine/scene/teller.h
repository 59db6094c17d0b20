#pragma once
// Teller: a component that tells what happens to it, for tests of the order of things.

#include "support/world.h"

namespace engine {

inline std::vector<std::string> told;
inline std::vector<std::string> Told() { return std::exchange(told, {}); }

class Teller : public Component {
 public:
  std::string word;              // authored
  Ref<Object> other;
  Signal<int> onCalled;
  FIELDS(word, other, onCalled)

  std::function<void(Teller&, const std::string&)> also;  // what a test does inside a hook

  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnFirstRun() override { Tell("first run"); }
  void OnFrame() override { Do("frame"); }
  void OnLateFrame() override { Do("late frame"); }
  void OnDisabled() override { Tell("disabled"); }
  void OnEnded() override { Tell("ended"); }
  void OnAppQuit() override { Tell("quit"); }
  void Say(int number) { told.push_back(Name() + " says " + word + std::to_string(number)); }

 private:
  void Tell(const std::string& hook) {
    told.push_back(Name() + " " + hook);
    Do(hook);
  }
  void Do(const std::string& hook) {
    if (also) also(*this, hook);
  }
};

// Stays hidden until `prepare` has run, as an object of a scene or template would.
inline Teller& MakeTeller(const std::string& name, Object* parent = nullptr,
                          std::function<void(Teller&, const std::string&)> also = {}) {
  Object& object = Object::Create(name, parent);
  object.SetActive(false);
  Teller& teller = object.Add<Teller>();
  teller.also = std::move(also);
  object.SetActive(true);
  return teller;
}

using Lines = std::vector<std::string>;

}  // namespace engine
