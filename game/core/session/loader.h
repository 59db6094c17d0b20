#pragma once
// The intro scene: plays its animation, shows a bar, loads the room that was left last in the background, and goes there once
// the animation has reached its looping part and the bar is full.

#include "game/core/words.h"

// The bar. It moves only while its object is shown.
class ProgressBar : public Component {
 public:
  using ValueChange = std::function<void(float percent)>;
  using ProgressDone = std::function<void()>;

  FIELDS()
  float Value() const { return value_; }
  void SetValue(float value) { value_ = value; }
  void OnChange(Tracked& owner, ValueChange listener) { changeEvent_.Add(owner, std::move(listener)); }
  void OnDone(Tracked& owner, ProgressDone listener) { doneEvent_.Add(owner, std::move(listener)); }
  void OnCreated() override;
  void OnFrame() override;

 private:
  Ref<Image> fillImage_;
  Ref<Text> fillText_;
  float value_ = 0;  // 1 = full
  bool isDone_ = false;
  Signal<float> changeEvent_;
  Signal<> doneEvent_;
};

class Loader : public Component {
 public:
  Ref<Object> progressBarHolder;
  Ref<ProgressBar> progressBar;
  Ref<AudioSource> audioPlayer;
  Asset<AudioClip> intro;
  Ref<engine::InterfaceSkeleton> skeleton_animation;
  std::string loop_animation = "introLoop";
  FIELDS(progressBarHolder, progressBar, audioPlayer, intro, skeleton_animation, loop_animation)

  std::string sceneToLoad;  // "" = the first room

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void ShowLoader();

 private:
  Routine LoadMap();
  void OnAnimationEvent(const std::string& name);

  std::shared_ptr<engine::BackgroundLoad> load_;
  bool sceneLoaded_ = false;
  float progressValue_ = 0, timer_ = 0;
};

// Chooses the room that was left last.
class SceneSelector : public Component {
 public:
  Ref<Loader> loader;
  FIELDS(loader)
  void OnCreated() override;
};

// For an intro whose tune Loader doesn't start.
class IntroSoundController : public Component {
 public:
  Ref<AudioSource> audioPlayer;
  Asset<AudioClip> intro;
  FIELDS(audioPlayer, intro)
  void OnFirstRun() override;
};
