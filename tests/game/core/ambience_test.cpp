// The small life of the scenes.

#include "engine/input/inject.h"
#include "game/core/branches.h"
#include "game/core/life/blink.h"
#include "game/core/life/cloud.h"
#include "game/core/life/custom_shadow.h"
#include "game/core/life/object_bounce.h"
#include "game/core/life/particle_lifetime_events.h"
#include "game/core/view/camera_movement_controller.h"
#include "support/world.h"

namespace {

// A running world with a camera at height 2, ten units in front of the origin. The tests add their
// own objects and step it by hand; a frame is a sixtieth of a second.
class Ambience : public engine::World {
 protected:
  Ambience() {
    WriteManagers();
    Start();
    Object& view = Object::Create("camera");
    view.SetPosition({0, 2, -10});
    view.Add<Camera>();
  }
};

}  // namespace

TEST_F(Ambience, CloudComesBackOutOfSightWhereverTheCameraStands) {
  Object& view = Camera::Main()->object();
  auto& drag = view.Add<CameraMovementController>();
  // The limits are ±20, so asking for ±100 below drives the camera to the end of its range on
  // either side.
  drag.initMinX = -20, drag.initMaxX = 20;
  Frames();
  Object& object = Object::Create("cloud");
  object.SetPosition({0, 4, 10});
  object.Add<Cloud>().speed = 30;
  Frames();
  for (float side : {-1.0f, 1.0f}) {
    drag.UpdateHorizontalPosition(side * 100);
    int jumps = 0;
    for (int i = 0; i < 600; ++i) {
      const Vec3 before = object.Position();
      Frames();
      // The cloud drifts to the right; a smaller x than in the frame before can only be its jump
      // back to the start.
      if (object.Position().x >= before.x) continue;
      ++jumps;
      // Both ends of the jump have to be outside the view, whose visible part runs from 0 to 1.
      // The right limit is a little lower, to allow for a jump that begins just at the edge.
      for (Vec3 at : {before, object.Position()}) {
        const float x = Camera::Main()->WorldToViewport(at).x;
        EXPECT_TRUE(x < 0 || x > 0.99f) << x;
      }
    }
    // Without a jump the checks above would never have run.
    EXPECT_GT(jumps, 0);
  }
}

TEST_F(Ambience, ShadowStaysOnTheFloorAndFadesWithTheHeight) {
  Object &ball = Object::Create("ball"), &object = Object::Create("shadow");
  // Kept inactive until the fields are set, so that the component does not begin without its ball.
  object.SetActive(false);
  auto& picture = object.Add<SpriteRenderer>();
  auto& shadow = object.Add<CustomShadow>();
  shadow.parentTransform = ball, shadow.alphaModifier = 1, shadow.minAlpha = 0.1f, shadow.maxAlpha = 0.8f;
  object.SetActive(true);
  const auto lifted = [&](float height) {
    ball.SetPosition({1, height, 3});
    Frames(2);
    // The shadow takes x and z from the ball, but its height stays 0.
    EXPECT_EQ(object.Position(), Vec3(1, 0, 3));
    return picture.color.a;
  };
  // The values fit alphaModifier divided by height, held between the limits: 1/2 gives 0.5 and 1/4
  // gives 0.25, while 1/100 is raised to 0.1 and height 0 ends at the upper limit, 0.8.
  EXPECT_FLOAT_EQ(lifted(2), 0.5f);
  EXPECT_FLOAT_EQ(lifted(4), 0.25f);
  EXPECT_FLOAT_EQ(lifted(100), 0.1f);
  EXPECT_FLOAT_EQ(lifted(0), 0.8f);
}

TEST_F(Ambience, TappedThingBouncesOnceAtATime) {
  Object& object = Object::Create("toy");
  object.SetActive(false);
  object.SetPosition({0, 2, 0});
  object.Add<Collider>();
  auto& animator = object.Add<Animator>();
  animator.clips = {{"TopPivot", 0.5f, false, {}}};
  auto& bounce = object.Add<ObjectBounce>();
  bounce.animator = animator, bounce.bounceType = BounceAnimType::TopPivot;
  int started = 0, finished = 0;
  bounce.bounceStartEvent.Add(object, [&] { ++started; });
  bounce.bounceFinishEvent.Add(object, [&] { ++finished; });
  object.SetActive(true);
  Frames(3);
  // The finish event comes once at the start, without any bounce, so the later count begins from
  // one.
  EXPECT_EQ(finished, 1);  // everything is at rest
  const auto tap = [&] {
    const Vec2 at(Camera::Main()->WorldToScreen(object.Position()));
    engine::InjectPointer(0, at, true), Frames();
    engine::InjectPointer(0, at, false), Frames();
  };
  // Two taps take four frames, well within the clip's half second, so the second falls into the
  // running bounce and starts nothing.
  tap(), tap();
  EXPECT_EQ(started, 1);
  EXPECT_TRUE(animator.IsPlaying());
  // 40 frames are about 0.67 seconds, enough for the clip to end.
  Frames(40);
  EXPECT_EQ(finished, 2);
  // While the camera follows a drag, a tap on the toy must not count. The flag is static, so it is
  // cleared again right after the tap.
  CameraMovementController::cameraListening = true;  // by another finger
  tap();
  CameraMovementController::cameraListening = false;
  EXPECT_EQ(started, 2);
}

TEST_F(Ambience, BlinkingLightIsOutOfTheWayInDecorMode) {
  bool decor = false;
  ActiveBranch::Answer(Branch::Decor, engine::Program(), [&] { return decor; });
  Object& object = Object::Create("light");
  auto& picture = object.Add<SpriteRenderer>();
  object.Add<Blink>().intervals = {0.5f, 0.5f};
  Frames(2);
  const auto switches = [&] {
    int count = 0;
    for (int i = 0; i < 180; ++i) {
      const bool before = picture.IsEnabled();
      Frames();
      count += before != picture.IsEnabled();
    }
    return count;
  };
  // 180 frames are three seconds; a change every half second makes six.
  EXPECT_EQ(switches(), 6);
  const bool shown = picture.IsEnabled();
  // The answer changes before the event is sent, so a listener that asks for the branch finds the
  // new state.
  decor = true, ActiveBranch::onDecorEnter();
  EXPECT_FALSE(picture.IsEnabled());
  EXPECT_EQ(switches(), 0);
  decor = false, ActiveBranch::onDecorExit();
  // Leaving the mode brings back the state the light had before, not simply a lit one.
  EXPECT_EQ(picture.IsEnabled(), shown);
  // The answer belongs to the program and the first one refers to a local variable, so it must be
  // replaced before the test returns.
  ActiveBranch::Answer(Branch::Decor, engine::Program(), [] { return false; });
}

TEST_F(Ambience, EachParticleIsToldOnceWhenItBeginsAndOnceWhenItsTimeIsOver) {
  Object& object = Object::Create("hearts");
  object.SetActive(false);
  auto& hearts = object.Add<engine::Particles>();
  hearts.rate = 0, hearts.duration = 2, hearts.lifetime = {0.3f, 0.6f};
  // With no steady rate all particles come from the bursts: 3 at once, then 30 single ones a frame
  // apart, 33 in all. The last begins near 0.7 seconds and lives 0.6 at most, so all are over
  // within the 120 frames.
  hearts.bursts = {{.time = 0.1f, .least = 3, .most = 3}, {.time = 0.2f, .least = 1, .most = 1, .repeats = 30, .every = 1 / 60.0f}};
  auto& events = object.Add<ParticleLifetimeEvents>();
  int born = 0, died = 0, alive = 0;
  events.particleWasBorn.Add(object, [&](const engine::Particle&) { ++born; });
  events.SubscribeToDieEvent(object, [&] { ADD_FAILURE() << "replaced by the next one"; });
  // A second subscription to the die event takes the place of the first, whereas particleWasBorn
  // is an event with Add.
  events.SubscribeToDieEvent(object, [&] { ++died; });
  object.SetActive(true);
  for (int i = 0; i < 120; ++i) {
    Frames();
    alive = std::max(alive, hearts.Count());
  }
  EXPECT_GT(alive, 10);
  EXPECT_EQ(born, 33);
  EXPECT_EQ(died, 33);
}
