#pragma once
// Sound: clips and the sources that play them. Everything also runs without a sound card; time passes the same.

#include <memory>
#include <string>

#include "engine/base/asset.h"
#include "engine/scene/component.h"

namespace engine {

class AudioClip {
 public:
  static std::shared_ptr<const AudioClip> Load(const std::string& name);  // content/sounds; by its plain name
  std::string name;
  float length = 0;              // seconds
  struct Samples;
  std::shared_ptr<Samples> samples;  // decoded when first played
};

class AudioSource : public Component {
 public:
  Asset<AudioClip> clip;
  bool loop = false, mute = false, playOnStart = false;
  float volume = 1, pitch = 1;
  bool spatial = false;          // positioned; full within minDistance, silent from maxDistance on
  float minDistance = 1, maxDistance = 30;
  FIELDS(clip, loop, mute, playOnStart, volume, pitch, spatial, minDistance, maxDistance)

  void Play();                   // from the start, or from the time set before
  void PlayOneShot(const Asset<AudioClip>& shot, float scale = 1);  // overlaps; follows this source's volume
  void Stop();
  void Pause();
  void Resume();
  bool IsPlaying() const;
  float PlayTime() const;        // seconds into the clip
  void SetPlayTime(float seconds);
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

  static void SetMasterVolume(float volume);
  static float MasterVolume();
  ~AudioSource() override;

 private:
  struct Voice;
  std::shared_ptr<Voice> voice_;
};

}  // namespace engine
