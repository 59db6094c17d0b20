#pragma once
// SystemUtils: who this app is, version codes, the device's language, and dates as people and servers write them.

#include <optional>
#include <string>

#include "engine/base/time.h"

namespace Quillon {

struct SystemUtils {
  static std::string GetBundleID(const std::optional<std::string>& bundle_id = {});  // the app's own, when none is given
  static int ConvertVersionStringToCode(const std::string& version);                 // "1.2.3" -> 1002003; -1 when it is none
  static std::string ConvertVersionCodeToString(int code);                           // 1002003 -> "1_2_3"
  static std::string GetSystemLanguageISOCode();                                     // "en" for languages the kit doesn't know

  // Reads year-month-day with any separator, day.month.year, and month/day/year, each with or without a time of day. Dates
  // that must lie in the past or close to now tell when day and month were swapped; whatever makes no sense gives the
  // default, which is the current local time.
  static engine::DateTime DateTimeParse(const std::string& date);
  static engine::DateTime DateTimeParse(const std::string& date, const engine::DateTime& default_date);

 private:
  static constexpr double MAX_DATE_DIFF_SECONDS = 604800;  // 7 days ahead of now
  static engine::DateTime GetValidatedDate(const engine::DateTime& date, const engine::DateTime& default_date);
};

}  // namespace Quillon
