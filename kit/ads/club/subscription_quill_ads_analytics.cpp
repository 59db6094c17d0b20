// SubscriptionQuillAdsAnalytics: a campaign of the maker's own ads may lead players to the club. Its model opens the club, and while that
// stays open, each step that a player takes there calls the address that the campaign has for it.

#include "engine/base/stages.h"
#include "engine/net/address.h"
#include "engine/net/http.h"
#include "kit/ads/adapters/quill_ads_wrapper.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/subscription_facade.h"

namespace Quillon::Subscription {
namespace {

constexpr const char* MODEL_KEYWORD_QUILLON_SUBSCRIPTION = "quillon_subscription";

struct SubscriptionQuillAdsAnalytics {
  static inline std::optional<ConversionModel> conversion_model;  // while the club is open for it

  static void OnConversionModelUpdated(const ConversionModel& model) {
    if (model.keyword != MODEL_KEYWORD_QUILLON_SUBSCRIPTION) return;
    conversion_model = model;
    SubscriptionFacade::TryToOpenSubscriptionScene(
        true, [] { conversion_model.reset(); }, SubscriptionFacade::Placement::none, "");
  }

  static void OnTrackSubscriptionEvent(const std::string& event) {
    static const std::map<std::string, std::string> levels = {{"clicked_subscribe_panel", "clicked_join"},
                                                              {"clicked_sign_in_panel", "clicked_join"},
                                                              {"parental_gate_success", "parental_gate_completed"},
                                                              {"sign_in_success", "signed_in"}};
    const auto keyword = levels.find(event);
    if (!conversion_model || keyword == levels.end()) return;
    const auto level = std::ranges::find(conversion_model->levels, keyword->second, &ConversionLevel::keyword);
    if (level != conversion_model->levels.end()) TrackConversionLevelURL(*level);
  }

  static void TrackConversionLevelURL(const ConversionLevel& level) {
    const std::string link(engine::Trim(level.link));
    if (!engine::IsWebAddress(link)) return;
    using Utils::Debug::SDKDebug;
    SDKDebug::Log(SDKDebug::ServiceName::QuillAds, "[QuillAdsSubscriptionAnalytics] Tracking URL: " + link);
    engine::Http::Send(engine::Program(), engine::HttpRequest::Get(link));
  }
};
using Analytics = SubscriptionQuillAdsAnalytics;

[[maybe_unused]] const bool isListening = [] {
  Ads::QuillAdsWrapper::ConversionModelUpdatedEvent.Add(engine::Program(), Analytics::OnConversionModelUpdated);
  SubscriptionFirebaseAnalytics::TrackedEvent.Add(engine::Program(), Analytics::OnTrackSubscriptionEvent);
  return true;
}();
AT_MOMENT(Start, [] { Ads::QuillAds::AddFilter(MODEL_KEYWORD_QUILLON_SUBSCRIPTION); });
AT_MOMENT(Stop, [] { Analytics::conversion_model.reset(); });

}  // namespace
}  // namespace Quillon::Subscription
