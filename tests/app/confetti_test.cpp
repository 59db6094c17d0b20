// Confetti cannons in a room, tapped by a child that has something else in mind before a pet has come.

#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/session/game_manager.h"
#include "game/economy/confetti_controller.h"
#include "game/economy/confetti_handler.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Calls two pets to a confetti cannon and opens another screen before both are there, once while
// the first walks and once while it waits. After the return the cannon must still exist, be
// unfired and let itself be carried; a last undisturbed tap must fire it. Each Interruption holds
// the button that leads away and the one that leads back, and its name becomes the name of the
// test case.
struct Interruption {
  const char *name, *button, *back;
};

class ConfettiCannon : public testing::TestWithParam<Interruption> {
 protected:
  const TemporaryFolder data{"confetti"};
};

}  // namespace

TEST_P(ConfettiCannon, IsNotSpentWhileNobodyLooks) {
  Session([&] {
    Room room("DogRoom", true, data);
    room.Invite(true);
    RoomContract::setLevel(6);
    ButtonsController::instance->TryToEnableButtons();
    ConfettiHandler& made = *ConfettiController::instance->SpawnConfetti({ConfettiType::Love, {-8, 0, 2}}, false);
    // The Ref reads as false once the cannon is destroyed, so the test can ask whether it is gone.
    const Ref<ConfettiHandler> cannon = made;
    const auto tap = [&] { room.play.TapAt(room.OnScreen(cannon->animationsController->object().ToWorld({0, 0.9f, 0}))); };
    for (const bool waits : {false, true}) {  // the first pet is on its way; it waits there for the second
      SCOPED_TRACE(waits);
      room.Calm();
      room.PutAside(*room.pet, {-13, 0, 2});
      room.PutAside(*room.other, {-1, 0, 2});
      room.LookAt({-8, 0, 0});
      room.play.Wait(0.2f);
      tap();
      // The cannon stands at x = -8, the pets at -13 and -1. The first has 5 to walk and the other
      // 7, so there is a time in which the first waits alone.
      const State expected = waits ? State::Confetti : State::WalkingToAction;
      ASSERT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == expected; }, 5)) << "nobody came";
      ASSERT_FALSE(cannon->GetConfettiState());
      room.play.Tap("HUD/Frame/Dress Up");  // the brush comes out from behind it
      room.play.Wait(0.5f);
      room.play.Tap(GetParam().button);
      room.play.Wait(3);
      // Some screens pause the game and others are a branch, so either counts as being away.
      ASSERT_TRUE(GameManager::instance->IsGamePaused() || ActiveBranch::IsAnyBranchActive());
      room.play.Tap(GetParam().back);
      room.play.Wait(3);
      ASSERT_FALSE(GameManager::instance->IsGamePaused() || ActiveBranch::IsAnyBranchActive());
      ASSERT_TRUE(cannon) << "it is gone";
      EXPECT_FALSE(cannon->GetConfettiState()) << "it has fired";

      room.LookAt({-8, 0, 0});
      // The pets stand far to the right, so that the finger takes hold of the cannon and not of a
      // pet.
      room.PutAside(*room.pet, {6, 0, 2});
      room.PutAside(*room.other, {8, 0, 2});
      const Vec2 from = room.OnScreen(cannon->animationsController->object().ToWorld({0, 0.9f, 0}));
      room.play.DragTo(from, from + Vec2(200, 0), 0.6f);
      room.play.Wait(0.5f);
      EXPECT_GT(cannon->object().Position().x, -7) << "it can't be carried any more";
      // The next round, and the last tap, count on the cannon being at -8 again.
      cannon->object().SetPosition({-8, 0, 2});
    }
    room.PutAside(*room.pet, {-12, 0, 2});
    tap();
    EXPECT_TRUE(room.play.WaitUntil([&] { return cannon->GetConfettiState(); }, 20)) << "it is deaf";
  });
}

INSTANTIATE_TEST_SUITE_P(All, ConfettiCannon,
                         testing::Values(Interruption{"Wardrobe", "HUD/Frame/Dress Up", "Wardrobe/Interface/Frame/Done"},
                                         Interruption{"Decor", "HUD/Frame/Looks/Decor", "Decor Mode/Interface/Frame/Exit"},
                                         Interruption{"StartScreen", "HUD/Frame/Pause", "Club/Frame/Bar/PlayButton"}),
                         [](const auto& one) { return std::string(one.param.name); });
