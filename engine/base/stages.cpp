/*
 * Keeps the lists of functions that modules register, and runs them when the loop asks. Joining
 * normally happens while statics are initialised, through AT_STAGE and AT_MOMENT; later StageList
 * walks the lists in order. Everything lives in one Joined object without a lock, and a step must
 * not join the list that is being walked, as growing the vector would invalidate the loop.
 */
#include "engine/base/stages.h"

#include "engine/base/signal.h"
#include "engine/base/stage_list.h"
#include "engine/base/time.h"

namespace engine {
namespace {

struct Step {
  int order;
  void (*run)();
};
struct Joined {
  std::array<std::vector<Step>, static_cast<std::size_t>(Stage::Count)> stages;
  std::array<std::vector<void (*)()>, static_cast<std::size_t>(Moment::Count)> moments;
  std::vector<void (*)(const SDL_Event&)> events;
  std::vector<void (*)()> checks;
  DrawDevice device{};
};
// Created on first use, because static initialisers in other source files may join before this
// file's own statics are set up.
Joined& All() {
  static auto* joined = new Joined;
  return *joined;
}

template <class... Args>
void RunSafely(const char* what, void (*step)(Args...), Args... args) {
  try {
    step(args...);
  } catch (...) {
    LogException(what);
  }
}

// Indexed by Stage, so the names must keep the order of the enum and gain an entry with each new
// stage.
constexpr const char* kStageNames[] = {"stage Input",     "stage MainThread", "stage FirstRuns",  "stage Physics",    "stage Walking",
                                       "stage Skeletons", "stage Frames",     "stage Tweens",     "stage LateFrames", "stage Bones",
                                       "stage Layout",    "stage Draw",       "stage EndOfFrame", "stage Destruction"};

}  // namespace

// upper_bound puts a step behind those of equal order, so equals run in the order they joined:
// with orders 0, 0, 5 a new 0 goes third. Across source files that order depends on static
// initialisation, so steps that rely on each other need different orders.
bool JoinStage(Stage stage, int order, void (*step)()) {
  auto& steps = All().stages[static_cast<std::size_t>(stage)];
  steps.insert(std::upper_bound(steps.begin(), steps.end(), order, [](int o, const Step& s) { return o < s.order; }), {order, step});
  return true;
}
// lower_bound puts the step ahead of all others of order 0 but behind negative ones: with orders
// -1, 0, 0 it goes second. Of two steps that join this way, the later one runs first.
bool StageList::JoinFirst(Stage stage, void (*step)()) {
  auto& steps = All().stages[static_cast<std::size_t>(stage)];
  steps.insert(std::lower_bound(steps.begin(), steps.end(), 0, [](const Step& s, int o) { return s.order < o; }), {0, step});
  return true;
}
bool JoinMoment(Moment moment, void (*step)()) {
  All().moments[static_cast<std::size_t>(moment)].push_back(step);
  return true;
}
bool JoinEvents(void (*take)(const SDL_Event&)) {
  All().events.push_back(take);
  return true;
}
bool JoinContentCheck(void (*check)()) {
  All().checks.push_back(check);
  return true;
}
void OfferDrawDevice(const DrawDevice& device) { All().device = device; }

void StageList::Run(Stage stage) {
  for (const Step& step : All().stages[static_cast<std::size_t>(stage)]) RunSafely(kStageNames[static_cast<std::size_t>(stage)], step.run);
}
void StageList::Run(Moment moment) {
  for (auto* step : All().moments[static_cast<std::size_t>(moment)]) RunSafely("start or end of the program", step);
}
void StageList::Tell(const SDL_Event& event) {
  // The type is spelled out because deduction would get const SDL_Event& from the function but
  // SDL_Event from the argument, and fail.
  for (auto* take : All().events) RunSafely<const SDL_Event&>("window event", take, event);
}
void StageList::RunContentChecks() {
  for (auto* check : All().checks) RunSafely("content check", check);
}
const DrawDevice& StageList::Device() { return All().device; }

const ProgramOptions& Options() { return StageList::options; }
float PhysicsPart() { return static_cast<float>(StageList::untilPhysics / Time::kPhysicsStep); }

}  // namespace engine
