/*
 * One table of answers drives what the library can report: from each row the preprocessor makes an
 * event id, a signal to listen to, and a receiver that the library calls by name. In the other
 * direction the calls take one of three ways: settings go out at once, calls about ads are dropped
 * until Init has run, and those about campaigns are queued until then. InitNativeBridge has to run
 * for answers to arrive, Init for ads. The state kept here is static, so calls need no instance;
 * the answers need the object.
 */
#pragma once
// QuillAds: the way to the maker's own ads. The native library behind it loads, caches and shows them; this is one operation for each of its
// calls and one event for each of its answers. It calls back by the name of the object that this component stands on.

#include <functional>

#include "engine/base/native.h"
#include "engine/engine.h"
#include "kit/ads/housead/conversion_model.h"

namespace Quillon::Ads {

// Number, name and signal of every answer. The library knows them as "On" + signal + "Callback".
// clang-format off
#define QUILL_ADS_EVENTS(X) \
  X(0, INTERSTITIAL_LOADED, InterstitialLoaded) \
  X(1, INTERSTITIAL_OPENED, InterstitialOpened) \
  X(2, INTERSTITIAL_CLICKED, InterstitialClicked) \
  X(3, INTERSTITIAL_CLOSED, InterstitialClosed) \
  X(4, INTERSTITIAL_NOFILL, InterstitialNoFill) \
  X(5, INTERSTITIAL_ERROR, InterstitialError) \
  X(6, INTERSTITIAL_CACHED, InterstitialCached) \
  X(7, INTERSTITIAL_VIDEO_LOADED, InterstitialVideoLoaded) \
  X(8, INTERSTITIAL_VIDEO_OPENED, InterstitialVideoOpened) \
  X(9, INTERSTITIAL_VIDEO_CLOSED, InterstitialVideoClosed) \
  X(10, INTERSTITIAL_VIDEO_COMPLETED, InterstitialVideoCompleted) \
  X(11, INTERSTITIAL_VIDEO_CLICKED, InterstitialVideoClicked) \
  X(12, INTERSTITIAL_VIDEO_NOFILL, InterstitialVideoNoFill) \
  X(13, INTERSTITIAL_VIDEO_ERROR, InterstitialVideoError) \
  X(14, INTERSTITIAL_VIDEO_CACHED, InterstitialVideoCached) \
  X(15, REWARDED_VIDEO_LOADED, RewardedVideoLoaded) \
  X(16, REWARDED_VIDEO_OPENED, RewardedVideoOpened) \
  X(17, REWARDED_VIDEO_CLOSED, RewardedVideoClosed) \
  X(18, REWARDED_VIDEO_COMPLETED, RewardedVideoCompleted) \
  X(19, REWARDED_VIDEO_CLICKED, RewardedVideoClicked) \
  X(20, REWARDED_VIDEO_NOFILL, RewardedVideoNoFill) \
  X(21, REWARDED_VIDEO_ERROR, RewardedVideoError) \
  X(22, REWARDED_VIDEO_CACHED, RewardedVideoCached) \
  X(23, PLAYABLE_LOADED, PlayableLoaded) \
  X(24, PLAYABLE_OPENED, PlayableOpened) \
  X(25, PLAYABLE_CLOSED, PlayableClosed) \
  X(26, PLAYABLE_COMPLETED, PlayableCompleted) \
  X(27, PLAYABLE_CLICKED, PlayableClicked) \
  X(28, PLAYABLE_NOFILL, PlayableNoFill) \
  X(29, PLAYABLE_ERROR, PlayableError) \
  X(30, PLAYABLE_CACHED, PlayableCached) \
  X(31, PANEL_LOADED, PanelLoaded) \
  X(32, PANEL_SHOW, PanelShow) \
  X(33, PANEL_CLICK, PanelClick) \
  X(34, PANEL_NOFILL, PanelNoFill) \
  X(35, PANEL_ERROR, PanelError) \
  X(37, CONVERSION_MODEL_UPDATE, ConversionModelUpdate) \
  X(38, LOGGED_MESSAGE, LoggedNativeMessage)
// clang-format on

struct QuillAdsEvent {
// The numbers are written out in the table, so rows can be moved without changing an id. 36 is not
// in use: PANEL_ERROR is 35 and CONVERSION_MODEL_UPDATE is 37.
#define QUILL_ADS_ID(number, name, signal) name = number,
  enum eventId { QUILL_ADS_EVENTS(QUILL_ADS_ID) };
#undef QUILL_ADS_ID
  eventId id;
  std::string data;  // as the library sent it
};

class QuillAds : public engine::Component {
 public:
  static constexpr const char* ANDROID_NATIVE_BRIDGE_CLASS = "com.quillon.velmor.VelmorBridge";
  using Event = engine::Signal<const QuillAdsEvent&>;

// The row INTERSTITIAL_LOADED becomes the signal OnInterstitialLoaded and the method
// OnInterstitialLoadedCallback, which fires the signal with the id and the unchanged text. Signals
// are static and constinit, so listeners in other files can join during their own static setup,
// before any QuillAds exists.
#define QUILL_ADS_SIGNAL(number, name, signal) \
  static inline constinit Event On##signal;    \
  void On##signal##Callback(const std::string& text) { On##signal({QuillAdsEvent::name, text}); }
  QUILL_ADS_EVENTS(QUILL_ADS_SIGNAL)
#undef QUILL_ADS_SIGNAL

  static inline engine::Ref<QuillAds> instance;
  // Belongs to an instance, unlike the calls below, because the library is given the name of its
  // object.
  void InitNativeBridge();  // from here on the library can call back
  // Repeated calls do nothing until Forget has run.
  static void Init();

  // Settings; they reach the library before Init too.
  static void SetDebugMode(bool on) { Call("setDebugMode", {on}); }
  // Numbers cross to the library as long long, so an int is widened first; a new number setting
  // should keep to the same type.
  static void SetCacheIdleTimeout(int value) { Call("setCacheIdleTimeout", {static_cast<long long>(value)}); }
  static void SetCacheFailedTimeout(int value) { Call("setCacheFailedTimeout", {static_cast<long long>(value)}); }
  static void SetCacheHandleTimeout(int value) { Call("setCacheHandleTimeout", {static_cast<long long>(value)}); }
  static void SetConnectionTimeout(int value) { Call("setConnectionTimeout", {static_cast<long long>(value)}); }
  static void SetVastUrl(const std::string& url) { Call("setVastUrl", {url}); }
  static void SetInstallTrackingUrl(const std::string& url) { Call("setInstallTrackingUrl", {url}); }
  static void SetCacheStaticLimit(int value) { Call("setCacheStaticLimit", {static_cast<long long>(value)}); }
  static void SetCacheVideoLimit(int value) { Call("setCacheVideoLimit", {static_cast<long long>(value)}); }
  static void SetCachePanelLimit(int value) { Call("setCachePanelLimit", {static_cast<long long>(value)}); }
  static void SetCachedAdsQueueLimit(int value) { Call("setCachedAdsQueueLimit", {static_cast<long long>(value)}); }
  static void SetAutoCacheStaticState(bool on) { Call("setAutoCacheStaticState", {on}); }
  static void SetAutoCacheVideoState(bool on) { Call("setAutoCacheVideoState", {on}); }
  static void SetAutoCachePanelState(bool on) { Call("setAutoCachePanelState", {on}); }
  static void SetCachedAdsQueueState(bool on) { Call("setCachedAdsQueueState", {on}); }
  static void InterstitialVideoDuration(int value) { Call("interstitialVideoDuration", {static_cast<long long>(value)}); }
  static void SetCloseableVideo(bool on) { Call("setCloseableVideo", {on}); }
  // The console page passes this and the next two as plain function pointers to its toggles, so
  // they must stay static functions that take one bool.
  static void SetCampaignCappingState(bool on) { Call("setCampaignCappingState", {on}); }
  static void SetCreativeCappingState(bool on) { Call("setCreativeCappingState", {on}); }
  static void SetGameCappingState(bool on) { Call("setGameCappingState", {on}); }
  static void SetCampaignInRowCappingState(bool on) { Call("setCampaignInRowCappingState", {on}); }
  static void SetCreativeInRowCappingState(bool on) { Call("setCreativeInRowCappingState", {on}); }
  static void SetGameInRowCappingState(bool on) { Call("setGameInRowCappingState", {on}); }
  static void SetCampaignMaxLoadsCappingState(bool on) { Call("setCampaignMaxLoadsCappingState", {on}); }
  static void SetCreativeMaxLoadsCappingState(bool on) { Call("setCreativeMaxLoadsCappingState", {on}); }
  static void SetGameMaxLoadsCappingState(bool on) { Call("setGameMaxLoadsCappingState", {on}); }
  // The library finds its methods by the quoted text. Its plurals are uneven, campaigns and games
  // beside creative, and have to stay as they are.
  static void SetCampaignsCappedByAdType(bool on) { Call("setCampaignsCappedByAdType", {on}); }
  static void SetCreativeCappedByAdType(bool on) { Call("setCreativeCappedByAdType", {on}); }
  static void SetGamesCappedByAdType(bool on) { Call("setGamesCappedByAdType", {on}); }
  static void SetCampaignsInRowLimit(int value) { Call("setCampaignsInRowLimit", {static_cast<long long>(value)}); }
  static void SetCreativeInRowLimit(int value) { Call("setCreativeInRowLimit", {static_cast<long long>(value)}); }
  static void SetGameInRowLimit(int value) { Call("setGameInRowLimit", {static_cast<long long>(value)}); }
  static void SetCappingPerCampaign(int value) { Call("setCappingPerCampaign", {static_cast<long long>(value)}); }
  static void SetCappingPerCreative(int value) { Call("setCappingPerCreative", {static_cast<long long>(value)}); }
  static void SetCappingPerGame(int value) { Call("setCappingPerGame", {static_cast<long long>(value)}); }
  static void SetSingularEnabled(bool on) { Call("setSingularEnabled", {on}); }
  static void Print(const std::string& tag, const std::string& message) { Call("print", {tag, message}); }
  // Asks at once, without a look at whether Init has run. The result is nullopt when the answer
  // cannot be read.
  static std::optional<ConversionModel> GetConversionModel();

  // Ads. Before Init these do nothing.
  static void LoadInterstitial() { CallOnceStarted("loadInterstitial"); }
  // A call dropped before Init is not made up for later, and no answer follows it, so a caller
  // should not wait for Opened or Error then.
  static void ShowInterstitial() { CallOnceStarted("showInterstitial"); }
  static void ShowCachedInterstitial() { CallOnceStarted("showCachedInterstitial"); }
  static void LoadInterstitialVideo() { CallOnceStarted("loadInterstitialVideo"); }
  static void ShowInterstitialVideo() { CallOnceStarted("showInterstitialVideo"); }
  static void ShowCachedInterstitialVideo() { CallOnceStarted("showCachedInterstitialVideo"); }
  static void LoadRewardedVideo() { CallOnceStarted("loadRewardedVideo"); }
  static void ShowRewardedVideo() { CallOnceStarted("showRewardedVideo"); }
  static void ShowCachedRewardedVideo() { CallOnceStarted("showCachedRewardedVideo"); }
  static void LoadPlayable() { CallOnceStarted("loadPlayable"); }
  static void ShowPlayable() { CallOnceStarted("showPlayable"); }
  static void ShowCachedPlayable() { CallOnceStarted("showCachedPlayable"); }
  static void LoadPanel() { CallOnceStarted("loadPanel"); }
  static void ShowPanel(bool animated);
  static void HidePanel(bool animated) { CallOnceStarted("hidePanel", {animated}); }

  // Which campaigns may be shown. These wait for Init.
  static void AddFilter(const std::string& filter);
  static void RemoveFilter(const std::string& filter);
  // Once the library has started, the function runs inside this call; before that, inside Init.
  // What it captures must therefore outlive the wait or be checked, and an exception from it is
  // logged and goes no further.
  static void GetFilters(std::function<void(const std::vector<std::string>&)> then);
  static void SetTargetAdCampaign(const std::string& campaign_id);  // empty: any
  static void GetTargetAdCampaign(std::function<void(const std::string&)> then);

  void OnCreated() override;
  // Back to the state before Init. Waiting actions are dropped without being run, so their callers
  // get no answer.
  static void Forget();

 private:
  // Checks nothing about the start, which is what lets settings through early.
  static void Call(const char* method, std::vector<engine::NativeValue> with = {}) {
    engine::Native::Call(ANDROID_NATIVE_BRIDGE_CLASS, method, std::move(with));
  }
  static void CallOnceStarted(const char* method, std::vector<engine::NativeValue> with = {}) {
    if (is_initialized) Call(method, std::move(with));
  }
  static void WhenStarted(std::function<void()> action);
  static void Try(const std::function<void()>& action);
  // While this is false, actions gather in waiting; once it is true, none are added.
  static inline bool is_initialized = false;
  static inline std::vector<std::function<void()>> waiting;
};

}  // namespace Quillon::Ads
