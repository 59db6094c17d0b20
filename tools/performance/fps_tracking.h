#pragma once
// FpsTrackingTestCanvasController: how the game runs on slower devices: fewer frames a second, a slower clock. Its settings are remembered
// and hold again as soon as the canvas is shown.

#include "tools/performance/test_panel.h"

// FpsCounter: the frame rate in a corner of the screen, now and on average, and what it was measured on.
class FpsCounter : public Component {
 public:
  Ref<engine::Text> text;
  FIELDS(NEEDED(text))
  bool isForced = false;
  int forcedFrameRate = 60;
  bool showsDevice = false;

  void SetSampleCount(int frames);
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  std::vector<float> samples_ = std::vector<float>(60, 0.f);  // seconds; the newest one is before next_
  std::size_t next_ = 0;
  double nextText_ = 0;
  std::chrono::steady_clock::time_point frameEnds_;
};

class FpsTrackingTestCanvasController : public Component {
 public:
  static constexpr const char *FORCE_FPS_TOGGLE_KEY = "fps_tracking_force_fps_toggle",
                              *FORCE_FPS_DROPDOWN_KEY = "fps_tracking_force_fps_dropdown",
                              *AVG_SAMPLES_DROPDOWN_KEY = "fps_tracking_avg_samples_dropdown",
                              *DEVICE_INFO_TOGGLE_KEY = "fps_tracking_device_info_toggle",
                              *TIME_SCALE_KEY = "custom_time_scale_slider_value";
  static constexpr float MIN_TIMESCALE_VALUE = 0.05f;

  Ref<FpsCounter> counter;
  std::vector<std::string> forcedFPSDropdown, averageSamplesDropdown;  // texts with a whole number in them
  FIELDS(NEEDED(counter), forcedFPSDropdown, averageSamplesDropdown)

  void OnCreated() override;

 private:
  void PrepareFPSTracking();
  void PrepareTimeScaleControl();
  void ForceFPSToggleValueChanged(bool on);
  void DeviceInfoToggleValueChanged(bool on);
  void FPSDropdownValueChanged(int index);
  void AVGDropdownValueChanged(int index);
  void DropdownValueChanged(const std::vector<std::string>& options, int index, const char* key, const std::function<void(int)>& action);
  void SliderValueChanged(float value);
  void InputEndEdit(const std::string& text);
  void Fill(TestPanel::Page& page);

  float timeScale_ = 1;
};
