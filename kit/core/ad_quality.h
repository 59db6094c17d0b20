#pragma once
// ISAdsQualitySdkWrapper: starts the ad-quality library once a configuration has been parsed, and is the one place that lets
// the configuration count as loaded: at once when no key is configured, else when the library has answered, whatever it says,
// or after 5 seconds. The game doesn't depend on the library; whoever brings it along offers its start here.

#include <functional>
#include <string>

#include "engine/base/enum.h"

namespace Quillon {

NAMED_ENUM(ISAdQualityInitError, AD_QUALITY_SDK_WAS_SHUTDOWN = 0, ILLEGAL_USER_ID = 1, ILLEGAL_APP_KEY = 2, EXCEPTION_ON_INIT = 3,
           NO_NETWORK_CONNECTION = 4, CONFIG_LOAD_TIMEOUT = 5, CONNECTOR_LOAD_TIMEOUT = 6, AD_NETWORK_VERSION_NOT_SUPPORTED_YET = 7,
           AD_NETWORK_SDK_REQUIRES_NEWER_AD_QUALITY_SDK = 8, AD_QUALITY_ALREADY_INITIALIZED = 9)

// The library answers through one of these, from any thread, or never.
struct ISAdsQualitySdkCallback {
  static void adQualitySdkInitSuccess() { SetAppConfigLoaded(); }
  static void adQualitySdkInitFailed(ISAdQualityInitError error, const std::string& message);

 private:
  static void SetAppConfigLoaded();
};

struct ISAdQualityConfig {
  std::string userId;  // made once per install
  bool coppa = true;   // the player may be a child
  bool userConsent = false;
  bool testMode = false;
};

class ISAdsQualitySdkWrapper {
 public:
  using Library = std::function<void(const std::string& app_key, const ISAdQualityConfig& config)>;
  static void OfferLibrary(Library start) { library = std::move(start); }

  static inline bool is_initialized = false;  // the library has been started
  static void OnAppConfigInitialized();
  static void Update();  // each frame: the 5 seconds

 private:
  static inline Library library;
  static inline double timeLeft = 0;
};

}  // namespace Quillon
