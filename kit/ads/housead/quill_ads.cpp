/*
 * Hands calls to the native library by method name and holds back those that must wait for its
 * start. InitNativeBridge tells the library this object's name and the names of the receivers
 * registered at the end; Init starts it once and then runs the waiting actions in the order they
 * came. Filters and the conversion model arrive as text, which is parsed here before the caller
 * gets them.
 */
#include "kit/ads/housead/quill_ads.h"

#include "engine/base/stages.h"
#include "kit/ads/core/ad_services.h"

namespace Quillon::Ads {

using engine::AskNative;

void QuillAds::OnCreated() {
  // A second one removes its whole object and leaves the first as the instance.
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
}

void QuillAds::InitNativeBridge() {
  Call("getInstance");
  const auto tell = [this](const char* method, const char* kind, std::vector<const char*> events) {
    // The object's name goes first, then the receivers as a plain list without keys, so keep the
    // order of each list. Interstitial and Loaded become OnInterstitialLoadedCallback, which has
    // to match a name registered below.
    std::vector<engine::NativeValue> names{Name()};
    for (const char* event : events) names.push_back(std::string("On") + kind + event + "Callback");
    Call(method, std::move(names));
  };
  const std::vector<const char*> ofVideos{"Loaded", "Opened", "Closed", "Completed", "Clicked", "NoFill", "Error", "Cached"};
  tell("setStaticEvents", "Interstitial", {"Loaded", "Opened", "Clicked", "Closed", "NoFill", "Error", "Cached"});
  tell("setVideoInterstitialEvents", "InterstitialVideo", ofVideos);
  tell("setVideoEvents", "RewardedVideo", ofVideos);
  tell("setPlayableEvents", "Playable", ofVideos);
  tell("setPanelEvents", "Panel", {"Loaded", "Show", "Click", "NoFill", "Error"});
  Call("setProductionAppIdRequest", {Name(), std::string("RequestProductionAppId")});  // the library wants a name; it gets no answer
  tell("setConversionModelUpdate", "ConversionModelUpdate", {""});
  tell("setLoggedMessageEvent", "LoggedNativeMessage", {""});
}

void QuillAds::Init() {
  if (is_initialized) return;
  Call("init");
  // Set before the queue runs, so that an action which asks for more is served at once. The
  // exchange empties waiting first, so the loop walks a list that nobody else changes.
  is_initialized = true;
  for (const auto& action : std::exchange(waiting, {})) Try(action);
}
void QuillAds::Forget() {
  is_initialized = false;
  waiting.clear();
}

void QuillAds::ShowPanel(bool animated) { CallOnceStarted("showPanel", {animated, engine::ToJsonText(AdServices::GetPanelAdOffset())}); }

std::optional<ConversionModel> QuillAds::GetConversionModel() {
  ConversionModel model;
  const auto text = AskNative<std::string>(ANDROID_NATIVE_BRIDGE_CLASS, "getConversionModelJson", "");
  // Text that cannot be read as a model gives nullopt, not a half-filled model.
  return engine::FromJsonText(text, model) ? std::optional(model) : std::nullopt;
}

// --- which campaigns ----------------------------------------------------------------------------

void QuillAds::WhenStarted(std::function<void()> action) {
  if (is_initialized) Try(action);
  else waiting.push_back(std::move(action));
}
// One that fails keeps neither the others nor the ads from starting.
void QuillAds::Try(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
    engine::LogException("which of the maker's own ads may be shown");
  }
}
void QuillAds::AddFilter(const std::string& filter) {
  // The text is copied into the action, which may run long after the caller's string is gone.
  WhenStarted([filter] { Call("addFilter", {filter}); });
}
void QuillAds::RemoveFilter(const std::string& filter) {
  WhenStarted([filter] { Call("removeFilter", {filter}); });
}
void QuillAds::GetFilters(std::function<void(const std::vector<std::string>&)> then) {
  WhenStarted([then = std::move(then)] {
    std::vector<std::string> filters;
    const auto text = AskNative<std::string>(ANDROID_NATIVE_BRIDGE_CLASS, "getFilters", "");
    // No text leaves the list empty; the caller is told either way.
    if (!text.empty()) engine::FromJsonText(text, filters);
    then(filters);
  });
}
void QuillAds::SetTargetAdCampaign(const std::string& campaign_id) {
  WhenStarted([campaign_id] { Call("setTargetAdCampaign", {campaign_id}); });
}
void QuillAds::GetTargetAdCampaign(std::function<void(const std::string&)> then) {
  WhenStarted([then = std::move(then)] { then(AskNative<std::string>(ANDROID_NATIVE_BRIDGE_CLASS, "getTargetAdCampaign", "")); });
}

AT_MOMENT(Stop, QuillAds::Forget);

#define QUILL_ADS_RECEIVER(number, name, signal) .Operation("On" #signal "Callback", &QuillAds::On##signal##Callback)
REGISTER_COMPONENT(QuillAds) QUILL_ADS_EVENTS(QUILL_ADS_RECEIVER);
#undef QUILL_ADS_RECEIVER

}  // namespace Quillon::Ads
