/*
 * Ties particles to a skeleton in two ways: one component looks at a track's current entry every
 * frame and starts or stops the effect, the other plays it whenever a named event arrives.
 */
#include "game/core/life/effect_while_animated.h"

REGISTER_COMPONENT(EffectWhileAnimated).Check([](auto& effect, auto& context) {
  if (!effect.skeleton) return;
  for (const std::string& name : effect.animations) engine::CheckAnimation(*effect.skeleton, name, context);
});
REGISTER_COMPONENT(EffectOnEvent);

void EffectWhileAnimated::OnFrame() {
  auto* particles = Get<engine::ParticleEffect>();
  engine::SkeletonPlayer* player = skeleton.Player();
  if (!particles || !player) return;
  const engine::Entry now = player->State().Current(track);
  // The names are searched only when the entry changes; until then belongs_ holds the answer.
  const bool isOther = now != latest_;
  if (isOther) {
    latest_ = now;
    belongs_ = now && std::find(animations.begin(), animations.end(), now->name) != animations.end();
  }
  // belongs_ is true only for an entry that exists, so now can be followed here. A looping entry
  // plays for as long as it is current, another until it is complete.
  const bool plays = belongs_ && (now->loop || !now->IsComplete());
  if (plays && isOther) particles->Play();
  else if (!plays && particles->IsPlaying()) particles->Stop();
}

void EffectOnEvent::OnFirstRun() {
  if (engine::SkeletonPlayer* player = skeleton.Player())
    player->State().onEvent.Add(*this, [this](auto&, const engine::SkeletonEvent& now) {
      if (auto* particles = Get<engine::ParticleEffect>(); particles && now.name == event) particles->Play();
    });
}
