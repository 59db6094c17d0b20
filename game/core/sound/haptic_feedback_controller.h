#pragma once
// HapticFeedbackController: short pulses when the player touches things, if the device can and the player's switch is on.

#include "game/core/button_state_handler.h"
#include "game/core/mono_singleton.h"

NAMED_ENUM(HapticDuration, Light = 0, Medium = 1, Heavy = 2)

class HapticFeedbackController : public MonoSingleton<HapticFeedbackController> {
 public:
  static constexpr int LIGHT_VIBRATION_DURATION = 4, MEDIUM_VIBRATION_DURATION = 15, HEAVY_VIBRATION_DURATION = 30;  // ms

  Ref<Camera> mainCamera;
  Ref<ButtonStateHandler> hapticsButton;
  FIELDS(mainCamera, hapticsButton)

  static void Pulse(HapticDuration duration) {
    if (instance) instance->Vibrate(duration);
  }
  void OnFirstRun() override;
  void Vibrate(HapticDuration duration);
  void Vibrate(HapticDuration duration, const Object* target);  // only when the player sees it
  bool IsObjectVisible(const Object* target) const;
  void OnButtonClick_VibrateLight() { Vibrate(HapticDuration::Light); }
  void OnButtonClick_VibrateMedium() { Vibrate(HapticDuration::Medium); }
  void OnButtonClick_VibrateHeavy() { Vibrate(HapticDuration::Heavy); }
  void DisableVibrations();  // flips the switch; bound to the vibration button
  void UpdateHaptics();
  void UpdateHaptics(bool muted);
};
