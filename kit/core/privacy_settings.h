#pragma once
// PrivacySettings: what the kit may assume about the player: over the age limit of children's data protection or not, consent
// to data collection, age. Children are the rule here, so everything starts at the careful answer. A game that asks the player
// itself calls WaitForPrivacySettings before the first configuration has been parsed; the ad services then wait for the answers.

#include "engine/base/signal.h"

namespace Quillon {

struct PrivacySettings {
  // To be read; changed through the operations below.
  static inline bool age_over_kids_protection_limit = false;
  static inline bool consent_to_collect_data = false;
  static inline int user_age = 1;
  static inline bool is_privacy_settings_collected = false;
  static inline bool is_privacy_init_locked = false;  // holds back the start of the ad services
  static inline bool ShowNativePrivacyPopup = false;  // the game wants the player asked
  static inline bool allowToChangePrivacySettings = false;
  static inline bool privacySettingsInitialized = false;

  static void Init();  // once a configuration has been parsed

  static void WaitForPrivacySettings(bool lock_privacy_init, bool auto_show_consent_popup);
  static void UnlockPrivacyInit() { is_privacy_init_locked = false; }
  // These act only after WaitForPrivacySettings. What the configuration overrides is saved but not taken over.
  static void SetAgeOverKidsProtectionLimit(bool value);
  static void SetDataCollectionConsent(bool value);
  static void SetUserAge(int age);
  static void PrivacySettingsCollected();

  static void Forget();  // back to the careful answers, as at program start

  static inline constinit engine::Signal<> OnWaiting;  // the ad services are asked to wait
  static inline constinit engine::Signal<> OnChanged;  // for whoever shows the settings
};

}  // namespace Quillon
