#pragma once
// The numbers of finished ads that are reported as events of their own.

#include <algorithm>
#include <string>

namespace Quillon {

struct AdMilestones {
  static bool IsFinished(const std::string& count) { return IsOneOf(count, {10, 20, 30, 40, 50}); }
  static bool IsFirstDay(int days_since_install, const std::string& count) {
    return days_since_install <= 0 && IsOneOf(count, {2, 4, 6, 8, 10, 15, 20, 25});
  }

 private:
  static bool IsOneOf(const std::string& count, std::initializer_list<int> numbers) {
    return std::ranges::any_of(numbers, [&](int number) { return std::to_string(number) == count; });
  }
};

}  // namespace Quillon
