// Every kind of care in every room, with small and grown pets: done to the end, and broken off at any moment. A child picks a pet
// up whenever it likes; whatever the pet was doing, afterwards everything is as if nothing had been.

#include "engine/draw/window.h"
#include "game/core/save/data_handler.h"
#include "game/core/session/scenes_management.h"
#include "support/effects.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Sends pets to the things they use in the three rooms and checks the thing, the pet and the purse
// afterwards, whether the use ran to its end or was broken off. Room places the pet, makes it
// wish, drops it or taps its wish; the tests then wait for a state and ask ExpectAtRest() about
// the thing and ExpectOnTheFloor() about the pet. Later tests end whole sessions in the middle of
// a care and count the coins in the next one. The five cares here feed the loops, so one added to
// the list is tried in each room and by both pets of a household.
constexpr State kCare[] = {State::Sleeping, State::Eating, State::Drinking, State::Wc, State::Bathing};

class CareRooms : public testing::TestWithParam<std::tuple<const char*, bool>> {
 protected:
  const TemporaryFolder data{"care"};
  const std::string scene = std::get<0>(GetParam());
  const bool grown = std::get<1>(GetParam());
};

}  // namespace

TEST_P(CareRooms, LetAPetDoEverythingToTheEndOnBothRoads) {
  Session([&] {
    Room room(scene, grown, data);
    room.Invite(grown);
    for (const State care : kCare) {
      for (const bool drops : {true, false}) {
        SCOPED_TRACE(EnumName(care) + (drops ? " after a drop" : " after a tap on the wish"));
        // Coins left by the care before would otherwise land in this one's account, so they are
        // collected and a second passes before the purse is read.
        for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) coin->CollectCoin(true);  // from the thing before
        room.play.Wait(1);
        const int before = Room::Coins();
        if (drops) room.Drop(care);
        else room.TapWish(care);
        EXPECT_EQ(room.pet->GetStateAfterWalking(), care) << "never set out";
        if (care != State::Sleeping) {
          EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == care; }, 15));
          room.play.Wait(1);
          // Coins may come out only when the care is over, so none may lie in the room while it
          // goes on.
          EXPECT_TRUE(engine::Scenes::Active().GetAll<Coin>().empty()) << "coins hide the pet's face";
        }
        EXPECT_TRUE(room.Finishes(*room.pet)) << EnumName(room.pet->GetCurrentState());
        room.play.Wait(0.6f);  // the sponge shrinks away
        room.ExpectAtRest(care);
        room.ExpectOnTheFloor(*room.pet);
        // The difference is the pay for exactly one need, on both roads.
        EXPECT_EQ(Room::Coins() - before, CoinController::COIN_AMOUNT_FOR_NEED);
      }
    }
  });
}

INSTANTIATE_TEST_SUITE_P(All, CareRooms, testing::Combine(testing::Values("DogRoom", "CatRoom", "BunnyRoom"), testing::Bool()),
                         [](const auto& one) {
                           return std::string(std::get<0>(one.param)) + (std::get<1>(one.param) ? "Grown" : "Small");
                         });

// --- as small hands do it -------------------------------------------------------------------------

// A pet that hangs over the water is held higher than the tub, and the floor there is behind it.
TEST(BigThings, TakeWhomeverIsLetGoAboveThem) {
  struct Case {
    const char* room;
    std::vector<State> things;
  };
  const Case cases[] = {{"DogRoom", {State::Sleeping, State::Bathing, State::SwingSausage, State::SwingTire, State::Piano}},
                        {"CatRoom", {State::Sleeping, State::Wc, State::Bathing, State::Scratcher}},
                        {"BunnyRoom", {State::Sleeping, State::Wc, State::Bathing, State::ObstacleCourse}}};
  for (const Case& one : cases)
    Session([&] {
      const TemporaryFolder data("care");
      Room room(one.room, true, data);
      for (const State thing : one.things) {
        room.Gather(thing);
        room.play.DragTo(room.Body(*room.pet), room.OnScreen(Room::Activity(thing).object().Position() + Vec3(0, 2.6f, 0)), 0.4f);
        EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == thing; }, 8)) << one.room << ", " << EnumName(thing);
        EXPECT_TRUE(room.Finishes(*room.pet));
      }
    });
}

// The camera is put beside the thing and has to follow: after the drop the pet must be well inside
// the picture, not merely in the right state.
TEST(BigThings, AreShownWithWhomeverIsLetGoOnThemAtThePicturesEdge) {
  Session([] {
    const TemporaryFolder data("care");
    Room room("DogRoom", true, data);
    for (const State thing : {State::SwingSausage, State::SwingTire, State::Piano})
      for (const float side : {-1, 1}) {
        const Vec3 at = Room::Activity(thing).object().Position();
        room.Gather(thing);
        room.LookAt(at + Vec3(side * 11, 0, 0));  // half of it is in the picture
        // Camera 11 to the side and pet 6 to the same side: the pet stands 5 from the middle of
        // the view, between it and the thing.
        room.PutAside(*room.pet, {at.x + side * 6, 0, 1.5f});
        room.play.DragTo(room.Body(*room.pet), room.OnScreen(at + Vec3(0, 0.8f, 0)), 0.4f);
        EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == thing; }, 8)) << EnumName(thing);
        room.play.Wait(1);
        // Read a second after the use began, to let the camera arrive. The limits leave 200 pixels
        // on each side of a picture 1920 wide.
        const float x = room.OnScreen(room.pet->Position()).x;
        EXPECT_TRUE(x > 200 && x < 1720) << EnumName(thing) << " at " << x;
        EXPECT_TRUE(room.Finishes(*room.pet));
      }
  });
}

// The parameter is true for a drop into the tub and false for a tap on it.
class Bath : public testing::TestWithParam<bool> {};

TEST_P(Bath, IsSeenWithItsSpongeAndTheRoomStandsStillHoweverLongOneScrubs) {
  Session([] {
    const TemporaryFolder data("care");
    Room room("DogRoom", false, data);
    engine::Window::Resize(1440, 1080);
    room.Gather(State::Bathing);
    room.Wish(State::Bathing);
    const Vec3 tub = Room::Activity(State::Bathing).object().Position();
    room.LookAt(tub - Vec3(4.5f, 0, 0));  // half of it is in the picture
    const Vec2 side = room.OnScreen(tub + Vec3(-1.2f, 0.8f, 0));
    if (GetParam()) room.play.DragTo(room.Body(*room.pet), side, 0.4f);
    else room.play.TapAt(side);
    Object& sponge = *room.play.Find("Care/Bath/Sponge");
    ASSERT_TRUE(room.play.WaitUntil([&] { return sponge.IsActive(); }, 15));
    room.play.Wait(1.5f);
    // Both are read 1.5 seconds after the sponge came, to let the camera settle; view is what each
    // stroke is compared with.
    const float x = room.OnScreen(sponge.Position()).x, view = CameraMovementController::instance->GetCurrentPosition().x;
    EXPECT_TRUE(x > 0 && x < 1440) << x;
    const Vec2 body = room.Body(*room.pet);
    room.play.Press(room.OnScreen(sponge.Position()));
    bool hasLeft = false;
    float moved = 0;
    // 120 strokes of 0.15 seconds are 18 seconds, 90 pixels to either side of the pet, with the
    // finger down throughout.
    for (int stroke = 0; stroke < 120; ++stroke) {
      room.play.MoveTo(body + Vec2(stroke % 2 ? 90 : -90, 0));
      room.play.Wait(0.15f);
      // Remembers that the sponge vanished at some stroke, though the finger was not lifted.
      hasLeft |= !sponge.IsActive();
      moved = std::max(moved, std::abs(CameraMovementController::instance->GetCurrentPosition().x - view));
    }
    // Without this the loop might have ended before the bath did, and the still camera would prove
    // nothing about that moment.
    EXPECT_TRUE(hasLeft);
    EXPECT_EQ(moved, 0);
    room.play.Release();
    room.play.Frames(3);
    EXPECT_TRUE(CameraMovementController::CanMove());
  });
}

INSTANTIATE_TEST_SUITE_P(After, Bath, testing::Bool(), [](const auto& one) { return one.param ? "ADrop" : "ATap"; });

TEST(Hydrant, SendsADogThatNeedsItLikeTheGrassDoes) {
  Session([] {
    const TemporaryFolder data("care");
    Room room("DogRoom", false, data);
    room.Gather(State::Wc);
    room.Wish(State::Wc);
    room.play.Frames(3);
    // 1.05 to the side and 1.5 up from the place: the tap is meant for the hydrant, not the grass.
    room.play.TapAt(room.OnScreen(Room::Activity(State::Wc).object().Position() + Vec3(1.05f, 1.5f, 0)));
    EXPECT_EQ(room.pet->GetStateAfterWalking(), State::Wc);
  });
}

TEST(Wish, IsMetByALetGoHighAboveWhatIsWishedFor) {
  Session([] {
    const TemporaryFolder data("care");
    Room room("DogRoom", false, data);
    for (const State care : {State::Eating, State::Drinking, State::Wc}) {
      room.Gather(care);
      room.Wish(care);
      room.play.Frames(3);
      room.play.DragTo(room.Body(*room.pet), room.OnScreen(Room::Activity(care).object().Position() + Vec3(0, 3.5f, 0)), 0.4f);
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == care; }, 8)) << EnumName(care);
      EXPECT_TRUE(room.Finishes(*room.pet));
    }
  });
}

// --- hands at any moment ------------------------------------------------------------------------

namespace {

// A room's own pet, and a grown one that gets about in its own way.
struct Household {
  const char* room;
  PetTypes::Breed grown;
};

// Two pets in one room, the room's own and a grown one that moves in; the helpers let time pass
// and pick moments for the hands.
class Hands : public testing::TestWithParam<Household> {
 protected:
  // Makes a second pet of the same species in the same container and grows it up in steps. The
  // breed comes before the first frame, and hatching before the change to an adult, with frames
  // between them for the pet to act on each.
  static void MoveIn(Room& room) {
    const std::string kind = "pets/" + EnumName(room.pet->species);
    auto& grown = *engine::Templates::Make(kind, room.pet->GetPetContainer())->GetInChildren<RoomPetBehaviour>();
    grown.breed = GetParam().grown;
    room.play.Frames(5);
    grown.SetHatchConfirmed();
    room.play.Frames(5);
    grown.SetAdultTransitionConfirmed(true);
    room.play.Wait(1);
    EXPECT_TRUE(grown.IsAdult());
    static_cast<PetDragController&>(*grown.petDragController).hasPickupThreshold = false;
    room.other = &grown;
  }

  // Time passes, and no timer may count twice in a frame.
  static void Live(Room& room, float seconds) {
    // One pet before a frame. The needs are copied, as the pet changes its own list while the
    // frame runs.
    struct Before {
      RoomPetBehaviour* pet;
      float age;
      std::vector<Pet::PetNeed> needs;
    };
    for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame) {
      std::vector<Before> all;
      for (RoomPetBehaviour* pet : {room.pet, room.other}) all.push_back({pet, pet->GetAgeAlpha(true), pet->needs});
      room.play.Frames(1);
      // One per cent of tolerance. At a sixtieth of a second the limit is about 0.0168, so a timer
      // that counts twice, 0.0333, is caught.
      const float passed = Time::Delta() * 1.01f;
      for (const auto& [pet, age, needs] : all) {
        EXPECT_LE(pet->GetAgeAlpha(true), age + passed);
        // A need may change its rate in this very frame, so the faster of the two rates sets the
        // limit.
        for (std::size_t i = 0; i < needs.size(); ++i)
          EXPECT_GE(pet->needs[i].value, needs[i].value - passed * std::max(needs[i].decreaseRate, pet->needs[i].decreaseRate) - 1e-6f);
      }
    }
  }

  // Some moment of what the pet does. Asleep or under the sponge it can't be taken: the player goes on first.
  static void WaitForAMoment(Room& room, float longest) {
    Live(room, Random::Range(0.0f, longest));
    if (room.pet->CanDrag()) return;
    // The hand must fail here. Then the pet is set free, and a little more time passes so that it
    // is taken at some later point.
    EXPECT_FALSE(room.PickUpAndPutDown());
    EXPECT_TRUE(room.SetsFree());
    Live(room, Random::Range(0.0f, 4.0f));
  }

  const TemporaryFolder data{"hands"};
};

}  // namespace

// The two pets take turns. Every third time the other one is busy meanwhile, and the pet is carried from one thing right to the next.
TEST_P(Hands, MayTakePetsAtAnyMomentAndAllIsAsBefore) {
  // Each round starts a care, waits a random time, perhaps carries the pet on to a second thing,
  // then picks it up and puts it down. Afterwards all five places, both pets and the effects must
  // be at rest, and the purse must hold what was earned.
  Session([&] {
    Room room(GetParam().room, false, data);
    MoveIn(room);
    const int errors = engine::Log::ErrorCount();
    int heldInTheMiddle = 0;
    std::set<State> takenFrom;
    for (int round = 0; round < 60; ++round) {
      if (round == 40) room.SetStage(true);
      std::swap(room.pet, room.other);
      // A care lasts two rounds, so each pet gets it once. next is 1 to 3 further on and never the
      // same: in round 24, 24 / 2 = 12 gives Drinking, and 12 + 1 + 2 = 15 gives Sleeping.
      const State care = kCare[round / 2 % 5], next = kCare[(round / 2 + 1 + round / 10 % 3) % 5];
      const bool drops = Random::Value() < 0.5f, isWild = round % 3 == 0;
      SCOPED_TRACE(EnumName(room.pet->breed) + ", " + EnumName(care) + (drops ? " after a drop" : " after a tap") +
                   (isWild ? ", then " + EnumName(next) : "") + ", round " + std::to_string(round));
      const int before = Room::Coins();
      if (drops) room.Drop(care);
      else room.TapWish(care);
      // The other pet is sent to the very place that the carried one will be dropped on.
      if (isWild) room.other->SetWalkToAction(&Room::Activity(next));
      WaitForAMoment(room, care == State::Sleeping || care == State::Bathing ? 12 : 8);
      if (isWild) {
        takenFrom.insert(room.pet->GetCurrentState());
        room.LookAt((room.pet->Position() + Room::Activity(next).object().Position()) * 0.5f);
        room.play.DragTo(room.Body(*room.pet), room.OnScreen(Room::Activity(next).object().Position() + Vec3(0, 0.8f, 0)), 0.4f);
        WaitForAMoment(room, 4);
      }
      // Noted before the hand comes, because being picked up ends both the state and the action.
      const State doing = room.pet->GetCurrentState();
      const bool wasBusy = room.pet->GetCurrentActionController();
      bool held = false;
      // Coins may lie in front of the pet, and it may fall asleep in this very moment.
      for (int tries = 0; tries < 5 && !held; ++tries) held = room.SetsFree() && room.PickUpAndPutDown();
      EXPECT_TRUE(held) << EnumName(room.pet->GetCurrentState());
      takenFrom.insert(doing);
      heldInTheMiddle += wasBusy;
      // Only a need that no longer asks was met. Broken off earlier, a care earns nothing.
      const bool met = !room.pet->GetNeed(care)->ShouldBeActivated();
      room.Calm();
      // Only in wild rounds was the other pet sent anywhere, so only then is it waited for.
      const bool otherFinishes = !isWild || room.Finishes(*room.other);
      EXPECT_TRUE(otherFinishes) << "stuck in " << EnumName(room.other->GetCurrentState());
      room.play.Wait(0.7f);
      for (const State one : kCare) room.ExpectAtRest(one);
      room.ExpectOnTheFloor(*room.pet);
      room.ExpectOnTheFloor(*room.other);
      ExpectNoEffectGoesOn();
      const int earned = met ? CoinController::COIN_AMOUNT_FOR_NEED : 0;
      // Wild rounds are left out, as two pets and two things may each have paid.
      EXPECT_TRUE(isWild || Room::Coins() - before == earned) << Room::Coins() - before << " coins instead of " << earned;
      room.play.Wait(1);  // what the broken-off use had planned doesn't happen
      room.ExpectOnTheFloor(*room.pet);
    }
    // These two guard the test itself: random moments that break nothing off would let the other
    // checks pass for nothing.
    EXPECT_GT(heldInTheMiddle, 25) << "hardly any use was broken off: choose other moments";
    EXPECT_GE(takenFrom.size(), 7u) << "the hands came always at the same moment";
    EXPECT_EQ(engine::Log::ErrorCount(), errors);

    const Vec3 places[] = {room.pet->Position(), room.other->Position()};  // and they live on
    Live(room, 60);
    EXPECT_GT(glm::distance(room.pet->Position(), places[0]), 0.1f);
    EXPECT_GT(glm::distance(room.other->Position(), places[1]), 0.1f);
  });
}

INSTANTIATE_TEST_SUITE_P(Rooms, Hands,
                         testing::Values(Household{"DogRoom", PetTypes::Breed::rainbowCorgi}, Household{"CatRoom", PetTypes::Breed::galaxyCat},
                                         Household{"BunnyRoom", PetTypes::Breed::blackBunny}),
                         [](const auto& household) { return std::string(household.param.room); });

// --- the end of a session -----------------------------------------------------------------------

TEST(EndOfTheGame, InTheMiddleOfCareLeavesTheRoomReadyAndTheCoinsPaid) {
  const TemporaryFolder data("end");
  int owned = 0;
  const State care[] = {State::Eating, State::Wc, State::Bathing, State::Sleeping, State::None};
  for (int day = 0; day < 5; ++day) {
    Session([&] {
      Room room("CatRoom", false, data);
      SCOPED_TRACE("day " + std::to_string(day));
      EXPECT_EQ(Room::Coins(), owned);
      // Sleep goes on after a restart, while the other cares are over by then.
      if (day > 0 && care[day - 1] == State::Sleeping) {
        EXPECT_EQ(room.pet->GetCurrentState(), State::Sleeping) << "it had gone to bed";
        EXPECT_TRUE(room.Finishes(*room.pet));
      }
      if (day > 0) {
        room.ExpectAtRest(care[day - 1]);
        room.ExpectOnTheFloor(*room.pet);
      }
      if (care[day] == State::None) return;
      room.Drop(care[day]);
      room.play.Wait(care[day] == State::Sleeping ? 6 : 1.5f);
      EXPECT_EQ(room.pet->GetCurrentState(), care[day]);
    });
    // Paid in full although broken off after 1.5 seconds: owned is 1, 2 and 3 payments on the days
    // after eating, Wc and bathing, and stays at 3 overnight.
    if (care[day] != State::Sleeping) owned += CoinController::COIN_AMOUNT_FOR_NEED;  // sleep is paid at waking up
  }
}

TEST(EndOfTheGame, WhileCoinsFallLieOrFlyLosesNone) {
  const TemporaryFolder data("coins");
  int owned = 0;
  for (const float moment : {0.02f, 0.5f, 2.0f, 6.2f, 6.6f}) {  // just out, in the air, on the floor, on their way to the counter
    Session([&] {
      engine::Driver play({.draw = false, .scene = "CatRoom", .seed = 5, .data = data});
      play.Wait(1.6f);
      play.Tap("Club/Frame/Bar/PlayButton");
      play.Wait(0.5f);
      // Checks the coins of the session before, which ended while they were still under way.
      ASSERT_EQ(PlayerController::player->GetMoney(), owned) << "before " << moment;
      CoinController::instance->SpawnCoins(true, State::Eating);
      CoinController::instance->SpawnCoinsFromBox(5, 20, {-20, 0, 2});
      play.Wait(moment);
    });
    owned += CoinController::COIN_AMOUNT_FOR_NEED + 20;
  }
}

TEST(EndOfTheGame, OrOnlyOfAVisitPaysWhatIsOwedAndASaveTakesNothingFromCoinsThatLieThere) {
  const TemporaryFolder data("visit");
  Session([&] {
    Room room("CatRoom", false, data);
    const int before = Room::Coins();
    CoinController::instance->SpawnCoins(true, State::Eating);
    CoinController::instance->SpawnCoinsFromBox(5, 20, {-20, 0, 2});
    room.play.Wait(0.3f);
    DataHandler::instance->SaveAllData();
    // The purse in the room and the one in the file differ on purpose: the box's 20 still lie
    // there to be tapped, yet the file has them already.
    EXPECT_EQ(Room::Coins() - before, CoinController::COIN_AMOUNT_FOR_NEED) << "worth nothing when they are tapped";
    EXPECT_EQ(DataHandler::instance->LoadPlayerData().money - before, CoinController::COIN_AMOUNT_FOR_NEED + 20)
        << "lost with a killed game";
    ScenesManagement::instance->LoadScene(Scenes::DogRoom, false);
    room.play.Wait(1);
    // Leaving the room pays the 20 as well, and the need not twice.
    EXPECT_EQ(PlayerController::player->GetMoney() - before, CoinController::COIN_AMOUNT_FOR_NEED + 20);
  });
}

// A pet switched off in the middle of a care must give up its place; switched on again, it may not
// go on with the care.
TEST(SwitchedOff, PetLeavesItsPlaceToOthersAndComesBackFree) {
  const TemporaryFolder data("off");
  Session([&] {
    Room room("CatRoom", true, data);
    for (const State care : {State::Eating, State::Wc, State::Bathing}) {
      SCOPED_TRACE(EnumName(care));
      room.Drop(care);
      room.play.Wait(2);
      EXPECT_EQ(room.pet->GetCurrentState(), care);
      room.pet->object().SetActive(false);
      room.play.Wait(1);
      room.ExpectAtRest(care);
      room.pet->object().SetActive(true);
      room.play.Wait(1);
      EXPECT_TRUE(room.IsFree(*room.pet));
      room.ExpectOnTheFloor(*room.pet);
    }
  });
}
