/*
 * Counts the ads a new player watches across runs and sends one event as play time reaches each
 * mark in minutesToTrack. The data in memory holds the totals of earlier runs, and the Current
 * methods add what AdsShown counted in this one. Update repeats Init until the saved data is
 * there, then looks for a due mark. Each save writes the sums, which the next run reads as its
 * earlier totals.
 */
#include "kit/ads/core/ads_per_minute.h"

#include "engine/base/stages.h"
#include "kit/analytics/firebase_wrapper.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/quillon.h"
#include "kit/core/saved_data.h"

namespace Quillon {

int AdsPerMinuteTrackerData::CurrentIntersitials() const {
  // Interstitial videos count as interstitials. With 4 from earlier runs and 2 plain and 1 video
  // in this one the result is 7; the stored 4 stays, or the next call would add the same 3 again.
  return totalInterstitials + AdsShown::interstitials_shown + AdsShown::interstitial_videos_shown;
}
int AdsPerMinuteTrackerData::CurrentRewarded() const { return totalRewarded + AdsShown::rewarded_videos_shown; }
int AdsPerMinuteTrackerData::CurrentPlayables() const { return totalPlayable + AdsShown::playables_shown; }

std::string AdsPerMinuteTrackerData::ToText() const {
  return engine::Format("{0}|{1}|{2}|{3}|{4}", enabled ? 1 : 0, lastMinuteTracked, CurrentIntersitials(), CurrentRewarded(),
                        CurrentPlayables());
}
std::optional<AdsPerMinuteTrackerData> AdsPerMinuteTrackerData::FromText(const std::string& text) {
  const auto parts = engine::Split(text, '|');
  // A text without exactly five whole numbers gives no data, and the tracker is then off.
  if (parts.size() != 5) return std::nullopt;
  std::array<int, 5> numbers;
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    const auto number = engine::ParseWhole(parts[i]);
    if (!number) return std::nullopt;
    numbers[i] = static_cast<int>(*number);
  }
  return AdsPerMinuteTrackerData{numbers[0] == 1, numbers[1], numbers[2], numbers[3], numbers[4]};
}

void AdsPerMinuteTracker::Init() {
  if (!SavedData::initialized || initialized) return;
  initialized = true;
  data = AdsPerMinuteTrackerData::FromText(SavedData::GetJSON(ADS_OVER_TIME_SAVEDATA_KEY));
  if (!SavedData::first_run) return;
  engine::Log::Message("User first run, AdsPerMinuteTracker will be enabled.");
  data = AdsPerMinuteTrackerData{.enabled = true};
}

void AdsPerMinuteTracker::Update() {
  if (!initialized) return Init();
  if (!IsEnabled()) return;
  // Sends one mark per call: with 130 minutes played and 30 as the last mark, this call sends 60
  // and the next 120.
  for (const int minutes : minutesToTrack)
    if (data->lastMinuteTracked < minutes && SavedData::total_play_time / 60 >= minutes) return TrySendAdsWatchedEventUnique(minutes);
}

void AdsPerMinuteTracker::TrySendAdsWatchedEventUnique(int minutes) {
  if (!SavedData::initialized || !data) return;
  try {
    FirebaseWrapper::LogEvent(engine::Format("ads_in_{0}_mins", minutes), {{"rewardedWatched", data->CurrentRewarded()},
                                                                           {"interstitialWatched", data->CurrentIntersitials()},
                                                                           {"playableWatched", data->CurrentPlayables()}});
  } catch (const std::exception& error) {
    engine::Log::Error(std::string("Could not send event:\n") + error.what());
  }
  // The mark moves on even if sending failed, so each event is tried once; saving now keeps a
  // restart from sending it again.
  data->lastMinuteTracked = minutes;
  SaveData();
}
void AdsPerMinuteTracker::SaveData() {
  if (data) SavedData::SetJSON(ADS_OVER_TIME_SAVEDATA_KEY, data->ToText());
}

[[maybe_unused]] static const bool isCounting = Quillon::AddService({.order = 20,
                                                                     .Init = AdsPerMinuteTracker::Init,
                                                                     .Update = AdsPerMinuteTracker::Update,
                                                                     .OnPause = [](bool) { AdsPerMinuteTracker::SaveData(); },
                                                                     .OnQuit = AdsPerMinuteTracker::SaveData});
// Both halves of the sums go together: counters kept after Forget would be added to saved totals
// that already hold them.
AT_MOMENT(Stop, [] {
  AdsPerMinuteTracker::Forget();
  AdsShown::interstitials_shown = AdsShown::interstitial_videos_shown = AdsShown::rewarded_videos_shown = 0;
  AdsShown::playables_shown = AdsShown::in_game_ads_shown = AdsShown::total_shown = 0;
});

}  // namespace Quillon
