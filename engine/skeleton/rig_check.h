#pragma once
// What --check-content finds wrong with rigs: files that can't be read, sounds that no animation can play,
// and animations that a floor above asks for and no rig has. Floors say what they ask for here:
//
//   ASK_FOR_ANIMATIONS([] { return AnimationWishes{{"dog", "adult00walk1"}, ...}; });

#include <string>
#include <vector>

#include "engine/scene/registry.h"  // ENGINE_JOIN

namespace engine {

struct AnimationWish {
  std::string rig, animation;
  auto operator<=>(const AnimationWish&) const = default;
};
using AnimationWishes = std::vector<AnimationWish>;
bool AskForAnimations(AnimationWishes (*wishes)());
#define ASK_FOR_ANIMATIONS(...) [[maybe_unused]] static const bool ENGINE_JOIN(asks_, __COUNTER__) = ::engine::AskForAnimations(__VA_ARGS__)

// Those among them that don't exist.
AnimationWishes MissingAnimations(const AnimationWishes& wishes);

}  // namespace engine
