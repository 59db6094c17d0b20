/*
 * Sends events to Firebase and keeps the early ones until the library is ready. OnFirstRun checks
 * the dependencies and starts WaitForConfig, which polls for the configuration, settles whether
 * collection is on and then empties the waiting list. LogEvent reads the two flags set there to
 * send, hold or drop an event. The second half listens for shown ads and turns them into events; a
 * static initializer registers it, so it needs no component in a scene.
 */
#include "kit/analytics/firebase_wrapper.h"

#include "engine/base/native.h"
#include "engine/base/stages.h"
#include "kit/analytics/ad_milestones.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"

namespace Quillon {

using engine::Native;

constexpr float TASK_DELAY_TIME = 1;  // seconds
constexpr const char* DEFAULT_CURRENCY = "USD";

bool GoogleAnalytics::CanSendEvent() {
  const auto& settings = AppConfig::settings;
  if (!settings || settings->ga_disabled || settings->ga_disabled_countries.empty()) return false;
  // Both sides are lowered before they are compared: with "US;CN" in the settings, a player from
  // "cn" is found and the answer is no. A country that is not known yet counts as an empty text.
  const auto countries = engine::Split(engine::ToLower(settings->ga_disabled_countries), ';');
  return std::ranges::find(countries, engine::ToLower(AppConfig::info ? AppConfig::info->country : "")) == countries.end();
}

void FirebaseWrapper::OnCreated() {
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
}
void FirebaseWrapper::OnFirstRun() {
  engine::Log::Message("Initializing Firebase Analytics");
  const auto status = engine::AskNative<std::string>(APP, "CheckAndFixDependencies", "UnavailableOther");
  // Leaving here means that WaitForConfig never starts: the library stays uninitialized, and
  // LogEvent goes on holding events until its list is full.
  if (status != "Available") return engine::Log::Error("Could not resolve all Firebase dependencies: " + status);
  StartRoutine(WaitForConfig());
}

engine::Routine FirebaseWrapper::WaitForConfig() {
  while (AppConfig::state != AppConfig::STATE_LOADED) co_await engine::UnscaledSeconds(TASK_DELAY_TIME);
  // The order matters from here on. The answer about collection must be there before
  // firebase_initialized is set, and the flag must be set before the list is emptied, or LogEvent
  // would put each event back into the list.
  analytics_enabled = GoogleAnalytics::CanSendEvent();
  Native::Call(ANALYTICS, "SetAnalyticsCollectionEnabled", {analytics_enabled});
  engine::Log::Message("Firebase Analytics initialized");
  firebase_initialized = true;
  // The exchange empties the member first, so the loop walks over a list that LogEvent cannot
  // change. With collection off, the held events are dropped here.
  for (auto& [name, parameters] : std::exchange(waiting, {})) LogEvent(name, std::move(parameters));
}

void FirebaseWrapper::LogEvent(const std::string& name, Parameters parameters) {
  if (firebase_initialized && analytics_enabled) Native::Call(ANALYTICS, "LogEvent", {name, parameters.dump()});
  // A full list keeps its oldest events: the 101st that comes too early is dropped.
  if (!firebase_initialized && waiting.size() < kMostWaiting) waiting.emplace_back(name, std::move(parameters));
}
void FirebaseWrapper::TrackEvent(const std::string& category, const std::string& action, const std::string& label, double value) {
  LogEvent("custom_event", {{"category", category}, {"action", action}, {"label", label}, {"value", value}});
}
void FirebaseWrapper::TrackGenericEvent(const std::string& name) {
  // The check is made here because LogEvent would hold an early event instead of dropping it.
  if (firebase_initialized) LogEvent(name);
}
void FirebaseWrapper::Forget() {
  analytics_enabled = firebase_initialized = false;
  waiting = {};
}

AT_MOMENT(Stop, FirebaseWrapper::Forget);
REGISTER_COMPONENT(FirebaseWrapper);

// --- every ad that was shown --------------------------------------------------------------------

namespace {

std::string GetFirebaseCurrency(const std::string& currency) {
  static constexpr std::string_view kKnown =
      "AED ANG ARS AUD AZN BAM BBD BDT BGN BHD BND BOB BRL BWP CAD CHF CLP CNY COP CZK DKK DOP DZD EGP EUR FJD GBP GHS GTQ HKD HNL HRK HUF "
      "IDR ILS INR ISK JMD JOD JPY KES KRW KWD KYD KZT LBP LKR LTL MAD MDL MKD MMK MRO MUR MVR MXN MYR NAD NGN NIO NOK NPR NZD OMR PEN PGK "
      "PHP PKR PLN PYG QAR RON RSD RUB SAR SCR SEK SGD SLL SRD THB TND TRY TTD TWD TZS UAH UGX USD UYU UZS VEF VND XAF XOF YER ZAR ZMW";
  const std::string code = engine::ToUpper(currency);
  // Each code takes four characters with its space, so a real one starts at a multiple of 4: "AED"
  // at 0, "ANG" at 4. A code that is not found gives npos, whose remainder is 3, and so falls back
  // to the default. The length check keeps out the empty text and pieces such as "AE", which would
  // be found at 0. A new code must keep the single spaces, also where one line of the list meets
  // the next.
  return code.size() == 3 && kKnown.find(code) % 4 == 0 ? code : DEFAULT_CURRENCY;
}

class FirebaseAdTrackingListener : public IOnTrackAdImpressionEvent, public IOnTrackAdDayImpressionEvents {
 public:
  AdTrackers::Trackers GetTracker() const override { return AdTrackers::firebase; }
  void TrackAdImpressionEvent(const std::string& ad_network, const std::string& ad_type, const std::string& count, const std::string&,
                              const ImpressionData* data) override {
    FirebaseWrapper::Parameters finished{{"ad_network", ad_network}, {"ad_type", ad_type}, {"finished_count", count}};
    // Starts as an empty object, so that merging it below adds nothing when the network told
    // nothing of the ad.
    FirebaseWrapper::Parameters origin = FirebaseWrapper::Parameters::object();
    if (data)
      origin = {{"ad_platform", data->ad_platform},
                {"ad_source", data->ad_source},
                {"ad_unit_name", data->ad_unit_name},
                {"ad_format", data->ad_format}};
    finished.update(origin);
    if (data) finished.update({{"currency", DEFAULT_CURRENCY}, {"revenue", data->value}});
    FirebaseWrapper::LogEvent("ad_finished", finished);
    // A milestone is a further event with the count in its name: a count of "10", if it is one,
    // gives "ad_finished_10" after the plain "ad_finished".
    if (AdMilestones::IsFinished(count)) FirebaseWrapper::LogEvent("ad_finished_" + count);
    if (!data) return;
    // The origin was merged into the other event by copy, so it still holds just its four ad
    // fields; currency and value join them here.
    origin.update({{"currency", GetFirebaseCurrency(data->currency)}, {"value", data->value}});
    Native::Call(FirebaseWrapper::ANALYTICS, "LogEvent", {std::string("ad_impression"), origin.dump()});
  }
  void TrackAdDayImpressionEvents(int days_since_install, const std::string&, const std::string&, const std::string& count) override {
    FirebaseWrapper::LogEvent("ad_impression_day", {{"day", std::to_string(days_since_install)}});
    if (AdMilestones::IsFirstDay(days_since_install, count)) FirebaseWrapper::LogEvent("ad_finished_24h_" + count);
  }
};

// The library isn't here. What stands in for it works everywhere and drops what it gets.
[[maybe_unused]] const bool firebaseIsThere = [] {
  Native::SetStandIn(FirebaseWrapper::APP, [](auto, auto&) -> engine::NativeValue { return "Available"; });
  SavedData::OnRecovered.Add(engine::Program(), [](const std::string& why) {
    FirebaseWrapper::LogEvent("saved_data_recovered", {{"error_cause", why}});  // before the first scene, so it waits for the library
  });
  // One listener serves both interfaces. The second registration is tried only if the first one
  // succeeds.
  const auto listener = std::make_shared<FirebaseAdTrackingListener>();
  return AddAdTracker<IOnTrackAdDayImpressionEvents>(listener) && AddAdTracker<IOnTrackAdImpressionEvent>(listener);
}();

}  // namespace
}  // namespace Quillon
