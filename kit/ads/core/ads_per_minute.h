#pragma once
// AdsPerMinuteTracker: reports how many ads a new player has watched by 30, 60, 120 and 300 minutes of play, each once for every install.
// Whoever had the game before this was counted is left out.

#include <array>
#include <optional>
#include <string>

namespace Quillon {

struct AdsPerMinuteTrackerData {
  bool enabled = false;
  int lastMinuteTracked = 0;
  int totalInterstitials = 0, totalRewarded = 0, totalPlayable = 0;  // of earlier runs

  int CurrentIntersitials() const;
  int CurrentRewarded() const;
  int CurrentPlayables() const;
  std::string ToText() const;  // "1|60|4|2|0"
  static std::optional<AdsPerMinuteTrackerData> FromText(const std::string& text);
};

struct AdsPerMinuteTracker {
  static constexpr const char* ADS_OVER_TIME_SAVEDATA_KEY = "AdsPerMinute";
  static constexpr std::array minutesToTrack{30, 60, 120, 300};

  static void Init();
  static void Update();
  static void SaveData();
  static bool IsEnabled() { return data && data->enabled; }
  static void TrySendAdsWatchedEventUnique(int minutes);
  static void Forget() { initialized = false, data.reset(); }

 private:
  static inline bool initialized = false;
  static inline std::optional<AdsPerMinuteTrackerData> data;  // none = off
};

}  // namespace Quillon
