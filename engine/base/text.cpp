/*
 * Turns values and patterns into text and text back into values, all on UTF-8 strings. FormatList
 * cuts a pattern into slots and hands each fitting value to Shown, which passes numbers with a
 * format on to Fixed or ByPicture; both take their rounded digits from DigitsOf. Case changes go
 * through MapAll, one character at a time. Parsing rests on ParseAll, which FormatList and Shown
 * also use to read slot numbers and digit counts. The functions share no state but the locale
 * object that PlainRules creates.
 */
#include "engine/base/text.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

// Case rules that are the same on every machine, whatever language it speaks.
locale_t PlainRules() {
  // Created on the first call and kept until the process ends; the static makes this happen once,
  // even if several threads arrive together.
  static const locale_t rules = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return rules;
}

void AppendCharacter(std::string& out, char32_t c) {
  if (c < 0x80) out += static_cast<char>(c);
  else if (c < 0x800) out += {static_cast<char>(0xC0 | c >> 6), static_cast<char>(0x80 | (c & 0x3F))};
  else if (c < 0x10000)
    out += {static_cast<char>(0xE0 | c >> 12), static_cast<char>(0x80 | (c >> 6 & 0x3F)), static_cast<char>(0x80 | (c & 0x3F))};
  else
    out += {static_cast<char>(0xF0 | c >> 18), static_cast<char>(0x80 | (c >> 12 & 0x3F)), static_cast<char>(0x80 | (c >> 6 & 0x3F)),
            static_cast<char>(0x80 | (c & 0x3F))};
}

// The length of the character that begins the text; 1 for a byte that is no valid beginning.
std::size_t CharacterLength(std::string_view text) {
  // The text must not be empty. A sequence that is cut off by the end or lacks a continuation byte
  // counts as 1, so the caller moves on by a single byte and finds the next character again.
  const auto lead = static_cast<unsigned char>(text[0]);
  const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
  if (length > text.size()) return 1;
  for (std::size_t i = 1; i < length; ++i)
    if ((text[i] & 0xC0) != 0x80) return 1;
  return length;
}

template <class Map>
void MapCharacter(std::string& out, std::string_view character, Map map) {
  if (character.size() == 1) {
    const auto byte = static_cast<unsigned char>(character[0]);
    // A lone byte from 0x80 up is no character by itself; it is copied unchanged rather than
    // mapped.
    out += byte < 0x80 ? static_cast<char>(map(byte, PlainRules())) : character[0];
    return;
  }
  // The shift leaves just the payload bits of the lead byte: for two bytes 0xFF >> 3 is 0x1F. C3
  // A9 thus gives 3, then 3 << 6 | 0x29 = 0xE9.
  char32_t code = static_cast<unsigned char>(character[0]) & (0xFF >> (character.size() + 1));
  for (char c : character.substr(1)) code = code << 6 | (static_cast<unsigned char>(c) & 0x3F);
  AppendCharacter(out, static_cast<char32_t>(map(static_cast<wint_t>(code), PlainRules())));
}

template <class Map>
std::string MapAll(std::string_view text, Map map) {
  std::string out;
  // Just a first guess, as a mapped character may take a different number of bytes.
  out.reserve(text.size());
  while (!text.empty()) {
    const std::size_t length = CharacterLength(text);
    MapCharacter(out, text.substr(0, length), map);
    text.remove_prefix(length);
  }
  return out;
}

// Whole and fractional digits of a number, rounded to so many places with halves away from zero.
struct Digits {
  std::string whole, part;
  bool negative;
};
// The value must be finite, which Shown checks before it comes here. Rounding works on the
// shortest decimal text, not on the binary value: 1.005 to two places is "1.005", the first
// dropped digit is 5, and the result is 1.01.
Digits DigitsOf(double value, int places) {
  // Room for the longest fixed form of a double: about 309 digits before the point, or well over
  // 300 after it for the tiniest values.
  char buffer[400];
  const auto end = std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::fixed).ptr;
  const std::string_view text(buffer, end);
  const auto dot = text.find('.');
  std::string all(text.substr(0, dot)), part(dot == text.npos ? "" : text.substr(dot + 1));
  std::size_t wholeLength = all.size();
  const bool up = part.size() > static_cast<std::size_t>(places) && part[places] >= '5';
  part.resize(places, '0');
  all += part;
  // The carry runs through whole and fractional digits as one string. 9.99 to one place starts as
  // "99", turns to "00" and gets a 1 in front; wholeLength grows to 2, which splits "100" into 10
  // and 0.
  if (up) {
    std::size_t i = all.size();
    while (i > 0 && all[i - 1] == '9') all[--i] = '0';
    if (i > 0) ++all[i - 1];
    else all.insert(0, "1"), ++wholeLength;
  }
  // What rounds to zero loses its sign: -0.004 to two places is 0.00, not -0.00.
  const bool isZero = all.find_first_not_of('0') == all.npos;
  return {all.substr(0, wholeLength), all.substr(wholeLength), value < 0 && !isZero};
}

std::string Fixed(double value, int places) {
  const Digits digits = DigitsOf(value, places);
  return (digits.negative ? "-" : "") + digits.whole + (places ? "." + digits.part : "");
}

// "00", "0.0", "0.##", ".##": 0 is a digit that is always there, # one that may fail. Anything before and after stays.
std::string ByPicture(double value, std::string_view picture) {
  const auto first = picture.find_first_of("0#.");
  if (first == picture.npos) return std::string(picture);
  const auto last = picture.find_last_of("0#.") + 1;
  const std::string_view core = picture.substr(first, last - first);
  const auto dot = std::min(core.find('.'), core.size());
  const std::string_view before = core.substr(0, dot), after = core.substr(std::min(dot + 1, core.size()));
  Digits digits = DigitsOf(value, static_cast<int>(after.size()));

  // Counts from the leftmost 0 to the point, so "#00" demands two digits. A lone zero is cleared
  // first and comes back by padding if demanded: 0.5 is "0.5" with "0.##" but ".5" with ".##".
  const auto must = before.find('0') == before.npos ? 0 : before.size() - before.find('0');
  if (digits.whole == "0") digits.whole.clear();
  if (digits.whole.size() < must) digits.whole.insert(0, must - digits.whole.size(), '0');
  // Trailing zeros are dropped back to the last 0 of the picture: 3.5 with "0.##" has the digits
  // "50" and ends as 3.5, while "0.00" keeps both.
  const std::size_t keep = after.rfind('0') == after.npos ? 0 : after.rfind('0') + 1;
  while (digits.part.size() > keep && digits.part.back() == '0') digits.part.pop_back();

  std::string out(picture.substr(0, first));
  // The sign goes before the literal text too: -5 with "$0" is "-$5".
  if (digits.negative) out.insert(0, "-");
  out += digits.whole + (digits.part.empty() ? "" : "." + digits.part);
  return out.append(picture.substr(last));
}

std::string Shown(const FormatValue& value, std::string_view how) {
  if (value.kind == FormatValue::kText) return value.text;
  if (value.kind == FormatValue::kBool) return value.whole ? "True" : "False";
  const bool isWhole = value.kind == FormatValue::kWhole;
  if (how.empty()) return isWhole ? std::to_string(value.whole) : NumberText(value.number);
  if (!std::isfinite(value.number)) return NumberText(value.number);
  // F and D count as letters just when a whole number or nothing follows; otherwise the format is
  // taken as a picture.
  const auto count = ParseWhole(how.substr(1));
  const char letter = count || how.size() == 1 ? how[0] : 0;
  if (letter == 'F' || letter == 'f') return Fixed(value.number, static_cast<int>(count.value_or(2)));
  if (letter == 'D' || letter == 'd') {
    std::string digits = std::to_string(isWhole ? value.whole : std::llround(value.number));
    const bool negative = digits[0] == '-';
    // The sign doesn't count towards the length: -5 with D2 needs 3 characters, and the zero goes
    // in after the minus, giving "-05".
    const auto length = static_cast<std::size_t>(count.value_or(1)) + negative;
    if (digits.size() < length) digits.insert(negative, length - digits.size(), '0');
    return digits;
  }
  return ByPicture(value.number, how);
}

}  // namespace

std::string FormatList(std::string_view pattern, const std::vector<FormatValue>& values) {
  std::string out;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    // Doubled braces are tested before slots, so "{{0}}" becomes "{0}" and no value is put in.
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      out += c, ++i;
      continue;
    }
    const std::size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
    if (end != pattern.npos) {
      const std::string_view slot = pattern.substr(i + 1, end - i - 1);
      const std::size_t colon = std::min(slot.find(':'), slot.size());
      const auto index = ParseWhole(slot.substr(0, colon));
      if (index && *index >= 0 && *index < static_cast<long long>(values.size())) {
        out += Shown(values[static_cast<std::size_t>(*index)], slot.substr(std::min(colon + 1, slot.size())));
        i = end;
        continue;
      }
    }
    // A slot that doesn't fit loses nothing: its brace is copied and the scan goes on right behind
    // it, so in "{a {0}}" the inner slot is still filled.
    out += c;
  }
  return out;
}

std::string ToLower(std::string_view text) { return MapAll(text, towlower_l); }
std::string ToUpper(std::string_view text) { return MapAll(text, towupper_l); }
std::string ToUpperFirst(std::string_view text) {
  if (text.empty()) return {};
  const std::size_t length = CharacterLength(text);
  return ToUpper(text.substr(0, length)) + std::string(text.substr(length));
}

// The result points into the given text and is valid no longer than that text is.
std::string_view Trim(std::string_view text) {
  constexpr std::string_view kSpaces = " \t\r\n\f\v";
  const auto first = text.find_first_not_of(kSpaces);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kSpaces) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char separator, bool keepEmpty) {
  std::vector<std::string> parts;
  // The <= lets a separator at the end yield one last empty part: "a," gives "a" and "". An empty
  // text gives one empty part, or none without keepEmpty.
  for (std::size_t from = 0; from <= text.size();) {
    const std::size_t to = std::min(text.find(separator, from), text.size());
    if (keepEmpty || to > from) parts.emplace_back(text.substr(from, to - from));
    from = to + 1;
  }
  return parts;
}

std::string Replace(std::string text, std::string_view what, std::string_view with) {
  // An empty search text would be found at every position, and the loop would not end.
  if (what.empty()) return text;
  // The search resumes behind the inserted text, so replacing "a" with "aa" ends.
  for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
  return text;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return a == b || ToLower(a) == ToLower(b); }

namespace {
template <class T>
std::optional<T> ParseAll(std::string_view text) {
  text = Trim(text);
  // from_chars takes no plus sign, so one is removed here. In "+-5" it stays, which makes the
  // parse fail.
  if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
  T value{};
  const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Leftover characters and values out of range for T fail as well; no partial or clamped number
  // is returned.
  if (problem != std::errc() || end != text.data() + text.size() || text.empty()) return std::nullopt;
  return value;
}
}  // namespace
std::optional<long long> ParseWhole(std::string_view text) { return ParseAll<long long>(text); }
std::optional<double> ParseNumber(std::string_view text) { return ParseAll<double>(text); }

std::string NumberText(double value) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  char digits[32];
  // Without a format to_chars picks the shorter notation, so 100000 comes out as "1e+05".
  return {digits, std::to_chars(digits, digits + sizeof digits, value).ptr};
}

}  // namespace engine
