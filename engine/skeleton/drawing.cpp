/*
 * Draws a posed skeleton part by part, in the order of the pose's shapes. Each part gets its
 * picture from a replacing sprite or from the skin; unbent ones go in as one piece, bent ones as a
 * grid of small pieces. Pictures gather in the draw list's state and are laid whenever the texture
 * changes and once more at the end. BoundsOf gives the box that a group effect needs.
 */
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
  // A replacement counts only once it has a sprite; until then the skin's own picture is shown.
  if (const auto* replaced = pose.ReplacedPart(part); replaced && replaced->sprite) {
    const Sprite& sprite = *replaced->sprite;
    return {&sprite.texture, sprite.uv, sprite.texture ? sprite.texture->OutlineOf(sprite.uv.min, sprite.uv.max) : nullptr};
  }
  const PictureData& picture = pose.skin->pictures[part];
  // The page serves as an index, so only parts that have a picture in this skin may come here. The
  // result points into the skin and must not outlive it.
  return {&pose.skin->textures[picture.page], {picture.uvMin, picture.uvMax}, picture.outline};
}

// A bent picture is laid in small pieces. Where two of them overlap, only one is: soft edges laid twice look frayed.
template <typename Place>
void AddBent(const Skeleton::Pose& pose, int part, const Box2& uv, const Place& onScreen, DrawList::State& state, std::uint32_t color) {
  constexpr float kPiece = 6;
  const PictureData& picture = pose.skin->pictures[part];
  // Rounded up, so no piece is larger than 6 art pixels: a picture of 20 by 13 gets 4 columns and
  // 3 rows.
  const int columns = static_cast<int>(std::ceil(picture.size.x / kPiece)), rows = static_cast<int>(std::ceil(picture.size.y / kPiece));
  const auto at = [&](int column, int row) { return Vec2(column, row) / Vec2(columns, rows); };
  const auto edge = [&](int row) {
    std::vector<Vec3> places;
    for (int column = 0; column <= columns; ++column)
      places.push_back(onScreen(pose.Bent(part, picture.corner + at(column, row) * picture.size)));
    return places;
  };
  // The upper edge of one row becomes the lower edge of the next, so each point is bent once and
  // neighbours meet without a gap.
  std::vector<Vec3> lower = edge(0);
  for (int row = 0; row < rows; ++row) {
    std::vector<Vec3> upper = edge(row + 1);
    for (int column = 0; column < columns; ++column) {
      const Vec2 low = at(column, row), high = at(column + 1, row + 1);
      const auto isCovered = [&](float x, float y) { return pose.IsCovered(part, picture.corner + Vec2(x, y) * picture.size); };
      // A piece is left out only if all four of its corners are covered; one that is partly
      // covered is still drawn.
      if (isCovered(low.x, low.y) && isCovered(low.x, high.y) && isCovered(high.x, low.y) && isCovered(high.x, high.y)) continue;
      const Vec3 corners[4] = {lower[column], upper[column], upper[column + 1], lower[column + 1]};
      // Texture rows count downwards while the drawing counts up, hence the `1 -`: in a picture of
      // four rows, the lowest takes the last quarter of the uv's height.
      state.AddPicture(corners, {glm::mix(uv.min, uv.max, Vec2(low.x, 1 - high.y)), glm::mix(uv.min, uv.max, Vec2(high.x, 1 - low.y))},
                       nullptr, color);
    }
    lower = std::move(upper);
  }
}

}  // namespace

void DrawSkeleton(Skeleton& skeleton, DrawList& list, const SkeletonPlace& place, const std::vector<char>* parts) {
  auto& pose = skeleton.pose();
  const auto& shapes = pose.Shapes();
  if (shapes.empty() || place.effect.alpha <= 0) return;
  const bool grouped = !place.effect.IsPlain();
  // The same flag closes the group below, so nothing in between may return early.
  if (grouped) list.BeginGroup(place.effect, BoundsOf(skeleton, place.matrix, place.pixel));

  // It is flat, so its parts are placed on the screen in the steps of one art pixel.
  DrawList::State& state = list.state();
  const Vec3 origin = state.ToScreen(Vec3(place.matrix[3]));
  const Vec3 right = state.WayOnScreen(Vec3(place.matrix[0]) * place.pixel), up = state.WayOnScreen(Vec3(place.matrix[1]) * place.pixel);
  const std::shared_ptr<Texture>* texture = nullptr;
  for (const auto& shape : shapes) {
    if (parts && !(*parts)[shape.part]) continue;
    const Picture picture = PictureOf(pose, shape.part);
    // What has gathered belongs to the former texture and must be laid before pictures of another
    // one come in. The textures themselves are compared, not the places that hold them, so two
    // holders of one texture don't break the run.
    if (texture && *texture != *picture.texture) state.LayPictures(*texture);
    texture = picture.texture;
    const auto& slot = pose.slots[pose.rig.file.parts[shape.part].slot];
    Color color = place.color * slot.color;
    color.a *= slot.alpha;
    if (color.a <= 0) continue;
    if (pose.IsBent(shape.part)) {
      const auto onScreen = [&](Vec2 p) { return origin + right * p.x + up * p.y; };
      AddBent(pose, shape.part, picture.uv, onScreen, state, state.Premultiplied(color));
      continue;
    }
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
  // All four corners are needed because the matrix may turn the box: of a square turned by 45
  // degrees, two opposite corners alone could span a mere line.
  for (const Vec2 p : {flat.min, flat.max, Vec2(flat.min.x, flat.max.y), Vec2(flat.max.x, flat.min.y)})
    box.Add(Vec3(matrix * Vec4(p * pixel, 0, 1)));
  return box;
}

}  // namespace engine
