#pragma once
// Program: the frame loop, with a window or headless.
//
// A frame: pointer and keys; work posted by other threads; first runs; physics steps; walking; skeletons; frame steps;
// tweens, delayed calls and due routines; late steps; bones, followers; layout and drawing, routines that wait for the
// end of the frame; destruction, then a requested scene change.

#include <cstdint>
#include <filesystem>
#include <string>

namespace engine {

struct ProgramOptions {
  bool headless = false;   // fixed step of 1/60 s, as fast as it can, offscreen
  bool draw = true;        // headless: whether to draw at all
  bool paintAll = false;   // headless: paint every frame, not only those that are saved
  std::string scene;       // first scene
  double seconds = 0;      // of game time, then quit; 0 = until closed
  std::uint64_t seed = 0;  // 0 = from the clock
  std::filesystem::path data, content;
  std::filesystem::path screenshot;  // saved before the end
  int width = 1920, height = 1080;
  std::string title = "Pets";
};

class MainLoop {
 public:
  static bool Start(const ProgramOptions& options);  // window, drawing, sound, first scene
  static bool Frame();                               // one frame; false once the program wants to end
  static void Stop();                                // quit hooks, then everything is torn down
  static int Run(const ProgramOptions& options);     // all of the above, with the closing line of a headless run
  static bool SavePicture(const std::filesystem::path& png);
  static bool IsHeadless();
};

}  // namespace engine
