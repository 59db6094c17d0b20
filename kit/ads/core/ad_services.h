#pragma once
// AdServices: shows the ads of several networks at the kit's own places. Adapters register while the program is loaded; the app's
// configuration says which of them are used and which ads serve which place. Ads are kept loaded; whoever was promised an answer gets it
// once, from a frame after the ad has ended.
//
//   if (AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true))
//     AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS, [this](bool completed) { ... });
//
// Ads are off until a configuration switches them on; the one that this game is shipped with never does.

#include <functional>
#include <memory>
#include <set>

#include "kit/ads/core/ad_service.h"
#include "kit/core/service_state.h"

namespace Quillon {

// How far from its usual place a panel stands.
struct AdOffset {
  int x = 0, y = 0;
  FIELDS(x, y)
};

// The ad services read no configuration while one of these says so.
class IAdServiceInitBlocker {
 public:
  virtual ~IAdServiceInitBlocker() = default;
  virtual bool ShouldBlock() = 0;
};

class AdServices {
 public:
  static constexpr int STATE_DISABLED = 0, STATE_LOADING_CONFIG = 1, STATE_WAITING_FOR_PRIVACY_SETTINGS = 2, STATE_ENABLED = 3,
                       STATE_SHOWING_AD = 4;
  using OnAdFinished = std::function<void(bool completed)>;
  using Services = std::vector<std::shared_ptr<AdService>>;
  using Locations = std::vector<AdLocation*>;

  static inline constinit engine::Signal<InGameAdUnit&> OnAddInGameAdUnit, OnRemoveInGameAdUnit;
  static inline constinit engine::Signal<int> OnStateChange;
  static inline ServiceState state{OnStateChange, STATE_DISABLED};

  static inline std::vector<std::shared_ptr<AdData>> unique_ads;  // all that can be loaded
  static inline Services unintialized_ad_services;                // all adapters that registered
  static inline Services ad_services;                             // those in use
  static inline std::vector<std::shared_ptr<AdLocation>> ad_locations;
  static inline std::optional<AdPreferences> ad_load_preferences;
  static inline engine::Ref<AdService> active_service;  // shows the ad that is on the screen
  // Seconds until a forced ad may show again; the second is for the place "forced". Both go on falling below none.
  static inline double forced_ads_timeout = 0, forced_location_branch_end_timeout = 0;
  static inline int next_ad_delay = 0, forced_location_delay = 0;
  static inline bool ad_completed = false;  // how the last ad ended
  static inline bool ad_services_initialized = false;

  // While the program is loaded.
  static bool Register(std::function<std::shared_ptr<AdService>()> make);

  static void Init();
  static void Update();
  static void OnApllicationPause(bool paused);
  static void Forget();

  static bool CanShowAd(const AdLocationKeyword& location, bool skipNoFill);
  static bool CanShowForcedAd(const std::string& location);
  // True: an ad is on the screen, and the callback follows. False: there is none, and it never comes.
  static bool ShowAd(const AdLocationKeyword& location, OnAdFinished onAdFinishedCallback = {},
                     const AdShowParameters* parameters = nullptr);
  static void ResetForcedAdTimeout();
  static void ResetForcedLocationBranchEndTimeout();
  static std::string GetAdsLog();
  // The ads for a place in the order in which they are asked. The draw, below kDraws, decides by fill rate who is first.
  static constexpr int kDraws = 65535;
  static Locations SelectLocations(const std::string& location, int draw);

  static void HidePanelAd(bool show_animation);
  static void HideBannerAd();
  static void SetPanelAdOffset(AdOffset offset) { panel_offset = offset; }
  static AdOffset GetPanelAdOffset() { return panel_offset; }
  static void SetAdLoadPreferences(const AdPreferences& preferences) { ad_load_preferences = preferences; }
  static bool RewardedAdsEnabled();
  static void AddInitBlocker(std::shared_ptr<IAdServiceInitBlocker> blocker) { initBlockers.push_back(std::move(blocker)); }

  static void AddInGameAdUnit(InGameAdUnit& unit);
  static void RemoveInGameAdUnit(InGameAdUnit& unit);
  static const std::vector<engine::Ref<InGameAdUnit>>& GetInGameAdUnits() { return in_game_ad_units; }

  // For developers: adds a test ad of each configured type, until the configuration is read again. Networks load no new ads, but what they
  // have loaded can still be shown.
  static void SetupTestAds();
  static std::optional<AppConfigAdImpressionRate> GetAdImpressionRate(const std::string& country, int ad_service_id);

 private:
  static void HandleAudio();
  static void GuardShow(double passed);
  static void PreloadAds(double passed);
  static void Load(AdData& ad);
  static void EndShow();
  static void InvokeAdFinishedCallback();
  static bool IsAnyBlockerBlocking();

  static void ReadAppConfig();
  static void ForgetConfig();
  static void StartServices();
  static void StartService(const AppConfigAdNetwork& network);
  static void AddLocations();
  static AdLocation& AddLocation(const AppConfigLocation& location, const AppConfigAd& ad);
  static void PairAds();
  static void AddNoFillAds();

  static bool IsAllowed(const AdData& ad);
  static void CheckIfLocationIsCorrect(const std::string& keyword);
  static void PreferNetwork(Locations& candidates);
  static bool ShowAt(AdLocation& candidate, const AdLocationKeyword& location, OnAdFinished& callback, const AdShowParameters* parameters);

  static inline double adShowingStateTimer = 0;
  static inline AdOffset panel_offset;
  static inline std::vector<std::shared_ptr<IAdServiceInitBlocker>> initBlockers;
  static inline std::vector<engine::Ref<InGameAdUnit>> in_game_ad_units;
  static inline OnAdFinished m_onAdFinishedCallback;
  static inline std::set<std::string> reported;  // places without ads that the log knows of
};

}  // namespace Quillon
