#include "kit/core/indicators.h"

#include <map>

#include "kit/core/saved_data.h"

namespace Quillon::Indicators {

IndicatorController::IndicatorController(IndicatorType type, int otherwise)
    : savedDataKey_("QuillIndicator_" + engine::EnumName(type)), state_(SavedData::GetInt(savedDataKey_, otherwise)) {}

void IndicatorController::Set(int flag, bool on, const engine::Signal<bool>& changed) {
  if (((state_ & flag) != 0) == on) return;
  state_ ^= flag;
  SavedData::SetInt(savedDataKey_, state_);
  changed(on);
}

IndicatorController& IndicatorManager::GetController(IndicatorType type) {
  constexpr int kOnButNotOffered = IndicatorController::kValue;  // until somebody finds that the device can vibrate
  static std::map<IndicatorType, IndicatorController> indicators = [] {
    std::map<IndicatorType, IndicatorController> all;
    for (const auto& [number, name] : engine::EnumEntries<IndicatorType>()) {
      const auto one = static_cast<IndicatorType>(number);
      const int otherwise = one == IndicatorType::Vibration ? kOnButNotOffered : IndicatorController::DEFAULT_STATE;
      all.emplace(one, IndicatorController(one, otherwise));
    }
    return all;
  }();
  const auto found = indicators.find(type);
  if (found == indicators.end()) throw std::out_of_range("Indicator not added to list");
  return found->second;
}

}  // namespace Quillon::Indicators
