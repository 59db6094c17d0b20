#pragma once
// What an interface element is made of, looked up once: a frame works through thousands of elements and must not search
// their components each time.

#include <vector>

#include "engine/draw/graphic.h"
#include "engine/scene/object.h"
#include "engine/scene/rectangle.h"
#include "engine/ui/canvas.h"

namespace engine {

struct ElementParts : Rectangle::Kept {
  Canvas* canvas = nullptr;
  Group* group = nullptr;
  RectangleMask* mask = nullptr;
  Layout* layout = nullptr;
  AspectFitter* fitter = nullptr;
  std::vector<Graphic*> graphics;

  // Brought up to date when the object's components have changed. Every object below a canvas is an element: one
  // without a rectangle gets one that leaves it where it stands.
  static ElementParts& Of(Object& object);
  // Drawn and touched on its own, or not at all while that canvas is switched off.
  bool HasOwnCanvas() const { return canvas && canvas->IsAlive(); }

 private:
  std::uintptr_t seen_ = 0;
};

// Destroyed objects stay in the tree to the end of the frame, but take no room any more.
inline bool TakesPart(const Object& element) { return element.IsActive() && element.IsAlive(); }

// A part that is switched off does not count. Hidden elements can be laid out too, so being shown is not asked here.
template <class T>
T* IfOn(T* part) {
  return part && part->IsEnabled() && part->IsAlive() ? part : nullptr;
}

}  // namespace engine
