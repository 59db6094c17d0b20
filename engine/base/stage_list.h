#pragma once
// StageList: what joined the stages, for the loop that runs them.

#include "engine/base/stages.h"

namespace engine {

struct StageList {
  static bool JoinFirst(Stage stage, void (*step)());  // the loop's own part: before all others of order 0
  static void Run(Stage stage);
  static void Run(Moment moment);
  static void Tell(const SDL_Event& event);
  static void RunContentChecks();
  static const DrawDevice& Device();  // its functions are none when nothing can be drawn on

  // What the loop lets everybody know, see Options and PhysicsPart.
  static inline ProgramOptions options;
  static inline double untilPhysics = 0;  // game time that no physics step has covered yet
};

}  // namespace engine
