#pragma once
// FilmWriter: a film's file, out of pictures and a sound.

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/png.h"

namespace club {

struct FilmSound {
  int rate = 0;
  std::vector<float> stereo;                       // left and right in turn
  static FilmSound Read(const std::string& file);  // throws std::runtime_error
};

class FilmWriter {
 public:
  // Throws std::runtime_error, like the others, when it can't be written.
  FilmWriter(const std::string& file, int width, int height, int picturesPerSecond, const FilmSound& sound);
  ~FilmWriter();
  void Add(const engine::Pixels& picture);
  void Finish();

 private:
  struct Writer;
  std::unique_ptr<Writer> writer_;
};

}  // namespace club
