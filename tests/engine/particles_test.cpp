// Particles: how many there are, when they end, where they go.

#include "support/world.h"

namespace engine {
namespace {

class ParticlesTest : public World {
 protected:
  void SetUp() override { Start(); }
  Particles& Effect(Object* parent = nullptr) {
    auto& effect = Object::Create("effect", parent).Add<Particles>();
    // Switches off the steady stream, so that a test sees only the particles it asks for.
    effect.rate = 0;
    return effect;
  }
};

TEST_F(ParticlesTest, ABurstLivesAsLongAsItShouldAndTakesItsObjectAlong) {
  Particles& effect = Effect();
  // The effect goes away with its object, so the end can only be observed through this reference,
  // which turns false.
  Ref<Object> object = effect.object();
  // Bursts of 5 come at 0.1 and 0.3 seconds, and each particle lives 0.5. After 21 frames (0.35 s)
  // there are 10; after 27 (0.45 s) the duration of 0.4 is over. After 37 (0.62 s) the first five
  // are gone, and after 52 (0.87 s) the rest, and only then the object.
  effect.bursts = {{.time = 0.1f, .least = 5, .most = 5, .repeats = 2, .every = 0.2f}};
  effect.lifetime = {0.5f, 0.5f}, effect.duration = 0.4f, effect.destroysObject = true;
  Frames(4);
  EXPECT_EQ(effect.Count(), 0);
  Frames(5);
  EXPECT_EQ(effect.Count(), 5);
  EXPECT_NEAR(effect.Live()[0].lifetime - effect.Live()[0].remaining, Time::Now() - 0.1, 0.035);
  Frames(12);
  EXPECT_EQ(effect.Count(), 10);
  EXPECT_TRUE(effect.IsPlaying());
  Frames(6);
  EXPECT_FALSE(effect.IsPlaying());
  Frames(10);
  EXPECT_EQ(effect.Count(), 5);
  EXPECT_TRUE(object);
  Frames(15);
  EXPECT_FALSE(object);
}

TEST_F(ParticlesTest, NewOnesComeByTimeByWayAndNeverTooMany) {
  Particles& byTime = Effect();
  // The duration of 0.35 restarts twice within the second. Nothing may be lost or doubled there,
  // so 30 per second still gives about 30.
  byTime.rate = 30, byTime.loop = true, byTime.duration = 0.35f, byTime.lifetime = {10, 10};
  Particles& byWay = Effect();
  byWay.ratePerUnit = 10, byWay.loop = true, byWay.lifetime = {10, 10}, byWay.speed = {0, 0};
  Particles& full = Effect();
  full.rate = 1000, full.maximum = 40, full.loop = true;
  Frames(60);
  EXPECT_NEAR(byTime.Count(), 30, 1);
  EXPECT_EQ(byWay.Count(), 0);
  EXPECT_EQ(full.Count(), 40);
  // A jump of 3 units at 10 per unit gives about 30 particles in one frame. With no speed they
  // stay where they were born, so their places show that they are spread along the whole way.
  byWay.object().SetPosition({3, 0, 0});
  Frames(1);
  ASSERT_NEAR(byWay.Count(), 30, 1);
  const auto [least, most] = std::minmax_element(byWay.Live().begin(), byWay.Live().end(),
                                                 [](auto& a, auto& b) { return a.place.x < b.place.x; });
  EXPECT_LT(least->place.x, 0.2f) << "a fast object leaves no gaps";
  EXPECT_GT(most->place.x, 2.8f);
  byTime.Stop();
  const int left = byTime.Count();
  Frames(30);
  EXPECT_EQ(byTime.Count(), left) << "the living stay";
}

TEST_F(ParticlesTest, ChildrenPlayStopAndClearAlong) {
  Particles& outer = Effect();
  Particles& inner = Effect(&outer.object());
  for (Particles* effect : {&outer, &inner}) effect->loop = true, effect->rate = 60, effect->Stop();
  Frames(10);
  EXPECT_EQ(outer.Count() + inner.Count(), 0);
  outer.Play();
  Frames(10);
  EXPECT_GT(inner.Count(), 5);
  // false stops the outer effect alone. The plain Stop after it must still reach the child, even
  // though the outer one has already stopped.
  outer.Stop(false);
  EXPECT_TRUE(inner.IsPlaying());
  outer.Stop();
  EXPECT_FALSE(inner.IsPlaying());
  outer.Clear();
  EXPECT_EQ(inner.Count(), 0);
}

TEST_F(ParticlesTest, TheyFlyWhereTheObjectPointsAndLieDownOnTheFloor) {
  Object& floor = Object::Create("floor");
  floor.SetPosition({0, -1, 0});
  Particles& snow = Effect();
  snow.object().SetEuler({0, 0, 90});  // up is left now
  snow.bursts = {{.least = 20, .most = 20}};
  snow.speed = {2, 2}, snow.lifetime = {5, 5}, snow.gravity = 10, snow.floor = &floor, snow.bounce = 0.5f;
  Frames(2);
  // Turned by 90 degrees, the speed of 2 points along negative x, and gravity changes only y.
  for (const Particle& one : snow.Live()) EXPECT_LT(one.velocity.x, -1.9f);
  float lowest = 0;
  // Two seconds are less than the lifetime of 5, so all are still there to be measured. The lowest
  // point must be the floor's height of -1: reached, but not passed.
  for (int i = 0; i < 120; ++i, Frames())
    for (const Particle& one : snow.Live()) lowest = std::min(lowest, one.place.y);
  EXPECT_NEAR(lowest, -1, 1e-4f);
  // The length includes the sideways speed, which began at 2 and must have died down along with
  // the bouncing.
  for (const Particle& one : snow.Live()) EXPECT_LT(glm::length(one.velocity), 0.5f);
}

TEST_F(ParticlesTest, InACanvasAUnitIsAHundredPixels) {
  Object& canvas = Object::Create("canvas");
  canvas.Add<Canvas>();
  Object& object = Object::Create("sparks", &canvas);
  object.Add<Rectangle>();
  auto& sparks = object.Add<InterfaceParticles>();
  Frames(2);
  object.SetPosition({500, 300, 0});
  sparks.rate = 0, sparks.bursts = {{.least = 1, .most = 1}}, sparks.speed = {3, 3}, sparks.lifetime = {9, 9};
  // The component has already been playing for two frames with other settings, so it is emptied
  // and started again for the burst to come from the beginning.
  sparks.Clear(), sparks.Play();
  // The burst appears in the first frame, and the other 60 move it: 3 units per second are 300
  // pixels, from 300 up to 600.
  Frames(61);
  ASSERT_EQ(sparks.Count(), 1);
  EXPECT_NEAR(sparks.Live()[0].place.x, 500, 0.1f);
  EXPECT_NEAR(sparks.Live()[0].place.y, 600, 0.1f);
}

}  // namespace
}  // namespace engine
