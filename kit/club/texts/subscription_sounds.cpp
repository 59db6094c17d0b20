/*
 * Plays a sound by looking it up in the "club" table and handing its clip to one speaker that all
 * sounds share.
 */
#include "kit/club/texts/subscription_sounds.h"

#include "kit/core/indicators.h"

namespace Quillon::Subscription::Assets {

// Sounds come from an object of their own, which outlives the screen that asked for them.
static engine::AudioSource& Speaker() {
  static engine::Ref<engine::AudioSource> speaker;
  // Created at the first sound, and again should the object ever be gone.
  if (!speaker) {
    engine::Object& object = engine::Object::Create("Club Sounds");
    object.KeepAcrossScenes();
    speaker = &object.Add<engine::AudioSource>();
  }
  return *speaker;
}

void SubscriptionSoundManager::PlaySound(SubscriptionSound sound) {
  using Indicators::IndicatorManager, Indicators::IndicatorType;
  if (!IndicatorManager::GetController(IndicatorType::Sounds).Value()) return;
  const engine::Table<SubscriptionSoundsList> list("club");
  if (!list) return;
  // The first entry for a sound decides, and one without a clip stays silent.
  const auto found = std::ranges::find(list->sounds, sound, &SoundSO::sound);
  if (found != list->sounds.end() && found->audioClip) Speaker().PlayOneShot(found->audioClip, found->volume);
}

}  // namespace Quillon::Subscription::Assets
