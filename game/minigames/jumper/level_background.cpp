/*
 * Builds a layered background from bottom to top and slides it with the camera. A layer's
 * multiplier is the share of the camera's way it goes along: at 0 it stands still in the world,
 * near 1 it almost hangs still on the screen. One layer must be finished before the next, whose
 * place, multiplier and sorting order can depend on it. Within a layer, Place and SetSortingOrder
 * come before Dress, which uses their results. From then on OnLateFrame only moves, shows and
 * hides what was built.
 */
#include "game/minigames/jumper/level_background.h"

#include "game/minigames/jumper/background_objects.h"

namespace Jumper {

REGISTER_COMPONENT(LevelBackground).Priority(10);  // after the camera has moved

// --- a picture ------------------------------------------------------------------------------------

void ParallaxLayer::Initialize(const BackgroundParams& params, float scale) {
  params_ = params;
  params_.topOffset = Clamp01(params.topOffset), params_.botOffset = Clamp01(params.botOffset);
  scale_ = scale;
  height_ = params.sprite ? params.sprite->size.y / engine::kPixelsPerUnit * scale : 0;
}

// Needs the layer's main picture, whose size and pivot serve for the side pictures too; Place and
// Dress check for it first.
void ParallaxLayer::Add(const Asset<Sprite>& sprite, Object& parent, Vec2 middle, int order) {
  if (!sprite) return;
  const Sprite& picture = *params_.sprite;  // all pictures of a place are drawn on the same sheet
  Object& shown = Object::Create(sprite.Name(), &parent);
  // Puts the picture's middle, not its pivot, on the wanted spot: a pivot on the lower edge gives
  // minus half the height.
  const Vec2 origin = (picture.pivot - Vec2(0.5f)) * picture.size / engine::kPixelsPerUnit * scale_;
  shown.SetLocalPosition({middle + origin, 0});
  shown.SetLocalScale({scale_, scale_ * STRETCH, 1});
  auto& renderer = shown.Add<SpriteRenderer>();
  renderer.sprite = sprite;
  renderer.SetSorting("Background", order);
}

void ParallaxLayer::Place(float y, float multiplier, const View& view) {
  y_ = y, multiplier_ = multiplier, halfView_ = view.halfHeight;
  nearMultiplier_ = multiplier - params_.additionalLayerMultDiff;
  if (!params_.sprite) return;
  // A wide view shows more than one picture; left and right they fit together.
  const float width = params_.sprite->size.x / engine::kPixelsPerUnit * scale_ - OVERLAP,
              up = (params_.topOffset - params_.botOffset) * height_ / 2;
  // Offsets of 0.1 at the top and 0.3 at the bottom shift a picture 10 high down by 1.
  for (const float side : {-1.0f, 0.0f, 1.0f}) Add(params_.sprite, object(), {side * width, up}, 0);
}

void ParallaxLayer::SetSortingOrder(int order) {
  sortingOrder_ = order;
  for (SpriteRenderer* one : object().GetAllInChildren<SpriteRenderer>()) one->order = order;
}

void ParallaxLayer::Dress(const View& view) {
  // A sibling, not a child, because it moves by its own multiplier and stays shown for longer than
  // the picture.
  near_ = Object::Create(Name() + " Additional Layer", object().Parent());
  const int order = params_.renderAboveAll ? 0 : sortingOrder_ + 1;
  // The camera is level with the layer at y_ / (1 - multiplier_); this is the same spot as near_
  // sees it. With y_ 10, multiplier 0.5 and near multiplier 0.3, the camera is at 20 and near_ at
  // 6, so the middle is 14.
  const float slower = 1 - nearMultiplier_, middle = y_ / (1 - multiplier_) * slower;
  if (params_.sprite) {
    const float half = params_.sprite->size.x / engine::kPixelsPerUnit * scale_ / 2;
    Add(params_.leftSprite, *near_, {view.left + half, middle}, order);
    Add(params_.rightSprite, *near_, {view.right - half, middle}, order);
  }
  const float reach = Height() / 2 + view.halfHeight;
  // Things fill the stretch that the view sweeps while the picture is in sight. In the same
  // example, with a height of 20 and half a view of 5, the camera goes from -10 to 50, which gives
  // -2 to 30 before padding.
  const float top = slower * (y_ + reach) / (1 - multiplier_) - view.halfHeight - params_.topPadding;
  const float bottom = slower * (y_ - reach) / (1 - multiplier_) + view.halfHeight + params_.botPadding;
  for (const AdditionalObject& entry : params_.objects) AddObjects(entry, view, bottom, top);
  for (auto* one : near_->GetAllInChildren<engine::Renderer>(true)) {
    const int side = params_.randomizeSortingToBackAndFront && Random::Range(0, 2) == 0 ? sortingOrder_ - 1 : order;
    one->SetSorting("Background", side);
  }
}

void ParallaxLayer::AddObjects(const AdditionalObject& entry, const View& view, float from, float to) {
  const auto make = [&](Vec2 at) -> Object* {
    const Vec3 place(at, 0);
    return engine::Templates::Make(entry.prefab, near_.get(), &place);
  };
  if (entry.spawnFullRow) {
    for (float y = from; y < to;) {
      Object* made = make({0, y});
      const auto* thing = made ? made->GetInChildren<BackgroundObject>() : nullptr;
      const float height = thing ? thing->Size().y : 0;
      // Without a height, y would never reach the end. From 0 to 10, things 4 high are made at 0,
      // 4 and 8.
      if (height <= 0.1f) return engine::Log::Error("a column needs things with a height", entry.prefab);
      y += height;
    }
  }
  for (int i = 0; i < entry.amount; ++i) {
    Object* made = make({Random::Range(view.left, view.right), Random::Range(from, to)});
    if (auto* field = made ? made->Get<ParticleBackgroundObject>() : nullptr)
      return field->Initialize(view.left, view.right, to, from, entry.amount);  // one for all
  }
}

// What is out of sight costs nothing.
void ParallaxLayer::Follow(Vec3 camera) {
  const float y = y_ + camera.y * multiplier_, away = std::abs(y - camera.y);
  object().SetLocalPosition({camera.x * multiplier_, y, 0});
  object().SetActive(away < height_ / 2 + halfView_ + 1);
  near_->SetLocalPosition({camera.x * nearMultiplier_, camera.y * nearMultiplier_, 0});
  near_->SetActive(away < height_ + halfView_);
}

// --- all of them ----------------------------------------------------------------------------------

void LevelBackground::SpawnParallaxLayers(float globalParallax, float globalParallaxIncrement, const ParallaxLayer::View& view) {
  const float global = spawnWithNoParallax ? 0 : overrideGlobalParallaxParams ? parallaxMultiplier : globalParallax;
  const float wanted = spawnWithNoParallax ? 0 : overrideGlobalParallaxParams ? parallaxIncrement : globalParallaxIncrement;
  // Capped so that the top layer stays below 1: from 0.4 with 6 layers the step is at most 0.1,
  // and the last layer gets 0.9.
  const float increment = std::min(wanted, (1 - global) / static_cast<float>(backgroundLayers.size()));
  float stacked = 0;  // as if nothing moved
  for (std::size_t i = 0; i < backgroundLayers.size(); ++i) {
    auto& layer = Object::Create(Format("Background Layer: [{0}]", i), &object()).Add<ParallaxLayer>();
    layer.Initialize(backgroundLayers[i], backgroundScale);
    const float multiplier = MultiplierOf(i, global, increment), half = layer.Height() / 2;
    float y = 0;
    if (i > 0) {  // its lower edge comes into view when the one below leaves it
      const float leaves = layers_.back()->TopPosition();
      y = stacked + half;
      // With leaves 20, multiplier 0.5, half 10 and half a view of 5, y becomes 15. When the
      // camera is at 20 the layer's middle is then at 25 and its lower edge at 15, just the lower
      // edge of the view.
      y -= view.halfHeight + multiplier * leaves + y - half - leaves;
    }
    stacked += i > 0 ? 2 * half : half;
    layer.Place(y, multiplier, view);
    const bool above = i > 0 && backgroundLayers[i].renderAbovePreviousLayer;
    // Steps of two (-1, -3, -5) leave a free number above each picture for the things that Dress
    // puts in front of it.
    layer.SetSortingOrder(above ? layers_.back()->SortingOrder() + 1
                                : backgroundLayers[i].sortingOrderAddition - 2 * static_cast<int>(i) - 1);
    layer.Dress(view);
    layers_.emplace_back(layer);
  }
  // Puts the layers in place at once instead of at the next late frame.
  OnLateFrame();
}

float LevelBackground::MultiplierOf(std::size_t layer, float base, float increment) const {
  // Connected layers share a multiplier, so no gap opens between them as the camera moves.
  if (layer > 0 && backgroundLayers[layer].connectWithPreviousLayer) return layers_.back()->Multiplier();
  const float multiplier = base + static_cast<float>(layer) * increment;
  if (multiplier < 1) return multiplier;
  engine::Log::Error("Parallax multiplier cannot be >= 1, as the layer will 'run away' from the camera. Resetting to 0.999 ...", Name());
  return 0.999f;
}

Environment LevelBackground::GetPlatformEnvironment(float platformY) const {
  // Goes from the lowest layer up, so the first whose top is high enough wins; above them all it
  // is Dirt.
  for (const auto& layer : layers_)
    if (platformY <= layer->PlatformTopPosition() + layer->Params().environmentExtendHeight) return layer->Params().environment;
  return Environment::Dirt;
}

void LevelBackground::OnLateFrame() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  for (const auto& layer : layers_) layer->Follow(camera->object().Position());
}

}  // namespace Jumper
