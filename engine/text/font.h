#pragma once
// Font: one font file, opened when a letter first needs it. Each script has a soft, round font of its own; a letter takes the
// first one that has it, so that all languages look like the same game.

#include <cstdint>
#include <memory>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class Font {
 public:
  static constexpr int kUnits = 1 << 16;  // shaping results: units of one em
  // None only when no font can be opened at all, which is logged.
  static const Font* For(char32_t letter, bool bold);
  static const Font* Main(bool bold) { return For(U'x', bold); }

  bool Has(char32_t letter) const;
  hb_font_t* Shaper() const { return shaper_; }
  FT_FaceRec_* Face() const { return face_; }
  float Thicker() const { return thicker_; }  // how much wider its strokes are drawn, in ems, to match the others
  // From the baseline, in ems; the lower one is negative.
  float Ascent() const { return ascent_; }
  float Descent() const { return descent_; }

 private:
  struct File;
  Font(const char* file, float thicker);
  static const Font* Open(const File& file, bool bold);
  FT_FaceRec_* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  float ascent_ = 0.8f, descent_ = -0.2f;
  float thicker_ = 0;
};

}  // namespace engine
