#pragma once
// Wave: sound as numbers between -1 and 1, 44100 frames a second, one channel or two (interleaved).

#include <cstdint>
#include <vector>

namespace forge {

inline constexpr int kRate = 44100;
inline constexpr float kTurn = 6.2831853f;  // one round, in radians

struct Wave {
  int channels = 1;
  std::vector<float> samples;
  std::size_t Frames() const { return samples.size() / static_cast<std::size_t>(channels); }
  float Seconds() const { return static_cast<float>(Frames()) / kRate; }
};

inline std::size_t FramesIn(float seconds) { return static_cast<std::size_t>(seconds * kRate); }
float Peak(const Wave& wave);
// Puts `what` into a mono mix; the mix grows as needed.
void MixIn(Wave& mix, const Wave& what, float at, float level);
Wave ToMono(const Wave& wave);
// Plays faster and higher, or slower and lower.
Wave Resampled(const Wave& wave, float speed);
// The part from `start` on, `length` frames long, such that it can be repeated without a gap: what comes after its
// end is blended into its beginning.
Wave Loop(const Wave& wave, std::size_t start, std::size_t length);

// Random numbers that are the same on every machine: a sound is the same each time it is made.
class Chance {
 public:
  explicit Chance(std::uint64_t seed) : state_(seed * 0x9e3779b97f4a7c15ull + 1) {}
  float Next() {  // -1..1
    state_ ^= state_ << 13, state_ ^= state_ >> 7, state_ ^= state_ << 17;
    return static_cast<float>(static_cast<std::int64_t>(state_)) / 9.223372e18f;
  }
  float Between(float low, float high) { return low + (high - low) * (Next() + 1) / 2; }

 private:
  std::uint64_t state_;
};

}  // namespace forge
