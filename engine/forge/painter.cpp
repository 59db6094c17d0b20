/*
 * Paints an SVG drawing, or chosen pieces of it, into premultiplied RGBA pixels with librsvg and
 * Cairo. The constructor parses the text once and notes which names are referred to; each Paint
 * then writes out a smaller drawing with TextOf, loads it with a style that shows only the wanted
 * pieces, and renders just the rectangle needed. OnGrid gives each rendering the same view, so
 * stamps painted separately fit together by their left and top. Failures of the library leave
 * through Fail as exceptions.
 */
#include "engine/forge/painter.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace forge {
namespace {

using engine::Pixels;

[[noreturn]] void Fail(GError* error) {
  // The text is copied first, because g_clear_error frees the message along with the error.
  const std::string why = error ? error->message : "no reason given";
  g_clear_error(&error);
  throw std::runtime_error("can't be drawn: " + why);
}

// Shows these pieces and nothing else, also those that the drawing hides.
std::string OnlyThese(const std::vector<std::string>& pieces) {
  if (pieces.empty()) return "";
  // Visibility is used for the whole because a child can turn it on again, whereas nothing inside
  // an element with display none can be shown. Clip paths and masks would otherwise inherit the
  // hiding.
  std::string style =
      "svg { visibility: hidden !important } clipPath, mask { visibility: visible !important }"
      ".to-paint { display: none !important }";
  for (const std::string& piece : pieces) {
    // An id weighs more than a class, so this also wins over the rule for .to-paint.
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
  // The destructor gives up the one reference to the handle, so a copy would give it up twice.
  Svg(const Svg&) = delete;
  // The handle is good only as long as this object; a temporary one lasts until the call it is
  // passed to has returned.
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
    // Cairo may pad its rows, so each begins a stride after the last, not width * 4 bytes.
    const std::uint8_t* from = cairo_image_surface_get_data(surface) + std::size_t(y) * cairo_image_surface_get_stride(surface);
    for (int x = 0; x < pixels.width; ++x, to += 4) {
      // Read as a number, the pixel is the same for either byte order: 0x80402010 becomes 40, 20,
      // 10, 80 in hex.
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
  // No pixel was painted at all, so right still has its first value.
  if (right < 0) return {};
  // Both ends count: painted columns 5 to 9 give a width of 7, and the stamp's left moves by 4.
  // The copied rows begin at 1,1, inside the clear margin.
  Stamp trimmed{stamp.left + left - 1, stamp.top + top - 1, {right - left + 3, bottom - top + 3, {}}};
  Pixels& to = trimmed.pixels;
  to.rgba.resize(std::size_t(to.width) * to.height * 4, 0);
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
  // Moves the grid so that its point left, top falls on the surface's 0,0. The view keeps its
  // size, and with it the scale.
  view.x -= left, view.y -= top;
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, right - left, bottom - top);
  cairo_t* cairo = cairo_create(surface);
  GError* error = nullptr;
  rsvg_handle_render_document(svg, cairo, &view, &error);
  Stamp stamp{left, top, ToPixels(surface)};
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
  // Only after Cairo's objects are freed, as Fail throws.
  if (error) Fail(error);
  return stamp;
}

// A thousandth of a pixel more or less is only rounding.
int Down(double at) { return int(std::floor(at + 1e-3)); }
// Down(3.9995) and Up(4.0005) both give 4, so rounding doesn't add a row or column.
int Up(double at) { return int(std::ceil(at - 1e-3)); }

std::string_view IdOf(pugi::xml_node node) { return node.attribute("id").value(); }
bool AnyIn(pugi::xml_node node, const auto& isMeant) {
  return isMeant(IdOf(node)) || std::ranges::any_of(node.children(), [&](pugi::xml_node child) { return AnyIn(child, isMeant); });
}

}  // namespace

Painter::Painter(const std::string& text, const Area& view, double scale) : view_(view), scale_(scale) {
  // pugixml drops text that is only white space unless told otherwise, but between pieces of text
  // in a drawing it can be seen.
  drawing_.load_string(text.c_str(), pugi::parse_default | pugi::parse_ws_pcdata);
  static const std::regex name("#([\\w-]+)");
  // This also catches colours such as #ffcb45. A name too many only makes TextOf keep more than it
  // has to.
  for (std::sregex_iterator at(text.begin(), text.end(), name), end; at != end; ++at) used_.insert((*at)[1]);
}

std::string Painter::TextOf(const std::vector<std::string>& pieces) const {
  const auto isPiece = [&](std::string_view id) { return std::ranges::find(pieces, id) != pieces.end(); };
  const auto isUsed = [&](std::string_view id) { return used_.contains(id); };
  const auto copy = [&](const auto& self, pugi::xml_node from, pugi::xml_node to) -> void {
    for (const pugi::xml_node one : from.children()) {
      // A group around a piece is rebuilt with its attributes, so that its transforms and styles
      // still apply, and is then sorted child by child. Other groups are dropped unless something
      // in them is referred to; what isn't a group stays, and the style hides it.
      const bool leadsToPiece = !isPiece(IdOf(one)) && AnyIn(one, isPiece);
      if (leadsToPiece) {
        pugi::xml_node group = to.append_child(one.name());
        for (const pugi::xml_attribute attribute : one.attributes()) group.append_copy(attribute);
        self(self, one, group);
      } else if (pieces.empty() || std::string_view(one.name()) != "g" || isPiece(IdOf(one)) || AnyIn(one, isUsed)) {
        to.append_copy(one);
      }
    }
  };
  pugi::xml_document part;
  copy(copy, drawing_, part);
  std::ostringstream out;
  part.save(out, "", pugi::format_raw | pugi::format_no_declaration);
  return out.str();
}

Stamp Painter::Paint(const std::vector<std::string>& pieces, const Area& area, int margin) const {
  // Not trimmed, so the size follows from the area alone: 0 to 10 at scale 2 with a margin of 3
  // gives -3 to 23.
  return PaintPixels(Svg(TextOf(pieces), pieces), OnGrid(view_, scale_), Down(area.left * scale_) - margin,
                     Down(area.top * scale_) - margin, Up(area.right * scale_) + margin, Up(area.bottom * scale_) + margin);
}

Stamp Painter::Paint(const std::string& piece) const {
  const auto pieces = piece.empty() ? std::vector<std::string>() : std::vector<std::string>{piece};
  const Svg svg(TextOf(pieces), pieces);
  const RsvgRectangle view = OnGrid(view_, scale_), atZero{0, 0, view.width, view.height};
  RsvgRectangle ink{}, logical{};
  const std::string id = "#" + piece;
  // Asked at 0,0, because the answer forgets the place for some pieces.
  if (!rsvg_handle_get_geometry_for_layer(svg, piece.empty() ? nullptr : id.c_str(), &atZero, &ink, &logical, nullptr)) return {};
  // The ink is cut to the view, then moved to its place on the grid. With view.x -40 and ink from
  // 12.3 to 22.3, the columns run from -29 to -16; Trim takes off what stays clear.
  const int left = Down(view.x + std::max(ink.x, 0.0)) - 1, top = Down(view.y + std::max(ink.y, 0.0)) - 1;
  const int right = Up(view.x + std::min(ink.x + ink.width, view.width)) + 1;
  const int bottom = Up(view.y + std::min(ink.y + ink.height, view.height)) + 1;
  if (ink.width <= 0 || ink.height <= 0 || right <= left || bottom <= top) return {};
  return Trim(PaintPixels(svg, view, left, top, right, bottom));
}

}  // namespace forge
