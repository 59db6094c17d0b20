/*
 * Picks the farthest sound theme already reached and fades the volumes over to it when it changes.
 */
#include "game/minigames/runner/themed_sounds_controller.h"

#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"

REGISTER_COMPONENT(ThemedSoundsController);

void ThemedSoundsController::OnFrame() {
  const float distance =
      MiniGames::Runner::MovementController::instance->distanceTravelled + MiniGames::Runner::LevelGenerator::instance->groundOffset;
  for (const ThemedSound& sound : sounds) {
    if (sound.distance > distance) continue;
    // The first theme has nothing to melt from and gets its volumes in zero seconds.
    if (&sound != current_) ChangeTo(sound, current_ ? transitionDuration : 0);
    return;
  }
}

void ThemedSoundsController::ChangeTo(const ThemedSound& next, float seconds) {
  // Points into the sounds list, which therefore must not be resized while this is in use.
  current_ = &next;
  if (reverbZone) reverbZone->SetEnabled(next.enableReverb);
  const auto isHeard = [&](const Ref<AudioSource>& source) {
    return std::any_of(next.sources.begin(), next.sources.end(), [&](auto& one) { return one.get() == source.get(); });
  };
  // Goes through the sources of all themes; one that both places share stays at full volume.
  for (const ThemedSound& sound : sounds)
    for (const auto& source : sound.sources)
      if (source) Tweens::Volume(*source, isHeard(source) ? 1.0f : 0.0f, seconds);
}
