// What a place's pictures take on the graphics card when everything is there and all of it has been seen: every pet, every present
// unwrapped, the place from end to end, each panel and drawer. Aim: 100 MB, on a screen of 1920 x 1080. PAGES=20 lists the largest.
#include <benchmark/benchmark.h>

#include <iostream>

#include "engine/draw/pack.h"
#include "engine/draw/texture.h"
#include "game.h"
#include "game/core/club_gate.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/gift_item.h"
#include "game/economy/shop_controller.h"
#include "game/pets/pet_data.h"
#include "game/sanctuary/garden/sanctuary_data.h"

namespace {

using engine::Object;

// The most there ever was, and of what.
double most = 0;
std::vector<std::pair<double, std::string>> largest;

// The default argument is evaluated at each call, so Megabytes() tells what is in use at that
// moment. A megabyte is a million bytes here.
double Megabytes(std::size_t bytes = engine::Texture::BytesInUse()) { return static_cast<double>(bytes) / 1e6; }

// The list of pages is replaced only together with a new maximum, so it belongs to the moment when
// most memory was in use, not to the end of the run.
void Measure() {
  if (Megabytes() <= most) return;
  most = Megabytes(), largest.clear();
  for (const auto& [name, page] : engine::HeldPages()) largest.emplace_back(Megabytes(page->Bytes()), name);
}
// Counts 60 frames to a second, so 0.5 gives 30. Measuring after each of them also catches a peak
// that is gone again before the next step.
void Play(float seconds) {
  for (int i = 0; i < static_cast<int>(seconds * 60); ++i) engine::MainLoop::Frame(), Measure();
}

// Writes the progress of a finished game. It needs a running main loop, as it uses the player that
// this has set up; the place is entered again afterwards.
void OwnEverything() {
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
  SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 5);
  for (const char* shown : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
    SavedStats::SetStat(shown, 1);
  for (const auto& [value, breed] : engine::EnumEntries<PetTypes::Breed>()) {
    DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
    for (const char* done : {Stats::PREVIOUSLY_HATCHED, Stats::HATCH_CONFIRMED, Stats::ADULT_TRANSITION_CONFIRMED})
      SavedStats::SetStat(breed + "_" + done, 1);
  }
  for (const auto& [value, name] : engine::EnumEntries<MapObjectEnum>()) {
    PlayerController::player->AddPurchasedItem(name);
    PlayerController::player->UnlockObject(static_cast<MapObjectEnum>(value), 0);
    PlayerController::player->SetMapObjectToBuilt(static_cast<MapObjectEnum>(value));
  }
  // These three are there only in some places, hence the tests.
  if (SanctuaryDataController::instance) SanctuaryDataController::instance->UnlockAllCompanions();
  if (ShopController::instance) ShopController::instance->UnlockAllClothes();
  if (RoomContract::setLevel) RoomContract::setLevel(10);
}

// Puts the daily bonus away if there is one, so that it doesn't lie over the place; OpenPanels
// brings it back.
void Enter(const std::string& scene) {
  ScenesManagement::instance->LoadScene(ScenesManagement::GetActiveSceneByName(scene), false);
  if (Object* bonus = engine::Scenes::Active().Find("Daily Bonus")) bonus->SetActive(false);
  Play(0.5f);
}
// Each gift is switched on before it is unboxed. The data are saved at once because the place is
// loaded anew right after this.
void Unwrap() {
  for (GiftItem* gift : engine::Scenes::Active().GetAll<GiftItem>(true)) gift->object().SetActive(true), gift->Unbox(false);
  DataHandler::instance->SaveAllData();
}

// Does nothing unless PICTURES names a folder. The number goes on through all places of a run, so
// no two pictures share a name and they sort in the order they were taken.
void Save(const char* where) {
  static int count = 0;
  if (const char* folder = std::getenv("PICTURES"))
    engine::MainLoop::SavePicture(engine::Format("{0}/{1} {2:000} {3}.png", folder, engine::Scenes::Active().Name(), count++, where));
}

void LookAlong() {
  auto* view = CameraMovementController::instance.get();
  if (!view) return;
  view->SetCameraToLeftSide();
  for (int step = 0; step < 12; ++step) {  // 96 units: no place is wider
    // Plays before it moves, so the left end is seen too. The twelve stops lie 0 to 88 units from
    // there, unless the view itself stops earlier.
    Play(0.3f);
    Save("seen");
    // Steps from where the view really is, not from a sum kept here.
    view->UpdateHorizontalPosition(view->GetCurrentPosition().x + 8);
  }
}

void OpenPanels() {
  if (!PanelsController::instance) return;
  if (Object* bonus = engine::Scenes::Active().Find("Daily Bonus")) bonus->SetActive(true);
  // Goes through a copy, so the loop holds even if the controller's own list changes while a panel
  // is open.
  for (const engine::Ref<Object>& panel : std::vector(PanelsController::instance->panels)) {
    if (!panel) continue;
    panel->SetActive(true);
    Play(0.7f);
    Save(panel ? panel->Parent()->Name().c_str() : "");
    // Asked again, since the panel may have gone during the frames played above.
    if (panel) panel->SetActive(false);
  }
}

void PressButtons() {
  for (const char* name : {"HUD/Frame/Looks/Confetti", "HUD/Frame/Looks/Decor", "HUD/Frame/Dress Up", "HUD/Frame/Wardrobe"}) {
    Object* button = engine::Scenes::Active().Find(name);
    // A place without this button is no error; the next name is tried.
    if (!button || !button->Get<engine::Button>()) continue;
    button->Get<engine::Button>()->Click();
    Play(1.5f);
    Save(button->Name().c_str());
  }
}

void List(std::size_t count) {
  // Pairs compare by their first part, so the largest pages come first and names decide only
  // between equals.
  std::ranges::sort(largest, std::greater());
  for (const auto& [megabytes, name] : largest | std::views::take(count))
    if (megabytes > 0) std::cout << engine::Format("{0:00.00}", megabytes) << " MB  " << name << "\n";
}

void EverythingSeen(benchmark::State& state, const char* scene) {
  engine::Log::SetQuiet(true);
  // Static, so that the clock's lambda can read it without a capture.
  static double day = 0;  // an ordinary one in May, or shortly before Christmas
  day = state.range(0) ? 1797757200 : 1778659200;
  engine::Time::SetWallClock([] { return day + engine::Time::Unscaled(); });
  for (auto _ : state) {
    const std::filesystem::path data = std::filesystem::temp_directory_path() / "pets-pictures-bench";
    engine::MainLoop::Start({.headless = true, .paintAll = true, .scene = scene, .seed = 5, .data = data});
    Play(0.5f);
    ClubGate::onPlayButtonClicked();
    Play(0.2f);
    OwnEverything();
    Enter(scene);
    Unwrap();
    // Forgets the peak of the preparations. The place is then entered a second time, now with
    // everything owned and unwrapped, and only this is told.
    most = 0;
    Enter(scene);
    state.counters["entered"] = most;
    LookAlong();
    // The maximum is not set back between the steps, so the three counters can only grow: entered,
    // seen, most.
    state.counters["seen"] = most;
    OpenPanels();
    PressButtons();
    state.counters["most"] = most;
    if (const char* pages = std::getenv("PAGES")) List(std::stoul(pages));
    // The loop stops before its data folder is removed, and the next place starts with an empty
    // one.
    engine::MainLoop::Stop();
    std::filesystem::remove_all(data);
  }
}
// Runs once per day chosen: 0 is the ordinary one. The name serves both as the benchmark's label
// and, as a string, as the scene to load.
#define PLACE(scene) BENCHMARK_CAPTURE(EverythingSeen, scene, #scene)->ArgName("Christmas")->Arg(0)->Iterations(1)->Unit(benchmark::kSecond)
PLACE(DogRoom);
PLACE(CatRoom);
PLACE(BunnyRoom);
// The map is also measured shortly before Christmas, as a second benchmark with argument 1.
PLACE(MainMap)->Arg(1);
PLACE(Sanctuary);
PLACE(Match2);
PLACE(FindBunnies);
PLACE(FindMissingObjects);
PLACE(BubbleShooter);
PLACE(Runner);
PLACE(Jumper);

}  // namespace
