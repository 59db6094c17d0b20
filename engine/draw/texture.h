#pragma once
// Texture: pixels on the graphics card (colours premultiplied by alpha). Headless runs without drawing keep only the
// size.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Texture {
 public:
  static std::shared_ptr<Texture> FromPixels(int width, int height, const std::uint8_t* rgba, bool mipmaps = true);
  static std::shared_ptr<Texture> ForDrawing(int width, int height);  // a render texture
  static std::shared_ptr<Texture> White();
  static std::size_t BytesInUse();   // of all textures, mipmaps included
  void Update(const std::uint8_t* rgba);
  ~Texture();

  int width = 0, height = 0;
  unsigned id = 0, framebuffer = 0;  // 0 without drawing
};

}  // namespace engine
