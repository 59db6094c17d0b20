#pragma once
// HolidayPlane: a festive plane that crosses the sky now and then.

#include "game/core/skeleton/animations_controller.h"

class HolidayPlane : public Component {
 public:
  static constexpr const char* ENGINE_SOUND = "VQ-map-airplane-engine";
  Ref<Object> plane;
  Ref<AnimationsController> animController;  // of the plane; its first audio source is the engine
  Vec2 flyIntervalRange{20, 60};             // seconds between two flights, least and most
  Ref<Object> startPos, endPos;
  float flightTime = 10;
  FIELDS(NEEDED(plane), animController, flyIntervalRange, NEEDED(startPos), NEEDED(endPos), flightTime)

  void OnFirstRun() override { startFlyTimer_ = Random::Range(flyIntervalRange.x, flyIntervalRange.y); }
  void OnFrame() override;

 private:
  void Fly();
  AudioSource* Engine() const;
  float startFlyTimer_ = 0;
  bool isFlying_ = false;
};
