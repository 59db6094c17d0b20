#pragma once
// The first pet of each room teaches the game. The dog walks the player through fixed steps (hatch, feed, give water, put to bed, a
// mini-game, toilet, bath) with hands that point at what to do. The first cat and the first bunny only ask for their needs in a
// fixed order until their room has reached level 3.

#include "game/pets/room_pet_behaviour.h"

namespace Room::Pet {

class TutorialDog : public ::Pet::RoomPetBehaviour {
 public:
  Ref<Object> dragTutorialHand, tapTutorialHand, petTutorialHand, cradleTapTutorialHand;
  Ref<NeedGift> bedGiftBox, arcadeGiftBox;
  MORE_FIELDS(::Pet::RoomPetBehaviour, dragTutorialHand, tapTutorialHand, petTutorialHand, cradleTapTutorialHand, bedGiftBox, arcadeGiftBox)

  bool TutorialFinished() override { return tutorialProgress >= MAX_TUTORIAL_STEP; }
  void UpdateTutorial() override;
  void SetTappingLearned() override;
  void ActivatePettingTutorialHand() override;
  void DisableTutorialHands() override;
  void IncreaseTutorialStep() override;
  void SetDraggingLearned() override;
  bool CanSleepDuringTutorial() override { return tutorialProgress > 5 || tutorialProgress == 3; }
  void ShowTutorialHandIfNeeded();
  void FinishTutorial();  // for developers

 private:
  void GiveXpOnce(int step);
  void LeadToBed();
  void LeadToArcade();
  void ShowHandAfter(const Ref<Object>& hand, float seconds);

  int tutorialHandCallId_ = 0, prevTutorialIndex_ = -1;
  bool draggingLearned_ = false, tappingLearned_ = false;
};

class TutorialCat : public ::Pet::RoomPetBehaviour {
 public:
  MORE_FIELDS(::Pet::RoomPetBehaviour)
  void FinishTutorial();
};
class TutorialBunny : public ::Pet::RoomPetBehaviour {
 public:
  MORE_FIELDS(::Pet::RoomPetBehaviour)
  void FinishTutorial();
};

}  // namespace Room::Pet
