#pragma once
// --film: a strip of pictures from one animation, drawn as the game draws, so that motions can be judged by
// eye.

#include <filesystem>
#include <string>

#include "engine/base/options.h"

namespace engine {

struct FilmWish {
  std::string rig, animations;    // "adult00walk1", or several at once: "adult00walk1+02emotionLaugh"
  std::string skin;               // "" = the first one that fits the animation's age
  std::filesystem::path picture;  // PNG
};
// The program's exit code: 0 when the picture has been saved.
int MakeFilm(const ProgramOptions& options, const FilmWish& wish);

}  // namespace engine
