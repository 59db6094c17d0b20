/*
 * Turns ground pieces and obstacles into a rectangle with convex holes, and finds free places and
 * shortest ways on it. Build makes the holes first, then collects from them the corners where ways
 * can bend and the crossings where a nearest point can lie. A path request moves both ends onto
 * free ground and tries the straight line; failing that, a search costs the bends and the way is
 * read back from its result. Even const queries write reach_ and sees_, so one floor serves one
 * query at a time.
 */
#include "engine/walk/floor.h"

namespace engine {
namespace {

constexpr float kEdge = 1e-4f;      // so deep one may stand in a hole: places on its border are free
constexpr float kAuthored = 0.05f;  // pieces laid side by side by hand rarely meet exactly
// Hole::corners has room for 8, so a larger number here needs a larger array there.
constexpr int kRoundCorners = 8;

Vec2 Clamp(Vec2 point, const Box2& area) { return glm::min(glm::max(point, area.min), area.max); }

Vec2 NearestOn(Vec2 from, Vec2 to, Vec2 point) {
  const Vec2 way = to - from;
  const float length = glm::dot(way, way);
  return length > 0 ? from + way * Clamp01(glm::dot(point - from, way) / length) : from;
}

// Solves a + ab * t = c + cd * u; the stretches meet when t and u both lie between 0 and 1. Nearly
// parallel ones count as apart and leave the point unset.
bool Cross(Vec2 a, Vec2 b, Vec2 c, Vec2 d, Vec2& at) {
  const Vec2 ab = b - a, cd = d - c, ac = c - a;
  const float turn = ab.x * cd.y - ab.y * cd.x;
  if (std::abs(turn) < 1e-9f) return false;
  const float t = (ac.x * cd.y - ac.y * cd.x) / turn, u = (ac.x * ab.y - ac.y * ab.x) / turn;
  at = a + ab * t;
  return t >= 0 && t <= 1 && u >= 0 && u <= 1;
}

// Sorted, and one for all that are nearly the same.
std::vector<float> Lines(std::vector<float> edges) {
  std::sort(edges.begin(), edges.end());
  // Each value is compared with the last one kept, not with its neighbour: of 0, 0.04 and 0.08 the
  // first and the last stay.
  edges.erase(std::unique(edges.begin(), edges.end(), [](float a, float b) { return b - a < kAuthored; }), edges.end());
  return edges;
}

}  // namespace

void WalkFloor::Build(const std::vector<Piece>& pieces, const std::vector<Obstacle>& obstacles, float radius) {
  radius = std::max(radius, 0.01f);  // without any, one could slip through between two holes that touch
  pieces_ = pieces;
  holes_.clear(), bends_.clear(), nooks_.clear();
  if (pieces.empty()) return;
  area_ = pieces[0].area;
  for (const Piece& piece : pieces) area_ = {glm::min(area_.min, piece.area.min), glm::max(area_.max, piece.area.max)};
  AddGaps(radius);
  for (const Obstacle& one : obstacles) AddHole(one, radius);
  // The border moves inwards by the radius, but at most to a line: a strip 0.4 wide with radius
  // 0.3 is inset by 0.2 and stays walkable along its middle. FindCorners needs this final area_
  // and all holes.
  const Vec2 inset = glm::min(Vec2(radius), area_.Size() * 0.5f);
  area_ = {area_.min + inset, area_.max - inset};
  FindCorners();
  sees_.assign(bends_.size() * bends_.size(), 0);
}

void WalkFloor::AddHole(const Obstacle& obstacle, float radius) {
  std::array<Vec2, kRoundCorners> corners;
  Hole hole;
  if (obstacle.radius > 0) {
    hole.count = kRoundCorners;
    // The grown circle must fit inside the polygon, so the corners lie further out: 0.5 + 0.3 =
    // 0.8 becomes 0.8 / cos(22.5 degrees), about 0.866.
    const float turn = 2 * 180 * kDegrees / kRoundCorners, far = (obstacle.radius + radius) / std::cos(turn / 2);
    for (int i = 0; i < kRoundCorners; ++i)
      corners[i] = obstacle.center + far * Vec2(std::cos((i + 0.5f) * turn), std::sin((i + 0.5f) * turn));
  } else {
    hole.count = 4;
    const Vec2 x = obstacle.axis * (obstacle.half.x + radius), z = Vec2(-obstacle.axis.y, obstacle.axis.x) * (obstacle.half.y + radius);
    corners = {obstacle.center - x - z, obstacle.center + x - z, obstacle.center + x + z, obstacle.center - x + z};
  }
  hole.bounds = {corners[0], corners[0]};
  for (int i = 0; i < hole.count; ++i) {
    // The order of the corners decides which way is out: the first side of an unturned box runs
    // along +x at its lowest z, which gives (0, -1). Reversed corners would turn the hole inside
    // out.
    const Vec2 from = corners[i], along = glm::normalize(corners[(i + 1) % hole.count] - from), out(along.y, -along.x);
    hole.corners[i] = {from, out, glm::dot(out, from)};
    hole.bounds = {glm::min(hole.bounds.min, from), glm::max(hole.bounds.max, from)};
  }
  holes_.push_back(hole);
}

// What no piece covers, row by row between the lines on which pieces begin and end.
void WalkFloor::AddGaps(float radius) {
  if (pieces_.size() < 2) return;
  std::vector<float> xs, zs;
  for (const Piece& piece : pieces_) {
    xs.push_back(piece.area.min.x), xs.push_back(piece.area.max.x);
    zs.push_back(piece.area.min.y), zs.push_back(piece.area.max.y);
  }
  xs = Lines(xs), zs = Lines(zs);
  const auto covered = [&](Vec2 point) {
    return std::any_of(pieces_.begin(), pieces_.end(), [&](const Piece& piece) { return piece.area.Contains(point); });
  };
  for (std::size_t z = 0; z + 1 < zs.size(); ++z)
    for (std::size_t x = 0, end; x + 1 < xs.size(); x = end + 1) {
      const float middle = (zs[z] + zs[z + 1]) / 2;
      end = x;
      while (end + 1 < xs.size() && !covered({(xs[end] + xs[end + 1]) / 2, middle})) ++end;
      // Pieces 0..4 by 0..4 and 4..10 by 0..2 give xs 0, 4, 10 and zs 0, 2, 4. In the row 2..4
      // only the second cell is bare, so one hole spans x 4..10. Bare neighbours in a row share a
      // hole.
      const Vec2 low(xs[x], zs[z]), high(xs[end], zs[z + 1]);
      if (end > x) AddHole({(low + high) * 0.5f, {1, 0}, (high - low) * 0.5f}, radius);
    }
}

void WalkFloor::FindCorners() {
  for (const Hole& hole : holes_)
    for (const Side& side : hole.Sides())
      if (IsFree(side.from)) bends_.push_back(side.from);

  const Vec2 &low = area_.min, &high = area_.max;
  const Vec2 border[] = {low, {high.x, low.y}, high, {low.x, high.y}};
  const auto keep = [&](Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    Vec2 at;
    if (Cross(a, b, c, d, at) && IsFree(at)) nooks_.push_back(at);
  };
  // The nearest place on one hole's side may lie inside another hole; the crossing of the two
  // borders is then a candidate.
  for (std::size_t i = 0; i < holes_.size(); ++i) {
    const auto sides = holes_[i].Sides();
    for (std::size_t s = 0; s < sides.size(); ++s) {
      const Vec2 from = sides[s].from, to = sides[(s + 1) % sides.size()].from;
      for (int k = 0; k < 4; ++k) keep(from, to, border[k], border[(k + 1) % 4]);
      for (std::size_t j = i + 1; j < holes_.size(); ++j) {
        if (!holes_[i].bounds.Overlaps(holes_[j].bounds)) continue;
        const auto others = holes_[j].Sides();
        for (std::size_t o = 0; o < others.size(); ++o) keep(from, to, others[o].from, others[(o + 1) % others.size()].from);
      }
    }
  }
}

bool WalkFloor::IsFree(Vec2 point) const {
  if (pieces_.empty() || glm::distance(point, Clamp(point, area_)) > kEdge) return false;
  for (const Hole& hole : holes_)
    if (hole.bounds.Contains(point) &&
        std::ranges::all_of(hole.Sides(), [&](const Side& s) { return glm::dot(s.out, point) < s.edge - kEdge; }))
      return false;
  return true;
}

// Clips the way against the sides of each hole. From x = 0 to 10 through a hole at 2..4, enter is
// about 0.2 and leave about 0.4, so it is blocked. The border needs no test: a rectangle holds
// every line between two of its points.
bool WalkFloor::IsFree(Vec2 from, Vec2 to) const {
  const Box2 bounds{glm::min(from, to), glm::max(from, to)};
  const Vec2 way = to - from;
  for (const Hole& hole : holes_) {
    if (!hole.bounds.Overlaps(bounds)) continue;
    float enter = 0, leave = 1;  // the part of the way that lies inside of all sides
    for (const Side& side : hole.Sides()) {
      // Holes shrink here by twice kEdge, more than a free point may lie inside one, so that
      // rounding doesn't block a way along a side.
      const float start = glm::dot(side.out, from) - side.edge + 2 * kEdge, change = glm::dot(side.out, way);
      if (std::abs(change) < 1e-9f) {
        if (start >= 0) leave = -1;
      } else if (change > 0) {
        leave = std::min(leave, -start / change);
      } else {
        enter = std::max(enter, -start / change);
      }
      if (enter >= leave) break;
    }
    if (enter < leave) return false;
  }
  return true;
}

float WalkFloor::HeightAt(Vec2 point) const {
  const Piece* nearest = nullptr;
  float distance = kInfinity;
  for (const Piece& piece : pieces_)
    if (const float d = glm::distance(point, Clamp(point, piece.area)); d < distance) distance = d, nearest = &piece;
  return nearest ? nearest->height : 0;
}

bool WalkFloor::Nearest(Vec2 point, Vec2& found) const {
  return Nearest(point, found, [](Vec2) { return true; });
}

bool WalkFloor::Nearest(Vec2 point, Vec2& found, const std::function<bool(Vec2)>& accept) const {
  float best = kInfinity;
  // The result is written only for a nearer, free and accepted candidate, so it keeps its value
  // when nothing is found.
  const auto consider = [&](Vec2 candidate) {
    const float distance = glm::distance(candidate, point);
    if (distance < best && IsFree(candidate) && accept(candidate)) best = distance, found = candidate;
  };
  consider(point);
  if (best == 0) return true;
  consider(Clamp(point, area_));
  for (const Hole& hole : holes_) {
    // The sides lie within the bounds, so if those are no nearer than the best, no side is either.
    if (glm::distance(point, Clamp(point, hole.bounds)) >= best) continue;
    const auto sides = hole.Sides();
    for (std::size_t i = 0; i < sides.size(); ++i) consider(NearestOn(sides[i].from, sides[(i + 1) % sides.size()].from, point));
  }
  for (const Vec2& nook : nooks_) consider(nook);
  return best < kInfinity;
}

bool WalkFloor::Sees(int a, int b) const {
  signed char& known = sees_[a * bends_.size() + b];
  if (!known) known = sees_[b * bends_.size() + a] = IsFree(bends_[a], bends_[b]) ? 1 : -1;
  return known > 0;
}

// The shortest ways from a place to the bends, until the best one to the target is known, or all that can be
// reached.
void WalkFloor::Search(Vec2 from, Vec2 to) const {
  const int count = static_cast<int>(bends_.size());
  reach_.assign(count, {});
  for (int i = 0; i < count; ++i)
    if (IsFree(from, bends_[i])) reach_[i].cost = glm::distance(from, bends_[i]);
  float whole = kInfinity;
  while (true) {
    int next = -1;
    // Cost plus the straight rest is the least a way over a bend can measure. Starting from whole
    // skips bends that can't beat a known way, and those not reached, whose cost is infinite.
    float shortest = whole;
    for (int i = 0; i < count; ++i)
      if (const float hope = reach_[i].cost + glm::distance(bends_[i], to); !reach_[i].done && hope < shortest) next = i, shortest = hope;
    if (next < 0) return;
    Reach& at = reach_[next];
    at.done = true;
    // While no bend sees the target, whole stays infinite and the search goes through all bends it
    // can reach.
    if (IsFree(bends_[next], to)) whole = shortest;
    for (int i = 0; i < count; ++i) {
      const float cost = at.cost + glm::distance(bends_[next], bends_[i]);
      if (!reach_[i].done && cost < reach_[i].cost && Sees(next, i)) reach_[i] = {cost, next, false};
    }
  }
}

// Appends the way to a place that the last search has come near.
void WalkFloor::WayTo(Vec2 end, Vec2 start, Path& path) const {
  int last = -1;
  float shortest = IsFree(start, end) ? glm::distance(start, end) : kInfinity;
  for (int i = 0; i < static_cast<int>(bends_.size()); ++i)
    if (const float length = reach_[i].cost + glm::distance(bends_[i], end); length < shortest && IsFree(bends_[i], end))
      last = i, shortest = length;
  const auto first = path.points.size();
  path.points.push_back(end);
  // The links lead backwards, so end, second bend, first bend is turned round afterwards. A moved
  // start, already in the list, lies before first and stays in front.
  for (; last >= 0; last = reach_[last].before) path.points.push_back(bends_[last]);
  std::reverse(path.points.begin() + first, path.points.end());
}

bool WalkFloor::FindPath(Vec2 from, Vec2 to, Path& path) const {
  path.points.clear(), path.complete = false;
  Vec2 start, end;
  if (!Nearest(from, start) || !Nearest(to, end)) return false;
  if (start != from) path.points.push_back(start);
  // This speaks of end, the free place nearest to the target, not of the target itself;
  // WalkAgent::CanReach therefore also compares the distance.
  path.complete = IsFree(start, end);
  if (path.complete) return path.points.push_back(end), true;

  Search(start, end);
  const auto reached = [&](Vec2 place) {
    if (IsFree(start, place)) return true;
    for (std::size_t i = 0; i < bends_.size(); ++i)
      if (reach_[i].cost < kInfinity && IsFree(bends_[i], place)) return true;
    return false;
  };
  path.complete = reached(end);
  // The costs still fit a new end: the search that failed to reach the old one has gone through
  // every bend within reach of start.
  if (!path.complete) Nearest(to, end, reached);
  WayTo(end, start, path);
  return true;
}

}  // namespace engine
