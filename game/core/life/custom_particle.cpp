/*
 * Draws size, turn, lifetime and picture at random once, grows from nothing, and after the
 * lifetime fades out and destroys its object.
 */
#include "game/core/life/custom_particle.h"

REGISTER_COMPONENT(CustomParticle);

void CustomParticle::OnFirstRun() {
  turn_ = Random::Range(rotationIntensityRange.x, rotationIntensityRange.y) * (Random::Range(0, 2) ? 1.0f : -1.0f);
  const float size = Random::Range(sizeRange.x, sizeRange.y), lifetime = Random::Range(lifetimeRange.x, lifetimeRange.y);
  if (img && !sprites.empty()) img->sprite = Random::Pick(sprites);
  object().SetLocalScale({0, 0, 0});
  Tweens::Scale(object(), Vec3(size), scaleInTime);
  // The lifetime includes the growing: with 1 second and a scaleInTime of 0.2 it stands at full
  // size for 0.8, then fades for 0.3 more.
  Tweens::Call(*this, lifetime, [this] { End(); });
}

void CustomParticle::OnFrame() { object().SetLocalEuler(object().LocalEuler() + Vec3(0, 0, turn_ * Time::Delta())); }

void CustomParticle::End() {
  Tweens::Alpha(imgRect ? *imgRect : object(), 0, fadeOutDuration).OnComplete([self = Ref<Object>(object())] {
    if (self) self->Destroy();
  });
}
