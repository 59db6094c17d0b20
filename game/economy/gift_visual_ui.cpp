/*
 * Shows a reward's picture and amount, with a particle trail while it moves fast.
 */
#include "game/economy/gift_visual_ui.h"

REGISTER_COMPONENT(GiftVisualUI);

void GiftVisualUI::Show(const Asset<Sprite>& sprite, int amount) {
  if (image) image->sprite = sprite;
  if (rewardAmount) rewardAmount->Set(amount > 0 ? "x" + std::to_string(amount) : "");
}

void GiftVisualUI::OnFrame() {
  const Vec3 now = object().Position();
  // Compares distances per frame: a minTrailVelocity of 2 and a frame of 0.02 seconds need more
  // than 0.04.
  const bool isFast = glm::distance(std::exchange(previousPos_, now), now) > minTrailVelocity * Time::Delta();
  if (!trailParticles || trailParticles->IsPlaying() == isFast) return;
  if (isFast) trailParticles->Play();
  else trailParticles->Stop();
}
