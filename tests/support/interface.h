#pragma once
// An empty screen of 1920 by 1080 to put elements on, and a finger to touch them.

#include "engine/input/inject.h"
#include "support/world.h"

namespace engine {

class InterfaceTest : public World {
 protected:
  void SetUp() override {
    Start();
    canvas = &Object::Create("Canvas");
    canvas->Add<Canvas>();
  }
  // A coloured rectangle around `middle`, a place on the screen.
  Object& Element(std::string name, Vec2 middle, Vec2 size, Object* parent = nullptr) {
    Object& element = Object::Create(std::move(name), parent ? parent : canvas);
    element.Add<Rectangle>().SetSize(size);
    element.Add<Image>();
    element.SetPosition({middle, 0});
    return element;
  }
  void Press(Vec2 at, int finger = 0) { InjectPointer(finger, at, true), Frames(); }
  void Move(Vec2 to, int finger = 0) { Press(to, finger); }
  void Lift(Vec2 at, int finger = 0) { InjectPointer(finger, at, false), Frames(); }
  void Tap(Vec2 at) { Press(at), Lift(at); }
  void Drag(Vec2 from, Vec2 to, int frames = 10) {
    Press(from);
    for (int i = 1; i <= frames; ++i) Move(Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
    Lift(to);
  }
  Object* canvas = nullptr;
};

}  // namespace engine
