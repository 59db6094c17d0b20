/*
 * Paints four sides around the object's rectangle and then the picture inside it, so that
 * rectangle and picture together form the hole.
 */
#include "engine/ui/screen_hole.h"

#include "engine/draw/recording.h"
#include "engine/scene/registry.h"

namespace engine {

void ScreenHole::Build(DrawList& list) {
  const std::array<Vec3, 4> hole = object().Rectangle()->WorldCorners();
  const Vec3 middle = (hole[0] + hole[2]) * 0.5f;
  // For a size of 1920 by 1080 this is 15360 to each side of the middle.
  const float far = 8 * std::max(list.state().size.x, list.state().size.y);  // beyond the screen wherever the hole is
  std::array<Vec3, 4> outer;
  for (int i = 0; i < 4; ++i) outer[std::size_t(i)] = middle + object().Rotation() * Vec3(i < 2 ? -far : far, i == 0 || i == 3 ? -far : far, 0);

  list.SetMaterial({});
  // Each side joins an outer edge to the matching hole edge, so both arrays need the same corner
  // order.
  for (std::size_t i = 0; i < 4; ++i) {
    const std::size_t next = (i + 1) % 4;
    const Vec3 side[4] = {outer[i], outer[next], hole[next], hole[i]};
    list.Quad(nullptr, side, {{0, 0}, {1, 1}}, ShownColor());
  }
  const Sprite* shape = overrideSprite ? overrideSprite.get() : sprite.get();
  if (!shape) return;
  list.state().look = Look::Hole;
  list.Quad(shape->texture, hole.data(), shape->uv, ShownColor());
  list.SetMaterial({});
}

REGISTER_COMPONENT(ScreenHole);

}  // namespace engine
