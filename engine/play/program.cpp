/*
 * Starts the engine, drives its frames and tears it down. Run claims the save folder, or hands its
 * link to the game that holds it, and then goes through Start, Frame and Stop. A frame gets its
 * length from NextStep, reads the system's events and runs the stages in the order of their enum,
 * with the engine's own work joined to them below. Events, signals and the quit plug only set
 * wantsToEnd; Frame answers it by returning false, so the teardown happens outside the stages.
 */
#include "engine/play/program.h"

#include <SDL2/SDL.h>
#include <csignal>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/links.h"
#include "engine/base/log.h"
#include "engine/base/plugs.h"
#include "engine/base/random.h"
#include "engine/base/stage_list.h"
#include "engine/base/tasks.h"
#include "engine/base/time.h"
#include "engine/motion/tween.h"
#include "engine/motion/tweens.h"
#include "engine/play/background.h"
#include "engine/play/data_folder.h"
#include "engine/play/post_box.h"
#include "engine/play/frame_times.h"
#include "engine/scene/core.h"
#include "engine/scene/registry.h"
#include "engine/scene/routines.h"
#include "engine/scene/scene_file.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

constexpr double kFrame = 1.0 / 60;
using Moments = std::chrono::steady_clock;

struct Loop {
  bool isRunning = false, isHidden = false, canDraw = false;
  Moments::time_point last, next;
  FrameTimes times;
};
Loop loop;
volatile std::sig_atomic_t wantsToEnd = 0;  // also set by signals of the system

// --- the loop's own part of each stage ---------------------------------------------------------------

void SetHidden(bool hidden) {
  // Hiding and minimising may both be reported for one change. Only a real change passes, so the
  // hooks run once.
  if (loop.isHidden == hidden) return;
  loop.isHidden = hidden;
  // The order is mirrored: Paused hooks run before the scenes hear of the pause, Resumed hooks
  // after they hear of its end.
  if (hidden) StageList::Run(Moment::Paused);
  SceneCore::AppPaused(hidden);
  if (!hidden) StageList::Run(Moment::Resumed);
}

void Take(const SDL_Event& event) {
  if (event.type == SDL_QUIT) wantsToEnd = 1;
  if (event.type == SDL_WINDOWEVENT) {
    const auto what = event.window.event;
    if (what == SDL_WINDOWEVENT_HIDDEN || what == SDL_WINDOWEVENT_MINIMIZED) SetHidden(true);
    if (what == SDL_WINDOWEVENT_SHOWN || what == SDL_WINDOWEVENT_RESTORED) SetHidden(false);
    if (what == SDL_WINDOWEVENT_FOCUS_LOST) StageList::Run(Moment::FocusLost);
  }
  StageList::Tell(event);
}

void ReadEvents() {
  if (Options().headless) return;
  SDL_Event event;
  while (SDL_PollEvent(&event)) Take(event);
}

void MoveOn() {
  TweenCore::Advance();
  RoutineCore::RunDue();
}

void EndFrame() {
  SceneChange::Advance(Options().headless);
  // What was destroyed during this frame is swept away before a scene change is completed.
  SceneCore::Sweep();
  SceneChange::Finish();
}

// The value has no use of its own: initialising it joins the stages once, however often the loop
// is started later.
const bool joined = [] {
  StageList::JoinFirst(Stage::MainThread, Tasks::DrainMainThread);
  StageList::JoinFirst(Stage::FirstRuns, SceneCore::FirstRuns);
  StageList::JoinFirst(Stage::Physics, SceneCore::PhysicsSteps);
  StageList::JoinFirst(Stage::Frames, SceneCore::Frames);
  StageList::JoinFirst(Stage::Tweens, MoveOn);
  StageList::JoinFirst(Stage::LateFrames, SceneCore::LateFrames);
  StageList::JoinFirst(Stage::EndOfFrame, RoutineCore::RunEndOfFrame);
  StageList::JoinFirst(Stage::Destruction, EndFrame);
  Scenes::onUnloaded.Add(Program(), [] { StageList::Run(Moment::SceneEnded); });
  return true;
}();

void RunStages() {
  for (int i = 0; i < static_cast<int>(Stage::Count); ++i) {
    const auto stage = static_cast<Stage>(i);
    if (stage == Stage::Physics) {
      double& left = StageList::untilPhysics;
      // Runs as many whole steps as fit and carries the rest over. If the step were 0.02, a frame
      // of 0.05 would run two and leave 0.01 for the next frame.
      for (left += Time::Delta(); left >= Time::kPhysicsStep; left -= Time::kPhysicsStep) StageList::Run(stage);
    } else if (stage != Stage::Draw || loop.canDraw) {
      StageList::Run(stage);
    }
  }
}

// Seconds that this frame counts. With a window it waits for its time to come; a little jitter of the
// system's timer is no movement, so a frame of about the usual length has exactly that length.
double NextStep() {
  if (Options().headless) {
    if (Awaiting::IsAnybody()) Tasks::WaitForMainThread(kFrame);
    return kFrame;
  }
  std::this_thread::sleep_until(loop.next);
  const auto now = Moments::now();
  const double passed = std::chrono::duration<double>(now - loop.last).count();
  loop.last = now;
  // A frame due at 100 ms that wakes at 101 sets the next one to 116.6, so small delays don't add
  // up. One that wakes at 150 continues from 142, giving 158.6, so a long stall isn't followed by
  // a burst of frames.
  loop.next = std::max(loop.next, now - std::chrono::milliseconds(8)) + std::chrono::microseconds(16600);
  // 0.018 seconds count as 1/60, while 0.025 stay 0.025.
  return std::abs(passed - kFrame) < 0.003 ? kFrame : passed;
}

void ListenToSystem() {
  struct sigaction action {};
  // A signal can arrive in the middle of anything, so the handler does no more than set the flag.
  action.sa_handler = [](int) { wantsToEnd = 1; };
  sigaction(SIGTERM, &action, nullptr);
  sigaction(SIGINT, &action, nullptr);
  sigaction(SIGHUP, &action, nullptr);  // the terminal or the whole session closes
}

// A screen that is found stays connected until the window is there: a bare one ends with its last client.
bool HasScreen() {
  const char* driver = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 ? SDL_GetCurrentVideoDriver() : nullptr;
  // These two drivers start without trouble but show nothing to anybody.
  const bool isSeen = driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
  if (!isSeen) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return isSeen;
}

// Whoever starts the game where no screen is gets a short run with a picture, no invisible one without end.
ProgramOptions WithoutScreen(ProgramOptions options) {
  if (HasScreen()) return options;
  options.headless = true;
  // Only gaps are filled: a length or a picture file that was asked for stays.
  if (options.seconds <= 0) options.seconds = 20;
  if (options.screenshot.empty()) options.screenshot = "play.png";
  Log::Message("There is no screen here: playing offscreen for " + std::to_string(static_cast<int>(options.seconds)) +
               " seconds. The last picture goes to " + options.screenshot.string());
  return options;
}

}  // namespace

// Shares its flag with the window's events, so the latest word from either side decides.
void Background::Rest(bool rests) { SetHidden(rests); }
bool MainLoop::IsHeadless() { return Options().headless; }

bool MainLoop::Start(const ProgramOptions& options) {
  loop = {};
  StageList::options = options;
  StageList::untilPhysics = 0;
  wantsToEnd = 0;
  Plugs::quit = [] { wantsToEnd = 1; };
  Plugs::deliver = CallOperation;
  // A headless run without a data folder saves into a new temporary one, which Stop removes.
  Files::SetFolders(options.headless && options.data.empty() ? DataFolder::MakeTemporary() : options.data, options.content);
  ContentFiles::ForgetAll();
  SceneChange::ForgetAll();
  Clock::Reset();
  // A seed of 0 means one from the clock; any other makes the random numbers repeatable.
  Random::Seed(options.seed ? options.seed : static_cast<std::uint64_t>(Time::WallSeconds() * 1000));

  const DrawDevice& device = StageList::Device();
  // A headless run opens the device only when drawing is asked for, and goes on without pictures
  // if that fails. With a window, failure ends the start.
  loop.canDraw = (!options.headless || options.draw) && device.open && device.open(options);
  if (!loop.canDraw && !options.headless) return Log::Error("There is no window to play in"), false;
  // Stop does nothing until this is set; from here on a failed start can be undone by it.
  loop.isRunning = true;
  SceneChange::RunStart(StartPhase::ProgramStart);
  StageList::Run(Moment::Start);
  SceneChange::RunStart(StartPhase::BeforeFirstScene);
  SceneChange::MakePersistent();
  if (const std::string& first = options.scene; !first.empty()) {
    if (!Scenes::Exists(first)) return Log::Error("There is no scene of this name", first), Stop(), false;
    Scenes::Load(first);
    // Completes the requested change now, so the first scene is there before the first frame.
    SceneChange::Finish();
  }
  // The first frame is due at once, and the time spent on loading isn't counted as play.
  loop.last = loop.next = Moments::now();
  return true;
}

bool MainLoop::Frame() {
  // Asked for while hidden too: it moves loop.last along, so the first frame after a rest doesn't
  // get the whole rest as its length.
  const double step = NextStep();
  if (loop.isHidden) {  // nothing moves in the background
    // Waits up to a tenth of a second; with nullptr the event stays in the queue for ReadEvents.
    SDL_WaitEventTimeout(nullptr, 100);
    ReadEvents();
    return !wantsToEnd;
  }
  if (Options().headless) loop.times.Begin();
  Clock::NextFrame(step);
  ReadEvents();
  RunStages();
  if (Options().headless) loop.times.End();
  // Half a frame of tolerance absorbs rounding: 1200 frames whose sum is 19.9999 still end a run
  // of 20 seconds.
  const bool isOver = Options().seconds > 0 && Time::Unscaled() + kFrame / 2 >= Options().seconds;
  return !wantsToEnd && !isOver;
}

void MainLoop::Stop() {
  // The exchange makes a second call do nothing, for instance when a Driver goes after Stop has
  // run.
  if (!std::exchange(loop.isRunning, false)) return;
  SceneCore::AppQuit();
  SceneCore::EndAll();
  Tweens::CancelAll();
  RoutineCore::StopEverything();
  SceneCore::Sweep();
  SceneChange::ForgetAll();
  StageList::Run(Moment::Stop);
  Preferences::Flush();
  Tasks::FinishAll();
  // Follows the flush and the remaining tasks, which may still write into that folder.
  DataFolder::RemoveTemporary();
  if (std::exchange(loop.canDraw, false)) StageList::Device().close();
}

bool MainLoop::SavePicture(const std::filesystem::path& png) {
  const DrawDevice& device = StageList::Device();
  if (loop.canDraw && device.savePicture) return device.savePicture(png);
  Log::Error("There is no picture: nothing was drawn", png.string());
  return false;
}

int MainLoop::Run(const ProgramOptions& wanted) {
  ListenToSystem();
  const ProgramOptions options = wanted.headless ? wanted : WithoutScreen(wanted);
  // The claim and the post box both work on Files::Persistent(), so the folders must be set first.
  Files::SetFolders(options.data, options.content);
  if (!(options.headless && options.data.empty())) {
    if (DataFolder::Claim()) PostBox::Open();
    else if (!Links::openedWith.empty() && PostBox::Send(Links::openedWith)) return 0;
    else return Log::Error("The game runs already", Files::Persistent().string()), 1;
  }
  if (!Start(options)) return 1;
  while (Frame()) {
  }
  // The picture has to be saved before Stop closes the drawing device.
  const bool isSaved = options.screenshot.empty() || SavePicture(options.screenshot);
  Stop();
  if (options.headless) loop.times.Print();
  return isSaved ? 0 : 1;
}

}  // namespace engine
