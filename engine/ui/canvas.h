#pragma once
// Canvas: the root of an interface. A screen canvas covers the window, and the world places of its elements are pixels of
// the screen from the lower left; a world canvas stands in the scene.

#include <cstdint>

#include "engine/draw/renderer.h"
#include "engine/scene/rectangle.h"

namespace engine {

NAMED_ENUM(CanvasPlace, Screen, World)

class Canvas : public Component {
 public:
  CanvasPlace place = CanvasPlace::Screen;
  int order = 0;               // higher covers lower; nested canvases count as their own
  Vec2 reference{1920, 1080};  // Screen: the layout's size; the canvas is scaled to fit the window
  float matchHeight = 0.5f;    // 0 = by width, 1 = by height
  float leastWidth = 0;        // Screen: so much always fits beside each other; a narrower window shows all of it smaller
  SortingLayer sortingLayer;   // World: among the renderers
  FIELDS(place, order, reference, matchHeight, leastWidth, sortingLayer)
  float ScaleFactor() const;               // Screen: canvas units to pixels
  static void LayOutNow(Object& element);  // at once, for whoever needs sizes in this very frame
  bool IsNested() const;                   // stands inside another canvas, whose place it shares
  bool IsInWorld() const;
  void OnCreated() override;

 private:
  friend class Arranger;  // engine/ui/layout.cpp
  void FitScreen();
  std::uint64_t laidOut_ = 0;  // what the last layout was made from
};

// Alpha and touchability of everything below.
class Group : public Component {
 public:
  float alpha = 1;
  bool interactable = true, catchesHits = true, ignoresParents = false;
  FIELDS(alpha, interactable, catchesHits, ignoresParents)
};

// Cuts everything below to its own rectangle.
class RectangleMask : public Component {
 public:
  FIELDS()
};

// Keeps the element inside the screen's safe area.
class SafeArea : public Component {
 public:
  FIELDS()
  void OnEnabled() override { OnFrame(); }
  void OnFrame() override;
};

NAMED_ENUM(Align, LowerLeft, LowerCenter, LowerRight, MiddleLeft, MiddleCenter, MiddleRight, UpperLeft, UpperCenter, UpperRight)

// Children in a row, a column or a grid.
class Layout : public Component {
 public:
  NAMED_ENUM_IN_CLASS(Kind, Row, Column, Grid)
  Kind kind = Kind::Row;
  Vec4 padding{0, 0, 0, 0};  // left, bottom, right, top
  Vec2 spacing{0, 0}, cell{100, 100};
  Align align = Align::UpperLeft;
  int columns = 0;                           // Grid: 0 = as many as fit
  bool stretch = false;                      // Row, Column: children fill the other direction
  bool fitWidth = false, fitHeight = false;  // the element takes the size of its content
  FIELDS(kind, padding, spacing, cell, align, columns, stretch, fitWidth, fitHeight)
};
class AspectFitter : public Component {
 public:
  NAMED_ENUM_IN_CLASS(Mode, FitInside, Envelope, WidthFollows, HeightFollows)
  Mode mode = Mode::FitInside;
  float aspect = 1;
  FIELDS(mode, aspect)
};

}  // namespace engine
