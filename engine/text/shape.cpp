/*
 * Turns a marked-up text into shaped glyphs and cuts it into lines. The constructor splits each
 * paragraph into runs of one font, script, weight and direction, lets HarfBuzz shape them and
 * books every advance on a letter in widths_. Break works from these widths, so the text can be
 * broken to another width without being shaped again. Runs and letters stay in reading order;
 * Order gives the order on screen for one line.
 */
#include "engine/text/shape.h"

#include <fribidi.h>
#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/utf16.h>

#include <numeric>

namespace engine {
namespace {

// An icon stands a little above and below the letters around it.
constexpr float kIconLow = -0.2f, kIconHeight = 1.1f, kIconGap = 0.08f;

bool IsSpace(char32_t code) { return code == ' ' || code == '\t' || code == 0x3000; }

hb_script_t ScriptOf(char32_t code) { return hb_unicode_script(hb_unicode_funcs_get_default(), code); }
bool IsShared(hb_script_t script) {  // digits, spaces, marks: they go with the letters around them
  return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
}
bool IsUnseen(char32_t code) {
  return code < ' ' || hb_unicode_general_category(hb_unicode_funcs_get_default(), code) == HB_UNICODE_GENERAL_CATEGORY_FORMAT;
}

// Gives shared signs the script of the letter before them, and at the beginning that of the first
// letter with a script of its own: in "12 да" the digits and the space count as Cyrillic. Without
// such a letter all is Latin.
std::vector<hb_script_t> ScriptsOf(const std::vector<std::uint32_t>& codes) {
  std::vector<hb_script_t> scripts(codes.size());
  hb_script_t around = HB_SCRIPT_LATIN;
  for (std::uint32_t code : codes)
    if (!IsShared(ScriptOf(code))) {
      around = ScriptOf(code);
      break;
    }
  for (std::size_t i = 0; i < codes.size(); ++i) {
    if (const hb_script_t own = ScriptOf(codes[i]); !IsShared(own)) around = own;
    scripts[i] = around;
  }
  return scripts;
}

// Even levels run left to right, odd ones right to left. If FriBidi fails, all is taken as left to
// right.
std::vector<FriBidiLevel> LevelsOf(const std::vector<std::uint32_t>& codes) {
  const auto length = static_cast<FriBidiStrIndex>(codes.size());
  std::vector<FriBidiCharType> types(codes.size());
  std::vector<FriBidiBracketType> brackets(codes.size());
  std::vector<FriBidiLevel> levels(codes.size());
  fribidi_get_bidi_types(codes.data(), length, types.data());
  fribidi_get_bracket_types(codes.data(), length, types.data(), brackets.data());
  FriBidiParType direction = FRIBIDI_PAR_WLTR;  // as the first letter has it
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
    std::fill(levels.begin(), levels.end(), FriBidiLevel{0});
  return levels;
}

float Ems(int units) { return static_cast<float>(units) / Font::kUnits; }

}  // namespace

ShapedText::ShapedText(std::string_view text, bool tags, bool bold, const std::vector<Asset<Sprite>>& sprites)
    : source_(ReadMarkup(text, tags, bold, sprites)) {
  widths_.resize(source_.letters.size());
  if (const Font* font = Font::Main(bold)) ascent_ = font->Ascent(), descent_ = font->Descent();
  const auto count = static_cast<std::uint32_t>(source_.letters.size());
  // i goes up to count itself, so that the last paragraph is ended without a line break after it.
  // Line breaks belong to no run and have no width.
  for (std::uint32_t from = 0, i = 0; i <= count; ++i) {
    if (i < count && source_.letters[i].code != '\n') continue;
    if (i > from) ShapeParagraph(from, i);
    naturalWidth_ = std::max(naturalWidth_, WidthOf(from, i));
    from = i + 1;
  }
}

void ShapedText::ShapeParagraph(std::uint32_t from, std::uint32_t to) {
  std::vector<std::uint32_t> codes;
  for (std::uint32_t i = from; i < to; ++i) codes.push_back(source_.letters[i].code);
  const auto scripts = ScriptsOf(codes);
  const auto levels = LevelsOf(codes);
  // Empty and without a font: the first letter doesn't continue it, and ShapeRun drops it.
  Run run{from, from};
  for (std::uint32_t i = from; i < to; ++i) {
    const std::uint32_t code = codes[i - from];
    Run next{i, i, static_cast<std::uint8_t>(levels[i - from]), nullptr, scripts[i - from], source_.styles[source_.letters[i].style].bold};
    // Whoever can show a letter goes on, so that digits and commas look like the words around them.
    const bool goesOn = run.font && next.script == run.script && next.bold == run.bold;
    // The current font is asked first, even if For would prefer another. An icon has no font, so
    // it neither continues a run nor is continued, and gets one to itself.
    if (IconOf(i) < 0) next.font = goesOn && (run.font->Has(code) || IsUnseen(code)) ? run.font : Font::For(code, next.bold);
    if (goesOn && next.font == run.font && next.level == run.level) continue;
    run.to = i;
    ShapeRun(run);
    run = next;
  }
  run.to = to;
  ShapeRun(run);
}

void ShapedText::ShapeRun(Run run) {
  if (run.from == run.to) return;
  run.firstGlyph = static_cast<std::uint32_t>(glyphs_.size());
  if (run.font) AddLetters(run);
  else if (IconOf(run.from) >= 0) AddIcon(run.from);
  run.glyphCount = static_cast<std::uint32_t>(glyphs_.size()) - run.firstGlyph;
  runs_.push_back(run);
}

void ShapedText::AddIcon(std::uint32_t letter) {
  const Asset<Sprite>& icon = source_.icons[static_cast<std::size_t>(IconOf(letter))];
  // A sprite of 64 by 32 becomes 2.2 ems wide, and with the gaps the letter takes 2.36. Without a
  // height there is no ratio, and the width is 0.
  const float width = icon && icon->size.y > 0 ? icon->size.x / icon->size.y * kIconHeight : 0;
  const Box2 ink{{kIconGap, kIconLow}, {kIconGap + width, kIconLow + kIconHeight}};
  widths_[letter] = width + 2 * kIconGap;
  glyphs_.push_back({nullptr, 0, letter, widths_[letter], {0, 0}, ink});
}

void ShapedText::AddLetters(const Run& run) {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_reset(buffer);
  // Clusters are numbers in the whole text, so a glyph leads straight back to its letter in
  // widths_. Control characters such as a tab are shaped as spaces.
  for (std::uint32_t i = run.from; i < run.to; ++i) hb_buffer_add(buffer, std::max(source_.letters[i].code, U' '), i);
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_set_direction(buffer, run.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, static_cast<hb_script_t>(run.script));
  hb_shape(run.font->Shaper(), buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  for (unsigned i = 0; i < count; ++i) {
    hb_glyph_extents_t box{};
    hb_font_get_glyph_extents(run.font->Shaper(), infos[i].codepoint, &box);
    // HarfBuzz measures height downwards as a negative number, so the sum is the lower edge.
    const Box2 ink{{Ems(box.x_bearing), Ems(box.y_bearing + box.height)}, {Ems(box.x_bearing + box.width), Ems(box.y_bearing)}};
    const float advance = Ems(places[i].x_advance);
    glyphs_.push_back({run.font, infos[i].codepoint, infos[i].cluster, advance, {Ems(places[i].x_offset), Ems(places[i].y_offset)}, ink});
    // A ligature, or a letter joined with its marks, books its advance on the first letter and
    // leaves 0 on the others. BreakParagraph relies on these zeros.
    widths_[infos[i].cluster] += advance;
  }
}

float ShapedText::WidthOf(std::uint32_t from, std::uint32_t to) const {
  return std::accumulate(widths_.begin() + from, widths_.begin() + to, 0.0f);
}

// --- lines -------------------------------------------------------------------------------------------

void ShapedText::Break(float width, std::vector<TextLine>& lines) const {
  lines.clear();
  const auto count = static_cast<std::uint32_t>(source_.letters.size());
  for (std::uint32_t from = 0, i = 0; i <= count; ++i) {
    if (i < count && source_.letters[i].code != '\n') continue;
    BreakParagraph(from, i, width, lines);
    from = i + 1;
  }
}

void ShapedText::BreakParagraph(std::uint32_t from, std::uint32_t to, float width, std::vector<TextLine>& lines) const {
  const float limit = width + 0.001f;
  // Ends a line before end and begins the next one there. Spaces where a line is broken belong to
  // neither; those at the end of a paragraph stay.
  const auto finish = [&](std::uint32_t end, bool cutsWord) {
    std::uint32_t last = end;
    if (end < to)
      while (last > from && IsSpace(source_.letters[last - 1].code)) --last;
    lines.push_back({from, last, WidthOf(from, last), cutsWord});
    from = end;
  };
  // With letters 1 wide and a width of 4, "to be or" overflows at the e, goes back to the break
  // before the b and gives "to"; then "be" and "or" follow.
  while (WidthOf(from, to) > limit) {
    FindBreaks();
    float used = 0;
    std::uint32_t i = from, lastBreak = from;
    for (; i < to; ++i) {
      if (i > from && mayBreak_[i]) lastBreak = i;
      used += widths_[i];
      // Spaces may hang over the edge; finish cuts them off.
      if (used > limit && !IsSpace(source_.letters[i].code)) break;
    }
    if (i == to) break;  // only spaces reach out
    const bool cutsWord = lastBreak == from;
    if (cutsWord) {  // a letter is never parted from its marks
      while (i > from && widths_[i] == 0) --i;
      // Takes at least one letter, or a width narrower than a letter would loop for ever.
      lastBreak = std::max(i, from + 1);
      while (lastBreak < to && widths_[lastBreak] == 0) ++lastBreak;
      if (lastBreak == to) break;
    }
    finish(lastBreak, cutsWord);
  }
  // Runs for an empty paragraph too, which so gets a line of its own.
  finish(to, false);
}

// Where a line may end is a matter of each language: Chinese breaks between signs, Thai between words without spaces.
void ShapedText::FindBreaks() const {
  if (!mayBreak_.empty()) return;
  // Worked out once for the whole text and kept for later calls. The extra entry stands for the
  // end, so even an empty text isn't worked out again.
  mayBreak_.resize(source_.letters.size() + 1);
  std::vector<UChar> wide;
  std::vector<std::uint32_t> letterAt;
  // ICU counts UTF-16 units: a letter beyond the basic plane takes two, and both lead back to it.
  // If letter 0 is such a one, letter 1 stands at unit 2.
  for (std::uint32_t i = 0; i < source_.letters.size(); ++i) {
    const char32_t code = source_.letters[i].code;
    if (!U_IS_BMP(code)) wide.push_back(U16_LEAD(code)), letterAt.push_back(i);
    wide.push_back(static_cast<UChar>(U_IS_BMP(code) ? code : U16_TRAIL(code))), letterAt.push_back(i);
  }
  letterAt.push_back(static_cast<std::uint32_t>(source_.letters.size()));
  UErrorCode error = U_ZERO_ERROR;
  static UBreakIterator* breaks = ubrk_open(UBRK_LINE, "en", nullptr, 0, &error);  // kept: opening one takes long
  if (!breaks) return;
  error = U_ZERO_ERROR;
  // The iterator refers to wide without copying it, so wide must last through the loop below.
  ubrk_setText(breaks, wide.data(), static_cast<int>(wide.size()), &error);
  for (int at = ubrk_first(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) mayBreak_[letterAt[static_cast<std::size_t>(at)]] = true;
}

// --- directions --------------------------------------------------------------------------------------

// From the highest level down, whatever lies on it or above is turned round.
void ShapedText::Order(const TextLine& line, std::vector<const Run*>& pieces) const {
  // Takes whole runs, even if they reach beyond the line. pieces must come in empty, as all that
  // is in it gets turned.
  int highest = 0;
  for (const Run& run : runs_)
    if (run.from < line.to && run.to > line.from) {
      pieces.push_back(&run);
      highest = std::max<int>(highest, run.level);
    }
  // Take A B C D with levels 0 1 2 1: level 2 turns C alone, level 1 turns B C D, which gives A D
  // C B.
  for (int level = highest; level > 0; --level)
    for (auto from = pieces.begin(); from != pieces.end();) {
      const auto begin = std::find_if(from, pieces.end(), [&](const Run* run) { return run->level >= level; });
      from = std::find_if(begin, pieces.end(), [&](const Run* run) { return run->level < level; });
      std::reverse(begin, from);
    }
}

// A letter outside all runs, such as a line break, counts as left to right.
bool ShapedText::IsRightToLeft(std::uint32_t letter) const {
  for (const Run& run : runs_)
    if (letter >= run.from && letter < run.to) return run.level & 1;
  return false;
}

}  // namespace engine
