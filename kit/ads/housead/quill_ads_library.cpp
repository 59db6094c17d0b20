/*
 * Answers the calls of QuillAds in place of the native library. Take first lets Choose deal with
 * filters and campaign, then splits names such as loadInterstitial into verb and kind and sends
 * the fitting answer to the receiver on QuillAds. A shown ad other than a panel stays open until
 * CloseAd, which reports its end and wakes the game.
 */
#include "kit/ads/housead/quill_ads_library.h"

#include "engine/base/stages.h"
#include "engine/play/background.h"
#include "kit/ads/housead/quill_ads.h"

namespace Quillon::Ads {

// Kinds are named as in the library's calls and answers: "Interstitial", "RewardedVideo" ...
struct QuillAdsAnswers {
  static void Tell(const std::string& kind, const char* event) {
    if (QuillAds::instance) engine::Native::Deliver(QuillAds::instance->Name(), "On" + kind + event + "Callback", "");
  }
  static engine::NativeValue Take(std::string_view method, const std::vector<engine::NativeValue>& with) {
    if (engine::NativeValue answer = Choose(method, with); answer.index() > 0) return answer;
    // showCached has to stand before show, or showCachedPlayable would give the kind
    // CachedPlayable, for which there is no receiver.
    for (const std::string_view verb : {"load", "showCached", "show"}) {
      if (!method.starts_with(verb)) continue;
      const std::string kind(method.substr(verb.size()));
      if (verb == "load") Tell(kind, QuillAdsLibrary::hasAds ? "Loaded" : "NoFill");
      else if (!QuillAdsLibrary::hasAds) Tell(kind, "Error");
      else if (kind == "Panel") Tell(kind, "Show");
      else Open(kind);
      break;
    }
    return {};
  }
  // Which campaigns may be shown. It remembers them, as the library does.
  static engine::NativeValue Choose(std::string_view method, const std::vector<engine::NativeValue>& with) {
    if (method == "getFilters") return engine::ToJsonText(QuillAdsLibrary::filters);
    if (method == "getTargetAdCampaign") return QuillAdsLibrary::campaign;
    const auto* chosen = with.empty() ? nullptr : std::get_if<std::string>(&with.front());
    if (!chosen) return {};
    if (method == "setTargetAdCampaign") QuillAdsLibrary::campaign = *chosen;
    // Adding removes first, so a filter is listed once: a, b and then a again gives b, a.
    if (method == "addFilter" || method == "removeFilter") std::erase(QuillAdsLibrary::filters, *chosen);
    if (method == "addFilter") QuillAdsLibrary::filters.push_back(*chosen);
    return {};
  }
  static void Open(const std::string& kind) {
    QuillAdsLibrary::open = kind;
    Tell(kind, "Opened");
    // IsOpen is read when the task runs, so an ad closed by then does not put the game to rest.
    engine::Tasks::OnMainThread([] { engine::Background::Rest(QuillAdsLibrary::IsOpen()); });
  }
};

void QuillAdsLibrary::CloseAd(bool completed) {
  if (!IsOpen()) return;
  // The kind is taken out of open before the answers go, so a listener sees no open ad, and
  // another CloseAd from it does nothing.
  const std::string kind = std::exchange(open, {});
  // Completed comes before Closed. Interstitial has no Completed answer in the table.
  if (completed && kind != "Interstitial") QuillAdsAnswers::Tell(kind, "Completed");
  QuillAdsAnswers::Tell(kind, "Closed");
  engine::Background::Rest(false);
}
void QuillAdsLibrary::Forget() {
  open.clear(), campaign.clear(), filters.clear();
  hasAds = false;
}

[[maybe_unused]] static const bool isThere =
    (engine::Native::SetStandIn(QuillAds::ANDROID_NATIVE_BRIDGE_CLASS, QuillAdsAnswers::Take), true);
AT_MOMENT(Stop, QuillAdsLibrary::Forget);

}  // namespace Quillon::Ads
