#pragma once
// Markup: a text with tags, taken apart into letters and what holds for each of them.
//
//   <color=#ff0000>red</color>, <b>bold</b>, <icon=ui/coin>, <link=rules>read the rules</link>
//   <icon=ui/coin, tint=1>: in the colour of the letters around it; <sprite=0>: the first of the element's TextSprites
//
// Anything else in angle brackets is text like any other.

#include <string>
#include <vector>

#include "engine/base/asset.h"
#include "engine/base/math.h"
#include "engine/draw/sprite.h"

namespace engine {

struct LetterStyle {
  bool bold = false, colored = false;
  Color color;
  int link = -1, icon = -1;  // into the lists of the text
  bool tinted = false;       // an icon in the colour of the letters around it
  bool operator==(const LetterStyle&) const = default;
};

struct Letter {
  char32_t code = 0;
  std::uint32_t byte = 0;   // where it begins in the source
  std::uint32_t style = 0;  // into the styles of the text
};
inline constexpr char32_t kIconLetter = 0xFFFC;

struct MarkedText {
  std::vector<Letter> letters;
  std::vector<LetterStyle> styles;
  std::vector<std::string> links;
  std::vector<Asset<Sprite>> icons;
};

MarkedText ReadMarkup(std::string_view text, bool tags, bool bold, const std::vector<Asset<Sprite>>& sprites = {});

}  // namespace engine
