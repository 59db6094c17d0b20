// What stands, walks and is put down on a room's floor.

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/ground/navmesh_movable.h"
#include "game/core/ground/trigger_collision_detector.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/ground/z_depth_limit.h"
#include "support/world.h"

namespace {

// Counts arrivals, so that a test can tell a single report of the target from none or a repeated
// one.
struct TestWalker : NavmeshMovable {
  int arrived = 0;
  void OnMoveTargetReached() override { ++arrived; }
};

// A thing that was put down and may be pushed away once.
struct Thing : Component, Nudgeable {
  bool settled = false;
  void SetAreaObject(Object&) override {}
  bool CanOffset() const override { return !settled; }
  bool CanOffsetThrowable() const override { return true; }
  // Uses up the one push: once moved, the thing answers no to CanOffset and keeps its place.
  void SetOffset(Vec3 offset) override {
    object().SetPosition(object().Position() + offset);
    settled = true;
  }
};

class FloorLife : public engine::World {
 protected:
  FloorLife() {
    Start();
    Object& ground = Object::Create("ground");
    // The ground stays switched off until its surface is measured and handed to the controller, so
    // that nothing wakes with half of its fields.
    ground.SetActive(false);
    auto& surface = ground.Add<engine::WalkSurface>();
    // The floor reaches from -10 to 10 in x and from 0 to 6 in z. The cases near x = -9 depend on
    // that left edge.
    surface.center = {0, 0, 3}, surface.size = {20, 6};
    ground.Add<NavMeshController>().defaultSurface = surface;
    ground.SetActive(true);
  }
  // Builds a root with the Thing and a child with the tagged trigger box, joined through
  // objectDragController. Positions are read from the root, while the box on the child gives the
  // area its size.
  static TriggerCollisionDetector& Put(const std::string& name, Vec3 at, bool settled) {
    Object& root = Object::Create(name);
    root.SetPosition(at);
    auto& thing = root.Add<Thing>();
    thing.settled = settled;
    Object& area = Object::Create("area", &root);
    area.SetActive(false);
    area.SetTag(TriggerCollisionDetector::AREA_TAG);
    auto& box = area.Add<Collider>();
    box.size = {2, 1, 1}, box.trigger = true;
    auto& detector = area.Add<TriggerCollisionDetector>();
    detector.objectDragController = thing;
    area.SetActive(true);
    return detector;
  }
};

}  // namespace

TEST_F(FloorLife, ThingPutIntoAnothersAreaIsPushedOutTheNearestWay) {
  // The table is settled, so only the ball can give way. The ball covers x from 0.5 to 2.5 and the
  // table ends at 1: 0.5 to the right frees it, while the way in z would take 0.9.
  Put("table", {0, 0, 3}, true);
  auto& ball = Put("ball", {1.5f, 0, 3.1f}, false);
  Frames(10);
  const Vec3 at = ball.objectDragController->object().Position();
  EXPECT_NEAR(glm::distance(at, Vec3(2, 0, 3.1f)), 0, 0.001f);
}

TEST_F(FloorLife, WaysOutOfAnAreaKeepToItsRulesAndToTheFloor) {
  // The offset is what has to be added to the position of other to bring it out of the area of
  // own. The four flags belong to own and say on which of its sides others may be put.
  struct Case {
    const char* what;
    Vec3 own, other;
    bool left, right, behind, front;
    Vec3 offset;
  };
  // Take the case at the edge: own covers x from -10 to -8, other from -10.5 to -8.5. Going left
  // needs only -1.5 but would put the centre at -11, beyond the floor, so the answer is 2.5 to the
  // right, which ends at -7.
  const Case cases[] = {
      // areas are 2 wide and 1 deep
      {"to the side it is on", {0, 0, 3}, {-1.5f, 0, 3}, true, true, true, true, {-0.5f, 0, 0}},
      {"the shorter way", {0, 0, 3}, {-0.5f, 0, 3.8f}, true, true, true, true, {0, 0, 0.2f}},
      {"equal ways: sideways", {0, 0, 3}, {-1.5f, 0, 3.5f}, true, true, true, true, {-0.5f, 0, 0}},
      {"never to a forbidden side", {0, 0, 3}, {-1.5f, 0, 3}, false, true, false, false, {3.5f, 0, 0}},
      {"exactly on top: stays", {0, 0, 3}, {0, 0, 3}, true, true, true, true, {0, 0, 0}},
      {"off the floor: across", {-9, 0, 3}, {-9.5f, 0, 3}, true, true, false, false, {2.5f, 0, 0}},
      {"nowhere to go", {-9, 0, 3}, {-9.5f, 0, 3}, true, false, false, false, {0, 0, 0}},
  };
  for (const Case& one : cases) {
    // Both are settled, because GetOffset is asked directly here and neither thing should be moved
    // by anything else.
    auto& own = Put("own", one.own, true);
    auto& other = Put("other", one.other, true);
    own.canPlaceToTheLeft = one.left, own.canPlaceToTheRight = one.right;
    own.canPlaceBehind = one.behind, own.canPlaceInFront = one.front;
    const Vec3 offset = own.GetOffset(other, other.objectDragController->object());
    EXPECT_NEAR(glm::distance(offset, one.offset), 0, 0.001f) << one.what << ": " << offset.x << ", " << offset.z;
    // Gone at once, or the areas of this case would still lie there when the next one is measured.
    own.objectDragController->object().DestroyNow(), other.objectDragController->object().DestroyNow();
  }
}

TEST_F(FloorLife, StandingWalkerIsAnObstacleAndSetsOutOnceItsGroundIsFree) {
  Object& object = Object::Create("walker");
  object.SetActive(false);
  object.SetPosition({-5, 0, 3});
  object.Add<engine::WalkAgent>();
  object.Add<engine::WalkObstacle>();
  auto& walker = object.Add<TestWalker>();
  // Has to be set before the object is switched on, since it is looked at on waking.
  walker.setToObstacleOnAwake = true;
  object.SetActive(true);
  // Asks for walkable ground within 0.1 of the point. A standing walker takes its own ground away,
  // so the answer tells whether it is an obstacle at that moment.
  const auto isFree = [&](float x) { return NavMeshController::instance->FindPositionWithinNavmesh({x, 0, 3}, 0.1f).first; };
  EXPECT_FALSE(isFree(-5));
  // The walker stands on ground that it has blocked itself, so it can't leave in the same instant;
  // the second of frames gives it time to free the spot and get going.
  walker.MoveToTarget({5, 0, 3}, 0);
  Frames(60);
  EXPECT_TRUE(isFree(-5));
  EXPECT_EQ(walker.GetCurrentDirection(), NavmeshMovable::Direction::Right);
  Frames(200);
  EXPECT_EQ(walker.arrived, 1);
  // Compared exactly, without a tolerance: the walk has to end on the target itself and not just
  // near it.
  EXPECT_EQ(object.Position(), Vec3(5, 0, 3));
  EXPECT_FALSE(isFree(5));
  walker.MoveToTarget({-5, 0, 3});
  Frames(30);
  EXPECT_EQ(walker.GetCurrentDirection(), NavmeshMovable::Direction::Left);
}

// Somebody stands in the door.
TEST_F(FloorLife, HeldUpWalkerGrowsThinAndThenIgnoresTheOthers) {
  Object& object = Object::Create("walker");
  object.SetPosition({-5, 0, 3});
  auto& agent = object.Add<engine::WalkAgent>();
  auto& walker = object.Add<TestWalker>();
  // Puts the walker back before each frame, at 60 frames to the second, so it tries to walk but
  // gets nowhere.
  const auto holdFor = [&](float seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) object.SetPosition({-5, 0, 3}), Frames();
  };
  walker.MoveToTarget({5, 0, 3});
  holdFor(0.5f);  // the first look has nothing to compare with
  EXPECT_EQ(agent.radius, walker.obstacleAvoidanceRadius);
  holdFor(0.5f);
  EXPECT_LT(agent.radius, walker.obstacleAvoidanceRadius);
  EXPECT_TRUE(agent.avoidance);
  // Three seconds without progress by now: the radius has reached its smallest value and the
  // walker no longer makes way for others.
  holdFor(2);
  EXPECT_FLOAT_EQ(agent.radius, 0.02f);
  EXPECT_FALSE(agent.avoidance);
  // A new order must not bring back the full radius at once, or a walker that is still stuck would
  // have to grow thin all over again.
  walker.MoveToTarget({5, 0, 3});
  Frames(10);
  EXPECT_LT(agent.radius, walker.obstacleAvoidanceRadius) << "it has forgotten that it is too thick";
}

TEST_F(FloorLife, DepthLimitRunsThroughItsMarkersAndFollowsThem) {
  Object& object = Object::Create("limit");
  object.SetActive(false);
  for (Vec3 at : {Vec3(-20, 0, 2), Vec3(-10, 0, 2), Vec3(0, 0, 4), Vec3(10, 0, 2), Vec3(20, 0, 2)})
    Object::Create("marker", &object).SetPosition(at);
  // The limit takes its course from the children of its object, so the markers are there before it
  // wakes.
  auto& limit = object.Add<ZDepthLimit>();
  auto& limits = object.Add<ZDepthLimitController>();
  limits.maxZSpline = limit;
  object.SetActive(true);
  // Only x decides where the curve is read. The z of 9 that is passed in has no influence on the
  // answer of 4.
  EXPECT_NEAR(limits.GetMaxDepthAt({0, 0, 9}), 4, 0.01f);
  EXPECT_NEAR(limits.GetMaxDepthAt({-10, 0, 0}), 2, 0.01f);
  // No spline was given for the near side, and without one there is no limit.
  EXPECT_EQ(limits.GetMinDepthAt({0, 0, 9}), -kInfinity);
  object.Child(2).SetPosition({0, 0, 6});
  EXPECT_NEAR(limits.GetMaxDepthAt({0, 0, 9}), 6, 0.01f);
}

TEST_F(FloorLife, TutorialNarrowsBothRectanglesWhileItRuns) {
  Object& object = Object::Create("bounds");
  auto& bounds = object.Add<WalkBoundsManager>();
  const auto corner = [&](Vec3 at) {
    Object& one = Object::Create("corner", &object);
    one.SetPosition(at);
    return &one;
  };
  bounds.from = corner({-8, 0, 1}), bounds.to = corner({8, 0, 5});
  // The corners are given the wrong way round in x on purpose: the random position has to lie
  // between them whichever is the larger.
  bounds.spawnFrom = corner({3, 0, 2}), bounds.spawnTo = corner({-3, 0, 4});
  bounds.tutorialMaxX = -4;
  for (int i = 0; i < 50; ++i) {
    const Vec3 at = bounds.GetRandomSpawnPosition(object);
    ASSERT_TRUE(at.x >= -3 && at.x <= 3 && at.z >= 2 && at.z <= 4);
  }
  bounds.SetToTutorialWalkingClampX();
  EXPECT_EQ(bounds.GetXClamp(), (std::pair<float, float>(-8, -4)));
  // The spawn corner moves to the narrowed corner of the walking rectangle: x from tutorialMaxX, z
  // from the 5 of that corner.
  EXPECT_EQ(bounds.spawnTo->Position(), Vec3(-4, 0, 5));
  // The second call must not take the narrowed values for the original ones, or the end of the
  // tutorial would bring back -4 instead of 8.
  bounds.SetToTutorialWalkingClampX();  // every pet says so
  bounds.EndTutorialWalkingClampX();
  EXPECT_EQ(bounds.GetXClamp(), (std::pair<float, float>(-8, 8)));
  EXPECT_EQ(bounds.spawnTo->Position(), Vec3(-3, 0, 4));
}
