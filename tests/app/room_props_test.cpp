// What hangs and stands about in a room answers a tap.

#include <filesystem>

#include "game/core/holidays.h"
#include "game/core/session/game_manager.h"
#include "game/room/props/room_props.h"
#include "support/room.h"
#include "support/session.h"

TEST(RoomProps, CurtainsRunBalloonsBurstAndTheCalendarHangsOnTheTree) {
  const auto data = std::filesystem::temp_directory_path() / ("pets-props-" + std::to_string(getpid()));
  Session([&] {
    Room room("DogRoom", false, data);
    room.PutAside(*room.pet, {20, 0, 1.5f});
    const auto tap = [&](Component& prop) {
      Collider* target = prop.object().GetInChildren<Collider>();
      room.LookAt(prop.object().Position());
      room.play.Wait(0.5f);
      room.play.TapAt(room.OnScreen(target->object().ToWorld(target->center)));
      room.play.Frames(2);
    };
    const auto shows = [](Component& prop) { return prop.object().GetInChildren<AnimationsController>()->GetCurrentAnimationName(); };

    auto& curtains = *engine::Scenes::Active().Get<CurtainsController>();
    tap(curtains);
    EXPECT_EQ(shows(curtains), "close");
    tap(curtains);
    EXPECT_EQ(shows(curtains), "open");

    auto& balloon = *engine::Scenes::Active().Get<BallonController>();
    tap(balloon);
    EXPECT_EQ(shows(balloon), "pop");
    room.play.Wait(BallonController::HUNG_UP_AGAIN + 1);
    EXPECT_EQ(shows(balloon), "idle");

    int opened = 0;
    engine::Tracked calendar;
    HolidayPass::openCloseHolidayPassPanel.Answer(calendar, [&] { ++opened; });
    auto& tree = *engine::Scenes::Active().Get<ChristmasTreeController>();
    GameManager::instance->SetNowDateTime(2026, 7, 1);
    tap(tree);
    EXPECT_EQ(shows(tree), "00click");
    EXPECT_EQ(opened, 0);
    GameManager::instance->SetNowDateTime(2026, 12, 10);
    tap(tree);
    EXPECT_EQ(opened, 1);
  });
  std::filesystem::remove_all(data);
}
