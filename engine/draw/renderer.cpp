/*
 * Turns a sprite with its size, pivot, flips and borders into textured quads placed in the world.
 * Bounds and Draw both start from the same rectangle in the object's space and mirror it the same
 * way, so a change to one must be made in the other. Draw hands its quads to a DrawList, inside a
 * group when there is an outline.
 */
#include "engine/draw/renderer.h"

#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/frame.h"
#include "engine/draw/order.h"
#include "engine/scene/registry.h"

namespace engine {
namespace {

// The drawn rectangle in the object's own space, before mirroring.
Box2 RectangleOf(const SpriteRenderer& renderer, const Sprite& sprite) {
  // Each axis falls back on its own: with only x set, y still comes from the picture.
  const Vec2 size{renderer.size.x > 0 ? renderer.size.x : sprite.size.x / kPixelsPerUnit,
                  renderer.size.y > 0 ? renderer.size.y : sprite.size.y / kPixelsPerUnit};
  return {-sprite.pivot * size, (1.0f - sprite.pivot) * size};
}

// Four lines along one axis, where the picture and its place are cut into a border, a middle and another border.
struct Lines {
  float at[4], uv[4];
};
Lines NineSliceLines(float from, float to, float uvFrom, float uvTo, float pixels, float border0, float border1) {
  const float length = to - from, borders = (border0 + border1) / kPixelsPerUnit;
  // Borders of 30 and 10 pixels on a length of 0.2 units need 0.4, so fit is 0.5: they take 0.15
  // and 0.05, and the middle shrinks to nothing. The texture coordinates keep the full borders.
  const float fit = borders > length ? length / borders : 1;  // too small for its borders: they shrink
  const float uvPerPixel = (uvTo - uvFrom) / pixels;
  return {{from, from + border0 / kPixelsPerUnit * fit, to - border1 / kPixelsPerUnit * fit, to},
          {uvFrom, uvFrom + border0 * uvPerPixel, uvTo - border1 * uvPerPixel, uvTo}};
}

}  // namespace

bool Renderer::IsOnScreen() const {
  const Camera* camera = Camera::Main();
  return camera && IsRunning() && Sight{.toClip = camera->Projection() * camera->View()}.Sees(Bounds());
}

Box3 SpriteRenderer::Bounds() const {
  Box3 bounds;
  if (!sprite) return bounds;
  const Box2 box = RectangleOf(*this, *sprite);
  // Mirrors about the pivot, not the middle: a box from 0 to 2 flips to -2 to 0.
  const Vec2 mirror{flipX ? -1 : 1, flipY ? -1 : 1};
  for (const Vec2 corner : {box.min, Vec2(box.min.x, box.max.y), box.max, Vec2(box.max.x, box.min.y)})
    bounds.Add(object().ToWorld(Vec3(corner * mirror, 0)));
  return bounds;
}

void SpriteRenderer::Draw(DrawList& list) {
  // Leaves before the group is opened, so each BeginGroup below meets its EndGroup.
  if (!sprite || color.a <= 0) return;
  const Sprite& s = *sprite;
  const bool hasOutline = outlineWidth > 0 && outlineColor.a > 0;
  if (hasOutline) list.BeginGroup({1, {0, 0, 0, 0}, outlineColor, outlineWidth}, Bounds());
  list.SetMaterial({.grey = grey, .mask = mask});

  const Mat4& world = object().WorldMatrix();
  const Vec2 mirror{flipX ? -1 : 1, flipY ? -1 : 1};
  const auto quad = [&](const Box2& box, const Box2& uv) {
    const auto at = [&](float x, float y) { return Vec3(world * Vec4(x * mirror.x, y * mirror.y, 0, 1)); };
    const Vec3 corners[4] = {at(box.min.x, box.min.y), at(box.min.x, box.max.y), at(box.max.x, box.max.y),
                             at(box.max.x, box.min.y)};
    list.Quad(s.texture, corners, uv, color);
  };
  const Box2 box = RectangleOf(*this, s);
  const bool isSliced = s.border != Vec4(0) && (size.x > 0 || size.y > 0);
  if (!isSliced) {
    quad(box, s.uv);
  } else {
    const Lines x = NineSliceLines(box.min.x, box.max.x, s.uv.min.x, s.uv.max.x, s.size.x, s.border.x, s.border.z);
    // v grows downwards while y grows upwards, so it runs from max to min and the step per pixel
    // is negative.
    const Lines y = NineSliceLines(box.min.y, box.max.y, s.uv.max.y, s.uv.min.y, s.size.y, s.border.y, s.border.w);
    // A border of 0 makes two lines coincide; such empty cells are skipped.
    for (int row = 0; row < 3; ++row)
      for (int column = 0; column < 3; ++column)
        if (x.at[column] < x.at[column + 1] && y.at[row] < y.at[row + 1])
          quad({{x.at[column], y.at[row]}, {x.at[column + 1], y.at[row + 1]}},
               {{x.uv[column], y.uv[row + 1]}, {x.uv[column + 1], y.uv[row]}});
  }
  if (hasOutline) list.EndGroup();
}

REGISTER_COMPONENT(SpriteRenderer);
REGISTER_COMPONENT(SortingGroup);
REGISTER_COMPONENT(PictureGroup);
REGISTER_COMPONENT(SpriteMask);

}  // namespace engine
