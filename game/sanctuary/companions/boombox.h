#pragma once
// Boombox: the radio in the garden. A tap plays one of three tunes, and everybody who lives here dances; the next tap ends it. Near by
// one hears only the tune; further away the garden's own music comes back.

#include "game/core/skeleton/animations_controller.h"

class Boombox : public Component {
 public:
  static constexpr const char *IDLE_ANIM = "idle", *BUTTON_PRESS_ANIM = "button", *MUSIC_ANIM_PREFIX = "dance";
  static constexpr int MUSIC_ANIM_AMOUNT = 3;
  static constexpr const char* musicSounds[MUSIC_ANIM_AMOUNT] = {"VQ-radio-music1-dancePop-120bpm", "VQ-radio-music2-electroBboy-120bpm",
                                                                 "VQ-radio-music2-synthPop-140bpm"};

  Ref<Boombox> secondaryBoombox;  // dances along
  Ref<AnimationsController> animController;
  Ref<Object> hintHand;  // until the player has tapped it once
  Ref<AudioSource> boomBoxAudioSource, soundtrackAudioSource;
  Ref<Camera> mainCam;
  float audioRollOffDist = 4;  // over how much of the tune's end the garden's music comes back
  FIELDS(secondaryBoombox, NEEDED(animController), hintHand, boomBoxAudioSource, soundtrackAudioSource, mainCam, audioRollOffDist)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override;
  void PlayBoomBoxAnim(int musicAnimSuffix);
  void StopBoomBoxAnim();
  bool IsPlayingMusic() const { return isPlayingMusic; }

 private:
  void StartMusic();
  void StopMusic();
  void SetSoundtrackVolume(float volume);
  void Loop(const std::string& animation);

  bool isPlayingMusic = false;
};
