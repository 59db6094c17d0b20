/*
 * Measures frame rates in two separate ways. FPSTrackerController adds up every frame of the run
 * and, at each full minute, offers the averages to one listener, which passes them on at the
 * seconds named in the event's rule. SceneFPSTracker waits for a delay, counts frames for a fixed
 * time and reports the average for the current place, with a key in the saved data to keep that
 * place from being reported again.
 */
#include "kit/analytics/fps_tracker.h"

#include "engine/base/stages.h"
#include "kit/analytics/default_events.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/console.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/quillon.h"
#include "kit/core/saved_data.h"
#include "kit/core/time_utils.h"

namespace Quillon {

constexpr double SECONDS_IN_MINUTE = 60;

// --- the whole run ------------------------------------------------------------------------------

int FrameCounts::Average() const {
  // The time must not be zero. 3510 frames in 60 seconds are 58.5 and give 58, while 3570 are 59.5
  // and give 60.
  return static_cast<int>(std::nearbyint(static_cast<double>(frames) / time));  // halves to even
}

// The minutes are cleared by Forget, not here, and the two belong together: a fresh total with 5
// minutes left over would stay silent until second 360.
void FPSTrackerController::Init() { total = last_minute = {}; }

void FPSTrackerController::Update() {
  for (FrameCounts* counts : {&total, &last_minute}) counts->time += Utils::TimeUtils::unscaled_delta_time(), ++counts->frames;
  // The limit is counted from the start of the run: 60, 120, 180 seconds. One call closes at most
  // one minute, so after a very long frame the next ones catch up.
  if (total.time < (minutes_passed + 1) * SECONDS_IN_MINUTE) return;
  ++minutes_passed;
  // The last minute is emptied even when nobody listens, so that the next average covers its own
  // minute alone.
  const int minuteFps = std::exchange(last_minute, {}).Average();
  if (fps_tracker && fps_tracker->CanSendEvent())
    fps_tracker->Track(minutes_passed * static_cast<int>(SECONDS_IN_MINUTE), total.Average(), minuteFps);
}

AT_MOMENT(Stop, FPSTrackerController::Forget);

void FPSTrackerController::SetFpsTracker(std::shared_ptr<IFPSTrackerListener> listener) {
  if (!fps_tracker) fps_tracker = std::move(listener);
}

namespace {

using QuillPulsePackage::DefaultEvents, QuillPulsePackage::QuillPulseWrapper;

// Reports at the times that the event's rule names: "60;300;900".
class FPSTrackerListener : public IFPSTrackerListener {
 public:
  // Runs when QuillPulse is initialized; until then the list is empty and CanSendEvent says no.
  // Parts that are not whole numbers are left out.
  void Read() {
    const auto* rule = QuillPulseWrapper::GetConfigForEvent(DefaultEvents::EVENT_NAME_FPS);
    tracked_on.clear();
    currently_tracked_index = 0;
    for (const std::string& second : engine::Split(rule ? rule->GetString("tracked_on") : "", ';'))
      if (const auto number = engine::ParseWhole(second)) tracked_on.push_back(*number);
  }
  bool CanSendEvent() override { return currently_tracked_index < tracked_on.size(); }
  void Track(int second, int total_fps, int minute_fps) override {
    // Needs a yes from CanSendEvent first, as the index is not checked here. Seconds come in steps
    // of 60, so with "60;300;900" the calls at 120, 180 and 240 are passed over and 300 is sent. A
    // time of 90 goes out at 120, and as 120. The times must rise, since only the current one is
    // compared.
    if (second < tracked_on[currently_tracked_index]) return;
    ++currently_tracked_index;
    DefaultEvents::TrackFPS(second, total_fps, minute_fps);
  }

 private:
  std::size_t currently_tracked_index = 0;
  std::vector<long long> tracked_on;  // seconds
};

[[maybe_unused]] const bool listens = [] {
  const auto listener = std::make_shared<FPSTrackerListener>();
  FPSTrackerController::SetFpsTracker(listener);
  QuillPulseWrapper::onInitialized.Add(engine::Program(), [listener] { listener->Read(); });
  return Quillon::AddService({.order = 90, .Init = FPSTrackerController::Init, .Update = FPSTrackerController::Update});
}();

}  // namespace

// --- each place, once ---------------------------------------------------------------------------

void SceneFPSTracker::OnCreated() {
  if (instance) {
    engine::Log::Warning("Found another SceneFPSTracker instance, destroying this script...");
    return engine::Object::Destroy(*this);
  }
  instance = this;
}
void SceneFPSTracker::OnFirstRun() {
  if (autoStart) StartMeasuring();
}

void SceneFPSTracker::StartMeasuring(float delay) {
  engine::Tweens::Call(*this, delay, [this] { Begin(); });
}
void SceneFPSTracker::StartMeasuring(float delay, const std::string& location) {
  // The name changes at once, not after the delay, so a measurement that is already running
  // reports under the new one.
  locationName = location;
  StartMeasuring(delay);
}

std::string SceneFPSTracker::Location() const {
  // Worked out anew on each call, so the save key follows the scene and the name. " Default " also
  // stands for the scene; other names are returned as written, spaces included.
  return engine::ToLower(engine::Trim(locationName)) == "default" ? engine::Scenes::Active().Name() : locationName;
}

void SceneFPSTracker::Begin() {
  if (measuring) return;
  // Asked before measuring, so a place that was already reported costs no counting.
  if (SavedData::HasKey(SaveKey())) return engine::Log::Message("FPS already tracked in '" + Location() + "'");
  engine::Log::Message("Started measuring FPS for '" + Location() + "'");
  measuring = StartRoutine(Measure());
}

engine::Routine SceneFPSTracker::Measure() {
  while (measureTime < DEFAULT_MEASURE_DURATION) {
    ++framesElapsed;
    // The capped time keeps one long hitch from using up the whole measurement. 600 frames over 10
    // counted seconds give an average of 60.
    measureTime += Utils::TimeUtils::capped_unscaled_delta_time();
    co_await engine::NextFrame();
  }
  Report();
  framesElapsed = 0;
  measureTime = 0;
}

void SceneFPSTracker::StopMeasuring(bool track) {
  if (!measuring) return;
  measuring.Stop();
  if (track) Report();
  // The stopped routine does not reach its own reset, so the counts are cleared here too;
  // otherwise the next measurement would start with the old frames.
  framesElapsed = 0;
  measureTime = 0;
}

void SceneFPSTracker::Report() {
  const int average = static_cast<int>(std::nearbyint(static_cast<float>(framesElapsed) / measureTime));
  if (Console::IsOpen())  // who looks at the console wants to know now, and slows the game down
    return ShowResult(engine::Format("'{0}' average FPS: {1}. Measure duration: {2}s.", Location(), average, DEFAULT_MEASURE_DURATION));
  if (SavedData::HasKey(SaveKey()))  // the place was renamed meanwhile
    return engine::Log::Message("FPS already tracked in '" + Location() + "'. This should never happen.");
  QuillPulseListener::TrackLocationFPS(Location(), average);
  SavedData::SetInt(SaveKey(), 1);
  engine::Log::Message("FPS tracked successfully for '" + Location() + "'");
}

void SceneFPSTracker::ShowResult(const std::string& text) {
  engine::Log::Message(text);
  // The label is built with the first result and used again for later ones, hidden in between.
  if (!debugText) {
    engine::Object& container = engine::Object::Create("FPS measure container", &object());
    container.Add<engine::Canvas>().order = 1890;  // over the game, under the console
    engine::Object& label = engine::Object::Create("Text", &container);
    auto& place = label.Add<engine::Rectangle>();
    place.SetAnchors({0, 1}, {1, 1});  // as wide as the screen: names of places are long
    place.SetPosition({0, -200});
    place.SetSize({-80, 60});
    debugText = label.Add<engine::Text>();
    debugText->fontSize = 30;
    debugText->fitDownTo = 16;
    debugText->align = engine::Align::MiddleRight;
    debugText->bold = true;
    debugText->outline = engine::Color::FromHex("#54345c");
    debugText->outlineWidth = 3;
    debugText->wrap = debugText->catchesHits = false;
  }
  debugText->Set(text);
  debugText->object().SetActive(true);
  engine::Tweens::Call(*this, DEFAULT_TEXT_SHOW_DURATION, [this] { debugText->object().SetActive(false); });
}

REGISTER_COMPONENT(SceneFPSTracker);

}  // namespace Quillon
