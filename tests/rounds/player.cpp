/*
 * Keeps the register of games, which fills itself before main runs, and turns a wish into a press,
 * moves and a release.
 */
#include "rounds/player.h"

#include "engine/engine.h"

namespace rounds {

std::map<std::string, Make>& All() {
  static std::map<std::string, Make> all;
  return all;
}
bool Add(const char* scene, Make make) { return All().emplace(scene, make).second; }

void Touch(engine::Driver& play, const Wish& wish) {
  play.Press(wish.way.front(), wish.finger);
  // At least two moves, even for a short tap. A drag of 0.3 s takes 18 and is halfway at the
  // ninth.
  const int frames = std::max(2, static_cast<int>(wish.holds * 60));
  for (int i = 1; i <= frames; ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(frames) * static_cast<float>(wish.way.size() - 1);
    const auto from = std::min(static_cast<std::size_t>(part), wish.way.size() - 1), to = std::min(from + 1, wish.way.size() - 1);
    play.MoveTo(glm::mix(wish.way[from], wish.way[to], part - static_cast<float>(from)), wish.finger);
  }
  play.Release(wish.finger);
}

}  // namespace rounds
