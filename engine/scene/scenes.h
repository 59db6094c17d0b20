#pragma once
// SceneChange: what the frame loop asks of the scenes.

#include "engine/scene/scene.h"

namespace engine {

struct SceneChange {
  static void MakePersistent();          // what lives as long as the program, if the content has such a scene
  static void Advance(bool isHeadless);  // loads in the background do a frame's share
  static void Finish();                  // a requested change happens; only at the end of a frame
  static void RunStart(StartPhase phase);
  static void ForgetAll();  // requests; the next scene counts as the first
};

}  // namespace engine
