/*
 * Works out sizes and places of the elements below a canvas, but only when something the layout
 * depends on has changed. At the layout stage Refresh compares a signature of each outermost
 * canvas's tree with that of the last layout and arranges the tree if they differ. Place gives
 * sizes to children on the way down; on the way back it puts them in line and lets parents fit
 * their content. LayOutNow arranges part of a tree at once, without asking the signature.
 */
#include "engine/ui/layout.h"

#include <bit>

#include "engine/base/stages.h"
#include "engine/scene/running.h"
#include "engine/ui/element.h"

namespace engine {
namespace {

int arranged = 0;

// Gathers what a layout depends on into one number.
class Signature {
 public:
  void Add(std::uint64_t value) { sum_ = (sum_ ^ value) * 0x9e3779b97f4a7c15u, sum_ ^= sum_ >> 29; }
  void Add(Vec2 v) { Add(std::uint64_t{std::bit_cast<std::uint32_t>(v.x)} << 32 | std::bit_cast<std::uint32_t>(v.y)); }
  std::uint64_t Sum() const { return sum_; }

 private:
  std::uint64_t sum_ = 1;
};

// -1, 0, 1: lower or left, middle, upper or right.
int Across(Align align) { return static_cast<int>(align) % 3 - 1; }
// The enum runs from lower to upper in rows of three: MiddleRight is 5, so 5 / 3 - 1 = 0 is the
// middle and 5 % 3 - 1 = 1 the right.
int Upright(Align align) { return static_cast<int>(align) / 3 - 1; }
// Side -1 leaves none of the free room in front, 0 half of it, 1 all of it.
float Shifted(float free, int side) { return free * 0.5f * static_cast<float>(side + 1); }

}  // namespace

// Arranges one tree of elements. Sizes that follow from contents may change what was placed before, so it is done again
// until nothing moves; two rounds are the rule.
class Arranger {
 public:
  void Arrange(Object& root) {
    ++arranged;
    // The limit ends the work on trees whose sizes keep changing each other.
    for (int round = 0; round < 5; ++round) {
      resized_ = false;
      Place(root);
      if (!resized_) return;
    }
  }

  static void Refresh(Canvas& canvas) {
    if (canvas.IsNested()) return;
    // Comes before the signature, which contains the root's size, so that a new window size shows
    // up as a change.
    if (canvas.place == CanvasPlace::Screen) canvas.FitScreen();
    if (SignatureOf(canvas.object()) == canvas.laidOut_) return;
    Arranger().Arrange(canvas.object());
    // Taken again, since arranging may have changed the sizes that go into it; the earlier sum
    // would then differ the next time and arrange everything once more.
    canvas.laidOut_ = SignatureOf(canvas.object());
  }

 private:
  static std::uint64_t SignatureOf(Object& root) {
    Signature signature;
    Describe(root, signature);
    return signature.Sum();
  }

  // Positions are not part of it: they concern nobody else and are put right on the way.
  static void Describe(Object& object, Signature& to) {
    const ElementParts& parts = ElementParts::Of(object);
    Rectangle& rectangle = *object.Rectangle();
    if (!rectangle.IsPlaced() && object.Parent() && object.Parent()->Rectangle()) rectangle.PlaceObject();
    to.Add(reinterpret_cast<std::uintptr_t>(&object));
    to.Add(rectangle.anchorMin), to.Add(rectangle.anchorMax), to.Add(rectangle.pivot), to.Add(rectangle.size);
    if (const Layout* layout = IfOn(parts.layout)) {
      to.Add(static_cast<std::uint64_t>(layout->kind) << 32 | static_cast<std::uint64_t>(layout->align) << 16 |
             static_cast<std::uint64_t>(layout->stretch) << 2 | static_cast<std::uint64_t>(layout->fitWidth) << 1 |
             static_cast<std::uint64_t>(layout->fitHeight));
      to.Add(static_cast<std::uint64_t>(layout->columns));
      to.Add({layout->padding.x, layout->padding.y}), to.Add({layout->padding.z, layout->padding.w});
      to.Add(layout->spacing), to.Add(layout->cell);
      // Contents count only where TakeSize will ask for them.
      if (layout->fitWidth || layout->fitHeight)
        for (const Graphic* graphic : parts.graphics) to.Add(graphic->PreferredSize());
    }
    if (const AspectFitter* fitter = IfOn(parts.fitter)) to.Add(Vec2(static_cast<float>(fitter->mode), fitter->aspect));
    for (int i = 0; i < object.ChildCount(); ++i)
      if (Object& child = object.Child(i); TakesPart(child)) Describe(child, to);
    // Without it a grandchild and a second child would look alike: A(B(C)) and A(B, C) visit the
    // same objects in the same order.
    to.Add(std::uint64_t{1});  // the end of the children
  }

  void Place(Object& object) {
    const ElementParts& parts = ElementParts::Of(object);
    Rectangle& rectangle = *object.Rectangle();
    // The order matters: the element's own size must stand before children take theirs from it,
    // and the children must have fitted their own contents before Line adds them up and TakeSize
    // wraps them.
    if (const AspectFitter* fitter = IfOn(parts.fitter)) Fit(rectangle, *fitter);
    if (object.Parent() && object.Parent()->Rectangle()) rectangle.PlaceObject();
    const Layout* layout = IfOn(parts.layout);
    if (layout) GiveSizes(object, *layout);
    for (int i = 0; i < object.ChildCount(); ++i)
      if (Object& child = object.Child(i); TakesPart(child)) Place(child);
    if (layout) TakeSize(rectangle, *layout, Line(object, *layout), parts.graphics);
  }

  void Resize(Rectangle& rectangle, Vec2 size) {
    // Differences under 0.01 do not count, so that mere rounding does not call for another round.
    if (glm::all(glm::lessThan(glm::abs(rectangle.size - size), Vec2(0.01f)))) return;
    rectangle.size = size;
    resized_ = true;
  }
  // The given whole size, whatever the anchors add.
  void ResizeWhole(Rectangle& rectangle, Vec2 whole) { Resize(rectangle, rectangle.size + whole - rectangle.Local().Size()); }

  void Fit(Rectangle& rectangle, const AspectFitter& fitter) {
    using Mode = AspectFitter::Mode;
    if (fitter.aspect <= 0) return;
    const Vec2 own = rectangle.Local().Size();
    if (fitter.mode == Mode::WidthFollows) return ResizeWhole(rectangle, {own.y * fitter.aspect, own.y});
    if (fitter.mode == Mode::HeightFollows) return ResizeWhole(rectangle, {own.x, own.x / fitter.aspect});
    const Vec2 parent = rectangle.ParentBox().Size();
    // Parent 200 x 100, aspect 1: FitInside goes by height and gives 100 x 100, Envelope goes by
    // width and gives 200 x 200.
    const bool byHeight = (parent.x > parent.y * fitter.aspect) == (fitter.mode == Mode::FitInside);
    ResizeWhole(rectangle, byHeight ? Vec2(parent.y * fitter.aspect, parent.y) : Vec2(parent.x, parent.x / fitter.aspect));
  }

  // Sizes that the layout dictates to the children.
  void GiveSizes(Object& object, const Layout& layout) {
    const Vec2 inner = object.Rectangle()->Local().Size() - Padding(layout);
    for (int i = 0; i < object.ChildCount(); ++i) {
      if (!TakesPart(object.Child(i))) continue;
      // Gives a child without a rectangle one, which the next line dereferences.
      ElementParts::Of(object.Child(i));
      Rectangle& child = *object.Child(i).Rectangle();
      // Both anchors sit at the parent's upper left corner, from which PutAt measures.
      child.anchorMin = child.anchorMax = {0, 1};
      if (layout.kind == Layout::Kind::Grid) Resize(child, layout.cell);
      else if (layout.stretch && layout.kind == Layout::Kind::Row) Resize(child, {child.size.x, inner.y});
      else if (layout.stretch) Resize(child, {inner.x, child.size.y});
    }
  }

  // Puts the children in their order; gives back what room they take together.
  Vec2 Line(Object& object, const Layout& layout) {
    const Vec2 inner = object.Rectangle()->Local().Size() - Padding(layout);
    int count = 0;
    Vec2 sum(0), largest(0);
    EachChild(object, [&](Rectangle& child) {
      ++count;
      sum += child.size;
      largest = glm::max(largest, child.size);
    });
    // An empty layout that fits its content is left with its padding and whatever its graphics
    // prefer.
    if (count == 0) return {0, 0};
    const Vec2 gaps = layout.spacing * static_cast<float>(count - 1);
    if (layout.kind == Layout::Kind::Grid) return Grid(object, layout, inner, count);
    const bool row = layout.kind == Layout::Kind::Row;
    const Vec2 whole = row ? Vec2(sum.x + gaps.x, largest.y) : Vec2(largest.x, sum.y + gaps.y);
    Vec2 at(row ? Shifted(inner.x - whole.x, Across(layout.align)) : 0,
            row ? 0 : Shifted(inner.y - whole.y, -Upright(layout.align)));  // from the upper left, growing down
    EachChild(object, [&](Rectangle& child) {
      if (row) at.y = Shifted(inner.y - child.size.y, -Upright(layout.align));
      else at.x = Shifted(inner.x - child.size.x, Across(layout.align));
      PutAt(child, layout, at);
      if (row) at.x += child.size.x + layout.spacing.x;
      else at.y += child.size.y + layout.spacing.y;
    });
    return whole;
  }

  Vec2 Grid(Object& object, const Layout& layout, Vec2 inner, int count) {
    const Vec2 step = layout.cell + layout.spacing;
    // n cells have n - 1 gaps, so one gap is added: (320 + 10) / 110 gives 3 cells of 100 with
    // gaps of 10. The 0.01 keeps rounding from losing the last one.
    const int fitting = static_cast<int>((inner.x + layout.spacing.x + 0.01f) / std::max(step.x, 1.0f));
    // With fitWidth the width follows the content and cannot limit the columns, so all children
    // stand in one row.
    const int columns = layout.columns > 0 ? layout.columns : layout.fitWidth ? count : std::max(fitting, 1);
    // The rows are rounded up: 7 children in 3 columns take (7 + 2) / 3 = 3.
    const int across = std::min(columns, count), down = (count + columns - 1) / columns;
    const Vec2 whole = step * Vec2(across, down) - layout.spacing;
    const Vec2 from(Shifted(inner.x - whole.x, Across(layout.align)), Shifted(inner.y - whole.y, -Upright(layout.align)));
    int i = 0;
    EachChild(object, [&](Rectangle& child) {
      PutAt(child, layout, from + step * Vec2(i % columns, i / columns));
      ++i;
    });
    return whole;
  }

  void PutAt(Rectangle& child, const Layout& layout, Vec2 fromUpperLeft) {
    const Vec2 corner = fromUpperLeft + Vec2(layout.padding.x, layout.padding.w);
    // Positions grow upwards, the line grows downwards. A first child of 100 x 40 with its pivot
    // in the middle, under a padding of 10 left and 5 above, goes to (60, -25).
    child.SetPosition({corner.x + child.size.x * child.pivot.x, -corner.y - child.size.y * (1 - child.pivot.y)});
  }

  void TakeSize(Rectangle& rectangle, const Layout& layout, Vec2 content, const std::vector<Graphic*>& graphics) {
    if (!layout.fitWidth && !layout.fitHeight) return;
    for (const Graphic* graphic : graphics) content = glm::max(content, graphic->PreferredSize());
    const Vec2 own = rectangle.Local().Size(), wanted = content + Padding(layout);
    ResizeWhole(rectangle, {layout.fitWidth ? wanted.x : own.x, layout.fitHeight ? wanted.y : own.y});
  }

  static Vec2 Padding(const Layout& layout) { return {layout.padding.x + layout.padding.z, layout.padding.y + layout.padding.w}; }
  template <class Do>
  static void EachChild(Object& object, Do&& work) {
    for (int i = 0; i < object.ChildCount(); ++i)
      if (TakesPart(object.Child(i))) work(*object.Child(i).Rectangle());
  }

  bool resized_ = false;
};

void LayOutCanvases() {
  EachRunning<Canvas>([](Canvas& canvas) { Arranger::Refresh(canvas); });
}
int ArrangedCount() { return arranged; }

// What stands in a layout may move its neighbours, so the outermost layout around the element is arranged.
void Canvas::LayOutNow(Object& element) {
  // The search goes on past parents without a layout, as one further up may still move this
  // element. laidOut_ stays as it is, so the next Refresh compares with the last full layout.
  Object* from = &element;
  for (Object* at = element.Parent(); at && at->Rectangle(); at = at->Parent())
    if (IfOn(ElementParts::Of(*at).layout)) from = at;
  Arranger().Arrange(*from);
}

AT_STAGE(Layout, 0, LayOutCanvases);

}  // namespace engine
