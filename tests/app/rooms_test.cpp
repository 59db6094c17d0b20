// The rooms are as long as six screens: a finger scrolls from one end to the other, and a pet can walk all the way.

#include "engine/play/driver.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "support/gifts.h"
#include "support/session.h"

class Rooms : public testing::TestWithParam<const char*> {
 protected:
  const TemporaryFolder data{"rooms"};
};

TEST_P(Rooms, AreOpenFromOneEndToTheOtherAndFillEveryWindow) {
  for (const int width : {1440, 1920, 2520}) {
    Session([&] {
      engine::Driver play({.draw = false, .scene = GetParam(), .seed = 5, .data = data, .width = width});
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);  // until then the right half is closed
      engine::Scenes::Load(GetParam());
      play.Wait(1.6f);
      play.Tap("Club/Frame/Bar/PlayButton");
      play.Wait(0.5f);
      OpenAllGifts();

      const auto edge = [](const char* strip, bool right) {  // of the wall, in pixels of the screen
        const Box3 box = engine::Scenes::Active().Find(std::string("Decor/Backdrop/Wall/Paper/") + strip)->Get<SpriteRenderer>()->Bounds();
        return Camera::Main()->WorldToScreen(right ? box.max : box.min).x;
      };
      const auto swipe = [&](float distance) {
        for (int i = 0; i < 14; ++i) {
          const Vec2 from(width * (distance < 0 ? 0.9f : 0.1f), 60);
          play.DragTo(from, from + Vec2(distance * width, 0), 0.15f);
          play.Wait(0.8f);
        }
      };
      swipe(-0.8f);
      EXPECT_NEAR(edge("6", true), width, width * 0.02f) << "the right end";
      swipe(0.8f);
      EXPECT_NEAR(edge("1", false), 0, width * 0.02f) << "the left end";

      Object& walker = Object::Create("Walker");
      walker.SetPosition({-32, 0, 1.5f});
      auto& agent = walker.Add<engine::WalkAgent>();
      play.Frames(2);
      EXPECT_TRUE(agent.CanReach({57, 0, 2}));
      EXPECT_TRUE(agent.CanReach({57, 0, 6}));
    });
  }
}

INSTANTIATE_TEST_SUITE_P(All, Rooms, testing::Values("DogRoom", "CatRoom", "BunnyRoom"), [](const auto& room) { return room.param; });
