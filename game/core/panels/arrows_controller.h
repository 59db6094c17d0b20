#pragma once
// ArrowsController: the arrows beside a sideways scroll view light up while there is more on their side, and a tap on
// one goes there.

#include "game/core/words.h"

class ArrowsController : public Component {
 public:
  static constexpr float SPEED = 2000;  // canvas units a second, at first
  Ref<engine::ScrollView> scrollRect;
  Vec2 bounds{0.01f, 0.99f};  // normalised places beyond which a side has no more
  Ref<Image> leftArrow, rightArrow;
  Asset<Sprite> offSprite, onSprite;
  FIELDS(scrollRect, bounds, leftArrow, rightArrow, offSprite, onSprite)
  void OnFrame() override;
  void OnPointerClick(PointerEvent& event) override;
};
