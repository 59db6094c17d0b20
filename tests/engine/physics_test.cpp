/*
 * Holds the 3D physics to numbers worked out by hand: what rays meet, whom triggers and contacts
 * tell, and how bodies fall, rest, sleep and are drawn. Objects are set up, frames pass where time
 * matters, and then positions, ray answers or a listener's notes are read. Sixty frames make a
 * second and so do fifty steps, so two frames are the fewest that surely hold a step. Colliders
 * without a body take part as well, and a ray sees an object moved by hand before any frame has
 * run.
 */
#include "support/world.h"

using namespace engine;

namespace {

class PhysicsTest : public World {
 protected:
  PhysicsTest() { Start(); }
  void TearDown() override {
    World::TearDown();
    EXPECT_EQ(problems, std::vector<std::string>{});
  }
  static Collider& Box(const std::string& name, Vec3 at, Vec3 size, bool trigger = false) {
    Object& object = Object::Create(name);
    object.SetPosition(at);
    auto& box = object.Add<Collider>();
    box.size = size, box.trigger = trigger;
    return box;
  }
  static Body& Ball(Vec3 at, float radius = 0.5f) {
    Object& object = Object::Create("Ball");
    object.SetPosition(at);
    auto& collider = object.Add<Collider>();
    collider.shape = Collider::Shape::Sphere, collider.radius = radius;
    return object.Add<Body>();
  }
};

// Writes down what it is told, and does something about it if asked to.
struct Witness : Component {
  std::vector<std::string> heard;
  std::vector<Contact> contacts;
  std::function<void(Collider&)> react;
  int exits = 0, enters = 0, stays = 0;
  void OnTriggerEnter(Collider& other) override { ++enters, Hear("enter ", other); }
  void OnTriggerStay(Collider&) override { ++stays; }
  void OnTriggerExit(Collider& other) override { ++exits, Hear("exit ", other); }
  void OnContactBegin(const Contact& contact) override { contacts.push_back(contact), Hear("hit ", *contact.other); }
  void Hear(const char* what, Collider& other) {
    heard.push_back(what + other.Name());
    if (react) react(other);
  }
};

std::vector<std::string> Names(const std::vector<RayHit>& hits) {
  std::vector<std::string> names;
  for (auto& hit : hits) names.push_back(hit.collider->Name());
  return names;
}
using List = std::vector<std::string>;

}  // namespace

TEST_F(PhysicsTest, RaysSeeWhatStandsThereNowNearestFirst) {
  Collider& far = Box("far", {0, 0, 8}, {2, 2, 0.2f});
  Collider& near = Box("near", {0, 0, 4}, {2, 2, 0.2f}, true);
  const Ray ray{{0, 0, 0}, {0, 0, 2}};
  EXPECT_EQ(Names(Physics::CastAll(ray)), (List{"near", "far"}));
  RayHit hit;
  ASSERT_TRUE(Physics::Cast(ray, hit));
  // Measured in units of the world, not in lengths of the direction, which is 2 long: the box at 4
  // is 0.2 thick and begins at 3.9.
  EXPECT_FLOAT_EQ(hit.distance, 3.9f);
  EXPECT_EQ(hit.normal, Vec3(0, 0, -1));
  EXPECT_EQ(Names(Physics::CastAll(ray, 1000, {}, false)), List{"far"});
  EXPECT_EQ(Names(Physics::CastAll(ray, 5)), List{"near"});

  near.object().SetLayer(Layers::Named("Pets"));
  EXPECT_EQ(Names(Physics::CastAll(ray, 1000, {1u << Layers::Named("Pets")})), List{"near"});
  near.object().SetPosition({5, 0, 4});  // moved in this very frame
  EXPECT_EQ(Names(Physics::CastAll(ray)), List{"far"});
  near.object().SetPosition({0, 0, 9});
  far.object().SetActive(false);
  EXPECT_EQ(Names(Physics::CastAll(ray)), List{"near"});
  near.SetEnabled(false);
  EXPECT_TRUE(Physics::CastAll(ray).empty());
}

// The holder's scale of -2 takes the child from x = 1 to -2 and its width from 1 to 2, so it spans
// -3 to -1. The ray at 2 would hit only if the sign were lost.
TEST_F(PhysicsTest, RaysFollowTheShapeOfTurnedMirroredAndScaledBoxes) {
  Object& holder = Object::Create("holder");
  holder.SetLocalScale({-2, 1, 1});
  Object& child = Object::Create("child", &holder);
  child.SetLocalPosition({1, 0, 5});  // at x = -2, twice as wide
  child.Add<Collider>();
  const auto hits = [](Vec3 from) { return !Physics::CastAll({from, {0, 0, 1}}).empty(); };
  EXPECT_TRUE(hits({-2.95f, 0, 0}));
  EXPECT_FALSE(hits({-3.05f, 0, 0}));
  EXPECT_FALSE(hits({2, 0, 0}));
  child.SetParent(nullptr, false);
  child.SetLocalScale({1, 1, 1});
  child.SetLocalEuler({0, 0, 45});  // a corner points up
  EXPECT_TRUE(hits({1, 0.7f, 0}));
  // 0.45 to the side and 0.45 up is 0.64 from the middle, beyond the turned face at 0.5; a box
  // that had not turned would be hit.
  EXPECT_FALSE(hits({1.45f, 0.45f, 0}));
  // A 3D ray doesn't see the box it starts in, while a 2D ray reports it at distance 0.
  EXPECT_FALSE(hits({1, 0, 5}));  // from inside
}

TEST_F(PhysicsTest, TriggersTellWhoComesStaysAndLeavesThoughNobodyHasABody) {
  Collider& area = Box("area", {0, 0, 0}, {2, 2, 2}, true);
  Collider& pet = Box("pet", {5, 0, 0}, {1, 1, 1}, true);
  auto& here = area.object().Add<Witness>();
  auto& there = pet.object().Add<Witness>();
  Frames(3);
  EXPECT_TRUE(here.heard.empty());
  int steps = 0;
  struct Counter : Component {
    int* steps;
    void OnPhysicsStep() override { ++*steps; }
  };
  Object::Create("counter").Add<Counter>().steps = &steps;
  pet.object().SetPosition({1, 0, 0});
  // Half a second holds 25 steps, or 24 if the clock stands just short of one. A stay is told in
  // each counted step, however many frames are drawn.
  Frames(30);
  EXPECT_EQ(here.heard, List{"enter pet"});
  EXPECT_EQ(there.heard, List{"enter area"});
  EXPECT_GE(steps, 24);
  EXPECT_EQ(here.stays, steps);
  pet.object().SetPosition({1.5f, 0, 0});  // side by side is apart
  Frames(2);
  EXPECT_EQ(here.heard, (List{"enter pet", "exit pet"}));
}

TEST_F(PhysicsTest, ColliderSwitchedOffIsGoneWithoutALeaveNotice) {
  Collider& area = Box("area", {0, 0, 0}, {2, 2, 2}, true);
  Collider& pet = Box("pet", {0, 0, 0}, {1, 1, 1});
  auto& here = area.object().Add<Witness>();
  Frames(2);
  pet.SetEnabled(false);
  Frames(2);
  // Read after two frames, when a step without the pet has passed; from then on the count must
  // stand still. Switched on again, the pet is a newcomer and gives a second enter.
  const int stays = here.stays;
  Frames(2);
  EXPECT_EQ(here.stays, stays);
  EXPECT_EQ(here.exits, 0);
  pet.SetEnabled(true);
  Frames(2);
  EXPECT_EQ(here.enters, 2);
  pet.object().Destroy();
  Frames(2);
  EXPECT_EQ(here.exits, 0);
}

TEST_F(PhysicsTest, ListenersMayEndAndHideWhateverTheyAreToldAbout) {
  Collider& area = Box("area", {0, 0, 0}, {20, 2, 2}, true);
  auto& here = area.object().Add<Witness>();
  std::vector<Ref<Object>> pets;
  for (int i = 0; i < 6; ++i) {
    pets.push_back(Box("pet" + std::to_string(i), {i * 3 - 8, 0, 0}, {1, 1, 1}).object());
    pets.back()->Add<Witness>();
  }
  here.react = [&](Collider& other) {
    if (other.Name() == "pet1") pets[2]->DestroyNow(), pets[3]->SetActive(false), other.object().Destroy();
    if (other.Name() == "pet4") area.object().Destroy();
  };
  Frames(3);
  EXPECT_FALSE(Physics::CastAll({{-8, 0, -5}, {0, 0, 1}}).empty());  // pet0 still stands
  // The area spans x from -10 to 10 and would stop this ray too, so an empty answer shows that it
  // has ended along with pet1.
  EXPECT_TRUE(Physics::CastAll({{-5, 0, -5}, {0, 0, 1}}).empty());
}

TEST_F(PhysicsTest, BallFallsBouncesRollsOutAndSleeps) {
  Box("floor", {0, -0.5f, 0}, {60, 1, 10});
  Body& ball = Ball({0, 3, 0});
  auto& witness = ball.object().Add<Witness>();
  ball.Push({2, 0, 0});
  Frames(60);
  ASSERT_FALSE(witness.contacts.empty());
  // This refers into the witness's list, which may move when contacts are added, so it is read
  // before more frames run.
  const Contact& hit = witness.contacts.front();
  EXPECT_EQ(hit.other->Name(), "floor");
  EXPECT_GT(hit.normal.y, 0.9f);
  // The middle falls from 3 to 0.5, which gives 2 * 9.81 * 2.5 = 49; with the push of 2 sideways
  // the speed is the root of 53, about 7.3.
  EXPECT_NEAR(hit.speed, std::sqrt(2 * 9.81f * 2.5f + 4), 0.4f);
  Frames(60 * 20);
  EXPECT_TRUE(ball.IsSleeping());
  EXPECT_EQ(ball.Velocity(), Vec3(0, 0, 0));
  EXPECT_NEAR(ball.object().Position().y, 0.5f, 0.02f);
  EXPECT_GT(ball.object().Position().x, 2);

  ball.Push({0, 4, 0});  // wakes up
  Frames(10);
  EXPECT_GT(ball.object().Position().y, 0.8f);
}

TEST_F(PhysicsTest, SleepingBallFallsWhenTheFloorIsTakenAway) {
  Collider& floor = Box("floor", {0, -0.5f, 0}, {10, 1, 10});
  Body& ball = Ball({0, 0.5f, 0});
  Frames(300);
  ASSERT_TRUE(ball.IsSleeping());
  floor.object().SetActive(false);
  Frames(30);
  EXPECT_LT(ball.object().Position().y, 0);
}

TEST_F(PhysicsTest, ForceActsForOneStepAlsoWhenTheSpeedIsClearedAfterwards) {
  Body& ball = Ball({0, 0, 0});
  ball.gravity = false, ball.mass = 2;
  Frames(1);
  ball.AddForce({100, 0, 0});
  // Clears the speed but not the force, which waits for the next step: 100 * 0.02 / 2 = 1. If it
  // acted in the following steps too, six frames would bring the speed to about 5.
  ball.SetVelocity({0, 0, 0});
  Frames(6);
  EXPECT_NEAR(ball.Velocity().x, 100 * 0.02f / 2, 0.01f);
}

TEST_F(PhysicsTest, KinematicBodyStandsInTheAirAndGoesWhereItIsPut) {
  Body& coin = Ball({0, 5, 0});
  coin.Push({0, 3, 0});
  Frames(3);
  coin.SetKinematic(true);
  const Vec3 at = coin.object().Position();
  Frames(20);
  EXPECT_EQ(coin.object().Position(), at);
  coin.object().SetPosition({1, 2, 3});
  Frames(3);
  EXPECT_EQ(coin.object().Position(), Vec3(1, 2, 3));
  coin.SetKinematic(false);
  Frames(30);
  // From 2 the free fall takes about 1.2 in half a second. Had the earlier push upwards been kept,
  // the ball would still be near 2.
  EXPECT_LT(coin.object().Position().y, 1.5f);
  EXPECT_NEAR(coin.object().Position().x, 1, 0.001f);
}

TEST_F(PhysicsTest, IgnoredPairsPassThroughEachOther) {
  Collider& floor = Box("floor", {0, -0.5f, 0}, {10, 1, 10});
  Body& through = Ball({-2, 0.5f, 0});
  Body& held = Ball({2, 0.5f, 0});
  Frames(60);  // they touch already
  // Ignoring has to end a contact that exists already, and for this pair alone: the other ball
  // stays on the same floor.
  Physics::Ignore(*through.Get<Collider>(), floor);
  Frames(60);
  EXPECT_LT(through.object().Position().y, -1);
  EXPECT_GT(held.object().Position().y, 0.4f);
}

TEST_F(PhysicsTest, HardThrownBallDoesNotFlyThroughAThinWall) {
  Box("wall", {5, 0, 0}, {0.1f, 10, 10});
  Body& ball = Ball({0, 0, 0}, 0.25f);
  ball.gravity = false;
  // This is 1.6 units in a step, more than the ball and the wall together measure (0.6), so a
  // check only at the places where steps end could miss the wall.
  ball.SetVelocity({80, 0, 0});
  Frames(30);
  EXPECT_LT(ball.object().Position().x, 5);
}

TEST_F(PhysicsTest, DrawnMovementIsEvenThoughStepsAndFramesDiffer) {
  Body& ball = Ball({0, 0, 0});
  ball.gravity = false;
  ball.SetVelocity({3, 0, 0});
  Frames(5);
  for (int i = 0; i < 60; ++i) {
    const float before = ball.object().Position().x;
    Frames(1);
    ASSERT_NEAR(ball.object().Position().x - before, 3 / 60.0f, 0.0005f) << "frame " << i;
  }
}

// Writing the position back in every frame may stop only x, which was changed; y must go on as in
// the free flight. Each ball is destroyed at once, so that only one is in the world at a time.
TEST_F(PhysicsTest, HoldingABallInsideABoxSlowsItInNoOtherDirection) {
  const auto fly = [](bool clamped) {
    Body& ball = Ball({0, 0, 0});
    ball.gravity = false;
    ball.SetVelocity({2, 1, 0});
    for (int i = 0; i < 60; ++i) {
      MainLoop::Frame();
      Vec3 at = ball.object().Position();
      if (clamped) ball.object().SetPosition({std::min(at.x, 0.5f), at.y, at.z});
    }
    const Vec3 end = ball.object().Position();
    ball.object().DestroyNow();
    return end;
  };
  const Vec3 free = fly(false), held = fly(true);
  EXPECT_FLOAT_EQ(held.x, 0.5f);
  EXPECT_NEAR(held.y, free.y, 0.001f);
}

// The colliders sit on the wheels, the body and the listener on the cart, which hears for both.
// Only the wheel at x = 1 passes the gate, so there is one enter.
TEST_F(PhysicsTest, BodyOfSeveralPartsFallsAsOneAndHearsWhatItsPartsMeet) {
  Box("floor", {0, -0.5f, 0}, {10, 1, 10});
  Box("gate", {1, 2, 0}, {0.5f, 0.5f, 0.5f}, true);
  Object& cart = Object::Create("cart");
  cart.SetPosition({0, 4, 0});
  auto& witness = cart.Add<Witness>();
  cart.Add<Body>().bounce = 0;
  for (float x : {-1.0f, 1.0f}) {
    Object& wheel = Object::Create("wheel", &cart);
    wheel.SetLocalPosition({x, 0, 0});
    wheel.Add<Collider>();
  }
  Frames(180);
  EXPECT_NEAR(cart.Position().y, 0.5f, 0.03f);
  EXPECT_NEAR(std::abs(glm::dot(cart.Rotation(), Quat(1, 0, 0, 0))), 1, 0.001f);
  EXPECT_EQ(witness.heard, (List{"enter gate", "exit gate", "hit floor", "hit floor"}));  // one wheel, then both
}

TEST_F(PhysicsTest, SameStartGivesTheSameThrow) {
  const auto play = [this] {
    Box("floor", {0, -0.5f, 0}, {20, 1, 20});
    std::vector<Body*> balls;
    for (int i = 0; i < 12; ++i) balls.push_back(&Ball({(i % 4) * 0.9f, 1 + i, 0.1f * i}));
    Frames(240);
    std::vector<Vec3> places;
    for (Body* ball : balls) places.push_back(ball->object().Position());
    // The places are copied before this, as Stop takes the balls with it. The new start gives the
    // second throw the same beginning, and the results are compared without tolerance.
    MainLoop::Stop();
    Start();
    return places;
  };
  const auto first = play();
  EXPECT_EQ(play(), first);
}
