/*
 * Plays the entrance from the start each time the object is enabled, then loops the idle
 * animation.
 */
#include "game/minigames/scene/entrance_player.h"

REGISTER_COMPONENT(EntrancePlayer);

void EntrancePlayer::OnEnabled() {
  auto* control = Get<AnimationsControllerUI>();
  if (!control) return;
  control->StopAnimationOnTrack(0);
  control->SetAnimation(entrance, 0, true);
  // Unscaled time lets the rest begin even while the game's time is slowed.
  if (lasts > 0) Tweens::Call(*this, lasts, [this] { Rest(); }).SetUnscaled();
  else control->SetOnComplete(*this, [this](auto&) { Rest(); });
}

void EntrancePlayer::Rest() { Get<AnimationsControllerUI>()->SetAnimation(idle, 0).SetLoop(); }
