#pragma once
// Graphic: base of everything that is drawn inside a canvas.

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/ui/rectangle.h"

namespace engine {

class DrawList;

class Graphic : public Component {
 public:
  Color color;
  bool catchesHits = true;       // whether a pointer can touch it
  FIELDS(color, catchesHits)
  virtual void Build(DrawList& list) = 0;
  virtual Vec2 PreferredSize() const { return {0, 0}; }
};

}  // namespace engine
