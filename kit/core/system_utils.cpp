/*
 * Works out ids, version codes, language codes and dates, keeping no state of its own. A date
 * passes through WithoutNames, which turns month names into numbers, then ReadNumbers, which
 * collects up to six of them, then ReadDate, which decides which is the year, month and day.
 * GetValidatedDate comes last and compares the result with the clock, so the same text can give
 * different dates on different days.
 */
#include "kit/core/system_utils.h"

#include "kit/core/kit_settings.h"

namespace Quillon {
namespace {

using engine::DateTime;

// "2024-06-04 12:30:05", "04.06.2024", "6/4/2024 3:15 PM": the numbers in the order they stand, and what separates them.
struct WrittenDate {
  // Numbers that the text doesn't have stay 0, so a date without a time means midnight.
  int number[6] = {};
  int count = 0;
  char separator = 0;
  bool afternoon = false, morning = false;
};
std::optional<WrittenDate> ReadNumbers(std::string_view text) {
  WrittenDate date;
  for (std::size_t i = 0; i < text.size();) {
    if (std::isdigit(static_cast<unsigned char>(text[i]))) {
      const std::size_t end = std::min(text.find_first_not_of("0123456789", i), text.size());
      if (date.count == 6) break;  // fractions of a second and the time zone
      const auto number = engine::ParseWhole(text.substr(i, end - i));
      // The limit keeps the cast to int in range and refuses dates written without separators,
      // such as "20240604".
      if (!number || *number > 9999) return std::nullopt;
      date.number[date.count++] = static_cast<int>(*number);
      if (date.count == 1 && end < text.size()) date.separator = text[end];
      i = end;
    } else {
      // Up to the third number only these separators may stand between; after it anything passes,
      // such as the "T" or ":" of a time.
      if (date.count < 3 && std::string_view("-./ ").find(text[i]) == std::string_view::npos) return std::nullopt;
      date.afternoon |= text[i] == 'P' || text[i] == 'p';
      date.morning |= text[i] == 'A' || text[i] == 'a';
      ++i;
    }
  }
  return date.count >= 3 ? std::optional(date) : std::nullopt;
}

// "June 4, 2024" and "Tue, 04 Jun 2024 10:11:12 GMT" as "6/4/2024 ..."; other texts as they are.
std::string WithoutNames(const std::string& text) {
  static constexpr std::string_view kMonths = "janfebmaraprmayjunjulaugsepoctnovdec";
  char word[16] = "";
  int day = 0, year = 0, weekday = 0, end = 0;
  // Without a comma after the first word, %n is never reached and weekday stays 0, so "June 4,
  // 2024" is read from its start. For "Tue, 04 Jun 2024" it becomes 5.
  std::sscanf(text.c_str(), "%15[A-Za-z], %n", word, &weekday);
  const char* date = text.c_str() + weekday;
  if (std::sscanf(date, "%15[A-Za-z]%*[. ]%d%*[, ]%d%n", word, &day, &year, &end) != 3 &&
      std::sscanf(date, "%d%*[. -]%15[A-Za-z]%*[., -]%d%n", &day, word, &year, &end) != 3)
    return text;
  const std::string name = engine::ToLower(word).substr(0, 3);
  const auto month = name.size() == 3 ? kMonths.find(name) : kMonths.npos;
  // Only a hit at a multiple of three is a whole month name: "jun" is found at 15 and gives 15 / 3
  // + 1 = 6, while "anf" at 1 is refused.
  if (month == kMonths.npos || month % 3 != 0 || day < 1 || year < 32) return text;
  // Slashes with the month first lead ReadDate into its month/day/year case. Whatever followed the
  // year, such as the time, is carried along.
  return engine::Format("{0}/{1}/{2}{3}", month / 3 + 1, day, year, date + end);
}

std::optional<DateTime> ReadDate(std::string_view text) {
  const std::string plain = WithoutNames(std::string(engine::Trim(text)));
  const auto written = ReadNumbers(plain);
  if (!written) return std::nullopt;
  const auto& [a, b, c, hour, minute, second] = written->number;
  DateTime date{a, b, c, hour, minute, second};                                           // 2024-06-04
  if (a <= 31) date.year = c, date.month = a, date.day = b;                               // 06/04/2024
  // A first number above 12 can't be a month, so "25/12/2024" is swapped into 25 December even
  // with slashes.
  if (a <= 31 && (written->separator == '.' || a > 12)) std::swap(date.month, date.day);  // 04.06.2024
  // 3 PM becomes 15 and 12 PM stays 12; 12 AM becomes 0.
  if (written->afternoon && date.hour < 12) date.hour += 12;
  if (written->morning && date.hour == 12) date.hour = 0;
  return date.IsValid() ? std::optional(date) : std::nullopt;
}

constexpr long long kLargest = std::numeric_limits<int>::max();
int NoVersion(const char* why, const std::string& version) {
  engine::Log::Error(std::string("SystemUtils.ConvertVersionStringToCode(string version) - ") + why, version);
  return -1;
}

}  // namespace

std::string SystemUtils::GetBundleID(const std::optional<std::string>& bundle_id) {
  const std::string& id = bundle_id ? *bundle_id : KitSettings::Get().bundle_id;
  // "air.com.example.game" gives "com.example.game"; the prefix is cut from a given id as well as
  // from the app's own.
  return id.starts_with("air.") ? id.substr(4) : id;
}

int SystemUtils::ConvertVersionStringToCode(const std::string& version) {
  long long code = 0;
  for (const std::string& part : engine::Split(version, '.')) {
    const auto number = engine::ParseWhole(part);
    if (!number) return NoVersion("string parameter couldn't be converted into an int", version);
    // Each part takes three decimal places: "1.2.3" runs 1, 1002, 1002003. The clamp keeps the sum
    // within long long, yet lets a huge part land beyond kLargest, so that the next line still
    // refuses it.
    code = code * 1000 + engine::Clamp(*number, -kLargest - 1, kLargest + 1);
    if (std::abs(code) > kLargest) return NoVersion("CHECKED and CAUGHT: the number is too large", version);
  }
  return static_cast<int>(code);
}
std::string SystemUtils::ConvertVersionCodeToString(int code) {
  // Always three parts, counted from the right: the code of "1.2" is 1002 and comes back as
  // "0_1_2".
  return engine::Format("{0}_{1}_{2}", code / 1000000, code / 1000 % 1000, code % 1000);
}

std::string SystemUtils::GetSystemLanguageISOCode() {
  static constexpr std::string_view kKnown[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi",
                                                "fr", "de", "el", "he", "hu", "is", "id", "it", "ja", "ko", "lv", "lt", "no", "pl",
                                                "pt", "ro", "ru", "sr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi"};
  const std::string language = engine::Platform::Language();
  // These codes aren't in kKnown, so without the mapping they would end as "en".
  if (language == "nb" || language == "nn") return "no";
  if (language == "hr" || language == "bs") return "sr";
  return std::ranges::find(kKnown, language) != std::end(kKnown) ? language : "en";
}

DateTime SystemUtils::DateTimeParse(const std::string& date) { return DateTimeParse(date, DateTime::NowLocal()); }
DateTime SystemUtils::DateTimeParse(const std::string& date, const DateTime& default_date) {
  if (const auto read = ReadDate(date)) return GetValidatedDate(*read, default_date);
  engine::Log::Message("DateTime parse failed with error: not a date", date);
  return default_date;
}

DateTime SystemUtils::GetValidatedDate(const DateTime& date, const DateTime& default_date) {
  const double latest = DateTime::NowLocal().Seconds() + MAX_DATE_DIFF_SECONDS;
  // If today is 10 June 2024, "12/6/2024" is first read as 6 December, which is too far ahead;
  // swapped it is 12 June and accepted. A date that already fits is never swapped, and
  // default_date is returned unchecked.
  if (date.Seconds() < latest) return date;
  DateTime swapped = date;
  std::swap(swapped.month, swapped.day);
  return swapped.IsValid() && swapped.Seconds() < latest ? swapped : default_date;
}

}  // namespace Quillon
