/*
 * Fetches the club's record, picks the best copy and spreads it over the program. OnCreated starts
 * the host and the first load; LoadConfig asks up to two addresses and hands the result, or
 * nothing, to InitData. That chooses among the downloaded, cached and shipped copies, applies the
 * switches, rules, texts and addresses, and fires onLoad last. Two flags see to it that one load
 * runs at a time and that none follows a success. Questions that come before the first copy is
 * applied are answered from the disk.
 */
#include "kit/club/data/subscription_data_config.h"

#include "engine/base/crypto.h"
#include "engine/base/stages.h"
#include "kit/ads/core/ad_services.h"
#include "kit/club/account/authentication_config.h"
#include "kit/club/club_host.h"
#include "kit/club/data/config_request.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/core/app_config.h"
#include "kit/core/file_wrapper.h"
#include "kit/core/quill_tools.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

namespace Quillon::Subscription {

using Assets::AppInfo;
using Assets::SubscriptionData;
using Assets::SubscriptionDataType;
using Utils::Debug::SDKDebug;
using Copy = std::optional<SubscriptionData>;

REGISTER_COMPONENT(SubscriptionDataConfig);

namespace {

constexpr const char* kShippedRecord = "subscription_games_data.json";

// Known early, from the copies on the disk, or late, from the one that is applied.
std::optional<bool> rewardedAdsEnabled, enabledOnPlatform;

std::filesystem::path CacheFile() { return engine::Files::Persistent() / SubscriptionDataConfig::CONFIG_FILE_NAME; }
Copy ReadCopy(const std::filesystem::path& file, SubscriptionDataType type) {
  const auto text = engine::Files::Read(file);
  return text ? ReadRecord(*text, type) : std::nullopt;
}
Copy GetEmbeddedConfig() {
  Copy copy = ReadCopy(engine::Files::Shipped() / kShippedRecord, SubscriptionDataType::Embedded);
  if (copy) copy->mayNameServers = true;
  return copy;
}

// The cached text stays as it came. Whether it came safely is known by its digest.
constexpr const char* kSafeRecord = "subscription_safe_record";
std::string DigestOf(const std::string& text) { return engine::ToHex(engine::Sha512(text)); }
Copy GetCachedConfig() {
  const auto text = engine::Files::Read(CacheFile());
  Copy copy = text ? ReadRecord(*text, SubscriptionDataType::Cached) : std::nullopt;
  // One changed character in the file gives another digest. The copy is still used then, but
  // UpdateFirebaseEndPoints takes only paths from it.
  if (copy) copy->mayNameServers = SavedData::GetString(kSafeRecord) == DigestOf(*text);
  return copy;
}
void Keep(const ConfigRequest::Download& download) {
  FileWrapper::WriteFileAsync(engine::Program(), CacheFile(), download.text);
  // The digest belongs to exactly the text written above; change both or neither, or the next
  // start won't recognise the file.
  SavedData::SetString(kSafeRecord, download.record.mayNameServers ? DigestOf(download.text) : "");
}

// --- choosing -----------------------------------------------------------------------------------

std::string VersionOf(const Copy& copy) { return copy ? copy->version : "None"; }

// The newest; among equals the one that came last. What was downloaded is kept unless something newer is there already.
Copy Choose(const std::optional<ConfigRequest::Download>& download) {
  Copy embedded = GetEmbeddedConfig(), cached = GetCachedConfig(), downloaded;
  if (download) downloaded = download->record;
  engine::Log::Message("Embedded config version: " + VersionOf(embedded));
  engine::Log::Message("Cached config version: " + VersionOf(cached));
  engine::Log::Message("Downloaded config version: " + VersionOf(downloaded));
  // An equal version is written too, so a text that changed under the same number still reaches
  // the disk.
  if (downloaded && (!cached || cached->Version() <= downloaded->Version()))
    Keep(*download);
  Copy best;
  // The order of the list and the strict comparison decide ties. With 2.1 downloaded, 2.1 cached
  // and 2.0.5 shipped, the download is taken first and neither of the others replaces it. A
  // shipped 2.2 would.
  for (Copy* copy : {&downloaded, &cached, &embedded})
    if (*copy && (!best || best->Version() < (*copy)->Version())) best = std::move(*copy);
  return best;
}

// Developers may set each switch by hand; only what is in memory changes.
void TryOverrideWithLocalSettings(AppInfo& info, Assets::SubscriptionSettings& settings) {
  if (SavedData::GetInt("subscription_override") != 1) return;
  const std::pair<const char*, bool*> switches[] = {
      {"subscription_local_enabled", &info.active},
      {"subscription_video_ads", &info.rew},
      {"subscription_interstitial_ads", &info.interstitial},
      {"subscription_panel_ads", &info.promo_panel},
      {"subscription_enabled_on_android", &info.android},
      {"subscription_enabled_on_amazon", &info.amazon},
      {"subscription_enabled_on_ios", &info.ios},
      {"subscription_hide_in_subscription_panel", &info.hide_in_promo},
      {"subscription_ui_tracking_enabled", &settings.ui_tracking_enabled},
      {"subscription_quilljam_enabled", &settings.quilljam_enabled},
      {"subscription_asset_loading_disabled", &info.asset_loading_disabled},
      {"subscription_show_current_game_in_games_tab", &settings.show_current_game_in_games_tab}};
  // With the override on, the whole list is replaced: a saved value other than 1 turns a switch
  // off, whatever the record says.
  for (const auto& [key, field] : switches) *field = SavedData::GetInt(key) == 1;
}

// --- applying -----------------------------------------------------------------------------------

void ReadEventRules(const std::string& text) {
  std::string problem = "no rules";
  const engine::Json json = engine::ParseJson(text, &problem);
  // Leaves the former rules in place, if there were any.
  if (!json.is_object()) return engine::Log::Error("Error while getting events config: " + problem);
  engine::ReadContext context;
  // emplace starts from fresh rules, so nothing of an earlier record lingers in fields that this
  // text doesn't name.
  engine::ReadJson(json, SubscriptionDataConfig::eventsConfig.emplace(), context);
}

// A path leads to the club's own service, wherever the record comes from.
void UpdateFirebaseEndPoints(const Assets::FirebaseEndpoints& from, bool mayNameServers) {
  using To = AuthenticationConfig;
  // The pairs hold references: writing to the second one changes AuthenticationConfig itself.
  const std::pair<const std::string&, std::string&> addresses[] = {{from.link_accounts, To::db_connector_link_accounts},
                                                                   {from.refresh_google_token, To::google_api_refresh_access_token_url},
                                                                   {from.sign_in_with_google, To::google_api_sign_in_url},
                                                                   {from.delete_google_user, To::google_delete_account_url},
                                                                   {from.sign_in_with_apple, To::apple_sign_in_url},
                                                                   {from.delete_apple_user, To::apple_delete_account_url},
                                                                   {from.sign_in_with_amazon, To::amazon_sign_in_url},
                                                                   {from.delete_amazon_user, To::amazon_delete_account_url},
                                                                   {from.sign_in_with_email_pass, To::email_pass_sign_in_url},
                                                                   {from.delete_email_pass_user, To::email_pass_delete_account_url},
                                                                   {from.silent_sign_in, To::db_connector_silent_sign_in},
                                                                   {from.aws_authentication, To::db_connector_aws_authentication},
                                                                   {from.add_feedback_email, To::db_connector_add_feedback_email},
                                                                   {from.set_contact_by_email_consent, To::set_contact_by_email_consent}};
  // A whole address from a record that may not name servers empties the field, so one from an
  // earlier record doesn't stay either.
  for (const auto& [address, field] : addresses) field = mayNameServers || address.starts_with('/') ? address : "";
}

void SetEnabledOnPlatform(bool on) {
  // An unset value equals neither true nor false, so the first call always gets past this and
  // tells the listeners.
  if (enabledOnPlatform == on) return;
  enabledOnPlatform = on;
  SubscriptionDataConfig::SubscriptionEnabledChanged(on);
}

// The club decides which advertisements this app shows, unless the record is another app's.
void OverrideAppConfigSettings(const AppInfo& info) {
  if (info.bundle != SystemUtils::GetBundleID()) return;
  // Set before the check below, so that RewardedAdsEnabled has its answer even while the app's
  // configuration is missing.
  rewardedAdsEnabled = info.rew;
  if (!AppConfig::settings) return;
  AppConfig::settings->rewarded_ads_enabled = info.rew;
  SubscriptionDataConfig::showPromoPanel = info.promo_panel;
  AppConfig::settings->interstitial_ads_enabled = info.interstitial;
  // The ad services go off only when all three kinds are off; one that is allowed leaves their
  // state alone.
  if (!info.rew && !info.interstitial && !info.promo_panel) AdServices::state = AdServices::STATE_DISABLED;
}

// A newer record may be the game's own, which has no media, or come from another server: only this one knows what lies there.
void TakeMedia(SubscriptionData& chosen, const SubscriptionData& downloaded) {
  // Each piece is taken only if the download has it; otherwise the chosen copy keeps its own.
  if (downloaded.media_files) chosen.media_files = downloaded.media_files;
  if (downloaded.quillclub_main_page) chosen.quillclub_main_page = downloaded.quillclub_main_page;
  if (!downloaded.R2_url_endpoint.empty()) chosen.R2_url_endpoint = downloaded.R2_url_endpoint;
  if (!downloaded.screenshot_files.empty()) chosen.screenshot_files = downloaded.screenshot_files;
}

void InitData(const std::optional<ConfigRequest::Download>& download) {
  using Config = SubscriptionDataConfig;
  Copy chosen = Choose(download);
  // No usable copy at all: everything stays as it was and onLoad doesn't fire.
  if (!chosen) return;
  if (download) TakeMedia(*chosen, download->record);
  // Must come before the copies into appInfo and settings, or the program would see the record's
  // switches instead of the developer's.
  TryOverrideWithLocalSettings(*chosen->app_info, *chosen->settings);
  const AppInfo& info = Config::appInfo.emplace(*chosen->app_info);
  Config::settings = chosen->settings;
  Config::isLoaded = true;
  ReadEventRules(chosen->settings->firebase_tracking_config);
  if (chosen->translations) Localization::SubscriptionLocalizationManager::SetUIBindings(*chosen->translations);
  // Media are set up only after a download; applying local copies again leaves them as they are.
  if (download) Assets::SubscriptionAssets::Init(*chosen);
  if (chosen->firebase_endpoints) UpdateFirebaseEndPoints(*chosen->firebase_endpoints, chosen->mayNameServers);
  engine::Log::Message("Subscription IDs set: " + info.bundle);
  // Going through false makes an enabled club announce itself anew: from true to true the
  // listeners hear false, then true. The IDs are set in between, so whoever reacts to true finds
  // the new ones. If the club ends up disabled, the second call is silent.
  SetEnabledOnPlatform(false);
  AuthenticationConfig::google_api_web_client_id = info.google_api_web_client_id;
  AuthenticationConfig::google_api_account = info.google_api_account;
  AuthenticationConfig::google_api_project_id = info.google_api_project_id;
  SetEnabledOnPlatform(info.active && info.android);
  if (*enabledOnPlatform) OverrideAppConfigSettings(info);
  // Last, because listeners read the settings, rules and addresses set above.
  Config::onLoad();
}

// For whoever asks before the first copy is applied.
void InitializeStaticVariablesFromLocalConfig() {
  // The cached copy wins here without a look at the versions; InitData compares them later and
  // sets the switch again.
  Copy copy = GetCachedConfig();
  if (!copy) copy = GetEmbeddedConfig();
  if (!copy) return;
  rewardedAdsEnabled = copy->app_info->rew;
  SetEnabledOnPlatform(copy->app_info->active && copy->app_info->android);
}

std::string FallbackAddress() {
  // An empty answer makes LoadConfig skip this round.
  if (AppConfig::state != AppConfig::STATE_LOADED || !AppConfig::settings) return "";
  const bool isTest = SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::Subscription);
  return isTest ? AppConfig::settings->subscription_test_data_url_v2 : AppConfig::settings->subscription_data_url_v2;
}

}  // namespace

// --- the component ------------------------------------------------------------------------------

void SubscriptionDataConfig::OnCreated() {
  // A second component, for instance from a scene that is loaded again, removes itself and leaves
  // the first one's state alone.
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
  // Before the load, which waits for the host to be ready; without this call it would wait for
  // good.
  ClubHost::Start();
  TryLoadingConfig();
  SDKDebug::InitDebugService(SDKDebug::ServiceName::Subscription);
  if (SubscriptionUtils::DisableAdsOnSubscription) AdServices::state = AdServices::STATE_DISABLED;  // everybody is a member
}

void SubscriptionDataConfig::TryLoadingConfig() {
  // Can be called at any time: it does nothing during a load or after a successful one, and tries
  // again after a failure.
  if (!instance || isCurrentlyLoading || isLoadedFromServer) return;
  isCurrentlyLoading = true;
  instance->StartRoutine(instance->LoadConfig());
}

void SubscriptionDataConfig::ReloadConfig() {
  // Doesn't ask the server. The copies on the disk are read and applied again, which also brings
  // in switches set by hand since then.
  if (instance && isLoadedFromServer) InitData({});
}

// The club's own server first, then the address that the app's configuration names. Without either the copies that are here apply, and the
// next wish for a tab tries again.
engine::Routine SubscriptionDataConfig::LoadConfig() {
  // Ready may also mean that there is no service. A path then gives no address, the request is
  // done at once, and the fallback has its turn.
  co_await engine::Until(&ClubHost::IsReady);
  std::optional<ConfigRequest::Download> download;
  for (const bool isFallback : {false, true}) {
    // Only the second round needs the app's configuration, so a good first answer never waits for
    // it.
    if (isFallback) co_await engine::Until(+[] { return AppConfig::state != AppConfig::STATE_LOADING; });
    const std::string address = isFallback ? FallbackAddress() : CONFIG_URL_ENDPOINT;
    if (address.empty()) continue;
    const auto request = std::make_shared<ConfigRequest>(*this, address);
    const auto isDone = [request] { return request->IsDone(); };
    co_await engine::Until(isDone);
    // The first whole record ends the loop; a failed first round goes on to the fallback.
    if ((download = request->Take())) break;
  }
  isLoadedFromServer = download.has_value();
  // isCurrentlyLoading is still true in here, so a listener of onLoad that wishes for a load
  // doesn't start a second one.
  InitData(download);
  isCurrentlyLoading = false;
  if (!isLoadedFromServer) co_return;
  // settings is surely there: with a download Choose has at least one copy to give, and ReadRecord
  // lets none through without settings.
  if (!settings->install_tracker_link.empty()) QuillTools::TrackSubscriptionInstall(settings->install_tracker_link);
  onLoadedFromServer();
}

bool SubscriptionDataConfig::subscriptionEnabledOnPlatform() {
  // Asking can have an effect: the first answer from the disk also fires
  // SubscriptionEnabledChanged. Without any copy the value stays unset, the answer is false, and
  // the next question reads the disk again.
  if (!enabledOnPlatform) InitializeStaticVariablesFromLocalConfig();
  return enabledOnPlatform.value_or(false);
}

bool SubscriptionDataConfig::RewardedAdsEnabled() {
  // The applied record goes first, then the copies on the disk, then false.
  if (!rewardedAdsEnabled && appInfo) rewardedAdsEnabled = appInfo->rew;
  if (!rewardedAdsEnabled) InitializeStaticVariablesFromLocalConfig();
  return rewardedAdsEnabled.value_or(false);
}

// The next run in this process knows nothing yet.
AT_MOMENT(Stop, [] {
  using Config = SubscriptionDataConfig;
  Config::appInfo.reset(), Config::settings.reset(), Config::eventsConfig.reset();
  Config::isLoaded = Config::isLoadedFromServer = Config::isCurrentlyLoading = false;
  Config::showPromoPanel = true;
  // Unset, not false: that is what makes the next run's first question look at the disk.
  rewardedAdsEnabled.reset(), enabledOnPlatform.reset();
});

}  // namespace Quillon::Subscription
