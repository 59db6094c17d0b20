#pragma once
// GiftVisualUI: a present that flies across the interface, with its amount on it. It leaves a trail while it is fast.

#include "game/core/words.h"

class GiftVisualUI : public Component {
 public:
  Ref<Image> image;
  Ref<Object> visualTransform;
  float minTrailVelocity = 200;  // pixels a second
  Ref<engine::InterfaceParticles> trailParticles;
  Ref<Text> rewardAmount;
  FIELDS(image, visualTransform, minTrailVelocity, trailParticles, rewardAmount)

  void OnCreated() override { previousPos_ = object().Position(); }
  void OnFrame() override;
  void Initialize(const Asset<Sprite>& sprite, float scale);
  void ShowRewardAmount(float amount, char prefix);

 private:
  Vec3 previousPos_{0, 0, 0};
};
