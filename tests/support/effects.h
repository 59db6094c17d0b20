#pragma once
// Effects that belong to an animation: they end with it, also when a pet is carried off half-way.

#include <gtest/gtest.h>

#include "game/core/life/effect_while_animated.h"

inline void ExpectNoEffectGoesOn() {
  for (const auto* effect : engine::Scenes::Active().GetAll<EffectWhileAnimated>())
    EXPECT_FALSE(effect->Get<engine::ParticleEffect>()->IsPlaying()) << effect->Name() << " of " << effect->object().Parent()->Name();
}
