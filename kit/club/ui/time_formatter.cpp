/*
 * Splits seconds into four parts and writes the first of days, hours and minutes that isn't zero,
 * with its right neighbour.
 */
#include "kit/club/ui/time_formatter.h"

#include <array>

namespace Quillon::Subscription::UI {
namespace {

// Days, hours, minutes, seconds; all negative for a negative span.
std::array<long long, 4> PartsOf(double seconds) {
  // The cast drops fractions: 93784.9 becomes 93784, thus 1, 2, 3, 4.
  const auto whole = static_cast<long long>(seconds);
  return {whole / 86400, whole / 3600 % 24, whole / 60 % 60, whole % 60};
}

}  // namespace

std::string TimeFormatter::FormatTimespanToString(double seconds) {
  const auto parts = PartsOf(seconds);
  constexpr const char* kUnits[] = {"d", "h", "m", "s"};
  for (std::size_t i = 0; i < 3; ++i) {
    if (parts[i] < 1) continue;
    const std::string text = std::to_string(parts[i]) + kUnits[i];
    // A zero neighbour is left out even if smaller units remain: 3605 gives "1h".
    return parts[i + 1] > 0 ? text + " " + std::to_string(parts[i + 1]) + kUnits[i + 1] : text;
  }
  return std::to_string(parts[3]) + "s";
}

bool TimeFormatter::ShouldUpdateTimeString(double previous, double current) {
  const auto before = PartsOf(previous), now = PartsOf(current);
  return before[2] != now[2] || before[3] != now[3];
}

}  // namespace Quillon::Subscription::UI
