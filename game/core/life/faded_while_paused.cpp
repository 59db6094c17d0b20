/*
 * Starts the group clear or opaque to suit the pause, then moves its alpha step by step.
 */
#include "game/core/life/faded_while_paused.h"

#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(FadedWhilePaused);

void FadedWhilePaused::OnCreated() {
  if (auto* group = Get<Group>()) group->alpha = GameManager::instance->IsGamePaused() ? 0 : 1;
}
void FadedWhilePaused::OnFrame() {
  // Unscaled, so that the fade doesn't depend on the game's time scale. A change half-way turns
  // back from the alpha reached.
  const float step = Time::UnscaledDelta() / DURATION;
  if (auto* group = Get<Group>()) group->alpha = Clamp01(group->alpha + (GameManager::instance->IsGamePaused() ? -step : step));
}
