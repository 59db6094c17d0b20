#pragma once
// Drawn: whose picture shows at each place of the screen, places being 1 % of its height apart. Nothing is painted for it: the shapes are
// taken as they go to the graphics card, and a place belongs to the last one that isn't see-through there.

#include <unordered_map>
#include <vector>

#include "engine/base/math.h"

namespace engine {
class Object;
}

class Drawn {
 public:
  Drawn();
  // Two layers, as a window on the world may hide a thing and yet not take the finger from it.
  struct Place {
    const engine::Object *world = nullptr, *element = nullptr;  // element: of the screen's interface
  };
  const Place& operator[](int place) const { return places_[static_cast<std::size_t>(place)]; }
  int Count() const { return columns_ * rows_; }
  int Columns() const { return columns_; }
  int Rows() const { return rows_; }
  engine::Vec2 At(int place) const { return engine::Vec2(place % columns_ + 0.5f, place / columns_ + 0.5f) * step_; }
  int PlaceAt(engine::Vec2 screen) const;  // -1 outside of the screen
  // How many places its shapes cover, also where something lies before them.
  int Size(const engine::Object& object) const;
  bool IsOver(const engine::Object& element, const engine::Object& other) const;  // of the screen's interface

 private:
  class Painter;
  float step_;
  int columns_, rows_;
  std::vector<Place> places_;
  std::unordered_map<const engine::Object*, int> sizes_, orders_;
};
