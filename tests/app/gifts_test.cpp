// What comes wrapped. A child that cares for its pet and plays gets everything a room has; and whenever the game ends, nothing is lost and
// nothing is paid twice.

#include "engine/play/driver.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/daily_bonus.h"
#include "game/economy/gift_box_controller.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/shop_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/shelf.h"
#include "support/little_game.h"
#include "support/session.h"

namespace {

// Each call of Play is one session of the game, from the start to its sudden end, and the sessions
// of a test share one folder. What one session should leave to the next has to pass through the
// save, and that is what most of these tests look at.
class Gifts : public testing::Test {
 protected:
  const TemporaryFolder data{"gifts"};

  // An ASSERT inside the child's function leaves only that function; the session then ends and the
  // test goes on behind Play.
  void Play(const std::string& scene, const std::function<void(engine::Driver&)>& child) {
    Session([&] {
      engine::Driver play({.draw = false, .scene = scene, .seed = 4, .data = data});
      play.Wait(1.6f);
      play.Tap("Club/Frame/Bar/PlayButton");
      play.Wait(0.6f);
      child(play);
    });
  }
  static std::vector<GiftItem*> All() { return engine::Scenes::Active().GetAll<GiftItem>(true); }
  // Returns a reference and so has no way to say that nothing was found. A wrong name therefore
  // throws and appears in the message.
  static GiftItem& Gift(const std::string& name) {
    for (GiftItem* gift : All())
      if (gift->Name() == name) return *gift;
    throw std::runtime_error("no gift " + name);
  }
};

class GiftsOf : public Gifts, public testing::WithParamInterface<const char*> {};

// One second of a child's play: it looks after the pet's wishes and opens what stands about.
void PlayOn(engine::Driver& play) {
  play.Wait(1);
  Pet::RoomPetBehaviour& pet = *Pet::RoomPetBehaviour::PetsInRoom().at(0);  // another one after each visit elsewhere
  // Each condition is read after the tap before it, so one call can answer several bubbles in
  // turn. A wish is left alone while the pet is busy and gets its turn in a later second.
  PetUiModule& bubbles = *pet.GetUiModule();
  if (bubbles.hatchButton->IsActive()) play.Tap("Hatch");
  if (bubbles.WakeUpButtonEnabled()) play.Tap("Wake Up");
  if (bubbles.IsTransitionButtonActive()) play.Tap("Grow");
  if (bubbles.NeedTagIsActive() && !pet.IsBusy()) play.Tap("Wish");
  StrokeWhoWaits(play);
}

}  // namespace

TEST_P(GiftsOf, EachRoomComeByCareAndPlayAndWorkAtOnce) {
  Play(GetParam(), [](engine::Driver& play) {
    for (GiftItem* gift : All())
      EXPECT_LT(glm::distance(gift->object().Position(), gift->GetItem()->Position()), 0.7f) << gift->Name() << "'s box stands elsewhere";
    const bool isDogs = std::string(GetParam()) == "DogRoom";
    const auto allOpen = [] {
      const auto gifts = All();
      return std::all_of(gifts.begin(), gifts.end(), [](GiftItem* gift) { return gift->IsUnboxed(); });
    };
    // At most 900 rounds of a second or more. The experience comes every fourth round, 225 times
    // 20, so no more than 4500 points are given for opening the whole room.
    for (int second = 0; second < 900 && !allOpen(); ++second) {
      PlayOn(play);
      // The dogs' tutorial asks for a visit to a game at step 4. Until step 5 the test neither
      // adds experience nor opens gifts itself, so that the lesson goes its own way.
      if (isDogs && Pet::RoomPetBehaviour::tutorialProgress == 4) VisitLittleGame(play);
      const bool learns = isDogs && Pet::RoomPetBehaviour::tutorialProgress < 5;
      if (!learns && second % 4 == 0) RoomContract::addXp(20, true);  // a game was won
      for (GiftItem* gift : All())
        if (!learns && gift->WasSpawned() && !gift->IsUnboxed()) gift->Unbox(true);
    }
    for (GiftItem* gift : All()) {
      EXPECT_TRUE(gift->IsUnboxed()) << gift->Name();
      EXPECT_TRUE(gift->GetItem()->IsActiveInHierarchy()) << gift->Name();
    }
    // The gift counts as unboxed at once, but its wrapping and the item's growth need time. After
    // 3 seconds the first must be gone and the second must have ended at exactly the item's own
    // scale.
    play.Wait(3);
    for (GiftItem* gift : All()) {
      EXPECT_FALSE(gift->WasSpawned()) << "the wrapping of " << gift->Name() << " lies about";
      EXPECT_EQ(gift->GetItem()->LocalScale(), gift->itemScale) << gift->Name();
    }
  });
}
// The last argument makes the scene's name the name of the test, which works because these names
// consist of letters only.
INSTANTIATE_TEST_SUITE_P(, GiftsOf, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& room) { return std::string(room.param); });

// A coin box, a level's gift and an egg from the shop, all within the last moments of a day.
TEST_F(Gifts, AreNeitherLostNorPaidTwiceWheneverTheGameEnds) {
  struct Day {
    const char* gift;
    PetTypes::Breed egg;
    int price;
    float end;  // seconds after the box was tapped
  };
  using Breed = PetTypes::Breed;
  // The sums show how the days add up: 1000 coins on the first morning, then 1000 + 600 - 50 =
  // 1550, 1550 + 600 - 100 = 2050 and 2050 + 600 - 150 = 2500.
  const Day days[] = {{"Food", Breed::calicoCat, 50, 0.02f},
                      {"Water", Breed::blackCat, 100, 0.28f},
                      {"Bed", Breed::whiteCat, 150, 0.34f},
                      {"Toilet", Breed::siameseCat, 200, 1.2f}};
  constexpr int kInTheBox = 600;
  int owned = 1000;
  // Prepares the first morning: experience gained in one session lies as the same number of coins
  // in the box of the next.
  Play("CatRoom", [&](engine::Driver&) {
    PlayerController::instance->PerformMoneyAddition(owned);
    RoomContract::addXp(kInTheBox, true);
  });
  std::size_t pets = 3;  // the first one, and two magical eggs
  // The sums are kept out here, apart from the sessions, and each morning the game must agree with
  // them. So what a day left behind is checked at the beginning of the day after.
  for (const Day& day : days) {
    Play("CatRoom", [&](engine::Driver& play) {
      SCOPED_TRACE(day.gift);
      EXPECT_EQ(PlayerController::player->GetMoney(), owned);
      EXPECT_EQ(Pet::RoomPetBehaviour::PetsInRoom().size(), pets);
      for (const Day& before : days) {
        // Compares addresses, which tells earlier from later because both references point into
        // the same array. Copies in either loop would break this.
        const bool isPast = &before < &day;
        EXPECT_EQ(Gift(before.gift).IsUnboxed() && Gift(before.gift).GetItem()->IsActive(), isPast) << before.gift;
        EXPECT_EQ(ShopController::instance->IsPetBought(before.egg), isPast) << before.gift;
      }
      const auto boxes = engine::Scenes::Active().GetAll<CoinGiftBoxEntity>();
      // Exactly one box: none would mean that yesterday's coins are lost, two that they could be
      // paid twice.
      ASSERT_EQ(boxes.size(), 1u);
      boxes.front()->Unbox();
      RoomContract::addXp(kInTheBox, true);  // tomorrow's
      // The second purchase must be refused although there is money enough, and the sum below
      // takes off the price only once.
      EXPECT_TRUE(ShopController::instance->Purchase(*ShopController::instance->GetPetPurchasable(day.egg)));
      EXPECT_FALSE(ShopController::instance->Purchase(*ShopController::instance->GetPetPurchasable(day.egg))) << "bought twice";
      Gift(day.gift).Unbox(true);
      // The session is cut off here while the gift may still be opening, between 0.02 and 1.2
      // seconds after the tap. What was opened and bought has to be saved by then.
      play.Wait(day.end);
    });
    owned += kInTheBox - day.price;
    ++pets;
  }
}

// Clothes boxes hold what the player doesn't have yet, and coins when there is nothing left.
TEST_F(Gifts, OfClothesBringNewOnesUntilThePlayerHasThemAll) {
  Play("DogRoom", [](engine::Driver& play) {
    ShopController& shop = *ShopController::instance;
    const auto open = [] {
      GiftBoxProgressHandler::instance->SpawnClothesGiftBox();
      engine::Scenes::Active().Get<ClothesGiftBoxEntity>()->Unbox();
    };
    // Adding 0 coins leaves the balance alone but makes the game look again at whether all clothes
    // are owned; only then is the stored answer worth reading.
    const auto knowsAll = [] {
      PlayerController::instance->PerformMoneyAddition(0);
      return SavedStats::GetStat(EnumName(MapObjectEnum::DogsRoom) + "_" + Stats::ALL_CLOTHES_UNLOCKED) == 1;
    };
    SavedStats::SetStat(EnumName(MapObjectEnum::DogsRoom) + "_" + Stats::ALL_CLOTHES_UNLOCKED, 1);  // as older games say by mistake
    EXPECT_FALSE(knowsAll()) << "there would never be a box again";
    const std::size_t before = PlayerController::player->GetPurchasedItems().size();
    // The new piece counts as owned at once, without any waiting. The 5 seconds after it are there
    // to show that such a box pays no coins besides.
    open();
    EXPECT_EQ(PlayerController::player->GetPurchasedItems().size(), before + 1);
    play.Wait(5);
    EXPECT_EQ(PlayerController::player->GetMoney(), 0);
    shop.UnlockAllClothes();
    EXPECT_TRUE(knowsAll());
    // Now that nothing is left to give, the same box must bring between 20 and 40 coins and then
    // disappear.
    open();
    play.Wait(5);
    EXPECT_GE(PlayerController::player->GetMoney(), 20);
    EXPECT_LE(PlayerController::player->GetMoney(), 40);
    EXPECT_FALSE(engine::Scenes::Active().Get<ClothesGiftBoxEntity>()) << "an empty box lies about";
  });
}

// A new version of the game may bring a room's gifts in another order.
TEST_F(Gifts, ThatWereOpenedStayOpenWhenTheirLevelMovesAway) {
  Play("CatRoom", [](engine::Driver&) {
    Gift("Massager").object().SetActive(true);  // the twelfth level's
    Gift("Massager").Unbox(true);
  });
  // Nothing is opened in this session, so the Massager's state can only come from the save. The
  // Bed must stand there wrapped, although the room's earliest opened gift was another one.
  Play("CatRoom", [](engine::Driver& play) {
    play.Wait(1);
    EXPECT_TRUE(Gift("Massager").IsUnboxed());
    EXPECT_TRUE(Gift("Massager").GetItem()->IsActive());
    EXPECT_TRUE(Gift("Bed").WasSpawned()) << "what it pushed aside is out of reach";
  });
}

// The room remembers where movable things stand, wrapped ones too; a new version may have given them another place.
TEST_F(Gifts, GrowOutOfTheirBox) {
  // Leaves a place far from the box in the save, as if the item had stood there before.
  Play("CatRoom", [](engine::Driver&) { Shelf::instance->GetShelfItem("Massager")->pos = Vec3(30, 0, 3); });
  // The first visit opens the gift with the old place in the save, the second starts from what the
  // first has left. Both times the item must end up where its box is.
  for (int visit = 0; visit < 2; ++visit)
    Play("CatRoom", [](engine::Driver& play) {
      Gift("Massager").object().SetActive(true);
      Gift("Massager").Unbox(true);
      play.Wait(1);
      EXPECT_LT(glm::distance(Gift("Massager").GetItem()->Position(), Gift("Massager").object().Position()), 0.1f);
    });
}

TEST_F(Gifts, ArePointedToUntilTheyAreInView) {
  Play("CatRoom", [](engine::Driver& play) {
    const auto arrow = [&](const char* side) { return play.Find(std::string("HUD/Frame/Gift Hints/") + side)->IsActive(); };
    // From x = 10 the Arcade is in view and needs no arrow. Once it is open, the hint is for a
    // gift further left, and tapping the arrow must carry the camera to a negative x.
    CameraMovementController::instance->UpdateHorizontalPosition(10);
    play.Frames(3);
    EXPECT_FALSE(arrow("Left")) << "the arcade machine's is in view";
    Gift("Arcade").Unbox(true);
    play.Frames(3);
    EXPECT_TRUE(arrow("Left"));
    EXPECT_FALSE(arrow("Right"));
    play.Tap("HUD/Frame/Gift Hints/Left");
    play.Wait(1);
    EXPECT_LT(CameraMovementController::instance->GetCurrentPosition().x, 0);
    EXPECT_FALSE(arrow("Left"));
  });
}

// --- every day a card ---------------------------------------------------------------------------

TEST_F(Gifts, OfTheDayCanBeTakenOnceADay) {
  // The first session shows that no card comes too early, then hatches the egg and ends the
  // tutorial, so that the sessions below start with both done.
  Play("CatRoom", [&](engine::Driver& play) {
    play.Wait(4);
    EXPECT_FALSE(play.Find("Daily Bonus/Panel")->IsActive()) << "not before the first egg";
    Pet::RoomPetBehaviour::PetsInRoom().at(0)->SetHatchConfirmed();
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, Pet::RoomPetBehaviour::MAX_TUTORIAL_STEP);
    play.Wait(1);
  });
  const auto claimed = [] { return SavedStats::GetStat(Stats::DAILY_REWARDS_CLAIMED); };
  // Moves the last card back by so many seconds; a negative number puts it into the future, as
  // when the player has set the clock back.
  const auto setLast = [](int secondsAgo) {
    SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE,
                              SaveDateText(DateTime::FromSeconds(DateTime::NowLocal().Seconds() - secondsAgo)));
  };
  const struct {
    int secondsAgo;  // of the last card when the session begins
    bool isDue;
  } visits[] = {{0, true}, {60, false}, {86400 + 60, true}, {3 * 86400, true}, {-3600, false}};
  int taken = 0, coins = 0;
  for (const auto& visit : visits) {
    // A session of its own, so that the next one starts with the changed date already in the save.
    if (taken > 0) Play("CatRoom", [&](engine::Driver&) { setLast(visit.secondsAgo); });
    Play("CatRoom", [&](engine::Driver& play) {
      SCOPED_TRACE(visit.secondsAgo);
      const Object& panel = *play.Find("Daily Bonus/Panel");
      // When nothing is due, this waits the full 6 seconds to be sure that the panel stays away.
      EXPECT_EQ(play.WaitUntil([&] { return panel.IsActive(); }, 6), visit.isDue);
      auto& bonus = *DailyBonusController::instance;
      // Called even when no card is due; then neither the count nor the balance may move. When one
      // is due, the second call must not pay again.
      bonus.CollectDailyBonus();
      bonus.CollectDailyBonus();  // a second finger
      EXPECT_EQ(claimed(), taken + visit.isDue);
      EXPECT_EQ(PlayerController::player->GetMoney(), coins + (visit.isDue ? 10 * (taken + 1) : 0));
      EXPECT_TRUE(play.WaitUntil([&] { return !panel.IsActive(); }, 3)) << "there is nothing more to do";
    });
    // The count goes up before it is multiplied, so the first card adds 10 * 1 and the third 10 *
    // 3.
    if (visit.isDue) coins += 10 * ++taken;
  }
}
