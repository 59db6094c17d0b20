// The hatching machine: vegetables become eggs, eggs become friends, whatever the player does in between.

#include "engine/play/driver.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/companions/companion_breeds.h"
#include "game/sanctuary/garden/room_modules.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/hatching/basket.h"
#include "game/sanctuary/hatching/companion_hatching.h"
#include "game/sanctuary/hatching/recipe_button.h"
#include "support/session.h"

using Sanctuary::Basket;
using Sanctuary::CompanionHatching;

namespace {

// Plays the Sanctuary scene by taps and waits, and checks after the steps what the plant store,
// the baskets and the machine hold. A test builds one Garden inside a Session, puts vegetables
// straight into the store, picks a recipe card, waits for the egg and taps it until it opens.
// Store() and Machine() reach the running scene through static instances, so they may be used only
// while a Garden is alive. Some tests load the scene again in the middle of a sequence, and what
// they then find must have outlived the old scene's objects.
struct Garden {
  // The game starts paused behind the start screen, so the constructor taps Play and goes on until
  // the pause is over. PETS_FILM turns drawing on by merely being set, even to nothing, since only
  // a null pointer counts as no.
  explicit Garden(const std::filesystem::path& data)
      : play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "Sanctuary", .seed = 5, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3);
    play.Wait(0.5f);
  }
  static SanctuaryDataController& Store() { return *SanctuaryDataController::instance; }
  static CompanionHatching& Machine() { return *CompanionHatching::instance; }
  // Baskets count from 1, as their objects do in the scene. The lookup is done anew at each call,
  // so it also finds the right basket after ComeBack has loaded the scene again.
  Basket& BasketOf(int number) { return *play.Find("Machine/Stage/" + std::to_string(number) + "/Nest/Egg")->Get<Basket>(); }

  // A negative amount takes plants away, as the test of leaving does to clear its leftovers.
  void Harvest(PlantEnum plant, int amount) { Store().AddRemovePlants(plant, amount); }
  void LookAtMachine() {
    CameraMovementController::instance->UpdateHorizontalPosition(play.Find("Machine")->Position().x);
    play.Frames(3);
  }
  // The cards are named after the skin of their breed, so one string leads to the card, to the
  // recipe table and to the egg's skin. The panel gets 0.8 to open before the card is tapped.
  void Choose(CompanionBreed breed) {
    play.Tap("HUD/Frame/Recipes");
    play.Wait(0.8f);
    play.Tap("Recipes/Panel/Cards/" + Companion::SkinOf(breed));
    play.Frames(2);
  }
  // The egg alone is not enough: the sequence has to be over too, so that the next recipe can be
  // chosen right after this returns true.
  bool GetsEgg(Basket& basket) {
    return play.WaitUntil([&] { return basket.HasEgg() && !Machine().IsPlayingSequence(); }, 25);
  }
  void TapEgg(Basket& basket, int times) {
    for (int i = 0; i < times; ++i) {
      // The aim is half a unit above the basket's origin, in its own space, and is worked out
      // again for each tap. It goes through the main camera, so the basket has to be in view: call
      // LookAtMachine first.
      play.TapAt(Vec2(Camera::Main()->WorldToScreen(basket.object().ToWorld({0, 0.5f, 0}))));
      play.Wait(0.2f);
    }
  }
  void ComeBack() {
    // Loading the scene in which one already is stands for leaving and coming back.
    ScenesManagement::instance->LoadScene(Scenes::Sanctuary, false);
    play.Wait(1);
  }
  engine::Driver play;
};

class Hatching : public testing::Test {
 protected:
  // Google Test makes a new fixture for each test, and with it a new folder for the saved game.
  const TemporaryFolder data{"hatching"};
};

}  // namespace

TEST_F(Hatching, EveryRecipeBecomesAFriend) {
  Session([&] {
    Garden garden(data);
    garden.LookAtMachine();
    // The breeds are reached by number, from 1 to 21. Basket 1 serves them all, because each egg
    // is hatched before the next recipe is chosen.
    for (int one = 1; one <= 21; ++one) {
      const auto breed = static_cast<CompanionBreed>(one);
      SCOPED_TRACE(EnumName(breed));
      const auto recipe = engine::Table<RecipeInfoSO>(Companion::SkinOf(breed));
      ASSERT_TRUE(recipe);
      // Exactly the price is harvested, so the zero checked below means that all of it was taken.
      garden.Harvest(recipe->ResourcesNeeded.plantName, recipe->ResourcesNeeded.plantsAmount);
      garden.Choose(breed);
      ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(1)));
      EXPECT_EQ(garden.Store().GetPlantsAmount(recipe->ResourcesNeeded.plantName), 0);
      EXPECT_EQ(garden.BasketOf(1).object().GetInChildren<Egg>()->animController->GetSkeletonAnimation()->Pose().SkinName(),
                Companion::SkinOf(breed));
      // Four taps must leave the friend locked and the fifth must free it, which pins the count
      // from both sides.
      garden.TapEgg(garden.BasketOf(1), 4);
      EXPECT_FALSE(garden.Store().IsCompanionUnlocked(breed));
      garden.TapEgg(garden.BasketOf(1), 1);
      EXPECT_TRUE(garden.Store().IsCompanionUnlocked(breed));
      // The next recipe has to wait until the hatching is over, not only until the friend is
      // unlocked.
      ASSERT_TRUE(garden.play.WaitUntil([] { return !Basket::IsHatching(); }, 10));
    }
  });
}

TEST_F(Hatching, WhoeverLeavesFindsEverythingOnceWhenBack) {
  Session([&] {
    Garden garden(data);
    // Cooking, drawing in, painting, grabbing, carrying, closing.
    int chosen = 0;
    // Each moment is used twice: in full to leave while the egg is being made, and halved to leave
    // while it hatches, so 9.0 becomes 4.5 there.
    for (const float moment : {0.1f, 1.6f, 3.0f, 5.5f, 7.5f, 9.0f}) {
      SCOPED_TRACE(moment);
      // For chosen from 0 to 5 this gives the breeds 1, 4, 7, 2, 5 and 8. They must differ, since
      // a friend unlocked in an earlier round would satisfy the check at the end of this one.
      const auto breed = static_cast<CompanionBreed>(1 + 3 * (chosen % 3) + chosen / 3);
      ++chosen;
      const auto recipe = engine::Table<RecipeInfoSO>(Companion::SkinOf(breed));
      const PlantEnum plant = recipe->ResourcesNeeded.plantName;
      garden.LookAtMachine();
      // Two plants more than the price: exactly 2 left after coming back shows that the price was
      // neither taken twice nor given back.
      garden.Harvest(plant, recipe->ResourcesNeeded.plantsAmount + 2);
      garden.Choose(breed);
      EXPECT_TRUE(garden.Machine().IsPlayingSequence());
      garden.play.Wait(moment);
      garden.ComeBack();
      EXPECT_EQ(garden.Store().GetPlantsAmount(plant), 2);
      EXPECT_FALSE(garden.Machine().IsPlayingSequence());
      // The interrupted sequence must have laid its egg, and only in the first basket. An egg in
      // the second would mean that it was carried out twice.
      ASSERT_TRUE(garden.BasketOf(1).HasEgg());
      EXPECT_FALSE(garden.BasketOf(2).HasEgg());
      // Clears the two spare plants, so that the next round can again expect exactly 2.
      garden.Harvest(plant, -2);

      garden.LookAtMachine();
      garden.TapEgg(garden.BasketOf(1), 5);
      garden.play.Tap("HUD/Frame/Seeds");
      EXPECT_FALSE(garden.play.Find("Seed Shop/Panel")->IsActive()) << "it would take the view away";
      garden.play.Wait(moment / 2);
      garden.ComeBack();
      EXPECT_TRUE(garden.Store().IsCompanionUnlocked(breed));
      EXPECT_FALSE(garden.BasketOf(1).HasEgg());
      // Both of these are asked of the class and not of an object in the scene, so a value left
      // over from the interrupted hatching would lock the new scene.
      EXPECT_FALSE(Basket::IsHatching());
      EXPECT_TRUE(CameraMovementController::CanMove());
    }
  });
}

TEST_F(Hatching, QuickFingersPayOnceAndFullBasketsRefuse) {
  Session([&] {
    Garden garden(data);
    garden.LookAtMachine();
    garden.Choose(CompanionBreed::Frog1);  // without a radish
    EXPECT_FALSE(garden.Machine().IsPlayingSequence());
    EXPECT_TRUE(garden.play.Find("Recipes/Panel")->IsActive());
    garden.play.Tap("Recipes/Panel/Close");
    garden.play.Wait(0.8f);

    garden.Harvest(PlantEnum::Radish, 30);
    garden.play.Tap("HUD/Frame/Recipes");
    garden.play.Wait(0.8f);
    auto& buttons = garden.Machine().recipeButtons;
    // The calls follow each other with no frame between them, so the first one has to shut out the
    // others at once. Of 30 radishes 29 remain: one recipe was paid, at a price of 1.
    buttons[0]->SetRecipe();
    buttons[0]->SetRecipe();
    buttons[7]->SetRecipe();  // another frog, in the same moment
    EXPECT_EQ(garden.Store().GetPlantsAmount(PlantEnum::Radish), 29);
    ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(1)));
    garden.Choose(CompanionBreed::Frog2);
    ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(2)));
    garden.Choose(CompanionBreed::Frog3);
    ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(3)));
    // The second and third frog cost 9 together, from 29 down to 20.
    EXPECT_EQ(garden.Store().GetPlantsAmount(PlantEnum::Radish), 20);

    // Called directly, because a tap on a grey button would not show whether the method itself
    // refuses when all three baskets are full.
    garden.Machine().OpenRecipePanel();
    EXPECT_FALSE(garden.play.Find("Recipes/Panel")->IsActive());
    EXPECT_FALSE(garden.Machine().recipePanelButton->interactable);
  });
}

// From the first look until the newborn has flown to the wardrobe: what looks alive opens when it is tapped.
TEST_F(Hatching, ItsButtonsAreGreyWheneverTheyWouldNotAnswer) {
  Session([&] {
    Garden garden(data);
    garden.Harvest(PlantEnum::Radish, 30);
    int opened = 0, locked = 0;
    // Taps both buttons whatever they look like, and asks that the panel opens exactly if the
    // button was interactable before the tap. An opened panel is closed again, or it would be in
    // the way of the next tap.
    const auto tryAll = [&] {
      for (const auto& [button, panel, close] : {std::tuple{"HUD/Frame/Recipes", "Recipes/Panel", "Recipes/Panel/Close"},
                                                 std::tuple{"HUD/Frame/Seeds", "Seed Shop/Panel", "Seed Shop/Panel/Close"}}) {
        const bool looksAlive = garden.play.Find(button)->Get<engine::Button>()->interactable;
        garden.play.Tap(button);
        garden.play.Wait(0.3f);
        EXPECT_EQ(garden.play.Find(panel)->IsActive(), looksAlive) << button;
        ++(looksAlive ? opened : locked);
        if (looksAlive) garden.play.Tap(close), garden.play.Wait(0.6f);
      }
    };
    // A live arrow has to change the current module by the time its tap returns, and a grey one
    // must leave it as it was.
    const auto tryArrows = [&](bool answers) {
      for (const char* arrow : {"HUD/Frame/Previous", "HUD/Frame/Next"}) {
        EXPECT_EQ(garden.play.Find(arrow)->Get<engine::Button>()->interactable, answers) << arrow;
        const auto* before = Sanctuary::RoomModules::instance->CurrentModule();
        garden.play.Tap(arrow);
        EXPECT_EQ(Sanctuary::RoomModules::instance->CurrentModule() != before, answers) << arrow;
        if (answers) garden.play.Wait(0.7f);
      }
    };
    tryAll();
    garden.Choose(CompanionBreed::Frog1);
    while (garden.Machine().IsPlayingSequence()) tryAll();
    tryAll();
    // One pass adds at most 2, so more than 3 takes at least two passes with both buttons grey.
    // Without this the loop might have ended before it tested anything.
    EXPECT_GT(locked, 3) << "the egg was made at once";
    garden.Choose(CompanionBreed::Frog2);
    ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(2)));
    // The first egg still lies in basket 1, so the second went to basket 2. Its hand must show,
    // vanish while the other egg hatches, and come back afterwards.
    const Object& hand = *garden.BasketOf(2).hatchHintHand;
    const auto points = [&] { return hand.IsActive(); };
    EXPECT_TRUE(garden.play.WaitUntil(points, 10));
    locked = 0;
    garden.LookAtMachine();
    garden.TapEgg(garden.BasketOf(1), 5);
    EXPECT_FALSE(points()) << "to an egg that doesn't answer now";
    tryArrows(false);
    while (Basket::IsHatching()) tryAll();
    EXPECT_GT(locked, 3) << "the egg hatched at once";
    // Counting starts again, so that 2 means that both buttons answer once the newborn is gone.
    opened = 0;
    tryAll();
    EXPECT_EQ(opened, 2);
    tryArrows(true);
    EXPECT_TRUE(garden.play.WaitUntil(points, 10));
  });
}

// A child sees where its vegetables go, and why there is no room for more.
TEST_F(Hatching, IsSeenFromWhereverAnEggIsChosen) {
  Session([&] {
    Garden garden(data);
    garden.Harvest(PlantEnum::Radish, 30);
    const auto distance = [&] {
      return std::abs(garden.play.Find("Machine")->Position().x - CameraMovementController::instance->GetCurrentPosition().x);
    };
    int basket = 0;
    for (const CompanionBreed breed : {CompanionBreed::Frog1, CompanionBreed::Frog2, CompanionBreed::Frog3}) {
      // An even count goes to the previous module and an odd one to the next. If that ends at the
      // wardrobe, one more step leads on.
      garden.play.Tap(basket % 2 ? "HUD/Frame/Next" : "HUD/Frame/Previous");  // the yard, then the beds again
      garden.play.Wait(1);
      if (garden.play.Find("Wardrobe/Interface/Frame")->IsActive()) garden.play.Tap("HUD/Frame/Next"), garden.play.Wait(1);
      // The view has to be far away first, or being near after the choice would prove nothing.
      EXPECT_GT(distance(), 8);
      garden.Choose(breed);
      garden.play.Wait(0.5f);
      EXPECT_LT(distance(), 1);
      // The counter is raised here, so it names baskets 1, 2 and 3 and also sets the direction of
      // the next round.
      ASSERT_TRUE(garden.GetsEgg(garden.BasketOf(++basket)));
    }
    CameraMovementController::instance->UpdateHorizontalPosition(garden.play.Find("Beds")->Position().x);
    garden.play.Wait(0.5f);
    garden.play.Tap("HUD/Frame/Tray");
    garden.play.Wait(0.5f);
    EXPECT_LT(distance(), 1) << "the baskets are full";
    EXPECT_FALSE(garden.play.Find("Seed Shop/Panel")->IsActive());
  });
}
