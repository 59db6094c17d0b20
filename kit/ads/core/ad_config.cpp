// How the ad services read the app's configuration: which networks are used, and which ads serve which places.

#include "kit/ads/core/ad_services.h"
#include "kit/ads/core/no_fill_wrapper.h"
#include "kit/core/app_config.h"
#include "kit/core/privacy_settings.h"

namespace Quillon {

// Rebuilds the lists from the configuration in a fixed order: the old ones are emptied, networks
// start, places get their ads, and PairAds joins the two, which needs both. AppConfig::settings
// must be set by then.
void AdServices::ReadAppConfig() {
  ad_services_initialized = true;
  engine::Log::Message(engine::Format("Initializing AdServices with age over {0}, age {1}, data {2}",
                                      PrivacySettings::age_over_kids_protection_limit, PrivacySettings::user_age,
                                      PrivacySettings::consent_to_collect_data));
  ForgetConfig();
  const AppConfigSettings& settings = *AppConfig::settings;
  if (!settings.ads_enabled) return void(state = STATE_DISABLED);
  StartServices();
  AddLocations();
  PairAds();
  forced_ads_timeout = settings.first_ad_delay;
  next_ad_delay = settings.next_ad_delay;
  forced_location_delay = settings.forced_video_ad_interval;
  forced_location_branch_end_timeout = settings.forced_video_ad_interval;
  // Tested before AddNoFillAds, whose service and ads would otherwise make the lists look filled
  // when no network can serve anything.
  if (ad_services.empty() || unique_ads.empty()) return void(state = STATE_DISABLED);
  if (state == STATE_DISABLED) return;  // somebody switched them off meanwhile
  AddNoFillAds();
  engine::Log::Message("AdServices.ReadAppConfig 3");
  state = STATE_ENABLED;
}

// What an earlier reading left. Networks that run go on running: they can't be started twice.
void AdServices::ForgetConfig() {
  // A running show is ended while its service and ads are still listed, because the lines below
  // let them go.
  if (active_service) active_service->EndLostShow(), EndShow();
  // Services hold plain pointers to ads that unique_ads owns, so these lists are emptied before
  // unique_ads is.
  for (const auto& service : ad_services) service->ads.clear();
  // AddNoFillAds makes a new service at each reading that gets that far, so the old one has to go
  // or they would pile up.
  std::erase_if(ad_services, [](const auto& service) {
    return service->service_id == AdService::SERVICE_NO_FILL || service->service_id == AdService::SERVICE_TEST_ADS;
  });
  ad_locations.clear(), unique_ads.clear(), reported.clear();
}

// --- networks -----------------------------------------------------------------------------------

static AdService* FindService(const AdServices::Services& services, int id) {
  const auto at = std::ranges::find(services, id, [](const auto& service) { return service->service_id; });
  return at != services.end() ? at->get() : nullptr;
}
// Walks down a chain of nested exceptions, one log line each: rethrow_if_nested throws the inner
// one, which is caught and searched in turn. With nothing nested it returns quietly, and the
// recursion ends.
static void LogInnerErrors(const std::exception& error) {
  try {
    std::rethrow_if_nested(error);
  } catch (const std::exception& inner) {
    engine::Log::Error(std::string("Inner Exception: ") + inner.what());
    LogInnerErrors(inner);
  }
}

// For players over the age limit a network needs allow_no_comp as well; for children, being
// enabled is enough.
static bool IsAccepted(const AppConfigAdNetwork& network) {
  const bool isForChildren = !PrivacySettings::age_over_kids_protection_limit;
  return network.settings.enabled && (isForChildren || network.settings.allow_no_comp);
}

void AdServices::StartServices() {
  for (const AppConfigAdNetwork& network : AppConfig::ad_networks)
    if (IsAccepted(network)) StartService(network);
}
void AdServices::StartService(const AppConfigAdNetwork& network) {
  const auto at =
      std::ranges::find(unintialized_ad_services, network.ad_network_id, [](const auto& service) { return service->service_id; });
  if (at == unintialized_ad_services.end()) return;
  const std::shared_ptr<AdService> service = *at;
  // A network that already runs gets its new data and rate too; the check below then returns
  // before a second Init.
  service->SetData(network);
  service->SetAdImpressionRate(GetAdImpressionRate(AppConfig::info ? AppConfig::info->country : "", network.ad_network_id));
  if (FindService(ad_services, network.ad_network_id)) return;
  try {
    // The service is listed after Init, so one that throws a std::exception stays out, the other
    // networks still start, and PairAds later drops its ads.
    service->Init();
    ad_services.push_back(service);
  } catch (const std::exception& error) {
    engine::Log::Error("Failed to add ad service ID: " + network.title + " with error: " + error.what());
    LogInnerErrors(error);
  }
}

// A rate that names the country wins as soon as it is found; the first "all" is kept for when the
// search ends without one. With "US;CA" listed after "all", the country "ca" still gets the rate
// of "US;CA".
std::optional<AppConfigAdImpressionRate> AdServices::GetAdImpressionRate(const std::string& country, int ad_service_id) {
  if (!AppConfig::settings) return std::nullopt;
  const AppConfigAdImpressionRate* forAll = nullptr;
  for (const auto& network : AppConfig::settings->ad_rates_by_ad_network) {
    if (network.ad_service_id != ad_service_id) continue;
    for (const AppConfigAdImpressionRate& rate : network.rates_by_country) {
      const std::string countries = engine::ToLower(rate.country);
      for (const std::string& one : engine::Split(countries, ';'))
        if (!countries.empty() && one == engine::ToLower(country)) return rate;
      if (!forAll && countries == "all") forAll = &rate;
    }
  }
  return forAll ? std::optional(*forAll) : std::nullopt;
}

// --- places and their ads -----------------------------------------------------------------------

AdLocation& AdServices::AddLocation(const AppConfigLocation& location, const AppConfigAd& ad) {
  AdLocation& added = *ad_locations.emplace_back(std::make_shared<AdLocation>());
  added.keyword = {location.keyword};
  added.location_id = location.location_id;
  added.campaign_id = ad.campaign_id;
  added.ad_id = ad.ad_id;
  added.fill_rate = ad.fill_rate;
  added.priority = ad.priority;
  return added;
}

void AdServices::AddLocations() {
  for (const AppConfigLocation& location : AppConfig::ads)
    for (const AppConfigAd& ad : location.ad) {
      if (!ad.enabled) continue;
      AdLocation& added = AddLocation(location, ad);
      const auto isSame = [&ad](const auto& one) {
        return one->ad_network_id == ad.ad_network_id && one->key == ad.key && one->type == ad.type;
      };
      // Places whose ads have the same network, key and type share one AdData: the same video at
      // two places gives two AdLocations but one entry in unique_ads.
      if (const auto known = std::ranges::find_if(unique_ads, isSame); known != unique_ads.end()) added.ad = *known;
      else added.ad = unique_ads.emplace_back(std::make_shared<AdData>(ad.ad_network_id, ad.key, ad.key_no_comp, ad.type, &added));
      added.ad->UpdateAdLocation(&added);
    }
}

// A network that an earlier reading started still runs, and gets no ads unless this one wants it, too.
void AdServices::PairAds() {
  std::set<int> accepted;
  for (const AppConfigAdNetwork& network : AppConfig::ad_networks)
    if (IsAccepted(network)) accepted.insert(network.ad_network_id);
  for (const auto& ad : unique_ads)
    if (AdService* service = accepted.contains(ad->ad_network_id) ? FindService(ad_services, ad->ad_network_id) : nullptr) {
      ad->SetAdService(*service);
      service->ads.push_back(ad.get());
    }
  // Places and ads are dropped by the same test, so no place keeps an ad without a service, and no
  // ad keeps a pointer to a place that is gone.
  std::erase_if(ad_locations, [](const auto& location) { return !location->ad->ad_service; });
  std::erase_if(unique_ads, [](const auto& ad) { return !ad->ad_service; });
}

// The last choice at every place that interrupts or rewards: it shows nothing, and the log tells that nobody had an ad.
void AdServices::AddNoFillAds() {
  const auto service = std::make_shared<NoFillWrapper>();
  service->title = "NoFill";
  service->Init();
  for (const AppConfigLocation& location : AppConfig::ads) {
    if (location.ad.empty()) continue;
    // The type comes from the first ad listed, even a disabled one; a place that begins with a
    // type other than these three gets no such last choice.
    const AppConfigAd& first = location.ad.front();
    if (first.type != AdData::TYPE_VIDEO && first.type != AdData::TYPE_INTERSTITIAL && first.type != AdData::TYPE_INTERSTITIAL_VIDEO)
      continue;
    AdLocation& added = AddLocation(location, first);
    added.priority = std::numeric_limits<int>::max();
    const auto ad = unique_ads.emplace_back(std::make_shared<AdData>(AdService::SERVICE_NO_FILL, "", "", first.type, &added));
    // Marked as loaded by hand, so that it is ready without a load.
    ad->state = AdData::STATE_LOADED;
    ad->attempt = -1;
    ad->SetAdService(*service);
    service->ads.push_back(ad.get());
    added.ad = ad;
  }
  ad_services.push_back(service);
}

}  // namespace Quillon
