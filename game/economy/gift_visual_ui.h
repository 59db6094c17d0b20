#pragma once
// GiftVisualUI: a present that flies across the interface, with its amount below it. It leaves a trail while it is fast.

#include "game/core/words.h"

class GiftVisualUI : public Component {
 public:
  Ref<Image> image;
  float minTrailVelocity = 200;  // pixels a second
  Ref<engine::InterfaceParticles> trailParticles;
  Ref<Text> rewardAmount;
  FIELDS(image, minTrailVelocity, trailParticles, rewardAmount)

  void OnEnabled() override { previousPos_ = object().Position(); }
  void OnFrame() override;
  void Show(const Asset<Sprite>& sprite, int amount);  // 0: there is only one

 private:
  Vec3 previousPos_{0, 0, 0};
};
