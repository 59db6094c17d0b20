// Whether any tap holds the game up: taps [PLACE...] [--runs 3] [--limit 8] [--at-once 3]
//
// A player who has everything taps each thing, button and card of a place that answers, and whatever these open. Told is the longest frame
// after each tap beyond the limit, in milliseconds of the main thread: with the pictures that it unpacks, without the card's own work, and
// without what happens behind the curtain between two places. Every run is a process of its own, as most holds come when something is shown
// for the first time; the best of them counts, since a busy machine makes some frames longer. Workers finish between two frames what the
// one before gave them; waiting for them within a frame doesn't count.

#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <map>
#include <set>

#include "engine/base/tasks.h"
#include "engine/engine.h"
#include "engine/input/hit.h"
#include "engine/input/inject.h"
#include "engine/scene/running.h"
#include "game/core/session/game_manager.h"
#include "game/core/view/camera_movement_controller.h"
#include "support/everything.h"
#include "support/session.h"

// These stand before the driver's, which would do the card's work here.
extern "C" {
void glTexStorage2D(unsigned, int, unsigned, int, int) {}
void glTexSubImage2D(unsigned, int, int, int, int, int, unsigned, unsigned, const void*) {}
void glDrawElements(unsigned, int, unsigned, const void*) {}
void glClear(unsigned) {}
}

namespace {

using namespace engine;
using Longest = std::map<std::string, double>;  // after a tap on what: milliseconds

const std::set<std::string> kWaysOut = {"Close", "Home", "Exit", "Back", "Play", "No"};
constexpr int kTapsEach = 2, kMostTaps = 500;

std::string PathOf(const Object& object) { return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.Name(); }

// Who gets the tap.
const Object* WhoAnswers(const Object* touched) {
  for (; touched; touched = touched->Parent())
    for (const auto& component : touched->Components())
      if (component->IsRunning() && (component->Type().hooks & (Component::kPointerDown | Component::kPointerClick))) return touched;
  return nullptr;
}

class Finger {
 public:
  explicit Finger(std::string place) : place_(std::move(place)) {}

  Longest TapEverything() {
    Frames(90);
    for (int taps = 0; taps < kMostTaps; ++taps) {
      if (engine::Scenes::Active().Name() != place_) GoBack();
      if (const auto next = Choose()) Tap(*next);
      else if (!LookFurther()) break;
    }
    return longest_;
  }
  int Things() const { return static_cast<int>(tapped_.size()); }

 private:
  struct Sight {
    std::string name;
    Vec2 at;
    bool isWayOut = false;
  };

  static bool IsCovered() {
    const auto& curtain = *ScenesManagement::instance;
    return curtain.fadeImage->IsActiveInHierarchy() && curtain.maskImage->LocalScale().x < 1;
  }
  static double Now() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
  }
  void Frames(int count) {
    while (count-- > 0) {
      const bool wasCovered = IsCovered();
      const double start = Now();
      MainLoop::Frame();
      if (!wasCovered && !IsCovered()) longest_[now_] = std::max(longest_[now_], Now() - start);
      Tasks::FinishAll();
    }
  }

  void Tap(const Sight& sight) {
    ++tapped_[sight.name];
    now_ = sight.name;
    InjectPointer(0, sight.at, true);
    Frames(4);
    InjectPointer(0, sight.at, false);
    Frames(60);
  }
  void GoBack() {
    now_ = "on the way back";
    ScenesManagement::instance->LoadScene(place_);
    Frames(120);
  }

  void Look(std::vector<Sight>& sights, const Object* touched, Vec2 at) {
    const Object* answering = WhoAnswers(touched);
    if (!answering) return;
    const Object& named = answering->Name() == "Generated Click Bounds" && answering->Parent() ? *answering->Parent() : *answering;
    sights.push_back({PathOf(named), at, kWaysOut.contains(named.Name())});
  }
  std::vector<Sight> LookAround() {
    std::vector<Sight> sights;
    const Vec2 window = Screen::Size();
    const auto isSeen = [&](Vec2 at) { return at.x > 10 && at.y > 10 && at.x < window.x - 10 && at.y < window.y - 10; };
    EachRunning<Graphic>([&](Graphic& one) {
      if (!one.catchesHits || !one.object().Rectangle()) return;
      const auto corners = one.object().Rectangle()->WorldCorners();
      const Vec3 middle = (corners[0] + corners[2]) * 0.5f;
      const auto* canvas = one.object().GetInParents<Canvas>();
      const Vec2 at = canvas && canvas->IsInWorld() ? Vec2(Camera::Main()->WorldToScreen(middle)) : Vec2(middle);
      if (isSeen(at)) Look(sights, HitInterface(at).object, at);
    });
    EachRunning<Collider>([&](Collider& one) {
      if (!Camera::Main()) return;
      const Vec2 at(Camera::Main()->WorldToScreen(one.object().ToWorld(one.center)));
      if (isSeen(at) && !HitInterface(at).object) Look(sights, HitWorld(at).object, at);
    });
    return sights;
  }

  // What is new first; ways out when nothing else is left.
  std::optional<Sight> Choose() {
    std::optional<Sight> best;
    const auto weight = [&](const Sight& one) { return std::pair(tapped_[one.name] + (one.isWayOut ? kTapsEach : 0), one.name); };
    for (const Sight& one : LookAround())
      if (!best || weight(one) < weight(*best)) best = one;
    const bool isNew = best && tapped_[best->name] < kTapsEach;
    if (isNew || (best && GameManager::instance->InputShouldBeBlocked() && !CanScroll())) return best;
    return std::nullopt;
  }

  // Along lists, then along the place; false at its end.
  bool LookFurther() {
    now_ = "a look around";
    if (ScrollView* list = CanScroll()) {
      const float part = scrolled_[PathOf(list->object())] += 0.2f;
      list->SetNormalized({part, 1 - part});
      Frames(20);
      return true;
    }
    auto* view = CameraMovementController::instance.get();
    if (!view || walked_ > 120) return false;
    constexpr float kStep = 8;
    const float before = view->GetCurrentPosition().x;
    if (walked_ == 0) view->SetCameraToLeftSide();
    else view->UpdateHorizontalPosition(before + kStep);
    walked_ += kStep;
    Frames(30);
    return true;
  }
  ScrollView* CanScroll() {
    ScrollView* found = nullptr;
    EachRunning<ScrollView>([&](ScrollView& list) {
      if (scrolled_[PathOf(list.object())] < 1) found = &list;
    });
    return found;
  }

  const std::string place_;
  std::string now_ = "nothing";
  Longest longest_;
  std::map<std::string, int> tapped_;
  std::map<std::string, float> scrolled_;
  float walked_ = 0;
};

void Begin() {
  Log::SetQuiet(true);
  engine::Time::SetWallClock(OrdinaryDay);
}

// One run of one place; what it found goes into a file.
void Measure(const std::string& place, const std::filesystem::path& everything, const std::filesystem::path& result) {
  Begin();
  const TemporaryFolder data("taps-" + place);
  std::filesystem::copy(everything, data, std::filesystem::copy_options::recursive);
  Driver play({.draw = true, .paintAll = true, .scene = place, .seed = 5, .data = data});
  Finger finger(place);
  std::ofstream file(result);
  for (const auto& [thing, milliseconds] : finger.TapEverything()) file << milliseconds << " " << thing << "\n";
}

// The best of all runs, the longest first.
void Tell(const std::string& place, const std::vector<std::filesystem::path>& results, double limit) {
  Longest best;
  for (const auto& result : results) {
    std::ifstream file(result);
    double milliseconds = 0;
    for (std::string thing; file >> milliseconds && std::getline(file.ignore(), thing);) {
      const auto [known, isNew] = best.try_emplace(thing, milliseconds);
      if (!isNew) known->second = std::min(known->second, milliseconds);
    }
  }
  std::multimap<double, std::string, std::greater<>> sorted;
  for (const auto& [thing, milliseconds] : best) sorted.emplace(milliseconds, thing);
  std::printf("%s: %zu things tapped, longest frame %.1f ms\n", place.c_str(), sorted.size(), sorted.empty() ? 0 : sorted.begin()->first);
  for (const auto& [milliseconds, thing] : sorted)
    if (milliseconds > limit) std::printf("  %6.1f ms  %s\n", milliseconds, thing.c_str());
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> places;
  int runs = 3, atOnce = 3, running = 0;
  double limit = 8;
  for (int i = 1; i < count; ++i) {
    const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    if (!name.starts_with("--")) places.push_back(name);
    else if (++i; name == "--runs") runs = std::stoi(value);
    else if (name == "--limit") limit = std::stod(value);
    else if (name == "--at-once") atOnce = std::stoi(value);
  }
  if (places.empty())
    places = {"DogRoom", "CatRoom",     "BunnyRoom",          "MainMap", "Sanctuary", "BubbleShooter",
              "Match2",  "FindBunnies", "FindMissingObjects", "Jumper",  "Runner"};

  const TemporaryFolder everything("taps-everything");
  if (fork() == 0) {
    Begin();
    {
      Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = everything});
      OwnEverything(play);
    }
    _exit(0);
  }
  wait(nullptr);

  const auto resultOf = [&](const std::string& place, int run) { return everything.parent_path() / (place + std::to_string(run)); };
  for (const std::string& place : places)
    for (int run = 0; run < runs; ++run) {
      if (running == atOnce) wait(nullptr), --running;
      if (++running; fork() == 0) Measure(place, everything, resultOf(place, run)), _exit(0);
    }
  while (running-- > 0) wait(nullptr);
  for (const std::string& place : places) {
    std::vector<std::filesystem::path> results;
    for (int run = 0; run < runs; ++run) results.push_back(resultOf(place, run));
    Tell(place, results, limit);
  }
  return 0;
}
