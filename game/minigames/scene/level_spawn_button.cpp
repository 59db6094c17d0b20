/*
 * Turns typed text into a level index and hands it to `onLevel`.
 */
#include "game/minigames/scene/level_spawn_button.h"

#include <charconv>

REGISTER_COMPONENT(LevelSpawnButton);

void LevelSpawnButton::SpawnLevel() {
  const std::string typed = levelInput ? levelInput->value : "";
  int number = 0;
  const auto [end, problem] = std::from_chars(typed.data(), typed.data() + typed.size(), number);
  // The whole text must be a number: "12a" and an empty field are refused. "1" gives 0, "0" also
  // gives 0, and "2000" gives 999.
  if (problem != std::errc() || end != typed.data() + typed.size()) return engine::Log::Error("that is no level", typed);
  onLevel(Clamp(number - 1, 0, LAST));
}
