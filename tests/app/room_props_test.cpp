// What hangs and stands about in a room answers a tap.

#include "game/core/panels/panels_controller.h"
#include "game/core/save/data_handler.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/calendar/holiday_pass_controller.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/decor_item.h"
#include "game/room/props/room_props.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Taps the middle of the first collider found on the prop or below it. The camera has to come to
// rest before the place on the screen is worked out, or the finger would land beside the prop. The
// two frames afterwards let the tap take effect.
void TapOn(Room& room, Component& prop) {
  Collider* target = prop.object().GetInChildren<Collider>();
  room.LookAt(prop.object().Position());
  room.play.Wait(0.5f);
  // The centre is given in the collider's own space, so it goes to the world first and then to the
  // screen.
  room.play.TapAt(room.OnScreen(target->object().ToWorld(target->center)));
  room.play.Frames(2);
}
std::string Shows(Component& prop) { return prop.object().GetInChildren<AnimationsController>()->GetCurrentAnimationName(); }
bool AnyPanel() { return PanelsController::instance->AnyPanelEnabled(); }

}  // namespace

// Two sessions share one data folder. The first taps the tree without a calendar appearing, then
// sets a day in December and saves it; the second opens the same room with that date and expects a
// panel.
TEST(RoomProps, CurtainsRunBalloonsBurstAndTheCalendarHangsOnTheTree) {
  const TemporaryFolder data("props");
  Session([&] {
    Room room("DogRoom", false, data);
    room.PutAside(*room.pet, {20, 0, 1.5f});
    auto& curtains = *engine::Scenes::Active().Get<CurtainsController>();
    TapOn(room, curtains);
    EXPECT_EQ(Shows(curtains), "close");
    TapOn(room, curtains);
    EXPECT_EQ(Shows(curtains), "open");

    auto& balloon = *engine::Scenes::Active().Get<BallonController>();
    TapOn(room, balloon);
    EXPECT_EQ(Shows(balloon), "pop");
    // One second more than the balloon needs to return, so the check doesn't fall on the very
    // moment of the change.
    room.play.Wait(BallonController::HUNG_UP_AGAIN + 1);
    EXPECT_EQ(Shows(balloon), "idle");

    auto& tree = *engine::Scenes::Active().Get<ChristmasTreeController>();
    TapOn(room, tree);
    EXPECT_EQ(Shows(tree), "00click");
    EXPECT_FALSE(AnyPanel()) << "a calendar in autumn";
    GameManager::instance->SetNowDateTime(2026, 12, 10);
    DataHandler::instance->SaveAllData();
  });
  Session([&] {
    Room room("DogRoom", false, data);
    room.PutAside(*room.pet, {20, 0, 1.5f});
    room.play.WaitUntil(AnyPanel, 5);  // it shows itself at the start of a visit
    // The call opens as well as closes, so it is made only when a panel is showing. Any panel left
    // open would make the last check pass without the tap.
    if (AnyPanel()) HolidayPassController::instance->OpenCloseHolidayPassPanel();
    room.play.Wait(1);
    TapOn(room, *engine::Scenes::Active().Get<ChristmasTreeController>());
    EXPECT_TRUE(AnyPanel());
  });
}

TEST(RoomProps, TheVillagesWheelIsSeenFromTheVerandaOnceItStands) {
  const TemporaryFolder data("far");
  Session([&] {
    engine::Driver play({.draw = false, .scene = "MainMap", .seed = 5, .data = data});
    // A failed ASSERT inside a lambda leaves only the lambda, so the test itself runs on after a
    // visit that didn't succeed.
    const auto visit = [&](Scenes scene) {
      ScenesManagement::instance->LoadScene(scene, false);
      ASSERT_TRUE(play.WaitUntil([&] { return ScenesManagement::IsActiveScene(scene); }, 12));
      play.Frames(5);
    };
    // Found anew at each call, since every visit loads a scene and a pointer from an earlier one
    // may no longer hold.
    const auto wheel = [&] { return play.Find("Life/Ferris Wheel"); };
    visit(Scenes::DogRoom);
    EXPECT_FALSE(wheel()->IsActive());
    PlayerController::instance->UnlockMapObject(MapObjectEnum::FerrisWheel, 0);
    PlayerController::instance->SetMapObjectToBuilt(MapObjectEnum::FerrisWheel);
    visit(Scenes::MainMap);
    // The theme is changed on the map, where the item is, and has to reach the room through what
    // was saved: the skin seen there ends in the chosen Special2.
    for (const auto& item : Decor::DecorController::instance->decorItems)
      if (item->itemData->id == "map-ferris-wheel") item->ChangeThemeAndSaveData(Decor::Theme::Special2, false, false);
    visit(Scenes::DogRoom);
    EXPECT_TRUE(wheel()->IsActive());
    EXPECT_EQ(wheel()->Get<engine::WorldSkeleton>()->Pose().SkinName(), "presetFerrisWheelSpecial2");
  });
}
