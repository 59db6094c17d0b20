#pragma once
// WalkFloor: where one kind of walker can stand, and the shortest way between two places. Points are (x, z).
//
// The floor is the rectangle around all its pieces, and everything that isn't ground is a hole in it:
// obstacles, and the parts of the rectangle that no piece covers. Holes are grown by the walker's radius, so
// that the walker is a point. That makes every answer exact: a free point is its own nearest point, and the
// shortest way bends only at corners of holes. With a few dozen holes this is quicker than any mesh, and a
// hole that goes leaves no trace.

#include <array>
#include <functional>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class WalkFloor {
 public:
  struct Piece {
    Box2 area;
    float height = 0;
  };
  struct Obstacle {
    Vec2 center{0, 0}, axis{1, 0}, half{0, 0};  // axis: where its x side points
    float radius = 0;                           // above 0: round
    bool operator==(const Obstacle&) const = default;
  };
  struct Path {
    std::vector<Vec2> points;  // the start only if it had to be moved onto the floor
    bool complete = false;     // false: ends as near to the target as one can get
  };

  void Build(const std::vector<Piece>& pieces, const std::vector<Obstacle>& obstacles, float radius);
  bool IsFree(Vec2 point) const;
  bool IsFree(Vec2 from, Vec2 to) const;  // the straight way between two free points
  bool Nearest(Vec2 point, Vec2& found) const;
  float HeightAt(Vec2 point) const;
  bool FindPath(Vec2 from, Vec2 to, Path& path) const;

 private:
  struct Side {
    Vec2 from, out;  // corner and outward direction
    float edge;      // out * p of the points on it
  };
  struct Hole {
    std::array<Side, 8> corners;  // in place: the floor is rebuilt whenever a pet sits down, and allocates nothing then
    int count = 0;
    Box2 bounds;
    std::span<const Side> Sides() const { return {corners.data(), std::size_t(count)}; }  // convex
  };
  void AddHole(const Obstacle& obstacle, float radius);
  void AddGaps(float radius);
  void FindCorners();
  bool Sees(int a, int b) const;  // between bends, remembered
  void Search(Vec2 from, Vec2 to) const;
  bool Nearest(Vec2 point, Vec2& found, const std::function<bool(Vec2)>& accept) const;
  void WayTo(Vec2 end, Vec2 start, Path& path) const;

  std::vector<Piece> pieces_;
  Box2 area_;
  std::vector<Hole> holes_;
  std::vector<Vec2> bends_;                // free corners of holes: where ways can bend
  std::vector<Vec2> nooks_;                // where borders cross: nearest points can lie there too
  mutable std::vector<signed char> sees_;  // 0 = not yet asked, 1 yes, -1 no
  struct Reach {
    float cost = kInfinity;
    int before = -1;  // the bend before this one, -1 = the start
    bool done = false;
  };
  mutable std::vector<Reach> reach_;  // of each bend in the last search
};

}  // namespace engine
