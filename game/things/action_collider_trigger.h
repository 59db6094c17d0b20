#pragma once
// ActionColliderTrigger: the drop target of an activity: a volume that notices a carried pet, lights the object up in a "can" or
// "cannot" colour, and decides whether the pet may be let go there. A pet is known by its collider tagged "Highlighter".

#include "game/core/life/object_highlight_controller.h"
#include "game/pets/pet_behaviour.h"

class ActionColliderTrigger : public Component {
 public:
  Ref<ActionControllerBase> actionController;
  Ref<ObjectHighlightController> highlightController;
  FIELDS(actionController, highlightController)

  void OnTriggerStay(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  void OnFrame() override;
  void OnDisabled() override;

  bool CanPerform(PetBehaviour& pet);           // the drop rule
  bool CanPetPerformAction(PetBehaviour& pet);  // the pet's side of it
  void ChangeClosestPet(PetBehaviour* pet);
  void ResetValues();
  ActionControllerBase* GetActionController() const { return actionController.get(); }
  PetBehaviour* GetCurrentPet() const { return currentPet_.get(); }

 private:
  static PetBehaviour* PetOf(Collider& collider);
  Ref<PetBehaviour> currentPet_;  // for which the outline shows
};
