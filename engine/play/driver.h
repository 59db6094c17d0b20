#pragma once
// Driver: plays the real program like a child would: taps, drags, waits, looks. For tests.
//
//   Driver play({.scene = "DogRoom", .seed = 7});
//   play.Tap("PlayButton");
//   play.Drag("Dog", "Bowl", 0.5f);
//   play.WaitUntil([&] { return dog->IsEating(); }, 10);

#include <functional>
#include <map>
#include <string>

#include "engine/base/math.h"
#include "engine/play/program.h"
#include "engine/scene/scene.h"

namespace engine {

class Driver {
 public:
  explicit Driver(ProgramOptions options);  // headless whatever the options say
  ~Driver();

  void Wait(float seconds);
  void Frames(int count);
  bool WaitUntil(const std::function<bool()>& condition, float atMost);  // false when time ran out
  // By the name or path of an object: the middle of what is seen of it.
  void Tap(const std::string& object);
  void TapAt(Vec2 screen);
  void Drag(const std::string& from, const std::string& to, float seconds = 0.3f);
  void DragTo(Vec2 from, Vec2 to, float seconds = 0.3f);
  void Press(Vec2 screen, int finger = 0);
  void MoveTo(Vec2 screen, int finger = 0);
  void Release(int finger = 0);
  void PressKey(int key);
  void Type(const std::string& text);
  Object* Find(const std::string& path);  // in the active scene, then among the kept objects
  Vec2 ScreenPlace(const std::string& object);
  void Picture(const std::string& file);

 private:
  std::map<int, Vec2> held_;  // fingers on the screen
};

}  // namespace engine
