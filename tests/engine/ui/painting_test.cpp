// What the interface looks like, pixel by pixel.

#include "engine/draw/png.h"
#include "support/interface.h"

namespace engine {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1}, kWhite{1, 1, 1, 1};

class PaintingTest : public InterfaceTest {
 protected:
  // Takes the place of the base's own set-up and makes the window as large as the canvas
  // reference, so one canvas unit is one pixel and the coordinates in the tests can be read as
  // pixels.
  void SetUp() override {
    ASSERT_TRUE(MainLoop::Start(
        {.headless = true, .seed = 1, .data = folder / "data", .content = folder / "content", .width = 200, .height = 100}));
    canvas = &Object::Create("Canvas");
    canvas->Add<Canvas>().reference = {200, 100};
    Frames();  // the canvas takes its size
  }
  Image& Box(Vec2 middle, Vec2 size, const Color& color, Object* parent = nullptr) {
    Image& image = *Element("box", middle, size, parent).Get<Image>();
    image.color = color;
    return image;
  }
  // At and Covered read the picture taken here, so a change shows in them only after another
  // Paint.
  void Paint() {
    Frames(2);
    ASSERT_TRUE(MainLoop::SavePicture(folder / "picture.png"));
    pixels_ = ReadPng(folder / "picture.png");
    ASSERT_EQ(pixels_.width, 200);
  }
  // PNG rows run from the top, so y = 0 is row 99. Rounding to tenths lets colours be compared
  // exactly: 128 / 25.5 is 5.02, which becomes 0.5. x must lie in 0 to 199 and y in 0 to 99.
  Color At(int x, int y) const {  // from the lower left
    const std::uint8_t* p = &pixels_.rgba[static_cast<std::size_t>((99 - y) * 200 + x) * 4];
    const auto part = [](std::uint8_t value) { return std::round(static_cast<float>(value) / 25.5f) / 10; };
    return {part(p[0]), part(p[1]), part(p[2]), part(p[3])};
  }
  // How much of a region is not black.
  float Covered(Vec2 from, Vec2 to) const {
    // The green part is what is summed, so white and green count while red and blue do not. The
    // region must have some area, as that is the divisor.
    float sum = 0;
    for (int y = static_cast<int>(from.y); y < static_cast<int>(to.y); ++y)
      for (int x = static_cast<int>(from.x); x < static_cast<int>(to.x); ++x) sum += At(x, y).g;
    return sum / ((to.x - from.x) * (to.y - from.y));
  }

 private:
  Pixels pixels_;
};

TEST_F(PaintingTest, ElementsCoverEachOtherFadeAndAreCut) {
  Box({30, 50}, {40, 40}, kRed);
  Image& upper = Box({40, 50}, {40, 20}, kGreen);
  Image& window = Box({100, 50}, {20, 20}, kWhite);
  window.object().Add<RectangleMask>();
  // The window spans x 90 to 110 and y 40 to 60, this box x 100 to 120 and y 30 to 70, so the mask
  // leaves x 100 to 110 and y 40 to 60.
  Box({110, 50}, {20, 40}, kBlue, &window.object());
  Paint();
  EXPECT_EQ(At(30, 50), kGreen);
  EXPECT_EQ(At(30, 65), kRed);
  EXPECT_EQ(At(105, 50), kBlue);
  EXPECT_EQ(At(112, 50), kBlack) << "outside of the window";
  EXPECT_EQ(At(105, 62), kBlack);
  upper.object().Add<Group>().alpha = 0.5f;
  upper.object().MoveToLast();
  Paint();
  EXPECT_EQ(At(30, 50), (Color{0.5f, 0.5f, 0, 1}));
}

TEST_F(PaintingTest, PicturesFillAsFarAsTheyShould) {
  struct Case {
    Fill fill;
    std::array<bool, 4> shown;  // the quarters of the picture, clockwise from the upper right
  };
  Image& image = Box({50, 50}, {40, 40}, kGreen);
  image.fillAmount = 0.5f;
  for (const Case& one :
       {Case{Fill::None, {1, 1, 1, 1}}, Case{Fill::LeftToRight, {0, 0, 1, 1}}, Case{Fill::RightToLeft, {1, 1, 0, 0}},
        Case{Fill::BottomToTop, {0, 1, 1, 0}}, Case{Fill::TopToBottom, {1, 0, 0, 1}}, Case{Fill::Clockwise, {1, 1, 0, 0}}}) {
    image.fill = one.fill;
    Paint();
    // The points lie 10 from the middle on both axes, one in each quarter and well away from the
    // edge of a half filling.
    EXPECT_EQ((std::array{At(60, 60).g > 0, At(60, 40).g > 0, At(40, 40).g > 0, At(40, 60).g > 0}), one.shown) << EnumName(one.fill);
  }
}

TEST_F(PaintingTest, LettersAreSharpAtTheirSizeAndBendWithTheirCorners) {
  Object& element = Object::Create("Text", canvas);
  element.Add<Rectangle>().SetSize({100, 50});
  Text& text = element.Add<Text>();
  text.Set("l");
  text.bold = true;
  text.fontSize = 60;
  element.SetPosition({50, 50, 0});
  Paint();
  const auto& corners = text.Glyphs()[0].corners;
  // Corners count from the element's position. These are copies, so they still tell the old place
  // after the corners are moved below.
  const Vec2 from = Vec2(50) + corners[0], to = Vec2(50) + corners[2];
  EXPECT_GT(Covered(from, to), 0.75f);
  // Both sides are amounts of ink in pixels, share times area. The second region is 3 wider and
  // higher than the letter, to take in its soft edges.
  EXPECT_NEAR(Covered({0, 0}, {100, 100}) * 10000, Covered(from - Vec2(1), to + Vec2(2)) * (to.x - from.x + 3) * (to.y - from.y + 3), 30)
      << "nothing is drawn beside it";
  for (Vec2& corner : text.Glyphs()[0].corners) corner.x += 80;
  Paint();
  EXPECT_EQ(Covered({0, 0}, {100, 100}), 0);
  EXPECT_GT(Covered(from + Vec2(80, 0), to + Vec2(80, 0)), 0.75f);
}

}  // namespace
}  // namespace engine
