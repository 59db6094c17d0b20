/*
 * Chooses the look of road tiles, holes and obstacles once, at their first run, from where they
 * lie on the road. Each looks up its theme by position plus ground offset and then picks at random
 * among that theme's pictures. Tiles also share the name of the current theme in statics, so that
 * only one tile at a border gets the transition sprite; this relies on tiles having their first
 * run in road order.
 */
#include "game/minigames/runner/themes.h"

#include "engine/scene/scene.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"

namespace MiniGames::Runner {

REGISTER_COMPONENT(Ground);
REGISTER_COMPONENT(GroundObstacle).Priority(-5);  // falls in before it is hurt
REGISTER_COMPONENT(Obstacle);

struct ThemesReset {
  static void Forget() {
    Ground::currentTheme_.clear();
    Ground::hasTheme_ = Ground::transitionSpriteSet_ = false;
  }
};
// The statics of Ground outlive a scene, so each unloading clears them. The static Tracked keeps
// the listener tied to something that lasts as long as the program.
AT_START(BeforeFirstScene, [] {
  static Tracked always;
  engine::Scenes::onUnloaded.Add(always, &ThemesReset::Forget);
});

namespace {

// None before the nearest one.
template <class Some>
const Some* Reached(const std::vector<Some>& themes, const Object& object) {
  const float x = object.Position().x + (LevelGenerator::instance ? LevelGenerator::instance->groundOffset : 0);
  for (const Some& theme : themes)
    if (theme.distance <= x) return &theme;
  return nullptr;
}
template <class Some>
const Some* ReachedOrLast(const std::vector<Some>& themes, const Object& object) {
  // What lies before every theme takes the last in the list, which is the nearest; only an empty
  // list gives null.
  const Some* theme = Reached(themes, object);
  return theme || themes.empty() ? theme : &themes.back();
}

}  // namespace

void Ground::OnFirstRun() {
  const Themes::GroundTheme* theme = ReachedOrLast(themesData, object());
  if (!theme) return;
  // With park at 0 and beach at 500, the first park tile sets the flag and looks plain, the first
  // beach tile clears it.
  if (theme->themeName != currentTheme_) {
    transitionSpriteSet_ = !hasTheme_;  // nothing ends where the road begins
    currentTheme_ = theme->themeName;
    hasTheme_ = true;
  }
  // The flag is only used up by a theme that has a transition sprite; later tiles of that theme
  // find it set.
  const bool isFirst = theme->transitionSprite && !std::exchange(transitionSpriteSet_, true);
  if (isFirst) Get<SpriteRenderer>()->sprite = theme->transitionSprite;
  else if (!theme->sprites.empty()) Get<SpriteRenderer>()->sprite = Random::Pick(theme->sprites);
}

void GroundObstacle::OnFirstRun() {
  const ObstacleTheme* theme = ReachedOrLast(themesData, object());
  if (!theme) return;
  playSplash_ = theme->playSplash;
  // Objects go before sprites: a theme that names any leaves the hole's own picture as it is.
  if (!theme->mainObject.empty()) {
    if (const Ref<Object>& shown = Random::Pick(theme->mainObject)) shown->SetActive(true);
  } else if (!theme->sprites.empty()) {
    Get<SpriteRenderer>()->sprite = Random::Pick(theme->sprites);
  }
}

void GroundObstacle::OnTriggerEnter2D(engine::Collider2D& other) {
  const auto* picture = Get<SpriteRenderer>();
  if (IsDog(other) && picture) MovementController::instance->PerformDrop(picture->Bounds().Size().x / 2, playSplash_);
}

void Obstacle::OnFirstRun() {
  const Theme* theme = ReachedOrLast(themesData, object());
  if (!theme) return;
  if (!theme->sprites.empty())
    for (const auto& picture : srs) picture->sprite = Random::Pick(theme->sprites);
  if (!theme->skins.empty())
    for (const auto& skeleton : skeletons) skeleton->Pose().SetSkin(Random::Pick(theme->skins));
}

}  // namespace MiniGames::Runner
