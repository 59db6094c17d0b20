// Every kind of care in every room, with a small and a grown pet: done to the end, and broken off at any moment. A child picks a pet
// up whenever it likes; whatever the pet was doing, afterwards everything is as if nothing had been.

#include "game/core/save/data_handler.h"
#include "game/core/session/scenes_management.h"
#include "support/effects.h"
#include "support/room.h"
#include "support/session.h"

namespace {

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
        for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) coin->CollectCoin(true);  // from the thing before
        room.play.Wait(1);
        const int before = Room::Coins();
        if (drops) room.Drop(care);
        else room.TapWish(care);
        EXPECT_EQ(room.pet->GetStateAfterWalking(), care) << "never set out";
        if (care != State::Sleeping) {
          EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == care; }, 15));
          room.play.Wait(1);
          EXPECT_TRUE(engine::Scenes::Active().GetAll<Coin>().empty()) << "coins hide the pet's face";
        }
        EXPECT_TRUE(room.Finishes(*room.pet)) << EnumName(room.pet->GetCurrentState());
        room.play.Wait(0.6f);  // the sponge shrinks away
        room.ExpectAtRest(care);
        room.ExpectOnTheFloor(*room.pet);
        EXPECT_EQ(Room::Coins() - before, CoinController::COIN_AMOUNT_FOR_NEED);
      }
    }
  });
}

TEST_P(CareRooms, AreAsBeforeWhenAPetIsPickedUpAtAnyMoment) {
  Session([&] {
    Room room(scene, grown, data);
    room.Invite(grown);
    int heldInTheMiddle = 0;
    for (int round = 0; round < 35; ++round) {
      const State care = kCare[round % 5];
      const bool drops = Random::Value() < 0.5f;
      const float moment = Random::Range(0.0f, care == State::Sleeping || care == State::Bathing ? 12.0f : 8.0f);
      SCOPED_TRACE(EnumName(care) + (drops ? " after a drop, " : " after a tap, ") + std::to_string(moment) + " s, round " +
                   std::to_string(round));
      const int before = Room::Coins();
      if (drops) room.Drop(care);
      else room.TapWish(care);
      room.play.Wait(moment);
      if (!room.pet->CanDrag()) {  // asleep or under the sponge: the player goes on first
        EXPECT_FALSE(room.PickUpAndPutDown());
        EXPECT_TRUE(room.SetsFree());
        room.play.Wait(Random::Range(0.0f, 4.0f));
      }
      const bool wasBusy = room.pet->GetCurrentActionController();
      bool held = false;
      // Coins may lie in front of the pet, and it may fall asleep in this very moment.
      for (int tries = 0; tries < 5 && !held; ++tries) held = room.SetsFree() && room.PickUpAndPutDown();
      EXPECT_TRUE(held) << EnumName(room.pet->GetCurrentState());
      heldInTheMiddle += wasBusy;
      const bool met = !room.pet->GetNeed(care)->ShouldBeActivated();
      room.Calm();
      room.play.Wait(0.7f);
      room.ExpectAtRest(care);
      room.ExpectOnTheFloor(*room.pet);
      ExpectNoEffectGoesOn();
      EXPECT_EQ(Room::Coins() - before, met ? CoinController::COIN_AMOUNT_FOR_NEED : 0);

      // What the broken-off use had planned doesn't happen, and the next pet finds everything ready.
      room.play.Wait(1);
      room.ExpectOnTheFloor(*room.pet);
      if (round % 7 != 0) continue;
      room.other->SetWalkToAction(&Room::Activity(care));
      EXPECT_TRUE(room.Finishes(*room.other));
      room.play.Wait(0.6f);
      room.ExpectAtRest(care);
      room.ExpectOnTheFloor(*room.other);
    }
    EXPECT_GT(heldInTheMiddle, 15) << "hardly any use was broken off: choose other moments";
  });
}

INSTANTIATE_TEST_SUITE_P(All, CareRooms, testing::Combine(testing::Values("DogRoom", "CatRoom", "BunnyRoom"), testing::Bool()),
                         [](const auto& one) {
                           return std::string(std::get<0>(one.param)) + (std::get<1>(one.param) ? "Grown" : "Small");
                         });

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
    EXPECT_EQ(Room::Coins() - before, CoinController::COIN_AMOUNT_FOR_NEED) << "worth nothing when they are tapped";
    EXPECT_EQ(DataHandler::instance->LoadPlayerData().money - before, CoinController::COIN_AMOUNT_FOR_NEED + 20)
        << "lost with a killed game";
    ScenesManagement::instance->LoadScene(Scenes::DogRoom, false);
    room.play.Wait(1);
    EXPECT_EQ(PlayerController::player->GetMoney() - before, CoinController::COIN_AMOUNT_FOR_NEED + 20);
  });
}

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
