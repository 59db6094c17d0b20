/*
 * Builds small 2D worlds and compares what the physics makes of them with numbers worked out by
 * hand. Boxes and balls are placed first, frames run where time matters, and the outcome is read
 * from rays, from object positions or from the notes of a listener component. A frame lasts a
 * sixtieth of a second and a physics step a fiftieth, so one frame may hold no step and a wait for
 * physics needs two. What an object shows can also lag behind its body by up to one step.
 */
#include "support/world.h"

using namespace engine;

namespace {

// Started in the constructor, so a test body finds a running world. The complaints are compared
// after World::TearDown, so that those made while the world ends fail the test as well.
class Physics2DTest : public World {
 protected:
  Physics2DTest() { Start(); }
  void TearDown() override {
    World::TearDown();
    EXPECT_EQ(problems, std::vector<std::string>{});
  }
  static Collider2D& Box(const std::string& name, Vec2 at, Vec2 size, bool trigger = false) {
    Object& object = Object::Create(name);
    object.SetPosition({at, 3});
    auto& box = object.Add<Collider2D>();
    box.size = size, box.trigger = trigger;
    return box;
  }
  static Body2D& Ball(Vec2 at, float radius = 0.5f) {
    Object& object = Object::Create("ball");
    object.SetPosition({at, 3});
    auto& collider = object.Add<Collider2D>();
    collider.shape = Collider2D::Shape::Circle, collider.radius = radius;
    return object.Add<Body2D>();
  }
};

// Writes down what it is told, and does something about it if asked to.
struct Witness2D : Component {
  std::vector<std::string> heard;
  std::vector<Contact2D> contacts;
  std::function<void(Collider2D&)> react;
  void OnTriggerEnter2D(Collider2D& other) override { Hear("enter ", other); }
  void OnTriggerExit2D(Collider2D& other) override { Hear("exit ", other); }
  void OnContactBegin2D(const Contact2D& contact) override { contacts.push_back(contact), Hear("hit ", *contact.other); }
  void OnContactEnd2D(const Contact2D& contact) override { Hear("left ", *contact.other); }
  void Hear(const char* what, Collider2D& other) {
    heard.push_back(what + other.Name());
    if (react) react(other);
  }
};
using List = std::vector<std::string>;

std::vector<std::string> Names(const std::vector<RayHit2D>& hits) {
  std::vector<std::string> names;
  for (auto& hit : hits) names.push_back(hit.collider->Name());
  return names;
}

}  // namespace

TEST_F(Physics2DTest, RaysSeeWhatStandsThereNowAlsoFromInside) {
  Collider2D& far = Box("far", {0, -8}, {2, 1});
  Collider2D& near = Box("near", {0, -4}, {2, 1}, true);
  EXPECT_EQ(Names(Physics2D::CastAll({0, 0}, {0, -2})), (List{"near", "far"}));
  EXPECT_EQ(Names(Physics2D::CastAll({0, 0}, {0, -1}, 1000, {}, false)), List{"far"});
  EXPECT_EQ(Names(Physics2D::CastAll({0, 0}, {0, -1}, 5)), List{"near"});
  EXPECT_TRUE(Physics2D::CastAll({1.01f, 0}, {0, -1}).empty());
  EXPECT_EQ(Physics2D::CastCircle({1.2f, 0}, 0.25f, {0, -1}).size(), 2u);
  RayHit2D hit;
  ASSERT_TRUE(Physics2D::Cast({0.5f, 0}, {0, -1}, hit));
  EXPECT_NEAR(hit.distance, 3.5f, 1e-3f);
  EXPECT_NEAR(hit.normal.y, 1, 1e-4f);
  ASSERT_TRUE(Physics2D::Cast({0, -3.5025f}, {0, -1}, hit, 0.01f));  // just below the top
  EXPECT_EQ(hit.collider, &near);
  EXPECT_EQ(hit.distance, 0);

  near.object().SetPosition({5, -4, 0});  // moved in this very frame
  EXPECT_EQ(Names(Physics2D::CastAll({0, 0}, {0, -1})), List{"far"});
  near.object().SetLocalEuler({0, 0, 45});  // a corner points up
  // The corner (1, 0.5) turned by 45 degrees lies at (0.5 * 0.707, 1.5 * 0.707), so 0.354 to the
  // right of the middle and 1.06 above it.
  ASSERT_TRUE(Physics2D::Cast({5 + 0.35f, 0}, {0, -1}, hit));
  EXPECT_NEAR(hit.point.y, -4 + 1.5f * std::sqrt(0.5f), 1e-2f);
  far.object().SetLayer(Layers::Named("Platform"));
  EXPECT_EQ(Names(Physics2D::CastAll({0, 0}, {0, -1}, 1000, {1u << Layers::Named("Platform")})), List{"far"});
  far.SetEnabled(false);
  EXPECT_TRUE(Physics2D::CastAll({0, 0}, {0, -1}).empty());
}

TEST_F(Physics2DTest, BodiesObeyPushesForcesAndLocks) {
  Body2D& pushed = Ball({0, 0});
  Body2D& forced = Ball({5, 0});
  Body2D& locked = Ball({10, 0});
  pushed.gravityScale = forced.gravityScale = 0;
  pushed.mass = 2;
  locked.lockY = true;
  pushed.Push({0, 15});
  forced.AddForce({0, 600});
  locked.SetVelocity({1, 5});
  MainLoop::Frame();
  Frames(2);
  // A push is divided by the mass, 15 / 2; a force also counts for its step of 0.02 s, 600 * 0.02
  // / 1 = 12.
  EXPECT_FLOAT_EQ(pushed.Velocity().y, 7.5f);
  EXPECT_FLOAT_EQ(forced.Velocity().y, 12);
  Frames(30);
  EXPECT_FLOAT_EQ(forced.Velocity().y, 12);  // for one step only
  EXPECT_FLOAT_EQ(locked.object().Position().y, 0);
  EXPECT_GT(locked.object().Position().x, 10.4f);
  EXPECT_EQ(locked.object().Position().z, 3);

  forced.SetKinematic(true);
  const Vec3 at = forced.object().Position();
  Frames(5);
  EXPECT_EQ(forced.object().Position(), at);
  forced.MoveTo({5, 1});
  Frames(4);
  EXPECT_EQ(Vec2(forced.object().Position()), Vec2(5, 1));
  pushed.Sleep();
  const Vec3 asleep = pushed.object().Position();
  Frames(5);
  EXPECT_TRUE(pushed.IsSleeping());
  // One step at speed 7.5 is 0.15 long, and the picture has at most that far to catch up.
  EXPECT_NEAR(pushed.object().Position().y, asleep.y, 0.2f);  // on to where the last step had left it
}

// Who sets x every frame drives the body forwards; it leaps and falls by itself.
TEST_F(Physics2DTest, MovedObjectsTakeTheirBodiesAlongOnlyInTheDirectionThatChanged) {
  Box("floor", {0, -1}, {100, 1});
  Body2D& rider = Ball({0, 3});
  Body2D& faller = Ball({-20, 3});
  rider.lockRotation = true;
  for (int i = 0; i < 120; ++i) {
    Vec3 at = rider.object().Position();
    at.x += 0.05f;
    // The object shows a height between two steps. Only x differs from what was last shown, so
    // only x may reach the body: writing y back in every frame would disturb the fall and part the
    // rider from the faller.
    rider.object().SetPosition(at);
    MainLoop::Frame();
    ASSERT_NEAR(rider.object().Position().y, faller.object().Position().y, 0.02f) << i;
  }
  EXPECT_NEAR(rider.object().Position().x, 6, 0.2f);
  EXPECT_NEAR(rider.object().Position().y, 0, 0.03f);
}

// The platform's top is at 0.2 and the radius is 0.2, so the ball rests at 0.4. Normals point from
// the platform to the listener, down while it comes from below and up when it lands. The passage
// counts as a contact too, with its own begin and end.
TEST_F(Physics2DTest, LeapsGoThroughOneWayPlatformsAndLandOnThem) {
  Collider2D& platform = Box("platform", {0, 0}, {2, 0.4f});
  platform.oneWay = true;
  Body2D& pet = Ball({0.3f, -2}, 0.2f);
  pet.lockRotation = true;
  auto& witness = pet.object().Add<Witness2D>();
  pet.Push({0, 9});
  Frames(120);
  EXPECT_EQ(witness.heard, (List{"hit platform", "left platform", "hit platform"}));
  ASSERT_EQ(witness.contacts.size(), 2u);
  EXPECT_LT(witness.contacts[0].normal.y, 0);  // from below
  EXPECT_NEAR(witness.contacts[1].normal.y, 1, 1e-3f);
  EXPECT_NEAR(witness.contacts[1].points[0].y, 0.2f, 0.02f);
  EXPECT_GT(witness.contacts[1].speed, 2);
  EXPECT_NEAR(pet.object().Position().y, 0.4f, 0.02f);

  platform.object().SetActive(false);  // it is told that it stands on nothing
  Frames(3);
  EXPECT_EQ(witness.heard.back(), "left platform");
  EXPECT_LT(pet.Velocity().y, 0);
}

// The gap between the boxes is 0.1 wide and the pet lands on both in one step. Once the first
// meeting is told and the other box is switched off, the second meeting must not be told any more.
TEST_F(Physics2DTest, ListenersMayEndWhateverTheyAreToldAbout) {
  Collider2D& left = Box("left", {-1, 0}, {1.9f, 1});
  Collider2D& right = Box("right", {1, 0}, {1.9f, 1});
  Object& pet = Object::Create("pet");
  pet.SetPosition({0, 1.2f, 0});
  pet.Add<Collider2D>().size = {1, 1};
  // With one box gone, the pet's middle at x = 0 is 0.05 past the edge of the other, and it would
  // tip over if it could turn.
  pet.Add<Body2D>().lockRotation = true;
  auto& witness = pet.Add<Witness2D>();
  int falls = 0;
  witness.react = [&](Collider2D& other) {  // the first one met sends the other away
    if (witness.heard.size() == 1) (&other == &left ? right : left).object().SetActive(false);
    else ++falls;
  };
  Frames(60);
  EXPECT_EQ(witness.heard.size(), 1u);  // neither the meeting with the other one nor its end
  EXPECT_EQ(falls, 0);
  EXPECT_NEAR(pet.Position().y, 1, 0.03f);
}

TEST_F(Physics2DTest, TriggersTellWhoComesAndLeavesOnceForEachCollider) {
  Collider2D& coin = Box("coin", {0, 0}, {1, 1}, true);
  Collider2D& pet = Box("pet", {5, 0}, {1, 1});
  auto& witness = coin.object().Add<Witness2D>();
  pet.object().SetPosition({0.9f, 0, 0});  // neither has a body
  Frames(10);
  pet.object().SetPosition({1, 0, 0});  // side by side is apart
  Frames(3);
  EXPECT_EQ(witness.heard, (List{"enter pet", "exit pet"}));
  // The coin is not on this layer, so the two no longer meet for the notices, while Overlap pays
  // no heed to touches. An empty mask lets them meet again without a move.
  pet.touches = {1u << Layers::Named("Walls")};
  pet.object().SetPosition({0, 0, 0});
  Frames(3);
  EXPECT_EQ(witness.heard.size(), 2u);
  EXPECT_TRUE(Physics2D::Overlap(coin, pet));
  pet.touches = {};
  Frames(3);
  pet.object().SetActive(false);
  Frames(3);
  EXPECT_EQ(witness.heard, (List{"enter pet", "exit pet", "enter pet", "exit pet"}));
}

// The same flight at any rate of pictures, and never two pictures with the ball at the same place.
TEST_F(Physics2DTest, BodiesAreShownBetweenTheSteps) {
  Body2D& ball = Ball({0, 0});
  ball.gravityScale = 0;
  ball.SetVelocity({1, 0});
  Frames(4);
  for (int i = 0; i < 20; ++i) {
    const float before = ball.object().Position().x;
    MainLoop::Frame();
    // At speed 1 the move equals the frame's time, about 0.0167. Taken straight from the steps it
    // would be 0.02 or 0.
    EXPECT_NEAR(ball.object().Position().x - before, Time::Delta(), 1e-4f);
  }
}

TEST_F(Physics2DTest, ScalingBallsKeepBouncingAndShrunkenThingsAreGone) {
  Collider2D& floor = Box("floor", {0, -0.5f}, {10, 1});
  Body2D& ball = Ball({0, 1}, 0.25f);
  auto& witness = floor.object().Add<Witness2D>();
  ball.Get<Collider2D>()->bounce = 0;
  Frames(60);
  for (int i = 0; i <= 20; ++i) {
    // The radius grows from 0.25 to 0.5 while the ball lies on the floor. The contact has to last
    // through this, or the floor would hear more than one hit.
    ball.object().SetLocalScale(Vec3(1 + i * 0.05f));
    MainLoop::Frame();
  }
  Frames(30);
  EXPECT_NEAR(ball.object().Position().y, 0.5f, 0.03f);
  EXPECT_EQ(witness.heard, List{"hit ball"});
  floor.object().SetLocalScale({0, 0, 1});
  Frames(20);
  EXPECT_LT(ball.object().Position().y, 0);
}
