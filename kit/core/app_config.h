#pragma once
// AppConfig: the app's remote configuration. It is fetched from two mirrors in turn; when neither answers, the copy of the
// last download is used, and then the one that is shipped with the app. One configuration is parsed in a run of the
// program, and from then on nothing changes any more.
//
// A parsed configuration only counts as loaded once the ad-quality starter has released it: everything that waits for
// STATE_LOADED waits for that.

#include <string>
#include <vector>

#include "kit/core/app_config_data.h"
#include "kit/core/service_state.h"

namespace Quillon {

class AppConfig {
 public:
  static constexpr int STATE_LOADING = 0, STATE_LOADED = 1, STATE_FAILED = 2, STATE_DISABLED = 3;
  static constexpr int ACCOUNT_QUILLON = 0, ACCOUNT_FERNWICK = 1, ACCOUNT_MARROWGATE = 2, ACCOUNT_BRIGHTFEN = 3;
  static constexpr double CONFIG_LOAD_TIMEOUT = 30;  // seconds
  static constexpr int MAX_APP_CONFIG_LOAD_FAILS = 10;

  static inline constinit engine::Signal<int> OnStateChanged;
  static inline constinit engine::Signal<> OnConfigInitialized;  // once, when a configuration has been parsed
  static inline ServiceState state{OnStateChanged, STATE_LOADING};

  // None and empty until a configuration has been parsed.
  static inline std::optional<AppConfigInfo> info;
  static inline std::vector<AppConfigLocation> ads;
  static inline std::optional<AppConfigSettings> settings;
  static inline std::vector<AppConfigAdNetwork> ad_networks;

  static inline std::string platform_name = "android";
  static inline std::string production_app_id, app_id = "884";
  static inline std::string bundle_id_postfix = ".free";
  static inline int account = ACCOUNT_QUILLON;  // which label publishes this app
  static inline bool using_embeded_config = false;

  static void Init();
  static void Update();  // each frame: download, time limit, retry

  // For the ad-quality starter: the parsed configuration may be used from now on.
  static void Release();
};

}  // namespace Quillon
