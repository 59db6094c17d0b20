#pragma once
// PetDragController: the player takes a pet by pressing and dragging it, carries it across the room and lets it go, on an activity
// or on the floor.
//
// Until it is lifted it goes on with what it does: a tap or a stroke pleases it and disturbs nothing.

#include "game/pets/pet_behaviour.h"
#include "game/things/pickup_object.h"

class ActionColliderTrigger;

class PetDragController : public PickupObject {
 public:
  static constexpr float CLICK_TIME_TRESHOLD = 0.1f;  // seconds; then it waits for `holdThreshold` to pass
  static constexpr int CARRIED = 100;                 // drawn over everything in the room
  static constexpr float AIMED = 0.13f;               // as near to a thing, as a part of the screen's height,
  static constexpr float ABOVE = 0.3f;                // or so much higher: there the pet hangs over it

  Ref<PetBehaviour> petBehaviour;
  MORE_FIELDS(PickupObject, NEEDED(petBehaviour))

  void OnPointerDown(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;
  void OnFrame() override;

  void PerformPlacement(bool shouldPerform) override;
  void Place(bool perform);
  void Put(bool perform);  // onto the nearest activity that takes the pet, or down
  ActionColliderTrigger* FindClosestAction() const;
  bool IsShownItsWish() const;
  void ResetActionColliders();
  void AddActionColliderTrigger(ActionColliderTrigger& trigger);
  void RemoveActionColliderTrigger(const ActionColliderTrigger& trigger);
  bool IsDragging() const { return isDragging_; }

 protected:
  bool wasCarried_ = false;  // by the latest press

 private:
  bool MayStart() const;
  void ExecuteOnPointerDownActions() override;
  void Lift();

  std::vector<Ref<ActionColliderTrigger>> actionColliders_;  // the drop targets that the pet is in
};
