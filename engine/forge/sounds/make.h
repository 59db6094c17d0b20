#pragma once
// From a recipe to its clips.

#include "recipe.h"
#include "wave.h"

namespace forge {

// Variant 0 is the only one of its sound; others differ a little, as no dog barks the same twice.
Wave MakeSound(const Recipes& recipes, const Sound& sound, int variant);
// A sound by its clip's name: "bark-02" is the second variant of "bark".
const Sound* FindSound(const Recipes& recipes, const std::string& clip, int& variant);
std::string ClipName(const Sound& sound, int variant);
// All that a sound is made of: its own recipe and those of the clips in it.
std::string Ingredients(const Recipes& recipes, const Sound& sound, int depth = 0);

}  // namespace forge
