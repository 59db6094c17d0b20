#pragma once
// What room objects do when they are tapped.

#include "game/core/skeleton/animations_controller.h"
#include "game/core/sound/sound_name.h"
#include "game/pets/action_controller.h"

// Sends a pet that needs the object to it.
class NeedObjectOnClick : public Component {
 public:
  Ref<ActionControllerBase> actionController;
  Sounds::SoundName clickSound;  // "" = "Click"
  FIELDS(actionController, clickSound)
  void OnPointerClick(PointerEvent&) override;
};

// Plays the object's answer to a tap, and its idle animations between taps. A range (from, to) picks a number from `from` to just
// below `to` that stands behind the animation's name; from = 0 means a single animation without a number.
class ObjectClickHandler : public Component {
 public:
  Ref<AnimationsController> animationsController;
  bool playIdleAnimation = true, useUpdateToChangeIdles = true, restartSameAnimOnClick = false, waitForAnimationToFinish = false,
       clearClickTrackAfterAnimation = true;
  std::string idleAnimationName, interIdleAnimationName;
  int idleTrack = 0;
  Vec2 idleAnimationsIndices{0, 0}, interIdleAnimationsIndices{0, 0};
  float interIdleFrequency = 0;
  std::string clickAnimationName, clickAnimationSound;  // without a sound something else of the object answers
  int clickTrack = 1;
  Vec2 clickAnimationsIndices{0, 0};
  Ref<ActionControllerBase> actionController;
  FIELDS(animationsController, playIdleAnimation, useUpdateToChangeIdles, restartSameAnimOnClick, waitForAnimationToFinish,
         clearClickTrackAfterAnimation, idleAnimationName, interIdleAnimationName, idleTrack, idleAnimationsIndices,
         interIdleAnimationsIndices, interIdleFrequency, clickAnimationName, clickAnimationSound, clickTrack, clickAnimationsIndices,
         actionController)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override;
  void PlayIdleAnimation(const std::string& index);
  static std::vector<std::string> Variants(const std::string& name, Vec2 range);  // all names that a range stands for

 private:
  static std::string Variant(Vec2 range);
  void StartIdle();
  float timeSinceLastInterIdle_ = 0;
  bool isPlayingAnim_ = false;
};

// Runs a list of reactions that content binds, one a tap, in turn.
class ActionOnClick : public Component {
 public:
  std::vector<Signal<>> actions;
  FIELDS(actions)
  void OnPointerClick(PointerEvent&) override;
  void AddAction(Tracked& owner, std::function<void()> action);
  void ClearActions();

 private:
  std::size_t currentAction_ = 0;
};
