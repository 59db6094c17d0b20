#pragma once
// What analytics and the ad services know of each other: an ad that was shown, who is told of it, and how many there were. Analytics
// packages add their trackers while the program is loaded; the ad services, floors above, call them.

#include <memory>
#include <string>
#include <vector>

namespace Quillon {

// What an ad network tells of an ad that it showed.
struct ImpressionData {
  std::string impression_id, ad_placement, ad_platform, ad_source, ad_unit_id, ad_unit_name, ad_format, currency;
  double value = 0;  // what it earned
};

// How many ads this run has shown.
struct AdsShown {
  static inline int interstitials_shown = 0, interstitial_videos_shown = 0, rewarded_videos_shown = 0, playables_shown = 0,
                    in_game_ads_shown = 0;
  static inline int total_shown = 0;  // of the first three kinds
};

struct AdTrackers {
  enum Trackers { firebase = 1, singular = 2, quillpulse = 4 };  // flags
  static constexpr int ALL_TRACKERS = 7;
};

// Counts are texts: how many ads the install has finished.
class IOnTrackAdImpressionEvent {
 public:
  virtual ~IOnTrackAdImpressionEvent() = default;
  virtual AdTrackers::Trackers GetTracker() const = 0;
  virtual void TrackAdImpressionEvent(const std::string& ad_network, const std::string& ad_type, const std::string& count,
                                      const std::string& keyword, const ImpressionData* data) = 0;  // data: may be none
};
class IOnTrackAdDayImpressionEvents {
 public:
  virtual ~IOnTrackAdDayImpressionEvents() = default;
  virtual AdTrackers::Trackers GetTracker() const = 0;
  virtual void TrackAdDayImpressionEvents(int days_since_install, const std::string& ad_network, const std::string& ad_type,
                                          const std::string& count) = 0;
};

// In the order in which they were added.
template <class Tracker>
std::vector<std::shared_ptr<Tracker>>& RegisteredAdTrackers() {
  static std::vector<std::shared_ptr<Tracker>> all;
  return all;
}
template <class Tracker>
bool AddAdTracker(std::shared_ptr<Tracker> tracker) {
  return RegisteredAdTrackers<Tracker>().push_back(std::move(tracker)), true;
}

}  // namespace Quillon
