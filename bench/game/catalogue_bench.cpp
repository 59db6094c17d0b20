// The club's catalogue of games, alone. Aims: its page within 150 ms and its pictures within 400 ms of a tap; at most 40 MB for them, which
// are given back when it closes; scrolling takes at most 1 ms a frame beside the drawing.
#include <benchmark/benchmark.h>

#include <thread>

#include "engine/draw/texture.h"
#include "game.h"
#include "kit/club/games/games_tab.h"
#include "kit/club/subscription_root.h"

namespace {

using namespace Quillon::Subscription;
namespace fs = std::filesystem;

class Catalogue {
 public:
  explicit Catalogue(bool draw) {
    engine::Log::SetQuiet(true);
    fs::remove_all(folder);
    fs::create_directories(folder / "content");
    for (const auto& entry : fs::directory_iterator(engine::Files::Built()))
      if (entry.path().filename() != "scenes") fs::create_symlink(entry.path(), folder / "content" / entry.path().filename());
    engine::Files::Write(folder / "content/scenes/club.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
        { "name": "Tools", "components": { "QuillTools": {} } }, { "name": "Club", "components": { "SubscriptionDataConfig": {} } } ] })");
    engine::MainLoop::Start({.headless = true,
                             .draw = draw,
                             .scene = "club",
                             .data = folder / "data",
                             .content = folder / "content",
                             .width = 1920,
                             .height = 1080});
    Until([] { return SubscriptionRoot::TabReady(ContentTabType::Games); });
    SubscriptionRoot::Open(ContentTabType::None, SubscriptionButtonPlacement::none, "bench");  // whoever taps a tab has seen the bar
    for (int i = 0; i < 60; ++i) engine::MainLoop::Frame();
    std::this_thread::sleep_for(std::chrono::seconds(1));  // a software driver is still painting
  }
  ~Catalogue() {
    engine::MainLoop::Stop();
    fs::remove_all(folder);
  }
  static void Until(const std::function<bool()>& condition) {
    while (!condition()) engine::MainLoop::Frame();
  }
  static UI::GamesTab* Tab() { return engine::Scenes::Persistent().Get<UI::GamesTab>(); }
  // Milliseconds until the page is there, and until it is filled.
  static std::pair<double, double> Open() {
    const auto start = std::chrono::steady_clock::now();
    const auto passed = [&] { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count(); };
    SubscriptionRoot::Open(ContentTabType::Games, SubscriptionButtonPlacement::none, "bench");
    Until([] { return Tab() != nullptr; });
    engine::MainLoop::Frame();
    const double page = passed();
    Until([] { return Tab()->mainView->topGamesGroup->Views().Count() > 0; });
    engine::MainLoop::Frame();
    return {page, passed()};
  }
  static void Close() {
    SubscriptionRoot::Close();
    for (int i = 0; i < 40; ++i) engine::MainLoop::Frame();
  }

 private:
  const fs::path folder = fs::temp_directory_path() / "pets-catalogue-bench";
};

double Megabytes() { return static_cast<double>(engine::Texture::BytesInUse()) / (1 << 20); }

void OpeningTheCatalogue(benchmark::State& state) {
  const Catalogue catalogue(true);
  const auto [firstPage, firstPictures] = Catalogue::Open();
  Catalogue::Close();
  const double closed = Megabytes();
  double page = 0, pictures = 0, open = 0;
  for (auto _ : state) {
    const auto times = Catalogue::Open();
    page = std::max(page, times.first), pictures = std::max(pictures, times.second);
    open = Megabytes();
    Catalogue::Close();
  }
  state.counters["first page, ms"] = firstPage;
  state.counters["first pictures, ms"] = firstPictures;
  state.counters["slowest page, ms"] = page;
  state.counters["slowest pictures, ms"] = pictures;
  state.counters["pictures, MB"] = open - closed;
  state.counters["left behind, MB"] = Megabytes() - closed;
}
BENCHMARK(OpeningTheCatalogue)->Unit(benchmark::kMillisecond)->Iterations(50);

// The argument: 0 = it rests, 1 = it is scrolled up and down, 2 = and painted, by whatever this machine has for that.
void ScrollingTheCatalogue(benchmark::State& state) {
  const Catalogue catalogue(state.range(0) == 2);
  Catalogue::Open();
  for (int i = 0; i < 120; ++i) engine::MainLoop::Frame();
  engine::Rectangle& content = *Catalogue::Tab()->mainView->rootScrollRect->content->Rectangle();
  int frame = 0;
  for (auto _ : state) {
    if (state.range(0)) content.SetPosition({0, 600 - 600 * std::cos(static_cast<float>(++frame) * 0.02f)});
    engine::MainLoop::Frame();
  }
}
BENCHMARK(ScrollingTheCatalogue)->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
