/*
 * Passes reported events on to the one installed listener and drops them when there is none. The
 * static functions hold no logic of their own: each names the interface method it stands for and
 * leaves the check for a listener and the call to Forward. The listener sits in one pointer that
 * the whole program shares. The constructor of the install record is here too; it stamps a record
 * with the present time and this app's bundle id.
 */
#include "kit/core/quill_pulse_listener.h"

#include "kit/core/system_utils.h"

namespace Quillon {

static std::shared_ptr<IQuillPulseBaseListener> quillPulseListener;

// The method's parameter types and the arguments are deduced as two separate packs. TrackFPS, for
// instance, declares int while its arguments arrive as int&, and a single pack could not be both.
template <class... Parameters, class... Arguments>
static void Forward(void (IQuillPulseBaseListener::*operation)(Parameters...), Arguments&&... arguments) {
  // The local copy keeps the listener alive until its call returns, even if that call installs
  // another one.
  if (const auto listener = quillPulseListener) ((*listener).*operation)(std::forward<Arguments>(arguments)...);
}

void QuillPulseListener::SetListener(std::shared_ptr<IQuillPulseBaseListener> listener) { quillPulseListener = std::move(listener); }

void QuillPulseListener::TrackConfigLoaded(const std::string& source, int load_time_ms) {
  Forward(&IQuillPulseBaseListener::TrackConfigLoaded, source, load_time_ms);
}
void QuillPulseListener::TrackFPS(int seconds, int total_fps, int last_minute_fps) {
  Forward(&IQuillPulseBaseListener::TrackFPS, seconds, total_fps, last_minute_fps);
}
void QuillPulseListener::TrackLocationFPS(const std::string& source, int fps) {
  Forward(&IQuillPulseBaseListener::TrackLocationFPS, source, fps);
}
void QuillPulseListener::TrackException(const std::string& exception, const std::string& scene) {
  Forward(&IQuillPulseBaseListener::TrackException, exception, scene);
}
void QuillPulseListener::TrackANR() { Forward(&IQuillPulseBaseListener::TrackANR); }
void QuillPulseListener::TrackCustomEvent(const std::string& event_name, const std::string& category, const std::string& action,
                                          const std::string& label, std::optional<double> value, IQuillPulseBaseListener::OnSent on_sent) {
  // Without a listener on_sent is destroyed uncalled.
  Forward(&IQuillPulseBaseListener::TrackCustomEvent, event_name, category, action, label, value, std::move(on_sent));
}
void QuillPulseListener::TrackPageView(const std::string& label, std::optional<int> time_spent) {
  Forward(&IQuillPulseBaseListener::TrackPageView, label, time_spent);
}
void QuillPulseListener::TrackAdLoaded(int load_time_ms, bool success, const std::optional<std::string>& fail_reason, int attempt,
                                       const std::string& ad_network, const std::string& ad_format) {
  Forward(&IQuillPulseBaseListener::TrackAdLoaded, load_time_ms, success, fail_reason, attempt, ad_network, ad_format);
}
void QuillPulseListener::TrackQuillclubConfigLoaded(const std::string& url, int time_ms) {
  Forward(&IQuillPulseBaseListener::TrackQuillclubConfigLoaded, url, time_ms);
}
void QuillPulseListener::TrackInstall(const InstallTrackerData& data) { Forward(&IQuillPulseBaseListener::TrackInstall, data); }
void QuillPulseListener::TrackAdFinished(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                                         const std::string& location) {
  Forward(&IQuillPulseBaseListener::TrackAdFinished, network, source, format, location);
}
void QuillPulseListener::TrackAdClick(const std::string& network, const std::optional<std::string>& source, const std::string& format,
                                      const std::string& location) {
  Forward(&IQuillPulseBaseListener::TrackAdClick, network, source, format, location);
}

// The cast cuts the time to whole seconds, so 1700000000.9 becomes 1700000000. The source is not a
// parameter: it is whichever app creates the record.
InstallTrackerData::InstallTrackerData(std::string keyword, std::string target, std::string referrer)
    : timestamp(static_cast<std::int64_t>(engine::Time::WallSeconds())),
      keyword(std::move(keyword)),
      source(SystemUtils::GetBundleID()),
      target(std::move(target)),
      referrer(std::move(referrer)) {}

}  // namespace Quillon
