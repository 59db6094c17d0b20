#pragma once
// Painter: turns pieces of a drawing into pixels. All pieces are painted on one grid whose 0,0 is the
// drawing's origin, so that put together again at rest they give the drawing back, pixel for pixel.

#include <set>
#include <string>
#include <vector>

#include "engine/draw/png.h"
#include "engine/forge/drawing.h"

namespace forge {

struct Stamp {
  int left = 0, top = 0;  // on the grid, y down
  engine::Pixels pixels;  // premultiplied; empty when nothing is painted
};

class Painter {
 public:
  // `text` as Drawing::Text gives it; `scale`: pixels per art pixel.
  Painter(const std::string& text, const Area& view, double scale);

  // A piece by its id, "" = the whole drawing. Both throw std::runtime_error when the drawing can't be painted.
  // As much as is painted, with a clear margin of one pixel, so that edges stay soft when it turns.
  Stamp Paint(const std::string& piece) const;
  // Exactly this area, with a margin of what lies around it. Without pieces: all that the drawing shows.
  Stamp Paint(const std::vector<std::string>& pieces, const Area& area, int margin) const;

 private:
  // What these pieces need of the drawing: the library reads every name in it, for each piece anew.
  std::string TextOf(const std::vector<std::string>& pieces) const;
  pugi::xml_document drawing_;
  std::set<std::string, std::less<>> used_;  // names that something in it refers to
  Area view_;
  double scale_;
};

}  // namespace forge
