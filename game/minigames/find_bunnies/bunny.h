#pragma once
// Bunny: a little one that hides at the fair. Who taps it has found it: it claps, flies into the magician's hat and comes out in a seat.

#include "game/core/skeleton/skeleton_components.h"

namespace FindBunnies {

class Bunny : public Component {
 public:
  static constexpr float SEATED_SCALE = 0.17f;
  static constexpr int ABOVE_ALL = 500;  // drawing order of one that was found

  Ref<Object> hintParticles, tutorialHand;
  TemplateName hintRingPrefab;
  FIELDS(hintParticles, tutorialHand, hintRingPrefab)

  void OnFirstRun() override;
  void OnPointerClick(PointerEvent&) override;

  void EnableHint();
  void DisableHint();
  void EnableTutorialHand();
  void DisableTutorialHand();
  bool TutorialHandActive() const { return tutorialHand && tutorialHand->IsActive(); }
  bool WasClicked() const { return wasClicked_; }

 private:
  void Find();
  void FlyToUi();
  void Land();
  bool wasClicked_ = false;
  Ref<Object> trail_;
};

}  // namespace FindBunnies
