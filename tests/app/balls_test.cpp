// Balls: small ones from the machine that pets chase, kick and carry about, and the big one that everybody throws and kicks.

#include "engine/input/hit.h"
#include "game/core/save/data_handler.h"
#include "game/room/toys/ball_controller.h"
#include "game/room/toys/balls_machine_controller.h"
#include "game/room/toys/balls_machine_data.h"
#include "game/room/toys/mini_ball.h"
#include "game/things/shelf.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Plays with the balls in the room that the parameter names, by taps, drags and walks that the pet
// is told to take. Shoot taps the machine, OnTheFloor lists the small balls in the scene, and the
// pet's BallsMachineData tells whether it holds one in its mouth; a ball belongs to one of these
// places, not to both. The big ball is moved by hand between SetInMotion and PlaceObject, and
// counts as resting once it is properly placed. Rooms live inside Session, one for each run.
class Balls : public testing::TestWithParam<const char*> {
 protected:
  const TemporaryFolder data{"balls"};
};

// The cast to a reference throws if the room's activity is of another type, so a wrong object
// cannot go on as a null pointer.
BallsMachineController& Machine() { return dynamic_cast<BallsMachineController&>(Room::Activity(State::BallsMachine)); }
std::vector<MiniBall*> OnTheFloor() { return engine::Scenes::Active().GetAll<MiniBall>(); }
void Shoot(Room& room) { room.play.TapAt(room.OnScreen(Machine().object().Position()) + Vec2(0, 90)); }
// Needs at least one ball in the scene, as back() of an empty list is undefined. The callers ask
// when exactly one is expected there. The Ref turns false once the ball is destroyed.
Ref<MiniBall> Newest() { return OnTheFloor().back(); }

}  // namespace

TEST_P(Balls, AGrownPetCarriesOneAboutUntilItNeedsItsMouth) {
  Session([&] {
    Room room(GetParam(), true, data);
    auto& mouth = *room.pet->Get<BallsMachineData>();
    // Any attachment counts, so this speaks for the ball only as long as the pet wears nothing
    // else.
    const auto wears = [&] { return !room.pet->GetPreviewAttachments()->empty(); };
    room.Gather(State::BallsMachine);
    room.pet->SetWalkToAction(&Machine());
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetStateAfterWalking() == State::PlayingWithMiniBall; }, 15))
        << "no ball for it";
    room.ExpectAtRest(State::BallsMachine);
    EXPECT_TRUE(room.Finishes(*room.pet));
    EXPECT_TRUE(mouth.HasMiniBall());
    EXPECT_TRUE(wears());
    EXPECT_TRUE(OnTheFloor().empty()) << "it is on the floor and in the mouth";
    room.play.Wait(0.5f);
    room.ExpectOnTheFloor(*room.pet);

    room.Gather(State::Eating);
    room.pet->SetWalkToAction(&Room::Activity(State::Eating));
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::Eating; }, 15));
    // The state changes first; the ball gets a moment to leave the mouth after that.
    room.play.Wait(0.8f);
    EXPECT_FALSE(mouth.HasMiniBall()) << "it eats with a ball in its mouth";
    EXPECT_FALSE(wears());
    EXPECT_TRUE(room.Finishes(*room.pet));

    // Both ends of the range are equal, which takes chance out of it: the pet must drop the ball
    // by itself well within the 20 seconds below.
    mouth.miniBallAutoDropDurationRange = {1, 1};
    room.Gather(State::BallsMachine);
    Shoot(room);
    EXPECT_TRUE(room.play.WaitUntil([&] { return mouth.HasMiniBall(); }, 20)) << "a tap calls nobody";
    EXPECT_TRUE(room.play.WaitUntil([&] { return !mouth.HasMiniBall(); }, 20)) << "it never gets tired of the ball";
    EXPECT_FALSE(wears());

    // Now the drop by itself lies far beyond the waits that follow, so if the ball is gone at the
    // end, dressing up has taken it.
    mouth.miniBallAutoDropDurationRange = {90, 90};
    room.Gather(State::BallsMachine);
    Shoot(room);
    EXPECT_TRUE(room.play.WaitUntil([&] { return mouth.HasMiniBall() && !room.pet->IsBusy(); }, 25));
    room.pet->PrepareForDressUp({0, 0, 0}, PetTypes::Rotation::Right);
    EXPECT_FALSE(mouth.HasMiniBall()) << "it comes back from the wardrobe with a ball that nobody sees";
    EXPECT_FALSE(wears());
  });
}

TEST_P(Balls, APetThatIsTakenAwayLeavesNoBallBehindThatNobodyHas) {
  for (const bool grown : {false, true})
    Session([&] {
      Room room(GetParam(), grown, data);
      auto& mouth = *room.pet->Get<BallsMachineData>();
      int heldWithBall = 0;
      for (int round = 0; round < 10; ++round) {
        // A random moment meets the pet on its way, at play or with the ball already in its mouth.
        // The trace prints it, as a failure could hardly be understood without it.
        const float moment = Random::Range(0.5f, 9.0f);
        SCOPED_TRACE((grown ? "grown, " : "small, ") + std::to_string(moment) + " s, round " + std::to_string(round));
        room.Gather(State::BallsMachine);
        Shoot(room);
        room.play.Wait(moment);
        // Adds one for each round in which the pet was on its way to the game or busy with it when
        // it was picked up.
        heldWithBall += room.pet->GetStateAfterWalking() == State::PlayingWithMiniBall;
        bool held = false;
        for (int tries = 0; tries < 5 && !held; ++tries) held = room.PickUpAndPutDown();
        EXPECT_TRUE(held);
        room.play.Wait(1);
        room.ExpectOnTheFloor(*room.pet);
        // Either outcome is fine here, with or without a ball, as long as the mouth and what is
        // seen on the pet agree.
        EXPECT_EQ(mouth.HasMiniBall(), !room.pet->GetPreviewAttachments()->empty());
        for (MiniBall* ball : OnTheFloor()) {
          // The pet has been put down, so a ball that is still in the scene must be free again:
          // assigned to nobody and moved by physics.
          EXPECT_FALSE(ball->HasPetAssigned());
          EXPECT_FALSE(ball->rb->kinematic) << "it hangs where the pet had it";
        }
        // Empties the mouth, so that the next round does not begin with the ball of this one.
        mouth.Lose();
      }
      // At least four of the ten rounds must have met the pet at its game, otherwise the checks
      // above would pass without having tested an interruption.
      EXPECT_GT(heldWithBall, 3) << "hardly any game was broken off: choose other moments";
    });
}

TEST_P(Balls, TheMachineMindsItsBalls) {
  Session([&] {
    Room room(GetParam(), false, data);
    room.Gather(State::BallsMachine);
    room.pet->SetState(State::Disabled);  // has no time
    Shoot(room);
    Shoot(room);
    EXPECT_EQ(OnTheFloor().size(), 1) << "one tap after the other, without a breath";
    const Ref<MiniBall> first = Newest();
    // The pause of 0.55 s lets the machine take each tap, unlike the two taps in a row above. 25
    // more shots in about 14 seconds put the count at its limit, so that old balls have to go.
    for (int i = 0; i < 25; ++i) {
      room.play.Wait(0.55f);
      Shoot(room);
    }
    room.play.Wait(0.5f);  // the oldest one bursts
    EXPECT_EQ(OnTheFloor().size(), BallsMachineController::MAX_BALL_COUNT);
    // The Ref has become false, which shows that the very first ball was destroyed and not some
    // later one.
    EXPECT_FALSE(first) << "not the oldest one went";
    for (MiniBall* ball : OnTheFloor()) EXPECT_GT(ball->object().Position().y, 0) << "it fell through the floor";
    EXPECT_TRUE(room.play.WaitUntil([] { return OnTheFloor().empty(); }, 40)) << "balls that nobody wants stay for ever";
  });
}

TEST_P(Balls, TheMachineOnItsShelfShootsSmallOnesThatGrowOnTheirWayDown) {
  Session([&] {
    Room room(GetParam(), false, data);
    room.Gather(State::BallsMachine);
    room.pet->SetState(State::Disabled);
    auto& machine = *Machine().Get<ObjectDragController>();
    ASSERT_TRUE(Shelf::instance->ReturnToShelf(machine, 1));
    room.LookAt(machine.object().Position());
    room.play.TapAt(room.OnScreen(machine.object().Position()) + Vec2(0, 40));
    // No time passes between the tap and this check: the ball has to be there as soon as the tap
    // is done.
    ASSERT_EQ(OnTheFloor().size(), 1u);
    const auto size = [] { return Newest()->visualTransform->LocalScale().x; };
    room.play.Wait(0.4f);
    EXPECT_LT(size(), 0.5f) << "as large as the machine";
    // Compared for equality, so the growth must end at exactly 1 and not merely close to it.
    EXPECT_TRUE(room.play.WaitUntil([&] { return size() == 1; }, 1.5f));
  });
}

// FLICKS=60 throws as many in each room. At its ends the view goes no further, and a finger that wants the ball would leave the room.
TEST_P(Balls, TheBigOneNeverRestsUnderAButton) {
  const char* wish = std::getenv("FLICKS");
  Session([&] {
    Room room(GetParam(), true, data);
    auto& ball = dynamic_cast<BallController&>(Room::Activity(State::InteractingWithBall));
    auto& thing = *ball.objectDragController;
    room.Calm();
    for (int flick = 0; flick < (wish ? std::atoi(wish) : 6); ++flick) {
      SCOPED_TRACE(flick);
      // Even flicks begin at the right end and odd ones at the left: flick 0 lies between 46 and
      // 55, flick 1 between -30 and -22.
      const bool left = flick % 2;
      thing.SetInMotion();
      ball.object().SetPosition({left ? Random::Range(-30.0f, -22.0f) : Random::Range(46.0f, 55.0f), 0, Random::Range(1.0f, 6.0f)});
      thing.PlaceObject();
      room.PutAside(*room.pet, {12, 0, 2});
      room.pet->SetState(State::Disabled);
      room.LookAt(ball.object().Position());
      room.play.Wait(0.5f);
      const Vec2 from = room.OnScreen(ball.object().Position()) + Vec2(0, 60);
      // The finger goes outwards, to the near end of the room: the factor -1 turns 150 to 600
      // pixels into a throw to the left. It takes 0.12 s, which makes it a flick and not a slow
      // carry.
      room.play.DragTo(from, from + Vec2(Random::Range(150.0f, 600.0f) * (left ? -1.0f : 1.0f), Random::Range(-50.0f, 200.0f)), 0.12f);
      EXPECT_TRUE(room.play.WaitUntil([&] { return thing.WasObjectProperlyPlaced(); }, 20));
      room.LookAt(ball.object().Position());
      room.play.Wait(0.2f);
      // Asks at the same offset of 60 at which the ball was grabbed, so a hit here means that the
      // next grab would meet a button. The message reads over.object only on failure, when there
      // is one.
      const engine::Hit over = engine::HitInterface(room.OnScreen(ball.object().Position()) + Vec2(0, 60));
      EXPECT_FALSE(over.object) << "at " << ball.object().Position().x << " it lies under " << over.object->Parent()->Name();
    }
  });
}

TEST_P(Balls, TheBigOneIsThrownKickedAndPutOnTheShelf) {
  Session([&] {
    Room room(GetParam(), true, data);
    auto& ball = dynamic_cast<BallController&>(Room::Activity(State::InteractingWithBall));
    auto& thing = *ball.objectDragController;
    const auto at = [&] { return ball.object().Position(); };
    const auto rests = [&] { return thing.WasObjectProperlyPlaced(); };
    room.Gather(State::InteractingWithBall);
    room.PutAside(*room.pet, at() + Vec3(-6, 0, 0));

    const Vec3 before = at();
    room.play.TapAt(room.OnScreen(at()) + Vec2(0, 60));
    EXPECT_TRUE(room.play.WaitUntil([&] { return at().y > 0.5f; }, 2)) << "a tap lets it hop";
    EXPECT_TRUE(room.play.WaitUntil([&] { return at().y < 0.1f; }, 3));
    EXPECT_LT(glm::distance(at(), before), 0.15f);  // later a pet may walk by and push it
    EXPECT_TRUE(room.play.WaitUntil(rests, 10));

    const Vec2 finger = room.OnScreen(at()) + Vec2(0, 60);
    room.play.Press(finger);
    room.play.Wait(0.2f);
    // Eight steps of 25 pixels, 200 in all, and the release follows with no pause, so the ball is
    // let go while it moves.
    for (int i = 1; i <= 8; ++i) room.play.MoveTo(finger + Vec2(25.0f * static_cast<float>(i), 0));
    // Read before the release, since the ball must roll on more than one unit from here before it
    // rests.
    const float letGo = at().x;
    room.play.Release();
    EXPECT_TRUE(room.play.WaitUntil(rests, 15));
    EXPECT_GT(at().x, letGo + 1) << "it dropped where the finger left it";
    EXPECT_NEAR(at().y, 0, 0.05f);

    // Behind a machine as tall as this one nobody would find it.
    const Vec3 arcade = Room::Activity(State::Arcade).object().Position();
    thing.SetInMotion();
    ball.object().SetPosition({arcade.x, 0, 4});
    room.LookAt(arcade);
    const Vec2 low = room.OnScreen(at()) + Vec2(0, 60);
    room.play.Press(low);
    room.play.Wait(0.2f);
    for (int i = 1; i <= 6; ++i) room.play.MoveTo(low + Vec2(0, 30.0f * static_cast<float>(i)));
    room.play.Release();
    EXPECT_TRUE(room.play.WaitUntil(rests, 15));
    // It may rest in front of the machine, or at any depth if it is more than 1.5 to the side,
    // where it can be seen.
    EXPECT_TRUE(at().z < arcade.z || std::abs(at().x - arcade.x) > 1.5f) << at().x - arcade.x << " " << at().z;

    // Whichever side a pet comes from; at the ends of the room always back.
    for (const float x : {5.0f, ball.xRangeToKick.x + 3, ball.xRangeToKick.y - 3}) {
      thing.SetInMotion();
      ball.object().SetPosition({x, 0, 2});
      thing.PlaceObject();
      room.LookAt(at());
      // The pet stands five units to the right, or to the left of a ball beyond 30, where the room
      // ends. From x 5 it starts at 10.
      room.PutAside(*room.pet, {x > 30 ? x - 5 : x + 5, 0, 2});
      room.play.Wait(0.5f);
      room.pet->SetWalkToAction(&ball);
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::InteractingWithBall; }, 10)) << x;
      // Nobody may drag the ball out of a kick; dragging comes back when the pet has finished.
      EXPECT_FALSE(thing.IsDragEnabled());
      EXPECT_TRUE(room.Finishes(*room.pet));
      EXPECT_TRUE(thing.IsDragEnabled());
      EXPECT_TRUE(room.play.WaitUntil(rests, 15));
      // The factor makes the way towards the middle positive. From 5 the ball must end below 4;
      // from a place left of zero it must go more than one unit to the right, though the pet
      // stands on that side.
      EXPECT_GT((at().x - x) * (x > 0 ? -1.0f : 1.0f), 1) << "kicked from " << x << " to " << at().x;
    }
  });
}

// The room's name ends the test's name, so a single room can be picked with a filter. Such names
// may hold only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, Balls, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& one) { return std::string(one.param); });
