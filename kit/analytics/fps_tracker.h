#pragma once
// How smoothly the game runs. FPSTrackerController counts the whole run and offers its averages once a minute; SceneFPSTracker measures each
// place once in the life of an install.

#include <memory>
#include <string>

#include "engine/engine.h"

namespace Quillon {

class IFPSTrackerListener {
 public:
  virtual ~IFPSTrackerListener() = default;
  virtual bool CanSendEvent() = 0;
  virtual void Track(int second, int total_fps, int minute_fps) = 0;
};

struct FrameCounts {
  double time = 0;  // seconds
  std::int64_t frames = 0;
  int Average() const;
};

class FPSTrackerController {
 public:
  static void Init();    // the kit starts
  static void Update();  // each frame
  static void Forget() { minutes_passed = 0; }
  static void SetFpsTracker(std::shared_ptr<IFPSTrackerListener> listener);  // the first one stays

 private:
  static inline FrameCounts total, last_minute;
  static inline int minutes_passed = 0;
  static inline std::shared_ptr<IFPSTrackerListener> fps_tracker;
};

class SceneFPSTracker : public engine::Component {
 public:
  static constexpr float DEFAULT_DELAY = 5, DEFAULT_MEASURE_DURATION = 10, DEFAULT_TEXT_SHOW_DURATION = 10;  // seconds

  bool autoStart = true;
  std::string locationName = "default";  // the scene's name
  FIELDS(autoStart, locationName)

  static inline engine::Ref<SceneFPSTracker> instance;
  void StartMeasuring(float delay = DEFAULT_DELAY);
  void StartMeasuring(float delay, const std::string& location);
  void StopMeasuring(bool track);

  void OnCreated() override;
  void OnFirstRun() override;

 private:
  std::string Location() const;
  std::string SaveKey() const { return "tracked FPS_" + Location(); }
  void Begin();
  engine::Routine Measure();
  void Report();
  void ShowResult(const std::string& text);
  int framesElapsed = 0;
  float measureTime = 0;
  engine::RoutineHandle measuring;
  engine::Ref<engine::Text> debugText;
};

}  // namespace Quillon
