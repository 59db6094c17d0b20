/*
 * Covers the game with the glass when its own object is disabled, and lifts it after `seconds`.
 */
#include "game/minigames/scene/second_tap_guard.h"

REGISTER_COMPONENT(SecondTapGuard);

void SecondTapGuard::OnDisabled() {
  if (!glass) return;
  Tweens::Cancel(*glass);
  glass->SetActive(true);
  // The call hangs on the glass, since this object is already disabled, and runs on unscaled time,
  // so a paused game does not keep it covered.
  Tweens::Call(*glass, seconds, [glass = glass] { glass->SetActive(false); }).SetUnscaled();
}
