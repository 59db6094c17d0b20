// Real drawing, offscreen: shapes of known colours are drawn and single pixels looked at.

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/files.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/picture.h"
#include "engine/draw/png.h"
#include "engine/draw/recording.h"
#include "engine/draw/window.h"

namespace engine {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kWhite{1, 1, 1, 1}, kClear{0, 0, 0, 0};

std::shared_ptr<Texture> Painted(int width, int height, const std::function<Color(int, int)>& colorAt) {
  std::vector<std::uint8_t> pixels;
  for (int y = 0; y < height; ++y)  // from the top
    for (int x = 0; x < width; ++x) {
      const Color c = colorAt(x, y);
      for (const float part : {c.r * c.a, c.g * c.a, c.b * c.a, c.a}) pixels.push_back(std::uint8_t(part * 255 + 0.5f));
    }
  return Texture::FromPixels(width, height, pixels.data());
}

std::array<Vec3, 4> Corners(float left, float bottom, float right, float top, float z = 0) {
  return {Vec3(left, bottom, z), Vec3(left, top, z), Vec3(right, top, z), Vec3(right, bottom, z)};
}

// A canvas of 100 by 100 pixels, (0, 0) in the lower left.
class Drawing : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(Window::Open({.headless = true, .width = 100, .height = 100}));
    target_ = Texture::ForDrawing(100, 100);
    state().Begin({100, 100});
    Mat4 pixels(1);
    pixels[0][0] = pixels[1][1] = 2.0f / 100, pixels[3] = {-1, -1, 0, 1};
    state().SetView(pixels, 1, 0);
  }
  void TearDown() override { Window::Close(); }
  DrawList::State& state() { return list.state(); }
  void Fill(float left, float bottom, float right, float top, const Color& color, std::shared_ptr<Texture> texture = nullptr) {
    list.Quad(texture, Corners(left, bottom, right, top).data(), {{0, 0}, {1, 1}}, color);
  }
  Color At(int x, int y) {
    if (pixels_.empty()) {
      Paint(state(), target_.get());
      pixels_ = target_->Pixels();
      if (const char* folder = std::getenv("PICTURES"))
        WritePng(std::filesystem::path(folder) / (testing::UnitTest::GetInstance()->current_test_info()->name() + std::string(".png")),
                 {100, 100, pixels_});
    }
    const std::uint8_t* p = &pixels_[std::size_t((99 - y) * 100 + x) * 4];
    return {p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f};
  }
  void Expect(int x, int y, const Color& premultiplied) {
    const Color is = At(x, y);
    const auto isNear = [](float a, float b) { return std::abs(a - b) <= 0.02f; };
    EXPECT_TRUE(isNear(is.r, premultiplied.r) && isNear(is.g, premultiplied.g) && isNear(is.b, premultiplied.b) &&
                isNear(is.a, premultiplied.a))
        << "at " << x << ", " << y << " is " << is.r << " " << is.g << " " << is.b << " " << is.a;
  }
  int DrawCalls() {
    return int(std::count_if(state().commands.begin(), state().commands.end(), [](auto& c) { return c.kind == DrawCommand::Shapes; }));
  }
  DrawList list;

 private:
  std::shared_ptr<Texture> target_;
  PictureBytes pixels_;
};

TEST_F(Drawing, ShowsPicturesUprightTintedAndMixedWithWhatLiesBelow) {
  const auto halves = Painted(8, 8, [](int, int y) { return y < 4 ? kWhite : kBlue; });  // white above
  Fill(0, 0, 100, 100, kGreen);
  Fill(10, 10, 50, 50, {1, 0.5f, 1, 1}, halves);
  Fill(60, 10, 90, 50, {1, 1, 1, 0.5f}, halves);
  list.SetMaterial({.additive = true});
  Fill(10, 60, 50, 90, {1, 0, 0, 0.5f});
  list.SetMaterial({.grey = true});
  Fill(60, 60, 90, 90, kWhite, halves);

  Expect(5, 5, kGreen);
  Expect(30, 45, {1, 0.5f, 1, 1});
  Expect(30, 15, kBlue);
  Expect(75, 45, {0.5f, 1, 0.5f, 1});
  Expect(75, 15, {0, 0.5f, 0.5f, 1});
  Expect(30, 75, {0.5f, 1, 0, 1});
  Expect(75, 65, {0.114f, 0.114f, 0.114f, 1});
}

TEST_F(Drawing, ClipsCutEachOtherAndEndWithTheirPop) {
  list.PushClip(Corners(20, 20, 80, 80).data());
  list.PushClip(Corners(50, 0, 100, 60).data());
  Fill(0, 0, 100, 100, kRed);
  list.PopClip();
  list.PopClip();
  Fill(0, 0, 10, 10, kBlue);
  list.PushClip(Corners(40, 90, 40, 95).data());  // without any width
  Fill(0, 85, 100, 100, kGreen);
  list.PopClip();

  Expect(60, 40, kRed);
  Expect(51, 21, kRed);
  Expect(48, 40, kClear);
  Expect(60, 62, kClear);
  Expect(60, 18, kClear);
  Expect(82, 40, kClear);
  Expect(5, 5, kBlue);
  Expect(40, 92, kClear);
}

TEST_F(Drawing, AGroupFadesWithoutSeamsAndTakesOneColourOrAnOutline) {
  const auto group = [&](const GroupEffect& effect, float left, float bottom) {
    Box3 bounds;
    bounds.Add({left, bottom, 0}), bounds.Add({left + 30, bottom + 30, 0});
    list.BeginGroup(effect, bounds);
    Fill(left, bottom, left + 20, bottom + 20, kRed);
    Fill(left + 10, bottom + 10, left + 30, bottom + 30, kBlue);
    list.EndGroup();
  };
  group({.alpha = 0.5f}, 10, 10);
  group({.flat = {0, 1, 0, 1}}, 60, 10);
  group({.outline = kWhite, .outlineWidth = 4}, 10, 60);

  Expect(12, 12, {0.5f, 0, 0, 0.5f});
  Expect(25, 25, {0, 0, 0.5f, 0.5f});  // red and blue overlap, the red does not shine through
  Expect(35, 12, kClear);
  Expect(62, 12, kGreen);
  Expect(85, 35, kGreen);
  Expect(12, 62, kRed);
  Expect(8, 70, kWhite);
  Expect(4, 70, kClear);
  Expect(42, 88, kWhite);
}

TEST_F(Drawing, MasksCutInsideAndOutsideAlsoWithinAGroup) {
  const auto disc = Painted(64, 64, [](int x, int y) { return std::hypot(x - 31.5f, y - 31.5f) < 30 ? kWhite : kClear; });
  state().BeginMask({{20, 20}, {80, 80}});
  state().AddQuad(disc, Corners(20, 20, 80, 80).data(), {{0, 0}, {1, 1}}, PackColor({0, 0, 0, 0.5f}));
  state().EndMask();
  list.SetMaterial({.mask = MaskUse::VisibleInside});
  Fill(0, 0, 100, 50, kRed);
  list.SetMaterial({.mask = MaskUse::VisibleOutside});
  Box3 upper;
  upper.Add({0, 50, 0}), upper.Add({100, 100, 0});
  list.BeginGroup({.alpha = 0.5f}, upper);
  Fill(0, 50, 100, 100, kBlue);
  list.EndGroup();

  Expect(50, 25, kRed);
  Expect(50, 18, kClear);
  Expect(24, 24, kClear);  // the disc's corner
  Expect(50, 75, kClear);
  Expect(24, 76, {0, 0, 0.5f, 0.5f});
  Expect(50, 95, {0, 0, 0.5f, 0.5f});
}

TEST_F(Drawing, AMaskThatFillsThePictureNeedsNoDrawing) {
  EXPECT_TRUE(state().IsFilledBy(Corners(0, 0, 100, 100).data()));
  EXPECT_TRUE(state().IsFilledBy(Corners(150, -10, -10, 110).data())) << "mirrored";
  EXPECT_FALSE(state().IsFilledBy(Corners(0, 0, 99, 100).data()));
  EXPECT_FALSE(state().IsFilledBy(Corners(200, 0, 300, 100).data()));
  state().MaskEverything();
  list.SetMaterial({.mask = MaskUse::VisibleInside});
  Fill(0, 0, 50, 100, kRed);
  list.SetMaterial({.mask = MaskUse::VisibleOutside});
  Fill(0, 0, 100, 100, kBlue);
  EXPECT_EQ(state().commands.size(), 1u);
  Expect(25, 50, kRed);
  Expect(75, 50, kClear);
}

TEST_F(Drawing, OfAPictureWithAnOutlineOnlyThatIsPainted) {
  const auto leaf = Painted(8, 8, [](int, int) { return kWhite; });
  leaf->outlines = {{{0, 0}, {1, 1}, {{0, 0}, {0, 1}, {1, 1}}, {0, 1, 2}}};  // its upper left half
  Fill(10, 10, 50, 50, kRed, leaf);
  list.Quad(leaf, Corners(60, 10, 90, 50).data(), {{0, 0}, {0.5f, 1}}, kGreen);  // a part of it, which has none
  const auto nothing = Painted(8, 8, [](int, int) { return kClear; });
  nothing->outlines = leaf->outlines;
  list.SetMaterial({.hole = true});
  Fill(10, 60, 50, 90, kBlue, nothing);  // all around the picture, too

  Expect(15, 45, kRed);
  Expect(45, 15, kClear);
  Expect(85, 15, kGreen);
  Expect(45, 62, kBlue);
}

TEST_F(Drawing, ShapesOfOneTextureGoInOneCallAndWhatIsNotSeenIsLeftOut) {
  const auto atlas = Painted(8, 8, [](int, int) { return kWhite; });
  for (int i = 0; i < 200; ++i) Fill(float(i % 20) * 5, float(i / 20) * 10, float(i % 20) * 5 + 4, float(i / 20) * 10 + 8, kRed, atlas);
  Fill(120, 0, 150, 50, kRed, atlas);
  Fill(20, 20, 40, 40, {1, 1, 1, 0}, atlas);
  EXPECT_EQ(DrawCalls(), 1);
  EXPECT_EQ(state().vertices.size(), 800u);
  Box3 aside;
  aside.Add({200, 0, 0}), aside.Add({300, 100, 0});
  list.BeginGroup({.alpha = 0.5f}, aside);
  Fill(200, 0, 300, 100, kRed, atlas);
  list.EndGroup();
  EXPECT_EQ(state().commands.size(), 1u) << "a group out of sight costs nothing";
}

TEST_F(Drawing, ThingsStrewnAboutNeedFewCallsAndStillCoverEachOther) {
  const auto make = [] { return Painted(8, 8, [](int, int) { return kWhite; }); };
  const std::shared_ptr<Texture> textures[3] = {make(), make(), make()};
  const Color colors[3] = {kRed, kGreen, kBlue};
  for (int i = 0; i < 9; ++i) {  // 32 pixels apart, in turn
    const float x = float(i % 3) * 32 + 8, y = float(i / 3) * 32 + 8;
    Fill(x, y, x + 16, y + 16, colors[i % 3], textures[i % 3]);
  }
  EXPECT_EQ(DrawCalls(), 3);
  for (int i = 0; i < 3; ++i) Fill(40 + float(i) * 4, 40, 60, 56, colors[i], textures[i]);  // a pile
  Fill(41, 41, 43, 55, kWhite, textures[0]);

  Expect(42, 50, kWhite);
  Expect(46, 50, kGreen);
  Expect(55, 50, kBlue);
  Expect(16, 48, kRed);
}

// A small file may claim a size for which no machine has the memory.
TEST(ForeignPictures, AreRefusedWhenTheyClaimToBeHuge) {
  const auto file = std::filesystem::temp_directory_path() / ("pets-picture-" + std::to_string(getpid()) + ".png");
  for (const auto& [width, isRead] : {std::pair(4096, true), {4097, false}}) {
    ASSERT_TRUE(WritePng(file, {width, 2, PictureBytes(std::size_t(width) * 8, 255)}));
    EXPECT_EQ(DecodePicture(Files::Read(file).value()).width == width, isRead) << width;
    EXPECT_EQ(ReadPng(file).width, width) << "our own may be larger";
  }
  std::filesystem::remove(file);
}

TEST(WindowSize, HasTheShapeOfTheScreenAndLies) {
  const struct {
    glm::ivec2 screen, free, window;
  } cases[] = {{{1920, 1080}, {1920, 1080}, {1920, 1080}}, {{1024, 768}, {1024, 768}, {1024, 768}},   {{2048, 1536}, {2048, 1496}, {1440, 1080}},
               {{1080, 1920}, {1080, 1920}, {1080, 608}},  {{5120, 1440}, {5120, 1440}, {2640, 1080}}, {{1280, 1024}, {1280, 1024}, {1280, 960}}};
  for (const auto& [screen, free, window] : cases) EXPECT_EQ(Window::SizeFor(screen, free, 1080), window) << screen.x << " x " << screen.y;
}

}  // namespace
}  // namespace engine
