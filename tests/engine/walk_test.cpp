/*
 * Lets agents walk over floors in a running world, frame by frame, and checks where they are and
 * how they move. Each test begins with one floor, 20 by 6, and adds walkers and obstacles with the
 * helpers of the fixture. Some ask Walking or an agent at once, without a frame in between, to see
 * that a change of the floor already counts. Others give a destination and run frames, as agents
 * only move in them. Most numbers come from the 0.3 that a walker keeps from edges and obstacles.
 */
#include "support/world.h"

using namespace engine;

namespace {

class WalkTest : public World {
 protected:
  WalkTest() {
    Start();
    Floor({-10, 10}, {0, 6});
  }
  // Takes ranges from and to, not a middle and a size: x {-10, 10} and z {0, 6} give a floor of 20
  // by 6 around (0, 0, 3).
  static WalkSurface& Floor(Vec2 x, Vec2 z, int type = 0) {
    Object& object = Object::Create("floor");
    // Off until size and type are set, so that the surface is switched on with its final values.
    object.SetActive(false);
    object.SetPosition({(x.x + x.y) / 2, 0, (z.x + z.y) / 2});
    auto& surface = object.Add<WalkSurface>();
    surface.size = {x.y - x.x, z.y - z.x}, surface.agentType = type;
    object.SetActive(true);
    return surface;
  }
  static WalkAgent& Walker(Vec3 at) {
    Object& object = Object::Create("walker");
    object.SetPosition(at);
    return object.Add<WalkAgent>();
  }
  static WalkObstacle& Thing(Vec3 at, Vec2 size) {
    Object& object = Object::Create("thing");
    object.SetPosition(at);
    auto& obstacle = object.Add<WalkObstacle>();
    obstacle.size = size;
    return obstacle;
  }
};

}  // namespace

TEST_F(WalkTest, AgentGoesExactlyToItsTargetWithoutHaste) {
  WalkAgent& agent = Walker({-5, 0, 1});
  agent.speed = 2, agent.acceleration = 4;
  ASSERT_TRUE(agent.SetDestination({5, 0, 4}));
  const float way = std::hypot(10.0f, 3.0f);
  EXPECT_NEAR(agent.RemainingDistance(), way, 0.001f);
  float fastest = 0, before = 0;
  int frames = 0;
  for (; agent.RemainingDistance() > 0 && frames < 1000; ++frames) {
    Frames(1);
    const float pace = glm::length(agent.Velocity());
    // A frame lasts 1/60 of a second, so at an acceleration of 4 the pace may grow by 4 / 60 in
    // each.
    ASSERT_LE(pace - before, 4 / 60.0f + 0.01f);
    fastest = std::max(fastest, pace), before = pace;
  }
  EXPECT_NEAR(fastest, 2, 0.01f);
  // At full speed the way would take 10.44 / 2 = 5.22 seconds. Speeding up and slowing down take 2
  // / 4 = 0.5 each and cover half the distance in that time, which costs 0.25 at either end.
  EXPECT_NEAR(frames / 60.0f, way / 2 + 0.5f, 0.1f);
  EXPECT_EQ(agent.object().Position(), Vec3(5, 0, 4));
}

TEST_F(WalkTest, AgentSlowsDownInsideItsStoppingDistance) {
  WalkAgent& agent = Walker({0, 0, 3});
  agent.stoppingDistance = 1;
  agent.SetDestination({5, 0, 3});
  Frames(300);
  EXPECT_LE(agent.RemainingDistance(), 1);
  EXPECT_EQ(agent.Velocity(), Vec3(0, 0, 0));
}

TEST_F(WalkTest, ObstacleSwitchedOffIsGroundAgainAtOnce) {
  WalkObstacle& thing = Thing({0, 0, 3}, {2, 2});
  Vec3 found;
  ASSERT_TRUE(Walking::Nearest({0.2f, 0, 3}, 4, found));
  // The obstacle ends at 1, and with the walker's 0.3 the free ground begins at 1.3. That is 1.1
  // from the point asked for, so it is found within 4 but not within 1.
  EXPECT_NEAR(glm::distance(found, Vec3(1.3f, 0, 3)), 0, 0.001f);
  EXPECT_FALSE(Walking::Nearest({0.2f, 0, 3}, 1, found));
  thing.SetEnabled(false);
  ASSERT_TRUE(Walking::Nearest({0.2f, 0, 3}, 0.01f, found));
  EXPECT_EQ(found, Vec3(0.2f, 0, 3));
  thing.SetEnabled(true);
  // Moving counts at once as well: the old place is free and the new one taken, without a frame or
  // a rebuild.
  thing.object().SetPosition({6, 0, 3});
  EXPECT_TRUE(Walking::Nearest({0.2f, 0, 3}, 0.01f, found));
  EXPECT_FALSE(Walking::Nearest({6, 0, 3}, 0.5f, found));
}

TEST_F(WalkTest, WayThatIsBlockedOnTheWayIsFoundAnew) {
  WalkAgent& agent = Walker({-5, 0, 3});
  agent.SetDestination({5, 0, 3});
  Frames(30);
  // Stands across the way from z 0 to 4 while the agent is walking. Only the strip from 4.3 to 5.7
  // is left to get past it.
  Thing({0, 0, 2}, {1, 4});
  for (int i = 0; i < 400; ++i) {
    Frames(1);
    const Vec3 at = agent.object().Position();
    // The grown obstacle reaches to 0.8 and 4.3; the limits leave 0.01 for rounding.
    ASSERT_FALSE(std::abs(at.x) < 0.79f && at.z < 4.29f) << at.x << " " << at.z;
  }
  EXPECT_EQ(agent.object().Position(), Vec3(5, 0, 3));
}

TEST_F(WalkTest, UnreachableTargetEndsTheWayAsNearAsOneCanGet) {
  Thing({0, 0, 3}, {1, 7});  // a wall through the room
  WalkAgent& agent = Walker({-5, 0, 3});
  EXPECT_FALSE(agent.CanReach({5, 0, 3}));
  EXPECT_TRUE(agent.CanReach({-8, 0, 1}));
  // The destination is accepted though CanReach() denies it. The way then ends before the wall, at
  // -0.5 - 0.3 = -0.8, and RemainingDistance() counts to that end, not to the target.
  ASSERT_TRUE(agent.SetDestination({5, 0, 2}));
  Frames(300);
  EXPECT_EQ(agent.RemainingDistance(), 0);
  EXPECT_NEAR(glm::distance(agent.object().Position(), Vec3(-0.8f, 0, 2)), 0, 0.001f);
}

TEST_F(WalkTest, AskingAnAgentEveryFrameMovesNobody) {
  Thing({0, 0, 3}, {2, 2});
  const Vec3 inside(0.3f, 0, 3.1f), outside(4, 0, 3);
  WalkAgent &stuck = Walker(inside), &free = Walker(outside);
  // One stands inside the thing. Asking needs the agent switched on, but that alone may not push
  // it out, so both positions must stay exactly as they were.
  stuck.SetEnabled(false), free.SetEnabled(false);
  for (int i = 0; i < 60; ++i) {
    for (WalkAgent* agent : {&stuck, &free}) {  // on from one frame to the next, as companions do
      agent->SetEnabled(false);
      agent->SetEnabled(true);
      agent->CanReach({8, 0, 1});
    }
    Frames(1);
  }
  EXPECT_EQ(stuck.object().Position(), inside);
  EXPECT_EQ(free.object().Position(), outside);
}

TEST_F(WalkTest, AgentThatStaysOnSlidesToTheNearestFreePlaceWithinATenthOfASecond) {
  Thing({0, 0, 3}, {2, 2});
  // 0.4 from the free edge at 1.3, and 0.4 above the floor, so it has to come down as well. Six
  // frames are the tenth of a second.
  WalkAgent& agent = Walker({0.9f, 0.4f, 3});
  Frames(6);
  EXPECT_NEAR(glm::distance(agent.object().Position(), Vec3(1.3f, 0, 3)), 0, 0.001f);
  const Vec3 rest = agent.object().Position();
  Frames(30);
  EXPECT_EQ(agent.object().Position(), rest);
}

TEST_F(WalkTest, TwoWhoMeetPassEachOtherCalmlyAndArrive) {
  for (float offset : {0.0f, 0.2f, -0.4f}) {
    WalkAgent &left = Walker({-6, 0, 3}), &right = Walker({6, 0, 3 + offset});
    left.SetDestination({6, 0, 3}), right.SetDestination({-6, 0, 3 + offset});
    float nearest = kInfinity, sway = 0;
    int turns = 0;
    for (int i = 0; i < 400; ++i) {
      Frames(1);
      nearest = std::min(nearest, glm::distance(left.object().Position(), right.object().Position()));
      const float now = left.Velocity().z;
      ASSERT_GE(left.Velocity().x, 0);
      // `sway` is the last clear movement to the side. Slower ones than 0.01 don't replace it, so
      // trembling around 0 isn't taken for a new direction, and a turn is a change to the other
      // side.
      if (now * sway < 0) ++turns;
      if (std::abs(now) > 0.01f) sway = now;
    }
    // Two radii of 0.3: closer than that they would overlap.
    EXPECT_GT(nearest, 0.6f);
    EXPECT_LE(turns, 2);  // aside and back
    EXPECT_EQ(left.object().Position(), Vec3(6, 0, 3));
    EXPECT_EQ(right.object().Position(), Vec3(-6, 0, 3 + offset));
    // The next pair would otherwise meet these two standing at its targets.
    left.object().DestroyNow(), right.object().DestroyNow();
  }
}

TEST_F(WalkTest, CrowdWithOneTargetComesToRest) {
  std::vector<WalkAgent*> crowd;
  for (int i = 0; i < 8; ++i) {
    // Spread over x -8 to 6 in rows at z 1, 3 and 5. The eight can't all stand on one point, so
    // those who find it taken have to end their way beside it instead of pushing on.
    crowd.push_back(&Walker({i * 2 - 8, 0, 1 + i % 3 * 2}));
    crowd.back()->SetDestination({1, 0, 3});
  }
  Frames(600);
  for (WalkAgent* agent : crowd) EXPECT_EQ(agent->RemainingDistance(), 0);
}

TEST_F(WalkTest, EachKindOfAgentHasItsOwnFloor) {
  Floor({20, 30}, {0, 6}, 1);
  Vec3 found;
  // Without a type the floor of type 0 is asked, which ends at 10.
  EXPECT_FALSE(Walking::Nearest({25, 0, 3}, 1, found));
  EXPECT_TRUE(Walking::Nearest({25, 0, 3}, 1, found, 1));
  WalkAgent& agent = Walker({25, 0, 3});
  agent.agentType = 1;
  EXPECT_TRUE(agent.CanReach({28, 0, 1}));
  EXPECT_FALSE(agent.CanReach({0, 0, 1}));
}

TEST_F(WalkTest, MovedPiecesOfFloorJoinWhenRebuilt) {
  WalkSurface& piece = Floor({15, 25}, {0, 6});
  WalkAgent& agent = Walker({0, 0, 3});
  EXPECT_FALSE(agent.CanReach({20, 0, 3}));
  piece.object().SetPosition({15, 0, 3});  // now from 10 to 20
  // Moving a piece doesn't change the floor until Rebuild() is called. Switching it off, below,
  // counts at once.
  EXPECT_FALSE(agent.CanReach({18, 0, 3}));
  piece.Rebuild();
  EXPECT_TRUE(agent.CanReach({18, 0, 3}));
  piece.object().SetActive(false);
  EXPECT_FALSE(agent.CanReach({18, 0, 3}));
}
