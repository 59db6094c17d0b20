/*
 * Holds the ways found by WalkFloor against a second, much plainer reckoning and against places
 * worked out by hand. Grid answers two questions without any of the floor's own code: how much
 * room there is at a point, and which points can be reached from it. The first test fills rooms at
 * random and lets the grid judge each way that is found. The others build small floors whose edges
 * and corners are known, to check exact points, joined pieces and the shortest way.
 */
#include <gtest/gtest.h>

#include <queue>

#include "engine/base/random.h"
#include "engine/walk/floor.h"

using namespace engine;

namespace {

constexpr float kRadius = 0.3f, kCell = 0.1f;

// The same floor in the plainest way: a grid of points, each tested against the obstacles as they were given.
struct Grid {
  Box2 area;
  std::vector<WalkFloor::Obstacle> obstacles;

  // Above 0: so far from the nearest obstacle or edge; the corners of grown obstacles are square, round ones
  // have 8.
  float Room(Vec2 p) const {
    // The middle of a walker has to keep its radius away from the edges, so the area shrinks by
    // kRadius on each side.
    float room = std::min({p.x - area.min.x, area.max.x - p.x, p.y - area.min.y, area.max.y - p.y}) - kRadius;
    for (auto& one : obstacles) {
      const Vec2 to = p - one.center;
      // Seen along the obstacle's own axes a turned box is a straight one.
      const Vec2 own(glm::dot(to, one.axis), glm::dot(to, Vec2(-one.axis.y, one.axis.x)));
      const Vec2 over = glm::abs(own) - one.half - kRadius;
      // Inside the grown box both parts of `over` are below 0, outside at least one is above. A
      // box of half 1 by 3 at (5, 4) gives (1.3 - 1.3, 1 - 3.3) for the point (3.7, 5), so room 0:
      // just on its edge. Taking the larger part is what makes the corners square.
      room = std::min(room, one.radius > 0 ? glm::length(to) - one.radius - kRadius : std::max(over.x, over.y));
    }
    return room;
  }
  // Everything that can be reached from a place in small steps.
  std::vector<Vec2> Reach(Vec2 from) const {
    const int w = static_cast<int>(area.Size().x / kCell), h = static_cast<int>(area.Size().y / kCell);
    std::vector<char> seen(w * h);
    // Cells are numbered row by row, and `at` gives the middle of one. With w = 200 and area.min
    // (-10, 0) cell 205 is x 5, y 1, at (-9.45, 0.15).
    const auto at = [&](int i) { return area.min + Vec2(i % w + 0.5f, i / w + 0.5f) * kCell; };
    std::queue<int> open;
    std::vector<Vec2> all;
    const auto visit = [&](int x, int y) {
      // A cell is marked when it is put into the queue, not when it is taken out, so it gets there
      // only once. If the start itself is blocked, nothing is reached at all.
      if (x < 0 || y < 0 || x >= w || y >= h || seen[y * w + x] || Room(at(y * w + x)) < 0) return;
      seen[y * w + x] = 1;
      open.push(y * w + x);
    };
    visit(static_cast<int>((from.x - area.min.x) / kCell), static_cast<int>((from.y - area.min.y) / kCell));
    // The front is popped after its neighbours were pushed to the back, so it is still the cell
    // just visited.
    for (; !open.empty(); open.pop()) {
      const int i = open.front();
      all.push_back(at(i));
      visit(i % w + 1, i / w), visit(i % w - 1, i / w), visit(i % w, i / w + 1), visit(i % w, i / w - 1);
    }
    return all;
  }
};

}  // namespace

TEST(WalkFloor, WaysThroughCrowdedRoomsAreFreeAndReachWhatCanBeReached) {
  Random::Seed(11);
  for (int room = 0; room < 40; ++room) {
    Grid grid{{{-10, 0}, {10, 6}}, {}};
    for (int i = Random::Range(0, 25); i > 0; --i) {
      const float turn = Random::Range(0, 3) ? 0 : Random::Range(0.0f, 3.0f);
      const bool round = Random::Range(0, 2);
      grid.obstacles.push_back({{Random::Range(-10.0f, 10.0f), Random::Range(0.0f, 6.0f)},
                                {std::cos(turn), std::sin(turn)},
                                {Random::Range(0.1f, 1.2f), Random::Range(0.1f, 0.8f)},
                                round ? Random::Range(0.1f, 0.8f) : 0});
    }
    WalkFloor floor;
    floor.Build({{grid.area, 0}}, grid.obstacles, kRadius);
    for (int trial = 0; trial < 6; ++trial) {
      // The start lies in the area but perhaps in an obstacle. The target may also lie up to 1
      // outside, where only a nearest place can be reached.
      const Vec2 from(Random::Range(-10.0f, 10.0f), Random::Range(0.0f, 6.0f)),
          to(Random::Range(-11.0f, 11.0f), Random::Range(-1.0f, 7.0f));
      WalkFloor::Path path;
      if (!floor.FindPath(from, to, path)) continue;  // a room filled to the brim
      ASSERT_FALSE(path.points.empty());
      Vec2 at = path.points.front();
      // A start with enough room must be where the way begins, so the first leg is checked from
      // there. From a blocked one the way begins at its first point.
      if (grid.Room(from) > 0.1f) at = from;
      const Vec2 start = at;
      for (const Vec2 point : path.points) {
        // About fifty places on each leg, not just its ends, as a leg could cut through a corner.
        // The small tolerance is for rounding.
        for (float part = 0; part <= 1; part += 0.02f) ASSERT_GT(grid.Room(Lerp(at, point, part)), -0.002f) << "room " << room;
        at = point;
      }
      // Nothing that one can get to lies clearly nearer to the target.
      if (grid.Room(start) < 0.1f) continue;
      // `at` is the end of the way by now. The cells are 0.1 apart, so an end may be that little
      // bit worse than the best of them.
      for (const Vec2 reached : grid.Reach(start))
        ASSERT_GT(glm::distance(reached, to), glm::distance(at, to) - 0.12f) << "room " << room << " trial " << trial;
    }
  }
}

TEST(WalkFloor, PointOnTheFloorIsItsOwnNearestPointToTheLastBit) {
  WalkFloor floor;
  floor.Build({{{{-20, -3}, {20, 5}}, 0}}, {{{3, 1}, {1, 0}, {1, 1}, 0}}, kRadius);
  Random::Seed(3);
  for (int i = 0; i < 200; ++i) {
    // Just the free part to the left of the box: -20 + 0.3 to 3 - 1 - 0.3 = 1.7, and -3 + 0.3 to 5
    // - 0.3. Such a point must come back unchanged, so it is compared without tolerance.
    const Vec2 point(Random::Range(-19.7f, 1.7f), Random::Range(-2.7f, 4.7f));
    Vec2 found;
    ASSERT_TRUE(floor.Nearest(point, found));
    EXPECT_EQ(found, point);
  }
}

TEST(WalkFloor, PiecesLaidSideBySideAreOneFloorAndApartAreTwo) {
  const auto complete = [](std::vector<WalkFloor::Piece> pieces) {
    WalkFloor floor;
    floor.Build(pieces, {}, kRadius);
    WalkFloor::Path path;
    // A way is found even if the target can't be reached. It then leads as near as possible, and
    // only `complete` tells the difference.
    EXPECT_TRUE(floor.FindPath({1, 1}, {9, 1}, path));
    return path.complete;
  };
  // A crack of 0.01 is closed, the one of 0.5 further down is not.
  EXPECT_TRUE(complete({{{{0, 0}, {5, 4}}, 0}, {{{5.01f, 0}, {10, 4}}, 0}}));
  EXPECT_TRUE(complete({{{{0, 0}, {5, 4}}, 0}, {{{3, 3}, {8, 6}}, 0}, {{{7, 0}, {10, 5}}, 0}}));  // round a corner
  EXPECT_FALSE(complete({{{{0, 0}, {5, 4}}, 0}, {{{5.5f, 0}, {10, 4}}, 0}}));
  // The first two pieces touch from 3.5 to 4 only. That door of 0.5 is narrower than a walker, who
  // needs 2 * 0.3 = 0.6.
  EXPECT_FALSE(complete({{{{0, 0}, {5, 4}}, 0}, {{{5, 3.5f}, {10, 8}}, 0}, {{{8, 0}, {10, 4}}, 0}}));  // too narrow a door
}

TEST(WalkFloor, ShortestWayBendsOnlyAtTheObstacle) {
  WalkFloor floor;
  floor.Build({{{{0, 0}, {10, 10}}, 0}}, {{{5, 4}, {1, 0}, {1, 3}, 0}}, kRadius);  // reaches from z 1 to 7
  WalkFloor::Path path;
  ASSERT_TRUE(floor.FindPath({2, 5}, {8, 5}, path));
  // Two corners and the target; the start is not among the points. Grown by 0.3 the box reaches
  // from 3.7 to 6.3 and from 0.7 to 7.3. From z 5 the upper corners are 2.3 away and the lower
  // ones 4.3, so the way goes above.
  ASSERT_EQ(path.points.size(), 3u);
  EXPECT_NEAR(glm::distance(path.points[0], Vec2(3.7f, 7.3f)), 0, 1e-4f);
  EXPECT_NEAR(glm::distance(path.points[1], Vec2(6.3f, 7.3f)), 0, 1e-4f);
}
