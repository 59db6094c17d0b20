/*
 * Records what the cameras see into one lasting DrawList per frame, then paints and shows it.
 * RecordWorld begins the list and must run before BeginScreen, which only sets a new view on it.
 * For each view Record gathers the renderers, lays the masks if something needs them, and draws in
 * order. The same path serves textures drawn by DrawInto and the look ahead in PrepareSeen, which
 * have lists of their own so that the frame's list stays as recorded.
 */
#include "engine/draw/frame.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/order.h"
#include "engine/draw/png.h"
#include "engine/draw/recording.h"
#include "engine/draw/window.h"
#include "engine/scene/object.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

DrawList& Frame() {
  static auto* list = new DrawList;  // kept to the very end: it holds textures
  return *list;
}

// Whether the mask's own edges lie outside of the picture, so that nobody can tell that there is one.
bool CoversEverything(const DrawList::State& state, const SpriteMask& mask, const std::array<Vec3, 4>& corners) {
  const Sprite& sprite = *mask.sprite;
  const Outline* outline = sprite.texture ? sprite.texture->OutlineOf(sprite.uv.min, sprite.uv.max) : nullptr;
  if (!outline || !outline->isSolid) return false;
  const Vec2 pixel = 1.0f / (sprite.uv.Size() * Vec2(sprite.texture->width, sprite.texture->height));  // the clear one around it
  // Moves each side in by one pixel of the sprite: at 64 pixels across, `right` is 1 / 64 of its
  // width.
  const Vec3 right = (corners[3] - corners[0]) * pixel.x, up = (corners[1] - corners[0]) * pixel.y;
  const Vec3 solid[4] = {corners[0] + right + up, corners[1] + right - up, corners[2] - right - up, corners[3] - right + up};
  return state.IsFilledBy(solid);
}

// The union of all sprite masks that this camera sees, as far as the screen goes.
void RecordMasks(DrawList::State& state, const Sight& sight) {
  static std::vector<std::pair<const SpriteMask*, std::array<Vec3, 4>>> masks;
  masks.clear();
  Box3 all;
  EachRunning<SpriteMask>([&](SpriteMask& mask) {
    if (!mask.sprite || !sight.layers.Has(mask.object().Layer())) return;
    // The pivot is a part of the size: a sprite 2 units wide with pivot 0.5 reaches from -1 to 1.
    const Vec2 size = mask.sprite->size / kPixelsPerUnit, low = -mask.sprite->pivot * size, high = low + size;
    const auto at = [&](float x, float y) { return mask.object().ToWorld({x, y, 0}); };
    const std::array corners{at(low.x, low.y), at(low.x, high.y), at(high.x, high.y), at(high.x, low.y)};
    Box3 box;
    for (const Vec3& corner : corners) box.Add(corner);
    if (!sight.Sees(box)) return;
    all.Add(box.min), all.Add(box.max);
    masks.emplace_back(&mask, corners);
  });
  // Leaves the view without a mask: shapes meant for the inside vanish, those for the outside are
  // drawn plainly.
  if (masks.empty()) return;
  if (std::ranges::any_of(masks, [&](const auto& one) { return CoversEverything(state, *one.first, one.second); })) return state.MaskEverything();

  state.BeginMask(state.ScreenBox(all, 1));
  // The cutoff travels as the alpha of the colour, and AddQuad lets even 0 through for mask
  // shapes.
  for (const auto& [mask, corners] : masks)
    state.AddQuad(mask->sprite->texture, corners.data(), mask->sprite->uv, PackColor({0, 0, 0, mask->alphaCutoff}));
  state.EndMask();
}

// SetView must come before this, as it resets the mask. The masks are recorded ahead of the shapes
// that depend on them.
void Record(DrawList& list, DrawOrder& order, const Sight& sight) {
  order.Gather(sight);
  if (order.HasMasked()) RecordMasks(list.state(), sight);
  order.Draw(list);
}

Sight SightOf(const Camera& camera) {
  return {camera.Projection() * camera.View(), camera.object().Position(), camera.object().Rotation() * Vec3(0, 0, 1), camera.layers};
}

void RecordWorld() {
  DrawList::State& state = Frame().state();
  state.Begin(Screen::Size());
  static DrawOrder order;
  static std::vector<Camera*> cameras;
  cameras.clear();
  EachRunning<Camera>([](Camera& camera) {
    const auto isBefore = [](const Camera* a, const Camera* b) { return a->depth < b->depth; };
    // Sorted by depth, and cameras of equal depth keep the order in which they were met: depths 0,
    // 1, 0 put the third between the other two.
    cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), &camera, isBefore), &camera);
  });
  // If the first camera doesn't clear, the picture would have no defined ground, so it starts
  // black.
  if (cameras.empty() || !cameras.front()->clears) state.Clear({0, 0, 0, 1});
  for (const Camera* camera : cameras) {
    const Sight sight = SightOf(*camera);
    if (camera->clears) state.Clear(camera->background.WithAlpha(1));
    // Near plane 0 means no near cut, since w doesn't shrink with distance in an orthographic
    // view.
    state.SetView(sight.toClip, 1 / kPixelsPerUnit, camera->orthographic ? 0 : camera->nearPlane);
    Record(Frame(), order, sight);
  }
}

void ShowFrame() {
  if (Options().headless && !Options().paintAll) return;  // nobody looks; SavePicture paints what is looked at
  Paint(Frame().state(), Window::Offscreen().get());
  Window::Show();
}

// Textures whose PrepareAhead has returned false so far. PrepareBeside asks them again in each
// frame and drops them once it returns true; until then they are kept alive here.
std::vector<std::shared_ptr<Texture>>& Coming() {
  static std::vector<std::shared_ptr<Texture>> coming;
  return coming;
}

// What is seen there comes onto the card, a little in each frame.
void PrepareSeen(const Sight& sight, const Camera& camera, Vec2 size) {
  if (Options().headless && !Options().paintAll) return;
  // Not the frame's list, because SavePicture may still paint that one again.
  static auto* list = new DrawList;
  static DrawOrder order;
  DrawList::State& state = list->state();
  state.Begin(size);
  state.SetView(sight.toClip, 1 / kPixelsPerUnit, camera.orthographic ? 0 : camera.nearPlane);
  Record(*list, order, sight);
  TellScales(state);
  for (const DrawCommand& command : state.commands)
    if (command.texture && !command.texture->PrepareAhead()) Coming().push_back(command.texture);
}

// What stands beside the view is on the card before it comes in, and stays there. A few looks a second are enough.
void PrepareBeside() {
  std::erase_if(Coming(), [](const auto& texture) { return texture->PrepareAhead(); });
  const Camera* camera = Camera::Main();
  if (!camera || Time::Frame() % 8 != 0) return;
  constexpr float kWider = 1.4f;
  Sight sight = SightOf(*camera);
  // Narrowing clip x while widening the screen by the same factor keeps the scale in pixels. At
  // 1.4 a width of 1920 becomes 2688, so 384 pixels more are looked at on either side.
  sight.toClip = glm::scale(Mat4(1), {1 / kWider, 1, 1}) * sight.toClip;
  PrepareSeen(sight, *camera, Screen::Size() * Vec2(kWider, 1));
}

// Painted once more: what a window has shown cannot be read back.
bool SavePicture(const std::filesystem::path& png) {
  // Relies on the commands of the last recording, which stay until RecordWorld begins the next.
  const Vec2 size = Frame().state().size;
  const auto picture = Texture::ForDrawing(int(size.x), int(size.y));
  Paint(Frame().state(), picture.get());
  return WritePng(png, {picture->width, picture->height, picture->Pixels()});
}

AT_STAGE(Draw, 0, RecordWorld);
AT_STAGE(Draw, 100, ShowFrame);
AT_STAGE(Draw, 110, PrepareBeside);
// The initialiser hands over the functions at program start; the comma makes the value true.
[[maybe_unused]] static const bool offered = (OfferDrawDevice({Window::Open, Window::Close, SavePicture}), true);

}  // namespace

void ExpectView(Vec3 from) {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  Sight sight = SightOf(*camera);
  // Shifts the world instead of the camera. With the camera at x = 0 and `from` at x = 10, a point
  // at 12 is moved to 2 and so seen as from there. The rotation stays that of the camera.
  sight.toClip = sight.toClip * glm::translate(Mat4(1), sight.position - from);
  sight.position = from;
  PrepareSeen(sight, *camera, Screen::Size());
}

DrawList& BeginScreen(const Box2& area, float artPixel) {
  Frame().state().SetView(glm::orthoLH_NO(area.min.x, area.max.x, area.min.y, area.max.y, -1.0f, 1.0f), artPixel, 0);
  return Frame();
}

bool IsDrawnOver(const Renderer& a, const Renderer& b) {
  const Camera* camera = Camera::Main();
  // Without a main camera a default Sight decides.
  return DrawOrder::IsOver(a, b, camera ? SightOf(*camera) : Sight{});
}

void DrawInto(Texture& target, Object& subtree, const Box2& area) {
  static auto* list = new DrawList;
  static DrawOrder order;
  constexpr float kDeep = 1e5f;
  // With an orthographic view z only has to fit between the planes, so they lie far apart.
  // `within` limits the sight to the subtree.
  const Sight sight{.toClip = glm::orthoLH_NO(area.min.x, area.max.x, area.min.y, area.max.y, -kDeep, kDeep), .within = &subtree};
  DrawList::State& state = list->state();
  state.Begin({target.width, target.height});
  // Cleared to transparent, so that what the subtree doesn't cover stays see-through.
  state.Clear({0, 0, 0, 0});
  state.SetView(sight.toClip, 1 / kPixelsPerUnit, 0);
  Record(*list, order, sight);
  Paint(state, &target);
}

}  // namespace engine
