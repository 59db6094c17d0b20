#pragma once
// Texture: pixels on the graphics card. Rows go from top to bottom, so (0, 0) in texture coordinates is the upper left
// corner, and colours are premultiplied by alpha, so that edges stay clean when a picture is scaled. Headless runs
// without drawing keep only the size. Main thread only, but the last holder may let go anywhere.

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/draw/outline.h"

namespace engine {

class Texture {
 public:
  // `rgba`: premultiplied, width * height * 4 bytes.
  static std::shared_ptr<Texture> FromPixels(int width, int height, const std::uint8_t* rgba, bool mipmaps = true);
  // Filled when it is drawn for the first time: what a scene only keeps ready takes no memory on the card. `unpack` runs on any thread.
  struct Contents {
    std::vector<std::uint8_t> rgba;
    bool mipmaps = false;
  };
  static std::shared_ptr<Texture> Later(int width, int height, std::function<Contents()> unpack);
  void Fill(const std::uint8_t* rgba, bool mipmaps);
  void Prepare();       // now, if it isn't filled yet
  bool PrepareAhead();  // a worker unpacks it meanwhile; true once it can be drawn without a wait
  static std::shared_ptr<Texture> ForDrawing(int width, int height);  // a render texture; clear at first
  static std::shared_ptr<Texture> White();
  static std::size_t BytesInUse();  // of all textures, mipmaps included
  void Update(const std::uint8_t* rgba);
  // Some rows only, of a texture without mipmaps; `rgba` is the whole picture.
  void UpdateRows(int from, int count, const std::uint8_t* rgba);
  std::vector<std::uint8_t> Pixels();  // read back, premultiplied; empty without drawing. Slow.
  ~Texture();

  int width = 0, height = 0;
  unsigned id = 0, framebuffer = 0;  // 0 without drawing
  std::vector<Outline> outlines;     // of its large pictures
  const Outline* OutlineOf(Vec2 uvMin, Vec2 uvMax) const {
    for (const Outline& one : outlines)
      if (one.uvMin == uvMin && one.uvMax == uvMax) return &one;
    return nullptr;
  }

 private:
  bool Allocate(bool mipmaps);
  bool SendPiece();
  void Upload(const std::uint8_t* rgba, const std::vector<std::vector<std::uint8_t>>& smaller);
  int levels_ = 1;
  struct Ahead;
  std::function<Contents()> unpack_;
  std::shared_ptr<Ahead> ahead_;
};

}  // namespace engine
