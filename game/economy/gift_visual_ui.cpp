#include "game/economy/gift_visual_ui.h"

REGISTER_COMPONENT(GiftVisualUI);

void GiftVisualUI::Initialize(const Asset<Sprite>& sprite, float scale) {
  if (image) {
    image->sprite = sprite;
    image->SetNativeSize();
  }
  if (visualTransform) visualTransform->SetLocalScale(Vec3(scale));
}

void GiftVisualUI::ShowRewardAmount(float amount, char prefix) {
  if (!rewardAmount) return engine::Log::Error("RewardAmountText is not set!");
  rewardAmount->Set(std::string(1, prefix) + Format("{0}", amount));
}

void GiftVisualUI::OnFrame() {
  const Vec3 now = object().Position();
  const bool isFast = glm::distance(std::exchange(previousPos_, now), now) > minTrailVelocity * Time::Delta();
  if (!trailParticles || trailParticles->IsPlaying() == isFast) return;
  if (isFast) trailParticles->Play();
  else trailParticles->Stop();
}
