/*
 * Keeps the glow as a flag and shows it as one sprite's alpha: at once on the first run, faded
 * after that.
 */
#include "game/core/life/leds_controller.h"

REGISTER_COMPONENT(LedsController).Operation("ChangeGlowState", &LedsController::ChangeGlowState);

void LedsController::OnFirstRun() {
  glowOn_ = glowOnStart;
  if (glowOnSr) glowOnSr->color = Color{1, 1, 1, glowOn_ ? 1.0f : 0.0f};
}

void LedsController::ChangeGlowState() {
  glowOn_ = !glowOn_;
  if (!glowOnSr) return;
  // A fade still under way would pull against the new one.
  Tweens::Cancel(glowOnSr->object());
  Tweens::Alpha(glowOnSr->object(), glowOn_ ? 1.0f : 0.0f, glowChangeDuration);
}
