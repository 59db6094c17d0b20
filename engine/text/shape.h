#pragma once
// ShapedText: a text turned into glyphs, whatever its language, and broken into lines. Lengths are ems, so one shaping serves
// all sizes: only the lines depend on how much room there is.

#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/markup.h"

namespace engine {

struct ShapedGlyph {
  const Font* font = nullptr;  // none: an icon
  std::uint32_t id = 0;
  std::uint32_t letter = 0;  // the first one it stands for
  float advance = 0;
  Vec2 shift{0, 0};  // of marks, from where the pen is
  Box2 ink;          // what it covers, around its origin on the baseline
};

struct TextLine {
  std::uint32_t from = 0, to = 0;  // letters
  float width = 0;                 // without the spaces at a break
  bool cutsWord = false;           // a word was longer than the line
};

class ShapedText {
 public:
  ShapedText() = default;
  ShapedText(std::string_view text, bool tags, bool bold, const std::vector<Asset<Sprite>>& sprites = {});

  const MarkedText& Source() const { return source_; }
  const LetterStyle& StyleOf(const ShapedGlyph& glyph) const { return source_.styles[source_.letters[glyph.letter].style]; }
  // Lines no wider than `width`; with infinity only the text's own breaks count. There is always one.
  void Break(float width, std::vector<TextLine>& lines) const;
  float NaturalWidth() const { return naturalWidth_; }
  // Calls place(glyph, x) for everything in a line, from left to right as it is read on the screen.
  template <class Do>
  void EachGlyph(const TextLine& line, Do&& place) const {
    float x = 0;
    std::vector<const Run*> pieces;
    Order(line, pieces);
    for (const Run* run : pieces)
      for (std::uint32_t i = run->firstGlyph; i < run->firstGlyph + run->glyphCount; ++i) {
        const ShapedGlyph& glyph = glyphs_[i];
        if (glyph.letter < line.from || glyph.letter >= line.to) continue;
        place(glyph, x);
        x += glyph.advance;
      }
  }
  bool IsRightToLeft(std::uint32_t letter) const;
  float Ascent() const { return ascent_; }
  float Descent() const { return descent_; }

 private:
  // Letters that are shaped together: same font, same direction, same script.
  struct Run {
    std::uint32_t from = 0, to = 0;
    std::uint8_t level = 0;      // of writing direction: odd ones go to the left
    const Font* font = nullptr;  // none: an icon
    std::uint32_t script = 0;
    bool bold = false;
    std::uint32_t firstGlyph = 0, glyphCount = 0;
  };
  void ShapeParagraph(std::uint32_t from, std::uint32_t to);
  void ShapeRun(Run run);
  void AddIcon(std::uint32_t letter);
  void AddLetters(const Run& run);
  int IconOf(std::uint32_t letter) const { return source_.styles[source_.letters[letter].style].icon; }
  void FindBreaks() const;
  void BreakParagraph(std::uint32_t from, std::uint32_t to, float width, std::vector<TextLine>& lines) const;
  void Order(const TextLine& line, std::vector<const Run*>& pieces) const;
  float WidthOf(std::uint32_t from, std::uint32_t to) const;

  MarkedText source_;
  std::vector<ShapedGlyph> glyphs_;
  std::vector<Run> runs_;
  std::vector<float> widths_;           // per letter; a glyph for several counts with the first
  mutable std::vector<bool> mayBreak_;  // before each letter; made when a line is too long for the first time
  float naturalWidth_ = 0, ascent_ = 0.8f, descent_ = -0.2f;
};

}  // namespace engine
