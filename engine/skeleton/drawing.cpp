#include "engine/skeleton/drawing.h"

#include "engine/draw/recording.h"
#include "engine/skeleton/pose.h"

namespace engine {
namespace {

struct Picture {
  const std::shared_ptr<Texture>* texture;
  Box2 uv;
  const Outline* outline;
};
Picture PictureOf(const Skeleton::Pose& pose, int part) {
  if (const auto* replaced = pose.ReplacedPart(part); replaced && replaced->sprite) {
    const Sprite& sprite = *replaced->sprite;
    return {&sprite.texture, sprite.uv, sprite.texture ? sprite.texture->OutlineOf(sprite.uv.min, sprite.uv.max) : nullptr};
  }
  const PictureData& picture = pose.skin->pictures[part];
  return {&pose.skin->textures[picture.page], {picture.uvMin, picture.uvMax}, picture.outline};
}

}  // namespace

void DrawSkeleton(Skeleton& skeleton, DrawList& list, const SkeletonPlace& place, const std::vector<char>* parts) {
  auto& pose = skeleton.pose();
  const auto& shapes = pose.Shapes();
  if (shapes.empty() || place.effect.alpha <= 0) return;
  const bool grouped = !place.effect.IsPlain();
  if (grouped) list.BeginGroup(place.effect, BoundsOf(skeleton, place.matrix, place.pixel));

  // It is flat, so its parts are placed on the screen in the steps of one art pixel.
  DrawList::State& state = list.state();
  const Vec3 origin = state.ToScreen(Vec3(place.matrix[3]));
  const Vec3 right = state.WayOnScreen(Vec3(place.matrix[0]) * place.pixel), up = state.WayOnScreen(Vec3(place.matrix[1]) * place.pixel);
  const std::shared_ptr<Texture>* texture = nullptr;
  for (const auto& shape : shapes) {
    if (parts && !(*parts)[shape.part]) continue;
    const Picture picture = PictureOf(pose, shape.part);
    if (texture && *texture != *picture.texture) state.LayPictures(*texture);
    texture = picture.texture;
    const auto& slot = pose.slots[pose.rig.file.parts[shape.part].slot];
    Color color = place.color * slot.color;
    color.a *= slot.alpha;
    if (color.a <= 0) continue;
    const Vec3 corner = origin + right * shape.corner.x + up * shape.corner.y;
    const Vec3 across = right * shape.right.x + up * shape.right.y, upwards = right * shape.up.x + up * shape.up.y;
    const Vec3 corners[4] = {corner, corner + upwards, corner + upwards + across, corner + across};
    state.AddPicture(corners, picture.uv, picture.outline, state.Premultiplied(color));
  }
  if (texture) state.LayPictures(*texture);
  if (grouped) list.EndGroup();
}

Box3 BoundsOf(Skeleton& skeleton, const Mat4& matrix, float pixel) {
  Box3 box;
  auto& pose = skeleton.pose();
  if (pose.Shapes().empty()) return box;
  const Box2 flat = pose.Bounds();
  for (const Vec2 p : {flat.min, flat.max, Vec2(flat.min.x, flat.max.y), Vec2(flat.max.x, flat.min.y)})
    box.Add(Vec3(matrix * Vec4(p * pixel, 0, 1)));
  return box;
}

}  // namespace engine
