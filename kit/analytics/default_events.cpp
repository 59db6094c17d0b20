/*
 * Turns what happens in the game into named events with short-keyed text parameters and passes
 * them to QuillPulseWrapper::TryTrackEvent. Fixed events go through Track; custom ones go there
 * directly, with a type, a callback and a mark that something was cut. At the end a listener and
 * an ad tracker are registered while statics are set up, so other parts of the kit reach these
 * methods through interfaces. The keys belong to each event: t is a load time in one and the count
 * of ads in another.
 */
#include "kit/analytics/default_events.h"

#include "engine/base/stages.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/saved_data.h"

namespace Quillon::QuillPulsePackage {
namespace {

// The first limit counts characters, not bytes; the second is for the text of a number, where the
// two are the same.
constexpr std::size_t EVENT_FIELDS_LENGTH_LIMIT = 80, kLongestValue = 12;
constexpr int STACK_TRACE_LENGTH_LIMIT = 128;

void Track(const char* event, std::optional<Parameters> parameters = {}) { QuillPulseWrapper::TryTrackEvent(event, std::move(parameters)); }
// Cuts the fraction off and does not round: 59.9 becomes 59.
std::string Whole(double seconds) { return std::to_string(static_cast<long long>(seconds)); }
// The club has an empty text where there is nothing to tell.
DefaultEvents::Text Told(const std::string& text) { return text.empty() ? std::nullopt : DefaultEvents::Text(text); }
std::string Decimal(double number) { return engine::Format("{0:0.##########}", number); }

// Its first characters, none of them cut in two.
std::string First(const std::string& text, std::size_t characters) {
  // In UTF-8 the bytes after the first of a character look like 10xxxxxx and are not counted. The
  // loop stops at the start of the first character too many: asked for one character of "é1", it
  // passes both bytes of é and stops at the 1, so end is 2.
  std::size_t end = 0;
  for (; end < text.size(); ++end)
    if ((text[end] & 0xC0) != 0x80 && characters-- == 0) break;
  return text.substr(0, end);
}

}  // namespace

void DefaultEvents::TrackFirstOpen() { Track(EVENT_NAME_FIRST_OPEN); }
void DefaultEvents::TrackAppOpen() { Track(EVENT_NAME_APP_OPEN); }
void DefaultEvents::TrackSessionStart() { Track(EVENT_NAME_SESSION_START); }
void DefaultEvents::TrackANR() { Track(EVENT_NAME_ANR); }
void DefaultEvents::TrackGameplayTime(double total_play_time, double current_session_time) {
  Track(EVENT_NAME_GAMEPLAY_TIME, {{{"t", Whole(total_play_time)}, {"c", Whole(current_session_time)}}});
}
void DefaultEvents::TrackConfigLoaded(const std::string& source, int load_time_ms) {
  Track(EVENT_NAME_CONFIG_LOADED, {{{"u", source}, {"t", std::to_string(load_time_ms)}}});
}
void DefaultEvents::TrackQuillclubConfigLoaded(const std::string& url, int time_ms) {
  Track(EVENT_NAME_QUILLCLUB_CONFIG, {{{"u", url}, {"t", std::to_string(time_ms)}}});
}
void DefaultEvents::TrackQuillpulseConfigLoaded(const std::string& url, int time_ms) {
  Track(EVENT_NAME_QUILLPULSE_CONFIG, {{{"u", url}, {"t", std::to_string(time_ms)}}});
}
void DefaultEvents::TrackFPS(int seconds, int total_fps, int last_minute_fps) {
  Track(EVENT_NAME_FPS, {{{"t", std::to_string(seconds)}, {"sf", std::to_string(total_fps)}, {"mf", std::to_string(last_minute_fps)}}});
}
void DefaultEvents::TrackLocationFPS(const std::string& source, int fps) {
  Track(EVENT_NAME_FPS_LOCATION, {{{"n", source}, {"f", std::to_string(fps)}}});
}
void DefaultEvents::TrackInstall(const InstallTrackerData& data) {
  Track(EVENT_NAME_TRACK_INSTALL,
        {{{"t", std::to_string(data.timestamp)}, {"k", data.keyword}, {"sa", data.source}, {"ta", data.target}, {"r", data.referrer}}});
}

void DefaultEvents::TrackException(const std::string& exception, const std::string& scene) {
  // The event's rule also holds the length of the text, so it is fetched first; without a rule
  // nothing is sent.
  const EventConfig* rule = QuillPulseWrapper::GetConfigForEvent(EVENT_NAME_EXCEPTION);
  if (!rule) return;
  const int size = rule->GetInt("stacktrace_size", STACK_TRACE_LENGTH_LIMIT);
  // A negative size falls back to 128, because as an unsigned number it would be huge and cut
  // nothing. Zero is kept and gives an empty text.
  const auto longest = static_cast<std::size_t>(size < 0 ? STACK_TRACE_LENGTH_LIMIT : size);
  Track(EVENT_NAME_EXCEPTION, {{{"e", First(exception, longest)}, {"s", scene}}});
}

void DefaultEvents::TrackPageView(const std::string& label, std::optional<int> time_spent) {
  const double now = QuillPulseWrapper::RealtimeSinceStartup();
  // Without a given time it is the time since lastPageViewEventTime, and that clock restarts: last
  // 10, now 25.7 gives 15.7, sent as 15, and stores 25.7. A given time is sent as it is and leaves
  // the clock alone.
  const double since = time_spent ? *time_spent : now - std::exchange(lastPageViewEventTime, now);
  Track(EVENT_NAME_PAGE_VIEW, {{{"l", label}, {"t", Whole(since)}}});
}

void DefaultEvents::TrackQuillClubEvent(const std::string& placement, const std::string& sub_placement, const std::string& panel_location,
                                        const std::string& action, const std::string& category, const std::string& label) {
  // Placement and action are sent even when empty; for the other four an empty text becomes no
  // value, though the key stays in the list.
  Track(EVENT_NAME_QUILL_CLUB, {{{"p", placement},
                                 {"sp", Told(sub_placement)},
                                 {"pl", Told(panel_location)},
                                 {"a", action},
                                 {"c", Told(category)},
                                 {"l", Told(label)}}});
}
void DefaultEvents::TrackQuillClubEventA(const std::string& placement, const std::string& sub_placement, const std::string& panel_location,
                                         const std::string& action, const std::string& category, const std::string& label) {
  Track(EVENT_NAME_QUILL_CLUB_A, {{{"p", placement},
                                   {"sp", Told(sub_placement)},
                                   {"pl", Told(panel_location)},
                                   {"a", action},
                                   {"c", Told(category)},
                                   {"l", Told(label)}}});
}

// --- advertising --------------------------------------------------------------------------------

void DefaultEvents::TrackAdImpression(const std::string& ad_network, const std::string& ad_format, const std::string& count,
                                      const std::string& location, const ImpressionData* data) {
  // The list is built in steps because s has its place right after n, and r and c come last, and
  // all three exist only with data. Without it the order is n, f, i, t, st, tt, l.
  Parameters parameters{{"n", ad_network}};
  if (data) parameters.emplace_back("s", data->ad_source);
  parameters.insert(parameters.end(), {{"f", ad_format},
                                       {"i", std::to_string(AdsShown::total_shown)},
                                       {"t", count},
                                       {"st", Whole(QuillPulseWrapper::RealtimeSinceStartup())},
                                       {"tt", Whole(SavedData::total_play_time)},
                                       {"l", location}});
  if (data) parameters.insert(parameters.end(), {{"r", Decimal(data->value)}, {"c", data->currency}});
  Track(EVENT_NAME_AD_IMPRESSION, std::move(parameters));
}
void DefaultEvents::TrackAdLoaded(int load_time_ms, bool success, const Text& fail_reason, int attempt, const std::string& ad_network,
                                  const std::string& ad_format) {
  // Here s tells success as 1 or 0, while in the other ad events it is the source. A missing
  // fail_reason stays in the list without a value.
  Track(EVENT_NAME_AD_LOADED, {{{"t", std::to_string(load_time_ms)},
                                {"s", success ? "1" : "0"},
                                {"e", fail_reason},
                                {"a", std::to_string(attempt)},
                                {"n", ad_network},
                                {"f", ad_format}}});
}
void DefaultEvents::TrackAdFinishedEvent(const std::string& network, const Text& source, const std::string& format,
                                         const std::string& location) {
  Track(EVENT_NAME_AD_FINISHED, {{{"n", network}, {"s", source}, {"f", format}, {"l", location}}});
}
void DefaultEvents::TrackAdClickEvent(const std::string& network, const Text& source, const std::string& format,
                                      const std::string& location) {
  Track(EVENT_NAME_AD_CLICK, {{{"n", network}, {"s", source}, {"f", format}, {"l", location}}});
}

// --- the game's own -----------------------------------------------------------------------------

void DefaultEvents::TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action,
                                     const std::string& label, std::optional<double> value, SendResultAction on_sent) {
  // Without a name the call ends here: nothing is sent and on_sent is not called.
  if (event_name.empty()) return engine::Log::Error("QuillPulseWrapper::TrackCustomEvent() - , Name is null or empty ...");
  bool isTrimmed = false;
  // A missing value becomes an empty text, which the loop below leaves out.
  std::string number = value ? Decimal(*value) : "";
  if (number.size() > kLongestValue) {
    // Cut here and not in the loop, as its limit is shorter: 1234567.123456 has 14 characters and
    // becomes 1234567.1234.
    number.resize(kLongestValue);
    isTrimmed = true;
    engine::Log::Warning("QuillPulseWrapper::AddEventParameter - " + event_name + ", Name 'value' exceeds 12 characters. Trimming...");
  }
  Parameters parameters;
  // The number has at most 12 characters by now, so the limit of 80 never touches it.
  for (const auto& [key, text] : {std::pair("c", &category), {"a", &action}, {"l", &label}, {"v", &number}}) {
    if (text->empty()) continue;
    parameters.emplace_back(key, First(*text, EVENT_FIELDS_LENGTH_LIMIT));
    // Equal length means nothing was cut. A label of 90 plain letters comes back with 80, so it is
    // marked and logged, and one such field marks the whole event.
    if (parameters.back().second->size() == text->size()) continue;
    isTrimmed = true;
    engine::Log::Warning(engine::Format("QuillPulseWrapper::AddEventParameter - {0}, Name '{1}' exceeds {2} characters. Trimming...",
                                        event_name, key, EVENT_FIELDS_LENGTH_LIMIT));
  }
  // Without any field the wrapper gets nullopt and not an empty list.
  QuillPulseWrapper::TryTrackEvent(event_name, parameters.empty() ? std::nullopt : std::optional(std::move(parameters)),
                                   EventType::customEvent, std::move(on_sent), isTrimmed);
}

AT_MOMENT(Stop, DefaultEvents::Forget);

// --- who reports through the package ------------------------------------------------------------

namespace {

// Passes the calls of the core's listener interface on to DefaultEvents unchanged; only the result
// of a custom event is converted on its way back.
class BasePackageConnector : public IQuillPulseBaseListener {
 public:
  using Events = DefaultEvents;
  void TrackConfigLoaded(const std::string& source, int load_time_ms) override { Events::TrackConfigLoaded(source, load_time_ms); }
  void TrackFPS(int seconds, int total_fps, int last_minute_fps) override { Events::TrackFPS(seconds, total_fps, last_minute_fps); }
  void TrackLocationFPS(const std::string& source, int fps) override { Events::TrackLocationFPS(source, fps); }
  void TrackException(const std::string& exception, const std::string& scene) override { Events::TrackException(exception, scene); }
  void TrackANR() override { Events::TrackANR(); }
  void TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action, const std::string& label,
                        std::optional<double> value, OnSent on_sent) override {
    // The interface wants a plain int where the wrapper reports a SendResult. The caller's
    // function may be empty, but this lambda around it never is, so the check has to be inside.
    Events::TrackCustomEvent(event_name, category, action, label, value, [on_sent = std::move(on_sent)](SendResult result) {
      if (on_sent) on_sent(static_cast<int>(result));
    });
  }
  void TrackPageView(const std::string& label, std::optional<int> time_spent) override { Events::TrackPageView(label, time_spent); }
  void TrackAdLoaded(int load_time_ms, bool success, const std::optional<std::string>& fail_reason, int attempt,
                     const std::string& ad_network, const std::string& ad_format) override {
    Events::TrackAdLoaded(load_time_ms, success, fail_reason, attempt, ad_network, ad_format);
  }
  void TrackQuillclubConfigLoaded(const std::string& url, int time_ms) override { Events::TrackQuillclubConfigLoaded(url, time_ms); }
  void TrackInstall(const InstallTrackerData& data) override { Events::TrackInstall(data); }
  void TrackAdFinished(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                       const std::string& location) override {
    Events::TrackAdFinishedEvent(network, source, format, location);
  }
  void TrackAdClick(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                    const std::string& location) override {
    Events::TrackAdClickEvent(network, source, format, location);
  }
};

class QuillPulseAdTracker : public IOnTrackAdImpressionEvent {
 public:
  AdTrackers::Trackers GetTracker() const override { return AdTrackers::quillpulse; }
  void TrackAdImpressionEvent(const std::string& ad_network, const std::string& ad_type, const std::string& count,
                              const std::string& keyword, const ImpressionData* data) override {
    // Matched by position, as the names differ: ad_type arrives as ad_format, and keyword as
    // location.
    DefaultEvents::TrackAdImpression(ad_network, ad_type, count, keyword, data);
  }
};

// The constant exists for its two calls: the comma runs SetListener first, then AddAdTracker,
// whose result it takes.
[[maybe_unused]] const bool isConnected = (QuillPulseListener::SetListener(std::make_shared<BasePackageConnector>()),
                                           AddAdTracker<IOnTrackAdImpressionEvent>(std::make_shared<QuillPulseAdTracker>()));

}  // namespace
}  // namespace Quillon::QuillPulsePackage
