#pragma once
// TimeFormatter: spans of time as short texts, "1d 5h", "12h 30m", "5m 7s": the two largest units that count, and never a zero.

#include <string>

namespace Quillon::Subscription::UI {

struct TimeFormatter {
  static std::string FormatTimespanToString(double seconds);
  // Whether a text that shows such a span has to be written anew: only minutes and seconds are looked at.
  static bool ShouldUpdateTimeString(double previous, double current);
};

}  // namespace Quillon::Subscription::UI
