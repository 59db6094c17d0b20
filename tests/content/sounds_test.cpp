/*
 * Measures each clip in the content's sounds folder and holds it to common limits. AllClips
 * decodes them into memory, Loudness and Height turn each wave into one number, and the test
 * compares these and the highest peak. A clip with two channels counts as music, which has its own
 * range of loudness.
 */
#include <ebur128.h>
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <vector>

namespace {

struct Clip {
  std::string name;
  SF_INFO info{};
  std::vector<float> wave;
  bool IsMusic() const { return info.channels == 2; }
};

std::vector<Clip> AllClips() {
  std::vector<Clip> clips;
  for (auto& entry : std::filesystem::directory_iterator(PETS_CONTENT "/sounds")) {
    Clip& clip = clips.emplace_back();
    clip.name = entry.path().stem();
    SNDFILE* file = sf_open(entry.path().c_str(), SFM_READ, &clip.info);
    clip.wave.resize(static_cast<std::size_t>(clip.info.frames * clip.info.channels));
    sf_readf_float(file, clip.wave.data(), clip.info.frames);
    sf_close(file);
  }
  return clips;
}

// In LUFS: music as a whole, short sounds by their loudest 0.4 seconds.
double Loudness(Clip clip) {
  const auto rate = static_cast<unsigned>(clip.info.samplerate), channels = static_cast<unsigned>(clip.info.channels);
  ebur128_state* meter = ebur128_init(channels, rate, EBUR128_MODE_I | EBUR128_MODE_M);
  // Counts a mono clip as played by both speakers, so that it compares fairly with stereo music.
  if (channels == 1) ebur128_set_channel(meter, 0, EBUR128_DUAL_MONO);
  double loudest = -HUGE_VAL;
  // Half a second of silence is added to this copy, so that even a clip shorter than the meter's
  // window of 0.4 seconds fills it.
  clip.wave.resize(clip.wave.size() + rate * channels / 2);
  // Steps of 20 milliseconds, 960 frames at 48000 Hz, let the window slide finely enough to find
  // the loudest place.
  for (std::size_t at = 0, piece = rate / 50; at + piece <= clip.wave.size() / channels; at += piece) {
    ebur128_add_frames_float(meter, clip.wave.data() + at * channels, piece);
    double now = -HUGE_VAL;
    if (!clip.IsMusic()) ebur128_loudness_momentary(meter, &now);
    loudest = std::max(loudest, now);
  }
  if (clip.IsMusic()) ebur128_loudness_global(meter, &loudest);
  ebur128_destroy(&meter);
  return loudest;
}

// Where the middle of its sound lies: a pure tone of that frequency changes as fast from sample to sample.
double Height(const Clip& clip) {
  const auto channels = static_cast<std::size_t>(clip.info.channels);
  // The tiny start keeps a silent clip from dividing by zero; its height is then 0.
  double steps = 0, all = 1e-9;
  for (std::size_t i = channels; i < clip.wave.size(); ++i) {
    // Going back by the number of channels compares a sample with the one before it in the same
    // channel.
    const float now = clip.wave[i], step = now - clip.wave[i - channels];
    steps += step * step;
    all += now * now;
  }
  // For a tone of frequency f the ratio of step to level is 2 sin(pi f / rate), which is solved
  // for f here. Equal sums give asin(0.5), a sixth of the rate: 8000 Hz at 48000. The minimum
  // keeps asin within its range.
  return std::asin(std::min(1.0, std::sqrt(steps / all) / 2)) * clip.info.samplerate / M_PI;
}

TEST(Sounds, AreEvenlyLoudNeverShrillAndLeaveRoomForEachOther) {
  const auto clips = AllClips();
  ASSERT_GT(clips.size(), 100u);
  for (const Clip& clip : clips) {
    SCOPED_TRACE(clip.name);
    const double loudness = Loudness(clip);
    EXPECT_LT(loudness, clip.IsMusic() ? -19 : -18);
    EXPECT_GT(loudness, clip.IsMusic() ? -27 : -32);
    EXPECT_LT(Height(clip), 5000);
    float peak = 0;
    for (const float sample : clip.wave) peak = std::max(peak, std::abs(sample));
    EXPECT_LT(peak, 0.8f);
  }
}

}  // namespace
