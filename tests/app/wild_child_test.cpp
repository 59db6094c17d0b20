// Small children tap everything, drag whatever comes and never wait. Nothing they do may raise an error.

#include <random>

#include "engine/play/driver.h"
#include "engine/scene/running.h"
#include "support/session.h"
#include "support/watcher.h"

namespace {

class WildChild : public testing::TestWithParam<const char*> {
 protected:
  static std::string PathOf(const engine::Object& object) {
    return (object.Parent() ? PathOf(*object.Parent()) : "") + "/" + object.Name();
  }
};

TEST_P(WildChild, BreaksNothing) {
  const TemporaryFolder data("wild");
  Session([&] {
    engine::Driver play({.draw = false, .scene = GetParam(), .seed = 11, .data = data});
    engine::Log::onLine.Add(engine::Program(), [](const engine::LogLine& line) {
      if (line.kind == engine::LogKind::Error || line.kind == engine::LogKind::Exception)
        ADD_FAILURE() << line.text << " (" << line.place << ") in " << engine::Scenes::Active().Name();
    });
    std::mt19937 hand(5);  // its own dice, or the game would have other luck
    // Mostly something that can be touched, sometimes just anywhere.
    const auto somewhere = [&]() -> engine::Vec2 {
      std::vector<std::string> things;
      engine::EachRunning<engine::Button>([&](engine::Button& one) { things.push_back(PathOf(one.object())); });
      engine::EachRunning<engine::Collider>([&](engine::Collider& one) { things.push_back(PathOf(one.object())); });
      if (things.empty() || hand() % 4 == 0) return engine::Vec2(hand() % 1920, hand() % 1080);
      return play.ScreenPlace(things[hand() % things.size()]);
    };
    play.Wait(1.6f);
    for (int i = 0; i < 800; ++i) {
      if (hand() % 3) play.TapAt(somewhere());
      else play.DragTo(somewhere(), somewhere(), 0.2f);
      if (hand() % 50 == 0) play.Wait(5);
      if (i % 200 != 199) continue;
      play.Wait(3);  // what springs open has come to rest
      Watcher watcher;
      watcher.LookAround(play);
      EXPECT_TRUE(watcher.Told().empty()) << engine::Scenes::Active().Name() << ", after " << i << " touches:\n" << watcher;
    }
  });
}

INSTANTIATE_TEST_SUITE_P(, WildChild, testing::Values("DogRoom", "CatRoom", "BunnyRoom", "MainMap"),
                         [](const auto& scene) { return std::string(scene.param); });

}  // namespace
