#pragma once
// Colours of log messages. Their colour tags use red, green and blue alone.

#include "game/core/words.h"

struct CustomColors {
  static constexpr Color orange{255 / 255.0f, 165 / 255.0f, 0, 1 / 255.0f};
  static constexpr Color lightOrange{255 / 255.0f, 203 / 255.0f, 121 / 255.0f, 1 / 255.0f};
  static constexpr Color purple{128 / 255.0f, 0, 128 / 255.0f, 1 / 255.0f};
  static constexpr Color lightPurple{175 / 255.0f, 94 / 255.0f, 255 / 255.0f, 1 / 255.0f};
};
