#pragma once
// Program: the frame loop, with a window or headless.
//
// A frame: pointer and keys; work posted by other threads; first runs; physics steps; walking; skeletons; frame steps;
// tweens, delayed calls and due routines; late steps; bones, followers; layout and drawing, routines that wait for the
// end of the frame; destruction, then a requested scene change.

#include "engine/base/options.h"

namespace engine {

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
