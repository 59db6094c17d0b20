/*
 * Moves what sources play on by the engine's clock and lets the output follow. Early in a frame
 * Mixer::Advance shifts the positions in each running source's voice and drops what is over; late
 * in it Mixer::Sound works out volume, pitch and side and passes them to Heard, if the output is
 * open. Play, PlayOneShot and SetPlayTime only write the voice, so a sound starts with the next
 * Mixer::Sound, and positions run on without a card.
 */
#include "engine/sound/audio.h"

#include <cmath>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/scene/object.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"
#include "engine/sound/all_sounds.h"
#include "engine/sound/output.h"
#include "engine/sound/overheard.h"

namespace engine {
namespace {

float masterVolume = 1;
bool areAllPaused = false;

// A clip under way: how far it is by the engine's clock, and, with a sound card, what is heard of it.
struct Playing {
  std::shared_ptr<const AudioClip> clip;
  double at = 0;    // seconds into the clip
  float scale = 1;  // of the source's volume
  bool paused = false;
  bool beganInSilence = false;  // a click while all sounds are paused is meant to be heard
  Heard heard;
  // Two separate reasons to stand still: Resume clears only the clip's own flag, so the switch for
  // all sounds still holds it.
  bool IsStill() const { return paused || (areAllPaused && !beganInSilence); }

  // False once the clip is over.
  bool Advance(double seconds, bool loop) {
    if (IsStill()) return true;
    at += seconds;
    if (at < clip->length) return true;
    // The rest is carried over, so a loop keeps time: 2.1 seconds into a clip of 2 become 0.1. A
    // length of 0 has no remainder and ends the clip even in a loop.
    if (loop && clip->length > 0) return at = std::fmod(at, clip->length), true;
    // Hands the source over to finish by itself; otherwise dropping this Playing would cut its
    // tail.
    heard.RingOut();
    return false;
  }
  void Sound(float volume, float pitch, float side, bool loop) {
    // Start fails while a worker still decodes; heard then stays empty and the next frame tries
    // again.
    if (!IsStill() && !heard) heard.Start(clip, static_cast<float>(startedAt));
    heard.Set(volume * scale, pitch, side, loop);
    // Comes after Set, because this is what starts the source: its volume and place must be right
    // by then, and a stream must have been fed.
    heard.SetPaused(IsStill());
  }
  double startedAt = 0;  // a clip that is decoded late is heard from here all the same, not with its beginning cut off
};

}  // namespace

struct AudioSource::Voice {
  Playing main;  // without a clip: nothing
  std::vector<Playing> shots;
  float startAt = 0;  // for the next Play
  bool IsSilent() const { return !main.clip && shots.empty(); }
};

// Moves all sources on with the clock and lets the card follow.
struct Mixer {
  static void Advance() {
    const double passed = Time::UnscaledDelta();
    EachRunning<AudioSource>([&](AudioSource& source) {
      if (source.voice_ && !source.voice_->IsSilent()) Advance(source, passed * Pitch(source));
    });
  }
  static void Advance(AudioSource& source, double passed) {
    AudioSource::Voice& voice = *source.voice_;
    // An empty Playing cuts the old sound when the clip was changed; at a natural end RingOut has
    // already taken it away.
    if (voice.main.clip && (voice.main.clip != source.clip.Share() || !voice.main.Advance(passed, source.loop))) voice.main = {};
    std::erase_if(voice.shots, [&](Playing& shot) { return !shot.Advance(passed, false); });
  }

  static void Sound() {
    if (!Output::IsOpen()) return;
    Output::KeepOpen();
    EachRunning<AudioSource>([](AudioSource& source) {
      if (source.voice_ && !source.voice_->IsSilent()) Sound(source);
    });
    Output::EndFrame();
  }
  static void Sound(AudioSource& source) {
    AudioSource::Voice& voice = *source.voice_;
    float volume = source.mute ? 0 : Clamp01(source.volume), side = 0;
    if (source.spatial) volume *= Place(source, side);
    if (voice.main.clip) voice.main.Sound(volume, Pitch(source), side, source.loop);
    for (Playing& shot : voice.shots) shot.Sound(volume, Pitch(source), side, false);
  }

  // How loud a positioned source is for the main camera, and from which side it comes.
  static float Place(const AudioSource& source, float& side) {
    const Camera* camera = Camera::Main();
    if (!camera) return 1;
    const Vec3 away = camera->object().ToLocal(source.object().Position());
    const float distance = glm::length(away);
    // Nearer than minDistance it stays in the middle. With away.x 6 at distance 10, side is 0.42.
    if (distance > source.minDistance) side = 0.7f * away.x / distance;
    if (!source.rolloff.keys.empty()) return Clamp01(source.rolloff.At(distance / std::max(source.maxDistance, 0.01f)));
    const float range = std::max(source.maxDistance - source.minDistance, 0.01f);
    // With distances 1 and 30, a source 15.5 away gets 1 - 14.5 / 29 = 0.5.
    return Clamp01(1 - (distance - source.minDistance) / range);
  }

  // The floor keeps clips moving forward. Clock and card both use it, so they stay together.
  static float Pitch(const AudioSource& source) { return std::max(source.pitch, 0.01f); }
};

AT_STAGE(Input, -100, Mixer::Advance);
AT_STAGE(LateFrames, 100, Mixer::Sound);  // volumes and places as the tweens left them
// Output ignores a volume set while it is closed, so the kept one is applied after opening.
AT_MOMENT(Start, [] {
  if (Options().headless) return;
  Output::Open();
  Output::SetVolume(masterVolume);
});
AT_MOMENT(Paused, [] { Output::SetPaused(true); });
AT_MOMENT(Resumed, [] { Output::SetPaused(false); });
// The switch outlives the sources; left on, it would hold the next start's sounds still.
AT_MOMENT(Stop, [] {
  areAllPaused = false;
  Output::Close();
});

void AllSounds::SetPaused(bool paused) { areAllPaused = paused; }
bool AllSounds::ArePaused() { return areAllPaused; }

// Defined here because the unique_ptr needs the whole Voice to destroy it.
AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::Play() {
  if (!clip || !IsRunning()) return;
  if (!voice_) voice_ = std::make_unique<Voice>();
  const float from = std::exchange(voice_->startAt, 0.0f);
  // Replaces main whole: a clip already playing is cut, and an earlier Pause no longer counts.
  voice_->main = {.clip = clip.Share(), .at = from, .startedAt = from};
  if (!mute) Overheard::onClip(*this, *clip);
}

void AudioSource::PlayOneShot(const Asset<AudioClip>& shot, float scale) {
  if (!shot || !IsRunning()) return;
  if (!voice_) voice_ = std::make_unique<Voice>();
  voice_->shots.push_back({.clip = shot.Share(), .scale = Clamp01(scale), .beganInSilence = areAllPaused});
  if (!mute) Overheard::onClip(*this, *shot);
}

void AudioSource::Stop() {
  if (!voice_) return;
  voice_->main = {};
  voice_->shots.clear();
  voice_->startAt = 0;
}

void AudioSource::Pause() {
  if (!voice_) return;
  voice_->main.paused = true;
  for (Playing& shot : voice_->shots) shot.paused = true;
}

void AudioSource::Resume() {
  if (!voice_) return;
  voice_->main.paused = false;
  for (Playing& shot : voice_->shots) shot.paused = false;
}

// A changed clip stays in main until the next Advance, hence the comparison. The switch for all
// sounds doesn't count here.
bool AudioSource::IsPlaying() const { return voice_ && voice_->main.clip && !voice_->main.paused && voice_->main.clip == clip.Share(); }

float AudioSource::PlayTime() const {
  if (!voice_) return 0;
  return voice_->main.clip && voice_->main.clip == clip.Share() ? static_cast<float>(voice_->main.at) : voice_->startAt;
}

void AudioSource::SetPlayTime(float seconds) {
  if (!clip) return;
  if (!voice_) voice_ = std::make_unique<Voice>();
  seconds = Clamp(seconds, 0.0f, clip->length);
  // Nothing of this clip is under way, so the time waits for Play, which uses it once.
  if (voice_->main.clip != clip.Share()) return void(voice_->startAt = seconds);
  voice_->main.at = voice_->main.startedAt = seconds;
  voice_->main.heard = {};  // begins anew from there
}

void AudioSource::OnEnabled() {
  if (playOnStart) Play();
}
void AudioSource::OnDisabled() { Stop(); }

void AudioSource::SetMasterVolume(float volume) {
  masterVolume = Clamp01(volume);
  Output::SetVolume(masterVolume);
}
float AudioSource::MasterVolume() { return masterVolume; }

void ReverbZone::OnEnabled() { Output::SetEcho(true); }
// Zones may overlap: the echo ends with the last one. This counts on the zone being off the list
// already.
void ReverbZone::OnDisabled() { Output::SetEcho(Running<ReverbZone>().Count() > 0); }

REGISTER_COMPONENT(ReverbZone);
REGISTER_COMPONENT(AudioSource)
    .Operation("Play", &AudioSource::Play)
    .Operation("Stop", &AudioSource::Stop)
    .Operation("Pause", &AudioSource::Pause)
    .Operation("Resume", &AudioSource::Resume);

}  // namespace engine
