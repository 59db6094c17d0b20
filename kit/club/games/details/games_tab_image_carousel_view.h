#pragma once
// GamesTabImageCarouselView: a game's screenshots as large as the screen allows, side by side on a strip. One stands in the middle, its
// neighbours look in from both sides, a little smaller; a swipe goes on by one. It shows the textures of the details page beneath it.

#include <memory>
#include <vector>

#include "kit/club/games/tile_pool.h"
#include "kit/club/ui/widgets/swipe_detector.h"

namespace Quillon::Subscription::UI {

class ImageCarouselChildView : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;
  engine::Ref<engine::RawImage> image;
  FIELDS(NEEDED(root), NEEDED(image))

  // As high as wished, unless it would get too wide.
  void Setup(std::shared_ptr<engine::Texture> texture, float preferredHeight, float maxWidth);
  void Dispose();
  float Width() const { return root->size.x; }
};

class GamesTabImageCarouselView : public engine::Component {
 public:
  using Textures = std::vector<std::shared_ptr<engine::Texture>>;

  engine::Ref<ImageCarouselChildView> childTemplate;
  engine::Ref<engine::Rectangle> dynamicContainer;  // as wide as a screenshot can get, with the padding
  engine::Ref<engine::Rectangle> contentHolder;     // the strip; its pivot and its children's anchors lie at its left end
  engine::Ref<SwipeDetector> swipeDetector;
  float focusedViewScale = 1, unfocusedViewScale = 0.8f, spacing = 40, horizontalPadding = 150, animTime = 0.5f;
  FIELDS(NEEDED(childTemplate), NEEDED(dynamicContainer), NEEDED(contentHolder), NEEDED(swipeDetector), focusedViewScale,
         unfocusedViewScale, spacing, horizontalPadding, animTime)

  void Setup(const Textures& screenshots, int initialIndex);
  void Dispose();
  void Close() { object().SetActive(false); }  // for its button
  void TryScrollTo(int newIndex);
  int FocusedViewID() const { return focusedViewID; }

  void OnCreated() override;
  void OnDisabled() override { Dispose(); }

 private:
  void OnSwiped(SwipeDirection direction);
  void TryCancelScrollToAnimation();
  void ScaleView(int index, float focus);  // 0..1: how much it stands in the middle

  TilePool<ImageCarouselChildView> views;
  int focusedViewID = 0, scrollToPosAnimID = 0;
};

}  // namespace Quillon::Subscription::UI
