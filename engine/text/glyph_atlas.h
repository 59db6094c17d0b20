#pragma once
// GlyphAtlas: pictures of glyphs at the sizes in which they are shown, packed into textures. A glyph is drawn anew for each
// size rather than stretched, so that text stays crisp.

#include <cstdint>
#include <memory>

#include "engine/base/math.h"

namespace engine {

class Font;
class Texture;

struct GlyphPicture {
  std::shared_ptr<Texture> page;  // none: nothing to see, a space
  Box2 uv;                        // uv.min is the upper left corner
  Box2 place;                     // around the glyph's origin, in ems
};

struct GlyphAtlas {
  // `pixels`: size of an em; `outline`: how far the glyph is widened all around, in pixels. The picture stays where it is
  // until Version changes: a full atlas begins anew, with what is still shown.
  static const GlyphPicture& Find(const Font& font, std::uint32_t glyph, int pixels, int outline);
  static int Version();
  static void Upload();  // what was added since; before it is drawn
};

}  // namespace engine
