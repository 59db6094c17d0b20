#pragma once
// LevelBackground: the sky of a level: pictures stacked from the burrows up to the stars. Each glides with the camera by its own share, so
// that far things pass slowly. It also knows in which picture's place a platform of some height stands.

#include "game/minigames/jumper/level_params.h"

namespace Jumper {

// One picture of the sky and what lives in front of it.
class ParallaxLayer : public Component {
 public:
  // Pictures reach a little over their neighbours: else their soft edges show as lines.
  static constexpr float OVERLAP = 0.015f, STRETCH = 1.003f;

  struct AdditionalObject {
    TemplateName prefab;
    int amount = 0;
    bool spawnFullRow = false;  // also a column of them from bottom to top
    FIELDS(prefab, amount, spawnFullRow)
  };
  struct BackgroundParams {
    Asset<Sprite> sprite, leftSprite, rightSprite;  // the last two hang on the view's edges
    Environment environment = Environment::Dirt;
    float environmentExtendHeight = 0;
    float topOffset = 0, botOffset = 0;     // parts of the height that are cut off
    bool connectWithPreviousLayer = false;  // glides like the one below
    bool renderAbovePreviousLayer = false;
    int sortingOrderAddition = 0;
    float additionalLayerMultDiff = 0.1f;  // nearer things glide less
    float topPadding = 0, botPadding = 0;  // units without things
    bool renderAboveAll = false, randomizeSortingToBackAndFront = false;
    std::vector<AdditionalObject> objects;
    FIELDS(sprite, leftSprite, rightSprite, environment, environmentExtendHeight, topOffset, botOffset, connectWithPreviousLayer,
           renderAbovePreviousLayer, sortingOrderAddition, additionalLayerMultDiff, topPadding, botPadding, renderAboveAll,
           randomizeSortingToBackAndFront, objects)
  };
  struct View {
    float halfHeight, left, right;
  };

  void Initialize(const BackgroundParams& params, float scale);
  void Place(float y, float multiplier, const View& view);
  void SetSortingOrder(int order);
  void Dress(const View& view);  // the things in front
  void Follow(Vec3 camera);

  const BackgroundParams& Params() const { return params_; }
  float Multiplier() const { return multiplier_; }
  float Height() const { return height_ * (1 - params_.topOffset - params_.botOffset); }  // what is left of the picture
  int SortingOrder() const { return sortingOrder_; }
  // Heights of the camera at which the picture's upper edge is at the bottom and in the middle of the view.
  float TopPosition() const { return (y_ + Height() / 2 + halfView_) / (1 - multiplier_); }
  float PlatformTopPosition() const { return (y_ + Height() / 2) / (1 - multiplier_); }

 private:
  void Add(const Asset<Sprite>& sprite, Object& parent, Vec2 middle, int order);
  void AddObjects(const AdditionalObject& entry, const View& view, float from, float to);

  BackgroundParams params_;
  float scale_ = 1, height_ = 0, multiplier_ = 0, nearMultiplier_ = 0, y_ = 0, halfView_ = 5;
  int sortingOrder_ = 0;
  Ref<Object> near_;
};

class LevelBackground : public Component {
 public:
  float backgroundScale = 0.342f;
  bool spawnWithNoParallax = false, overrideGlobalParallaxParams = false;
  float parallaxMultiplier = 0, parallaxIncrement = 0;
  std::vector<ParallaxLayer::BackgroundParams> backgroundLayers;  // the lowest first
  FIELDS(backgroundScale, spawnWithNoParallax, overrideGlobalParallaxParams, parallaxMultiplier, parallaxIncrement, backgroundLayers)

  void SpawnParallaxLayers(float globalParallax, float globalParallaxIncrement, const ParallaxLayer::View& view);
  Environment GetPlatformEnvironment(float platformY) const;
  const std::vector<Ref<ParallaxLayer>>& Layers() const { return layers_; }
  void OnLateFrame() override;

 private:
  float MultiplierOf(std::size_t layer, float base, float increment) const;
  std::vector<Ref<ParallaxLayer>> layers_;
};

}  // namespace Jumper
