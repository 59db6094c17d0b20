#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/scene/registry.h"
#include "engine/ui/widgets.h"

namespace engine {

REGISTER_COMPONENT(Image).Operation("SetNativeSize", &Image::SetNativeSize);
REGISTER_COMPONENT(CurtainHole);
REGISTER_COMPONENT(RawImage);

namespace {

// The part of a box from `from` to `to` (0..1 of it). Texture rows go down, places go up.
Box2 Part(const Box2& box, Vec2 from, Vec2 to) { return {box.min + box.Size() * from, box.min + box.Size() * to}; }
Box2 PictureOf(const Box2& uv, Vec2 from, Vec2 to) { return Part(uv, {from.x, 1 - to.y}, {to.x, 1 - from.y}); }

Box2 WithAspect(const Box2& area, Vec2 picture) {
  const Vec2 size = area.Size(), ratio = size / glm::max(picture, Vec2(0.001f));
  const Vec2 half = picture * std::min(ratio.x, ratio.y) * 0.5f;
  return {area.Center() - half, area.Center() + half};
}

// A point on the edge of the unit square, `part` of the way round from the middle of the upper side, clockwise. A quarter
// of the way is always a quarter of the picture.
Vec2 OnEdge(float part) {
  const float angle = part * 360 * kDegrees;
  const Vec2 way(std::sin(angle), std::cos(angle));
  return Vec2(0.5f) + way / (2 * std::max(std::abs(way.x), std::abs(way.y)));
}

}  // namespace

Vec2 Image::PreferredSize() const {
  const Sprite* shown = overrideSprite ? overrideSprite.get() : sprite.get();
  return shown ? shown->size : Vec2(0);
}

void Image::SetNativeSize() {
  const Vec2 native = PreferredSize();
  if (native == Vec2(0)) return;
  Area();
  Rectangle& rectangle = *object().Rectangle();
  rectangle.SetAnchors(rectangle.anchorMin, rectangle.anchorMin);
  rectangle.SetSize(native);
}

void Image::Build(DrawList& list) {
  if (grey) list.SetMaterial({.grey = true});
  const Sprite* shown = overrideSprite ? overrideSprite.get() : sprite.get();
  if (!shown) DrawFilled(list, Texture::White(), Area(), {{0, 0}, {1, 1}});
  else if (fill != Fill::Clockwise && shown->border != Vec4(0)) DrawSliced(list, *shown);
  else DrawFilled(list, shown->texture, keepAspect ? WithAspect(Area(), shown->size) : Area(), shown->uv);
  if (grey) list.SetMaterial({});
}

// The part of the element, 0..1 each way, that its picture fills.
Box2 Image::FilledPart() const {
  const float part = Clamp01(fillAmount);
  Vec2 from(0), to(1);
  switch (fill) {
    case Fill::LeftToRight: to.x = part; break;
    case Fill::RightToLeft: from.x = 1 - part; break;
    case Fill::BottomToTop: to.y = part; break;
    case Fill::TopToBottom: from.y = 1 - part; break;
    case Fill::Clockwise:
    case Fill::None: break;
  }
  return {from, to};
}

void Image::DrawFilled(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& area, const Box2& uv) {
  const float part = Clamp01(fillAmount);
  if (fill == Fill::Clockwise && part < 1) return DrawSector(list, texture, area, uv, part);
  const auto [from, to] = FilledPart();
  if (from.x < to.x && from.y < to.y) Quad(list, texture, Part(area, from, to), PictureOf(uv, from, to), ShownColor());
}

void Image::DrawSector(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& area, const Box2& uv, float part) {
  Vertex fan[7];
  std::uint16_t corners[15];
  int count = 0;
  const std::uint32_t tint = PackColor(ShownColor());
  const auto add = [&](Vec2 at) {
    const Vec2 place = area.min + area.Size() * at;
    fan[count++] = {object().ToWorld({place, 0}), uv.min + uv.Size() * Vec2(at.x, 1 - at.y), tint};
  };
  add({0.5f, 0.5f});
  add(OnEdge(0));
  for (float corner = 0.125f; corner < part; corner += 0.25f) add(OnEdge(corner));
  add(OnEdge(part));
  int used = 0;
  for (int i = 1; i + 1 < count; ++i)
    for (int corner : {0, i, i + 1}) corners[used++] = static_cast<std::uint16_t>(corner);
  list.Mesh(texture, {fan, static_cast<std::size_t>(count)}, {corners, static_cast<std::size_t>(used)});
}

// The corners keep their size, the sides stretch one way, the middle both. A bar that is filled by a part is drawn shorter, so
// its end stays round.
void Image::DrawSliced(DrawList& list, const Sprite& shown) {
  const Box2 filled = FilledPart(), area = Part(Area(), filled.min, filled.max);
  const Vec2 size = area.Size(), low(shown.border.x, shown.border.y), high(shown.border.z, shown.border.w);
  const Vec2 both = glm::max(low + high, Vec2(0.001f));
  const float shrink = std::min({1.0f, size.x / both.x, size.y / both.y});  // too small for its own corners
  const Vec2 places[4] = {area.min, area.min + low * shrink, area.max - high * shrink, area.max};
  const Vec2 parts[4] = {{0, 0}, low / shown.size, Vec2(1) - high / shown.size, {1, 1}};
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x) {
      const Box2 where{{places[x].x, places[y].y}, {places[x + 1].x, places[y + 1].y}};
      if (where.Size().x <= 0 || where.Size().y <= 0) continue;
      Quad(list, shown.texture, where, PictureOf(shown.uv, {parts[x].x, parts[y].y}, {parts[x + 1].x, parts[y + 1].y}), ShownColor());
    }
}

// The picture lets see through where it is; plain pieces to its sides cover the rest of the window.
void CurtainHole::Build(DrawList& list) {
  const Box2 area = Area();
  const Vec2 window = Screen::Size();
  const auto corners = object().Rectangle()->WorldCorners();
  const Vec2 low = glm::clamp(Vec2(corners[0]), Vec2(0), window), high = glm::clamp(Vec2(corners[2]), Vec2(0), window);
  const auto cover = [&](Vec2 min, Vec2 max) {
    const Vec3 piece[4] = {{min, 0}, {min.x, max.y, 0}, {max, 0}, {max.x, min.y, 0}};
    list.Quad(Texture::White(), piece, {{0, 0}, {1, 1}}, ShownColor());
  };
  cover({0, 0}, {low.x, window.y});
  cover({high.x, 0}, window);
  cover({low.x, 0}, {high.x, low.y});
  cover({low.x, high.y}, {high.x, window.y});
  if (!sprite) return;
  list.SetMaterial({.hole = true});
  Quad(list, sprite->texture, area, sprite->uv, ShownColor());
  list.SetMaterial({});
}

void RawImage::Build(DrawList& list) {
  if (texture) Quad(list, texture, Area(), uv, ShownColor());
}

}  // namespace engine
