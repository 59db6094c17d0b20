#pragma once
// RacoonController: the raccoon. He sits in the bread box under the belt, and his long claw takes the food, piece by piece. Inside the
// box he watches the player look for it, and finds every mistake very funny.

#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller_ui.h"
#include "game/minigames/find_missing/difficulty_controller.h"
#include "game/minigames/find_missing/items.h"

namespace FindMissingObjects {

class RacoonController : public MonoSingleton<RacoonController> {
 public:
  Ref<AnimationsController> animControl, breadBox;  // he and his box move together
  Ref<Object> handIK;                               // turns the hand while he grabs
  float clawHeight = 1, clawTargetYOffset = 0.2f;   // the rod's length at rest; how far above a food the claw aims
  float baseAimDuration = 0.25f, baseClawExtendDuration = 0.2f;
  float haste = 2;                            // his motions at the belt run so many times as fast as they are drawn
  Ref<AnimationsControllerUI> animControlUI;  // in the box
  Vec2 initialBoxPos{-300, 0}, targetBoxPos{200, 0};
  float moveSpeedInBox = 0.6f;
  FIELDS(NEEDED(animControl), NEEDED(breadBox), NEEDED(handIK), clawHeight, clawTargetYOffset, baseAimDuration, baseClawExtendDuration,
         haste, NEEDED(animControlUI), initialBoxPos, targetBoxPos, moveSpeedInBox)

  void OnFirstRun() override;
  void InitializeParams(const DifficultyParams& params);
  void BeginStealingSequence();                             // he waits in his box
  Routine StealItems(std::vector<Ref<InitialItem>> items);  // until it is shut again
  void OpenBreadBox(float seconds) { Play("breadBoxEmptyOpen", seconds); }
  void CloseBreadBox(float seconds) { Play("breadBoxEmptyClose", seconds); }

  void ShowInsideBox();
  void HideFromBox(float seconds);
  void ReactToCorrectClick();
  void ReactToWrongClick();
  void OnRacoonClicked();  // in the box

 private:
  float PlayHastily(const char* animation);  // how long it takes
  void Play(const char* animation, float seconds = 0);
  void SetUIToRandomIdle();
  void React(const std::string& animation);
  void DriveHand(bool on);
  void StretchRod(float from, float to, float seconds);
  Routine Grab(Ref<InitialItem> item);
  double readyAt_ = 0;  // game time before which he takes nothing
  DifficultyParams params_;
};

}  // namespace FindMissingObjects
