/*
 * Holds the player's age and consent choices and keeps them in SavedData. WaitForPrivacySettings
 * has to come before Init, since it refuses afterwards, and it is what lets the setters work at
 * all. Init applies the app's overrides, reads what was saved and marks the settings as
 * initialized. Stop puts everything in memory back to its starting state.
 */
#include "kit/core/privacy_settings.h"

#include "engine/base/stages.h"
#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"

namespace Quillon {
namespace {

constexpr const char* AGE_OVER_KIDS_PROTECTION_LIMIT_KEY = "age_over_kids_protection_limit";
constexpr const char* GAVE_CONSENT_TO_COLLECT_DATA_KEY = "gave_consent_to_collect_data";
constexpr const char* AGE_PRIVACY_KEY = "age_privacy";
constexpr const char* PRIVACY_SETTINGS_COLLECTED_KEY = "privacy_settings_collected";

bool OverridesAge() {
  return AppConfig::settings && AppConfig::settings->override_privacy_comp && AppConfig::settings->override_age_settings;
}
bool OverridesConsent() {
  return AppConfig::settings && AppConfig::settings->override_privacy_comp && AppConfig::settings->override_data_settings;
}
void ReadFlag(const char* key, bool& flag) {
  // Without a saved value the flag stays as it was, so the caller's earlier value serves as the
  // default.
  if (SavedData::HasKey(key)) flag = SavedData::GetInt(key) > 0;
}

}  // namespace

void PrivacySettings::Init() {
  if (OverridesAge()) age_over_kids_protection_limit = false, user_age = 1;
  if (OverridesConsent()) consent_to_collect_data = false;
  if (!age_over_kids_protection_limit && consent_to_collect_data) {  // a child can't consent
    consent_to_collect_data = false;
    // If changes are allowed, this also saves a 0, which the read below then finds. It calls
    // OnChanged too, at a time when privacySettingsInitialized is still false.
    SetDataCollectionConsent(false);
  }
  ReadFlag(AGE_OVER_KIDS_PROTECTION_LIMIT_KEY, age_over_kids_protection_limit);
  ReadFlag(GAVE_CONSENT_TO_COLLECT_DATA_KEY, consent_to_collect_data);
  ReadFlag(PRIVACY_SETTINGS_COLLECTED_KEY, is_privacy_settings_collected);
  if (SavedData::HasKey(AGE_PRIVACY_KEY)) user_age = SavedData::GetInt(AGE_PRIVACY_KEY, 1);
  privacySettingsInitialized = true;
}

// Touches memory only; what was saved stays for the next Init. The setters are closed again until
// the next wait.
void PrivacySettings::Forget() {
  age_over_kids_protection_limit = consent_to_collect_data = is_privacy_settings_collected = is_privacy_init_locked = false;
  ShowNativePrivacyPopup = allowToChangePrivacySettings = privacySettingsInitialized = false;
  user_age = 1;
}
AT_MOMENT(Stop, PrivacySettings::Forget);

void PrivacySettings::WaitForPrivacySettings(bool lock_privacy_init, bool auto_show_consent_popup) {
  if (privacySettingsInitialized) return engine::Log::Message("PrivacySettings.WaitForPrivacySettings: Failed to initialize.");
  is_privacy_init_locked = lock_privacy_init;
  allowToChangePrivacySettings = true;
  ShowNativePrivacyPopup = auto_show_consent_popup;
  // Comes after the three flags are set, so whoever reacts already sees them and may use the
  // setters.
  OnWaiting();
  engine::Log::Message("PrivacySettings.WaitForPrivacySettings: Initialized successfully!");
}

void PrivacySettings::SetAgeOverKidsProtectionLimit(bool value) {
  if (!allowToChangePrivacySettings) return;
  // An override holds the value in memory, yet the given one is still saved below.
  if (!OverridesAge()) age_over_kids_protection_limit = value;
  if (!AppConfig::settings && !value) ShowNativePrivacyPopup = false, is_privacy_settings_collected = true;  // nothing to ask a child
  SavedData::SetInt(AGE_OVER_KIDS_PROTECTION_LIMIT_KEY, value);
}
void PrivacySettings::SetDataCollectionConsent(bool value) {
  if (!allowToChangePrivacySettings) return;
  if (!OverridesConsent()) consent_to_collect_data = value;
  // Saved before OnChanged, so a handler that reads SavedData finds the new value.
  SavedData::SetInt(GAVE_CONSENT_TO_COLLECT_DATA_KEY, value);
  OnChanged();
}
void PrivacySettings::SetUserAge(int age) {
  if (!allowToChangePrivacySettings) return;
  if (!OverridesAge()) user_age = age;
  SavedData::SetInt(AGE_PRIVACY_KEY, age);
  OnChanged();
}
void PrivacySettings::PrivacySettingsCollected() {
  if (!allowToChangePrivacySettings) return;
  is_privacy_settings_collected = true;
  // Init reads this 1 as true at the next start.
  SavedData::SetInt(PRIVACY_SETTINGS_COLLECTED_KEY, 1);
}

}  // namespace Quillon
