#pragma once
// What makes a room feel alive without any pet: a tree that twinkles, curtains, balloons to pop, a sound now and then.

#include "game/core/skeleton/animations_controller.h"
#include "game/core/sound/sound_name.h"
#include "game/room/decor/decoratables.h"
#include "game/things/decor_data_handler.h"

// The lamps of the tree play for themselves, and it shakes when it is touched. In December the calendar hangs on it.
class ChristmasTreeController : public Component {
 public:
  static constexpr int MIN_TUTORIAL_PROGRESS_FOR_ADVENT = 4;
  Ref<AnimationsController> animationsController;
  FIELDS(NEEDED(animationsController))
  void OnFirstRun() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;

 private:
  void Idle();
  void PlayLightsAnimation();
};

// They stand open whenever the scene begins.
class CurtainsController : public Component {
 public:
  Ref<AnimationsController> animControl;
  FIELDS(NEEDED(animControl))
  void OnPointerClick(PointerEvent&) override;

 private:
  bool isClosed_ = false;
};

// A balloon bursts at a tap, and after a while somebody has hung up another one. Each bang is a little different, and comes from where
// the balloon was.
class BallonController : public Component {
 public:
  static constexpr float AUDIO_SOURCE_MAX_DISTANCE = 27.64f, HUNG_UP_AGAIN = 12;
  Ref<AnimationsController> animationsController;
  bool overrideMaxDistance = false;
  float maxDistance = 0;
  Curve distanceCurve{{{0.2794667f, 0.9959564f, -4.767429f, -4.767429f}, {0.5002594f, 0.004058838f, 0, 0}}};
  Vec2 volumeRange{0.65f, 1}, pitchRanges{0.6f, 1.7f};
  FIELDS(NEEDED(animationsController), overrideMaxDistance, maxDistance, distanceCurve, volumeRange, pitchRanges)
  void OnFirstRun() override;
  void OnDestroying() override;
  void OnPointerDown(PointerEvent&) override;
  void PlayBallonExplosionSound();

 private:
  void HangUp();
  Ref<AudioSource> audioSource_;  // on an object of its own, which stays while the balloon flies to pieces
  bool isBurst_ = false;
};

// Plays one of a family of sounds now and then.
class RandomSoundsPlayer : public Component {
 public:
  Ref<AudioSource> source;
  Sounds::SoundName soundName;
  Vec2 frequencyRange{10, 30};  // seconds
  FIELDS(source, soundName, frequencyRange)
  void OnFirstRun() override { Wait(); }
  void OnFrame() override;

 private:
  void Wait() { passedTime_ = 0, currWaitTime_ = Random::Range(frequencyRange.x, frequencyRange.y); }
  float passedTime_ = 0, currWaitTime_ = 0;
};

// Something far away that the player has decorated elsewhere: it shows itself in the look that it has there.
class BackgroundSkeletonSkinController : public Component {
 public:
  Table<Decor::DataHandling::DecorDataContainerSO> itemData;
  Ref<Decor::DecoratableSkin> skinChanger;  // none: the first one here or below
  FIELDS(itemData, skinChanger)
  void OnFirstRun() override;
};
