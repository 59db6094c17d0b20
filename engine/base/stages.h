#pragma once
// Stages: the steps of a frame, in the order in which they run, and how a module of the engine takes part.
//
//   AT_STAGE(Skeletons, 0, [] { AdvanceSkeletons(Time::Delta()); });      // in the module's .cpp file
//   AT_MOMENT(Stop, [] { CloseSoundCard(); });
//
// The loop knows no module and no module knows the loop. What registers here runs on the main thread; an exception
// that leaves a step is logged and the next step runs.

#include <filesystem>

#include "engine/base/fields.h"
#include "engine/base/options.h"

union SDL_Event;

namespace engine {

enum class Stage {
  Input,       // pointer and keys: down, drag, up, click
  MainThread,  // work posted by other threads
  FirstRuns,   // OnFirstRun of whatever was created or shown since
  Physics,     // once for each step of Time::kPhysicsStep; 0 = OnPhysicsStep hooks, higher = solve, then callbacks
  Walking,
  Skeletons,    // advance; completions, named events; keyframe animators
  Frames,       // OnFrame
  Tweens,       // tweens and delayed calls; then routines that are due
  LateFrames,   // OnLateFrame
  Bones,        // overrides, world poses, followers; once more for what tweens moved
  Layout,       // interface elements take their places; runs without drawing too
  Draw,         // only when there is something to draw on; the last step shows the picture
  EndOfFrame,   // routines that wait for the end of the frame
  Destruction,  // what was destroyed goes; then a requested scene change
  Count
};
// Within a stage lower `order` runs earlier; the hooks of components run at 0, before what joined at 0.
bool JoinStage(Stage stage, int order, void (*step)());
#define AT_STAGE(stage, order, ...) \
  [[maybe_unused]] static const bool ENGINE_JOIN(atStage_, __COUNTER__) = ::engine::JoinStage(::engine::Stage::stage, order, __VA_ARGS__)

// What happens to the program as a whole.
enum class Moment {
  Start,      // options are known, the window is open, no scene yet
  FocusLost,  // the player turned to another window, and may never come back; the game goes on
  Paused,     // the window is hidden; before the OnAppPaused hooks
  Resumed,
  SceneEnded,  // the old scene's objects are gone, the new ones not there yet
  Stop,        // quit hooks and the last OnEnded have run; modules let go of devices
  Count
};
bool JoinMoment(Moment moment, void (*step)());
#define AT_MOMENT(moment, ...) \
  [[maybe_unused]] static const bool ENGINE_JOIN(atMoment_, __COUNTER__) = ::engine::JoinMoment(::engine::Moment::moment, __VA_ARGS__)

// How far drawing is between two physics steps: 0 = at the last one, towards 1 = at the next.
float PhysicsPart();

// The window's events, as the system delivers them: the loop reads them at the start of stage Input and hands each
// one to all that joined. Headless runs have none.
bool JoinEvents(void (*take)(const SDL_Event& event));

// What the frames are drawn on; offered by engine/draw at program start.
struct DrawDevice {
  bool (*open)(const ProgramOptions& options);  // a window, or an offscreen surface; false = logged, none
  void (*close)();
  bool (*savePicture)(const std::filesystem::path& png);  // the picture that was drawn last
};
void OfferDrawDevice(const DrawDevice& device);

// --check-content: a module that has files of its own (rigs, sounds, texts) checks them here. Each problem is logged
// as an error with file and place.
bool JoinContentCheck(void (*check)());

}  // namespace engine
