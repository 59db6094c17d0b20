#pragma once
// DrawList: what a frame shows, gathered in drawing order and sent to the graphics card in as few calls as possible.
// Memory is kept from frame to frame.

#include <cstdint>
#include <memory>
#include <span>

#include "engine/base/math.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"

namespace engine {

struct Vertex {
  Vec3 position;  // world, or canvas units for screen canvases
  Vec2 uv;
  std::uint32_t color;  // ABGR, not premultiplied; see PackColor
};
std::uint32_t PackColor(const Color& color);

// How the following shapes are drawn.
struct Material {
  bool additive = false, grey = false;
  MaskUse mask = MaskUse::None;
  bool hole = false;  // the colour wherever the picture is not
  bool operator==(const Material&) const = default;
};

// Several shapes treated as one picture: drawn aside, then put down with these effects. A see-through pet thus shows
// no seams, and an outline runs around the whole of it.
struct GroupEffect {
  float alpha = 1;
  Color flat{0, 0, 0, 0};  // alpha above 0: everything in this one colour
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;  // art pixels
  bool IsPlain() const { return alpha >= 1 && flat.a == 0 && (outlineWidth <= 0 || outline.a == 0); }
};

class DrawList {
 public:
  void SetMaterial(const Material& material);
  // Corners: lower left, upper left, upper right, lower right. uv.min is the picture's upper left corner.
  void Quad(const std::shared_ptr<Texture>& texture, const Vec3 corners[4], const Box2& uv, const Color& color);
  void Mesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices);
  void BeginGroup(const GroupEffect& effect, const Box3& bounds);  // bounds: of all that follows until EndGroup
  void EndGroup();
  void PushClip(const Vec3 corners[4]);  // nested clips cut each other
  void PopClip();

  struct State;  // engine/draw/draw_list.cpp
  DrawList();
  ~DrawList();
  State& state() { return *state_; }

 private:
  std::unique_ptr<State> state_;
};

}  // namespace engine
