// Which ad is shown where, and when: the forced places' timers, the order in which the networks are asked, and the show itself.

#include "kit/ads/core/ad_services.h"
#include "kit/ads/core/in_game_ad_unit.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/privacy_settings.h"

namespace Quillon {

static bool IsNoFill(const AdLocation* location) { return location->ad->ad_network_id == AdService::SERVICE_NO_FILL; }
// A service that is showing an ad isn't in STATE_ENABLED, so none of its ads are offered
// meanwhile.
static bool IsOffered(const AdLocation& location) {
  return location.ad->IsReady() && location.ad->ad_service && location.ad->ad_service->state == AdService::STATE_ENABLED;
}

bool AdServices::IsAllowed(const AdData& ad) {
  const auto& settings = AppConfig::settings;
  // Without settings every kind is allowed. With them, the kinds that neither interrupt nor
  // reward, such as banners and panels, have no switch here.
  if (!settings) return true;
  if (ad.type == AdData::TYPE_VIDEO) return settings->rewarded_ads_enabled;
  const bool interrupts =
      ad.type == AdData::TYPE_INTERSTITIAL || ad.type == AdData::TYPE_INTERSTITIAL_VIDEO || ad.type == AdData::TYPE_STATIC;
  return !interrupts || settings->interstitial_ads_enabled;
}

bool AdServices::CanShowAd(const AdLocationKeyword& location, bool skipNoFill) {
  const std::string& keyword = location.keyword;
  if (state != STATE_ENABLED) return false;
  if (AdLocation::IsLocationForced(keyword) && !CanShowForcedAd(keyword)) return false;
  if (AppConfig::bundle_id_postfix == ".full" && !AdLocation::IsLocationSoft(keyword)) return false;
  for (const auto& candidate : ad_locations)
    if (candidate->keyword.keyword == keyword && IsAllowed(*candidate->ad) && !(skipNoFill && IsNoFill(candidate.get())) &&
        IsOffered(*candidate))
      return true;
  CheckIfLocationIsCorrect(keyword);
  return false;
}

// Panels ask in every frame: each place is told once.
void AdServices::CheckIfLocationIsCorrect(const std::string& keyword) {
  const auto location = std::ranges::find(AppConfig::ads, keyword, &AppConfigLocation::keyword);
  if (location == AppConfig::ads.end() || std::ranges::any_of(location->ad, &AppConfigAd::enabled)) return;
  if (!reported.insert(keyword).second) return;
  engine::Log::Error("App config does not contain any enabled ads for '" + keyword + "' keyword");
  Console::ShowError("Ad Services Error. Check Console!");
}

// --- forced places ------------------------------------------------------------------------------

bool AdServices::CanShowForcedAd(const std::string& location) {
  // The timers have to fall below 0, not just to it: after Init sets them to 0, forced places stay
  // shut until Update has counted some time. The branch end needs both timers to have run out.
  if (!AdLocation::IsLocationForced(location) || forced_ads_timeout >= 0) return false;
  return location != AdLocation::KEYWORD_BRANCH_END.keyword || forced_location_branch_end_timeout < 0;
}
// A wait is never shortened: with 90 to set, 20 seconds left become 90, but 120 stay 120.
void AdServices::ResetForcedAdTimeout() { forced_ads_timeout = std::max<double>(forced_ads_timeout, next_ad_delay); }
void AdServices::ResetForcedLocationBranchEndTimeout() {
  forced_location_branch_end_timeout = std::max<double>(forced_location_branch_end_timeout, forced_location_delay);
}

// --- the order ----------------------------------------------------------------------------------

AdServices::Locations AdServices::SelectLocations(const std::string& location, int draw) {
  Locations candidates;
  for (const auto& candidate : ad_locations)
    if (candidate->keyword.keyword == location && IsOffered(*candidate)) candidates.push_back(candidate.get());
  // PreferNetwork reads front(), so an empty list must not get that far. A lone candidate uses up
  // no wish of the configuration.
  if (candidates.size() < 2) return candidates;
  std::ranges::stable_sort(candidates, {}, &AdLocation::priority);

  double sum = 0;
  for (const AdLocation* candidate : candidates) sum += candidate->fill_rate;
  // Draws one candidate in proportion to its fill_rate. With rates 10, 30 and 60 and a draw of
  // 32768, threshold is 50; the running totals are 10, 40 and 100, so the third is drawn and
  // changes places with the first. If all rates are 0, the first stays.
  const double threshold = sum * draw / 65536;
  double total = 0;
  // Adds to total as it goes, so it has to see the candidates once each and in order.
  const auto isDrawn = [&](const AdLocation* candidate) { return threshold <= (total += candidate->fill_rate); };
  if (const auto drawn = std::ranges::find_if(candidates, isDrawn); drawn != candidates.end()) std::swap(candidates.front(), *drawn);

  // The wish of the configuration comes after the draw and overrides it; the no-fill network then
  // goes last, whatever both chose.
  PreferNetwork(candidates);
  std::ranges::stable_partition(candidates, [](const AdLocation* candidate) { return !IsNoFill(candidate); });
  return candidates;
}

// The configuration lists networks that shall come first for one kind of ad, each once for every time it is listed: what was used is
// taken off the list.
void AdServices::PreferNetwork(Locations& candidates) {
  AppConfigAdPriorities* wishes = nullptr;
  if (AppConfig::settings)
    for (AppConfigAdPriorities& one : AppConfig::settings->ad_priorities)
      if (one.type == candidates.front()->ad->type) wishes = &one;  // the last one holds
  if (!wishes) return;
  // Takes the first wish that a candidate can meet and leaves the others: with wishes 5, 6, 5 and
  // candidates from 7 and 6, network 6 goes to the front and 5, 5 remain. The loop must end after
  // erase, which makes its iterator invalid.
  for (auto network = wishes->ad_networks.begin(); network != wishes->ad_networks.end(); ++network) {
    const auto preferred = std::ranges::find(candidates, *network, [](const AdLocation* one) { return one->ad->ad_network_id; });
    if (preferred == candidates.end()) continue;
    std::swap(candidates.front(), *preferred);
    wishes->ad_networks.erase(network);
    return;
  }
}

// --- the show -----------------------------------------------------------------------------------

bool AdServices::ShowAd(const AdLocationKeyword& location, OnAdFinished onAdFinishedCallback, const AdShowParameters* parameters) {
  if (!CanShowAd(location, false)) return false;
  for (AdLocation* candidate : SelectLocations(location.keyword, engine::Random::Range(0, kDraws))) {
    try {
      if (ShowAt(*candidate, location, onAdFinishedCallback, parameters)) return true;
    } catch (const std::exception& error) {
      engine::Log::Error("Failed to show ad from ad service ID: " + candidate->ad->ad_service->title + " with error: " + error.what());
    }
  }
  return false;
}

bool AdServices::ShowAt(AdLocation& candidate, const AdLocationKeyword& location, OnAdFinished& callback,
                        const AdShowParameters* parameters) {
  AdData& ad = *candidate.ad;
  AdService& service = *ad.ad_service;
  // Several places can share an ad, so it's bound to this one before the show: AdService::ShowAd
  // copies ad_location to know what it is showing for.
  ad.UpdateAdLocation(&candidate);
  // An in-game ad doesn't interrupt: active_service and state stay as they are, and the callback
  // isn't taken.
  if (parameters && parameters->in_game_ad_unit) return service.ShowInGameAd(ad, *parameters);
  if (!service.ShowAd(ad)) return false;
  engine::Log::Message(engine::Format("AdServices.ShowAd, service: {0}, no_comp: {1}, data: {2}", service.service_id,
                                      PrivacySettings::age_over_kids_protection_limit, PrivacySettings::consent_to_collect_data));
  // From here on Update watches this service and ends the show as soon as it isn't in
  // STATE_SHOWING_AD.
  active_service = service;
  // This wait runs from the start of the show, the one for all forced places from its end, in
  // EndShow.
  if (location.keyword == AdLocation::KEYWORD_BRANCH_END.keyword) ResetForcedLocationBranchEndTimeout();
  // Moved only once the show has begun, so that after a refusal the next candidate still gets it.
  m_onAdFinishedCallback = std::move(callback);
  state = STATE_SHOWING_AD;
  return true;
}

std::string AdServices::GetAdsLog() {
  // Indexed by AdData::state: empty, loading, loaded.
  static constexpr const char* kStates[] = {"<color=red>-</color>", "?", "<color=green>+</color>"};
  std::string text;
  for (const AdLocationKeyword* place : {&AdLocation::KEYWORD_BETWEEN_SCENES, &AdLocation::KEYWORD_MOVIE_THEATER})
    for (const auto& location : ad_locations)
      if (location->keyword.keyword == place->keyword && location->ad->ad_service)
        text += place->keyword + ": " + location->ad->ad_service->title + " " + location->ad->type + " (<b>" +
                kStates[location->ad->state] + "</b>)\n";
  return text;
}

}  // namespace Quillon
