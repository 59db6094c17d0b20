/*
 * Stands between a parsed configuration and its release to the rest of the program. The
 * configuration's signal calls OnAppConfigInitialized, which releases at once when there is no
 * key, or else starts a countdown and then the library. Both the library's answer and the
 * countdown in Update lead to AppConfig::Release.
 */
#include "kit/core/ad_quality.h"

#include "engine/base/stages.h"
#include "kit/core/app_config.h"
#include "kit/core/main_thread_executor.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/saved_data.h"
#include "kit/core/time_utils.h"

namespace Quillon {

constexpr const char* ADS_QUALITY_UID = "soomla_uid";
constexpr double kLongestWait = 5;

static std::string UserId() {
  if (SavedData::HasKey(ADS_QUALITY_UID)) return SavedData::GetString(ADS_QUALITY_UID);
  std::string id;
  // The index has to stay within 0 to 35, the places of the 36 characters.
  for (int i = 0; i < 10; ++i) id += "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789"[engine::Random::Range(0, 36)];
  SavedData::SetString(ADS_QUALITY_UID, id);
  return id;
}

void ISAdsQualitySdkWrapper::OnAppConfigInitialized() {
  if (is_initialized) return;
  // Settings are used unchecked, so this may run only once a configuration is there.
  const std::string& key = AppConfig::settings->soomla_app_key;
  if (key.empty()) {
    engine::Log::Message("IsAdsQualitySdkWrapper:Init Ads quality sdk (soomla) app key is null or empty, app key: ");
    return AppConfig::Release();
  }
  is_initialized = true;
  // Set without a library too, where the countdown is the only way to the release.
  timeLeft = kLongestWait;
  // Made also while there is no library, so that one that comes later knows this install from its start.
  const ISAdQualityConfig config{.userId = UserId(), .coppa = !PrivacySettings::age_over_kids_protection_limit};
  if (library) library(key, config);
}

void ISAdsQualitySdkWrapper::Update() {
  // The first test ends the countdown: once it has reached zero, later frames stop there.
  if (timeLeft > 0 && (timeLeft -= Utils::TimeUtils::capped_unscaled_delta_time()) <= 0) AppConfig::Release();
}

void ISAdsQualitySdkCallback::adQualitySdkInitFailed(ISAdQualityInitError error, const std::string& message) {
  engine::Log::Message(engine::Format("Ad Quality Sdk Init Failed: {0}, error: {1}", engine::EnumName(error), message));
  SetAppConfigLoaded();
}
void ISAdsQualitySdkCallback::SetAppConfigLoaded() { MainThreadExecutor::Execute(AppConfig::Release); }

[[maybe_unused]] static const auto waiting =
    AppConfig::OnConfigInitialized.Add(engine::Program(), ISAdsQualitySdkWrapper::OnAppConfigInitialized);
AT_MOMENT(Stop, [] { ISAdsQualitySdkWrapper::is_initialized = false; });

}  // namespace Quillon
