#include "engine/sound/output.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <SDL2/SDL_audio.h>
#include <sndfile.h>

#include <future>
#include <mutex>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/base/tasks.h"
#include "engine/base/time.h"

namespace engine {
namespace {

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
ALuint echoes = 0;                   // the slot that all but music is sent to; without an effect it costs nothing
unsigned card = 0;                   // counts openings: buffers die with the mixer they were made for
bool isRendered = false;             // for tests: frames pass faster than workers decode, and a short sound would come late
constexpr float kStreamedFrom = 10;  // seconds
constexpr float kMonoGain = 1.68f;   // OpenAL plays a mono sound in the middle softer than the same sound in stereo
std::mutex deviceLock;               // workers hand over decoded clips while the main thread may close the card

// Sounds that nobody steers any more. Cut ones were turned down to nothing and end one frame later, since ending a
// wave half-way clicks.
struct Leaving {
  ALuint source;
  std::shared_ptr<const AudioClip> clip;  // the source still uses its buffers
  std::unique_ptr<Stream> stream;
  bool cut;
  int frames = 0;
};
std::vector<Leaving> leaving;

// Limited, the rare moment that is too loud is turned down instead of cut off.
bool Use(int rate, bool isLimited) {
  const ALCint wishes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                           ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate,
                           ALC_OUTPUT_LIMITER_SOFT,  isLimited,       0};
  setenv("ALSOFT_DRIVERS", "null", 1);  // or OpenAL would call on the sound server, too
  ALCdevice* opened = alcLoopbackOpenDeviceSOFT(nullptr);
  unsetenv("ALSOFT_DRIVERS");  // programs opened from the game want to be heard
  if (!opened) return false;
  ALCcontext* made = alcCreateContext(opened, wishes);
  if (!made || !alcMakeContextCurrent(made)) {
    if (made) alcDestroyContext(made);
    alcCloseDevice(opened);
    return false;
  }
  alDistanceModel(AL_NONE);  // sources work out their own roll-off
  alGenAuxiliaryEffectSlots(1, &echoes);
  const std::lock_guard lock(deviceLock);
  device = opened, context = made, ++card;
  return true;
}

void Decode(AudioClip::Samples& samples, unsigned forCard) {
  SF_INFO info{};
  SNDFILE* file = sf_open(samples.file.c_str(), SFM_READ, &info);
  if (!file) return;
  std::vector<short> wave(static_cast<std::size_t>(info.frames * info.channels));
  const sf_count_t got = sf_readf_short(file, wave.data(), info.frames);
  sf_close(file);

  const std::lock_guard lock(deviceLock);
  if (!device || card != forCard || got <= 0) return;
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, info.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, wave.data(),
               static_cast<ALsizei>(got * info.channels * static_cast<sf_count_t>(sizeof(short))), info.samplerate);
  samples.buffer = buffer;
}

// 0 while a worker is decoding it.
ALuint BufferOf(const AudioClip& clip) {
  AudioClip::Samples& samples = *clip.samples;
  if (std::exchange(samples.card, card) != card) {
    samples.buffer = 0;
    if (isRendered) Decode(samples, card);
    else Tasks::Run([kept = clip.samples, forCard = card] { Decode(*kept, forCard); });
  }
  return samples.buffer;
}

// --- the card ---------------------------------------------------------------------------------------

// OpenAL only mixes, and SDL takes the mix to the card. So a card may go, and another come, without any source noticing.
constexpr int kRate = 48000;
constexpr float kLookEvery = 3;  // seconds
SDL_AudioDeviceID speaker = 0;   // a worker's while `search` runs
bool isHeard = false;            // else nobody listens, and the sounds pass all the same
std::future<void> search;        // opening a card may take a second
float untilLook = 0;
int looks = 0;  // in vain

void Mix(void*, Uint8* stereo, int size) { alcRenderSamplesSOFT(device, stereo, size / static_cast<int>(2 * sizeof(float))); }

bool OpenSpeaker(const char* driver) {
  SDL_AudioSpec wish{};
  wish.freq = kRate, wish.format = AUDIO_F32SYS, wish.channels = 2, wish.samples = 2048, wish.callback = Mix;
  speaker = SDL_AudioInit(driver) == 0 ? SDL_OpenAudioDevice(nullptr, 0, &wish, nullptr, 0) : 0;
  if (speaker) SDL_PauseAudioDevice(speaker, 0);
  else SDL_AudioQuit();
  return speaker != 0;
}
void CloseSpeaker() {
  if (std::exchange(speaker, 0)) SDL_AudioQuit();
}
// The system of sound is asked anew: its server may have come only now. To ask for that alone is quick and quiet; looking for a card in vain
// makes the system's libraries complain aloud.
void FindSpeaker(bool onlyServer) {
  CloseSpeaker();
  isHeard = OpenSpeaker(onlyServer ? "pulseaudio" : nullptr);
  if (!isHeard) OpenSpeaker("dummy");
}

// SDL waits for a sound server that hangs, and neither the game nor its end should. So nobody joins this thread.
std::future<void> Apart(std::function<void()> work) {
  std::packaged_task<void()> task(std::move(work));
  std::future<void> done = task.get_future();
  std::thread(std::move(task)).detach();
  return done;
}
bool EndsSoon(const std::future<void>& work) {
  return !work.valid() || work.wait_for(std::chrono::seconds(3)) == std::future_status::ready;
}

void Drop(Leaving& one) {
  alSourceStop(one.source);
  alDeleteSources(1, &one.source);
}

}  // namespace

AudioClip::Samples::~Samples() {
  const std::lock_guard lock(deviceLock);
  const ALuint made = buffer;
  if (device && made && card == engine::card) alDeleteBuffers(1, &made);
}

bool Output::Open() {
  if (speaker || !Use(kRate, true)) return IsOpen();
  // Who loses its screen ends without Stop, while the card still asks for sound.
  [[maybe_unused]] static const int endsWithProgram = std::atexit(Close);
  search = Apart([] { FindSpeaker(false); });
  untilLook = kLookEvery;
  if (EndsSoon(search)) search = {};
  if (!search.valid() && isHeard) return true;
  Log::Warning("there is no sound card: playing silently until one comes");
  return false;
}

void Output::KeepOpen() {
  if (search.valid()) {
    if (search.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    search = {};
    if (isHeard) Log::Message("A sound card has come");
    looks = isHeard ? 0 : looks + 1;
  }
  if (isRendered || (untilLook -= Time::UnscaledDelta()) > 0) return;
  untilLook = kLookEvery;
  if (isHeard && SDL_GetAudioDeviceStatus(speaker) != SDL_AUDIO_STOPPED) return;
  if (isHeard) Log::Warning("the sound card has gone: playing silently until one comes");
  // A card without a server is looked for twice, then every half a minute.
  search = Apart([onlyServer = looks > 1 && looks % 10 != 0] { FindSpeaker(onlyServer); });
}

bool Output::OpenForRendering(int rate) {
  Close();
  return isRendered = Use(rate, false);
}

void Output::Render(std::vector<float>& stereo) { alcRenderSamplesSOFT(device, stereo.data(), static_cast<ALCsizei>(stereo.size() / 2)); }

void Output::Close() {
  if (!IsOpen()) return;
  if (!EndsSoon(search) || (speaker && !EndsSoon(Apart(CloseSpeaker)))) return void(device = nullptr);  // a late thread may still mix
  search = {};
  for (Leaving& one : leaving) Drop(one);
  leaving.clear();
  alDeleteAuxiliaryEffectSlots(1, &echoes);
  const std::lock_guard lock(deviceLock);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context);
  alcCloseDevice(device);  // with every buffer
  device = nullptr, context = nullptr, isRendered = false;
}

bool Output::IsOpen() { return device != nullptr; }

void Output::SetPaused(bool paused) {
  if (EndsSoon(search) && speaker) SDL_PauseAudioDevice(speaker, paused);
}

void Output::SetVolume(float volume) {
  if (IsOpen()) alListenerf(AL_GAIN, volume);
}

void Output::SetEcho(bool on) {
  if (!IsOpen()) return;
  ALuint effect = AL_EFFECT_NULL;
  if (on) {
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alEffectf(effect, AL_REVERB_DECAY_TIME, 1.8f);
    alEffectf(effect, AL_REVERB_GAIN, 0.45f);
  }
  alAuxiliaryEffectSloti(echoes, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(effect));  // which copies it
  if (on) alDeleteEffects(1, &effect);
}

void Output::EndFrame() {
  std::erase_if(leaving, [](Leaving& one) {
    ALint state = AL_STOPPED;
    if (!one.cut) alGetSourcei(one.source, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING || ++one.frames < 3) return false;
    Drop(one);
    return true;
  });
}

Heard& Heard::operator=(Heard&& other) noexcept {
  End();
  source_ = std::exchange(other.source_, 0);
  clip_ = std::move(other.clip_);
  stream_ = std::move(other.stream_);
  gain_ = other.gain_;
  return *this;
}

bool Heard::Start(const std::shared_ptr<const AudioClip>& clip, float from) {
  if (!Output::IsOpen()) return false;
  const bool streamed = clip->length > kStreamedFrom;
  const ALuint buffer = streamed ? 0 : BufferOf(*clip);
  if (!streamed && !buffer) return false;
  alGetError();
  alGenSources(1, &source_);
  if (alGetError() != AL_NO_ERROR) return source_ = 0, false;  // more at once than the card can mix
  clip_ = clip;
  alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
  if (streamed) return stream_ = std::make_unique<Stream>(clip->samples->file, from), true;
  ALint channels = 0;
  alGetBufferi(buffer, AL_CHANNELS, &channels);
  gain_ = channels == 1 ? kMonoGain : 1;
  alSourcef(source_, AL_MAX_GAIN, kMonoGain);
  alSource3i(source_, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(echoes), 0, AL_FILTER_NULL);
  alSourcei(source_, AL_BUFFER, static_cast<ALint>(buffer));
  alSourcef(source_, AL_SEC_OFFSET, from);
  return true;
}

void Heard::Set(float volume, float pitch, float side, bool loop) {
  if (!source_) return;
  alSourcef(source_, AL_GAIN, volume * gain_);
  alSourcef(source_, AL_PITCH, pitch);
  if (stream_) stream_->Feed(source_, loop);
  else alSourcei(source_, AL_LOOPING, loop);
  alSource3f(source_, AL_POSITION, side, 0, -std::sqrt(std::max(0.0f, 1 - side * side)));
}

void Heard::SetPaused(bool paused) {
  if (!source_) return;
  ALint state = 0, pieces = 0;
  alGetSourcei(source_, AL_SOURCE_STATE, &state);
  if (paused && state == AL_PLAYING) alSourcePause(source_);
  if (paused || state == AL_PLAYING) return;
  // A stream stops by itself when its workers were late; a short clip when it is over.
  if (stream_) alGetSourcei(source_, AL_BUFFERS_QUEUED, &pieces);
  if (stream_ ? pieces > 0 : state != AL_STOPPED) alSourcePlay(source_);
}

void Heard::Leave(bool cut) {
  if (!source_ || !Output::IsOpen()) return;
  if (cut) alSourcef(source_, AL_GAIN, 0);
  else if (!stream_) alSourcei(source_, AL_LOOPING, AL_FALSE);
  leaving.push_back({std::exchange(source_, 0), std::move(clip_), std::move(stream_), cut});
}
void Heard::End() { Leave(true); }
void Heard::RingOut() { Leave(false); }

}  // namespace engine
