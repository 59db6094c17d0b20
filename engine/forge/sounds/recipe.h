#pragma once
// Recipes: sounds as people write them, in content/sounds/*.sounds; README.md there explains the words.

#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace forge {

// What is wrong, with file and line: the build shows it as it stands.
struct RecipeError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A value that moves while a sound lasts. "440 880@30 660": from 440 to 880 after 30 % of the time, 660 at the end.
struct Curve {
  struct Point {
    float part, value;
  };
  std::vector<Point> points;
  float At(float part) const;
  explicit operator bool() const { return !points.empty(); }
};

// One thing that sounds: "tone soft for .1 pitch C5 G5".
struct Layer {
  std::string kind, flavour;  // tone soft, struck wood, noise, voice, play music-box, clip NAME
  std::string place;          // file:line
  float at = 0, length = 0.2f, level = 1;
  Curve pitch, loud, below, above;
  float wobble = 0, wobbleRate = 6;    // semitones, times a second
  float tremble = 0, trembleRate = 6;  // part of the loudness
  int scatter = 1;
  float over = 0, vary = 0;  // seconds, semitones
  // voice
  std::vector<std::pair<float, std::string>> says;  // vowels and when
  float throat = 1, breath = 0.1f, growl = 0, growlRate = 0;
  // play, clip
  float speed = 8, shift = 0;
  std::vector<std::string> notes;
};

struct Sound {
  std::string name, place, text;  // text: what is hashed
  int variants = 0;               // 0: one clip of that very name
  bool loop = false;
  float level = 0;  // dB beside the common loudness
  std::vector<std::string> effects;
  std::vector<Layer> layers;
};

// One instrument of a tune, and what it plays in each section.
struct Part {
  std::string name, instrument;
  int level = 90, side = 0;  // 0..127; -100 left, 100 right
  int octave = 0;
  float room = 0.4f;    // how much of it the room echoes
  float hold = 0.95f;   // how long notes last, of their written length
  float below = 20000;  // Hz: takes the edge off a bright instrument
  std::map<std::string, std::vector<std::string>> sections;
};
struct Tune {
  std::string name, place, text;
  float tempo = 110;      // beats a minute
  int bar = 8, beat = 2;  // steps in a bar, in a beat
  float swing = 0;        // 0..1: how late every second step comes
  float level = 0;
  bool loop = true;
  std::vector<std::string> form;
  std::map<std::string, std::vector<std::string>> chords;  // each as long as the others
  std::vector<Part> parts;
};

struct Recipes {
  std::map<std::string, Sound> sounds;  // by name, without variant numbers
  std::map<std::string, Tune> tunes;
};
Recipes ReadRecipes(const std::filesystem::path& folder);

}  // namespace forge
