#pragma once
// QuillPulseWrapper: sends analytics events to the server that its own configuration names. Until that has arrived, and it is known who
// the player is, events wait; then they go in one batch, and later ones each alone. Without a configured host, or without a good
// answer from it, the package takes no events in this run and keeps none.

#include <deque>
#include <vector>

#include "engine/engine.h"
#include "kit/analytics/quill_pulse_event.h"

namespace Quillon::QuillPulsePackage {

// What belongs to one run of the program.
struct AnalyticsRun {
  bool isClosed = false;  // there will be no configuration
  std::optional<QuillPulseConfig> config;
  RunData data;
  bool installSourceLoaded = false, deviceIdLoaded = false, initialized = false;
  std::vector<QuillPulseEvent> cachedEvents;
  std::vector<std::pair<std::string, std::string>> earlyExceptions;  // with their scenes; their rule is not known yet
  double timer = 0, realtimeOffset = 0;                              // seconds of play; where the package's clock began
  int clickCount = 0;
  bool sessionStartTracked = false;
  std::shared_ptr<engine::HttpCall> lastPost;
};

class QuillPulseWrapper : public engine::Component {
 public:
  static constexpr std::size_t kMostCachedEvents = 1000, kMostEarlyExceptions = 20;

  static inline engine::Ref<QuillPulseWrapper> instance;
  static inline constinit engine::Signal<> onInitialized;  // once, when the package is ready

  static void TryTrackEvent(const std::string& event_name, std::optional<Parameters> parameters, EventType type = EventType::defaultEvent,
                            SendResultAction on_sent = {}, bool trimmed = false);
  static const EventConfig* GetConfigForEvent(const std::string& event_name);  // none before the configuration has arrived

  static bool IsInitialized() { return run.initialized; }
  static const QuillPulseConfig* Config() { return run.config ? &*run.config : nullptr; }
  static double RealtimeSinceStartup();  // seconds on the package's clock
  static std::int64_t UserID();          // made once for each install, by chance
  static double UserPercentage();        // decides which events this player sends
  static std::string UserPercentageString();
  static void SetUserEventsPercentage(double value);
  static int GetVersionCode(const std::string& version);

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  static void OnPause();                               // the player leaves
  static void OnQuit();                                // what was posted last gets a moment to leave
  static void HandleLog(const engine::LogLine& line);  // exceptions are reported
  static void Forget() { run = {}; }                   // the program ends

 private:
  static inline AnalyticsRun run;

  void LoadConfig();
  void OnConfigAnswer(const std::string& url, const engine::HttpAnswer& answer);
  engine::Routine OnConfigLoaded();
  static void Close();
  static void Cache(QuillPulseEvent event);
  static bool CanSendEvent(const QuillPulseEvent& event);
  static void SendEvent(const QuillPulseEvent& event);
  static void TrySendCachedEvents();
  static void Post(const std::vector<std::string>& records);
  static void CheckSessionStart();
};

}  // namespace Quillon::QuillPulsePackage
