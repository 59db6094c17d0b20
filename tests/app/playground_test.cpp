// The example scene under real fingers: everything that the engine is made of has to work together here.

#include "engine/play/driver.h"
#include "support/session.h"

TEST(Playground, AnswersEveryFinger) {
  Session([] {
    using namespace engine;
    const TemporaryFolder data("playground");
    Driver play({.draw = false, .scene = "Playground", .seed = 5, .data = data});
    play.Wait(0.5f);
    Object& puppy = *play.Find("Puppy");
    // Looks the name up again at each call, so that the same lambda serves the single check and
    // the wait that polls it.
    const auto& shown = [&]() -> const std::string& { return puppy.GetInChildren<WorldSkeleton>()->AnimationOnTrack0(); };

    const Vec3 goal(5, 0, 5);
    // Taps are given in places of the screen, while the walk is judged in the world, so the goal
    // is projected through the camera first.
    const Vec3 onScreen = Camera::Main()->WorldToScreen(goal);
    play.TapAt(onScreen);
    play.Wait(0.5f);
    EXPECT_EQ(shown(), "child00walk1");
    EXPECT_TRUE(play.WaitUntil([&] { return shown() == "child00idle1"; }, 8));
    EXPECT_LT(glm::distance(puppy.Position(), goal), 0.1f);

    Object& ball = *play.Find("Ball");
    const float before = ball.Position().x;
    const Vec2 from = play.ScreenPlace("Ball");
    // The drag takes only 0.2 s, and the 4 s after it leave the ball time to fly, fall and come to
    // rest before its place is read.
    play.DragTo(from, from + Vec2(-250, 60), 0.2f);
    play.Wait(4);
    EXPECT_LT(ball.Position().x, before - 1.5f) << "it should fly on after the finger let go";
    EXPECT_NEAR(ball.Position().y, 0.4f, 0.1f) << "it should come to lie on the floor";

    play.Tap("Interface/Bark");
    EXPECT_TRUE(play.Find("Interface/Bark")->Get<AudioSource>()->IsPlaying());

    const ScrollView& shelf = *play.Find("Interface/Shelf")->Get<ScrollView>();
    const Vec2 middle = play.ScreenPlace("Interface/Shelf");
    play.DragTo(middle, middle - Vec2(200, 0), 0.3f);
    EXPECT_GT(shelf.Normalized().x, 0.2f);
  });
}
