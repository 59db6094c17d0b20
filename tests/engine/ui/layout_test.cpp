/*
 * Checks how interface rectangles get their place and size from anchors, canvas scale, layouts and
 * aspect fitters. The tests build small trees under the canvas of the base fixture, let a frame
 * pass or call Canvas::LayOutNow where something has to be arranged, and compare edges or sizes.
 * The numbers assume a screen of 1920 by 1080, in which a new element hangs by its middle on the
 * middle of its parent, at 960, 540 for the canvas.
 */
#include "engine/ui/layout.h"

#include "engine/draw/window.h"
#include "support/interface.h"

namespace engine {
namespace {

class LayoutTest : public InterfaceTest {
 protected:
  Rectangle& Element(Vec2 size, Object* parent = nullptr) {
    Rectangle& rectangle = Object::Create("Element", parent ? parent : canvas).Add<Rectangle>();
    rectangle.SetSize(size);
    return rectangle;
  }
  // Corner 0 is the lower left and corner 2 the upper right, which describes the box only while
  // nothing is turned.
  static Box2 On(const Rectangle& rectangle) {  // the screen
    const auto corners = rectangle.WorldCorners();
    return {Vec2(corners[0]), Vec2(corners[2])};
  }
  static void ExpectBox(const Rectangle& rectangle, float left, float bottom, float right, float top) {
    const Box2 box = On(rectangle);
    EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(Vec4(box.min, box.max) - Vec4(left, bottom, right, top)), Vec4(0.01f))))
        << "is " << box.min.x << ", " << box.min.y << " to " << box.max.x << ", " << box.max.y;
  }
};

TEST_F(LayoutTest, ElementsHangOnTheirAnchors) {
  Rectangle& panel = Element({0, 0});
  panel.SetAnchors({0, 0}, {1, 0.5f});
  panel.SetOffsets({10, 20}, {-10, -20});
  ExpectBox(panel, 10, 20, 1910, 520);
  Rectangle& badge = Element({100, 50}, &panel.object());
  badge.pivot = {1, 1};
  badge.SetAnchors({1, 1}, {1, 1});
  badge.SetPosition({-5, -5});
  // The panel's upper right corner is 1920 - 10, 540 - 20. The badge hangs by its own upper right
  // corner, 5 to the left and 5 below: 1905, 515.
  ExpectBox(badge, 1805, 465, 1905, 515);

  badge.object().SetPosition({1000, 300, 0});  // whoever moves the object moves the rectangle
  EXPECT_EQ(badge.position, Vec2(1000, 300) - Vec2(1910, 520));
  panel.SetOffsets({10, 20}, {-110, -20});
  Frames();
  // The panel's right edge went from 1910 to 1810, and the badge keeps its offset of -910: its
  // right edge is at 900.
  ExpectBox(badge, 800, 250, 900, 300);
}

TEST_F(LayoutTest, AScreenCanvasIsScaledToTheWindow) {
  Rectangle& corner = Element({100, 100});
  corner.SetAnchors({1, 1}, {1, 1});
  Window::Resize(960, 540);
  Frames();
  ExpectBox(corner, 935, 515, 985, 565);
  Window::Resize(1920, 540);  // twice as flat: half the way in size
  Frames();
  // The width has the ratio 1 and the height 0.5; the factor is the root of their product.
  EXPECT_NEAR(canvas->Get<Canvas>()->ScaleFactor(), std::sqrt(0.5f), 1e-4f);
  Window::Resize(1920, 1080);
}

TEST_F(LayoutTest, RowsColumnsAndGridsPlaceTheirChildren) {
  Rectangle& box = Element({400, 300});
  Layout& layout = box.object().Add<Layout>();
  // The order is left, bottom, right, top: at the upper left, a begins at x = 10 and y = 300 - 40
  // - 60 = 200.
  layout.padding = {10, 20, 30, 40};
  layout.spacing = {5, 5};
  Rectangle *a = &Element({50, 60}, &box.object()), *b = &Element({70, 20}, &box.object()), *hidden = &Element({99, 99}, &box.object()),
            *c = &Element({30, 30}, &box.object());
  // It stands between b and c, so a gap left for it would show in c: 65 + 70 + 5 = 140 has none.
  hidden->object().SetActive(false);
  const float left = 760, bottom = 390;  // of the box on the screen
  struct Case {
    Layout::Kind kind;
    Align align;
    Vec2 a, b, c;  // lower left corners in the box
  };
  for (const Case& one : {
           Case{Layout::Kind::Row, Align::UpperLeft, {10, 200}, {65, 240}, {140, 230}},
           Case{Layout::Kind::Row, Align::LowerRight, {210, 20}, {265, 20}, {340, 20}},
           Case{Layout::Kind::Column, Align::UpperLeft, {10, 200}, {10, 175}, {10, 140}},
           Case{Layout::Kind::Column, Align::MiddleCenter, {165, 140}, {155, 115}, {175, 80}},
       }) {
    layout.kind = one.kind, layout.align = one.align;
    Frames();
    EXPECT_EQ(On(*a).min - Vec2(left, bottom), one.a) << EnumName(one.align);
    EXPECT_EQ(On(*b).min - Vec2(left, bottom), one.b) << EnumName(one.align);
    EXPECT_EQ(On(*c).min - Vec2(left, bottom), one.c) << EnumName(one.align);
  }
  layout.kind = Layout::Kind::Grid, layout.align = Align::UpperLeft, layout.cell = {150, 80};
  Frames();
  // Within the padding 360 units are left: two cells and their gap need 305, a third would need
  // 460, so c begins a second row.
  ExpectBox(*a, left + 10, bottom + 180, left + 160, bottom + 260);
  ExpectBox(*b, left + 165, bottom + 180, left + 315, bottom + 260);
  ExpectBox(*c, left + 10, bottom + 95, left + 160, bottom + 175);
}

TEST_F(LayoutTest, ContentGivesItsSizeToWhatHoldsIt) {
  Rectangle& list = Element({10, 10});
  Layout& column = list.object().Add<Layout>();
  column.kind = Layout::Kind::Column, column.fitWidth = column.fitHeight = true;
  Rectangle& line = Element({1, 1}, &list.object());
  Layout& row = line.object().Add<Layout>();
  row.fitWidth = row.fitHeight = true, row.spacing = {10, 0};
  Element({100, 40}, &line.object());
  Element({60, 80}, &line.object());
  Rectangle& last = Element({50, 20}, &list.object());
  Canvas::LayOutNow(list.object());
  // The row is 100 + 10 + 60 wide and 80 high; the column takes the width of its widest child and
  // adds the heights, 80 + 20.
  EXPECT_EQ(list.size, Vec2(170, 100));
  ExpectBox(last, On(list).min.x, On(list).min.y, On(list).min.x + 50, On(list).min.y + 20);

  list.object().SetActive(false);  // sizes are known before something is shown
  Rectangle& later = Element({100, 30}, &list.object());
  // Called for a child, it still sizes the list around it, which grows by the 30 of the new
  // element.
  Canvas::LayOutNow(last.object());
  EXPECT_EQ(list.size, Vec2(170, 130));
  line.object().Destroy();
  Canvas::LayOutNow(later.object());
  EXPECT_EQ(list.size, Vec2(100, 50)) << "what was destroyed takes no room any more";
}

TEST_F(LayoutTest, AspectFittersKeepTheShape) {
  Rectangle& frame = Element({400, 200});
  Rectangle& picture = Element({10, 50}, &frame.object());
  AspectFitter& fitter = picture.object().Add<AspectFitter>();
  fitter.aspect = 1.5f;
  // The order of the cases matters: the last one keeps the width of 400 that Envelope has left,
  // and the height follows as 400 / 1.5.
  for (auto [mode, size] : {std::pair{AspectFitter::Mode::FitInside, Vec2(300, 200)},
                            {AspectFitter::Mode::Envelope, Vec2(400, 400 / 1.5f)},
                            {AspectFitter::Mode::HeightFollows, Vec2(400, 400 / 1.5f)}}) {
    fitter.mode = mode;
    Frames();
    EXPECT_NEAR(picture.size.x, size.x, 0.01f);
    EXPECT_NEAR(picture.size.y, size.y, 0.01f);
  }
}

TEST_F(LayoutTest, AStillInterfaceIsNotArrangedAgain) {
  Rectangle& box = Element({400, 300});
  box.object().Add<Layout>();
  Rectangle& item = Element({50, 60}, &box.object());
  Rectangle& ball = Element({50, 50});
  // The new elements are arranged first, so that the count starts from rest.
  Frames(2);
  const int before = ArrangedCount();
  Frames(5);
  ball.SetPosition({50, 50});  // what only moves concerns nobody else
  ball.position = {60, 60};
  Frames();
  EXPECT_EQ(ArrangedCount(), before);
  ExpectBox(ball, 995, 575, 1045, 625);
  item.size.x = 51;
  Frames();
  EXPECT_EQ(ArrangedCount(), before + 1);
}

}  // namespace
}  // namespace engine
