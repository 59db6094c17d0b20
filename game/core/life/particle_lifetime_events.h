#pragma once
// ParticleLifetimeEvents: tells when each particle of an effect begins and when its time is over, so that a sound or a counter can
// go with it.
// For single ones: with a sound for each, a shower would rattle.

#include "game/core/words.h"

class ParticleLifetimeEvents : public Component {
 public:
  Ref<engine::Particles> particleSystemUsed;  // none: the effect on the same object
  Signal<const engine::Particle&> particleWasBorn;
  Signal<> particleDied;
  FIELDS(particleSystemUsed, particleDied)

  void OnLateFrame() override;
  void SubscribeToDieEvent(Tracked& owner, std::function<void()> action);  // instead of every other listener
  void RemoveDieEvents() { particleDied.Clear(); }

 private:
  float shortestTimeAlive_ = kInfinity;  // on the last frame
  std::vector<float> aliveParticlesRemainingTime_;
};
