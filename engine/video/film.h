#pragma once
// Film: a film's file, taken apart into pictures and pieces of sound. Reading takes time, so it belongs on a worker; one at a time may use it.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Film {
 public:
  static constexpr int kRate = 48000;  // of the sound, which is always in stereo

  struct Part {                         // one of both
    double at = 0;                      // seconds from the film's start
    std::vector<std::uint8_t> picture;  // as textures take it
    std::vector<std::int16_t> sound;
    bool IsPicture() const { return !picture.empty(); }
  };

  explicit Film(const std::string& file);  // throws std::runtime_error when it can't be played
  ~Film();
  int Width() const;
  int Height() const;
  double Length() const;  // seconds
  bool Next(Part& part);  // false at the end; reuses the part's memory
  void Rewind();

 private:
  struct Reader;
  std::unique_ptr<Reader> reader_;
};

}  // namespace engine
