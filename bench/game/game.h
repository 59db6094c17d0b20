#pragma once
// The whole game without a window, in a room of choice, for as long as this lives.

#include <filesystem>

#include "engine/engine.h"

struct Game {
  explicit Game(const char* scene, bool draw = false) {
    engine::Log::SetQuiet(true);
    engine::MainLoop::Start({.headless = true, .draw = draw, .scene = scene, .data = data});
    for (int i = 0; i < 10; ++i) engine::MainLoop::Frame();
  }
  ~Game() {
    engine::MainLoop::Stop();
    std::filesystem::remove_all(data);
  }
  const std::filesystem::path data = std::filesystem::temp_directory_path() / "pets-game-bench";
};
