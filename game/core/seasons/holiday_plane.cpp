/*
 * Counts down a random wait, then moves the plane from startPos to endPos with a looping animation
 * and engine sound. Landing stops the sound and lets the countdown run again.
 */
#include "game/core/seasons/holiday_plane.h"

#include "game/core/sound/sounds_controller.h"

using Sounds::SoundsController;

REGISTER_COMPONENT(HolidayPlane);

void HolidayPlane::OnFrame() {
  if (isFlying_) return;
  startFlyTimer_ -= Time::Delta();
  if (startFlyTimer_ <= 0 && plane && startPos && endPos) Fly();
}

AudioSource* HolidayPlane::Engine() const {
  return animController && !animController->audioSources.empty() ? animController->audioSources.front().get() : nullptr;
}

void HolidayPlane::Fly() {
  isFlying_ = true;
  // Drawn at take-off but counted only after landing, as OnFrame returns early in flight: a wait
  // of 20 and a flight of 10 put take-offs 30 seconds apart.
  startFlyTimer_ = Random::Range(flyIntervalRange.x, flyIntervalRange.y);
  if (Engine() && SoundsController::instance) SoundsController::instance->PlayOnce(ENGINE_SOUND, true, Engine());
  if (animController) animController->SetAnimation("christmas", 0).SetLoop();
  plane->SetPosition(startPos->Position());
  Tweens::Cancel(*plane);
  Tweens::Move(*plane, endPos->Position(), flightTime).For(*this).OnComplete([this] {
    if (Engine() && SoundsController::instance) SoundsController::instance->StopPlaying(ENGINE_SOUND, Engine());
    isFlying_ = false;
  });
}
