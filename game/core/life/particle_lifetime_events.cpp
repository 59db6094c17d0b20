/*
 * Finds newborn particles by comparing ages from frame to frame, and counts down a remaining time
 * of its own for each to tell when it ends. Within a frame the ends are told before the births.
 */
#include "game/core/life/particle_lifetime_events.h"

REGISTER_COMPONENT(ParticleLifetimeEvents);

void ParticleLifetimeEvents::OnLateFrame() {
  for (float& left : aliveParticlesRemainingTime_) left -= Time::Delta();
  const auto dead = std::erase_if(aliveParticlesRemainingTime_, [](float left) { return left <= 0; });
  // The list is already rid of them when the listeners are called.
  for (std::size_t i = 0; i < dead; ++i) particleDied();

  if (!particleSystemUsed) particleSystemUsed = Get<engine::Particles>();
  if (!particleSystemUsed) return;
  // Whoever is younger than last frame's youngest has become since was not there then.
  const float known = shortestTimeAlive_ + Time::Delta() - 1e-4f;
  // With no particle alive this stays infinite, so whatever lives on the next frame counts as
  // newborn.
  shortestTimeAlive_ = kInfinity;
  const std::vector<engine::Particle> particles = particleSystemUsed->Live();  // listeners may stop or clear the effect
  for (const engine::Particle& one : particles) {
    const float alive = one.lifetime - one.remaining;
    shortestTimeAlive_ = std::min(shortestTimeAlive_, alive);
    // If the youngest was 0.5 seconds old and the frame took 0.02, known is 0.5199: an age of 0.52
    // is an old one, 0.01 a new one.
    if (alive >= known) continue;
    aliveParticlesRemainingTime_.push_back(one.remaining);
    particleWasBorn(one);
  }
}

void ParticleLifetimeEvents::SubscribeToDieEvent(Tracked& owner, std::function<void()> action) {
  particleDied.Clear();
  particleDied.Add(owner, std::move(action));
}
