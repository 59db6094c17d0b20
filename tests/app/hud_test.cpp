// The buttons around the game, tapped as small fingers tap: slips, double taps, a second finger, every shape of window.

#include "engine/play/driver.h"
#include "game/core/branches.h"
#include "game/core/panels/button_introduction_panel.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/folding_button.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/economy/coin_controller.h"
#include "support/session.h"

namespace {

// Plays rooms and the map in windows of chosen sizes and checks which buttons show, where they lie
// and what a tap on them does. Play starts a scene, passes the start screen and hands the driver
// to the test's function. From there the tests tap objects by path or by a point on the screen,
// wait, and read the state of the scene. Houses, levels and badges are set directly, and the
// buttons are then asked to look again. Two Plays in one test share a folder, so the second goes
// on from what the first has saved.
struct Window {
  int width, height;
};

class Hud : public testing::Test {
 protected:
  const TemporaryFolder data{"hud"};

  void Play(const std::string& scene, const std::function<void(engine::Driver&)>& play, Window window = {1600, 900}) {
    Session([&] {
      engine::Driver driver({.draw = false,
                             .scene = scene,
                             .seed = 5,
                             .data = data,
                             .width = window.width,
                             .height = window.height});
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      // A failed ASSERT returns from this inner function only, so the test's own part is left out
      // when the start screen stays.
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      driver.Wait(1);
      play(driver);
    });
  }
  // A house is first unlocked and then marked as built. The buttons are told at the end, since the
  // ways to the cats and bunnies depend on houses that stand.
  static void BuildAllHouses() {
    for (const auto house : {MapObjectEnum::CatsRoom, MapObjectEnum::BunniesRoom}) {
      PlayerController::instance->UnlockMapObject(house, 0);
      PlayerController::instance->SetMapObjectToBuilt(house);
    }
    ButtonsController::instance->TryToEnableButtons();
  }
  static std::string Here() { return engine::Scenes::Active().Name(); }
  static FoldingButton& Map(engine::Driver& play) { return *play.Find("HUD/Frame/Map")->Get<FoldingButton>(); }
  static bool IsIn(engine::Driver& play, const std::string& scene) {
    return play.WaitUntil([&] { return Here() == scene; }, 3);
  }
};

// Corners 0 and 2 lie opposite each other and serve as the least and the greatest point. The box
// is later compared with the window's width and height, so it fits elements measured in window
// pixels.
Box2 OnScreen(const Object& element) {
  const auto corners = element.Rectangle()->WorldCorners();
  return {Vec2(corners[0]), Vec2(corners[2])};
}

}  // namespace

TEST_F(Hud, TheFirstTapShowsWhoHidesAndTheSecondOneLeads) {
  Play("DogRoom", [](engine::Driver& play) {
    BuildAllHouses();
    // The place is remembered as a point, so the later taps land there however the button has
    // changed by then.
    const Vec2 map = play.ScreenPlace("HUD/Frame/Map");
    play.Press(map);
    // A slip of 8 to the side and 8 down, about 11 in all, must still count as a tap.
    play.MoveTo(map + Vec2(8, -8));  // small hands slip
    play.Release();
    play.Wait(0.8f);
    EXPECT_TRUE(Map(play).IsOpen());
    EXPECT_TRUE(play.Find("HUD/Frame/Ways/Dogs/Here")->IsActive());
    EXPECT_FALSE(play.Find("HUD/Frame/Ways/Cats/Here")->IsActive());
    play.Tap("HUD/Frame/Ways/Dogs");
    play.Wait(1.5f);
    EXPECT_EQ(Here(), "DogRoom") << "one is there already";
    // Two taps are enough whether the button is still open or has folded in the meantime: one
    // opens it if need be, the other leads.
    for (int i = 0; i < 2; ++i) play.TapAt(map), play.Wait(0.3f);
    EXPECT_TRUE(IsIn(play, "MainMap"));
  });
  Play("DogRoom", [](engine::Driver& play) {
    BuildAllHouses();
    play.Tap("HUD/Frame/Map");
    play.Wait(0.8f);
    play.Tap("HUD/Frame/Ways/Cats");
    EXPECT_TRUE(IsIn(play, "CatRoom"));
  });
}

TEST_F(Hud, ADoubleTapLeadsAtOnceAndOnlyOnce) {
  Play("DogRoom", [](engine::Driver& play) {
    BuildAllHouses();
    // Four taps with no wait between them: two are enough to lead to the map, and the rest must
    // not start another journey. The long wait below gives such a second journey time to show.
    for (int i = 0; i < 4; ++i) play.Tap("HUD/Frame/Map");
    ASSERT_TRUE(IsIn(play, "MainMap"));
    play.Wait(3);
    EXPECT_EQ(Here(), "MainMap");
  });
}

TEST_F(Hud, WhoCameOutGoesBackAfterAWhileOrWhenSomethingElseIsTouched) {
  Play("DogRoom", [](engine::Driver& play) {
    BuildAllHouses();
    // Ways that have gone back must not catch fingers either, so this looks at the group's hits
    // and not at what can be seen.
    const auto canBeTapped = [&] { return play.Find("HUD/Frame/Ways")->Get<Group>()->catchesHits; };
    play.Tap("HUD/Frame/Map");
    // The two waits lie on both sides of the limit: half a second before it the button is open,
    // half a second after it closed.
    play.Wait(FoldingButton::STAYS_OPEN - 0.5f);
    EXPECT_TRUE(Map(play).IsOpen());
    play.Wait(1);
    EXPECT_FALSE(Map(play).IsOpen());

    play.Tap("HUD/Frame/Map");
    play.Wait(0.6f);
    // Has to be read while the ways are out, because the tap at the end goes to the place where
    // the cats stood.
    const Vec2 cats = play.ScreenPlace("HUD/Frame/Ways/Cats");
    // The 1 names another finger than the one that taps. Touching the wall with it must fold the
    // ways as well.
    play.Press({800, 600}, 1);  // a second finger, on the wall
    play.Release(1);
    play.Wait(0.5f);
    EXPECT_FALSE(Map(play).IsOpen());
    EXPECT_FALSE(canBeTapped());
    play.TapAt(cats);  // where one stood before
    play.Wait(1);
    EXPECT_EQ(Here(), "DogRoom");
  });
}

TEST_F(Hud, ABigButtonWearsTheBadgeOfWhomItHides) {
  Play("DogRoom", [](engine::Driver& play) {
    const Object& behind = *play.Find("HUD/Frame/Map/Behind");
    const Object& rims = *play.Find("HUD/Frame/Ways Rims");
    Object& badge = *play.Find("HUD/Frame/Ways/Cats/New");
    // The badge is lit by hand, so what changes from here on comes from the house and from the
    // folding. The big button wears it only while the cats can be reached and are hidden.
    badge.SetActive(true);
    play.Frames(2);
    EXPECT_FALSE(behind.IsActive()) << "the cats' house does not stand yet";
    EXPECT_FALSE(rims.IsActive());
    BuildAllHouses();
    play.Frames(2);
    EXPECT_TRUE(behind.IsActive());
    EXPECT_TRUE(rims.IsActive());
    play.Tap("HUD/Frame/Map");
    play.Frames(2);
    EXPECT_FALSE(behind.IsActive()) << "now the cats wear it themselves";
    play.Wait(1.5f);
    EXPECT_NEAR(badge.LocalScale().x, 1, 0.01f) << "its hops keep it from popping up";
    badge.SetActive(false);
    // Long enough for the button to fold by itself. With the badge gone, nothing may light up
    // behind it.
    play.Wait(FoldingButton::STAYS_OPEN + 1);
    EXPECT_FALSE(behind.IsActive());
  });
}

TEST_F(Hud, TheMapLeadsBackToWhereOneCameFrom) {
  Play("CatRoom", [](engine::Driver& play) {
    for (int tap = 0; tap < 2; ++tap) play.Tap("HUD/Frame/Map"), play.Wait(0.4f);
    ASSERT_TRUE(IsIn(play, "MainMap"));
    play.Wait(1);
    // On the map the cats have their house, so a way to them must be missing altogether and not
    // just be hidden.
    EXPECT_EQ(play.Find("HUD/Frame/Ways/Cats"), nullptr) << "stands there twice";
    for (int tap = 0; tap < 2; ++tap) play.Tap("HUD/Frame/Home"), play.Wait(0.4f);
    EXPECT_TRUE(IsIn(play, "CatRoom"));
  });
}

TEST_F(Hud, NothingCoversAnythingInAnyShapeOfWindow) {
  // From 0.6 times as wide as high, through a square, to more than twice as wide.
  for (const Window window : {Window{1200, 900}, {1600, 900}, {2000, 900}, {600, 1000}, {900, 900}}) {
    Play(
        "DogRoom",
        [&](engine::Driver& play) {
          BuildAllHouses();
          const std::vector<std::string> names = {"Level", "Coins", "Pause", "Calendar", "Club",      "Games",
                                                  "Eggs",  "Map",   "Dress Up", "Ways/Cats", "Ways/Bunnies"};
          // All of them are switched on by hand and the map is opened, so that the frame is as
          // full as it can get with these buttons.
          for (const std::string& name : names) play.Find("HUD/Frame/" + name)->SetActive(true);
          play.Tap("HUD/Frame/Map");
          play.Wait(1);
          for (const std::string& name : names) {
            const Box2 box = OnScreen(*play.Find("HUD/Frame/" + name));
            EXPECT_TRUE(box.min.x >= 0 && box.min.y >= 0 && box.max.x <= window.width && box.max.y <= window.height) << name;
            // Boxes may overlap by 12 per cent of this one's height: at a height of 100, a
            // neighbour may begin 12 inside the edge.
            const float air = 0.12f * box.Size().y;  // boxes are larger than what is painted in them
            for (const std::string& other : names) {
              // Each pair comes up twice, once from either side. The air is taken from the first
              // box, so the lower of the two sets the stricter limit.
              if (other == name) continue;
              const Box2 its = OnScreen(*play.Find("HUD/Frame/" + other));
              // Two boxes are apart as soon as one of four holds: this one lies right of, left of,
              // above or below the other.
              EXPECT_TRUE(box.min.x + air >= its.max.x || its.min.x + air >= box.max.x || box.min.y + air >= its.max.y ||
                          its.min.y + air >= box.max.y)
                  << name << " and " << other << " at " << window.width << " x " << window.height;
            }
          }
        },
        window);
  }
}

TEST_F(Hud, CoinsFlyIntoTheirCounterInAnyShapeOfWindow) {
  for (const Window window : {Window{1200, 900}, {2000, 900}, {600, 1000}})
    Play(
        "DogRoom",
        [&](engine::Driver& play) {
          CoinController::instance->SpawnCoins(true, PetTypes::State::Eating);
          play.Wait(1);
          const auto coins = CoinController::instance->object().GetAllInChildren<Coin>();
          ASSERT_FALSE(coins.empty());
          // The Ref turns false once the coin is gone. The loop below relies on this: it notes the
          // place before each frame and so ends with the last one at which the coin was seen.
          const Ref<Coin> coin = coins.front();
          coin->CollectCoin(false);
          Vec2 last(0);
          while (coin) last = Vec2(Camera::Main()->WorldToScreen(coin->object().Position())), play.Frames(1);
          // The limit grows with the window: 45 at a height of 900 and 50 at 1000.
          EXPECT_LT(glm::distance(last, play.ScreenPlace("HUD/Frame/Coins/Coin")), 0.05f * static_cast<float>(window.height));
        },
        window);
}

TEST_F(Hud, ANewButtonIsIntroducedOnceAndThenOpensWithOneTap) {
  Play("DogRoom", [](engine::Driver& play) {
    const Object &dressUp = *play.Find("HUD/Frame/Dress Up"), &introduction = *play.Find("HUD/Dress Up Introduction");
    EXPECT_FALSE(dressUp.IsActive());
    // An open shop must hold the introduction back, although the level is already reached and the
    // buttons have been asked.
    play.Find("Shop/Panel")->SetActive(true);
    RoomContract::setLevel(4);
    ButtonsController::instance->TryToEnableButtons();
    play.Wait(1);
    EXPECT_FALSE(introduction.Find("Gift")->IsActive()) << "behind the shop";
    play.Find("Shop/Panel")->SetActive(false);
    play.Wait(1);
    EXPECT_TRUE(introduction.Find("Gift")->IsActive());
    EXPECT_TRUE(GameManager::instance->InputShouldBeBlocked());
    // None of these may disturb the running introduction: neither a tap on the button it brings,
    // nor one on the map, nor a second request to enable the buttons.
    play.Tap("HUD/Frame/Dress Up");  // not there yet
    play.Tap("HUD/Frame/Map");
    ButtonsController::instance->TryToEnableButtons();
    play.Wait(3);
    EXPECT_TRUE(introduction.Find("Pointer")->IsActive());
    play.Tap("HUD/Frame/Dress Up");
    play.Frames(2);
    EXPECT_FALSE(introduction.IsActive());
    EXPECT_FALSE(GameManager::instance->InputShouldBeBlocked());
    // The tap on the map during the introduction must have led nowhere.
    EXPECT_EQ(Here(), "DogRoom");
  });
  // Uses the same saved game: the button is there from the start, and its introduction does not
  // come again.
  Play("DogRoom", [](engine::Driver& play) {
    EXPECT_TRUE(play.Find("HUD/Frame/Dress Up")->IsActive());
    EXPECT_FALSE(play.Find("HUD/Dress Up Introduction")->IsActive());
  });
}

// Little games can bring the level before anybody has hatched.
TEST_F(Hud, TheWardrobeOpensForAnEggAndTheNextIntroductionWaitsOutside) {
  Play("BunnyRoom", [](engine::Driver& play) {
    play.Find("Daily Bonus")->SetActive(false);  // its turn would come first
    RoomContract::setLevel(4);
    ButtonsController::instance->TryToEnableButtons();
    ASSERT_TRUE(play.WaitUntil([&] { return play.Find("HUD/Dress Up Introduction/Pointer")->IsActive(); }, 6));
    play.Wait(0.5f);
    play.Tap("HUD/Frame/Dress Up");
    play.Wait(4);
    EXPECT_TRUE(ActiveBranch::IsDressupBranchActive());
    // The next introduction is due as well, but has to wait until the wardrobe is left. That it
    // appears after Done shows that it was held back and not lost.
    const Object& next = *play.Find("HUD/Decor Introduction/Gift");
    EXPECT_FALSE(next.IsActive());
    play.Tap("Wardrobe/Interface/Frame/Done");
    EXPECT_TRUE(play.WaitUntil([&] { return next.IsActive(); }, 5));
    EXPECT_FALSE(ActiveBranch::IsDressupBranchActive());
  });
}

TEST_F(Hud, IntroductionsWaitForEachOther) {
  Play("CatRoom", [](engine::Driver& play) {
    Object& first = *play.Find("HUD/Dress Up Introduction");
    // The copy gets a target of its own, a way that hides under the map button, and is told which
    // button to unfold for it. Both are then started in the same frame, and only one may show.
    Object& second = Object::Clone(first, first.Parent());
    second.Get<ButtonIntroductionPanel>()->finalUIButton = play.Find("HUD/Frame/Ways/Dogs");
    second.Get<ButtonIntroductionPanel>()->fold = Map(play);
    for (Object* one : {&first, &second}) one->Get<ButtonIntroductionPanel>()->StartIntroductionSequence();
    play.Wait(4);
    EXPECT_TRUE(first.Find("Pointer")->IsActive());
    EXPECT_FALSE(second.Find("Gift")->IsActive());
    // A tap beside the button ends the first introduction as well and makes room for the second.
    play.TapAt({800, 450});  // beside the button
    play.Wait(1);
    EXPECT_FALSE(first.IsActive());
    EXPECT_TRUE(second.Find("Gift")->IsActive());
    // Two seconds longer than the button stays open on its own, so only the introduction can be
    // what keeps it open.
    play.Wait(FoldingButton::STAYS_OPEN + 2);
    EXPECT_TRUE(Map(play).IsOpen()) << "the button that the hand points at has gone back";
    play.Tap("HUD/Frame/Ways/Dogs");
    EXPECT_TRUE(IsIn(play, "DogRoom"));
  });
}
