#include "engine/forge/painter.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace forge {
namespace {

using engine::Pixels;

[[noreturn]] void Fail(GError* error) {
  const std::string why = error ? error->message : "no reason given";
  g_clear_error(&error);
  throw std::runtime_error("can't be drawn: " + why);
}

// Shows these pieces and nothing else, also those that the drawing hides.
std::string OnlyThese(const std::vector<std::string>& pieces) {
  if (pieces.empty()) return "";
  std::string style =
      "svg { visibility: hidden !important } clipPath, mask { visibility: visible !important }"
      ".to-paint { display: none !important }";
  for (const std::string& piece : pieces) {
    style += "#" + piece + " { display: inline !important; visibility: visible !important }";
    style += "#" + piece + " > g { display: inline !important }";
  }
  return style;
}

// The drawing with such a style. It is read anew for each piece, as the library can't take a style off again.
// (It can also paint a single group by itself, but loses some that are isolated.)
class Svg {
 public:
  Svg(const std::string& text, const std::vector<std::string>& pieces) {
    GError* error = nullptr;
    handle_ = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error);
    const std::string style = OnlyThese(pieces);
    if (!handle_ || !rsvg_handle_set_stylesheet(handle_, reinterpret_cast<const guint8*>(style.data()), style.size(), &error)) Fail(error);
  }
  ~Svg() { g_clear_object(&handle_); }
  Svg(const Svg&) = delete;
  operator RsvgHandle*() const { return handle_; }

 private:
  RsvgHandle* handle_ = nullptr;
};

// Cairo keeps each pixel as one number, 0xAARRGGBB.
Pixels ToPixels(cairo_surface_t* surface) {
  cairo_surface_flush(surface);
  Pixels pixels{cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface), {}};
  pixels.rgba.resize(std::size_t(pixels.width) * pixels.height * 4);
  std::uint8_t* to = pixels.rgba.data();
  for (int y = 0; y < pixels.height; ++y) {
    const std::uint8_t* from = cairo_image_surface_get_data(surface) + std::size_t(y) * cairo_image_surface_get_stride(surface);
    for (int x = 0; x < pixels.width; ++x, to += 4) {
      const std::uint32_t argb = reinterpret_cast<const std::uint32_t*>(from)[x];
      to[0] = std::uint8_t(argb >> 16), to[1] = std::uint8_t(argb >> 8), to[2] = std::uint8_t(argb), to[3] = std::uint8_t(argb >> 24);
    }
  }
  return pixels;
}

// Cut to what isn't clear, and one pixel around it.
Stamp Trim(const Stamp& stamp) {
  const Pixels& from = stamp.pixels;
  int left = from.width, top = from.height, right = -1, bottom = -1;
  for (int y = 0; y < from.height; ++y)
    for (int x = 0; x < from.width; ++x)
      if (from.rgba[(std::size_t(y) * from.width + x) * 4 + 3]) {
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
      }
  if (right < 0) return {};
  Stamp trimmed{stamp.left + left - 1, stamp.top + top - 1, {right - left + 3, bottom - top + 3, {}}};
  Pixels& to = trimmed.pixels;
  to.rgba.resize(std::size_t(to.width) * to.height * 4);
  for (int y = top; y <= bottom; ++y)
    std::copy_n(&from.rgba[(std::size_t(y) * from.width + left) * 4], (right - left + 1) * 4,
                &to.rgba[(std::size_t(y - top + 1) * to.width + 1) * 4]);
  return trimmed;
}

// The drawing with the room around it, on the grid.
RsvgRectangle OnGrid(const Area& view, double scale) {
  const double around = Drawing::kRoomAround;
  return {(view.left - around) * scale, (view.top - around) * scale, (view.right - view.left + 2 * around) * scale,
          (view.bottom - view.top + 2 * around) * scale};
}

Stamp PaintPixels(RsvgHandle* svg, RsvgRectangle view, int left, int top, int right, int bottom) {
  view.x -= left, view.y -= top;
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, right - left, bottom - top);
  cairo_t* cairo = cairo_create(surface);
  GError* error = nullptr;
  rsvg_handle_render_document(svg, cairo, &view, &error);
  Stamp stamp{left, top, ToPixels(surface)};
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
  if (error) Fail(error);
  return stamp;
}

// A thousandth of a pixel more or less is only rounding.
int Down(double at) { return int(std::floor(at + 1e-3)); }
int Up(double at) { return int(std::ceil(at - 1e-3)); }

}  // namespace

Stamp Painter::Paint(const std::vector<std::string>& pieces, const Area& area, int margin) const {
  return PaintPixels(Svg(text_, pieces), OnGrid(view_, scale_), Down(area.left * scale_) - margin, Down(area.top * scale_) - margin,
                     Up(area.right * scale_) + margin, Up(area.bottom * scale_) + margin);
}

Stamp Painter::Paint(const std::string& piece) const {
  const Svg svg(text_, piece.empty() ? std::vector<std::string>() : std::vector<std::string>{piece});
  const RsvgRectangle view = OnGrid(view_, scale_), atZero{0, 0, view.width, view.height};
  RsvgRectangle ink{}, logical{};
  const std::string id = "#" + piece;
  // Asked at 0,0, because the answer forgets the place for some pieces.
  if (!rsvg_handle_get_geometry_for_layer(svg, piece.empty() ? nullptr : id.c_str(), &atZero, &ink, &logical, nullptr)) return {};
  const int left = Down(view.x + std::max(ink.x, 0.0)) - 1, top = Down(view.y + std::max(ink.y, 0.0)) - 1;
  const int right = Up(view.x + std::min(ink.x + ink.width, view.width)) + 1;
  const int bottom = Up(view.y + std::min(ink.y + ink.height, view.height)) + 1;
  if (ink.width <= 0 || ink.height <= 0 || right <= left || bottom <= top) return {};
  return Trim(PaintPixels(svg, view, left, top, right, bottom));
}

}  // namespace forge
