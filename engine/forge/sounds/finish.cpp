/*
 * Takes a mixed wave through the last steps to a clip on disk. Effects go out and back through two
 * temporary WAV files and a SoX process; loudness is measured with libebur128 and turned into one
 * gain for the whole wave. The gain has to come after the effects and the trimming, as both can
 * change what is measured, and writing comes last. Trimming and levelling alter the wave in place.
 */
#include "finish.h"

#include <ebur128.h>
#include <sndfile.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "recipe.h"

extern char** environ;

namespace forge {
namespace {

constexpr double kEffectLoudness = -20, kTuneLoudness = -25;  // LUFS
constexpr float kHighestPeak = 0.6f;                          // several sounds at once must fit

// `words` is a copy, since posix_spawnp takes pointers to writable characters, in a list that ends
// with null. No shell stands between, so the words need no quoting.
void Run(std::vector<std::string> words, const std::string& place) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t child = 0;
  // Stays at -1 when the program cannot be started at all, so one test covers that and a bad exit.
  int status = -1;
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0) waitpid(child, &status, 0);
  if (status != 0) throw RecipeError(place + ": " + words[0] + " refused the effects");
}

// Short sounds by their loudest 0.4 seconds, tunes as a whole.
double Loudness(const Wave& wave, bool whole) {
  ebur128_state* meter = ebur128_init(static_cast<unsigned>(wave.channels), kRate, EBUR128_MODE_I | EBUR128_MODE_M);
  // Counts a single channel as if both speakers played it, about 3 dB more, to compare fairly with
  // stereo.
  if (wave.channels == 1) ebur128_set_channel(meter, 0, EBUR128_DUAL_MONO);
  Wave padded = wave;
  if (!whole) padded.samples.resize(wave.samples.size() + FramesIn(0.4f) * static_cast<std::size_t>(wave.channels));
  double loudest = -HUGE_VAL;
  for (std::size_t at = 0; at < padded.Frames(); at += kRate / 50) {
    const std::size_t count = std::min<std::size_t>(kRate / 50, padded.Frames() - at);
    ebur128_add_frames_float(meter, padded.samples.data() + at * static_cast<std::size_t>(wave.channels), count);
    double now = 0;
    if (ebur128_loudness_momentary(meter, &now) == EBUR128_SUCCESS) loudest = std::max(loudest, now);
  }
  if (whole) ebur128_loudness_global(meter, &loudest);
  ebur128_destroy(&meter);
  return loudest;
}

}  // namespace

Wave WithEffects(const Wave& wave, const std::vector<std::string>& effects, const std::string& place) {
  if (effects.empty()) return wave;
  static std::atomic<int> count = 0;
  const auto folder = std::filesystem::temp_directory_path();
  // The process number keeps builds apart, the counter keeps threads apart.
  const std::string name = "forge-" + std::to_string(getpid()) + "-" + std::to_string(++count);
  const std::string in = folder / (name + "-in.wav"), out = folder / (name + "-out.wav");
  SF_INFO info{.samplerate = kRate, .channels = wave.channels, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
  SNDFILE* file = sf_open(in.c_str(), SFM_WRITE, &info);
  sf_writef_float(file, wave.samples.data(), static_cast<sf_count_t>(wave.Frames()));
  sf_close(file);

  std::vector<std::string> words = {"sox", "-V1", "-R", in, "-e", "float", "-b", "32", out};
  words.insert(words.end(), effects.begin(), effects.end());
  Run(words, place);
  file = sf_open(out.c_str(), SFM_READ, &info);
  // `info` now describes SoX's file, as effects may change the length and the channels.
  Wave result{info.channels, std::vector<float>(static_cast<std::size_t>(info.frames * info.channels))};
  sf_readf_float(file, result.samples.data(), info.frames);
  sf_close(file);
  std::filesystem::remove(in), std::filesystem::remove(out);
  return result;
}

void TrimSilence(Wave& wave) {
  const float quiet = 0.003f * Peak(wave);
  const auto last = std::find_if(wave.samples.rbegin(), wave.samples.rend(), [&](float s) { return std::abs(s) > quiet; });
  // The search runs backwards, and base() lies just behind the last loud sample; a silent wave
  // loses everything.
  wave.samples.erase(last.base(), wave.samples.end());
  // An even count keeps stereo pairs whole: 7 samples become 8.
  wave.samples.resize((wave.samples.size() + 1) / 2 * 2);
  const std::size_t fade = std::min(wave.samples.size(), FramesIn(0.01f));
  for (std::size_t i = 0; i < fade; ++i) wave.samples[wave.samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

void EvenOut(Wave& wave, bool tune, float level) {
  const double wish = (tune ? kTuneLoudness : kEffectLoudness) + static_cast<double>(level);
  // A sound at -26 LUFS that should be at -20 lacks 6 dB, which is a factor of about 2.
  const float gain = static_cast<float>(std::pow(10, (wish - Loudness(wave, tune)) / 20));
  const float peak = Peak(wave);
  // Silence measures as minus infinity, which would make the gain infinite, so it leaves here
  // untouched.
  if (!(peak > 0)) return;
  // The peak wins over the loudness: with a peak of 0.5 the factor is 1.2 at most.
  for (float& sample : wave.samples) sample *= std::min(gain, kHighestPeak / peak);
}

void WriteClip(const Wave& wave, const std::filesystem::path& file, double quality) {
  const bool isWhole = quality == 1;
  SF_INFO info{.samplerate = kRate,
               .channels = wave.channels,
               .format = isWhole ? SF_FORMAT_FLAC | SF_FORMAT_PCM_16 : SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
  if (!out) throw std::runtime_error("cannot write " + file.string());
  // libsndfile takes the quality only before the first samples are written.
  if (!isWhole) sf_command(out, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
  const std::size_t channels = static_cast<std::size_t>(wave.channels), piece = 4096;  // the encoder chokes on long writes
  for (std::size_t at = 0; at < wave.Frames(); at += piece)
    sf_writef_float(out, wave.samples.data() + at * channels, static_cast<sf_count_t>(std::min(piece, wave.Frames() - at)));
  sf_close(out);
}

}  // namespace forge
