#pragma once
// How the road looks, by where it lies: in the park or at the beach. Lists of themes begin with the farthest; the first one that has
// been reached counts.

#include "engine/physics2d/physics2d.h"
#include "game/core/words.h"

namespace MiniGames::Runner {

struct Theme {
  std::vector<Asset<Sprite>> sprites;  // one of them is shown
  std::vector<std::string> skins;      // the same for what is a skeleton
  float distance = 0;
  FIELDS(sprites, skins, distance)
};

namespace Themes {
struct GroundTheme : Theme {
  Asset<Sprite> transitionSprite;  // of the first tile: here the other theme ends
  std::string themeName;
  MORE_FIELDS(Theme, transitionSprite, themeName)
};
}  // namespace Themes

struct ObstacleTheme : Theme {
  std::vector<Ref<Object>> mainObject;  // one of them is shown
  bool playSplash = false;
  MORE_FIELDS(Theme, mainObject, playSplash)
};

// A tile of the road. All tiles share the theme that was reached last.
class Ground : public Component {
 public:
  std::vector<Themes::GroundTheme> themesData;
  Vec3 offset{0, 0, 0};  // from where the tile before it ends
  FIELDS(themesData, offset)
  void OnFirstRun() override;

 private:
  static inline std::string currentTheme_;  // its name; forgotten with the scene
  static inline bool hasTheme_ = false, transitionSpriteSet_ = false;
  friend struct ThemesReset;
};

// A hole in the road: water, or a dog has been digging.
class GroundObstacle : public Component {
 public:
  std::vector<ObstacleTheme> themesData;
  Vec3 offset{0, 0, 0};
  FIELDS(themesData, offset)
  void OnFirstRun() override;
  void OnTriggerEnter2D(engine::Collider2D& other) override;

 private:
  bool playSplash_ = false;
};

// What stands on the road or hangs above it.
class Obstacle : public Component {
 public:
  std::vector<Theme> themesData;
  std::vector<Ref<SpriteRenderer>> srs;
  std::vector<Ref<engine::WorldSkeleton>> skeletons;
  FIELDS(themesData, srs, skeletons)
  void OnFirstRun() override;
};

}  // namespace MiniGames::Runner
