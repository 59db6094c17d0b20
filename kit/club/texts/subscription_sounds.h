#pragma once
// SubscriptionSoundManager: the club's three sounds. Silent while the player's Sounds switch is off.

#include <vector>

#include "engine/engine.h"

namespace Quillon::Subscription::Assets {

NAMED_ENUM(SubscriptionSound, ButtonClick = 0, Cheer = 1, Wrong = 2)

struct SoundSO {
  SubscriptionSound sound = SubscriptionSound::ButtonClick;
  engine::Asset<engine::AudioClip> audioClip;
  float volume = 0.5f;
  FIELDS(sound, audioClip, volume)
};
struct SubscriptionSoundsList {
  std::vector<SoundSO> sounds;
  FIELDS(sounds)
};

struct SubscriptionSoundManager {
  static void PlaySound(SubscriptionSound sound);
};

}  // namespace Quillon::Subscription::Assets
