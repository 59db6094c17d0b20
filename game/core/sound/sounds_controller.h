#pragma once
// Sounds::SoundsController: the scene's sounds by name. Numbered variants ("VQ-bark-01", "VQ-bark-02") form a family under
// their base name, from which one is picked at random, but never the same twice running. It keeps music and effects audible as the
// player's switches say, and fades everything out when the scene is being left; from then on it plays nothing.

#include <array>
#include <string>
#include <vector>

#include "game/core/button_state_handler.h"
#include "game/core/mono_singleton.h"
#include "game/core/sound/sound_name.h"

namespace Sounds {

using Clip = Asset<AudioClip>;

class SoundsController : public MonoSingleton<SoundsController> {
 public:
  Ref<AudioSource> mainSource;
  Ref<AudioSource> introMainSource;  // while the start screen shows
  std::vector<Clip> allClips;        // none listed: all that the game has
  std::vector<Ref<AudioSource>> soundtracksSources, effectsSources;
  Ref<ButtonStateHandler> soundButton, effectsButton;  // music, effects
  std::vector<std::string> notUsedSoundsEvents;
  FIELDS(mainSource, introMainSource, allClips, soundtracksSources, effectsSources, soundButton, effectsButton, notUsedSoundsEvents)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;

  // Plays on the main source when the scene has a controller: for callers that don't care.
  static void Play(const std::string& name) {
    if (instance) instance->PlayOnce(name);
  }
  static void PlayShot(const std::string& name) {  // of a family: any variant
    if (!instance) return;
    if (instance->SoundExists(name)) instance->PlayOneShot(name);
    else instance->PlayRandomOneShot(name, nullptr);
  }

  // --- playing --------------------------------------------------------------------------------
  // Does nothing when the source already plays that very clip.
  void PlayOnce(const std::string& name, bool loop, AudioSource* source, float startTime = 0);
  void PlayOnce(const std::string& name) { PlayOnce(name, false, GetMainSource(), 0); }
  void PlayOnce(const std::string& name, float startTime) { PlayOnce(name, false, GetMainSource(), startTime); }
  void PlayOnce(const std::string& name, bool loop) { PlayOnce(name, loop, GetMainSource(), 0); }
  void StopPlaying(const std::string& name, AudioSource* source);
  void StopPlaying(const std::string& name) { StopPlaying(name, GetMainSource()); }
  // Overlapping; each keeps its own volume.
  void PlayOneShot(const std::string& name, AudioSource* source, float volume = 1);
  void PlayOneShot(const std::string& name, AudioSource* source, float volume, float pitch);
  void PlayOneShot(const std::string& name, float volume = 1) { PlayOneShot(name, GetMainSource(), volume); }
  // A random variant. At most three `limited` sounds start within 0.4 seconds.
  void PlayRandom(const std::string& name, bool loop, AudioSource* source, float volume, bool limited);
  void PlayRandom(const std::string& name, float volume = 1) { PlayRandom(name, false, nullptr, volume, false); }
  void PlayRandomOneShot(const std::string& name, AudioSource* source);
  const Clip* GetEligibleSoundByName(const std::string& name);  // none when there is no such family
  std::vector<Clip> GetEligibleRandomSounds(const std::string& name) const;
  AudioSource* GetMainSource() const;
  bool SoundExists(const std::string& name) const { return allSounds_.contains(name); }
  bool ContainsBaseSoundName(const std::string& name) const { return groupedSounds_.contains(name); }
  static std::string GetBaseSoundName(const std::string& name);

  // --- switches and sources --------------------------------------------------------------------
  void MuteMusic();
  void MuteSounds();
  void UpdateSoundTracks();
  void UpdateSoundTracks(bool on);
  void UpdateEffects();
  void UpdateEffects(bool on);
  void UpdateSoundsStates() { UpdateSoundTracks(), UpdateEffects(); }
  bool GetSoundsMuted() const;
  bool GetMusicMuted() const;
  void AddEffectAudioSource(AudioSource& source);
  void RemoveEffectAudioSource(const AudioSource& source);
  void PauseEffectsSources();
  void UnPauseEffectsSources();
  void FadeOutAllSourcesIn(float time);
  void FadeOutSourceIn(float time, AudioSource& source);
  void FadeInSourceIn(float time, AudioSource& source);

  // --- the clip list ---------------------------------------------------------------------------
  const std::vector<Clip>& GetAllAudioClips() const { return allClips; }
  void AddNewAudioClip(const Clip& clip) { allClips.push_back(clip); }
  void UpdateDictionary();  // clips added later count from here on

 private:
  int FindFreeTimer();
  const Clip* Find(const std::string& name) const;
  void SendMuteEvent(const char* statName, const char* subCategory);

  std::array<float, 3> timersList_{};
  int availableTimerIndex_ = -1;
  bool fadedOut_ = false;
  std::vector<Ref<AudioSource>> allAudioSources_;
  std::unordered_map<std::string, Clip> allSounds_;
  struct Family {
    std::vector<Clip> clips;
    int latest = 0;  // which was picked
  };
  std::unordered_map<std::string, Family> groupedSounds_;
};

// Plays named clips for controls and animation events that content binds.
class SoundsPlayerBase : public Component {
 protected:
  Sounds::SoundsController* SoundsController();

 private:
  bool initialized_ = false;
  Ref<Sounds::SoundsController> soundsController_;
};

class SoundsPlayer : public SoundsPlayerBase {
 public:
  FIELDS()
  void PlayOnce(SoundName name);
  void PlayOneShot(SoundName name);
};

// The same through a source of its own that stands in the room.
class SoundsPlayerSpatial : public SoundsPlayerBase {
 public:
  Ref<AudioSource> audioSource;  // none: the one on the same object
  FIELDS(audioSource)
  void OnFirstRun() override;
  void OnEnded() override;
  void PlayOnce(SoundName name);
  void PlayOneShot(SoundName name);
  void SetAudioSource(AudioSource& source) { audioSource = source; }
};

}  // namespace Sounds

// Pictures of several music and effects buttons at once.
// One button alone uses a ButtonStateHandler.
class SoundsUiController : public MonoSingleton<SoundsUiController> {
 public:
  std::vector<Ref<Image>> musicButtons, soundsButtons;
  Asset<Sprite> enabledMusicImage, disabledMusicImage, enabledSoundsImage, disabledSoundsImage;
  FIELDS(musicButtons, soundsButtons, enabledMusicImage, disabledMusicImage, enabledSoundsImage, disabledSoundsImage)
  void SetMusicButtonImage(bool muted);
  void SetSoundsButtonImage(bool muted);
};

// A hit sound on contacts, quieter from hit to hit until the object is pressed again.
class CollisionSoundsController : public Component {
 public:
  Ref<AudioSource> source;
  Sounds::SoundName soundName;
  float hitVolumeReduce = 0;
  FIELDS(source, soundName, hitVolumeReduce)
  std::function<bool()> isLocked;  // a decor item that is not won yet makes no sound
  void OnContactBegin(const engine::Contact&) override;
  void OnPointerDown(PointerEvent&) override { consecutiveHits_ = 0; }

 private:
  int consecutiveHits_ = 0;
  bool firstCollisionEntered_ = false;
};
