#pragma once
// ActionColliderTrigger: the drop target of an activity: a volume that notices a carried pet, lights the object up in a "can" or
// "cannot" colour, and decides whether the pet may be let go there. A pet is known by its collider tagged "Highlighter". When the object
// itself is carried, it is brought to the pets that the volume meets.

#include "game/core/life/object_highlight_controller.h"
#include "game/pets/pet_behaviour.h"
#include "game/things/object_drag_controller.h"

class ActionColliderTrigger : public Component {
 public:
  Ref<ActionControllerBase> actionController;
  Ref<ObjectDragController> objectDragController;  // if the object can be carried
  Ref<ObjectHighlightController> highlightController;
  FIELDS(actionController, objectDragController, highlightController)

  void OnTriggerStay(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  void OnFrame() override;
  void OnDisabled() override;

  bool CanPerform(PetBehaviour& pet);           // the drop rule
  bool CanPetPerformAction(PetBehaviour& pet);  // the pet's side of it
  void ChangeClosestPet(PetBehaviour* pet);
  void ResetValues();
  ActionControllerBase* GetActionController() const { return actionController.get(); }
  ObjectDragController* GetObjectDragController() const { return objectDragController.get(); }
  PetBehaviour* GetCurrentPet() const { return currentPet_.get(); }

 private:
  static PetBehaviour* PetOf(Collider& collider);
  Ref<PetBehaviour> currentPet_;  // for which the outline shows
};
