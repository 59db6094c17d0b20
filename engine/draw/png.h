#pragma once
// PNG files, as pixels that textures take: rows from top to bottom, RGBA, premultiplied.

#include <cstdint>
#include <filesystem>
#include <memory>
#include <new>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Bytes of a picture. Those that nobody has set are not cleared first: whoever makes room for a picture fills it, and clearing takes as long as
// unpacking.
template <class T>
struct Unset : std::allocator<T> {
  template <class U>
  struct rebind {
    using other = Unset<U>;
  };
  template <class U, class... Values>
  void construct(U* at, Values&&... values) {
    if constexpr (sizeof...(Values) == 0) ::new (static_cast<void*>(at)) U;
    else ::new (static_cast<void*>(at)) U(std::forward<Values>(values)...);
  }
};
using PictureBytes = std::vector<std::uint8_t, Unset<std::uint8_t>>;

struct Pixels {
  int width = 0, height = 0;
  PictureBytes rgba;
  bool IsEmpty() const { return rgba.empty(); }
};
Pixels ReadPng(const std::filesystem::path& file);                       // empty and a log line when unreadable
Pixels DecodePng(std::string_view bytes);                                // empty when damaged
bool WritePng(const std::filesystem::path& file, const Pixels& pixels);  // false and a log line on failure

}  // namespace engine
