#pragma once
// Two grown pets meet: they walk up to each other, one tells something, the other answers, and after six seconds both go their ways.
// Whoever is taken away on the way or in the middle of it ends the meeting for both.

#include "game/things/activity.h"

class ActionMeetupController : public Activity {
 public:
  static constexpr float TALK_DURATION = 3, MOST_APART_IN_DEPTH = 0.55f, MOST_APART_SIDEWAYS = 0.45f;  // beyond twice the offset
  float xOffset = 1.8f;  // half the distance of two pets that talk: noses touch, and no head hides a face
  MORE_FIELDS(Activity, xOffset)

  void AssignPetToAction(PetBehaviour& pet) override;
  bool CanPetBeAssigned() override { return true; }
  bool CanPetBeSnappedOn() override { return false; }  // there is nothing to be put on
  void ResetActionController(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void ResetObject() override {}

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  struct PetMeetPair {
    Ref<PetBehaviour> pet1, pet2;  // who began; who was asked
    bool pet1ReachedTarget = false, pet2ReachedTarget = false, wasRepositioned = false;
  };
  PetMeetPair* Find(const PetBehaviour& pet);
  void MovePairToMeetupTarget(PetMeetPair& pair) const;
  bool AreCloseEnough(const PetMeetPair& pair) const;
  bool LookForAvailableReposition(PetMeetPair& pair) const;
  Routine Talk(PetBehaviour& pet, bool begins);
  static void FinishConversation(PetBehaviour& pet);

  std::vector<PetMeetPair> petMeetPairs_;
};
