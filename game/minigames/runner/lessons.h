#pragma once
// Before the run and at its beginning: the countdown, and the lessons, which stop the dog before its first obstacles until the player
// has pressed the right button. A hand shows which; no word is needed.

#include "engine/physics2d/physics2d.h"
#include "game/core/mono_singleton.h"

class CountdownController : public MonoSingleton<CountdownController> {
 public:
  std::vector<Ref<Object>> steps;  // shown one after another
  float frequency = 0.8f;          // seconds between two
  FIELDS(steps, frequency)

  void OnFirstRun() override;
  void OnFrame() override;
  bool GetCountdownFinished() const { return countdownFinished_; }
  void SetCountdownPause(bool pause) { pause_ = pause; }

 private:
  void ShowStep();
  std::size_t currentStep_ = 0;
  float timeSinceLastStep_ = 0;
  bool countdownFinished_ = false, pause_ = false;
};

namespace MiniGames::Runner {

// A button that acts when the finger comes down: a jump cannot wait until it is lifted.
class ActionButton : public Component {
 public:
  FIELDS()
  Signal<> onDown, onUp;
  void OnPointerDown(PointerEvent&) override { onDown(); }
  void OnPointerUp(PointerEvent&) override { onUp(); }
};

enum class Actions { Jump = 0, Crouch = 1 };

class TutorialController : public MonoSingleton<TutorialController> {
 public:
  static constexpr float SHORTEST_CROUCH = 2;

  Ref<ActionButton> crouchButton, jumpButton;
  Ref<Object> crouchTutorialHand, jumpTutorialHand;
  FIELDS(crouchButton, jumpButton, crouchTutorialHand, jumpTutorialHand)

  void OnFirstRun() override;
  ActionButton* GetActionButton(Actions action) const { return (action == Actions::Jump ? jumpButton : crouchButton).get(); }
  Object* GetTutorialHand(Actions action) const { return (action == Actions::Jump ? jumpTutorialHand : crouchTutorialHand).get(); }

  // What the buttons do; `first` comes before it.
  void SetupButton(Actions action, std::function<void()> first = {});
  bool IsWaiting() const { return isWaiting_; }
  void SetWaiting(bool waiting) { isWaiting_ = waiting; }

 private:
  bool isWaiting_ = false;  // a lesson, for the player
};

}  // namespace MiniGames::Runner

// Stands before an obstacle.
class TutorialCollider : public Component {
 public:
  NAMED_ENUM_IN_CLASS(Actions, Jump, Crouch)
  std::string stepName;
  Actions requiredAction = Actions::Jump;
  FIELDS(stepName, requiredAction)

  static constexpr int LEVELS_WITH_HELP = 2;
  static void AfterFall(const Object& obstacle);  // ducking is forgotten more easily than jumping: a beginner is shown it again

  void OnTriggerEnter2D(engine::Collider2D& other) override;
  bool CanShowTutorialStep() const;
  void CompleteStep();

 private:
  std::string Key() const { return "tutorial_" + stepName + "_completed"; }
  bool IsCompleted() const;
};

// How fast the markers on the distance bar move, by where the dog is.
struct DistancePanelSpeed {
  float distance = 0, speed = 0;  // canvas units to the left for each unit of the road
  FIELDS(distance, speed)
};

class DistancePanelController : public Component {
 public:
  Ref<Object> distancePanelsParent;
  Ref<Object> head;                        // the dog's: it runs to the flag, which comes a little towards it
  float headSpeed = 0;                     // as a multiple of the markers'
  std::vector<DistancePanelSpeed> speeds;  // the farthest first
  FIELDS(distancePanelsParent, head, headSpeed, speeds)
  void OnFirstRun() override;
  void OnFrame() override;
  void SetMovementSpeed();

 private:
  float currentSpeed_ = 0, place_ = 0;
};
