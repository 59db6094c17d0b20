#pragma once
// MathUtils: numbers as people and older versions wrote them, with a point or a comma for the fraction.

#include <string>

namespace Quillon {

struct MathUtils {
  // Where both stand in a text, the last one begins the fraction and the others group digits.
  static double ParseDouble(const std::string& text, double default_val);
  static float ParseFloat(const std::string& text, float default_val);
};

}  // namespace Quillon
