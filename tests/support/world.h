#pragma once
// A running program without pictures, and a folder for content that a test writes itself.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/files.h"
#include "engine/engine.h"

namespace engine {

class World : public testing::Test {
 protected:
  World() : folder(std::filesystem::temp_directory_path() / ("pets-test-" + std::to_string(getpid()))) {
    Log::SetQuiet(true);
    Log::onLine.Add(life_, [this](const LogLine& line) {
      if (line.kind == LogKind::Error || line.kind == LogKind::Exception) problems.push_back(line.place + ": " + line.text);
    });
  }
  void TearDown() override { MainLoop::Stop(); }  // while all that a test's hooks use is there; but its locals are gone
  ~World() override { std::filesystem::remove_all(folder); }

  // A file below the content folder, before the program starts or while it runs.
  void Write(const std::string& file, const std::string& text) { Files::Write(folder / "content" / file, text); }
  void Start(const std::string& scene = {}) {
    ASSERT_TRUE(MainLoop::Start(
        {.headless = true, .draw = false, .scene = scene, .seed = 1, .data = folder / "data", .content = folder / "content"}));
  }
  // What the game's own content makes before the first scene: things of the game count on it.
  void WriteManagers() {
    Write("scenes/Persistent.json", R"({ "objects": [
      { "name": "Data", "components": { "DataHandler": {} } },
      { "name": "Game", "components": { "GameManager": {} } },
      { "name": "Transition", "components": { "ScenesManagement": {} } } ] })");
  }
  static void Frames(int count = 1) {
    while (count-- > 0) MainLoop::Frame();
  }

  const std::filesystem::path folder;
  std::vector<std::string> problems;  // errors and exceptions that were logged: "place: text"

 private:
  Tracked life_;
};

}  // namespace engine
