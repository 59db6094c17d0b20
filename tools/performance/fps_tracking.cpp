/*
 * Shows the frame rate and can slow the game down on demand. The controller passes each setting to
 * the counter or the clock and saves it; on creation the saved settings go through the same
 * handlers as input from the page. In each frame the counter takes a sample in OnFrame, and in
 * OnLateFrame it waits if a rate is forced. It goes by real and unscaled time, so that the time
 * scale doesn't distort its figures.
 */
#include "tools/performance/fps_tracking.h"

#include <thread>

#include "game/core/log.h"
#include "kit/core/quill_tools.h"

using engine::Preferences;
using engine::Time;

// --- the counter --------------------------------------------------------------------------------

void FpsCounter::SetSampleCount(int frames) {
  // At least one slot is needed, since OnFrame divides by the size to wrap around. A zero marks a
  // slot that has no sample yet.
  samples_.assign(static_cast<std::size_t>(std::clamp(frames, 1, 10000)), 0);
  // A shorter ring could otherwise leave the old position beyond its end.
  next_ = 0;
}

static std::string DeviceText() {
  // The memory is asked for once and kept, while the screen size is read each time.
  static const int memory = Quillon::QuillTools::GetTotalAvailableMemory();
  const Vec2 screen = engine::Screen::Size();
  return Format("\n{0}, {1}\n{2} x {3}, {4} MB, {5} cores", engine::Platform::DeviceModel(), engine::Platform::Name(), screen.x, screen.y,
                memory, std::thread::hardware_concurrency());
}

// Read by people: a few times a second will do.
void FpsCounter::OnFrame() {
  constexpr double kEvery = 0.25;
  // The sample is taken before the early return, so frames that don't refresh the text still count
  // in the average.
  samples_[next_] = Time::RealDelta();
  next_ = (next_ + 1) % samples_.size();
  if (Time::Unscaled() < nextText_) return;
  nextText_ = Time::Unscaled() + kEvery;
  float sum = 0;
  int count = 0;
  // Empty slots are left out: ten frames of 0.02 s in a ring of 100 give 10 / 0.2 = 50, where
  // counting all slots would give 500.
  for (const float seconds : samples_)
    if (seconds > 0) sum += seconds, ++count;
  // The average is frames over their total time, not the mean of their rates: 0.01 s and 0.03 s
  // give 2 / 0.04 = 50. Without any time the rate is 0.
  const auto rate = [](float frames, float seconds) { return seconds > 0 ? std::min(frames / seconds, 9999.f) : 0; };
  text->Set(Format("{0:0} FPS ({1:0} on average)", rate(1, Time::RealDelta()), rate(static_cast<float>(count), sum)) +
            (showsDevice ? DeviceText() : ""));
}

// A slower device is played by waiting.
void FpsCounter::OnLateFrame() {
  if (!isForced || forcedFrameRate <= 0) return;
  // If the frame already took longer than its share, this moment has passed and the call returns
  // at once.
  std::this_thread::sleep_until(frameEnds_);
  // Counted from now and not from the previous end, so that a slow frame isn't made up for by
  // faster ones. A rate of 60 gives 16666 microseconds.
  frameEnds_ = std::chrono::steady_clock::now() + std::chrono::microseconds(1000000 / forcedFrameRate);
}

// --- its settings -------------------------------------------------------------------------------

void FpsTrackingTestCanvasController::OnCreated() {
  PrepareFPSTracking();
  PrepareTimeScaleControl();
  TestPanel::PageOf(*this).FillWith([this](TestPanel::Page& page) { Fill(page); });
}

void FpsTrackingTestCanvasController::PrepareFPSTracking() {
  ForceFPSToggleValueChanged(Preferences::GetInt(FORCE_FPS_TOGGLE_KEY) == 1);
  DeviceInfoToggleValueChanged(Preferences::GetInt(DEVICE_INFO_TOGGLE_KEY) == 1);
  FPSDropdownValueChanged(Preferences::GetInt(FORCE_FPS_DROPDOWN_KEY));
  AVGDropdownValueChanged(Preferences::GetInt(AVG_SAMPLES_DROPDOWN_KEY));
}
// With nothing saved, the clock runs at its normal speed.
void FpsTrackingTestCanvasController::PrepareTimeScaleControl() { SliderValueChanged(Preferences::GetFloat(TIME_SCALE_KEY, 1)); }

void FpsTrackingTestCanvasController::ForceFPSToggleValueChanged(bool on) {
  counter->isForced = on;
  Preferences::Set(FORCE_FPS_TOGGLE_KEY, int{on});
}
void FpsTrackingTestCanvasController::DeviceInfoToggleValueChanged(bool on) {
  counter->showsDevice = on;
  Preferences::Set(DEVICE_INFO_TOGGLE_KEY, int{on});
}
void FpsTrackingTestCanvasController::FPSDropdownValueChanged(int index) {
  DropdownValueChanged(forcedFPSDropdown, index, FORCE_FPS_DROPDOWN_KEY, [this](int rate) { counter->forcedFrameRate = rate; });
}
void FpsTrackingTestCanvasController::AVGDropdownValueChanged(int index) {
  DropdownValueChanged(averageSamplesDropdown, index, AVG_SAMPLES_DROPDOWN_KEY, [this](int frames) { counter->SetSampleCount(frames); });
}

void FpsTrackingTestCanvasController::DropdownValueChanged(const std::vector<std::string>& options, int index, const char* key,
                                                           const std::function<void(int)>& action) {
  // A negative index becomes a huge one in the cast, so it fails the comparison like one past the
  // end and ends in the error below.
  std::string digits = static_cast<std::size_t>(index) < options.size() ? options[index] : "";
  // All digits are joined: "60 FPS" gives 60, but "30 of 60" would give 3060, so an option may
  // hold one number only.
  std::erase_if(digits, [](char one) { return one < '0' || one > '9'; });
  const std::optional<long long> number = engine::ParseWhole(digits);
  if (number && *number <= std::numeric_limits<int>::max()) action(static_cast<int>(*number));
  else Log::Error(Name() + " dropdown options should contain integer values", this);
  Preferences::Set(key, index);
}

void FpsTrackingTestCanvasController::SliderValueChanged(float value) {
  // The lower bound keeps the game from standing still: 0 becomes 0.05.
  timeScale_ = std::clamp(value, MIN_TIMESCALE_VALUE, 1.f);
  Time::SetScale(timeScale_);
  Preferences::Set(TIME_SCALE_KEY, timeScale_);
}
void FpsTrackingTestCanvasController::InputEndEdit(const std::string& text) {
  const std::optional<double> number = engine::ParseNumber(text);
  // Not-a-number is refused first because clamp would let it through. Clamping before the cast
  // keeps a huge input within what a float can hold.
  if (number && !std::isnan(*number)) SliderValueChanged(static_cast<float>(std::clamp(*number, 0.0, 1.0)));
  else Log::Error(Name() + " should use float values as string", this);
}

void FpsTrackingTestCanvasController::Fill(TestPanel::Page& page) {
  page.Switch(
      "Force rate", [this] { return counter->isForced; }, [this](bool on) { ForceFPSToggleValueChanged(on); });
  // The choice is read from the preferences, since the counter holds the rate and not its place in
  // the list.
  page.Choice(
      "Frame rate", forcedFPSDropdown, [] { return Preferences::GetInt(FORCE_FPS_DROPDOWN_KEY); },
      [this](int index) { FPSDropdownValueChanged(index); });
  page.Choice(
      "Average of", averageSamplesDropdown, [] { return Preferences::GetInt(AVG_SAMPLES_DROPDOWN_KEY); },
      [this](int index) { AVGDropdownValueChanged(index); });
  page.Switch(
      "Device", [this] { return counter->showsDevice; }, [this](bool on) { DeviceInfoToggleValueChanged(on); });
  page.Slider(
      "Time scale", MIN_TIMESCALE_VALUE, 1, [this] { return timeScale_; }, [this](float value) { SliderValueChanged(value); });
  // Shares timeScale_ with the slider, so each shows what was set by the other.
  page.Entry(
      "Time scale", [this] { return Format("{0:0.00}", timeScale_); }, [this](const std::string& text) { InputEndEdit(text); });
}

REGISTER_COMPONENT(FpsCounter);
REGISTER_COMPONENT(FpsTrackingTestCanvasController);
