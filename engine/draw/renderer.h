#pragma once
// Renderer: base of everything that is drawn in the world. Order: sorting layer, sorting group, order number, then
// depth; at equal order the nearer is in front.

#include <string>

#include "engine/base/asset.h"
#include "engine/base/math.h"
#include "engine/draw/sprite.h"
#include "engine/scene/content.h"

namespace engine {

class DrawList;

NAMED_ENUM(MaskUse, None, VisibleInside, VisibleOutside)

// Listed in content/settings.json, back to front; "" = "Default".
struct SortingLayers {
  static constexpr const char* kWord = "sorting layer";
  static bool Exists(const std::string& name);
};
using SortingLayer = NameOf<SortingLayers>;

// Where a sorting layer stands among the others, looked up again only when its name changes.
class SortingPlace {
 public:
  int Of(const std::string& layer) const;

 private:
  mutable std::string layer_;
  mutable int place_ = -1;
};

class Renderer : public Component {
 public:
  SortingLayer sortingLayer;
  int order = 0;
  MaskUse mask = MaskUse::None;
  void SetSorting(std::string layer, int newOrder) { sortingLayer = std::move(layer), order = newOrder; }

  virtual Box3 Bounds() const = 0;  // in the world; empty when nothing is shown
  virtual void Draw(DrawList& list) = 0;
  bool IsOnScreen() const;  // from the bounds and the main camera; works headless too

 private:
  friend class DrawOrder;
  SortingPlace place_;
};

class SpriteRenderer : public Renderer {
 public:
  Asset<Sprite> sprite;
  Color color;
  bool flipX = false, flipY = false, grey = false;
  Vec2 size{0, 0};  // in units; 0 = the picture's own (nine-sliced when it has borders)
  Color outlineColor{1, 1, 1, 1};
  float outlineWidth = 0;  // art pixels
  FIELDS(sprite, color, flipX, flipY, grey, size, sortingLayer, order, mask, outlineColor, outlineWidth)
  Box3 Bounds() const override;
  void Draw(DrawList& list) override;
};

// Renderers below this object are sorted among themselves, then as one with the rest.
class SortingGroup : public Component {
 public:
  SortingLayer sortingLayer;
  int order = 0;
  FIELDS(sortingLayer, order)

 private:
  friend class DrawOrder;
  SortingPlace place_;
};

// A sorting group that is treated as one picture: everything below fades, turns to one colour or gets an outline as a
// whole, without seams where its parts overlap. Costs nothing while all is at rest.
class PictureGroup : public SortingGroup {
 public:
  float alpha = 1;
  Color flat{0, 0, 0, 0};  // alpha above 0: everything in this one colour
  Color outlineColor{1, 1, 1, 1};
  float outlineWidth = 0;  // art pixels
  MORE_FIELDS(SortingGroup, alpha, flat, outlineColor, outlineWidth)
};

// Cuts renderers whose mask is not None to (or out of) the shape of a sprite.
class SpriteMask : public Component {
 public:
  Asset<Sprite> sprite;
  float alphaCutoff = 0.5f;
  FIELDS(sprite, alphaCutoff)
};

}  // namespace engine
