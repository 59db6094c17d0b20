// A play that watches itself: whatever shows on the screen answers the finger there. In all places, early in the game and when everything
// is there, with each panel open, in windows of all shapes.

#include "engine/draw/window.h"
#include "game/core/panels/folding_button.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/economy/shop_controller.h"
#include "game/pets/pet_data.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/world/map/map_manager.h"
#include "support/gifts.h"
#include "support/session.h"
#include "support/watcher.h"

namespace {

struct Shape {
  const char* name;
  int width;  // of 1080 in height
};
constexpr Shape kShapes[] = {{"16:9", 1920}, {"4:3", 1440}, {"3:2", 1620}, {"16:10", 1728}, {"22:9", 2640}};

class Watched : public testing::TestWithParam<const char*> {
 protected:
  const TemporaryFolder data{"watched"};

  static std::string Here() { return engine::Scenes::Active().Name(); }

  static void Enter(engine::Driver& play, Scenes place) {
    ScenesManagement::instance->LoadScene(place, false);
    ASSERT_TRUE(play.WaitUntil([&] { return ScenesManagement::IsActiveScene(place) && !ScenesManagement::instance->IsFading(); }, 10));
    play.Wait(2);
  }
  static void UnlockAll() {
    for (int i = 0; i < 12; ++i) {
      const std::string breed = EnumName(static_cast<PetTypes::Breed>(i));
      SavedStats::SetStat(breed + "_" + Stats::PREVIOUSLY_HATCHED, 1);
      SavedStats::SetStat(breed + "_" + Stats::HATCH_CONFIRMED, 1);
      if (!DataManager::LoadData<PetData>(PetTypes::RecordKey(breed))) DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
    }
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
    SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 5);
    for (MapObjectEnum one : {MapObjectEnum::CatsRoom, MapObjectEnum::BunniesRoom, MapObjectEnum::TreeSlide, MapObjectEnum::Seesaw, MapObjectEnum::FerrisWheel}) {
      PlayerController::player->AddPurchasedItem(EnumName(one));
      PlayerController::player->UnlockObject(one, 0);
      PlayerController::player->SetMapObjectToBuilt(one);
    }
    PlayerController::instance->PerformMoneyAddition(5000);
    if (SanctuaryDataController::instance) SanctuaryDataController::instance->UnlockAllCompanions();
    if (ShopController::instance) ShopController::instance->UnlockAllClothes();
    if (RoomContract::setLevel) RoomContract::setLevel(10);
  }
  static void ShowAll() {
    OpenAllGifts();
    if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
  }
  static void Look(engine::Driver& play, const std::string& where, const Object* drawer = nullptr) {
    Watcher watcher(drawer);
    watcher.LookAround(play);
    for (const std::string& line : watcher.Told()) std::cout << "TOLD " << Here() << " " << where << ": " << line << "\n";
    std::cout << "TOLD " << where << ": " << watcher.Looks() << " looks, " << watcher.Things() << " things\n";
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(engine::Format("{0}/{1} {2}.png", film, Here(), where));
  }
  static void LookAtPanels(engine::Driver& play, const std::string& when) {
    std::vector<Ref<Object>> panels = PanelsController::instance->panels;
    if (const Object* screens = play.Find("End Screens"))
      for (const auto& one : screens->Children()) panels.push_back(one);
    for (const Ref<Object>& panel : panels) {
      if (!panel || panel->IsActive()) continue;
      panel->SetActive(true);
      play.Wait(3);
      if (panel && panel->IsActiveInHierarchy()) Look(play, when + " " + panel->Parent()->Name() + " " + panel->Name());
      if (panel) panel->SetActive(false);
      play.Wait(0.5f);
    }
  }
  // What a button leads to, in a place that is entered anew for it.
  static void LookBehindButtons(engine::Driver& play, const std::string& when) {
    for (auto* fold : engine::Scenes::Active().GetAll<FoldingButton>()) fold->HoldOpen(true);
    play.Wait(1);
    Look(play, when + " unfolded", play.Find("HUD"));
    for (const char* name : {"HUD/Frame/Looks/Confetti", "HUD/Frame/Looks/Decor", "HUD/Frame/Dress Up", "HUD/Frame/Wardrobe"}) {
      Enter(play, ScenesManagement::GetCurrentScene());
      OpenAllGifts();
      const Object* button = play.Find(name);
      if (!button || !button->IsActive() || !button->Get<Button>()) continue;
      for (auto* fold : engine::Scenes::Active().GetAll<FoldingButton>()) fold->HoldOpen(true);
      play.Wait(1);
      button->Get<Button>()->Click();
      play.Wait(3);
      Look(play, when + " " + button->Name(), button->Name() == "Confetti" ? play.Find("Confetti/Drawer") : nullptr);
    }
  }
};

TEST_P(Watched, Answers) {
  Session([&] {
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = GetParam(), .seed = 5, .data = data});
    play.Wait(1.6f);
    if (play.Find("Club/Frame/Bar/PlayButton")) play.Tap("Club/Frame/Bar/PlayButton");
    play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3);
    const Scenes place = ScenesManagement::GetCurrentScene();
    for (const bool unlocked : {false, true}) {
      for (const Shape& shape : kShapes) {
        if (const char* only = std::getenv("SHAPE"); only && shape.name != std::string(only)) continue;
        engine::Window::Resize(shape.width, 1080);
        play.Wait(1);
        if (unlocked) UnlockAll();
        Enter(play, place);
        if (unlocked) ShowAll(), play.Wait(2);
        const std::string when = std::string(shape.name) + (unlocked ? " all" : " early");
        Look(play, when);
        LookAtPanels(play, when);
        if (unlocked) LookBehindButtons(play, when);
      }
    }
  });
}
INSTANTIATE_TEST_SUITE_P(, Watched, testing::Values("DogRoom", "CatRoom", "BunnyRoom", "MainMap", "Sanctuary", "BubbleShooter", "FindBunnies", "FindMissingObjects", "Jumper", "Match2", "Runner"),
                         [](const auto& scene) { return std::string(scene.param); });

}  // namespace
