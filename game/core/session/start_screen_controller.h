#pragma once
// StartScreenController: the game scenes' pause and start screen. In the first game scene after the app starts it pauses the game
// at once and opens the club's shell over it; later it pauses on request. The club's Play button resumes.

#include "game/core/mono_singleton.h"

class StartScreenController : public MonoSingleton<StartScreenController> {
 public:
  static constexpr float FADE_OUT_DURATION = 0.15f, FADE_IN_DURATION = 0.3f;
  static constexpr const char* OPEN_FROM = "intro";

  Ref<Object> startScreen;  // shown while paused
  Ref<Group> fadeScreen;    // covers everything while the two change places
  std::vector<Ref<AudioSource>> sourcesToMute;
  FIELDS(startScreen, fadeScreen, sourcesToMute)

  void OnCreated() override;
  void OnFirstRun() override;

  void PauseGame();
  void UnpauseGame();
  bool IsStartScreenActive() const { return startScreenActive_; }
  void HandlePauseActions();
  void MuteAllSources(bool mute);
  void FadeIn(std::function<void()> then);
  void FadeOut(std::function<void()> then = {});

 private:
  void OpenClub();
  void RefreshSwitches();
  void HandOnTime();
  void Fade(float from, float to, float duration, std::function<void()> then);

  double pauseTime_ = 0;
  bool fading_ = false, startScreenActive_ = false;
};
