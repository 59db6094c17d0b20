#include "engine/skeleton/drawing.h"

#include "engine/skeleton/pose.h"

namespace engine {
namespace {

// Two triangles for each shape; as many as any skeleton has needed so far.
std::span<const std::uint16_t> Triangles(std::size_t shapes) {
  static std::vector<std::uint16_t> indices;
  for (std::size_t i = indices.size() / 6; i < shapes; ++i)
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<std::uint16_t>(4 * i + corner));
  return {indices.data(), shapes * 6};
}

struct Picture {
  const std::shared_ptr<Texture>* texture;
  Vec2 uvMin, uvMax;  // upper left and lower right
};
Picture PictureOf(const Skeleton::Pose& pose, int part) {
  if (const auto* replaced = pose.ReplacedPart(part); replaced && replaced->sprite)
    return {&replaced->sprite->texture, replaced->sprite->uv.min, replaced->sprite->uv.max};
  const PictureData& picture = pose.skin->pictures[part];
  return {&pose.skin->textures[picture.page], picture.uvMin, picture.uvMax};
}

}  // namespace

void DrawSkeleton(Skeleton& skeleton, DrawList& list, const SkeletonPlace& place, const std::vector<char>* parts) {
  auto& pose = skeleton.pose();
  const auto& shapes = pose.Shapes();
  if (shapes.empty() || place.effect.alpha <= 0) return;
  const bool grouped = !place.effect.IsPlain();
  if (grouped) list.BeginGroup(place.effect, BoundsOf(skeleton, place.matrix, place.pixel));

  const Vec3 right = Vec3(place.matrix[0]) * place.pixel, up = Vec3(place.matrix[1]) * place.pixel;
  const Vec3 origin = Vec3(place.matrix[3]);
  static std::vector<Vertex> vertices;
  vertices.clear();
  const std::shared_ptr<Texture>* texture = nullptr;
  const auto flush = [&] {
    if (!vertices.empty()) list.Mesh(*texture, vertices, Triangles(vertices.size() / 4));
    vertices.clear();
  };
  for (const auto& shape : shapes) {
    if (parts && !(*parts)[shape.part]) continue;
    const Picture picture = PictureOf(pose, shape.part);
    if (texture && *texture != *picture.texture) flush();
    texture = picture.texture;
    const auto& slot = pose.slots[pose.rig.file.parts[shape.part].slot];
    Color color = place.color * slot.color;
    color.a *= slot.alpha;
    const std::uint32_t packed = PackColor(color);
    const Vec3 corner = origin + right * shape.corner.x + up * shape.corner.y;
    const Vec3 across = right * shape.right.x + up * shape.right.y, upwards = right * shape.up.x + up * shape.up.y;
    vertices.push_back({corner, {picture.uvMin.x, picture.uvMax.y}, packed});
    vertices.push_back({corner + upwards, picture.uvMin, packed});
    vertices.push_back({corner + upwards + across, {picture.uvMax.x, picture.uvMin.y}, packed});
    vertices.push_back({corner + across, picture.uvMax, packed});
  }
  flush();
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
