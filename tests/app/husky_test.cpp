// The husky on a long run: it rolls up into a snowball, and whoever takes it away in between holds a dog.

#include "support/room.h"
#include "support/session.h"

// Sends the husky on runs through the dogs' room and checks that the snowball is seen just while
// it rolls. The test brings the husky in as a second pet, makes it the one that the room's helpers
// act on, and starts every run from the same place. It looks at the roll controller, the animation
// on track 0 and the ball object, which have to agree. Runs are left to finish, broken off by a
// finger, or broken off by a reset.
class Husky : public testing::Test {
 protected:
  TemporaryFolder data{"husky"};

  static std::string Shows(RoomPetBehaviour& pet) { return pet.GetAnimControl()->GetCurrentAnimationName(0); }
  static bool BallIsSeen(Room& room) { return room.play.Find("Snowball/Ball")->IsActive(); }
};

TEST_F(Husky, RollsOnALongRunAndLeavesNoBallBehind) {
  Session([&] {
    Room room("DogRoom", true, data);
    room.play.Find("Friends/Husky")->SetActive(true);  // as if it had come out of the calendar
    room.play.Frames(5);
    RoomPetBehaviour& husky = *RoomPetBehaviour::PetsInRoom().at(1);
    husky.SetHatchConfirmed();
    ASSERT_TRUE(room.play.WaitUntil([&] { return husky.stage == PetTypes::Stage::Child && !husky.IsBusy(); }, 8));
    EXPECT_EQ(husky.GetAnimControl()->GetCurrentAnimationName(8), "08sparkle");
    room.SetStage(true);
    room.PutAside(*room.pet, {30, 0, 4});
    // The exchange makes the husky room.pet and the former pet room.other, so PickUpAndPutDown
    // below takes the husky.
    room.other = std::exchange(room.pet, &husky);  // whom the finger takes, and who may stand in the way
    static_cast<PetDragController&>(*husky.petDragController).hasPickupThreshold = false;
    RollController& roll = *RollController::instance;
    const auto& names = husky.animNames.special.husky;
    // Each run starts at x = -18 in a calmed room. A way of 14 ends at -4, and one of 3.5 at
    // -14.5, which is too short for rolling.
    const auto run = [&](float way) {
      room.Calm();
      room.PutAside(husky, {-18, 0, 2});
      room.LookAt(husky.Position());
      room.play.Frames(10);
      husky.SetState(State::Walking);
      husky.WalkToTarget({-18 + way, 0, 2});
    };

    run(3.5f);
    EXPECT_FALSE(room.play.WaitUntil([&] { return roll.isRolling; }, 3)) << "it is not worth it for a few steps";

    run(14);
    ASSERT_TRUE(room.play.WaitUntil([&] { return Shows(husky) == names.snowballRoll; }, 5));
    EXPECT_TRUE(BallIsSeen(room));
    EXPECT_GT(husky.agent->speed, husky.runningSpeed);
    ASSERT_TRUE(room.play.WaitUntil([&] { return !roll.isRolling; }, 5));
    EXPECT_EQ(Shows(husky), names.snowballEnd);
    EXPECT_GE(engine::Scenes::Active().GetAll<engine::Particles>().size(), 2u);
    EXPECT_TRUE(room.play.WaitUntil([&] { return Shows(husky) == husky.animNames.idle.idle1; }, 5));
    EXPECT_FALSE(BallIsSeen(room));

    for (const float moment : {0.9f, 1.3f, 1.9f, 2.6f, 3.0f}) {  // curling up, rolling, bursting
      SCOPED_TRACE(moment);
      run(14);
      room.play.Wait(moment);
      // Read before the finger comes, as picking up is what should end the roll. If the husky was
      // not rolling at that moment, the check below holds by itself.
      const bool wasRolling = roll.isRolling;
      EXPECT_TRUE(room.PickUpAndPutDown());
      EXPECT_FALSE(wasRolling && roll.isRolling);
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(husky) && !husky.IsPetWalkingOrFlying(); }, 5));
      room.play.Wait(1);
      EXPECT_FALSE(BallIsSeen(room));
      EXPECT_FALSE(husky.GetAnimControl()->audioSources.front()->IsPlaying()) << "it still sounds like a ball";
      room.ExpectOnTheFloor(husky);
    }

    run(14);  // something else takes it out of its ball, and then it walks on
    ASSERT_TRUE(room.play.WaitUntil([&] { return Shows(husky) == names.snowballRoll; }, 5));
    // This time no finger is involved, so the reset itself has to clear the ball away. The run
    // after it shows that nothing stale keeps the next ball from appearing.
    husky.ResetActions(true, false);
    room.play.Frames(2);
    EXPECT_FALSE(BallIsSeen(room));
    run(14);
    ASSERT_TRUE(room.play.WaitUntil([&] { return husky.IsPetWalkingOrFlying(); }, 2));
    room.play.Frames(2);
    EXPECT_TRUE(BallIsSeen(room)) << "it slides along on its paws: " << Shows(husky);
    // Both have to end: a roll that stops while the husky walks on would not do.
    EXPECT_TRUE(room.play.WaitUntil([&] { return !roll.isRolling && !husky.IsPetWalkingOrFlying(); }, 12));
  });
}
