/*
 * Finds an element's area, and turns a rectangle on its own plane into four world corners for
 * DrawList::Quad.
 */
#include "engine/draw/graphic.h"

#include "engine/draw/draw_list.h"
#include "engine/scene/object.h"

namespace engine {

Box2 Graphic::Area() const { return Rectangle::Of(object()).Local(); }

void Graphic::Quad(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& where, const Box2& uv, const Color& tint) const {
  const Mat4& world = object().WorldMatrix();
  // The first two matrix columns are the element's axes in the world, so rotation and scale carry
  // over.
  const Vec3 corner(world * Vec4(where.min, 0, 1)), right(world[0] * where.Size().x), up(world[1] * where.Size().y);
  const Vec3 corners[4] = {corner, corner + up, corner + up + right, corner + right};
  list.Quad(texture, corners, uv, tint);
}

}  // namespace engine
