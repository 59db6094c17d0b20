#pragma once
// Output: the mixed sound on its way to the sound card. It decides nothing: sources tell it what should be heard, and they go on
// just the same when there is no card. Main thread only, except for the decoding of clips.

#include <atomic>
#include <memory>
#include <utility>
#include <vector>

#include "engine/sound/audio.h"
#include "engine/sound/stream.h"

namespace engine {

// A short clip's sound as the card has it. A worker decodes it once; until then nothing waits, the clip is heard a
// little later. Long clips are streamed.
struct AudioClip::Samples {
  explicit Samples(std::string file) : file(std::move(file)) {}
  ~Samples();
  std::string file;
  std::atomic<unsigned> buffer = 0;  // OpenAL's; 0 = not decoded yet
  unsigned card = 0;                 // which opening of the card it was decoded for; 0 = none asked yet
};

struct Output {
  static bool Open();                              // the system's card; false and a log line when there is none
  static void KeepOpen();                          // every frame: when it has gone, or wasn't there yet, the next one is taken
  static bool OpenForRendering(int rate);          // no card: tests take the mixed sound with Render
  static void Render(std::vector<float>& stereo);  // fills it
  static void Close();
  static bool IsOpen();
  static void SetPaused(bool paused);
  static void SetVolume(float volume);
  static void SetEcho(bool on);
  static void EndFrame();  // lets go of what has faded or rung out
};

// One clip being heard. It falls silent without a click when it ends before its clip does.
class Heard {
 public:
  Heard() = default;
  Heard(Heard&& other) noexcept
      : source_(std::exchange(other.source_, 0)), clip_(std::move(other.clip_)), stream_(std::move(other.stream_)), gain_(other.gain_) {}
  Heard& operator=(Heard&& other) noexcept;
  ~Heard() { End(); }

  // True once it is heard: the clip may have to be decoded first, so ask again every frame.
  bool Start(const std::shared_ptr<const AudioClip>& clip, float from);
  explicit operator bool() const { return source_ != 0; }
  void Set(float volume, float pitch, float side, bool loop);  // side: -1 left, 1 right
  void SetPaused(bool paused);
  void End();
  void RingOut();  // the clip is over by the engine's clock; the card may be a moment behind

 private:
  void Leave(bool cut);
  unsigned source_ = 0;
  std::shared_ptr<const AudioClip> clip_;
  std::unique_ptr<Stream> stream_;  // long clips
  float gain_ = 1;
};

}  // namespace engine
