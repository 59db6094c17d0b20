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
#include "engine/draw/png.h"

namespace engine {

class Texture {
 public:
  // `rgba`: premultiplied, width * height * 4 bytes.
  static std::shared_ptr<Texture> FromPixels(int width, int height, const std::uint8_t* rgba, bool mipmaps = true);
  // White letters: a single byte tells how much of a pixel is ink. Rows hold whatever is there until somebody writes them.
  static std::shared_ptr<Texture> ForInk(int width, int height);
  void WriteInk(int fromRow, int rows, const std::uint8_t* ink);
  // Filled when it is drawn for the first time: what a scene only keeps ready takes no memory on the card. `unpack` runs on any thread.
  // One that can be unpacked `again` and again has only those of its sizes there that are seen, and leaves when others need the room.
  struct Contents {
    PictureBytes rgba;
    bool mipmaps = false;
  };
  static std::shared_ptr<Texture> Later(int width, int height, std::function<Contents()> unpack, bool again = false);
  void Fill(const std::uint8_t* rgba, bool mipmaps);
  bool IsWhole() const { return id && !steps_; }
  void ShowAt(float scale);  // this frame draws it, its pixels so large on the screen
  void Prepare();            // now, if it isn't filled yet
  bool PrepareAhead();       // a worker unpacks it meanwhile; true once it can be drawn without a wait
  static std::shared_ptr<Texture> ForDrawing(int width, int height);  // a render texture; clear at first
  static std::shared_ptr<Texture> White();
  static std::size_t BytesInUse();  // of all textures, mipmaps included
  std::size_t Bytes() const { return bytes_; }
  void Update(const std::uint8_t* rgba);
  PictureBytes Pixels();  // read back, premultiplied; empty without drawing. Slow.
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
  struct Coming;
  bool Allocate(bool mipmaps);
  void Upload(const std::uint8_t* rgba, const std::vector<PictureBytes>& smaller);
  int StepsUnseen() const;
  bool IsSharp() const { return id && steps_ <= StepsUnseen(); }
  bool Send(int& left, bool isNeededNow);
  void Arrive();
  void Leave();
  static void MakeRoom(std::size_t bytes, bool isNeededNow);

  int levels_ = 1, steps_ = 0;  // how far below its whole size it is on the card
  std::size_t bytes_ = 0;
  float scale_ = 0;         // the largest it was shown at; 0: nobody has said
  std::int64_t drawn_ = 0;  // frame
  bool again_ = false, isInk_ = false;
  std::function<Contents()> unpack_;
  std::shared_ptr<Coming> coming_;
};

}  // namespace engine
