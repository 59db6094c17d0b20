// Every toy of every room, with a small and a grown pet: played with to the end, and broken off at any moment.

#include "game/core/branches.h"
#include "game/core/panels/panels_controller.h"
#include "game/room/toys/leap_toy.h"
#include "game/things/object_drag_controller.h"
#include "game/things/shelf.h"
#include "support/effects.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Sends pets to the toys and checks afterwards that toy and pet are as they should be, whether the
// game ended by itself or was broken off. Both tests with parameters run in three rooms with a
// small and a grown pet: ToysHere tells them what there is to play with, and SendTo brings the pet
// there, dropped on the toy or walking. The tests after them deal with what is peculiar to single
// toys: the bubble machine and the scratcher that answer to taps, the bag that stays open or shut,
// and the arcade machine with its panel.
class Toys : public testing::TestWithParam<std::tuple<const char*, bool>> {
 protected:
  const TemporaryFolder data{"toys"};
  const char* const scene = std::get<0>(GetParam());
  const bool grown = std::get<1>(GetParam());
};

// All but the arcade machine, which opens a panel, and the balls machine: its game goes on with the ball, see balls_test.cpp.
std::vector<State> ToysHere() {
  std::vector<State> toys;
  for (const Toy* toy : engine::Scenes::Active().GetAll<Toy>())
    if (toy->actionType != State::BallsMachine && toy->actionType != State::Arcade) toys.push_back(toy->actionType);
  return toys;
}

// Gather comes first on both roads, because the drop works out its places on the screen from where
// pet and toy are then. The drop ends 0.8 above the toy's position, and the pet finds the toy by
// itself; for the walk it is told the toy directly.
void SendTo(Room& room, State toy, bool drops) {
  room.Gather(toy);
  if (drops) room.play.DragTo(room.Body(*room.pet), room.OnScreen(Room::Activity(toy).object().Position() + Vec3(0, 0.8f, 0)), 0.4f);
  else room.pet->SetWalkToAction(&Room::Activity(toy));
}

}  // namespace

TEST_P(Toys, ArePlayedWithToTheEndOnBothRoads) {
  Session([&] {
    Room room(scene, grown, data);
    const std::vector<State> toys = ToysHere();
    // Without this, a room in which no toys were found would pass without a single game.
    EXPECT_FALSE(toys.empty());
    for (const State toy : toys) {
      for (const bool drops : {true, false}) {
        SCOPED_TRACE(EnumName(toy) + (drops ? " after a drop" : " after a walk"));
        SendTo(room, toy, drops);
        EXPECT_EQ(room.pet->GetStateAfterWalking(), toy) << "never set out";
        // Asking counts as a beginning too, because at the bubble machine a pet may ask before it
        // plays.
        EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->IsState({toy, State::AskingBubbleMachine}); }, 8)) << "never began to play";
        EXPECT_TRUE(room.Finishes(*room.pet)) << EnumName(room.pet->GetCurrentState());
        room.ExpectAtRest(toy);
        room.ExpectOnTheFloor(*room.pet);
      }
    }
  });
}

TEST_P(Toys, AreAsBeforeWhenAPetIsPickedUpAtAnyMoment) {
  Session([&] {
    Room room(scene, grown, data);
    // Brings the second pet, room.other, which plays after some of the broken-off games.
    room.Invite(grown);
    const std::vector<State> toys = ToysHere();
    int heldInTheMiddle = 0;
    // Eight rounds for each toy, taken in turn: five toys make 40 rounds.
    const int rounds = 8 * static_cast<int>(toys.size());
    for (int round = 0; round < rounds; ++round) {
      const State toy = toys[static_cast<std::size_t>(round) % toys.size()];
      const float moment = Random::Range(0.0f, 9.0f);
      // The moment is random, so it is written into the trace: a failure then tells when the pet
      // was picked up.
      SCOPED_TRACE(EnumName(toy) + ", " + std::to_string(moment) + " s, round " + std::to_string(round));
      SendTo(room, toy, round % 2 == 0);
      room.play.Wait(moment);
      // Has to be asked before the pet is picked up, since that ends its game.
      const bool wasBusy = room.pet->GetCurrentActionController();
      bool held = false;
      for (int tries = 0; tries < 5 && !held; ++tries) held = room.PickUpAndPutDown();  // coins may lie in front of the pet
      EXPECT_TRUE(held) << EnumName(room.pet->GetCurrentState());
      heldInTheMiddle += wasBusy;
      // First 700 to the right; if the pet snaps to a toy there too, 1300 to the left of that,
      // which is 600 to the left of where it was at first.
      for (const float way : {700.0f, -1300.0f})  // put down right before a toy, it plays there
        if (room.pet->IsState({State::SnappingToAction})) room.play.DragTo(room.Body(*room.pet), {room.Body(*room.pet).x + way, 60}, 0.3f);
      // Time for the toy and the pet to settle before they are looked at.
      room.play.Wait(0.7f);
      room.ExpectAtRest(toy);
      room.ExpectOnTheFloor(*room.pet);
      ExpectNoEffectGoesOn();

      // What the broken-off game had planned doesn't happen, and the next pet finds everything ready.
      room.play.Wait(1.5f);
      room.ExpectOnTheFloor(*room.pet);
      // A game that was broken off must not pay out late: the coins are still as many as when the
      // pet was taken.
      EXPECT_EQ(Room::Coins(), room.coinsWhenTaken);
      // A whole game takes long, so the second pet plays in every fifth round: 0, 5, 10 and so on.
      if (round % 5 != 0) continue;
      room.other->SetWalkToAction(&Room::Activity(toy));
      EXPECT_TRUE(room.Finishes(*room.other));
      room.ExpectAtRest(toy);
      room.ExpectOnTheFloor(*room.other);
    }
    // Guards the test itself: picking up idle pets would prove little. Of 40 rounds, at least 14
    // have to hit a pet that was busy.
    EXPECT_GT(heldInTheMiddle, rounds / 3) << "hardly any game was broken off: choose other moments";
  });
}

// Three rooms and two ages give six runs of each test, with names such as DogRoomGrown.
INSTANTIATE_TEST_SUITE_P(All, Toys, testing::Combine(testing::Values("DogRoom", "CatRoom", "BunnyRoom"), testing::Bool()),
                         [](const auto& one) {
                           return std::string(std::get<0>(one.param)) + (std::get<1>(one.param) ? "Grown" : "Small");
                         });

TEST(ToysThatAreTapped, CallACatToTheBubblesAndWakeTheOneInTheTree) {
  const TemporaryFolder data("taps");
  Session([&] {
    Room room("CatRoom", true, data);
    // The offset is counted from the toy's position in the room, not on the screen.
    const auto tap = [&](State toy, Vec3 at) { room.play.TapAt(room.OnScreen(Room::Activity(toy).object().Position() + at)); };
    room.Gather(State::BubbleMachine);
    tap(State::BubbleMachine, {0, 1, 0});
    EXPECT_EQ(room.pet->GetStateAfterWalking(), State::BubbleMachine);
    // Stricter than the check for all toys above: here asking isn't enough, because the player has
    // already called the cat.
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::BubbleMachine; }, 8)) << "came to ask, not to play";
    auto& machine = Room::Activity(State::BubbleMachine).object();
    const Vec3 stood = machine.Position(), at = stood + Vec3(0, 1, 0);
    room.play.DragTo(room.OnScreen(at), room.OnScreen(at + Vec3(4, 0, 0)), 0.5f);
    // Compared exactly, because the machine must not be moved at all while the cat plays at it.
    EXPECT_EQ(machine.Position(), stood) << "it was carried off, and the cat with it";
    EXPECT_TRUE(room.Finishes(*room.pet));

    room.Gather(State::Scratcher);
    room.PutAside(*room.pet, Room::Activity(State::Scratcher).object().Position() + Vec3(5, 0, -3));  // here one jumps up
    room.pet->SetWalkToAction(&Room::Activity(State::Scratcher));
    const auto isUp = [&] { return room.pet->Position().y > 0.8f; };
    EXPECT_TRUE(room.play.WaitUntil(isUp, 8));
    // Still up there after 3 seconds, it has settled and wasn't just seen in a jump. Then the tap
    // has something to wake.
    room.play.Wait(3);
    EXPECT_TRUE(isUp());
    tap(State::Scratcher, {-1.5f, 1, 0});
    room.play.Wait(2);
    EXPECT_FALSE(isUp());
    EXPECT_TRUE(room.Finishes(*room.pet));
    room.ExpectAtRest(State::Scratcher);
    room.ExpectOnTheFloor(*room.pet);
  });
}

TEST(GrassBag, IsOpenOrShutAsThePlayerWantsIt) {
  const TemporaryFolder data("grass");
  Session([&] {
    Room room("BunnyRoom", true, data);
    auto& bag = dynamic_cast<GrassBagController&>(Room::Activity(State::GrassBag));
    // Asks the saved stat, so the test also sees that the player's wish is recorded.
    const auto isOpen = [] { return SavedStats::GetStat(GrassBagController::GRASS_BAG_OPEN_SAVE_STAT) != 0; };
    const auto tap = [&] {
      room.play.TapAt(room.OnScreen(bag.object().Position() + Vec3(0, 1, 0)));
      room.play.Wait(0.5f);
    };
    // The bag is shut at first and keeps its state between the rounds: the first tap opens it, the
    // second shuts it. Both come while the pet is on its way, and both times the bag has to let go
    // of that pet.
    for (const bool opens : {true, false}) {
      room.Gather(State::GrassBag);
      room.PutAside(*room.pet, bag.object().Position() + Vec3(9, 0, -1));
      room.pet->SetWalkToAction(&bag);  // and gives up when somebody touches the bag
      tap();
      EXPECT_FALSE(bag.assignedPet);
      EXPECT_EQ(isOpen(), opens);
    }
    // Open once more. The bunny is then picked up before it arrives, and that must not count as a
    // visit that ends with shutting the bag.
    tap();
    room.pet->SetWalkToAction(&bag);
    room.PickUpAndPutDown();
    EXPECT_TRUE(isOpen()) << "a bunny that never came shut it";

    auto& drag = *bag.Get<ObjectDragController>();
    // If the bag weren't on the shelf, the tap below would be an ordinary one and would shut it.
    ASSERT_TRUE(Shelf::instance->ReturnToShelf(drag, 0));
    room.LookAt(bag.object().Position());
    tap();
    EXPECT_TRUE(isOpen()) << "up there it is only looked at";
  });
}

TEST(Arcade, KeepsItsPetWhileTheGamesAreOpen) {
  const TemporaryFolder data("arcade");
  Session([&] {
    Room room("DogRoom", false, data);
    const auto isOpen = [] { return PanelsController::instance->miniGamesPanel->IsActive(); };
    {
      // The answer that decor mode is on is tied to this object and ends with the block, so the
      // second visit finds the room in its usual state.
      engine::Tracked decor;
      ActiveBranch::Answer(Branch::Decor, decor, [] { return true; });
      SendTo(room, State::Arcade, true);
      room.play.Wait(1);
      EXPECT_FALSE(isOpen()) << "over decor mode";
      room.ExpectAtRest(State::Arcade);
    }
    SendTo(room, State::Arcade, true);
    EXPECT_TRUE(room.play.WaitUntil(isOpen, 3));
    EXPECT_EQ(RoomPetBehaviour::selectedMiniGamePet, room.pet);
    // A pet that would go after a while has the time to do so here.
    room.play.Wait(4);
    EXPECT_EQ(room.pet->GetStateAfterWalking(), State::Arcade) << "left before a game was chosen";
    room.play.Tap("Games/Panel/Close");
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.pet); }, 3));
    // Closing the panel without choosing a game has to clear the pet again as well as set it free.
    EXPECT_FALSE(RoomPetBehaviour::selectedMiniGamePet);
    room.ExpectAtRest(State::Arcade);
  });
}
