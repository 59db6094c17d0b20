/*
 * Turns a dotted text into numbers, so that 2.10 ranks above 2.9; one unfit part voids the whole
 * version.
 */
#include "kit/club/data/subscription_data.h"

namespace Quillon::Subscription::Assets {

DataVersion DataVersion::FromText(const std::string& text) {
  DataVersion version;
  for (const std::string& part : engine::Split(text, '.')) {
    const auto number = engine::ParseWhole(part);
    if (!number || *number < 0 || !std::in_range<int>(*number)) return {};
    version.parts.push_back(static_cast<int>(*number));
  }
  // "7" and "1.2.3.4.5" both give none.
  return version.parts.size() >= 2 && version.parts.size() <= 4 ? version : DataVersion();
}

}  // namespace Quillon::Subscription::Assets
