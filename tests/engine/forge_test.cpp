// What the build makes of drawings, checked on small ones: the real program runs, the game's own readers read.
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/base/files.h"
#include "engine/draw/pack.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"
#include "engine/play/content_check.h"
#include "engine/skeleton/data.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

class Forge : public testing::Test {
 protected:
  Forge() {
    fs::remove_all(folder);
    Files::SetFolders(folder / "saves", folder / "out");
  }
  ~Forge() override { fs::remove_all(folder); }

  void Write(const std::string& file, const std::string& text) {
    fs::create_directories((folder / "content" / file).parent_path());
    std::ofstream(folder / "content" / file) << text;
  }
  // Runs it; gives its exit code and keeps what it said.
  int Run() {
    const std::string command = "FORGE_CACHE=" + (folder / "kept").string() + " " PETS_FORGE " " + (folder / "content").string() + " " +
                                (folder / "out").string() + " 2>&1";
    said.clear();
    FILE* pipe = popen(command.c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;) said += static_cast<char>(c);
    return WEXITSTATUS(pclose(pipe));
  }
  bool Said(const std::string& text) const { return said.find(text) != said.npos; }

  template <class T>
  T Read(const std::string& file) {
    T record;
    const auto bytes = Files::Read(Files::Shipped() / file);
    EXPECT_TRUE(bytes) << file;
    ReadContext context;
    if (bytes) ReadJson(Json::from_cbor(*bytes), record, context);
    return record;
  }
  Pixels Page(const std::string& name) { return UnpackPage(Files::Read(Files::Shipped() / (name + ".page")).value_or("")); }

  const fs::path folder = fs::temp_directory_path() / ("forge_test." + std::to_string(getpid()));
  std::string said;
};

std::string Svg(const std::string& inside, const std::string& view = "-50 -90 100 100") {
  return "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' viewBox='" + view + "'>\n" + inside +
         "</svg>\n";
}

// Soft edges, see-through parts, a clip, shared shapes, an isolated group and a gradient of the same name as a piece.
const std::string kToy = Svg(R"svg(
  <defs>
    <radialGradient id="body"><stop offset="0" stop-color="#ffd592"/><stop offset="1" stop-color="#dd914f" stop-opacity="0.6"/></radialGradient>
    <ellipse id="shape" cx="3.3" cy="-41" rx="33.5" ry="27.2"/>
    <clipPath id="clip"><use xlink:href="#shape"/></clipPath>
  </defs>
  <g id="shadow"><ellipse cx="2" cy="-3" rx="40" ry="6" fill="#6b4560" fill-opacity="0.35"/></g>
  <g id="body"><use xlink:href="#shape" fill="url(#body)"/></g>
  <g id="patch"><g clip-path="url(#clip)" style="isolation: isolate"><circle cx="25" cy="-55" r="18" fill="#b296f4"/></g></g>
  <g id="ears">
    <g transform="translate(-20 -70) rotate(-20)"><g id="ear-left" opacity="0.8"><ellipse rx="6" ry="17" fill="#62d8b6"/></g></g>
    <g id="ear-right"><ellipse cx="24" cy="-70" rx="6" ry="17" fill="#62d8b6"/></g>
  </g>
)svg");

void LayOver(Pixels& all, const Pixels& page, const SheetPicture& picture, float scale, Vec2 upperLeft) {
  const int width = int(std::lround(picture.size.x * scale)), height = int(std::lround(picture.size.y * scale));
  const int fromX = int(std::lround(picture.uvMin.x * page.width)), fromY = int(std::lround(picture.uvMin.y * page.height));
  const int toX = int(std::lround((picture.corner.x - upperLeft.x) * scale));
  const int toY = int(std::lround((upperLeft.y - picture.corner.y - picture.size.y) * scale));
  for (int y = std::max(0, -toY); y < height && toY + y < all.height; ++y)
    for (int x = std::max(0, -toX); x < width && toX + x < all.width; ++x) {
      const std::uint8_t* from = &page.rgba[(std::size_t(fromY + y) * page.width + fromX + x) * 4];
      std::uint8_t* to = &all.rgba[(std::size_t(toY + y) * all.width + toX + x) * 4];
      for (int c = 0; c < 4; ++c) to[c] = std::uint8_t(std::min(255, from[c] + to[c] * (255 - from[3]) / 255));
    }
}

TEST_F(Forge, PiecesPutTogetherShowTheDrawingWithoutSeams) {
  Write("pictures.json", R"({ "": { "scale": 1.3, "apart": ["shadow", "*-right"] } })");
  Write("art/toy.svg", kToy);
  ASSERT_EQ(Run(), 0) << said;
  const auto sheet = Read<SheetFile>("art/toy.sheet");
  ASSERT_EQ(sheet.pictures.size(), 6u);
  EXPECT_EQ(sheet.pages.size(), 4u) << "the shadow, the right ear, all other pieces, and the whole";
  const SheetPicture& whole = sheet.pictures.back();
  ASSERT_EQ(whole.name, "");
  const int width = int(std::lround(whole.size.x * 1.3f)), height = int(std::lround(whole.size.y * 1.3f));
  Pixels expected{width, height, PictureBytes(std::size_t(width) * height * 4, 0)}, together = expected;
  const Vec2 upperLeft{whole.corner.x, whole.corner.y + whole.size.y};
  LayOver(expected, Page(sheet.pages[whole.page]), whole, 1.3f, upperLeft);
  for (const SheetPicture& piece : sheet.pictures)
    if (!piece.name.empty()) LayOver(together, Page(sheet.pages[piece.page]), piece, 1.3f, upperLeft);
  int worst = 0;
  for (std::size_t i = 0; i < expected.rgba.size(); ++i) worst = std::max(worst, std::abs(expected.rgba[i] - together.rgba[i]));
  EXPECT_LE(worst, 4);
}

TEST_F(Forge, SpritesKeepTheirPlaceSizeAndMargins) {
  Write("pictures.json", R"({ "": { "scale": 2 }, "art/kit": { "things": true }, "art/wall": { "strips": 2 } })");
  Write("art/kit.svg", Svg(R"svg(<g transform="translate(20 30)"><g id="panel" data-box="0 0 60 40" data-cut="10 11 12 13">
    <rect x="1" y="1" width="58" height="38" rx="9" fill="#ffcb45"/></g></g>)svg",
                           "0 0 100 100"));
  Write("art/wall.svg", Svg("<rect width='100' height='60' fill='#dff0ea'/>", "0 0 100 60"));
  ASSERT_EQ(Run(), 0) << said;

  const auto panel = Sprite::Load("kit:panel");
  ASSERT_TRUE(panel);
  EXPECT_EQ(panel->size, Vec2(60, 40));
  EXPECT_EQ(panel->pivot, Vec2(0, 1)) << "its own 0,0 is the upper left corner of its box";
  EXPECT_EQ(panel->border, Vec4(10, 13, 12, 11));
  EXPECT_FALSE(Sprite::Load("kit")) << "there is no picture of a whole sheet of things";

  const auto right = Sprite::Load("wall:2");
  ASSERT_TRUE(right);
  EXPECT_EQ(right->size, Vec2(50, 60));
  EXPECT_EQ(right->pivot, Vec2(-1, 1)) << "strips at one place stand side by side";
  EXPECT_EQ(right->texture->width, 100);
}

// How many triangles of a picture's outline lie over a pixel; without an outline it is a rectangle.
int TimesPainted(const Outline* outline, Vec2 at) {
  if (!outline) return 1;
  int times = 0;
  for (std::size_t i = 0; i < outline->triangles.size(); i += 3) {
    const auto side = [&](int from, int to) {
      const Vec2 a = outline->corners[std::size_t(outline->triangles[i + std::size_t(from)])];
      const Vec2 b = outline->corners[std::size_t(outline->triangles[i + std::size_t(to)])];
      return (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x);
    };
    const float ab = side(0, 1), bc = side(1, 2), ca = side(2, 0);
    times += (ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0);
  }
  return times;
}

TEST_F(Forge, OutlinesLeaveOutWhatIsClearAndNothingElse) {
  Write("pictures.json", R"({ "": { "whole": false } })");
  Write("art/things.svg", Svg(R"svg(
    <g id="ray"><path d="M0,0L60,0L400,500L340,500Z" fill="#ffee88" fill-opacity="0.4"/></g>
    <g id="bay"><path d="M0,0V400H400V0H300V300H100V0Z" fill="#88ccff"/><circle cx="200" cy="60" r="50" fill="#ff8866"/></g>
    <g id="ring"><circle cx="150" cy="150" r="120" fill="none" stroke="#aa66cc" stroke-width="30"/><circle cx="150" cy="150" r="40"/></g>
    <g id="strip" data-box="0 0 400 300"><path d="M-9,200Q200,20 409,200V309H-9Z" fill="#77cc88"/></g>
    <g id="dot"><circle r="12"/></g>
    <g id="pane"><rect width="200" height="100" fill="#ffffff"/></g>)svg",
                              "-20 -20 600 600"));
  ASSERT_EQ(Run(), 0) << said;
  const struct {
    const char* name;
    float atMost;  // of its rectangle
  } cases[] = {{"ray", 0.35f}, {"bay", 0.85f}, {"ring", 0.9f}, {"strip", 0.8f}, {"dot", 1}, {"pane", 1}};
  const auto sheet = Read<SheetFile>("art/things.sheet");
  for (const auto& [name, atMost] : cases) {
    SCOPED_TRACE(name);
    const SheetPicture& picture = *std::ranges::find(sheet.pictures, std::string(name), &SheetPicture::name);
    const auto page = UnpackPage(Files::Read(Files::Shipped() / (sheet.pages[std::size_t(picture.page)] + ".page")).value());
    const auto found = std::ranges::find(page.outlines, picture.uvMin, &Outline::uvMin);
    const Outline* outline = found == page.outlines.end() ? nullptr : &*found;
    EXPECT_EQ(outline && outline->isSolid, std::string(name) == "pane");
    const Vec2 sides(page.width, page.height), from = picture.uvMin * sides, size = picture.uvMax * sides - from;
    int painted = 0, missed = 0, twice = 0;
    for (int y = 0; y < int(size.y); ++y)
      for (int x = 0; x < int(size.x); ++x) {
        const int times = TimesPainted(outline, {(float(x) + 0.503f) / size.x, 1 - (float(y) + 0.507f) / size.y});
        painted += times > 0, twice += times > 1;
        missed +=
            times == 0 && page.rgba[(std::size_t(int(from.y) + y) * std::size_t(page.width) + std::size_t(int(from.x) + x)) * 4 + 3] > 1;
      }
    EXPECT_EQ(missed, 0);
    EXPECT_EQ(twice, 0);
    EXPECT_LE(float(painted), atMost * size.x * size.y);
    if (std::string(name) != "strip") continue;
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 0), Vec2(1, 1)})
      EXPECT_TRUE(outline && std::ranges::count(outline->corners, corner)) << "the next strip couldn't join it without a gap";
  }
}

const std::string kFrog = Svg(R"(
  <style> .skin{ fill: #11aa11; stop-color: #11aa11 } .line { fill: none; stroke: #112233 } </style>
  <g id="joints" display="none">
    <circle id="joint-root" cx="0" cy="0"/><circle id="joint-arm" data-parent="body" cx="20" cy="-40"/>
    <circle id="joint-body" data-parent="root" cx="0" cy="-30"/>
  </g>
  <g id="parts">
    <g id="body" data-joint="body"><circle class="skin" cx="0" cy="-40" r="30"/></g>
    <g id="spots" data-joint="body" data-slot="back" data-look="spots" display="none"><circle cx="0" cy="-50" r="5"/></g>
    <g id="stripes" data-joint="body" data-slot="back" data-look="stripes"><circle cx="0" cy="-50" r="5"/></g>
    <g id="hat" data-joint="body"/>
    <g id="eyes-open" data-joint="body" data-slot="eyes" data-look="open half"><circle cx="9" cy="-50" r="5"/></g>
    <g id="lids" data-joint="body" data-slot="eyes" data-look="half" display="none"><circle cx="9" cy="-50" r="5"/></g>
  </g>
)");

TEST_F(Forge, EachBreedHasItsColoursLooksAndBuild) {
  Write("rigs/frog.svg", kFrog);
  Write("rigs/frog-breeds.json", R"({ "tree": { "slots": { "back": "spots" }, "colours": { "skin": "#ff0000" },
    "joints": { "arm": { "rotate": 10, "move": [3, 4], "scale": 2 } } }, "pond": {} })");
  Write("rigs/frog-skins.json", R"({ "statue": {} })");
  ASSERT_EQ(Run(), 0) << said;
  RigFile rig;
  ReadContext context;
  ASSERT_TRUE(UnpackRig(Files::Map(Files::Shipped() / "rigs/frog.rig"), rig, context));
  EXPECT_EQ(rig.skins, (std::vector<std::string>{"treeChild", "treeAdult", "pondChild", "pondAdult", "statue"}));
  EXPECT_EQ(Read<SkinData>("rigs/frog/statue.skin").grown, "") << "what has simple skins doesn't grow";
  ASSERT_EQ(rig.bones.size(), 3u);
  EXPECT_EQ(rig.bones[2].name, "arm") << "parents come first";
  EXPECT_EQ(rig.bones[2].place, Vec2(20, 40)) << "y goes up";
  EXPECT_EQ(rig.slots[3].looks, (std::vector<std::string>{"open", "half"}));
  EXPECT_EQ(rig.slots[3].look, 0) << "eyes are open at rest";

  const auto tree = Read<SkinData>("rigs/frog/treeAdult.skin");
  EXPECT_EQ(tree.grown, "06age");
  const auto isThere = [&](int part) { return tree.pictures.at(part).page >= 0; };
  EXPECT_TRUE(isThere(0) && isThere(1) && isThere(4) && isThere(5)) << "all that this breed can show";
  EXPECT_FALSE(isThere(2)) << "another breed's look takes no texture";
  EXPECT_FALSE(isThere(3)) << "an empty part is only a place";
  ASSERT_EQ(tree.build.size(), 1u);
  EXPECT_EQ(tree.build[0].rotate, -10);
  EXPECT_EQ(tree.build[0].move, Vec2(3, -4));
  EXPECT_EQ(tree.build[0].scale, Vec2(2, 2));

  const Pixels page = Page(tree.pages.at(0));
  const PictureData& body = tree.pictures[0];
  const Vec2 middle = (body.uvMin + body.uvMax) * 0.5f * Vec2(page.width, page.height);
  const std::uint8_t* pixel = &page.rgba[(std::size_t(middle.y) * page.width + std::size_t(middle.x)) * 4];
  EXPECT_EQ((std::vector<int>{pixel[0], pixel[1], pixel[2], pixel[3]}), (std::vector<int>{255, 0, 0, 255}));
}

TEST_F(Forge, SamplesShowALookAsItStandsAtRest) {
  Write("pictures.json", R"({ "art/wall-*": { "strips": 2, "sample": [20, 0, 40, 20] }, "rigs": { "samples": "preset" } })");
  Write("art/wall-blue.svg", Svg("<rect width='100' height='60' fill='#0000ff'/>", "0 0 100 60"));
  Write("rigs/frog.svg", kFrog);
  Write("rigs/frog-skins.json", R"({ "presetRed": { "slots": { "back": "spots" }, "colours": { "skin": "#ff0000" } }, "plain": {} })");
  ASSERT_EQ(Run(), 0) << said;
  const auto pixel = [&](const Sprite& sprite, Vec2 place) {  // 0,0 is its upper left corner
    const Pixels page = Page(Read<SheetFile>("art/" + sprite.name + ".sheet").pages.at(0));
    const Vec2 at = (sprite.uv.min + sprite.uv.Size() * place) * Vec2(page.width, page.height);
    const std::uint8_t* colour = &page.rgba[(std::size_t(at.y) * page.width + std::size_t(at.x)) * 4];
    return std::vector<int>{colour[0], colour[1], colour[2], colour[3]};
  };
  const auto wall = Sprite::Load("samples/wall-blue"), frog = Sprite::Load("samples/frog/presetRed");
  ASSERT_TRUE(wall && frog);
  EXPECT_EQ(wall->size, Vec2(40, 20));
  EXPECT_EQ(pixel(*wall, {0.5f, 0.5f}), (std::vector<int>{0, 0, 255, 255}));
  EXPECT_EQ(pixel(*wall, {0.001f, 0.001f})[3], 0) << "it has round corners";
  EXPECT_EQ(pixel(*frog, {0.5f, 0.8f}), (std::vector<int>{255, 0, 0, 255}));
  EXPECT_FALSE(Sprite::Load("samples/frog/plain"));
}

TEST_F(Forge, DamagedSourcesAreNamedAndTheRestGoesOn) {
  Write("art/fine.svg", kToy);
  Write("art/none.svg", "this is a poem");
  Write("art/cut.svg", kToy.substr(0, kToy.size() / 2));
  Write("tables/A/b.json", "{\n \"a\": 1,,\n}");
  std::string lost = kFrog;
  lost.replace(lost.find("data-parent=\"root\""), 18, "data-parent=\"tail\"");
  Write("rigs/frog.svg", lost);
  Write("rigs/frog-breeds.json", R"({ "pond": { "slots": { "wings": "big" }, "colours": { "ski": "#ff0000", "skin": "ff0000" } } })");
  Write("pictures.json", R"({ "art/lost": { "scale": 2 } })");
  EXPECT_EQ(Run(), 0) << "the game can be played without them";
  for (const char* line :
       {"content/art/none.svg:1: no SVG", "content/art/cut.svg:", "content/tables/A/b.json: parse error at line 2",
        "content/rigs/frog.svg:6: joint \"body\" hangs on \"tail\"", "content/rigs/frog-breeds.json: pond: no slot \"wings\"",
        "content/rigs/frog-breeds.json: pond: the drawing has no colour \"ski\"",
        "content/rigs/frog-breeds.json: pond: expected a colour like \"#ffcb45\", not \"ff0000\"",
        "content/pictures.json: there is no drawing \"art/lost\""})
    EXPECT_TRUE(Said(line)) << line << "\nin\n" << said;
  EXPECT_TRUE(Sprite::Load("fine:ear-left"));
  EXPECT_TRUE(fs::exists(folder / "out/rigs/frog/pondChild.skin"));

  Write("settings.json", "{");
  EXPECT_EQ(Run(), 1) << "without settings there is no game";
  EXPECT_TRUE(Said("content/art/none.svg:1: no SVG")) << "old problems are told until they are mended";
}

TEST_F(Forge, TheCheckOfContentRepeatsWhatTheBuildHasTold) {
  const ProgramOptions options{.content = folder / "out"};
  Write("rigs/frog.svg", kFrog);
  Write("rigs/frog-skins.json", R"({ "pond": { "colours": { "skin": "#ff0000" } } })");
  Write("motions/frog.json", R"({ "animations": { "hop": { "moves": ["jmp"] } }, "movements": { "jump": { "keys": [ { "arm": 9 } ] } } })");
  Run();
  EXPECT_TRUE(Said("content/motions/frog.json: animations / hop / move 1: there is no movement \"jmp\"")) << said;
  EXPECT_EQ(CheckContent(options), 1);
  Write("motions/frog.json", R"({ "animations": { "hop": { "moves": ["jump"] } }, "movements": { "jump": { "keys": [ { "arm": 9 } ] } } })");
  Run();
  EXPECT_EQ(CheckContent(options), 0) << said;
}

TEST_F(Forge, OnlyWhatChangedIsMadeAgain) {
  Write("art/one.svg", kToy);
  Write("art/two.svg", kToy);
  Run();
  EXPECT_TRUE(Said("2 made, 0 fetched, 0 as before")) << said;
  Run();
  EXPECT_EQ(said, "");
  Write("art/two.svg", Svg("<g id='new'><circle r='9'/></g>"));
  Run();
  EXPECT_TRUE(Said("1 made, 0 fetched, 1 as before")) << said;
  fs::remove(folder / "content/art/one.svg");
  Run();
  EXPECT_FALSE(fs::exists(folder / "out/art/one.sheet")) << "what has no source any more goes";
  fs::remove_all(folder / "out");
  Run();
  EXPECT_TRUE(Said("0 made, 1 fetched")) << "another checkout takes what was made before: " << said;
}

TEST(Pages, DamagedOnesAreRefused) {
  Page pixels{{32, 16, PictureBytes(32 * 16 * 4, 0)}, true};
  for (std::size_t i = 0; i < pixels.rgba.size(); ++i) pixels.rgba[i] = std::uint8_t(i * i / 7);
  pixels.outlines = {{{0, 0}, {1, 1}, {{0, 0}, {0, 1}, {1, 0}}, {0, 1, 2}}};
  const std::string bytes = PackPage(pixels);
  EXPECT_EQ(UnpackPage(bytes).rgba, pixels.rgba);
  EXPECT_TRUE(UnpackPage(bytes).mipmaps);
  EXPECT_EQ(UnpackPage(bytes, true).width, 32);
  EXPECT_EQ(UnpackPage(bytes, true).outlines.at(0).corners.size(), 3u);
  EXPECT_TRUE(UnpackPage(bytes.substr(0, bytes.size() - 9)).IsEmpty());
  EXPECT_TRUE(UnpackPage(bytes.substr(0, 5)).IsEmpty());
  EXPECT_TRUE(UnpackPage("PNG" + bytes).IsEmpty());
  pixels.outlines[0].triangles[2] = 3;
  EXPECT_TRUE(UnpackPage(PackPage(pixels)).IsEmpty()) << "an outline without that corner";
}

}  // namespace
}  // namespace engine
