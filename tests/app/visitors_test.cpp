// Who and what turns up in a room by itself: trash to clear away, and the raccoon.

#include "game/core/branches.h"
#include "game/core/save/data_handler.h"
#include "game/core/session/game_manager.h"
#include "game/room/visitors/racoon_room_controller.h"
#include "game/room/visitors/trash_controller.h"
#include "support/room.h"
#include "support/session.h"

// Makes visitors come quickly by setting the timers of the trash and raccoon controllers, then
// watches what appears and how it answers to taps and pauses. For trash there are two views, Lying
// for the records and Shown for the objects in the scene; they can differ, as in decor mode, where
// the objects vanish. The first test runs three sessions on one folder, each going on from what
// the last one saved, so their order matters. The raccoon's tests follow his delay, his run, his
// look through the window and his leaving.
class Visitors : public testing::Test {
 protected:
  const TemporaryFolder data{"visitors"};

  // Returns a copy, so a list taken earlier stays as it was while the controller adds and removes
  // pieces.
  static std::vector<TrashData> Lying() { return TrashController::instance->GetTrashData().GetAllTrashData(); }
  static std::size_t Shown() { return engine::Scenes::Active().GetAll<Trash>().size(); }

  // A child's finger, which slips.
  static void TapOn(Room& room, const TrashData& piece) {
    // The view is moved first and gets two frames, because the place on the screen is worked out
    // from it.
    room.LookAt(piece.position);
    room.play.Frames(2);
    const Vec2 at = room.OnScreen(piece.position + Vec3(0, 0.4f, 0));
    room.play.Press(at);
    // Down for 0.15 s in all, with a slip of 8 and 4 pixels in between, which must still be a tap.
    // The frames at the end let it take effect.
    room.play.Wait(0.1f);
    room.play.MoveTo(at + Vec2(8, 4));
    room.play.Wait(0.05f);
    room.play.Release();
    room.play.Frames(2);
  }
  // A pet in front of a piece would catch the finger. They walk about again afterwards, so this is
  // repeated before each tap.
  static void SendPetsAway(Room& room) {
    for (RoomPetBehaviour* one : RoomPetBehaviour::PetsInRoom()) room.PutAside(*one, {20, 0, 5.5f});
  }
};

TEST_F(Visitors, TrashGathersWhileNobodyLooksAndPaysWhenItIsClearedAway) {
  Session([&] {
    Room room("DogRoom", false, data);
    auto& trash = *TrashController::instance;
    EXPECT_TRUE(Lying().empty()) << "before there was a pet";
    trash.playingTrashSpawnTimer = 0.2f;
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 6);
    // Longer than the 0.2 s of the timer: a piece would have come by now if the lesson didn't hold
    // it back.
    room.play.Wait(0.5f);
    EXPECT_TRUE(Lying().empty()) << "during the lesson";
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
    // The lesson is over with the line above, so the timer is put far off before any frame runs,
    // and the room is saved empty.
    trash.playingTrashSpawnTimer = 1000;
    DataHandler::instance->SaveAllData();
  });
  Session([&] {
    // Two and a half hours after the first session. Whole hours count, so two pieces are expected
    // and not three.
    engine::Time::SetWallClock([] { return OrdinaryDay() + 2.5 * 3600; });
    Room room("DogRoom", false, data);
    auto& trash = *TrashController::instance;
    EXPECT_EQ(Lying().size(), 2u) << "one for each hour";
    EXPECT_EQ(Shown(), 2u);

    // While the player is here, it comes up beside the picture, until the room has enough of it.
    room.LookAt({10, 0, 0});
    // At 0.1 s there is time for many pieces within the second, so it is the limit that has to
    // stop them.
    trash.playingTrashSpawnTimer = 0.1f;
    const auto before = Lying();
    room.play.Wait(1);
    const auto all = Lying();
    ASSERT_EQ(all.size(), static_cast<std::size_t>(trash.trashAmountLimit));
    // No more may come from here on, or the counts after each tap would be wrong.
    trash.playingTrashSpawnTimer = 1000;
    // New pieces stand behind the old ones in the list, so those from before.size() on came while
    // the player was here. They must lie at least 80 pixels outside the picture on either side.
    for (std::size_t i = before.size(); i < all.size(); ++i) {
      const float x = room.OnScreen(all[i].position).x;
      EXPECT_TRUE(x < -80 || x > engine::Screen::Size().x + 80) << "seen at " << x;
    }

    SendPetsAway(room);
    GameManager::instance->SetGamePaused(true);
    TapOn(room, all[0]);
    EXPECT_EQ(Lying().size(), all.size()) << "touched through a panel";
    GameManager::instance->SetGamePaused(false);
    room.play.Frames(2);  // who comes back is greeted, and the greeter steps into the picture

    const int coins = PlayerController::player->GetMoney();
    // One piece is left lying for decor mode and the third session. With 4 pieces, the taps leave
    // 3, 2 and 1.
    for (std::size_t i = 0; i + 1 < all.size(); ++i) {
      SendPetsAway(room);
      TapOn(room, all[i]);
      EXPECT_EQ(Lying().size(), all.size() - 1 - i) << "out of reach at " << all[i].position.x << " " << all[i].position.z;
    }
    const int earned = static_cast<int>(all.size() - 1) * trash.giveAmountOfCoins;
    // The coins arrive some time after the tap, so the test waits until there are enough and then
    // checks that there aren't too many. Three pieces at 5 coins would make exactly 15.
    EXPECT_TRUE(room.play.WaitUntil([&] { return PlayerController::player->GetMoney() >= coins + earned; }, 5));
    EXPECT_EQ(PlayerController::player->GetMoney(), coins + earned);

    ActiveBranch::onDecorEnter();
    // Hidden, not cleared away: the remaining piece is back as soon as decor mode ends.
    EXPECT_EQ(Shown(), 0u);
    ActiveBranch::onDecorExit();
    EXPECT_EQ(Shown(), 1u);
    DataHandler::instance->SaveAllData();
  });
  Session([&] {
    // The same time as in the second session, so no hour has passed that could add a piece: what
    // is shown is the one that was saved.
    engine::Time::SetWallClock([] { return OrdinaryDay() + 2.5 * 3600; });
    Room room("DogRoom", false, data);
    EXPECT_EQ(Shown(), 1u);
  });
}

// Wherever it lies, it can be picked up, and what pets use can be touched beside it.
TEST_F(Visitors, TrashLiesInFrontOfNothing) {
  for (const std::string scene : {"DogRoom", "CatRoom", "BunnyRoom"}) {
    SCOPED_TRACE(scene);
    Session([&] {
      Room room(scene, false, data);
      auto& trash = *TrashController::instance;
      // A higher limit than usual fills the room, so that many places are tried. Not all 12 have
      // to find room, but 8 do.
      trash.trashAmountLimit = 12, trash.trashSpawnTimer = 0;
      SendPetsAway(room);
      trash.SpawnNewTrashObjects(0);
      const auto all = Lying();
      EXPECT_GE(all.size(), 8u);
      for (const TrashData& piece : all) {
        const std::size_t before = Shown();
        SendPetsAway(room);
        TapOn(room, piece);
        // Exactly one less: the tap reached a piece, and didn't take two at once.
        EXPECT_EQ(Shown(), before - 1) << piece.position.x << " " << piece.position.z;
      }
    });
  }
}

TEST_F(Visitors, TheRaccoonRunsPastAndLooksInAtTheWindow) {
  Session([&] {
    Room room("DogRoom", false, data);
    auto& racoon = *engine::Scenes::Active().Get<RacoonRoomController>();
    const auto isHere = [&] { return racoon.visualTransform->IsActive(); };
    // At the window he is drawn with a mask, visible just inside it, and that tells looking in
    // from running past.
    const auto isAtWindow = [&] { return isHere() && racoon.rend->mask == engine::MaskUse::VisibleInside; };
    racoon.walkDuration = 0.4f;
    // Both ends are equal, so the random delay is exactly 2 seconds and the waits below can be
    // planned.
    racoon.sequenceDelayRange = {2, 2};
    racoon.StartSequence();
    room.play.Wait(1.8f);
    EXPECT_FALSE(isHere());
    GameManager::instance->SetGamePaused(true);
    // Together with the 1.8 s before, this would be 2.3 s and he would be here. Paused time
    // doesn't count, so 0.2 s are still left.
    room.play.Wait(0.5f);
    EXPECT_FALSE(isHere()) << "came while the game was paused";
    GameManager::instance->SetGamePaused(false);
    // The view is moved before he comes, because he has to choose his way and his window by where
    // the player looks.
    room.LookAt({40, 0, 0});
    const auto isSeen = [&] { return isHere() && std::abs(racoon.object().Position().x - 40) < 7; };
    EXPECT_TRUE(room.play.WaitUntil(isSeen, 1)) << "he runs where nobody looks";
    EXPECT_TRUE(room.play.WaitUntil(isAtWindow, 2));
    EXPECT_TRUE(isSeen()) << "he looks in at another window";

    GameManager::instance->SetGamePaused(true);
    // The pause may need a frame to take hold, so his place is noted after two.
    room.play.Frames(2);
    const Vec3 place = racoon.object().Position();
    room.play.Wait(1);
    EXPECT_EQ(racoon.object().Position(), place) << "ran on while the game was paused";
    GameManager::instance->SetGamePaused(false);

    EXPECT_TRUE(room.play.WaitUntil([&] { return !isHere(); }, 8));
    // The range still says 2 seconds, yet after 3.5 he must not be back; he comes within the
    // second after that.
    room.play.Wait(3.5f);
    EXPECT_FALSE(isHere()) << "the second visit keeps one waiting longer";
    EXPECT_TRUE(room.play.WaitUntil(isHere, 1));
    EXPECT_FALSE(isAtWindow());

    // Caught! He jumps, and runs on; at the window he has something to say to that.
    racoon.walkDuration = 5;
    SendPetsAway(room);
    const auto tap = [&] {
      room.LookAt(racoon.object().Position());
      // The point is given in his own space, 1.7 above his origin, so it goes with him wherever he
      // is.
      room.play.TapAt(room.OnScreen(racoon.rend->object().ToWorld({0, 1.7f, 0})));
    };
    const auto shows = [&](const char* face) { return racoon.animControl->GetCurrentAnimationName() == face; };
    ASSERT_TRUE(room.play.WaitUntil([&] { return !isAtWindow() && racoon.object().Position().z > 0; }, 12));
    tap();
    EXPECT_TRUE(shows("afraid"));
    const Vec3 caught = racoon.object().Position();
    room.play.Wait(1);
    tap();
    // A second tap while he is frightened neither sends him on nor moves him.
    EXPECT_EQ(racoon.object().Position(), caught);
    EXPECT_TRUE(room.play.WaitUntil([&] { return shows("sideRun") && racoon.object().Position() != caught; }, 3));
    ASSERT_TRUE(room.play.WaitUntil([&] { return isAtWindow() && !shows("idle1"); }, 15));
    // Lets the present face play for half a second, so that it can be told from a new one.
    room.play.Wait(0.5f);
    tap();
    const AnimationsController& face = *racoon.animControl;
    // Duration less the time left is how long the face has been playing. One that simply went on
    // would be at about 0.5 s or more; less than 0.3 s means that the tap began another.
    EXPECT_LT(face.GetCurrentAnimationDuration() - face.GetCurrentAnimationTimeLeft(), 0.3f) << "no new face";
    EXPECT_TRUE(room.play.WaitUntil([&] { return !isHere(); }, 10));
  });
}

TEST_F(Visitors, TheRaccoonLooksInWhereTheToysAre) {
  for (const char* scene : {"DogRoom", "CatRoom", "BunnyRoom"})
    Session([&] {
      // Each room has a folder of its own within data. Drawing is switched on just when VISITORS
      // names a folder for the pictures.
      Room room(scene, false, data / scene, true, std::getenv("VISITORS") != nullptr);
      auto& racoon = *engine::Scenes::Active().Get<RacoonRoomController>();
      racoon.walkDuration = 0.1f;
      racoon.sequenceDelayRange = {0.1f, 0.1f};
      for (const float place : {22.0f, 37.0f}) {
        SCOPED_TRACE(scene + std::to_string(place));
        room.LookAt({place, 0, 0});
        // Begins anew for the second place too, without waiting for the first visit to end.
        racoon.StartSequence();
        const auto looksIn = [&] { return racoon.visualTransform->IsActive() && racoon.rend->mask == engine::MaskUse::VisibleInside; };
        // A failure ends the session of this room; the other rooms are still tried.
        ASSERT_TRUE(room.play.WaitUntil(looksIn, 5));
        room.play.Wait(1.2f);
        EXPECT_LT(std::abs(racoon.object().Position().x - place), 7.5f) << "out of sight";
        if (const char* folder = std::getenv("VISITORS"))
          room.play.Picture(Format("{0}/{1}-{2}.png", folder, scene, static_cast<int>(place)));
      }
    });
}
