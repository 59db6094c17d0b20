/*
 * Sorts the screen canvases and paints canvases into a draw list. In the Layout stage a running
 * canvas in the world gets a CanvasRenderer with its sorting values, which paints it from its own
 * Draw. The others are sorted and painted back to front in the Draw stage. Both ways lead to
 * CanvasPainter::Paint, which walks down the object tree, hands the groups' effect on by value and
 * keeps clip pushes and pops in balance.
 */
#include "engine/ui/painting.h"

#include "engine/base/stages.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"
#include "engine/scene/scene.h"

namespace engine {

// Recurses to the root first and enters the groups on the way back, so that one ignoring its
// parents can wipe what was gathered above it. Alphas of 0.5 and 0.5 give 0.25, or 0.5 if the
// inner group ignores its parents.
Surroundings Surroundings::Of(const Object& element) {
  Surroundings around = element.Parent() ? Of(*element.Parent()) : Surroundings();
  around.Enter(IfOn(element.Get<Group>()));
  return around;
}

// --- order -------------------------------------------------------------------------------------------

namespace {

int Depth(const Object& object) { return object.Parent() ? Depth(*object.Parent()) + 1 : 0; }

// Whether `a` comes before `b` when the scene is read from top to bottom; parents come before their children.
bool StandsBefore(const Object* a, const Object* b) {
  const int depthA = Depth(*a), depthB = Depth(*b);
  // At most one of these two loops runs; it lifts the deeper object to the other's depth.
  for (int i = depthB; i < depthA; ++i) a = a->Parent();
  for (int i = depthA; i < depthB; ++i) b = b->Parent();
  // One was an ancestor of the other, or they are the same object, which must not stand before
  // itself.
  if (a == b) return depthA < depthB;
  while (a->Parent() != b->Parent()) a = a->Parent(), b = b->Parent();
  // Two roots of different scenes: the one in a persistent scene comes later and so lies on top.
  if (!a->Parent() && &a->Scene() != &b->Scene()) return b->Scene().IsPersistent();
  return a->SiblingIndex() < b->SiblingIndex();
}

bool LiesUnder(const Canvas* a, const Canvas* b) {
  return a->order != b->order ? a->order < b->order : StandsBefore(&a->object(), &b->object());
}

}  // namespace

// The list is reused: the next call rewrites what an earlier reference shows.
const std::vector<Canvas*>& ScreenCanvases() {
  static std::vector<Canvas*> sorted;
  sorted.clear();
  EachRunning<Canvas>([](Canvas& canvas) {
    if (canvas.IsInWorld()) return;
    sorted.push_back(&canvas);
    for (std::size_t i = sorted.size() - 1; i > 0 && LiesUnder(sorted[i], sorted[i - 1]); --i) std::swap(sorted[i], sorted[i - 1]);
  });
  return sorted;
}

// --- drawing -----------------------------------------------------------------------------------------

// Draws the elements of one canvas; canvases inside it come in their own turn.
class CanvasPainter {
 public:
  static void Paint(Canvas& canvas, DrawList& list) {
    const Object* parent = canvas.object().Parent();
    // A nested canvas is painted apart from its parents, so their masks and groups have to be
    // gathered here.
    const int masks = parent ? PushMasks(*parent, list) : 0;
    Draw(canvas.object(), parent ? Surroundings::Of(*parent) : Surroundings(), list, true);
    for (int i = 0; i < masks; ++i) list.PopClip();
  }

 private:
  static void PushMask(const Object& object, DrawList& list) {
    const auto corners = object.Rectangle()->WorldCorners();
    list.PushClip(corners.data());
  }
  static int PushMasks(const Object& object, DrawList& list) {
    const int outer = object.Parent() ? PushMasks(*object.Parent(), list) : 0;
    if (!object.Rectangle() || !IfOn(object.Get<RectangleMask>())) return outer;
    PushMask(object, list);
    return outer + 1;
  }

  // `around` is a copy, so a group affects its own subtree but not its siblings. `root` keeps the
  // canvas being painted from being skipped as a nested one.
  static void Draw(Object& object, Surroundings around, DrawList& list, bool root = false) {
    const ElementParts& parts = ElementParts::Of(object);
    if (!root && parts.HasOwnCanvas()) return;
    around.Enter(IfOn(parts.group));
    for (Graphic* graphic : parts.graphics) {
      graphic->groupAlpha_ = around.alpha;
      if (IfOn(graphic) && around.alpha > 0) graphic->Build(list);
    }
    // Pushed after the object's own graphics: a mask clips the children, not the element that
    // carries it.
    const bool masked = IfOn(parts.mask);
    if (masked) PushMask(object, list);
    for (int i = 0; i < object.ChildCount(); ++i)
      if (Object& child = object.Child(i); TakesPart(child)) Draw(child, around, list);
    if (masked) list.PopClip();
  }
};

Box3 CanvasRenderer::Bounds() const {
  Box3 bounds;
  if (const Rectangle* rectangle = object().Rectangle())
    for (const Vec3& corner : rectangle->WorldCorners()) bounds.Add(corner);
  return bounds;
}
void CanvasRenderer::Draw(DrawList& list) {
  if (Canvas* canvas = IfOn(Get<Canvas>())) CanvasPainter::Paint(*canvas, list);
}

AT_STAGE(Layout, 10, [] {
  EachRunning<Canvas>([](Canvas& canvas) {
    if (!canvas.IsInWorld()) return;
    auto* renderer = canvas.Get<CanvasRenderer>();
    if (!renderer) renderer = &canvas.object().Add<CanvasRenderer>();
    if (renderer->sortingLayer != canvas.sortingLayer) renderer->sortingLayer = canvas.sortingLayer;
    renderer->order = canvas.order;
  });
});

AT_STAGE(Draw, 10, [] {
  const auto& canvases = ScreenCanvases();
  if (canvases.empty()) return;
  DrawList& list = BeginScreen({{0, 0}, Screen::Size()}, canvases.front()->ScaleFactor());
  for (Canvas* canvas : canvases) CanvasPainter::Paint(*canvas, list);
});

}  // namespace engine
