#pragma once
// ButtonIntroductionPanel: introduces a new button. What it is for jumps out in the middle of a dimmed screen, beams, and flies along
// steps that light up into its place, where it becomes the real button; a hand waits there for the tap. Introductions wait for their turn
// (Turns).

#include "game/core/words.h"

class FoldingButton;

class ButtonIntroductionPanel : public Component {
 public:
  static constexpr float INITIAL_DELAY = 0.35f, FLY_DURATION = 1.4f, SCALE_IN_DURATION = 0.3f, PULSATE_DURATION = 0.3f,
                         PULSATE_SCALE_DURATION = 1.3f;

  Ref<Object> finalUIButton;       // the real one
  Ref<Object> introductionButton;  // what stands for it and flies
  Ref<Object> closeButton;         // shown at the end
  TemplateName starsParticles;
  float beamDuration = 0;  // seconds between the jump and the flight
  float bow = 0;           // how far above the straight way it flies, in its own units
  Ref<Group> shade;        // dims the screen meanwhile
  Ref<Object> light;       // behind what is new; follows it and stays behind the button
  Ref<Object> trail;       // its children are the steps
  Ref<Object> pointer;     // put on the button at the end, made for one that is `pointerSize` wide and at the right
  float pointerSize = 190;
  Ref<FoldingButton> fold;  // that hides the button, or is it
  FIELDS(finalUIButton, introductionButton, closeButton, starsParticles, beamDuration, bow, shade, light, trail, pointer, pointerSize, fold)

  void OnDisabled() override;
  void StartIntroductionSequence(std::function<void()> onBegin = {});  // until then it can be lost
  void IntroduceButton();
  void Close() { object().SetActive(false); }
  void LowerButton();  // among the others again

 private:
  Routine TakeTurn();
  void Fly();
  void FlyTo(float part);
  void Arrive();
  void PointAtButton();
  void RaiseButton();
  void ShowButton(bool show);
  void Burst(Object& parent, Vec3 place);
  void ScaleIn(Object& target, std::function<void()> then = {});

  std::function<void()> onBegin_;
  Vec3 flownFrom_{0, 0, 0}, restScale_{1, 1, 1}, restPlace_{0, 0, 0};
  Ref<engine::Canvas> raised_;
  Subscription tapped_ = 0;
};
