#pragma once
// DefaultEvents: the words of the analytics package: what each event is called, and the short keys of its parameters. Everybody who
// reports something comes through here; whether it is sent is decided by QuillPulseWrapper.

#include <optional>
#include <string>

#include "kit/analytics/quill_pulse_event.h"
#include "kit/core/ad_tracking.h"

namespace Quillon::QuillPulsePackage {

struct DefaultEvents {
  static constexpr const char *EVENT_NAME_FIRST_OPEN = "first_open", *EVENT_NAME_APP_OPEN = "app_open",
                              *EVENT_NAME_SESSION_START = "session_start", *EVENT_NAME_AD_IMPRESSION = "ad_impression",
                              *EVENT_NAME_GAMEPLAY_TIME = "gameplay_time", *EVENT_NAME_CONFIG_LOADED = "app_config",
                              *EVENT_NAME_FPS = "fps", *EVENT_NAME_FPS_LOCATION = "fps_location", *EVENT_NAME_EXCEPTION = "crash",
                              *EVENT_NAME_ANR = "anr", *EVENT_NAME_AD_LOADED = "ad_load", *EVENT_NAME_QUILLCLUB_CONFIG = "quillclub_config",
                              *EVENT_NAME_QUILLPULSE_CONFIG = "quillpulse_config", *EVENT_NAME_PAGE_VIEW = "page_view",
                              *EVENT_NAME_TRACK_INSTALL = "crosspromo_install", *EVENT_NAME_QUILL_CLUB = "qrv",
                              *EVENT_NAME_QUILL_CLUB_A = "qrv_a", *EVENT_NAME_AD_FINISHED = "ad_finished",
                              *EVENT_NAME_AD_CLICK = "ad_click";
  using Text = std::optional<std::string>;  // an absent one is left out of the record, an empty one is not

  static void TrackFirstOpen();
  static void TrackAppOpen();
  static void TrackSessionStart();
  static void TrackGameplayTime(double total_play_time, double current_session_time);
  static void TrackConfigLoaded(const std::string& source, int load_time_ms);
  static void TrackQuillclubConfigLoaded(const std::string& url, int time_ms);
  static void TrackQuillpulseConfigLoaded(const std::string& url, int time_ms);
  static void TrackFPS(int seconds, int total_fps, int last_minute_fps);
  static void TrackLocationFPS(const std::string& source, int fps);
  static void TrackException(const std::string& exception, const std::string& scene);
  static void TrackANR();
  static void TrackPageView(const std::string& label, std::optional<int> time_spent);  // without a time: since the page before
  static void TrackInstall(const InstallTrackerData& data);
  static void TrackQuillClubEvent(const std::string& placement, const std::string& sub_placement, const std::string& panel_location,
                                  const std::string& action, const std::string& category, const std::string& label);
  static void TrackQuillClubEventA(const std::string& placement, const std::string& sub_placement, const std::string& panel_location,
                                   const std::string& action, const std::string& category, const std::string& label);
  // `data`: what the network tells of the ad, if it tells anything.
  static void TrackAdImpression(const std::string& ad_network, const std::string& ad_format, const std::string& count,
                                const std::string& location, const ImpressionData* data);
  static void TrackAdLoaded(int load_time_ms, bool success, const Text& fail_reason, int attempt, const std::string& ad_network,
                            const std::string& ad_format);
  static void TrackAdFinishedEvent(const std::string& network, const Text& source, const std::string& format, const std::string& location);
  static void TrackAdClickEvent(const std::string& network, const Text& source, const std::string& format, const std::string& location);
  // The game's own. Long texts are cut, and whoever sent them is told.
  static void TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action,
                               const std::string& label, std::optional<double> value, SendResultAction on_sent);

  static void Forget() { lastPageViewEventTime = 0; }

 private:
  static inline double lastPageViewEventTime = 0;
};

}  // namespace Quillon::QuillPulsePackage
