#pragma once
// The first pet of each room teaches the game. The dog walks the player through fixed steps: hatch, feed, give water, put to bed, a
// mini-game, toilet, bath. Whoever doesn't find out what it wishes for is shown it after some seconds, and again whenever it didn't
// work: a hand carries the pet there or taps its bubble; others point at the sun over its bed, stroke it, and tap the arrow that leads to a
// present out of sight.
//
// The first cat and the first bunny only ask for their needs in a fixed order until their room has reached level 3.

#include "game/pets/room_pet_behaviour.h"

namespace Room::Pet {

class TutorialDog : public ::Pet::RoomPetBehaviour {
 public:
  static constexpr float SHOWN_AFTER = 8, SHOWN_AFTER_IF_EASY = 4;  // seconds
  Ref<Object> dragTutorialHand, tapTutorialHand, petTutorialHand, cradleTapTutorialHand, wakeUpTutorialHand, leftTutorialHand,
      rightTutorialHand;
  Ref<NeedGift> bedGiftBox, arcadeGiftBox;
  MORE_FIELDS(::Pet::RoomPetBehaviour, dragTutorialHand, tapTutorialHand, petTutorialHand, cradleTapTutorialHand, wakeUpTutorialHand,
              leftTutorialHand, rightTutorialHand, bedGiftBox, arcadeGiftBox)

  void OnFrame() override;
  bool TutorialFinished() override { return tutorialProgress >= MAX_TUTORIAL_STEP; }
  void UpdateTutorial() override;
  void DisableTutorialHands() override;
  void IncreaseTutorialStep() override;
  void SetDraggingLearned() override { draggingLearned_ = true; }
  bool CanSleepDuringTutorial() override { return tutorialProgress > 5 || tutorialProgress == 3; }
  void FinishTutorial();  // for developers

 private:
  void GiveXpOnce(int step);
  void ShowBed();
  void LeadTo(State care);
  void LeadToBed();
  void LeadToArcade();
  Ref<Object> FindHelpfulHand() const;
  Ref<Object> FindWayTo(Vec3 place) const;
  bool IsBeingStroked() const;

  Ref<Object> hand_;  // which helps now
  float waited_ = 0;  // for the player to find out
  int prevTutorialIndex_ = -1;
  bool draggingLearned_ = false;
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
