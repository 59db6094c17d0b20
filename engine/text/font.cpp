/*
 * Opens fonts on demand and picks one for a letter. For tries the files in a fixed order, and Open
 * keeps each result by path and weight, a failed one too, so a missing file isn't tried and logged
 * again for every letter. FreeType's face serves for drawing and for looking up letters,
 * HarfBuzz's font for shaping.
 */
#include "engine/text/font.h"

#include <ft2build.h>
#include <hb-ot.h>

#include "engine/base/log.h"
#include FT_FREETYPE_H

namespace engine {

struct Font::File {
  const char *regular, *bold;
  float thickerRegular = 0, thickerBold = 0;
};

namespace {

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

}  // namespace

Font::Font(const char* file, float thicker) : thicker_(thicker) {
  // On failure face_ and shaper_ stay null; Has then answers false and For goes on to the next
  // file.
  if (FT_New_Face(Library(), file, 0, &face_) != 0) {
    Log::Error("A font is missing; ./setup installs it", file);
    return;
  }
  hb_blob_t* blob = hb_blob_create_from_file(file);
  hb_face_t* face = hb_face_create(blob, 0);
  shaper_ = hb_font_create(face);
  hb_font_set_scale(shaper_, kUnits, kUnits);
  // The font holds its own reference to the face, and the face to the blob, so both can be let go
  // here.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  const auto em = static_cast<float>(face_->units_per_EM);
  ascent_ = static_cast<float>(face_->ascender) / em;
  descent_ = static_cast<float>(face_->descender) / em;
}

bool Font::Has(char32_t letter) const { return face_ && FT_Get_Char_Index(face_, letter) != 0; }

const Font* Font::Open(const File& file, bool bold) {
  // Never closed: texts keep pointing at them, and there are few.
  static std::map<std::pair<const char*, bool>, std::unique_ptr<Font>> open;
  // The key compares pointers, not text, which works because the table in For is static. The flag
  // parts weights that share one file but differ in thickness, as for Chinese.
  auto& font = open[{bold ? file.bold : file.regular, bold}];
  if (!font) font.reset(bold ? new Font(file.bold, file.thickerBold) : new Font(file.regular, file.thickerRegular));
  return font.get();
}

const Font* Font::For(char32_t letter, bool bold) {
#define FONTS "/usr/share/fonts/truetype/"
  static constexpr File files[] = {
      {FONTS "quicksand/Quicksand-Medium.ttf", FONTS "quicksand/Quicksand-Bold.ttf"},                   // Latin
      {FONTS "comfortaa/Comfortaa-Regular.ttf", FONTS "comfortaa/Comfortaa-Bold.ttf", 0.015f, 0.035f},  // Cyrillic, Greek
      {"/usr/share/fonts/opentype/lemonada/Lemonada-Regular.otf", "/usr/share/fonts/opentype/lemonada/Lemonada-SemiBold.otf"},  // Arabic
      {FONTS "tlwg/Loma.ttf", FONTS "tlwg/Loma-Bold.ttf"},                                                                      // Thai
      {FONTS "wqy/wqy-microhei.ttc", FONTS "wqy/wqy-microhei.ttc", 0, 0.045f},  // Chinese, Japanese, Korean
      {FONTS "dejavu/DejaVuSans.ttf", FONTS "dejavu/DejaVuSans-Bold.ttf"},      // Hebrew, symbols
  };
#undef FONTS
  const Font* first = nullptr;
  for (const File& file : files) {
    const Font* font = Open(file, bold);
    if (font->Has(letter)) return font;
    if (!first && font->Face()) first = font;
  }
  // No font has the letter: the first one that opened shows its sign for a missing glyph.
  return first;
}

}  // namespace engine
