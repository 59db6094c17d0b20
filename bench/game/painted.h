#pragma once
// Painted: how often the last frame paints the points of its picture, in screens. Nothing is painted for it: the shapes are taken as they
// go to the graphics card, at every fourth pixel.

#include <unordered_map>
#include <vector>

#include "engine/draw/recording.h"

struct Painted {
  double all = 0;
  double clear = 0;   // pictures have nothing there
  double hidden = 0;  // something opaque came over it
  int calls = 0;
};

class PaintCounter {
 public:
  Painted Count(const engine::DrawList::State& frame);
  std::unordered_map<const engine::Texture*, Painted> byTexture;  // of the last frame, without calls

 private:
  // What is drawn aside lies in a picture of its own before it is put down.
  struct Target {
    std::vector<int> top;  // for each place: the last of its coats; -1 = none
    std::vector<char> isOpaque;
  };
  struct Coat {  // that nothing opaque has covered yet
    Painted* of;
    int below;
  };
  void Paint(const engine::DrawCommand& command, const std::vector<std::uint32_t>& corners);
  void PaintTriangle(const engine::DrawCommand& command, const engine::ScreenVertex* corners[3], const Target* putDown);
  void Cover(int& top);
  float Opacity(const engine::DrawCommand& command, engine::Vec2 uv);
  void Begin();

  const engine::DrawList::State* frame_ = nullptr;
  int columns_ = 0, rows_ = 0;
  std::vector<Target> targets_;
  std::vector<Coat> coats_;
  std::unordered_map<const engine::Texture*, std::vector<std::uint8_t>> alpha_;
};
