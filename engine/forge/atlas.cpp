#include "engine/forge/atlas.h"

#include <algorithm>
#include <cmath>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace forge {
namespace {

constexpr int kLargest = 4096;  // what every graphics card takes
constexpr int kStep = 8;        // sides that can be halved three times without a rest

int RoundUp(int length) { return (length + kStep - 1) / kStep * kStep; }

}  // namespace

// Tries to lay all pictures that have no page yet into one of this size.
bool Atlas::Lay(int width, int height, int page) {
  std::vector<stbrp_rect> rects;
  for (std::size_t i = 0; i < spots_.size(); ++i)
    if (spots_[i].page < 0 && spots_[i].width) rects.push_back({int(i), spots_[i].width + gap_, spots_[i].height + gap_, 0, 0, 0});
  std::vector<stbrp_node> nodes(width + gap_);
  stbrp_context context;
  stbrp_init_target(&context, width + gap_, height + gap_, nodes.data(), int(nodes.size()));  // no gap at the far edges
  const bool all = stbrp_pack_rects(&context, rects.data(), int(rects.size()));
  if (!all && (width < kLargest || height < kLargest)) return false;
  for (const stbrp_rect& rect : rects)
    if (rect.was_packed) spots_[rect.id].page = page, spots_[rect.id].x = rect.x, spots_[rect.id].y = rect.y;
  return all;
}

// With their clear margins, pictures of halved pages are far enough apart to be shown at a quarter of their size.
Atlas::Atlas(const std::vector<Stamp>& stamps, bool mipmaps) : gap_(mipmaps ? 4 : 0) {
  double area = 0;
  int widest = 0, highest = 0;
  for (const Stamp& stamp : stamps) {
    const int width = stamp.pixels.width, height = stamp.pixels.height;
    spots_.push_back({-1, 0, 0, stamp.left, stamp.top, width, height});
    area += double(width + gap_) * (height + gap_);
    widest = std::max(widest, width), highest = std::max(highest, height);
  }
  if (!widest) return;

  // The smallest page among many shapes: for each width the lowest that holds everything.
  struct Shape {
    int width = kLargest, height = kLargest;
  } best;
  const std::vector<Spot> none = spots_;
  const int narrowest = RoundUp(std::max(widest, int(std::sqrt(area / 3)))), broadest = RoundUp(std::max(widest, int(std::sqrt(area * 3))));
  for (int width = narrowest; width <= std::min(broadest, kLargest); width += 2 * kStep)
    for (int height = RoundUp(std::max(highest, int(area / width))); height <= kLargest; height += kStep) {
      if (double(width) * height >= double(best.width) * best.height) break;
      spots_ = none;
      if (!Lay(width, height, 0)) continue;
      best = {width, height};
      break;
    }
  spots_ = none;
  for (int page = 0; !Lay(best.width, best.height, page); ++page) {
  }

  int count = 0;
  for (const Spot& spot : spots_) count = std::max(count, spot.page + 1);
  pages.resize(count);
  for (engine::Pixels& page : pages) page = {best.width, best.height, engine::PictureBytes(std::size_t(best.width) * best.height * 4, 0)};
  for (std::size_t i = 0; i < stamps.size(); ++i) {
    const Spot& spot = spots_[i];
    for (int y = 0; y < spot.height; ++y)
      std::copy_n(&stamps[i].pixels.rgba[std::size_t(y) * spot.width * 4], spot.width * 4,
                  &pages[spot.page].rgba[(std::size_t(spot.y + y) * best.width + spot.x) * 4]);
  }
}

engine::PictureData Atlas::Find(std::size_t stamp, double scale, const std::optional<Area>& box) const {
  const Spot& spot = spots_[stamp];
  engine::PictureData picture;
  if (spot.page < 0) return picture;
  const engine::Pixels& page = pages[spot.page];
  const double left = box ? box->left * scale : spot.left, top = box ? box->top * scale : spot.top;
  const double right = box ? box->right * scale : spot.left + spot.width, bottom = box ? box->bottom * scale : spot.top + spot.height;
  picture.page = spot.page;
  picture.uvMin = {(spot.x + left - spot.left) / page.width, (spot.y + top - spot.top) / page.height};
  picture.uvMax = {(spot.x + right - spot.left) / page.width, (spot.y + bottom - spot.top) / page.height};
  picture.corner = {left / scale, -bottom / scale};
  picture.size = {(right - left) / scale, (bottom - top) / scale};
  return picture;
}

}  // namespace forge
