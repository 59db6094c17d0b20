#pragma once
// Sprite: one picture out of an atlas, named by its path in content/art ("room/ball", "ui/buttons:home").

#include <memory>
#include <string>

#include "engine/base/asset.h"
#include "engine/base/math.h"

namespace engine {

class Texture;  // engine/draw/texture.h

class Sprite {
 public:
  static std::shared_ptr<const Sprite> Load(const std::string& name);
  std::string name;
  std::shared_ptr<Texture> texture;
  Box2 uv;                  // where it lies in the texture; min is its upper left corner (see texture.h)
  Vec2 size{0, 0};          // in art pixels, as drawn (100 are one unit)
  Vec2 pivot{0.5f, 0.5f};   // the drawing's origin, as part of the size, from the lower left
  Vec4 border{0, 0, 0, 0};  // left, bottom, right, top in art pixels, for nine-slicing
};

}  // namespace engine
