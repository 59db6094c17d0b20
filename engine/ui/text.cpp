/*
 * Turns a string into placed letters and draws them, and finds places in it for carets and links.
 * The work runs in steps whose results are kept in Laid: Shaped shapes the string, Arranged breaks
 * it into lines and places the glyphs, and FindPictures fetches their pictures from the atlas
 * while drawing. Each step compares its inputs with those of last time, and redoing one makes the
 * later ones run again. Other code may move the corners handed out by Glyphs, and Build draws the
 * letters where they are then.
 */
#include <array>

#include "engine/base/stages.h"
#include "engine/draw/recording.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/shape.h"
#include "engine/ui/element.h"
#include "engine/ui/touching.h"
#include "engine/ui/widgets.h"

namespace engine {

REGISTER_COMPONENT(Text).Operation("Set", &Text::Set);

// The pictures that the text beside it can show by number: <sprite=0>.
class TextSprites : public Component {
 public:
  std::vector<Asset<Sprite>> sprites;
  FIELDS(sprites)
};
REGISTER_COMPONENT(TextSprites);

// What was made of a text, from the letters to the pictures on the screen. Each step is kept until what it was made from
// has changed.
struct Text::Laid {
  // Shaping
  std::string text;
  // Without shapedOnce an empty text with default settings would look as if it had been shaped
  // already.
  bool tags = true, bold = false, shapedOnce = false, noticedLinks = true;
  ShapedText shaped;
  // Lines
  struct Room {
    // What the lines depend on besides the shaped text. Colours are not among it, so changing them
    // costs no new layout.
    Vec2 size{0, 0};
    float fontSize = 0, fitDownTo = 0, lineHeight = 0;
    bool wrap = false;
    Align align = Align::MiddleCenter;
    bool operator==(const Room&) const = default;
  } room;
  bool arranged = false;
  unsigned version = 0;
  float size = 0;  // of the letters: fontSize, or less where they had to shrink
  std::vector<TextLine> lines;
  // Points to glyphs of `shaped` and is stale once that is replaced. Shapes, pens and glyphs share
  // one index.
  std::vector<const ShapedGlyph*> shapes;  // as they stand, line by line
  std::vector<float> pens;                 // where each begins
  std::vector<Glyph> glyphs;
  // Pictures
  float wantedPixels = 0;
  // Zero pixels means that the pictures have yet to be looked up.
  int pixels = 0, outline = 0, atlas = 0;
  std::vector<const GlyphPicture*> fills, outlines;
};

namespace {

// Sizes for letters that grow or shrink just now. Few, so that a springing panel does not fill the atlas.
int StepFor(float pixels) {
  // The steps run 16, 24, 36, 54 and so on: 40 pixels give 54.
  float step = 16;
  while (step < pixels) step *= 1.5f;
  return static_cast<int>(step);
}

// A box given in parts of a glyph's own, brought to where its corners are now.
void Bend(const std::array<Vec2, 4>& corners, const Box2& part, Vec2 to[4]) {
  // Corners run lower left, upper left, upper right, lower right. Three of them span the shape,
  // and `part` may reach beyond 0..1, as a picture larger than the ink does.
  const Vec2 right = corners[3] - corners[0], up = corners[1] - corners[0];
  const auto at = [&](float x, float y) { return corners[0] + right * x + up * y; };
  to[0] = at(part.min.x, part.min.y), to[1] = at(part.min.x, part.max.y);
  to[2] = at(part.max.x, part.max.y), to[3] = at(part.max.x, part.min.y);
}

}  // namespace

Text::Text() : laid_(std::make_unique<Laid>()) {}
// Defined here, where Laid is complete: the unique_ptr must be able to delete it.
Text::~Text() = default;

// Only stores the string; Shaped notices the difference when the text is next needed.
void Text::Set(std::string newText) { text = std::move(newText); }
// Corners moved through Glyphs return to their computed places with the next arrangement.
void Text::LayOutAgain() { laid_->arranged = false; }
unsigned Text::LayoutVersion() { return Arranged().version; }
std::vector<Text::Glyph>& Text::Glyphs() { return Arranged().glyphs; }

Text::Laid& Text::Shaped() const {
  Laid& laid = *laid_;
  if (laid.shapedOnce && laid.text == text && laid.tags == tags && laid.bold == bold) return laid;
  laid.text = text, laid.tags = tags, laid.bold = bold;
  const auto* own = Get<TextSprites>();
  laid.shaped = ShapedText(text, tags, bold, own ? own->sprites : std::vector<Asset<Sprite>>());
  laid.shapedOnce = true;
  // The arranged lines still point into the old shaping, so they must be rebuilt before use.
  laid.arranged = laid.noticedLinks = false;
  return laid;
}

Vec2 Text::PreferredSize() const {
  const Laid& laid = Shaped();
  // Breaking works in multiples of the font size: 200 units at size 20 are a width of 10. Three
  // lines with a line height of 1.2 then need 72 units. Shrinking by fitDownTo is not considered
  // here.
  const float width = wrap ? Area().Size().x / fontSize : kInfinity;
  std::vector<TextLine> lines;
  laid.shaped.Break(std::max(width, 0.0f), lines);
  return Vec2(laid.shaped.NaturalWidth(), static_cast<float>(lines.size()) * lineHeight) * fontSize;
}

Text::Laid& Text::Arranged() {
  Laid& laid = Shaped();
  const Box2 area = Area();
  const Laid::Room room{area.Size(), fontSize, fitDownTo, lineHeight, wrap, align};
  if (laid.arranged && laid.room == room) return laid;
  laid.room = room;
  laid.arranged = true;
  ++laid.version;

  // Breaks the lines at a trial size, leaves them in `laid` and tells whether they fit. Half a
  // unit of tolerance absorbs rounding; a word cut in two counts as not fitting.
  const auto breakLines = [&](float size) {
    laid.size = size;
    laid.shaped.Break(wrap ? std::max(room.size.x, 0.0f) / size : kInfinity, laid.lines);
    const float height = static_cast<float>(laid.lines.size()) * lineHeight * size;
    return height <= room.size.y + 0.5f && std::none_of(laid.lines.begin(), laid.lines.end(), [&](const TextLine& line) {
             return line.cutsWord || line.width * size > room.size.x + 0.5f;
           });
  };
  // Shrinks by 5 percent at a time, ending exactly on the limit: 40 with a limit of 30 tries 40,
  // 38, 36.1 and so on, and 30 last. The last try stays even if it doesn't fit. Without a limit
  // there is a single try.
  for (float size = fontSize; !breakLines(size) && fitDownTo > 0 && size > fitDownTo;) size = std::max(fitDownTo, size * 0.95f);

  laid.shapes.clear(), laid.pens.clear(), laid.glyphs.clear();
  laid.pixels = 0;                                                                        // pictures are looked up anew
  const int across = static_cast<int>(align) % 3, upright = static_cast<int>(align) / 3;  // 0 = left or lower
  const float pitch = lineHeight * laid.size, height = pitch * static_cast<float>(laid.lines.size());
  // The middle of the top line, as y points up. Two lines of pitch 20, centred in a height of 100
  // from 0, have their middles at 60 and 40.
  float middle = area.min.y + (room.size.y - height) * 0.5f * static_cast<float>(upright) + height - pitch * 0.5f;
  for (const TextLine& line : laid.lines) {
    const float left = area.min.x + (room.size.x - line.width * laid.size) * 0.5f * static_cast<float>(across);
    // Centres the span from descent to ascent on the line: with 0.8 and -0.2 at size 20, the
    // baseline lies 6 below the middle.
    const float baseline = middle - (laid.shaped.Ascent() + laid.shaped.Descent()) * 0.5f * laid.size;
    laid.shaped.EachGlyph(line, [&](const ShapedGlyph& shape, float x) {
      const Vec2 origin = Vec2(left, baseline) + (Vec2(x, 0) + shape.shift) * laid.size;
      const Vec2 min = origin + shape.ink.min * laid.size, max = origin + shape.ink.max * laid.size;
      laid.shapes.push_back(&shape);
      laid.pens.push_back(left + x * laid.size);
      // Glyphs without width, such as spaces, are kept as invisible, so that the indices match and
      // carets can stand at them.
      laid.glyphs.push_back({{min, {min.x, max.y}, max, {max.x, min.y}}, baseline, min.x < max.x});
    });
    middle -= pitch;
  }
  return laid;
}

// --- drawing -----------------------------------------------------------------------------------------

// Letters at rest are drawn at exactly their size. While it changes, the nearest larger step is scaled down.
void Text::FindPictures(Laid& laid, float pixelsPerUnit) {
  const float wanted = std::min(laid.size * pixelsPerUnit, 256.0f);
  // A change of up to 1 percent since the last drawing counts as rest, and so does the first
  // drawing.
  const bool rests = std::abs(wanted - laid.wantedPixels) <= 0.01f * wanted || laid.wantedPixels == 0;
  laid.wantedPixels = wanted;
  const auto now = static_cast<float>(laid.pixels);
  // Growing from 40 to 44 pixels picks the step 54, which then serves while the wanted size is
  // above 18 and up to 54. Once at rest, the letters get 44 exactly.
  const int pixels = rests                               ? std::max(1, static_cast<int>(std::lround(wanted)))
                     : now >= wanted && now < 3 * wanted ? laid.pixels
                                                         : StepFor(wanted);
  const bool lined = outlineWidth > 0 && outline.a > 0;
  // The outline in picture pixels: a width of 1 at size 20, drawn with 40 pixels, becomes 2, and
  // it is never less than 1.
  const int width = lined ? std::max(1, static_cast<int>(std::lround(outlineWidth / laid.size * static_cast<float>(pixels)))) : 0;
  if (pixels == laid.pixels && width == laid.outline && laid.atlas == GlyphAtlas::Version()) return;
  laid.pixels = pixels, laid.outline = width, laid.atlas = GlyphAtlas::Version();
  laid.fills.clear(), laid.outlines.clear();
  for (const ShapedGlyph* shape : laid.shapes) {
    static const GlyphPicture none;
    // Shapes without a font get an empty picture, which keeps this list in step with `shapes`.
    laid.fills.push_back(shape->font ? &GlyphAtlas::Find(*shape->font, shape->id, pixels, 0) : &none);
    if (lined) laid.outlines.push_back(shape->font ? &GlyphAtlas::Find(*shape->font, shape->id, pixels, width) : &none);
  }
  GlyphAtlas::Upload();
}

void Text::Build(DrawList& list) {
  if (text.empty()) return;
  Laid& laid = Arranged();
  const Mat4& world = object().WorldMatrix();
  // The length of the matrix's second column is the vertical scale; letters less than a pixel high
  // are not drawn.
  const float pixelsPerUnit = glm::length(Vec3(world[1])) * list.state().PixelsPerUnit(Vec3(world[3]));
  if (laid.size * pixelsPerUnit < 1) return;
  FindPictures(laid, pixelsPerUnit);

  const auto draw = [&](std::size_t i, const std::shared_ptr<Texture>& page, const Box2& place, const Box2& uv, const Color& tint) {
    const Box2& ink = laid.shapes[i]->ink;
    Vec2 flat[4];
    // Picture and ink boxes are both in multiples of the font size. Dividing by the ink turns the
    // picture's box into parts of the glyph, so it follows corners that were moved. Callers must
    // leave out invisible glyphs, whose ink has no width to divide by.
    Bend(laid.glyphs[i].corners, {(place.min - ink.min) / ink.Size(), (place.max - ink.min) / ink.Size()}, flat);
    Vec3 corners[4];
    for (int c = 0; c < 4; ++c) corners[c] = Vec3(world * Vec4(flat[c], 0, 1));
    list.Quad(page, corners, uv, tint);
  };
  const Color base = ShownColor();
  for (std::size_t i = 0; i < laid.outlines.size(); ++i)  // all of them first: no letter's outline covers its neighbour
    if (const GlyphPicture& picture = *laid.outlines[i]; picture.page && laid.glyphs[i].visible)
      draw(i, picture.page, picture.place, picture.uv, outline.WithAlpha(outline.a * base.a));
  for (std::size_t i = 0; i < laid.shapes.size(); ++i) {
    if (!laid.glyphs[i].visible) continue;
    const LetterStyle& style = laid.shaped.StyleOf(*laid.shapes[i]);
    const GlyphPicture& picture = *laid.fills[i];
    // A colour from a tag replaces the text's own but still fades with its alpha.
    const Color letters = style.colored ? style.color.WithAlpha(style.color.a * base.a) : base;
    if (style.icon >= 0) {
      if (const auto& icon = laid.shaped.Source().icons[static_cast<std::size_t>(style.icon)])
        draw(i, icon->texture, laid.shapes[i]->ink, icon->uv, style.tinted ? letters : Color(1, 1, 1, base.a));
    } else if (picture.page) {
      draw(i, picture.page, picture.place, picture.uv, letters);
    }
  }
}

// --- places ------------------------------------------------------------------------------------------

Vec2 Text::CaretPlace(std::size_t byte) {
  const Laid& laid = Arranged();
  const auto& letters = laid.shaped.Source().letters;
  const ShapedGlyph* last = nullptr;
  Vec2 end = Area().Center();
  // With no glyphs, the caret stands where the alignment would put the text: at the left, the
  // middle or the right.
  if (laid.shapes.empty()) {
    const float across = static_cast<float>(static_cast<int>(align) % 3) * 0.5f;
    return {Lerp(Area().min.x, Area().max.x, across), end.y - (laid.shaped.Ascent() + laid.shaped.Descent()) * 0.5f * laid.size};
  }
  for (std::size_t i = 0; i < laid.shapes.size(); ++i) {
    const ShapedGlyph& shape = *laid.shapes[i];
    const bool leftwards = laid.shaped.IsRightToLeft(shape.letter);
    const float from = laid.pens[i], to = from + shape.advance * laid.size;
    // The caret stands at the edge where the letter begins, which is the right one for
    // right-to-left writing.
    if (letters[shape.letter].byte == byte) return {leftwards ? to : from, laid.glyphs[i].baseline};
    // Glyphs stand in visual order, so letter numbers decide which one comes last before `byte`.
    // Its far edge is the answer if no letter begins there: for byte 2 of "ab", the place after
    // the b.
    if (letters[shape.letter].byte > byte || (last && last->letter > shape.letter)) continue;
    last = &shape;
    end = {leftwards ? from : to, laid.glyphs[i].baseline};
  }
  return end;
}

std::size_t Text::ByteAt(Vec2 place) {
  const Laid& laid = Arranged();
  // Starts with the end of the text, which is also the answer when there are no glyphs. Only
  // horizontal distance counts, and on a tie the earlier candidate stays.
  std::size_t best = text.size();
  float nearest = std::abs(CaretPlace(best).x - place.x);
  for (const ShapedGlyph* shape : laid.shapes) {
    const std::size_t byte = laid.shaped.Source().letters[shape->letter].byte;
    const float distance = std::abs(CaretPlace(byte).x - place.x);
    if (distance < nearest) nearest = distance, best = byte;
  }
  return best;
}

// The result refers to the kept shaping or to a shared empty string; copy it if the text may be
// shaped again.
const std::string& Text::LinkAt(Vec2 place) {
  static const std::string none;
  const Laid& laid = Arranged();
  for (std::size_t i = 0; i < laid.shapes.size(); ++i) {
    const int link = laid.shaped.StyleOf(*laid.shapes[i]).link;
    const float from = laid.pens[i], to = from + laid.shapes[i]->advance * laid.size;
    const float above = place.y - laid.glyphs[i].baseline;
    // From the baseline to the middle of the line. Half a line height on either side belongs to
    // the line, so neighbouring lines meet without overlapping.
    const float middle = (laid.shaped.Ascent() + laid.shaped.Descent()) * 0.5f * laid.size;
    if (link >= 0 && place.x >= from && place.x <= to && std::abs(above - middle) <= lineHeight * laid.size * 0.5f)
      return laid.shaped.Source().links[static_cast<std::size_t>(link)];
  }
  return none;
}

// --- links -------------------------------------------------------------------------------------------

// Takes taps for texts with links. Others must let them pass to the button they stand on, so this is a component of its own
// that is there only when needed.
class TextLinks : public Component {
 public:
  void OnPointerClick(PointerEvent& event) override {
    Text* text = Get<Text>();
    Vec2 place;
    if (!text || !PlaceOn(object(), event.position, place)) return;
    // A copy, since a handler that changes the text may cause the original to be replaced while it
    // is still in use.
    if (const std::string link = text->LinkAt(place); !link.empty()) text->onLink(link);
  }
};

AT_STAGE(Layout, -10, [] { EachRunning<Text>([](Text& text) { text.NoticeLinks(); }); });

void Text::NoticeLinks() {
  Laid& laid = Shaped();
  // Shaping clears the flag, so the links are looked at once for each new shaping. A text that
  // loses its links keeps the component, switched off.
  if (std::exchange(laid.noticedLinks, true)) return;
  const bool wanted = !laid.shaped.Source().links.empty();
  auto* links = Get<TextLinks>();
  if (!links && wanted) links = &object().Add<TextLinks>();
  if (links) links->SetEnabled(wanted);
}

}  // namespace engine
