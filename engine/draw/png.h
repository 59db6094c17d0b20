#pragma once
// PNG files, as pixels that textures take: rows from top to bottom, RGBA, premultiplied.

#include <cstdint>
#include <filesystem>
#include <string_view>
#include <vector>

namespace engine {

struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;
  bool IsEmpty() const { return rgba.empty(); }
};
Pixels ReadPng(const std::filesystem::path& file);                       // empty and a log line when unreadable
Pixels DecodePng(std::string_view bytes);                                // empty when damaged
bool WritePng(const std::filesystem::path& file, const Pixels& pixels);  // false and a log line on failure

}  // namespace engine
