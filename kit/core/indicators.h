#pragma once
// The player's four switches that game and club share. Each remembers two things: whether it is offered on this device,
// and whether it is on. A switch flipped in one place takes effect everywhere through its events.
//
//   auto& music = Quillon::Indicators::IndicatorManager::GetController(Quillon::Indicators::IndicatorType::Music);
//   music.OnValueChanged.Add(*this, [this](bool on) { ... });
//   music.SetValue(!music.Value());

#include <map>
#include <optional>
#include <string>

#include "engine/base/enum.h"
#include "engine/base/signal.h"

namespace Quillon::Indicators {

NAMED_ENUM(IndicatorType, Music = 0, Sounds = 1, Vibration = 2, Notifications = 3)

class IndicatorController {
 public:
  static constexpr int DEFAULT_STATE = 3;  // offered and on

  bool Enabled() const { return (State() & kEnabled) != 0; }  // offered on this device
  void SetEnabled(bool on) { Set(kEnabled, on, OnEnabledChanged); }
  bool Value() const { return (State() & kValue) != 0; }  // on
  void SetValue(bool on) { Set(kValue, on, OnValueChanged); }

  engine::Signal<bool> OnEnabledChanged, OnValueChanged;

 private:
  friend class IndicatorManager;
  enum IndicatorSaveFlags { kEnabled = 1, kValue = 2 };
  IndicatorController(IndicatorType type, int otherwise);
  int State() const;
  void Set(int flag, bool on, const engine::Signal<bool>& changed);
  std::string savedDataKey_;
  int otherwise_;
  mutable std::optional<int> state_;  // read from the store when first asked for
};

class IndicatorManager {
 public:
  static IndicatorController& GetController(IndicatorType type);  // throws for a type that doesn't exist
  static void Forget();                                           // the store is closed; what it says next time counts
  static void ReadAgain();                                        // the store has other values; whoever cares is told

 private:
  static std::map<IndicatorType, IndicatorController>& Indicators();
};

}  // namespace Quillon::Indicators
