#pragma once
// What lies behind the road: a sky as large as the window, and layers of land that pass the slower the farther they are. Park and beach
// have such a scenery each; on the way from one to the other they melt.

#include "game/core/words.h"

namespace MiniGames::Runner {

// The stand of the camera keeps the dog at the same place of the picture, in every shape of window. Behind the finish it stays,
// and only comes down with a last leap.
namespace Animations {
class ObjectFollower : public Component {
 public:
  Ref<Object> objectToFollow;
  bool xAxis = true, yAxis = false;
  float viewportOffsetX = 0;  // in widths of the window, to the left
  float freeHeight = 0;       // who rises above it takes the camera up, and it sees more: road and jumper stay in the picture; 0: nobody
  FIELDS(objectToFollow, xAxis, yAxis, viewportOffsetX, freeHeight)
  void OnFirstRun() override;
  void OnFrame() override;
  void Follow();

 private:
  float restY_ = 0, restSize_ = 0;
};
}  // namespace Animations

// A layer: the farther it is, the more it moves along with the camera.
class ScrollingBackground : public Component {
 public:
  float movementSpeed = 0;  // 0: passes like the road; 1: stands still in the picture
  FIELDS(movementSpeed)
  void OnLateFrame() override;

 private:
  float startX_ = 0, cameraStartX_ = 0;
  bool isPlaced_ = false;  // when it is first seen
};

// Lays the pictures of a layer side by side, as far as one sees: one of each list, then the next of each.
class BackgroundController : public Component {
 public:
  std::vector<TemplateName> preLoops, loops, postLoops;  // after the last the first comes again
  float currentX = 0, backgroundHeight = 0;
  FIELDS(preLoops, loops, postLoops, currentX, backgroundHeight)
  void OnLateFrame() override;
  void LayNext();

 private:
  std::vector<Ref<Object>> backgroundObjects_;  // all that were ever laid; those left behind are gone
};

// The sky.
class Background : public Component {
 public:
  Asset<Sprite> gameSprite, gameOverSprite;
  FIELDS(gameSprite, gameOverSprite)
  void OnLateFrame() override;
  void SetGameBg() { Get<SpriteRenderer>()->sprite = gameSprite; }
  void SetGameOverBg() { Get<SpriteRenderer>()->sprite = gameOverSprite; }
};

// Which scenery shows, by distance.
class ThemedScenery : public Component {
 public:
  struct Part {
    Ref<engine::PictureGroup> scenery;
    float distance = 0;
    FIELDS(scenery, distance)
  };
  std::vector<Part> parts;  // the farthest first
  float transitionDuration = 2;
  FIELDS(parts, transitionDuration)
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  engine::PictureGroup* Reached() const;
  Ref<engine::PictureGroup> current_;
};

}  // namespace MiniGames::Runner
