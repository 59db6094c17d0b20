#pragma once
// What the program was started with.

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
const ProgramOptions& Options();

}  // namespace engine
