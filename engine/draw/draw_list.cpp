/*
 * Turns quads and meshes into triangles in screen pixels, cuts them to the view and its clips, and
 * gathers them into draw commands that are shared where overlap allows. State::Begin starts a
 * frame and SetView a view; shapes then run through Lay, which measures them, tests what is seen,
 * cuts if needed, picks a command and appends to the shared vertex and index buffers. Places stay
 * homogeneous, with w in z, so that corners behind the camera can still be cut. Masks and groups
 * put barriers between commands, and later shapes can't join a command before a barrier.
 */
#include "engine/draw/draw_list.h"

#include <array>
#include <cassert>

#include "engine/draw/recording.h"

namespace engine {
namespace {

// Adding 0.5 rounds to the nearest step: 0.5 gives 127.5 + 0.5, so 128.
std::uint32_t Byte(float value) { return std::uint32_t(Clamp01(value) * 255.0f + 0.5f); }

// Mixes the four bytes one by one. With part from 0 to 1 a result lies between its two inputs, so
// no byte spills into its neighbour.
std::uint32_t LerpColor(std::uint32_t from, std::uint32_t to, float part) {
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const float a = float(from >> shift & 255u), b = float(to >> shift & 255u);
    mixed |= std::uint32_t(a + (b - a) * part + 0.5f) << shift;
  }
  return mixed;
}

// A place is linear in the world position as long as it isn't divided by w, so this plain mix
// gives the right uv in perspective too.
ScreenVertex Between(const ScreenVertex& a, const ScreenVertex& b, float part) {
  return {Lerp(a.place, b.place, part), Lerp(a.uv, b.uv, part), LerpColor(a.color, b.color, part)};
}

constexpr int kSquare = 32;    // pixels along a side, of the squares that know what was drawn in them last
constexpr int kLookBack = 48;  // commands that a shape may join
constexpr int kRectangle[] = {0, 1, 2, 0, 2, 3};

// Boxes that don't meet give one whose min lies beyond its max; IsNothing catches that.
Box2 Overlap(const Box2& a, const Box2& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }
// Things that have just shrunk to nothing keep a size by rounding.
bool IsNothing(const Box2& box) { return !(box.min.x + 0.01f < box.max.x && box.min.y + 0.01f < box.max.y); }

}  // namespace

std::uint32_t PackColor(const Color& c) { return Byte(c.a) << 24 | Byte(c.b) << 16 | Byte(c.g) << 8 | Byte(c.r); }

DrawList::DrawList() : state_(std::make_unique<State>()) {}
DrawList::~DrawList() = default;

void DrawList::SetMaterial(const Material& material) {
  state_->additive = material.additive;
  // The sum is cast straight to Look, so the order of the values in Look and MaskUse must fit it:
  // grey adds 1, the mask use adds twice its own value. A hole overrides both.
  state_->look = material.hole ? Look::Hole : Look(int(material.grey) + 2 * int(material.mask));
}
void DrawList::Quad(const std::shared_ptr<Texture>& texture, const Vec3 corners[4], const Box2& uv, const Color& color) {
  state_->AddQuad(texture, corners, uv, state_->Premultiplied(color));
}
void DrawList::Mesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> indices) {
  state_->AddMesh(texture, vertices, indices);
}
void DrawList::BeginGroup(const GroupEffect& effect, const Box3& bounds) { state_->BeginGroup(effect, bounds); }
void DrawList::EndGroup() { state_->EndGroup(); }
void DrawList::PushClip(const Vec3 corners[4]) { state_->PushClip(corners); }
void DrawList::PopClip() { state_->PopClip(); }

// --- view ----------------------------------------------------------------------------------------

void DrawList::State::Begin(Vec2 newSize) {
  size = newSize;
  vertices.clear(), indices.clear(), commands.clear(), runs.clear();
  vertices.reserve(1 << 15);  // a full place has as many; to grow there by and by would be felt in its first frame
  barrier_ = 0;
  // Holds for each square the last command that drew there, -1 for none. The extra column and row
  // take boxes clamped to the far border: at a width of 1920, x = 1920 falls in column 60 of 0 to
  // 60.
  lastIn_.assign(std::size_t(int(size.x) / kSquare + 1) * (int(size.y) / kSquare + 1), -1);
  SetView(Mat4(1), 1, 0);
}

void DrawList::State::Clear(const Color& color) { AddBarrier({.kind = DrawCommand::Clear, .color = color}); }

void DrawList::State::SetView(const Mat4& toClip, float artPixel, float nearPlane) {
  const Mat4 rows = glm::transpose(toClip);
  toW_ = rows[3];
  // Goes from clip space to pixels without dividing: clip x = -w gives 0, and x = w gives size.x *
  // w.
  toX_ = (rows[0] + rows[3]) * (size.x / 2);
  toY_ = (rows[1] + rows[3]) * (size.y / 2);
  artPixel_ = artPixel;
  pixelsPerUnit_ = glm::length(Vec3(rows[1])) * size.y / 2;
  right = glm::normalize(Vec3(rows[0])), up = glm::normalize(Vec3(rows[1]));
  region_ = {{0, 0}, size};
  // Clips and groups end with the view, so each pair must be closed before the next SetView.
  cuts_.clear(), clips_.clear(), groups_.clear();
  // Pushed before any clip, because EndGroup looks for the near plane in the first cut. It keeps
  // what has w of at least nearPlane.
  if (nearPlane > 0) cuts_.push_back({{0, 0, 1}, nearPlane});
  mask_ = Mask::None;
  look = Look::Plain, additive = false;
}

// Gives x and y in pixels times w, and w itself in z. Divide by z for pixels, after making sure
// that it is above 0.
Vec3 DrawList::State::ToScreen(const Vec3& position) const {
  const Vec4 p(position, 1);
  return {glm::dot(toX_, p), glm::dot(toY_, p), glm::dot(toW_, p)};
}

// Leaves out the translation, so ToScreen(p + way) equals ToScreen(p) + WayOnScreen(way).
Vec3 DrawList::State::WayOnScreen(const Vec3& way) const {
  return {glm::dot(Vec3(toX_), way), glm::dot(Vec3(toY_), way), glm::dot(Vec3(toW_), way)};
}

float DrawList::State::PixelsPerUnit(const Vec3& position) const { return pixelsPerUnit_ / std::max(1e-3f, ToScreen(position).z); }

// The corners must form a convex quad: if it holds the four outermost pixels, it then holds all
// that lies between them.
bool DrawList::State::IsFilledBy(const Vec3 corners[4]) const {
  Vec2 at[4];
  for (int i = 0; i < 4; ++i) {
    const Vec3 p = ToScreen(corners[i]);
    if (p.z <= 0) return false;
    at[i] = Vec2(p) / p.z;
  }
  const auto side = [](Vec2 from, Vec2 to, Vec2 p) { return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x); };
  // The sign tells which way round the corners run, so mirrored quads pass as well. A quad seen
  // edge-on gives 0 and fails every test below.
  const float turn = side(at[0], at[1], at[2]);
  // The middles of the outermost pixels.
  for (const Vec2 p : {Vec2(0.5f), Vec2(0.5f, size.y - 0.5f), size - 0.5f, Vec2(size.x - 0.5f, 0.5f)})
    for (int i = 0; i < 4; ++i)
      if (side(at[i], at[(i + 1) % 4], p) * turn <= 0) return false;
  return true;
}

Box2 DrawList::State::ScreenBox(const Box3& bounds, float margin) const {
  const Box2 seen{region_.min - margin, region_.max + margin};
  Box2 box{Vec2(kInfinity), Vec2(-kInfinity)};
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 at = ToScreen(
        {corner & 1 ? bounds.max.x : bounds.min.x, corner & 2 ? bounds.max.y : bounds.min.y, corner & 4 ? bounds.max.z : bounds.min.z});
    // A corner beside or behind the camera has no usable pixel position, so the whole region with
    // its margin is taken.
    if (at.z < 1e-3f) return seen;
    box.min = glm::min(box.min, Vec2(at) / at.z), box.max = glm::max(box.max, Vec2(at) / at.z);
  }
  box = Overlap({box.min - margin, box.max + margin}, seen);
  // Rounded outwards to whole pixels: 10.3 to 20.2 becomes 10 to 21.
  return {glm::floor(box.min), glm::ceil(box.max)};
}

// --- shapes --------------------------------------------------------------------------------------

std::uint32_t DrawList::State::Premultiplied(const Color& color) const {
  const float a = Clamp01(color.a);
  // Half transparent {1, 0.5, 0, 0.5} becomes the bytes 128, 64, 0, 128; when additive the last
  // one is 0.
  return PackColor({color.r * a, color.g * a, color.b * a, additive ? 0 : a});
}

// Does for the packed colours of a mesh what Premultiplied does for a Color. Adding 127 before the
// division rounds: 200 at alpha 128 gives (25600 + 127) / 255 = 100.
std::uint32_t DrawList::State::Tint(std::uint32_t color) const {
  const std::uint32_t alpha = color >> 24;
  std::uint32_t out = additive ? 0 : alpha << 24;  // light is added when the picture below loses nothing to it
  if (alpha == 255) return out | (color & 0xffffffu);
  for (int shift = 0; shift < 24; shift += 8) out |= ((color >> shift & 255u) * alpha + 127) / 255 << shift;
  return out;
}

void DrawList::State::AddBarrier(DrawCommand command) {
  commands.push_back(std::move(command));
  // lastIn_ needs no reset: its entries all lie below the new barrier, and CommandFor takes the
  // larger of the two.
  barrier_ = int(commands.size());
}

// `from` itself may be joined, since triangles added later to a command are drawn over its earlier
// ones. Gives -1 when nothing suitable is near enough to the end.
int DrawList::State::FindCommand(const std::shared_ptr<Texture>& texture, Look wanted, int from) const {
  // The first that will do, so that more of them are left to what lies over it.
  for (int i = std::max(from, int(commands.size()) - kLookBack); i < int(commands.size()); ++i)
    if (commands[std::size_t(i)].look == wanted && commands[std::size_t(i)].texture == texture) return i;
  return -1;
}

int DrawList::State::CommandFor(const std::shared_ptr<Texture>& texture, const Box2& box) {
  Look wanted = look;
  const bool isInside = look == Look::Inside || look == Look::GreyInside, isOutside = look == Look::Outside || look == Look::GreyOutside;
  if (mask_ != Mask::Drawn && (isInside || isOutside)) {
    // Without a mask on screen nothing is inside and all is outside; with Mask::Everywhere it is
    // the other way round. The shape is thus either dropped or drawn without a mask look, which
    // lets it share commands with unmasked shapes.
    if (isInside == (mask_ == Mask::None)) return -1;
    wanted = look == Look::Inside || look == Look::Outside ? Look::Plain : Look::Grey;
  }

  // Parts off the screen are clamped to the border squares. A box from (40, 10) to (100, 50) takes
  // columns 1 to 3 and rows 0 to 1.
  const glm::ivec2 from = glm::clamp(box.min, Vec2(0), size) / float(kSquare), to = glm::clamp(box.max, Vec2(0), size) / float(kSquare);
  const int columns = int(size.x) / kSquare + 1;
  int under = barrier_;
  for (int y = from.y; y <= to.y; ++y)
    for (int x = from.x; x <= to.x; ++x) under = std::max(under, lastIn_[std::size_t(y * columns + x)]);

  // Say command 0 has texture A and command 1, elsewhere, texture B. A new shape with A that
  // touches only squares of command 0 has `under` 0 and joins it; if it touches squares of command
  // 1 as well, `under` is 1 and it needs command 2.
  int command = FindCommand(texture, wanted, under);
  if (command < 0) {
    command = int(commands.size());
    commands.push_back({.look = wanted, .texture = texture});
  }
  // The command is never earlier than `under`, so no entry moves back.
  for (int y = from.y; y <= to.y; ++y)
    for (int x = from.x; x <= to.x; ++x) lastIn_[std::size_t(y * columns + x)] = command;
  return command;
}

// The last `count` indices belong to this command.
void DrawList::State::AddIndices(int command, int count) {
  // Indices lie in order of arrival, so a command that is joined later has several runs. Six
  // indices each for commands 0, 1, 0 make three runs, starting at 0, 6 and 12, and command 0
  // counts 12.
  commands[std::size_t(command)].count += count;
  if (!runs.empty() && runs.back().command == command) runs.back().count += count;
  else runs.push_back({command, int(indices.size()) - count, count});
}

DrawList::State::Extent DrawList::State::ExtentOf(std::span<const ScreenVertex> shape) {
  Extent extent{{Vec2(kInfinity), Vec2(-kInfinity)}, kInfinity};
  for (const ScreenVertex& corner : shape) {
    const Vec3& p = corner.place;
    // The bound on w only keeps the division finite. When `nearest` is not above 0 the box can't
    // be relied on.
    const Vec2 at = Vec2(p) / std::max(1e-3f, p.z);
    extent.box.min = glm::min(extent.box.min, at), extent.box.max = glm::max(extent.box.max, at);
    extent.nearest = std::min(extent.nearest, p.z);
  }
  return extent;
}

DrawList::State::Seen DrawList::State::HowMuchIsSeen(std::span<const ScreenVertex> shape, const Extent& extent) const {
  // Points behind the camera have their sides swapped and tell nothing.
  if (extent.nearest > 0 && IsNothing(Overlap(extent.box, region_))) return Seen::No;
  Seen seen = Seen::Fully;
  for (const Edge& edge : cuts_) {
    std::size_t out = 0;
    for (const ScreenVertex& corner : shape) out += glm::dot(edge.normal, corner.place) < edge.least;
    // With all corners beyond the same edge no triangle can reach in. Corners beyond different
    // edges count as Partly, even if Cut then leaves nothing.
    if (out == shape.size()) return Seen::No;
    if (out > 0) seen = Seen::Partly;
  }
  return seen;
}

// What the cuts leave of a triangle joins `left_`.
void DrawList::State::Cut(const ScreenVertex triangle[3]) {
  // What one edge leaves is the input of the next. The polygon stays convex throughout, as the fan
  // at the end requires; it may also become empty, and the loops then do nothing.
  cutFrom_.assign(triangle, triangle + 3);
  for (const Edge& edge : cuts_) {
    cutTo_.clear();
    for (std::size_t i = 0; i < cutFrom_.size(); ++i) {
      const ScreenVertex &a = cutFrom_[i], &b = cutFrom_[(i + 1) % cutFrom_.size()];
      const float inA = glm::dot(edge.normal, a.place) - edge.least, inB = glm::dot(edge.normal, b.place) - edge.least;
      if (inA >= 0) cutTo_.push_back(a);
      // The signs differ here, so the divisor can't be 0. With inA = 3 and inB = -1 the crossing
      // lies at 3 / 4 of the way from a to b.
      if ((inA >= 0) != (inB >= 0)) cutTo_.push_back(Between(a, b, inA / (inA - inB)));
    }
    std::swap(cutFrom_, cutTo_);
  }
  const int first = int(left_.shape.size()), count = int(cutFrom_.size());
  left_.shape.insert(left_.shape.end(), cutFrom_.begin(), cutFrom_.end());
  // A fan around the first corner: five corners starting at 10 give (10, 11, 12), (10, 12, 13) and
  // (10, 13, 14). Fewer than three give none.
  for (int i = 2; i < count; ++i) left_.triangles.insert(left_.triangles.end(), {first, first + i - 1, first + i});
}

// v grows downwards in the picture while the corners begin at the lower left, so the lower two
// take uv.max.y.
static std::array<ScreenVertex, 4> RectangleOf(const Vec3 corners[4], const Box2& uv, std::uint32_t color) {
  return {{{corners[0], {uv.min.x, uv.max.y}, color},
           {corners[1], uv.min, color},
           {corners[2], {uv.max.x, uv.min.y}, color},
           {corners[3], uv.max, color}}};
}

void DrawList::State::AddQuad(const std::shared_ptr<Texture>& texture, const Vec3 corners[4], const Box2& uv, std::uint32_t premultiplied) {
  // A colour of all zeros changes nothing in the picture. Mask shapes carry their alpha cutoff in
  // the colour, so there 0 has a meaning and must pass.
  if (premultiplied == 0 && look != Look::MaskShape) return;
  const Vec3 onScreen[4] = {ToScreen(corners[0]), ToScreen(corners[1]), ToScreen(corners[2]), ToScreen(corners[3])};
  // A hole is coloured where the picture is not, so it needs the full rectangle and not the
  // outline.
  const Outline* outline = texture && look != Look::Hole ? texture->OutlineOf(uv.min, uv.max) : nullptr;
  if (!outline) return Lay(texture, RectangleOf(onScreen, uv, premultiplied), kRectangle);
  AddPicture(onScreen, uv, outline, premultiplied);
  LayPictures(texture);
}

// Gathers one picture for LayPictures. Several may be gathered if they share a texture, and
// `first` shifts the indices past those already there. The corners must have been through
// ToScreen.
void DrawList::State::AddPicture(const Vec3 corners[4], const Box2& uv, const Outline* outline, std::uint32_t premultiplied) {
  const int first = int(pictures_.shape.size());
  if (!outline) {
    const auto rectangle = RectangleOf(corners, uv, premultiplied);
    pictures_.shape.insert(pictures_.shape.end(), rectangle.begin(), rectangle.end());
    for (const int corner : kRectangle) pictures_.triangles.push_back(first + corner);
    return;
  }
  // Weighted so that corners at the picture's border lie exactly on it: pictures side by side show no gap.
  for (const Vec2 at : outline->corners) {
    // `at` runs from 0 to 1 from the lower left corner. (0.25, 0.5) weighs the corners 0.375,
    // 0.375, 0.125 and 0.125; at x = 0 the two right ones weigh exactly 0.
    const Vec2 rest = Vec2(1) - at;
    const Vec3 place = corners[0] * (rest.x * rest.y) + corners[1] * (rest.x * at.y) + corners[2] * (at.x * at.y) + corners[3] * (at.x * rest.y);
    pictures_.shape.push_back({place, {uv.min.x * rest.x + uv.max.x * at.x, uv.max.y * rest.y + uv.min.y * at.y}, premultiplied});
  }
  for (const int corner : outline->triangles) pictures_.triangles.push_back(first + corner);
}

void DrawList::State::LayPictures(const std::shared_ptr<Texture>& texture) {
  Lay(texture, pictures_.shape, pictures_.triangles);
  pictures_.shape.clear(), pictures_.triangles.clear();
}

void DrawList::State::AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> shape,
                              std::span<const std::uint16_t> corners) {
  for (const Vertex& v : shape) pictures_.shape.push_back({ToScreen(v.position), v.uv, Tint(v.color)});
  // No offset is added to these indices, so pictures_ must be empty when a mesh comes in.
  pictures_.triangles.assign(corners.begin(), corners.end());
  LayPictures(texture);
}

// A shape is placed among the commands as a whole, by one box around all its triangles. Shape and
// triangles may be views of pictures_ or, after a cut, of left_, so neither may change until they
// are copied.
void DrawList::State::Lay(const std::shared_ptr<Texture>& texture, std::span<const ScreenVertex> shape, std::span<const int> triangles) {
  Extent extent = ExtentOf(shape);
  const Seen seen = HowMuchIsSeen(shape, extent);
  if (seen == Seen::No) return;
  if (seen == Seen::Partly) {
    left_.shape.clear(), left_.triangles.clear();
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const ScreenVertex triangle[3] = {shape[std::size_t(triangles[i])], shape[std::size_t(triangles[i + 1])],
                                        shape[std::size_t(triangles[i + 2])]};
      Cut(triangle);
    }
    if (left_.triangles.empty()) return;
    shape = left_.shape, triangles = left_.triangles;
    // Measured anew, since the first box may contain corners from behind the camera and would
    // claim the wrong squares.
    extent = ExtentOf(shape);
  }
  const int command = CommandFor(texture, extent.box);
  if (command < 0) return;
  // Triangles count from the shape's own first corner; the shared buffer needs them counted from
  // its start.
  const auto first = std::uint32_t(vertices.size());
  vertices.insert(vertices.end(), shape.begin(), shape.end());
  indices.resize(indices.size() + triangles.size());
  std::transform(triangles.begin(), triangles.end(), indices.end() - std::ptrdiff_t(triangles.size()),
                 [first](int corner) { return first + std::uint32_t(corner); });
  AddIndices(command, int(triangles.size()));
}

// --- clips ---------------------------------------------------------------------------------------

void DrawList::State::PushClip(const Vec3 corners[4]) {
  // Remembers how many cuts there were, so that PopClip can drop whatever this clip adds, be it
  // one or four.
  clips_.push_back(int(cuts_.size()));
  Vec2 at[4];
  for (int i = 0; i < 4; ++i) {
    const Vec3 p = ToScreen(corners[i]);
    at[i] = Vec2(p) / std::max(1e-3f, p.z);
  }
  const Vec2 up = at[1] - at[0], right = at[3] - at[0];
  const float area = right.x * up.y - right.y * up.x;                  // negative when the clip is seen mirrored
  if (std::abs(area) < 1e-3f) return cuts_.push_back({{0, 0, 0}, 1});  // lets nothing through
  for (int i = 0; i < 4; ++i) {
    const Vec2 edge = (at[(i + 1) % 4] - at[i]) * Sign(area);
    const Vec2 inwards{edge.y, -edge.x};
    // Written for undivided places: a point is inside when its product with this normal is at
    // least 0. For a clip from (0, 0) to (10, 10) the second edge gives -10y + 100w >= 0, which is
    // y <= 10 in pixels.
    cuts_.push_back({{inwards, -glm::dot(inwards, at[i])}, 0});
  }
}

void DrawList::State::PopClip() {
  assert(!clips_.empty());  // each belongs to a PushClip of the same view
  cuts_.resize(std::size_t(clips_.back()));
  clips_.pop_back();
}

// --- drawn aside ---------------------------------------------------------------------------------

void DrawList::State::BeginMask(const Box2& region) {
  // The barriers at both ends keep mask shapes and picture shapes out of each other's commands.
  AddBarrier({.kind = DrawCommand::BeginMask, .region = region});
  look = Look::MaskShape;
}

void DrawList::State::EndMask() {
  assert(look == Look::MaskShape);
  AddBarrier({.kind = DrawCommand::EndMask});
  look = Look::Plain;
  mask_ = Mask::Drawn;
}

// No command is needed: CommandFor turns inside looks into unmasked ones and drops the outside
// ones.
void DrawList::State::MaskEverything() { mask_ = Mask::Everywhere; }

void DrawList::State::BeginGroup(const GroupEffect& effect, const Box3& bounds) {
  Group group{effect, region_};
  if (!effect.IsPlain()) {
    if (effect.outline.a > 0) group.outlineWidth = effect.outlineWidth * PixelsPerArtPixel(bounds.Center());
    // The margin leaves room for the outline and one pixel more: a width of 2.4 gives 4.
    region_ = ScreenBox(bounds, std::ceil(group.outlineWidth) + 1);
    if (IsNothing(region_) || effect.alpha <= 0) region_ = {Vec2(kInfinity), Vec2(kInfinity)};  // all of it is left out
    group.command = int(commands.size());
    AddBarrier({.kind = DrawCommand::BeginAside, .region = region_});
  }
  groups_.push_back(group);
}

void DrawList::State::EndGroup() {
  assert(!groups_.empty());
  const Group group = groups_.back();
  groups_.pop_back();
  if (group.command < 0) return;
  const Box2 region = region_;
  region_ = group.outer;
  // An aside without content is taken back, so that no empty picture is put down.
  if (int(commands.size()) == group.command + 1) {  // nothing was drawn
    commands.pop_back();
    barrier_ = int(commands.size());
    return;
  }

  // An outline takes precedence over a flat colour, and that over plain.
  const Look before = look;
  look = group.outlineWidth > 0 ? Look::PutDownOutlined : group.effect.flat.a > 0 ? Look::PutDownFlat : Look::PutDown;
  // The quad below is taken by this very command, and by no other.
  barrier_ = int(commands.size());
  commands.push_back({.kind = DrawCommand::EndAside,
                      .look = look,
                      .region = region,
                      .color = group.effect.flat,
                      .outline = group.effect.outline,
                      .outlineWidth = group.outlineWidth});
  // Multiplying by w doesn't move the corners in pixels, but lets the quad pass the near cut: with
  // a near plane at 5, w must be at least 5. Clips around the group still cut it.
  const float w = cuts_.empty() ? 1 : std::max(1.0f, cuts_.front().least);  // in front of the near plane
  // The same byte in all four channels is white, premultiplied: alpha 0.5 gives 0x80808080.
  const std::uint32_t color = 0x01010101u * Byte(group.effect.alpha);
  // The uv of this quad count pixels from the region's corner, not parts from 0 to 1.
  const Vec2 to = region.max - region.min;
  const ScreenVertex corners[4] = {{Vec3(region.min, 1) * w, {0, 0}, color},
                                   {Vec3(region.min.x, region.max.y, 1) * w, {0, to.y}, color},
                                   {Vec3(region.max, 1) * w, to, color},
                                   {Vec3(region.max.x, region.min.y, 1) * w, {to.x, 0}, color}};
  Lay(nullptr, corners, kRectangle);
  barrier_ = int(commands.size());
  look = before;
}

}  // namespace engine
