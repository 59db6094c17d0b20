#pragma once
// Sound: clips and the sources that play them. What plays, and how far it is, follows the engine's clock alone; the
// sound card only follows. So everything runs the same without one, and headless as fast as the machine can.

#include <memory>
#include <string>
#include <vector>

#include "engine/base/asset.h"
#include "engine/base/ease.h"
#include "engine/scene/component.h"

namespace engine {

class AudioClip {
 public:
  static std::shared_ptr<const AudioClip> Load(const std::string& name);  // content/sounds; by its plain name
  static const std::vector<std::string>& Names();                         // of all there are, in order
  std::string name;
  float length = 0;  // seconds
  struct Samples;
  std::shared_ptr<Samples> samples;  // decoded by a worker when first heard
};

class AudioSource : public Component {
 public:
  Asset<AudioClip> clip;  // another clip set while one plays ends it
  bool loop = false, mute = false, playOnStart = false;
  float volume = 1, pitch = 1;  // volume counts from 0 to 1
  bool spatial = false;         // positioned; full within minDistance, silent from maxDistance on
  float minDistance = 1, maxDistance = 30;
  Curve rolloff;  // spatial: volume over distance / maxDistance; without keys it falls evenly
  FIELDS(clip, loop, mute, playOnStart, volume, pitch, spatial, minDistance, maxDistance, rolloff)

  void Play();                                                      // from the start, or from the time set before
  void PlayOneShot(const Asset<AudioClip>& shot, float scale = 1);  // overlaps; follows this source's volume
  void Stop();                                                      // one-shots too
  void Pause();                                                     // what plays now; a one-shot started later is heard
  void Resume();
  bool IsPlaying() const;  // its clip, not its one-shots; false while paused
  float PlayTime() const;  // seconds into the clip
  void SetPlayTime(float seconds);
  void OnEnabled() override;
  void OnDisabled() override;

  static void SetMasterVolume(float volume);
  static float MasterVolume();
  AudioSource();
  ~AudioSource() override;

 private:
  friend struct Mixer;
  struct Voice;
  std::unique_ptr<Voice> voice_;  // from the first sound on
};

// While one of these runs, the place echoes like a tunnel. Music doesn't: it comes from no place.
class ReverbZone : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
