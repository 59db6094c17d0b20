/*
 * Reads a number from text with either a point or a comma before the fraction, giving the caller's
 * default when there is none.
 */
#include "kit/core/math_utils.h"

namespace Quillon {

double MathUtils::ParseDouble(const std::string& text, double default_val) {
  std::string plain = text;
  if (const auto last = plain.find_last_of(".,"); last != plain.npos) {
    // "1.234,5" ends with a comma group, so points go: "1234,5", then "1234.5".
    const char grouping = plain[last] == ',' ? '.' : ',';
    std::erase(plain, grouping);
    plain = engine::Replace(plain, ",", ".");
  }
  if (const auto value = engine::ParseNumber(plain)) return *value;
  engine::Log::Message("ParseDouble parse failed with error: not a number", text);
  return default_val;
}
float MathUtils::ParseFloat(const std::string& text, float default_val) {
  const auto value = static_cast<float>(ParseDouble(text, default_val));
  return std::isnan(value) ? default_val : value;
}

}  // namespace Quillon
