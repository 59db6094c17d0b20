#pragma once
// Text rules that never follow the system's language.

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

// A float as the shortest decimal that reads back the same, so that 0.1f is 0.1 and not 0.10000000149.
double ShortestDouble(float value);

// One value for Format: text, whole number, number or yes/no ("True" and "False").
struct FormatValue {
  enum Kind { kText, kWhole, kNumber, kBool } kind;
  std::string text;
  long long whole = 0;
  double number = 0;
  FormatValue(std::string_view v) : kind(kText), text(v) {}
  FormatValue(const std::string& v) : kind(kText), text(v) {}
  FormatValue(const char* v) : kind(kText), text(v ? v : "") {}
  FormatValue(bool v) : kind(kBool), whole(v) {}
  template <class T>
  requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) FormatValue(T v)
      : kind(kWhole), whole(static_cast<long long>(v)), number(static_cast<double>(v)) {}
  template <class T>
  requires std::is_floating_point_v<T> FormatValue(T v) : kind(kNumber), number(v) {
    if constexpr (std::is_same_v<T, float>) number = ShortestDouble(v);
  }
};

// Composite formatting: "{0}", "{0:00}", "{0:D2}", "{1:F3}", "{2:0.##}", "{{" for a brace. Halves are rounded away
// from zero. A pattern that doesn't fit its values is left as it stands where it doesn't.
std::string FormatList(std::string_view pattern, const std::vector<FormatValue>& values);
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  return FormatList(pattern, {FormatValue(values)...});
}

std::string ToLower(std::string_view text);  // UTF-8, simple case mapping
std::string ToUpper(std::string_view text);
std::string ToUpperFirst(std::string_view text);
std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, char separator, bool keepEmpty = true);
std::string Replace(std::string text, std::string_view what, std::string_view with);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// The whole text must be the number; spaces around it are allowed.
std::optional<long long> ParseWhole(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);
std::string NumberText(double value);  // shortest form that reads back the same, "." always

}  // namespace engine
