#pragma once
// SubscriptionDataConfig: fetches the club's record, chooses the newest of its three copies, and applies it: switches, texts, media, the
// account server's addresses, and which advertisements the app may show. One component, kept for the whole run; what it knows is static,
// and absent until a copy has been applied.

#include <optional>
#include <string>

#include "engine/engine.h"
#include "kit/club/data/subscription_data.h"
#include "kit/club/data/subscription_events_config.h"

namespace Quillon::Subscription {

class SubscriptionDataConfig : public engine::Component {
 public:
  static constexpr const char *CONFIG_FILE_NAME = "games_data.json", *CONFIG_URL_ENDPOINT = "/api/v2/get_data";

  static inline engine::Ref<SubscriptionDataConfig> instance;
  static inline std::optional<Assets::AppInfo> appInfo;
  static inline std::optional<Assets::SubscriptionSettings> settings;
  static inline std::optional<Analytics::SubscriptionEventsConfig> eventsConfig;
  static inline bool isLoaded = false;            // some copy has been applied
  static inline bool isLoadedFromServer = false;  // the server has answered in this run; it isn't asked again
  static inline bool isCurrentlyLoading = false;
  static inline bool showPromoPanel = true;

  static inline constinit engine::Signal<> onLoad;              // at the end of each applying
  static inline constinit engine::Signal<> onLoadedFromServer;  // once in a run: the record is new, the account server can be asked
  static inline constinit engine::Signal<bool> SubscriptionEnabledChanged;  // each applying switches it off and on again

  static void TryLoadingConfig();  // unless it is under way or done
  static void ReloadConfig();      // applies the copies that are here once more: local switches have changed
  // Both answer from the copies on the disk when nothing has been applied yet.
  static bool subscriptionEnabledOnPlatform();
  static bool RewardedAdsEnabled();

  void OnCreated() override;

 private:
  engine::Routine LoadConfig();
};

}  // namespace Quillon::Subscription
