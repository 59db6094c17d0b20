#pragma once
// FrameTimes: what the frames cost, for the closing line of a headless run.

#include <vector>

namespace engine {

class FrameTimes {
 public:
  void Begin();
  void End();
  void Print() const;  // "600 frames, mean 0.42 ms, 99% 0.90 ms, first picture 310 ms, peak 96 MB"

 private:
  double began_ = 0, firstPicture_ = 0;
  std::vector<float> milliseconds_;  // processor time of all threads
};

}  // namespace engine
