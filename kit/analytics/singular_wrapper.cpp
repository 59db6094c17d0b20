/*
 * Starts the Singular library when the app's configuration reports that it is ready, and hands
 * events to it as native calls by method name. Init sets a static flag, and events that come
 * before it are dropped, not queued. The component counts down a few seconds of a first run before
 * it reports the first opening. An ad tracker, registered during static initialisation, turns
 * impressions into events and revenue records on the same route.
 */
#include "kit/analytics/singular_wrapper.h"

#include "engine/base/native.h"
#include "engine/base/stages.h"
#include "kit/analytics/ad_milestones.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/app_config.h"
#include "kit/core/quill_tools.h"
#include "kit/core/saved_data.h"

namespace Quillon {

using engine::Native, engine::AskNative;

void SingularWrapper::Init(const std::string& key, const std::string& secret) {
  if (initialized) return;
  if (!AskNative(SDK, "instance", false)) return engine::Log::Error("SingularWrapper:Init: Singular SDK instance is null");
  // Leaves initialized false, so a later call with a key and a secret can still start the library;
  // the resume below then lifts this stop.
  if (key.empty() || secret.empty()) return void(Native::Call(SDK, "StopAllTracking"));
  Native::Call(SDK, "SetSessionTimeout", {SESSION_TIMEOUT});
  if (AskNative(SDK, "IsAllTrackingStopped", false)) Native::Call(SDK, "ResumeAllTracking");
  Native::Call(SDK, "SetApiKey", {key, secret});
  // Megabytes become whole gigabytes, at least 1: 2900 / 1024 = 2.83 gives 3, 2560 / 1024 = 2.5
  // gives 2, and 400 / 1024 = 0.39 rounds to 0 and is raised to 1.
  const double gigabytes = std::max(std::nearbyint(QuillTools::GetTotalAvailableMemory() / 1024.0), 1.0);  // halves to even
  Native::Call(SDK, "SetGlobalProperty", {std::string("ram"), engine::NumberText(gigabytes), true});
  // Both privacy settings go in before the library is initialised, so that it starts with them.
  Native::Call(SDK, "LimitDataSharing", {true});
  Native::Call(SDK, "TrackingUnder13");
  Native::Call(SDK, "InitializeSingularSDK");
  // Has to be set before the event below, which TrackEvent would otherwise drop.
  initialized = true;
  engine::Log::Message("Singular initialized");
  TrackEvent("app_open");
}

void SingularWrapper::TrackEvent(const std::string& name, const engine::Json& values) {
  if (!initialized) return;
  if (values.empty()) Native::Call(SDK, "Event", {name});
  else Native::Call(SDK, "Event", {name, values.dump()});
}

// Unlike TrackEvent, these two don't look at initialized, so an account that is known before Init
// is passed on as well.
void SingularWrapper::SetCustomUserId(const std::string& id) { Native::Call(SDK, "SetCustomUserId", {id}); }
void SingularWrapper::UnsetCustomUserId() { Native::Call(SDK, "UnsetCustomUserId"); }

void SingularWrapper::OnCreated() {
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
}

// Whoever opens the game and closes it at once has not really come.
void SingularWrapper::OnFrame() {
  if (!initialized || first_open_tracked || !SavedData::first_run) return;
  // Time counts only once the library has started. At 0.5 s a frame, ten frames bring 5 down to 0,
  // the eleventh to -0.5, and the twelfth sends the event.
  if (first_open_timeout >= 0) return void(first_open_timeout -= engine::Time::Delta());
  first_open_tracked = true;
  TrackEvent("first_open");
}

[[maybe_unused]] static const auto waiting = AppConfig::OnConfigInitialized.Add(
    engine::Program(), [] { SingularWrapper::Init(AppConfig::settings->singular_api_key, AppConfig::settings->singular_api_secret); });
AT_MOMENT(Stop, SingularWrapper::Forget);
REGISTER_COMPONENT(SingularWrapper);

namespace {

class SingularAdTracking : public IOnTrackAdImpressionEvent, public IOnTrackAdDayImpressionEvents {
 public:
  AdTrackers::Trackers GetTracker() const override { return AdTrackers::singular; }
  void TrackAdImpressionEvent(const std::string& ad_network, const std::string& ad_type, const std::string& count, const std::string&,
                              const ImpressionData* data) override {
    SingularWrapper::TrackEvent("ad_finished", {{"ad_network", ad_network}, {"ad_type", ad_type}, {"finished_count", count}});
    // A milestone gets an event of its own besides the general one: if "10" is one, ad_finished_10
    // follows ad_finished.
    if (AdMilestones::IsFinished(count)) SingularWrapper::TrackEvent("ad_finished_" + count);
    // Without impression data the ad is still counted above; only the revenue record is left out.
    if (!data) return;
    engine::Json revenue{{"ad_platform", data->ad_platform}, {"ad_currency", data->currency}, {"ad_revenue", data->value}};
    for (const auto& [name, text] : {std::pair("ad_unit_id", &data->ad_unit_id),
                                     {"ad_unit_name", &data->ad_unit_name},
                                     {"impression_id", &data->impression_id},
                                     {"network_name", &data->ad_source},
                                     {"ad_placement_name", &data->ad_placement},
                                     {"ad_type", &data->ad_format}})
      if (!text->empty()) revenue[name] = *text;
    Native::Call(SingularWrapper::SDK, "AdRevenue", {revenue.dump()});
  }
  void TrackAdDayImpressionEvents(int days_since_install, const std::string&, const std::string&, const std::string& count) override {
    if (AdMilestones::IsFirstDay(days_since_install, count)) SingularWrapper::TrackEvent("ad_finished_24h_" + count);
  }
};

// The library isn't here. What stands in for it is there at once and drops what it gets.
[[maybe_unused]] const bool singularIsThere = [] {
  // Answering "instance" with true lets Init pass its first check. Everything else gets false, so
  // Init sees no stopped tracking to resume.
  Native::SetStandIn(SingularWrapper::SDK, [](std::string_view method, auto&) -> engine::NativeValue { return method == "instance"; });
  const auto tracking = std::make_shared<SingularAdTracking>();
  // One shared object serves both interfaces; the second is added only if the first was accepted.
  return AddAdTracker<IOnTrackAdDayImpressionEvents>(tracking) && AddAdTracker<IOnTrackAdImpressionEvent>(tracking);
}();

}  // namespace
}  // namespace Quillon
