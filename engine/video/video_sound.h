#pragma once
// VideoSound: hands the sound card a film's sound, piece by piece. Without a card it does nothing.

#include <cstdint>
#include <vector>

namespace engine {

class VideoSound {
 public:
  VideoSound();
  ~VideoSound();
  VideoSound(const VideoSound&) = delete;
  void Add(const std::vector<std::int16_t>& stereo);
  void Set(bool playing, bool mute);

 private:
  void TakeBack();
  unsigned source_ = 0;
  std::vector<unsigned> free_;
};

}  // namespace engine
