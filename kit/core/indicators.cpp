/*
 * Keeps each switch as two bits in one saved integer and tells listeners when a bit changes. A
 * controller reads its integer on first use and holds it in state_; Set changes the copy and the
 * store together. The manager builds the controllers once and drops their copies when the store
 * closes or reloads, while the listeners stay connected.
 */
#include "kit/core/indicators.h"

#include "engine/base/stages.h"
#include "kit/core/saved_data.h"

namespace Quillon::Indicators {

IndicatorController::IndicatorController(IndicatorType type, int otherwise)
    : savedDataKey_("QuillIndicator_" + engine::EnumName(type)), otherwise_(otherwise) {}

int IndicatorController::State() const {
  if (!state_) state_ = SavedData::GetInt(savedDataKey_, otherwise_);
  return *state_;
}
void IndicatorController::Set(int flag, bool on, const engine::Signal<bool>& changed) {
  // Past this line the bit is known to differ, so the XOR sets or clears it as asked: 3 with
  // kValue flipped becomes 1, offered but off. Setting the same value again raises no event.
  if (((State() & flag) != 0) == on) return;
  *state_ ^= flag;
  SavedData::SetInt(savedDataKey_, *state_);
  changed(on);
}

std::map<IndicatorType, IndicatorController>& IndicatorManager::Indicators() {
  constexpr int kOnButNotOffered = IndicatorController::kValue;  // until somebody finds that the device can vibrate
  static std::map<IndicatorType, IndicatorController> indicators = [] {
    std::map<IndicatorType, IndicatorController> all;
    for (const auto& [number, name] : engine::EnumEntries<IndicatorType>()) {
      const auto one = static_cast<IndicatorType>(number);
      const int otherwise = one == IndicatorType::Vibration ? kOnButNotOffered : IndicatorController::DEFAULT_STATE;
      all.emplace(one, IndicatorController(one, otherwise));
    }
    // Inside the initialiser of the static map this subscription is made just once.
    SavedData::OnReloaded.Add(engine::Program(), IndicatorManager::ReadAgain);
    return all;
  }();
  return indicators;
}
IndicatorController& IndicatorManager::GetController(IndicatorType type) {
  const auto found = Indicators().find(type);
  if (found == Indicators().end()) throw std::out_of_range("Indicator not added to list");
  return found->second;
}
void IndicatorManager::Forget() {
  for (auto& [type, indicator] : Indicators()) indicator.state_.reset();
}
void IndicatorManager::ReadAgain() {
  for (auto& [type, indicator] : Indicators()) {
    // A switch that nobody has read has no old value to compare; it will read the new store when
    // asked.
    if (!indicator.state_) continue;
    // Both answers must be taken before the reset, because the next call to Enabled reads the
    // store again. The events then carry the new value.
    const bool wasOffered = indicator.Enabled(), wasOn = indicator.Value();
    indicator.state_.reset();
    if (indicator.Enabled() != wasOffered) indicator.OnEnabledChanged(!wasOffered);
    if (indicator.Value() != wasOn) indicator.OnValueChanged(!wasOn);
  }
}
AT_MOMENT(Stop, IndicatorManager::Forget);

}  // namespace Quillon::Indicators
