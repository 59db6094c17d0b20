#pragma once
// Lines: bands along points, seen from the front. LineRenderer draws given points, a trail what its object flew
// through lately. Both can carry a picture along their length, which may be swapped at any time.

#include <vector>

#include "engine/draw/graphic.h"
#include "engine/draw/renderer.h"

namespace engine {

// How a band looks from its start to its end.
struct BandLook {
  float startWidth = 0.1f, endWidth = 0.1f;  // units
  Color startColor, endColor;
  Asset<Sprite> sprite;  // none: plain, with soft edges
  float repeat = 0;      // units after which the picture begins anew; 0 = it is stretched
  FIELDS(startWidth, endWidth, startColor, endColor, sprite, repeat)
};

class LineRenderer : public Renderer, public BandLook {
 public:
  std::vector<Vec3> points;
  bool inWorld = true;  // points are places in the world; else relative to the object
  MORE_FIELDS(BandLook, points, inWorld, sortingLayer, order, mask)
  Box3 Bounds() const override;
  void Draw(DrawList& list) override;
};

class Trail : public BandLook {
 public:
  float time = 0.5f;     // seconds until a place is forgotten: the trail's length
  float step = 0.05f;    // units to move before a place is remembered
  bool emitting = true;  // off: what is there fades, nothing new is added
  MORE_FIELDS(BandLook, time, step, emitting)
  void Clear() { places_.clear(); }
  void Advance(float seconds, const Vec3& place, float unit);

 protected:
  struct Place {
    Vec3 at;
    float age = 0;
  };
  std::vector<Place> places_;  // the newest last
  void DrawTrail(DrawList& list, const Vec3& head, const Color& tint, float unit) const;
};

class TrailRenderer : public Renderer, public Trail {
 public:
  MORE_FIELDS(Trail, sortingLayer, order, mask)
  Box3 Bounds() const override;
  void Draw(DrawList& list) override;
  void OnLateFrame() override;
  void OnDisabled() override { Clear(); }
};

class InterfaceTrail : public Graphic, public Trail {
 public:
  InterfaceTrail() { catchesHits = false; }
  MORE_FIELDS(Trail, color)
  void Build(DrawList& list) override;
  void OnLateFrame() override;
  void OnDisabled() override { Clear(); }
};

}  // namespace engine
