#pragma once
// A world in which one can measure what is heard.

#include <sndfile.h>

#include <cmath>
#include <numbers>

#include "engine/sound/output.h"
#include "support/world.h"

namespace engine {

// Sources play a steady tone into a card that only counts; each frame's sound can be measured.
class Sound : public World {
 protected:
  static constexpr int kRate = 44100;

  Sound() {
    WriteTone("short", 1, 1);
    WriteTone("long", 11, 2);
    Start();
  }

  void WriteTone(const std::string& name, int seconds, int channels) {
    std::filesystem::create_directories(folder / "content" / "sounds");
    SF_INFO info{.samplerate = kRate, .channels = channels, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* file = sf_open((folder / "content" / "sounds" / (name + ".ogg")).c_str(), SFM_WRITE, &info);
    std::vector<float> wave(static_cast<std::size_t>(kRate / 10 * channels));
    for (std::size_t i = 0; i < wave.size(); ++i)
      wave[i] = 0.5f * std::sin(static_cast<float>(i / static_cast<std::size_t>(channels)) * 2 * std::numbers::pi_v<float> * 440 / kRate);
    for (int tenth = 0; tenth < 10 * seconds; ++tenth) sf_writef_float(file, wave.data(), kRate / 10);
    sf_close(file);
  }

  AudioSource& Source(const std::string& clip) {
    auto& source = Object::Create("source").Add<AudioSource>();
    source.clip = Asset<AudioClip>(clip);
    return source;
  }

  // Runs frames and gives the loudness of the last: 1 for the tone at full volume.
  float Heard(int frames = 6) {
    std::vector<float> wave(2 * kRate / 60);
    while (frames-- > 0) {
      Frames();
      Tasks::FinishAll();
      Output::Render(wave);
    }
    return Loudness(wave);
  }
  static float Loudness(const std::vector<float>& wave) {
    float sum = 0;
    for (const float sample : wave) sum += sample * sample;
    return std::sqrt(2 * sum / static_cast<float>(wave.size())) / 0.5f;
  }
};

}  // namespace engine
