/*
 * Covers what can be seen of a picture on a texture page with a few triangles, so that less clear
 * area gets drawn. AddOutline passes over small pictures, gives solid ones their plain rectangle,
 * and lets Cells lay a coarse grid over the others. The borders of its filled cells lose corners
 * in Outliner and are cut up by Triangulate; the result is kept only if the area saved outweighs
 * the extra corners. Both later steps need what Cells ensures: borders run counter-clockwise,
 * enclose no holes and don't touch each other. Places have y up here, while the page's rows run
 * down.
 */
#include "engine/forge/outline.h"

#include <algorithm>
#include <cmath>

namespace forge {
namespace {

using engine::Vec2;

constexpr float kCornerWorth = 400;  // art pixels: each corner costs the processor and the card as much
constexpr int kMostCells = 100;      // along a side
constexpr float kCell = 2;           // pixels along its sides, at least
constexpr float kSteps = 4096;       // of a picture's sides, where corners can lie: those at its border lie there exactly

// Above 0 if b points to the left of a. With y up, a corner that sticks out of a counter-clockwise
// border therefore has a Bend above 0, and a bay has one below.
float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
float Bend(Vec2 a, Vec2 b, Vec2 c) { return Cross(b - a, c - b); }  // above 0: to the left
// Lines that share an end or merely touch give a product of 0 and don't count. IsFree needs that,
// as the sides next to a new triangle share its corners.
bool DoCross(Vec2 a, Vec2 b, Vec2 c, Vec2 d) { return Bend(a, b, c) * Bend(a, b, d) < 0 && Bend(c, d, a) * Bend(c, d, b) < 0; }

// --- what isn't clear ------------------------------------------------------------------------------

// Places are pixels from the picture's lower left corner.
class Cells {
 public:
  Cells(const engine::Page& page, Vec2 from, Vec2 size, Seams seams)
      : columns_(CountFor(size.x)), rows_(CountFor(size.y)), cell_(size / Vec2(columns_, rows_)), filled_(std::size_t(columns_ * rows_)) {
    const float margin = page.mipmaps ? 3 : 1;  // pictures that are shown smaller run into what lies beside them
    // The thousandth keeps a side that comes out of the uv sums as 30.0001 from taking in a column
    // of the neighbouring picture.
    const int left = std::max(0, int(from.x)), right = std::min(page.width, int(std::ceil(from.x + size.x - 1e-3f)));
    const int top = std::max(0, int(from.y)), bottom = std::min(page.height, int(std::ceil(from.y + size.y - 1e-3f)));
    for (int y = top; y < bottom; ++y)
      for (int x = left; x < right; ++x) {
        if (page.rgba[(std::size_t(y) * page.width + x) * 4 + 3] <= 1) continue;
        // The pixel's lower left corner, turned to y up: in a picture 20 high that begins at row
        // 10, row 10 gives 19 and row 29 gives 0.
        const Vec2 at(float(x) - from.x, from.y + size.y - float(y) - 1);
        // In cells of 2, a pixel at 10 with a margin of 1 reaches from 9 to 12 and fills cells 4
        // to 6; with a margin of 3 it fills 3 to 7.
        Fill(at - margin, at + 1.0f + margin);
        // What goes on in a neighbour has to meet it in the same two corners, or gaps would show between them.
        if (x == left) Fill({0, 0}, {0, size.y});
        if (x == right - 1) Fill({size.x, 0}, size);
        if (seams.above && y == top) Fill({0, size.y}, size);
        if (seams.below && y == bottom - 1) Fill({0, 0}, {size.x, 0});
      }
    // Closing holes afterwards can't make borders touch again: a cell that stays clear is open to
    // the outside, and so is any clear cell beside it.
    PartCorners();
    CloseHoles();
  }

  float Longest() const { return std::max(cell_.x, cell_.y); }
  // Its borders, counter-clockwise.
  std::vector<std::vector<Vec2>> Borders() const {
    const int points = columns_ + 1;
    std::vector<int> next(std::size_t(points * (rows_ + 1)), -1);
    // There is room for one line from each point, which is enough because PartCorners leaves no
    // point where two borders meet.
    const auto line = [&](int fromX, int fromY, int toX, int toY) { next[std::size_t(fromY * points + fromX)] = toY * points + toX; };
    for (int y = 0; y < rows_; ++y)
      for (int x = 0; x < columns_; ++x) {
        if (!Has(x, y)) continue;
        // The filled cell lies to the left of each line, which makes the border run
        // counter-clockwise. Cells outside the grid count as clear, so borders also follow the
        // picture's edge.
        if (!Has(x, y - 1)) line(x, y, x + 1, y);
        if (!Has(x + 1, y)) line(x + 1, y, x + 1, y + 1);
        if (!Has(x, y + 1)) line(x + 1, y + 1, x, y + 1);
        if (!Has(x - 1, y)) line(x, y + 1, x, y);
      }
    std::vector<std::vector<Vec2>> borders;
    for (int start = 0; start < int(next.size()); ++start) {
      if (next[std::size_t(start)] < 0) continue;
      auto& border = borders.emplace_back();
      // Each line is wiped as it is walked, so the walk ends back at its start and no border is
      // found twice.
      for (int at = start; next[std::size_t(at)] >= 0; at = std::exchange(next[std::size_t(at)], -1)) {
        const Vec2 place(at % points, at / points);
        // A straight run keeps only its ends. Places are still whole cells here, so the test for 0
        // is exact. The last side may keep one point too many; StepAt sees it as a bay without
        // area.
        if (border.size() > 1 && Bend(border.end()[-2], border.back(), place) == 0) border.back() = place;
        else border.push_back(place);
      }
      for (Vec2& corner : border) corner *= cell_;
    }
    return borders;
  }

 private:
  // A side of 50 pixels gets 25 cells of 2, one of 500 gets 100 cells of 5, and one below 2 still
  // gets one cell.
  static int CountFor(float length) { return std::clamp(int(length / kCell), 1, kMostCells); }
  bool Has(int x, int y) const { return x >= 0 && y >= 0 && x < columns_ && y < rows_ && filled_[std::size_t(y * columns_ + x)]; }
  void Fill(Vec2 low, Vec2 high) {
    // Both ends are included, and what lies outside goes to the nearest cell at the edge. So {0,
    // 0} to {0, size.y} fills the whole first column.
    const glm::ivec2 last(columns_ - 1, rows_ - 1);
    const glm::ivec2 from = glm::clamp(glm::ivec2(glm::floor(low / cell_)), glm::ivec2(0), last);
    const glm::ivec2 to = glm::clamp(glm::ivec2(glm::floor(high / cell_)), glm::ivec2(0), last);
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x) filled_[std::size_t(y * columns_ + x)] = 1;
  }

  // Only what can be reached from outside stays clear.
  void CloseHoles() {
    // All starts out closed; a flood from the edge, not going diagonally, then opens the clear
    // cells it reaches.
    std::vector<char> closed(filled_.size(), 1);
    std::vector<glm::ivec2> open;
    const auto reach = [&](int x, int y) {
      if (x < 0 || y < 0 || x >= columns_ || y >= rows_ || Has(x, y) || !closed[std::size_t(y * columns_ + x)]) return;
      closed[std::size_t(y * columns_ + x)] = 0;
      open.push_back({x, y});
    };
    for (int x = 0; x < columns_; ++x) reach(x, 0), reach(x, rows_ - 1);
    for (int y = 0; y < rows_; ++y) reach(0, y), reach(columns_ - 1, y);
    while (!open.empty()) {
      const glm::ivec2 at = open.back();
      open.pop_back();
      reach(at.x - 1, at.y), reach(at.x + 1, at.y), reach(at.x, at.y - 1), reach(at.x, at.y + 1);
    }
    filled_ = closed;
  }

  // No two borders may meet in a point.
  void PartCorners() {
    for (bool isDone = false; !isDone;) {
      isDone = true;
      for (int y = 0; y + 1 < rows_; ++y)
        for (int x = 0; x + 1 < columns_; ++x) {
          // Looks for two filled and two clear cells placed like on a chessboard. Filling the
          // lower pair may make the same pattern with the row below, so the grid is gone over
          // until nothing changes.
          if (Has(x, y) != Has(x + 1, y + 1) || Has(x + 1, y) != Has(x, y + 1) || Has(x, y) == Has(x + 1, y)) continue;
          filled_[std::size_t(y * columns_ + x)] = filled_[std::size_t(y * columns_ + x + 1)] = 1;
          isDone = false;
        }
    }
  }

  // The order counts: cell_ is worked out from the two counts, and filled_ gets its size from
  // them.
  int columns_, rows_;
  Vec2 cell_;
  std::vector<char> filled_;
};

// --- fewer corners ---------------------------------------------------------------------------------

using Border = std::vector<Vec2>;

struct Triangle {
  Vec2 a, b, c;
  float Area() const { return std::abs(Cross(b - a, c - a)) / 2; }
  // The inner corner of a stair of 2 by 2 pixels is 1.41 deep, less than a cell's side of 2, so
  // Outliner's first loop fills it.
  float Depth() const { return a == c ? 0 : 2 * Area() / glm::distance(a, c); }  // of b, below the line between the others
  bool HasCorner(Vec2 p) const { return p == a || p == b || p == c; }
  bool Holds(Vec2 p) const {
    const float ab = Cross(b - a, p - a), bc = Cross(c - b, p - b), ca = Cross(a - c, p - c);
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
  }
  bool IsCrossedBy(Vec2 p, Vec2 q) const { return DoCross(a, b, p, q) || DoCross(b, c, p, q) || DoCross(c, a, p, q); }
};

class Outliner {
 public:
  // `worth`: pixels that each corner has to save.
  Outliner(const Cells& cells, Vec2 size, float worth) : borders_(cells.Borders()), size_(size) {
    // The stairs that the cells make of slopes go first, whatever they are worth: many small steps would stay for ever.
    while (Simplify([&](const Step& step) { return step.isBay && step.added.Depth() < cells.Longest(); })) {
    }
    while (Simplify([&](const Step& step) { return step.added.Area() < worth; })) {
    }
  }
  const std::vector<Border>& Borders() const { return borders_; }

 private:
  // One corner less: a bay is filled up to the line between its neighbours, or two corners give way to the one where the lines beside
  // them meet.
  struct Step {
    Triangle added;
    std::size_t border, corner;
    bool isBay;
  };

  template <class IsWanted>
  bool Simplify(const IsWanted& isWanted) {
    // The steps are worked out anew at each call, since taking one changes its neighbours and
    // shifts the indices; hence also the return after the first free one. Each success costs a
    // corner and triangles are left alone, so the callers' loops end.
    std::vector<std::pair<float, Step>> steps;
    for (std::size_t i = 0; i < borders_.size(); ++i)
      for (std::size_t n = 0; borders_[i].size() > 3 && n < borders_[i].size(); ++n) {
        const Step step = StepAt(i, n);
        if (isWanted(step)) steps.emplace_back(step.added.Area(), step);
      }
    std::sort(steps.begin(), steps.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    for (const auto& [area, step] : steps) {
      if (!IsFree(step.added)) continue;
      Border& border = borders_[step.border];
      // The second corner moves before the first is erased, while the indices still fit.
      if (!step.isBay) border[(step.corner + 1) % border.size()] = step.added.b;
      border.erase(border.begin() + std::ptrdiff_t(step.corner));
      return true;
    }
    return false;
  }

  Step StepAt(std::size_t i, std::size_t n) const {
    const Border& border = borders_[i];
    const auto at = [&](std::size_t further) { return border[(n + further + border.size() - 1) % border.size()]; };
    const Vec2 before = at(0), a = at(1), b = at(2), after = at(3);
    if (Bend(before, a, b) <= 0) return {{before, a, b}, i, n, true};
    const Vec2 on = a - before, back = b - after;
    const Vec2 far(engine::kInfinity);
    // Both corners have to stick out and the lines beside them have to come together ahead;
    // otherwise kInfinity takes the place of the meeting point, so that the area test turns the
    // step down.
    if (Bend(a, b, after) <= 0 || Cross(on, back) >= 0) return {{a, far, b}, i, n, false};
    // From (0,0), (8,0), (10,2), (10,10) the factor is -16 / -64 = 0.25, so the lines meet in
    // (10,0) and the step adds 2 pixels.
    return {{a, a + on * (Cross(b - a, back) / Cross(on, back)), b}, i, n, false};
  }

  bool IsFree(const Triangle& added) const {
    constexpr float kRounding = 1e-2f;
    for (const Vec2 p : {added.a, added.b, added.c})
      if (p.x < -kRounding || p.y < -kRounding || p.x > size_.x + kRounding || p.y > size_.y + kRounding) return false;
    if (added.Area() < kRounding) return true;
    // The step's own border is looked at as well as the others. A corner inside the new triangle
    // or a side through it would make borders overlap.
    for (const Border& border : borders_)
      for (std::size_t n = 0; n < border.size(); ++n) {
        const Vec2 from = border[n], to = border[(n + 1) % border.size()];
        if ((!added.HasCorner(from) && added.Holds(from)) || added.IsCrossedBy(from, to)) return false;
      }
    return true;
  }

  std::vector<Border> borders_;
  Vec2 size_;
};

// --- triangles -------------------------------------------------------------------------------------

// Cuts off one corner after the other that has no other within it: always the thickest, for in slivers pictures are drawn badly.
void Triangulate(const Border& border, engine::Outline& outline) {
  // Numbers of the corners not yet cut off. They count through the whole outline, so that several
  // borders can share it.
  std::vector<int> left;
  for (const Vec2 corner : border) {
    left.push_back(int(outline.corners.size()));
    outline.corners.push_back(corner);
  }
  const auto thickness = [&](std::size_t n) {
    const auto at = [&](std::size_t further) { return outline.corners[std::size_t(left[(n + further) % left.size()])]; };
    const Triangle ear{at(0), at(1), at(2)};
    const auto isWithin = [&](int i) { return !ear.HasCorner(outline.corners[std::size_t(i)]) && ear.Holds(outline.corners[std::size_t(i)]); };
    if (Bend(ear.a, ear.b, ear.c) <= 0 || std::ranges::any_of(left, isWithin)) return 0.0f;
    // The height above the longest side: sides of 3, 4 and 5 give 12 / 5 = 2.4.
    return 2 * ear.Area() / std::max({glm::distance(ear.a, ear.b), glm::distance(ear.b, ear.c), glm::distance(ear.c, ear.a)});
  };
  while (left.size() > 2) {
    // If no corner has any thickness the first triangle is cut off nonetheless, so the loop ends
    // and n corners give n - 2 triangles.
    std::size_t best = 0;
    float thickest = 0;
    for (std::size_t n = 0; n < left.size(); ++n)
      if (const float its = thickness(n); its > thickest) thickest = its, best = n;
    for (std::size_t further = 0; further < 3; ++further) outline.triangles.push_back(left[(best + further) % left.size()]);
    left.erase(left.begin() + std::ptrdiff_t((best + 1) % left.size()));
  }
}

float AreaOf(const engine::Outline& outline) {
  const auto corner = [&](std::size_t i) { return outline.corners[std::size_t(outline.triangles[i])]; };
  float area = 0;
  for (std::size_t i = 0; i < outline.triangles.size(); i += 3) area += Triangle{corner(i), corner(i + 1), corner(i + 2)}.Area();
  return area;
}

bool IsSolid(const engine::Page& page, Vec2 from, Vec2 size) {
  // Leaves out the outermost pixels, which may be soft: a picture 20 wide that begins at 10 is
  // looked at from 11 to 28.
  const glm::ivec2 low(glm::ceil(from + 1.0f - 1e-3f)), high(glm::floor(from + size - 1.0f + 1e-3f));
  for (int y = low.y; y < high.y; ++y)
    for (int x = low.x; x < high.x; ++x)
      if (page.rgba[(std::size_t(y) * page.width + x) * 4 + 3] < 255) return false;
  return true;
}

}  // namespace

void AddOutline(engine::Page& page, Vec2 uvMin, Vec2 uvMax, float scale, Seams seams) {
  const Vec2 sides(page.width, page.height), from = uvMin * sides, size = uvMax * sides - from;
  const float worth = kCornerWorth * scale * scale;
  // At a scale of 0.5 a corner is worth 100 pixels, so a picture below 400 pixels goes without an
  // outline.
  if (size.x * size.y < 4 * worth) return;
  if (IsSolid(page, from, size)) {
    page.outlines.push_back({uvMin, uvMax, {{0, 0}, {0, 1}, {1, 1}, {1, 0}}, {0, 1, 2, 0, 2, 3}, true});
    return;
  }
  const Outliner outliner(Cells(page, from, size, seams), size, worth);
  engine::Outline outline{uvMin, uvMax, {}, {}};
  for (const Border& border : outliner.Borders()) Triangulate(border, outline);
  // Corners beyond a rectangle's four have to pay. At scale 1, 8 corners that cover 15000 of 20000
  // pixels save 5000 and need 1600, so they are kept.
  const float saved = size.x * size.y - AreaOf(outline), corners = float(outline.corners.size()) - 4;
  if (saved < worth * std::max(corners, 1.0f)) return;
  // Only now do corners turn from pixels into shares of the picture, since all the areas above are
  // compared in pixels.
  for (Vec2& corner : outline.corners) corner = glm::round(corner / size * kSteps) / kSteps;
  page.outlines.push_back(std::move(outline));
}

}  // namespace forge
