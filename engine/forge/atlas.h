#pragma once
// Atlas: many pictures on as little texture as they need.

#include <optional>
#include <vector>

#include "engine/forge/painter.h"
#include "engine/skeleton/data.h"

namespace forge {

class Atlas {
 public:
  // `mipmaps`: the pages are halved again and again, so their pictures stand further apart.
  Atlas(const std::vector<Stamp>& stamps, bool mipmaps);
  std::vector<engine::Pixels> pages;

  // Where the picture lies in its page and in the drawing, y up; with a box, exactly that part of it.
  engine::PictureData Find(std::size_t stamp, double scale, const std::optional<Area>& box = {}) const;

 private:
  struct Spot {
    int page = -1, x = 0, y = 0, left = 0, top = 0, width = 0, height = 0;
  };
  bool Lay(int width, int height, int page);
  int gap_;
  std::vector<Spot> spots_;
};

}  // namespace forge
