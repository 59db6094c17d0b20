/*
 * Paints a drawing into texture pages and writes a sheet that tells which part of which page each
 * picture is. MakeSprites reads the drawing and fills one Sheet, either with strips or with pieces
 * and the whole. Both ways paint stamps, add the pages and then the pictures on them, since a
 * picture refers to its page by index. Finish turns what was collected into files and so comes
 * last. Problems gather in the same Made as the files.
 */
#include <algorithm>
#include <cmath>

#include "engine/draw/pack.h"
#include "engine/forge/atlas.h"
#include "engine/forge/makers.h"
#include "engine/forge/outline.h"

namespace forge {
namespace {

constexpr int kLargestSide = 4000;  // with its margins a picture must fit a texture
constexpr double kSampleSide = 200;

// Names in file.pages and pixels in pages belong together by index, so only AddPage may let either
// grow. Nothing reaches made before Finish.
struct Sheet {
  engine::SheetFile file;
  Made& made;
  std::string name;

  bool mipmaps;
  double scale;
  std::vector<engine::Page> pages = {};

  void AddPage(const engine::Pixels& pixels) {
    // The first page has the plain name, later ones a number: art/tree, art/tree-1, art/tree-2.
    file.pages.push_back("art/" + name + (file.pages.empty() ? "" : "-" + std::to_string(file.pages.size())));
    pages.push_back({pixels, mipmaps});
  }
  void Add(const std::string& picture, const engine::PictureData& where, int firstPage, Point origin, engine::Vec4 border = {}, Seams seams = {}) {
    if (where.page < 0) return;
    // Drawings count y downwards, sheets upwards: an origin of (30, 40) becomes (30, -40) before
    // the corner is measured from it.
    const engine::Vec2 from{origin.x, -origin.y};
    file.pictures.push_back({picture, firstPage + where.page, where.uvMin, where.uvMax, where.corner - from, where.size, border});
    AddOutline(pages[firstPage + where.page], where.uvMin, where.uvMax, scale, seams);
  }
  void Finish() {
    for (std::size_t i = 0; i < pages.size(); ++i) made.files[file.pages[i] + ".page"] = engine::PackPage(pages[i]);
    made.files["art/" + name + ".sheet"] = Pack(file);
  }
};

bool Fits(const Stamp& stamp, const std::string& place, Problems& problems) {
  if (stamp.pixels.width <= kLargestSide && stamp.pixels.height <= kLargestSide) return true;
  problems.Add(place, "larger than a texture: cut it into strips or paint it at a smaller scale (content/pictures.json)");
  return false;
}

// Strips fill their pages exactly: their edges meet without a seam.
void AddStrips(Sheet& sheet, const Drawing& drawing, const Rule& rule) {
  const Painter painter(drawing.Text(), drawing.view, rule.scale);
  const double width = (drawing.view.right - drawing.view.left) / rule.strips;
  // The rule's rows are inner edges in the drawing's own coordinates; with top and bottom added, n
  // of them make n + 1 rows.
  std::vector<double> edges(rule.rows.begin(), rule.rows.end());
  edges.insert(edges.begin(), drawing.view.top);
  edges.push_back(drawing.view.bottom);
  const int count = rule.strips * int(edges.size() - 1);
  // Goes row by row. With 3 strips and one inner edge there are 6 pictures: i = 4 lies in column 1
  // of row 1, is called "5", has a neighbour above (4 >= 3) and none below (4 + 3 is not less than
  // 6).
  for (int i = 0; i < count; ++i) {
    const double left = drawing.view.left + i % rule.strips * width;
    const Area area{left, edges[i / rule.strips], left + width, edges[i / rule.strips + 1]};
    const Stamp stamp = painter.Paint({}, area, 0);
    if (!Fits(stamp, sheet.name, sheet.made.problems)) return;
    const int page = int(sheet.file.pages.size());
    sheet.AddPage(stamp.pixels);
    engine::PictureData where{0, {0, 0}, {1, 1}, {area.left, -area.bottom}, {width, area.bottom - area.top}};
    sheet.Add(std::to_string(i + 1), where, page, {}, {}, {.above = i >= rule.strips, .below = i + rule.strips < count});
  }
}

// A box of the piece's own wins. Otherwise the rule's four numbers are an offset from the origin,
// then width and height: origin (100, 50) with -10, -20, 40, 30 gives left 90, top 30, right 130,
// bottom 60. Without either there is none.
std::optional<Area> BoxOf(const Piece& piece, const Rule& rule) {
  if (piece.box || rule.box.size() != 4) return piece.box;
  const double left = piece.origin.x + rule.box[0], top = piece.origin.y + rule.box[1];
  return Area{left, top, left + rule.box[2], top + rule.box[3]};
}

// A star counts only at the start: "*eye" fits "left eye", and "*" alone fits every name.
bool IsLike(const std::string& name, const std::string& pattern) {
  return pattern.starts_with('*') ? name.ends_with(pattern.substr(1)) : name == pattern;
}

// Which pieces share pages. A page is in memory as soon as one of its pictures is shown, so those of separate things are small: who comes
// next in the drawing is often shown together with those before.
std::vector<int> Groups(const Drawing& drawing, const std::vector<Stamp>& stamps, const Rule& rule) {
  constexpr int kPixels = 512 * 512;
  std::vector<int> groups(stamps.size(), 0);
  // Group 0 is the first common one, 1 to n belong to the n patterns of rule.apart, and further
  // common groups are numbered after those.
  int next = int(rule.apart.size()) + 1, here = 0, pixels = 0;
  for (std::size_t i = 0; i < stamps.size(); ++i) {
    const auto apart =
        std::ranges::find_if(rule.apart, [&](const std::string& pattern) { return IsLike(drawing.pieces[i].name, pattern); });
    if (apart != rule.apart.end()) {
      groups[i] = int(apart - rule.apart.begin()) + 1;
      continue;
    }
    const int its = stamps[i].pixels.width * stamps[i].pixels.height;
    // Two pictures of 400 by 400 have 320000 pixels together, more than 262144, so the second
    // opens a new group. The check for pixels > 0 lets a picture that is too big by itself stay in
    // a group that is still empty.
    if (rule.things && pixels > 0 && pixels + its > kPixels) here = next++, pixels = 0;
    groups[i] = here, pixels += its;
  }
  return groups;
}

// Gives where each piece lies, in the drawing's order.
std::vector<engine::PictureData> AddPieces(Sheet& sheet, const Drawing& drawing, const Rule& rule) {
  const Painter painter(drawing.Text(), drawing.view, rule.scale);
  std::vector<Stamp> stamps;
  for (const Piece& piece : drawing.pieces) {
    const auto box = BoxOf(piece, rule);
    stamps.push_back(piece.isEmpty ? Stamp{} : box ? painter.Paint({piece.id}, *box, 1) : painter.Paint(piece.id));
    // An empty stamp takes the place of one that is too large, so that stamps and pieces keep the
    // same index.
    if (!Fits(stamps.back(), piece.place, sheet.made.problems)) stamps.back() = {};
  }
  const std::vector<int> groups = Groups(drawing, stamps, rule);
  std::vector<engine::PictureData> lying(stamps.size());
  // The largest group number exists only when there are pieces; MakeSprites doesn't call this for
  // a drawing without them.
  for (int group = 0; group <= std::ranges::max(groups); ++group) {
    // As long as the whole list, with empty stamps for the pieces of other groups: so the atlas
    // finds a piece by its index in the drawing.
    std::vector<Stamp> members(stamps.size());
    for (std::size_t i = 0; i < stamps.size(); ++i)
      if (groups[i] == group) std::swap(members[i], stamps[i]);
    const Atlas atlas(members, rule.mipmaps);
    const int firstPage = int(sheet.file.pages.size());
    for (const engine::Pixels& page : atlas.pages) sheet.AddPage(page);
    for (std::size_t i = 0; i < members.size(); ++i) {
      if (groups[i] != group) continue;
      lying[i] = atlas.Find(i, rule.scale, BoxOf(drawing.pieces[i], rule));
      // From a page of this atlas to a page of the sheet; this is why Add gets 0 as first page
      // below.
      if (lying[i].page >= 0) lying[i].page += firstPage;
    }
  }
  // Only after all groups are done, so that the sheet lists pictures in the drawing's order and
  // not in that of the pages.
  for (std::size_t i = 0; i < lying.size(); ++i) {
    const Piece& piece = drawing.pieces[i];
    engine::Vec4 border{0, 0, 0, 0};
    // The second and fourth number change places: a cut of 1, 2, 3, 4 becomes the border 1, 4, 3,
    // 2.
    if (piece.cut.size() == 4) border = {piece.cut[0], piece.cut[3], piece.cut[2], piece.cut[1]};
    sheet.Add(piece.name, lying[i], 0, rule.things ? piece.origin : Point{}, border);
  }
  return lying;
}

void AddWhole(Sheet& sheet, const Drawing& drawing, const Rule& rule) {
  const Stamp whole = Painter(drawing.Text(), drawing.view, rule.scale).Paint("");
  if (!Fits(whole, sheet.name, sheet.made.problems)) return;
  const Atlas atlas({whole}, rule.mipmaps);
  const int page = int(sheet.file.pages.size());
  for (const engine::Pixels& pixels : atlas.pages) sheet.AddPage(pixels);
  sheet.Add("", atlas.Find(0, rule.scale), page, {});
}

// Fades all four bytes of a pixel, alpha included, by how much of it lies within the rounding.
void RoundCorners(engine::Pixels& pixels) {
  const double radius = 0.2 * std::min(pixels.width, pixels.height);
  // How far a pixel's middle reaches into the margin of one radius at either end, 0 between them.
  // At length 100 and radius 20, pixels 0 and 99 give 19.5. In the middle of a side that leaves
  // 20.5 - 19.5 = 1, fully kept; in the corner hypot gives about 27.6, so nothing remains.
  const auto beyond = [&](int at, int length) { return std::max({radius - at - 0.5, at + 0.5 - (length - radius), 0.0}); };
  for (int y = 0; y < pixels.height; ++y)
    for (int x = 0; x < pixels.width; ++x) {
      const double inside = std::clamp(radius + 0.5 - std::hypot(beyond(x, pixels.width), beyond(y, pixels.height)), 0.0, 1.0);
      std::uint8_t* pixel = &pixels.rgba[(std::size_t(y) * pixels.width + x) * 4];
      std::transform(pixel, pixel + 4, pixel, [&](std::uint8_t value) { return std::uint8_t(value * inside); });
    }
}

}  // namespace

void AddSample(Made& made, const std::string& name, const Drawing& drawing, const Colours& colours, const std::vector<std::string>& pieces,
               const Area& area) {
  // The longer side becomes 200 pixels: an area of 800 by 400 is painted at 0.25, as 200 by 100.
  const double scale = kSampleSide / std::max(area.right - area.left, area.bottom - area.top);
  Stamp stamp = Painter(drawing.Text(colours), drawing.view, scale).Paint(pieces, area, 0);
  if (pieces.empty()) RoundCorners(stamp.pixels);  // cut out of something larger
  const Atlas atlas({stamp}, true);
  // A sheet of its own that writes into the same Made, so its page indices start at 0 whatever the
  // caller's sheet holds.
  Sheet sheet{{}, made, "samples/" + name, true, scale};
  sheet.AddPage(atlas.pages.front());
  sheet.Add("", atlas.Find(0, scale), 0, {});
  sheet.Finish();
}

Made MakeSprites(const Source& source, const Rule& rule) {
  Made made;
  const auto drawing = Drawing::Read(source.file, source.text, made.problems);
  if (!drawing) return made;
  Sheet sheet{{}, made, source.name, rule.mipmaps, rule.scale};
  std::vector<engine::PictureData> lying;
  try {
    if (rule.strips > 0) {
      AddStrips(sheet, *drawing, rule);
    } else {
      if (!drawing->pieces.empty()) lying = AddPieces(sheet, *drawing, rule);
      if (rule.whole && !rule.things) AddWhole(sheet, *drawing, rule);
    }
    // The rule gives left, top, width and height, while an Area wants its right and bottom edges.
    if (const auto& at = rule.sample; at.size() == 4)
      AddSample(made, source.name, *drawing, {}, {}, {at[0], at[1], at[0] + at[2], at[1] + at[3]});
  } catch (const std::runtime_error& error) {
    made.problems.Add(source.file, error.what());
    // The sample may have written its files already; no part of a failed drawing is handed on,
    // only its problems.
    made.files.clear();
    return made;
  }
  if (!drawing->joints.empty() && !lying.empty()) {
    engine::SkinData skin;
    // The pictures refer to pages by index, so the skin takes the sheet's full list of page names,
    // in the same order.
    skin.name = kOnlySkin, skin.pages = sheet.file.pages, skin.pictures = lying;
    made.files["rigs/" + source.name + "/" + skin.name + ".skin"] = Pack(skin);
  }
  sheet.Finish();
  return made;
}

}  // namespace forge
