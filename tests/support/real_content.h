#pragma once
// The game's real content for a test of the lower floors: all but its scenes, which are full of things from floors that aren't there.

#include <filesystem>

inline void UseRealContent(const std::filesystem::path& content) {
  std::filesystem::remove_all(content);
  std::filesystem::create_directories(content);
  for (const auto& entry : std::filesystem::directory_iterator(engine::Files::Built()))
    if (entry.path().filename() != "scenes") std::filesystem::create_symlink(entry.path(), content / entry.path().filename());
}
