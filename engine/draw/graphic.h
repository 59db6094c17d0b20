#pragma once
// Graphic: base of everything that is drawn inside a canvas.

#include <memory>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/rectangle.h"

namespace engine {

class DrawList;
class Texture;

class Graphic : public Component {
 public:
  Color color;
  bool catchesHits = true;  // whether a pointer can touch it
  FIELDS(color, catchesHits)
  // Draws the element, in every frame in which it is shown; what is costly to make is kept. Positions go through the
  // object's ToWorld, colours start from ShownColor.
  virtual void Build(DrawList& list) = 0;
  virtual Vec2 PreferredSize() const { return {0, 0}; }

 protected:
  Color ShownColor() const { return color.WithAlpha(color.a * groupAlpha_); }  // with the alpha of the groups around it
  Box2 Area() const;                                                           // the element's rectangle around its pivot
  // A picture on the element's plane; uv.min is its upper left corner.
  void Quad(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& where, const Box2& uv, const Color& tint) const;

 private:
  friend class CanvasPainter;  // engine/ui/painting.cpp
  float groupAlpha_ = 1;
};

}  // namespace engine
