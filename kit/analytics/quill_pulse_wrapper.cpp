/*
 * Fetches the rules, gathers what every record needs, and checks and posts events. OnCreated asks
 * for the configuration; its answer starts OnConfigLoaded, which waits for the A/B test, the
 * install source and the device ID before it sets `initialized` and sends what was cached.
 * TryTrackEvent caches until then and afterwards goes through CanSendEvent and Post. All of this
 * shares the static `run`, where isClosed ends the taking of events and Forget clears everything.
 */
#include "kit/analytics/quill_pulse_wrapper.h"

#include <cstring>

#include "engine/base/stages.h"
#include "engine/net/last_words.h"
#include "kit/analytics/default_events.h"
#include "kit/analytics/package_versions.h"
#include "kit/core/ab_testing.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/kit_settings.h"
#include "kit/core/math_utils.h"
#include "kit/core/quillon.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/time_utils.h"

namespace Quillon::QuillPulsePackage {

using Utils::Debug::SDKDebug;

namespace {

// Names under which the values are saved. Under a changed name the old value isn't found, and the
// player gets a new ID or share.
constexpr const char* PSEUDO_ID_LONG_SAVE_KEY = "quill_pulse_pseudo_id_long";
constexpr const char* PERCENTAGE_KEY = "quill_pulse_percentage";
constexpr const char* DEBUG_TAB_GAME_OBJECT_NAME = "console/quill-pulse";
constexpr float kLookAgain = 0.1f;  // seconds

void Log(const char* color, const std::string& text) {
  SDKDebug::Log(SDKDebug::ServiceName::QuillPulse, std::string("<color=#") + color + ">QuillPulseWrapper::" + text + "</color>");
}
void LogInfo(const std::string& text) { Log("808080FF", text); }
void LogRequest(const std::string& text) { Log("00FF00FF", text); }
void LogError(const std::string& text) { Log("FF0000FF", text); }

bool HasHost() { return !KitSettings::Get().analytics_url.empty(); }

// Fills all 64 bits, the sign included, so an ID may be negative.
std::int64_t RandomNumber() {
  const auto bytes = engine::StrongRandom(sizeof(std::int64_t));
  std::int64_t number = 0;
  std::memcpy(&number, bytes.data(), sizeof number);
  return number;
}

}  // namespace

// --- who the player is --------------------------------------------------------------------------

std::int64_t QuillPulseWrapper::UserID() {
  // Saved text that can't be read as a whole number is treated like none: a new ID replaces it.
  if (const auto saved = engine::ParseWhole(SavedData::GetString(PSEUDO_ID_LONG_SAVE_KEY))) return *saved;
  const std::int64_t id = RandomNumber();
  SavedData::SetString(PSEUDO_ID_LONG_SAVE_KEY, std::to_string(id));
  return id;
}

// Drawn once and then kept, so that the same player stays inside or outside an event's share from
// run to run. Shifting right by 11 leaves 53 bits, as many as a double holds exactly; times 2^-53
// they give a value from 0 up to, but not including, 1.
double QuillPulseWrapper::UserPercentage() {
  if (!SavedData::HasKey(PERCENTAGE_KEY))
    SavedData::SetDouble(PERCENTAGE_KEY, static_cast<double>(static_cast<std::uint64_t>(RandomNumber()) >> 11) * 0x1p-53);
  return SavedData::GetDouble(PERCENTAGE_KEY);
}
std::string QuillPulseWrapper::UserPercentageString() { return engine::Format("{0:0.##########}", UserPercentage()); }
void QuillPulseWrapper::SetUserEventsPercentage(double value) {
  // Keeps the share within 0 to 1, the range of the rules' p: 1.7 is saved as 1.
  SavedData::SetDouble(PERCENTAGE_KEY, engine::Clamp01(static_cast<float>(value)));
}

// Makes one number that grows with the version: "2.14.5" becomes "2" + "014" + "005" = 2014005. A
// first part above 1000000 is taken as a finished code. Anything else without exactly three parts,
// or with a result that is no whole number or doesn't fit an int, gives 0. Parts of three or more
// digits aren't padded.
int QuillPulseWrapper::GetVersionCode(const std::string& version) {
  const auto parts = engine::Split(version, '.');
  const auto first = engine::ParseWhole(parts[0]);
  if (first && *first > 1000000 && std::in_range<int>(*first)) return static_cast<int>(*first);
  if (parts.size() != 3) return 0;
  const auto padded = [](const std::string& part) { return std::string(3 - std::min<std::size_t>(part.size(), 3), '0') + part; };
  const auto code = engine::ParseWhole(parts[0] + padded(parts[1]) + padded(parts[2]));
  return code && std::in_range<int>(*code) ? static_cast<int>(*code) : 0;
}

// --- getting ready ------------------------------------------------------------------------------

double QuillPulseWrapper::RealtimeSinceStartup() { return Utils::TimeUtils::real_time() - run.realtimeOffset; }

void QuillPulseWrapper::OnCreated() {
  // There is one instance for all scenes; a second one removes itself before it can ask for the
  // configuration again.
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
  if (HasHost()) LoadConfig();
  else Close();
}

void QuillPulseWrapper::LoadConfig() {
  const std::string url = KitSettings::Get().analytics_url + "/api/v1/config?app_id=" + engine::PercentEncode(AppConfig::app_id) +
                          "&platform=" + AppConfig::platform_name;
  LogInfo("LoadConfig(string) - Config Link\n" + url);
  engine::Http::Send(*this, engine::HttpRequest::Get(url), [this, url](const engine::HttpAnswer& answer) { OnConfigAnswer(url, answer); });
}

void QuillPulseWrapper::OnConfigAnswer(const std::string& url, const engine::HttpAnswer& answer) {
  if (!answer.IsSuccess()) {
    LogError("LoadConfig(string) - Could not download config\n" + answer.body);
    return Close();
  }
  QuillPulseConfig config;
  // A successful answer may still hold unusable text. IsValid also makes sure that defaultEvents
  // has a value, which Find and SetThrottlingParameters use without asking.
  if (!engine::FromJsonText(answer.body, config) || !config.IsValid()) {
    LogError("OnConfigLoaded(QuillPulseConfig) - Config is null");
    return Close();
  }
  // Has to happen before any event is counted, as each rule throttles by its own copy of the
  // limits.
  config.SetThrottlingParameters();
  run.config = std::move(config);
  StartRoutine(OnConfigLoaded());
  DefaultEvents::TrackQuillpulseConfigLoaded(url, static_cast<int>(run.realtimeOffset * 1000));
}

// Nobody will ever take what waits.
void QuillPulseWrapper::Close() {
  // TryTrackEvent and HandleLog look at this flag first, so the lists emptied here stay empty.
  run.isClosed = true;
  run.cachedEvents = {};
  run.earlyExceptions = {};
}

void QuillPulseWrapper::OnFirstRun() {
  SDKDebug::InitDebugService(SDKDebug::ServiceName::QuillPulse);
  Console::AddTab("QuillPulse", DEBUG_TAB_GAME_OBJECT_NAME);
  // The console tab is added before this, so the page can be opened even when no events are taken.
  if (run.isClosed) return;
  // Listens before it asks, so that an answer given at once isn't missed. The flag is set even if
  // the source is empty: OnConfigLoaded waits for the flag, not for a name, and would otherwise
  // never finish.
  QuillTools::onReceivedInstallReferer.Once(*this, [](const InstallRefererData& data) {
    if (data.source && !data.source->empty()) run.data.installSource = data;
    run.installSourceLoaded = true;
  });
  QuillTools::RequestInstallReferer();
  // The same order and the same kind of flag as for the install source.
  QuillTools::onReceivedDeviceAppSetId.Once(*this, [](const std::string& id) {
    run.data.deviceID = id;
    run.deviceIdLoaded = true;
  });
  QuillTools::RequestDeviceId();
  if (SavedData::first_run) DefaultEvents::TrackFirstOpen();
  DefaultEvents::TrackAppOpen();
}

engine::Routine QuillPulseWrapper::OnConfigLoaded() {
  RunData& data = run.data;
  data.userID = UserID();
  while (ABTesting::state == ABTesting::STATE_INITIALIZING) co_await engine::UnscaledSeconds(kLookAgain);
  // Without a running test both values stay empty, and ToJson leaves "abid" and "abv" out.
  if (ABTesting::state == ABTesting::STATE_ENABLED && ABTesting::test_id != 0)
    data.abTestId = ABTesting::test_id, data.abTestVariantId = ABTesting::variant_id;
  data.majorVersion = QuillPulsePackageVersions::GetMajorVersion();
  data.minorVersion = QuillPulsePackageVersions::GetMinorVersion();
  // The zero of the package's clock. ToJson adds an event's seconds on this clock to
  // data.timestamp.
  run.realtimeOffset = Utils::TimeUtils::real_time();
  data.appVersionCode = GetVersionCode(KitSettings::Get().app_version);
  // Widened before the multiplication: 1700000000 seconds become 1700000000000 milliseconds, more
  // than 32 bits hold.
  data.installTimeStamp = std::to_string(static_cast<std::int64_t>(SavedData::first_launch_timestamp) * 1000);
  data.sessionNumber = std::to_string(SavedData::session_num);
  data.country = run.config->country;
  data.platform = run.config->platformId;
  data.timestamp = run.config->timestamp;
  while (!run.installSourceLoaded || !run.deviceIdLoaded) co_await engine::UnscaledSeconds(kLookAgain);

  LogInfo("OnConfigLoaded(QuillPulseConfig) - Package initialized");
  // Set before the listeners are called, so that an event they report is sent at once and doesn't
  // join the cache.
  run.initialized = true;
  onInitialized();
  TrySendCachedEvents();
  // Taken out of `run` first, so the loop works on its own list and none is reported twice.
  for (const auto& [exception, scene] : std::exchange(run.earlyExceptions, {})) DefaultEvents::TrackException(exception, scene);
}

// --- events -------------------------------------------------------------------------------------

void QuillPulseWrapper::TryTrackEvent(const std::string& event_name, std::optional<Parameters> parameters, EventType type,
                                      SendResultAction on_sent, bool trimmed) {
  // Both are asked because isClosed is set only by Close: an event reported before the component
  // exists would otherwise be cached although there is no host.
  if (run.isClosed || !HasHost()) return;
  // The time is taken here and not on sending, so a cached event keeps the moment at which it was
  // reported.
  QuillPulseEvent event{event_name, std::move(parameters), type, std::move(on_sent), trimmed, static_cast<float>(RealtimeSinceStartup())};
  if (run.initialized) {
    LogInfo("TryTrackEvent(QuillPulseEvent) - " + event_name + ", Sending instantly");
    SendEvent(event);
  } else {
    LogInfo("TryTrackEvent(QuillPulseEvent) - " + event_name + ", Adding to cache and will be sent later.");
    Cache(std::move(event));
  }
}

// A player may be offline for hours. That the app was opened is told all the same.
void QuillPulseWrapper::Cache(QuillPulseEvent event) {
  auto& cache = run.cachedEvents;
  // At 1000 events the oldest one goes, but never a first open or app open. If the cache held
  // nothing else, none would be removed and it would grow by one.
  if (cache.size() >= kMostCachedEvents) {
    const auto mayGo = [](const QuillPulseEvent& one) {
      return one.eventName != DefaultEvents::EVENT_NAME_FIRST_OPEN && one.eventName != DefaultEvents::EVENT_NAME_APP_OPEN;
    };
    if (const auto oldest = std::ranges::find_if(cache, mayGo); oldest != cache.end()) cache.erase(oldest);
  }
  cache.push_back(std::move(event));
}

const EventConfig* QuillPulseWrapper::GetConfigForEvent(const std::string& event_name) {
  return run.config ? run.config->Find(event_name) : nullptr;
}

// Answers whether the event may go, and on yes also counts it, so it must be called just once for
// each event. A refusal is passed to the event's result action here, and callers need only stop.
// It uses run.config without asking, so the configuration must have arrived.
bool QuillPulseWrapper::CanSendEvent(const QuillPulseEvent& event) {
  const auto refuse = [&event](SendResult result, const std::string& why) {
    LogError("CanSendEvent(QuillPulseEvent) - " + event.eventName + why);
    event.InvokeResultAction(result);
    return false;
  };
  QuillPulseConfig& config = *run.config;
  const double now = RealtimeSinceStartup();
  // Compares the time now, not the time of the report: a cached event is refused too once the
  // session has become too long.
  if (config.maxSessionLength < now) return refuse(SendResult::FailedSessionTooLong, ", Session is too long!");
  if (event.eventType == EventType::defaultEvent && !config.defaultEventsEnabled)
    return refuse(SendResult::FailedEventTypeDisabled, ", Default events disabled!");
  if (event.eventType == EventType::customEvent && !config.customEventsEnabled)
    return refuse(SendResult::FailedEventTypeDisabled, ", Custom events disabled!");
  EventConfig* rule = config.Find(event.eventName);
  if (!rule) return refuse(SendResult::FailedEventConfigDoesNotExist, ", Cannot send event!\nEvent config is null");
  // Parameters without a value count here, although ToJson doesn't write them.
  const SendResult result = rule->Check(UserPercentage(), event.eventParameters ? event.eventParameters->size() : 0);
  if (result == SendResult::FailedParameterCountExceeded)
    return refuse(result, ", Cannot send event! Optional parameters count is higher than allowed!");
  if (result != SendResult::Success) return refuse(result, ", Cannot send event!\n" + engine::EnumName(result));
  // Comes after every check, so that a refused event uses up neither the limit nor the throttling
  // window.
  rule->Count(event.realtimeSinceStartup, now);
  return true;
}

void QuillPulseWrapper::SendEvent(const QuillPulseEvent& event) {
  if (!CanSendEvent(event)) return;
  // OnConfigLoaded doesn't fill in the app ID, so both ways of sending take it right before they
  // write records.
  run.data.appID = AppConfig::app_id;
  const std::string record = event.ToJson(run.data);
  // Success means that the checks were passed; the server's answer isn't awaited.
  event.InvokeResultAction(SendResult::Success);
  LogInfo("SendEvent(QuillPulseEvent) - " + event.eventName + ", event sent.");
  Post({record});
}

// The newest are checked first: where only some may go, those do.
void QuillPulseWrapper::TrySendCachedEvents() {
  run.data.appID = AppConfig::app_id;
  const auto events = std::exchange(run.cachedEvents, {});
  std::vector<std::string> records;
  for (auto event = events.rbegin(); event != events.rend(); ++event)
    if (CanSendEvent(*event)) records.push_back(event->ToJson(run.data));
  // Puts the records back in the order of their reports. If a rule allows two and A1, A2, A3 wait,
  // A3 and A2 pass in that order and are posted as A2, A3.
  std::ranges::reverse(records);
  LogInfo(engine::Format("TrySendCachedEvents() - sending {0} events", records.size()));
  if (!records.empty()) Post(records);
}

void QuillPulseWrapper::Post(const std::vector<std::string>& records) {
  const std::string batch = QuillPulseBatch(run.config->value_schema, records);
  LogRequest("RequestAsync(String)\n" + batch);
  // The call is kept so that OnQuit can wait for it. Its answer is only logged: a failed post
  // isn't repeated.
  run.lastPost = engine::Http::Send(engine::Program(), engine::HttpRequest::PostJson(run.config->trackingEndpoint, batch),
                                    [](const engine::HttpAnswer& answer) { LogInfo("RequestAsync(String) Response:\n" + answer.body); });
}

// --- what the package notices itself ------------------------------------------------------------

void QuillPulseWrapper::OnFrame() {
  // Adds up the run's playing time, which CheckSessionStart compares with the rule and OnPause
  // reports.
  run.timer += Utils::TimeUtils::capped_unscaled_delta_time();
  if (!run.sessionStartTracked && !run.isClosed) CheckSessionStart();
}

// Somebody plays: not just opened and put away.
void QuillPulseWrapper::CheckSessionStart() {
  const auto& touches = engine::Pointer::Touches();
  // Counted before the package is ready, so early taps aren't lost. Only the first touch is looked
  // at, hence at most one click per frame.
  if (!touches.empty() && touches.front().began) ++run.clickCount;
  if (!run.initialized) return;
  const EventConfig* rule = GetConfigForEvent(DefaultEvents::EVENT_NAME_SESSION_START);
  // Both limits must be reached: with the defaults, three clicks within 2 seconds still wait until
  // the timer shows 5. Without a rule nothing is reported.
  if (!rule || run.clickCount < rule->GetInt("minClicks", 3) || run.timer < rule->GetFloat("minSessionLength", 5)) return;
  // Set before the report, so there is one attempt in a run, even if the event is then refused.
  run.sessionStartTracked = true;
  DefaultEvents::TrackSessionStart();
}

void QuillPulseWrapper::OnPause() { DefaultEvents::TrackGameplayTime(SavedData::total_play_time, run.timer); }
void QuillPulseWrapper::OnQuit() {
  // Empty when nothing was posted in this run. Of several posts, only the latest is waited for.
  if (run.lastPost) engine::LastWords::WaitFor(*run.lastPost, 1);
}

void QuillPulseWrapper::HandleLog(const engine::LogLine& line) {
  if (line.kind != engine::LogKind::Exception || run.isClosed || !HasHost()) return;
  // The scene is noted now, because another may be active by the time an early exception is sent.
  const std::string text = line.text + "\n" + line.place, scene = engine::Scenes::Active().Name();
  if (run.initialized) DefaultEvents::TrackException(text, scene);
  else if (run.earlyExceptions.size() < kMostEarlyExceptions) run.earlyExceptions.emplace_back(text, scene);
}

// Registered while the program's static objects are set up, not by the component, so exceptions
// are also heard before OnCreated; HandleLog keeps the first 20 until the package is ready.
[[maybe_unused]] static const auto exceptions = engine::Log::onLine.Add(engine::Program(), QuillPulseWrapper::HandleLog);
[[maybe_unused]] static const auto standStills =
    QuillTools::onReceivedANR.Add(engine::Program(), [](const std::string&) { DefaultEvents::TrackANR(); });
[[maybe_unused]] static const bool leaves = Quillon::AddService({.order = 100,
                                                                 .OnPause =
                                                                     [](bool paused) {
                                                                       // Coming back calls this too, with false; only
                                                                       // leaving is reported.
                                                                       if (paused) QuillPulseWrapper::OnPause();
                                                                     },
                                                                 .OnQuit = QuillPulseWrapper::OnQuit});
// `run` is static and would otherwise carry its flags, cache and configuration into a next run
// within the same process.
AT_MOMENT(Stop, QuillPulseWrapper::Forget);

REGISTER_COMPONENT(QuillPulseWrapper);

}  // namespace Quillon::QuillPulsePackage
