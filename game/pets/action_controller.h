#pragma once
// The contract between a pet and an activity.
//
// Everything a pet can do with something in a room (sleep in a bed, eat from a bowl, play with a toy) is an action controller on
// the activity's object. Each serves one State, which names what the pet does, the activity and the need at once. A pet comes to
// an activity on three roads: it walks there by itself or for a need, the player drops it there, or the object is brought to it.

#include <map>
#include <vector>

#include "game/pets/pet_types.h"

class PetBehaviour;

class ActionControllerBase : public Component {
 public:
  NAMED_ENUM_IN_CLASS(ActionAccessType, Randomizable = 0,  // an idle pet may choose it
                      NotRandomizable = 1,                 // only for a need, by a tap or a drop
                      SnappableOnly = 2)                   // only by dropping a pet on it; takes every pet

  ActionAccessType actionAccessType = ActionAccessType::Randomizable;
  PetTypes::State actionType = PetTypes::State::None;
  PetTypes::Stage minStageRequired = PetTypes::Stage::Child;
  FIELDS(actionAccessType, NEEDED(actionType), minStageRequired)
  Ref<PetBehaviour> assignedPet;  // walking to, snapping onto or doing this activity

  // How pets come here. The class says so in its constructor, not content.
  float nearEnough = kInfinity;  // a walk that ends farther from the start position is given up
  bool glides = false;           // one that ends nearer slides onto it
  bool petsRunHere = false;      // grown ones
  bool needsMouth = false;       // a pet drops the small ball first

  void OnCreated() override { Register(); }

  virtual void AssignPetToAction(PetBehaviour& pet);       // sends the pet walking here
  virtual void CancelPetGoingToAction(PetBehaviour* pet);  // the assigned pet is not coming
  virtual bool CanPetBeAssigned() = 0;
  virtual bool CanPetBeSnappedOn() = 0;
  virtual Object* GetTargetObject() = 0;
  virtual void OnSnapPetToAction(PetBehaviour& pet) = 0;  // a dropped pet starts its flight
  virtual void ResetActionController(PetBehaviour& pet) = 0;
  virtual void ResetActionControllerMidAction(PetBehaviour& pet) = 0;
  // Where the pet starts; infinite when there is no such place. May reserve a place: ask once for each way there.
  virtual Vec3 GetActionStartPosition(PetBehaviour& pet) = 0;
  virtual void ExecuteActionSequence(PetBehaviour& pet) = 0;

  ActionAccessType GetActionAccessType() const { return actionAccessType; }
  PetTypes::State GetActionType() const { return actionType; }
  PetTypes::Stage GetMinStageRequired() const { return minStageRequired; }

  // --- the scene's registry: the first controller of a State wins --------------------------------
  static void InitializeStaticList() { sceneActions.clear(); }
  static ActionControllerBase* GetSpecificAction(PetTypes::State state);
  static std::vector<ActionControllerBase*> GetAllAvailableActions(bool isAdult);

 protected:
  void Register();

 private:
  static inline std::vector<Ref<ActionControllerBase>> sceneActions;  // in order of registration
};

// An activity bound to an object.
class ActionWithObject : public ActionControllerBase {
 public:
  Ref<Object> targetObject;
  std::vector<Ref<Object>> dynamicPositions;  // candidate start places; the nearest to the pet counts
  float actionCooldownAfterPetDraggedIn = 0;  // after a drop no other pet is sent here for so long
  MORE_FIELDS(ActionControllerBase, targetObject, dynamicPositions, actionCooldownAfterPetDraggedIn)

  bool CanPetBeAssigned() override { return !assignedPet && !IsAssignBlockedByPlayer(); }
  bool CanPetBeSnappedOn() override;
  Object* GetTargetObject() override { return targetObject.get(); }
  void OnSnapPetToAction(PetBehaviour& pet) override;
  void ResetActionController(PetBehaviour& pet) override;
  void ResetActionControllerMidAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  bool IsAssignBlockedByPlayer() const;

  // Put the object back to rest at once, without coins.
  virtual void ResetObjectMidAction(PetBehaviour& pet) = 0;
  virtual void ResetObject() = 0;

 protected:
  double lastTimeWasPetDraggedOn_ = 0;  // game time; 0 = never
};

// An activity of an invisible point.
class ActionWithoutObject : public ActionControllerBase {
 public:
  bool CanPetBeAssigned() override { return true; }
  bool CanPetBeSnappedOn() override { return true; }
  Object* GetTargetObject() override { return nullptr; }
  void OnSnapPetToAction(PetBehaviour& pet) override;
  void ResetActionController(PetBehaviour& pet) override { CancelPetGoingToAction(&pet); }
  void ResetActionControllerMidAction(PetBehaviour& pet) override { ResetControllerMidAction(pet); }
  virtual void ResetControllerMidAction(PetBehaviour& pet) = 0;
};
