/*
 * Builds a sound by making its layers one after another, adding them into one mix and sending that
 * through the effects. A layer may be another clip, so MakeSound and MakeLayer call each other
 * down to sounds without clips. Ingredients walks the same tree and refuses a sound that contains
 * itself, so it has to run before MakeSound, as it does when the jobs are listed. The draws of a
 * sound come from one Chance, so their order decides the result.
 */
#include "make.h"

#include <cmath>

#include "finish.h"
#include "layers.h"
#include "notes.h"

namespace forge {
namespace {

const Sound& SoundIn(const Recipes& recipes, const Layer& layer, int& variant) {
  if (const Sound* sound = FindSound(recipes, layer.flavour, variant)) return *sound;
  throw RecipeError(layer.place + ": there is no sound \"" + layer.flavour + "\"");
}

Wave MakeLayer(const Recipes& recipes, const Layer& layer, Chance& chance) {
  Wave wave;
  if (layer.kind == "play") {
    wave = PlayPhrase(layer);
  } else if (layer.kind == "clip") {
    int variant = 0;
    const Sound& sound = SoundIn(recipes, layer, variant);
    // `shift` counts half tones: 12 gives a factor of 2.
    wave = Resampled(MakeSound(recipes, sound, variant), std::exp2(layer.shift / 12));
  } else {
    wave = layer.kind == "tone" ? Tone(layer, chance) : layer.kind == "struck" ? Struck(layer, chance)
           : layer.kind == "voice" ? Voice(layer, chance) : Noise(layer, chance);
    Filter(wave, layer);
    Shape(wave, layer);
  }
  // Whatever made the layer, it now peaks at 1 unless it is silent, so `level` means the same for
  // each kind.
  SetPeak(wave, 1);
  return wave;
}

void MixLayer(const Recipes& recipes, const Layer& layer, float detune, Chance& chance, Wave& mix) {
  for (int i = 0; i < layer.scatter; ++i) {
    Layer one = layer;
    const float turn = std::exp2((detune + layer.vary * chance.Next()) / 12);
    for (auto& point : one.pitch.points) point.value *= turn;
    // Noise has no pitch to detune, so its filters move by the same factor.
    if (layer.kind == "noise")
      for (Curve* place : {&one.below, &one.above})
        for (auto& point : place->points) point.value *= turn;
    float at = layer.at, level = layer.level;
    if (layer.scatter > 1) {
      // Each copy starts at random within its own slot: of 4 copies over 1 second, the third comes
      // between 0.5 and 0.75 seconds.
      at += layer.over * (static_cast<float>(i) + chance.Between(0, 1)) / static_cast<float>(layer.scatter);
      level *= chance.Between(0.4f, 1);
    }
    MixIn(mix, MakeLayer(recipes, one, chance), at, level);
  }
}

}  // namespace

Wave MakeSound(const Recipes& recipes, const Sound& sound, int variant) {
  // "bark" in variant 2 gives 1954 + 124 + 107 = 2185. A seed made of name and variant alone
  // brings the same clip each time.
  Chance chance(static_cast<std::uint64_t>(variant) * 977 + sound.name.size() * 31 + static_cast<unsigned char>(sound.name.back()));
  const float detune = variant > 1 ? 1.3f * chance.Next() : 0;
  Wave mix;
  for (const Layer& layer : sound.layers) MixLayer(recipes, layer, detune, chance, mix);
  if (mix.samples.empty()) throw RecipeError(sound.place + ": " + sound.name + " is silent");
  mix = WithEffects(mix, sound.effects, sound.place);
  if (!sound.loop) return TrimSilence(mix), mix;
  // A 2-second mix gives a loop of 1.7 seconds with 0.3 left behind it; below 1.2 seconds the
  // overlap is a quarter of the mix.
  const std::size_t overlap = std::min(mix.Frames() / 4, FramesIn(0.3f));
  return Loop(mix, 0, mix.Frames() - overlap);
}

const Sound* FindSound(const Recipes& recipes, const std::string& clip, int& variant) {
  variant = 0;
  if (const auto whole = recipes.sounds.find(clip); whole != recipes.sounds.end()) return &whole->second;
  const auto dash = clip.rfind("-0");
  if (dash == clip.npos) return nullptr;
  const auto family = recipes.sounds.find(clip.substr(0, dash));
  // Starts behind the dash: "02" reads as 2, while letters read as 0 and are refused below.
  variant = std::atoi(clip.c_str() + dash + 1);
  return family == recipes.sounds.end() || variant < 1 || variant > family->second.variants ? nullptr : &family->second;
}

std::string ClipName(const Sound& sound, int variant) {
  return variant ? sound.name + "-0" + std::to_string(variant) : sound.name;
}

std::string Ingredients(const Recipes& recipes, const Sound& sound, int depth) {
  if (depth > 9) throw RecipeError(sound.place + ": " + sound.name + " is made of itself");
  std::string all = sound.text;
  int variant = 0;
  for (const Layer& layer : sound.layers)
    if (layer.kind == "clip") all += Ingredients(recipes, SoundIn(recipes, layer, variant), depth + 1);
  return all;
}

}  // namespace forge
