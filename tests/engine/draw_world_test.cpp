// What cameras show of the world: which thing covers which, where places on the screen are, effects of whole objects.

#include "engine/draw/frame.h"
#include "engine/draw/png.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "support/world.h"

namespace engine {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1}, kWhite{1, 1, 1, 1};

Asset<Sprite> Picture(int width, int height, const std::function<Color(int, int)>& colorAt, Vec4 border = Vec4(0)) {
  std::vector<std::uint8_t> pixels;
  for (int y = 0; y < height; ++y)  // from the top
    for (int x = 0; x < width; ++x) {
      const Color c = colorAt(x, y);
      for (const float part : {c.r * c.a, c.g * c.a, c.b * c.a, c.a}) pixels.push_back(static_cast<std::uint8_t>(part * 255 + 0.5f));
    }
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = Texture::FromPixels(width, height, pixels.data(), false);
  sprite->uv = {{0, 0}, {1, 1}};
  sprite->size = {width, height};
  sprite->border = border;
  return Asset<Sprite>(sprite);
}
Asset<Sprite> Plain(int width, int height) {
  return Picture(width, height, [](int, int) { return kWhite; });
}

// Two units wide and one high, 200 by 100 pixels, the world's origin in the middle.
class DrawnWorld : public World {
 protected:
  void SetUp() override {
    Write("settings.json", R"({ "sortingLayers": ["Background", "Default", "Front"] })");
    Open(true);
  }
  void Open(bool draw) {
    ASSERT_TRUE(MainLoop::Start(
        {.headless = true, .draw = draw, .seed = 1, .data = folder / "data", .content = folder / "content", .width = 200, .height = 100}));
    Object& object = Object::Create("camera");
    object.SetPosition({0, 0, -10});
    camera = &object.Add<Camera>();
    camera->orthographic = true, camera->size = 0.5f, camera->background = kBlack;
  }
  SpriteRenderer& Box(const Color& color, Vec3 place = Vec3(0), Object* parent = nullptr, int width = 40, int height = 40) {
    Object& object = Object::Create("box", parent);
    object.SetPosition(place);
    auto& box = object.Add<SpriteRenderer>();
    box.sprite = Plain(width, height), box.color = color;
    return box;
  }
  void Look() {
    Frames();
    ASSERT_TRUE(MainLoop::SavePicture(folder / "picture.png"));
    pixels_ = ReadPng(folder / "picture.png");
    if (const char* pictures = std::getenv("PICTURES"))
      WritePng(std::filesystem::path(pictures) / (testing::UnitTest::GetInstance()->current_test_info()->name() + std::string(".png")),
               pixels_);
  }
  Color At(int x, int y) const {  // pixels from the middle; rounded to tenths
    const std::uint8_t* p = &pixels_.rgba[static_cast<std::size_t>((49 - y) * 200 + x + 100) * 4];
    const auto part = [](std::uint8_t value) { return std::round(static_cast<float>(value) / 25.5f) / 10; };
    return {part(p[0]), part(p[1]), part(p[2]), part(p[3])};
  }
  Camera* camera = nullptr;

 private:
  Pixels pixels_;
};

// --- room on the card ----------------------------------------------------------------------------

TEST_F(DrawnWorld, PicturesTakeNoMoreMemoryThanTheySeemLargeAndLeaveWhenOthersNeedIt) {
  constexpr int kSide = 160, kWhole = kSide * kSide * 4;
  const auto sprite = std::make_shared<Sprite>();
  const auto unpack = [] { return Texture::Contents{PictureBytes(kWhole, 255), true}; };
  sprite->texture = Texture::Later(kSide, kSide, unpack, true);
  sprite->uv = {{0, 0}, {1, 1}}, sprite->size = {kSide, kSide};
  SpriteRenderer& box = Box(kRed);
  box.sprite = Asset<Sprite>(sprite);
  const auto looksWell = [&] { return Look(), At(0, 0) == kRed && At(19, 19) == kRed && At(90, 0) == kBlack; };

  box.object().SetLocalScale(Vec3(0.25f));
  EXPECT_TRUE(looksWell());
  EXPECT_LT(sprite->texture->Bytes(), kWhole / 8);
  box.object().SetLocalScale(Vec3(1));
  EXPECT_TRUE(looksWell());
  EXPECT_GT(sprite->texture->Bytes(), kWhole);

  const std::shared_ptr<Texture> large[] = {Texture::ForDrawing(4096, 4096), Texture::ForDrawing(4096, 2048)};
  EXPECT_GT(sprite->texture->Bytes(), 0u) << "it was just drawn";
  Frames();
  const auto another = Texture::ForDrawing(100, 100);
  EXPECT_EQ(sprite->texture->Bytes(), 0u);
  EXPECT_TRUE(looksWell()) << "after it came back";
}

TEST_F(DrawnWorld, WhatIsPreparedAheadStaysOffAFullCardUntilItIsDrawn) {
  constexpr int kSide = 1200;
  const auto unpack = [] { return Texture::Contents{PictureBytes(kSide * kSide * 4, 255), true}; };
  const auto sprite = std::make_shared<Sprite>();
  sprite->texture = Texture::Later(kSide, kSide, unpack, true);
  sprite->uv = {{0, 0}, {1, 1}}, sprite->size = {40, 40};
  const std::shared_ptr<Texture> full[] = {Texture::ForDrawing(4096, 4096), Texture::ForDrawing(3072, 2048)};
  for (int frames = 0; !sprite->texture->PrepareAhead(); ++frames) {
    ASSERT_LT(frames, 600) << "whoever waits for it goes on";
    Tasks::FinishAll();
    Frames();
  }
  EXPECT_EQ(sprite->texture->Bytes(), 0u);
  Box(kRed).sprite = Asset<Sprite>(sprite);
  Look();
  EXPECT_EQ(At(0, 0), kRed);
}

// --- order ---------------------------------------------------------------------------------------

TEST_F(DrawnWorld, ThingsCoverEachOtherByLayerGroupOrderAndDepth) {
  struct Side {
    std::string layer;
    int order = 0;
    float z = 0;
    std::optional<int> groupOrder = {};
    float groupZ = 0;
  };
  struct Case {
    const char* what;
    Side over, under;
  };
  const Case cases[] = {
      {"layer before order", {"Front", -5}, {"Default", 5}},
      {"no name is the default layer", {""}, {"Background", 3}},
      {"order before depth", {"", 1, 3}, {"", 0, -3}},
      {"the nearer in front", {"", 0, -0.00001f}, {"", 0, 0}},
      {"also far away", {"", 0, 7.00001f}, {"", 0, 7.00002f}},
      {"a group goes as one", {"", 0, 0, 1}, {"Front", 9, -4, 0}},
      {"a group is as near as its object", {"", 0, 5, 0, -1}, {"", 0, -5, 0, 0}},
      {"a group among single things", {"Background", 0, 5, 1}, {"", 0, -5}},
  };
  for (const Case& one : cases) {
    const auto put = [&](const Side& side, const Color& color) -> SpriteRenderer& {
      Object* group = nullptr;
      if (side.groupOrder) {
        group = &Object::Create("group");
        group->SetPosition({0, 0, side.groupZ});
        group->Add<SortingGroup>().order = *side.groupOrder;
      }
      SpriteRenderer& box = Box(color, {0, 0, side.z}, group);
      box.SetSorting(side.layer, side.order);
      return box;
    };
    for (const bool overFirst : {true, false}) {
      SpriteRenderer& first = put(overFirst ? one.over : one.under, overFirst ? kGreen : kRed);
      SpriteRenderer& second = put(overFirst ? one.under : one.over, overFirst ? kRed : kGreen);
      Look();
      EXPECT_EQ(At(0, 0), kGreen) << one.what;
      EXPECT_EQ(IsDrawnOver(first, second), overFirst) << one.what;
      EXPECT_EQ(IsDrawnOver(second, first), !overFirst) << one.what;
      for (SpriteRenderer* box : {&first, &second}) (box->object().Parent() ? box->object().Parent() : &box->object())->DestroyNow();
    }
  }
}

// --- cameras -------------------------------------------------------------------------------------

TEST_F(DrawnWorld, CamerasShowTheirLayersOneOverTheOther) {
  const int front = Layers::Named("Map");
  SpriteRenderer& near = Box(kRed, {0, 0, -5});
  SpriteRenderer& far = Box(kBlue, {0.2f, 0, 5});
  far.object().SetLayer(front);
  camera->layers.bits = ~(1u << front);
  Object& object = Object::Create("second");
  object.SetPosition({0, 0, -10});
  auto& second = object.Add<Camera>();
  second.orthographic = true, second.size = 0.5f, second.clears = false, second.depth = 1;
  second.layers.bits = 1u << front;
  Look();
  EXPECT_EQ(At(10, 0), kBlue);
  EXPECT_EQ(At(-10, 0), kRed);
  EXPECT_TRUE(near.IsOnScreen());
  second.depth = -1;  // now the first camera clears what it drew
  Look();
  EXPECT_EQ(At(10, 0), kRed);
  EXPECT_EQ(At(30, 0), kBlack);
}

TEST_F(DrawnWorld, PlacesOnTheScreenAndInTheWorldAreOneAndTheSame) {
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    for (const Vec3 euler : {Vec3(0), Vec3(20, 30, 10)}) {
      camera->object().SetEuler(euler);
      for (const Vec2 screen : {Vec2(100, 50), Vec2(0, 0), Vec2(170, 90)}) {
        const Vec3 world = camera->ScreenToWorld(screen, 8), back = camera->WorldToScreen(world);
        EXPECT_LT(glm::distance(back, Vec3(screen, 8)), 0.01f);
        const Ray ray = camera->ScreenRay(screen);
        EXPECT_LT(glm::length(glm::cross(world - ray.from, ray.direction)), 1e-4f);
        const Vec4 clip = camera->Projection() * camera->View() * Vec4(world, 1);
        EXPECT_LT(glm::distance(Vec2(clip) / clip.w, screen / Vec2(100, 50) - 1.0f), 1e-4f) << "drawn elsewhere than counted";
      }
    }
  }
  camera->object().SetEuler({0, 0, 0});
  camera->orthographic = false;
  EXPECT_GT(camera->ScreenToWorld({150, 50}, 5).x, 0) << "x goes right";
  EXPECT_GT(camera->ScreenToWorld({100, 80}, 5).y, 0) << "y goes up";
  EXPECT_NEAR(camera->ScreenToWorld({100, 50}, 5).z, -5, 1e-5f) << "z goes into the room";
}

TEST_F(DrawnWorld, WithoutDrawingThingsStillKnowWhetherTheyAreSeen) {
  MainLoop::Stop();
  Open(false);
  SpriteRenderer& box = Box(kRed);
  EXPECT_TRUE(box.IsOnScreen());
  box.object().SetPosition({1.15f, 0, 0});
  EXPECT_TRUE(box.IsOnScreen()) << "its edge still is";
  box.object().SetPosition({1.25f, 0, 0});
  EXPECT_FALSE(box.IsOnScreen());
  box.object().SetPosition({0, 0, -20});
  EXPECT_FALSE(box.IsOnScreen()) << "behind the camera";
  box.object().SetPosition({0, 0, 0});
  box.object().SetActive(false);
  EXPECT_FALSE(box.IsOnScreen());
  EXPECT_FALSE(MainLoop::SavePicture(folder / "none.png"));
}

TEST_F(DrawnWorld, AResizeIsToldOnceItHasSettled) {
  int told = 0;
  Tracked me;
  Screen::onResized.Add(me, [&] { ++told; });
  for (int width = 210; width <= 300; width += 10) {
    Window::Resize(width, 100);
    Frames(3);
  }
  EXPECT_EQ(Screen::Size(), Vec2(300, 100)) << "cameras follow at once";
  EXPECT_EQ(told, 0);
  Frames(60);
  EXPECT_EQ(told, 1);
}

// --- sprites and effects -------------------------------------------------------------------------

TEST_F(DrawnWorld, SpritesStretchBetweenTheirBordersAndMirrorAroundTheirPivot) {
  const auto colorAt = [](int x, int y) { return x < 10 ? kRed : x >= 20 ? kBlue : y < 10 ? kGreen : kWhite; };
  const auto framed = Picture(30, 30, colorAt, Vec4(10));
  SpriteRenderer& panel = Box(kWhite, {-0.5f, 0, 0});
  panel.sprite = framed, panel.size = {0.8f, 0.6f};
  SpriteRenderer& small = Box(kWhite, {0.5f, 0, 0});
  auto hanging = std::make_shared<Sprite>(*framed);
  hanging->pivot = {0, 1};
  small.sprite = Asset<Sprite>(std::shared_ptr<const Sprite>(hanging)), small.flipX = true;
  Look();
  EXPECT_EQ(At(-88, 0), kRed);
  EXPECT_EQ(At(-75, 0), kWhite) << "the border keeps its width";
  EXPECT_EQ(At(-50, 28), kGreen);
  EXPECT_EQ(At(-50, 12), kWhite);
  EXPECT_EQ(At(-12, 0), kBlue);
  EXPECT_EQ(At(48, -15), kRed);
  EXPECT_EQ(At(22, -15), kBlue);
  EXPECT_EQ(At(52, -15), kBlack);
  EXPECT_EQ(At(48, 5), kBlack);
  EXPECT_LT(glm::distance(small.Bounds().min, Vec3(0.2f, -0.3f, 0)), 1e-5f);
  EXPECT_LT(glm::distance(small.Bounds().max, Vec3(0.5f, 0, 0)), 1e-5f);
}

TEST_F(DrawnWorld, MasksCutOnlyThoseWhoAskForIt) {
  Object& window = Object::Create("window");
  window.Add<SpriteMask>().sprite = Plain(40, 40);
  SpriteRenderer& inside = Box(kRed, {0, 0, 0}, nullptr, 200, 20);
  inside.mask = MaskUse::VisibleInside;
  Box(kGreen, {0, 0.3f, 0}, nullptr, 200, 20);
  Box(kBlue, {0, -0.15f, 0}, nullptr, 200, 20).mask = MaskUse::VisibleOutside;
  Look();
  EXPECT_EQ(At(0, 5), kRed);
  EXPECT_EQ(At(25, 5), kBlack);
  EXPECT_EQ(At(0, 30), kGreen);
  EXPECT_EQ(At(0, -15), kBlack);
  EXPECT_EQ(At(25, -15), kBlue);
  window.SetActive(false);
  Look();
  EXPECT_EQ(At(0, 5), kBlack) << "without a mask nothing is inside";
  EXPECT_EQ(At(0, -15), kBlue);
}

TEST_F(DrawnWorld, AnObjectFadesAsOnePictureAndCanBeDrawnIntoATexture) {
  Object& pet = Object::Create("pet");
  auto& picture = pet.Add<PictureGroup>();
  Box(kRed, {-0.1f, 0, 0}, &pet);
  Box(kBlue, {0.1f, 0, -1}, &pet).outlineWidth = 5;
  picture.alpha = 0.5f;
  Look();
  EXPECT_EQ(At(-20, 0), (Color{0.5f, 0, 0, 1}));
  EXPECT_EQ(At(0, 0), (Color{0, 0, 0.5f, 1})) << "what is covered does not shine through";
  EXPECT_EQ(At(-12, 0), (Color{0.5f, 0.5f, 0.5f, 1})) << "the outline";
  picture.alpha = 1, picture.flat = kGreen;
  Look();
  EXPECT_EQ(At(-20, 0), kGreen);
  EXPECT_EQ(At(10, 0), kGreen);

  picture.flat.a = 0;
  Box(kWhite, {0, 0, -5});  // not part of the pet
  const auto texture = Texture::ForDrawing(40, 20);
  DrawInto(*texture, pet, {{-0.4f, -0.2f}, {0.4f, 0.2f}});
  const auto pixels = texture->Pixels();
  const auto at = [&](int x, int y) {
    return std::array{pixels[static_cast<std::size_t>(y * 40 + x) * 4], pixels[static_cast<std::size_t>(y * 40 + x) * 4 + 2],
                      pixels[static_cast<std::size_t>(y * 40 + x) * 4 + 3]};
  };
  EXPECT_EQ(at(8, 10), (std::array<std::uint8_t, 3>{255, 0, 255}));
  EXPECT_EQ(at(25, 10), (std::array<std::uint8_t, 3>{0, 255, 255}));
  EXPECT_EQ(at(2, 10), (std::array<std::uint8_t, 3>{0, 0, 0}));
}

TEST_F(DrawnWorld, LinesKeepTheirWidthInBendsAndRepeatTheirPicture) {
  auto& line = Object::Create("line").Add<LineRenderer>();
  line.startWidth = line.endWidth = 0.2f;
  line.points = {{-0.8f, -0.3f, 0}, {-0.4f, -0.3f, 0}, {-0.4f, 0.3f, 0}};
  auto& dotted = Object::Create("dotted").Add<LineRenderer>();
  dotted.startWidth = dotted.endWidth = 0.2f, dotted.repeat = 0.2f;
  dotted.sprite = Picture(20, 20, [](int x, int) { return x < 10 ? kRed : kBlue; });
  dotted.points = {{0, 0, 0}, {0.5f, 0, 0}, {0.8f, 0, 0}};
  Look();
  EXPECT_EQ(At(-60, -30), kWhite);
  EXPECT_EQ(At(-60, -23), kWhite);
  EXPECT_EQ(At(-60, -18), kBlack);
  EXPECT_EQ(At(-33, -37), kWhite) << "the outer corner is filled";
  EXPECT_EQ(At(-40, 25), kWhite);
  for (const int x : {5, 25, 45, 65}) EXPECT_EQ(At(x, 0), kRed) << x;
  for (const int x : {15, 35, 55, 75}) EXPECT_EQ(At(x, 0), kBlue) << x;
}

TEST_F(DrawnWorld, ATrailFollowsAndFades) {
  Object& star = Object::Create("star");
  star.SetPosition({-0.8f, 0, 0});
  auto& trail = star.Add<TrailRenderer>();
  trail.startWidth = trail.endWidth = 0.2f, trail.time = 0.5f;
  Tweens::Move(star, {0.8f, 0, 0}, 0.5f);
  Frames(29);
  Look();
  EXPECT_EQ(At(0, 0), kWhite);
  EXPECT_EQ(At(-60, 0), kWhite);
  Frames(15);
  Look();
  EXPECT_EQ(At(-60, 0), kBlack);
  EXPECT_EQ(At(60, 0), kWhite);
  Frames(31);
  EXPECT_NEAR(trail.Bounds().Size().x, 0.4f, 1e-5f) << "only the place where it rests";
}

TEST_F(DrawnWorld, TheHoleInTheCurtainOpensAndCloses) {
  Box(kGreen, {0, 0, 0}, nullptr, 200, 100);
  Object& canvas = Object::Create("canvas");
  canvas.Add<Canvas>().reference = {200, 100};
  Object& object = Object::Create("hole", &canvas);
  object.Add<Rectangle>().SetSize({20, 20});
  auto& hole = object.Add<CurtainHole>();
  hole.sprite = Picture(20, 20, [](int x, int y) { return std::hypot(x - 9.5f, y - 9.5f) < 9 ? kWhite : Color{0, 0, 0, 0}; });
  hole.color = kRed;
  const struct {
    float scale;
    Color middle, side, corner;
  } cases[] = {{0, kRed, kRed, kRed}, {2, kGreen, kRed, kRed}, {6, kGreen, kGreen, kRed}, {14, kGreen, kGreen, kGreen}};
  for (const auto& one : cases) {
    object.SetLocalScale(Vec3(one.scale));
    Look();
    EXPECT_EQ(At(0, 0), one.middle) << one.scale;
    EXPECT_EQ(At(40, 0), one.side) << one.scale;
    EXPECT_EQ(At(97, 47), one.corner) << one.scale;
  }
}

}  // namespace
}  // namespace engine
