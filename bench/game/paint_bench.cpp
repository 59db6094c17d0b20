// How often each point of the screen is painted, in screens: at most 3.3 in any scene with everything in it, 2.5 in a new game. Of it what
// is clear and what something opaque hides again, and how many calls the graphics card gets. Rooms are counted where they are fullest.
#include <benchmark/benchmark.h>

#include "engine/draw/frame.h"
#include "engine/draw/pack.h"
#include "engine/play/driver.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/pet_data.h"
#include "game/pets/room_pet_behaviour.h"
#include "painted.h"
#include "support/gifts.h"
#include "village.h"

namespace {

using engine::Driver;
using Pet::RoomPetBehaviour;

// An ordinary day: no feast decorates anything.
double InOctober() {
  const auto now = [] { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); };
  // Worked out once, at the first call, as the distance from the real time to that noon. Ten
  // seconds later the result is 12:00:10, and later places go on from there instead of starting at
  // noon again.
  static const double since = now() - engine::DateTime{2025, 10, 8, 12}.Seconds();
  return now() - since;
}

void Enter(Driver& play) {
  // Needed after the driver's start and again after each reload in Furnish and FinishTheVillage.
  play.Wait(3);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
}

void Furnish(Driver& play) {
  // Progress and level are set before the reload, so the scene starts anew with them; gifts are
  // opened on both sides of it.
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
  RoomContract::setLevel(30);
  OpenAllGifts();
  ScenesManagement::instance->ReloadCurrentScene();
  Enter(play);
  OpenAllGifts();
  // Counts across both families: with five pets in the first, three of the second stay active and
  // the others are switched off. Children without a RoomPetBehaviour are neither counted nor
  // changed.
  int pets = 0;
  for (const char* family : {"Pets", "Friends"})
    for (const Ref<Object>& one : engine::Scenes::Active().Find(family)->Children())
      if (one->GetInChildren<RoomPetBehaviour>(true)) one->SetActive(pets++ < 8);
  play.Wait(1);
  RoomPetBehaviour::TestSetToAdult();
  play.Wait(3);
}

void FinishTheVillage(Driver& play) {
  OwnTheVillage();
  ScenesManagement::instance->ReloadCurrentScene();
  Enter(play);
}

// With PAINTED naming a folder, the worst view is left there with a list of the pages that it is painted from.
void Keep(Driver& play, const PaintCounter& counter, const std::string& name) {
  // Without the variable nothing is written, and the measured numbers are the same either way.
  const char* folder = std::getenv("PAINTED");
  if (!folder) return;
  play.Picture(std::string(folder) + "/" + name + ".png");
  // Sorted from the most painted to the least; a multimap, because two pages may have the same
  // size and both need their line.
  std::multimap<double, std::string, std::greater<>> lines;
  const std::filesystem::path shipped = engine::Files::Shipped();
  for (const auto& entry : std::filesystem::recursive_directory_iterator(shipped)) {
    if (entry.path().extension() != ".page") continue;
    // The path below the shipped folder without its ending: "a/b.page" becomes "a/b".
    const std::string page = entry.path().lexically_relative(shipped).replace_extension();
    // Pages are matched by the address of their texture; those that the counter hasn't met are
    // left out of the list.
    const auto found = counter.byTexture.find(engine::LoadPage(page).get());
    if (found == counter.byTexture.end()) continue;
    const Painted& of = found->second;
    lines.emplace(of.all, engine::Format("{0:F2}  clear {1:F2}  hidden {2:F2}  {3}\n", of.all, of.clear, of.hidden, page));
  }
  std::string text;
  for (const auto& [size, line] : lines) text += line;
  engine::Files::Write(std::string(folder) + "/" + name + ".txt", text);
}

// The name is the benchmark's label and also the file name in Keep. Without prepare the scene is
// counted just as Enter leaves it.
struct Place {
  const char* name;
  const char* scene;
  void (*prepare)(Driver& play) = nullptr;
};
constexpr Place kPlaces[] = {{"new game", "DogRoom"},
                             {"village", "MainMap", FinishTheVillage},
                             {"dogs", "DogRoom", Furnish},
                             {"cats", "CatRoom", Furnish},
                             {"bunnies", "BunnyRoom", Furnish},
                             {"garden", "Sanctuary", FinishTheVillage},
                             {"Match2", "Match2"},
                             {"Runner", "Runner"},
                             {"Jumper", "Jumper"},
                             {"BubbleShooter", "BubbleShooter"},
                             {"FindMissingObjects", "FindMissingObjects"},
                             {"FindBunnies", "FindBunnies"}};

void ScreensPainted(benchmark::State& state) {
  const Place& place = kPlaces[state.range(0)];
  state.SetLabel(place.name);
  // The process number keeps two runs at the same time out of each other's saved games.
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("pets-paint-" + std::to_string(getpid())) / "data";
  engine::Log::SetQuiet(true);
  engine::Time::SetWallClock(InOctober);
  Painted worst;
  double sum = 0;
  int views = 0, calls = 0, worstView = 0;
  for (auto _ : state) {
    Driver play({.scene = place.scene, .seed = 5, .data = data});
    Enter(play);
    if (place.prepare) place.prepare(play);
    PaintCounter counter;
    // Null in a scene without this controller, which then gets a single view instead of 20.
    auto* camera = CameraMovementController::instance.get();
    const auto look = [&](int view) {
      // Steps of 5 from the left end, but starting no further left than -40: with initMinX = -60
      // the views ask for -40, -35 and so on up to 55.
      if (camera) camera->UpdateHorizontalPosition(std::max(-40.0f, camera->initMinX) + 5 * static_cast<float>(view));
      play.Frames(2);
      return counter.Count(engine::BeginScreen({{0, 0}, {1, 1}}).state());
    };
    for (int view = 0; view < (camera ? 20 : 1); ++view) {
      const Painted now = look(view);
      // The calls are the highest of any view, whereas clear and hidden come from the view that is
      // painted most.
      sum += now.all, ++views, calls = std::max(calls, now.calls);
      if (now.all > worst.all) worst = now, worstView = view;
    }
    // Goes back to the worst view, so that the picture and the counter show it when Keep reads
    // them. This count is not added to the sum.
    look(worstView);
    Keep(play, counter, place.name);
  }
  // Only after the loop, when the driver that used the folder is gone.
  std::filesystem::remove_all(data.parent_path());
  state.counters["painted"] = worst.all;
  state.counters["clear"] = worst.clear;
  state.counters["hidden"] = worst.hidden;
  state.counters["calls"] = calls;
  state.counters["mean"] = sum / views;
}
// DenseRange includes its end, hence the -1: twelve places give 0 to 11, and a new row is measured
// without a change here. One iteration already goes through all views.
BENCHMARK(ScreensPainted)->DenseRange(0, std::size(kPlaces) - 1)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
