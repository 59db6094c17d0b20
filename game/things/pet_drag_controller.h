#pragma once
// PetDragController: the player takes a pet by pressing and dragging it, carries it across the room and lets it go, on an activity
// or on the floor. The pet keeps its height; the finger's height on the screen is its depth in the room.
//
// Until it is lifted it goes on with what it does: a tap or a stroke pleases it and disturbs nothing.

#include "game/core/scene_drag_info.h"
#include "game/pets/pet_behaviour.h"
#include "game/things/pickup_object.h"

class ActionColliderTrigger;

class PetDragController : public PickupObject {
 public:
  static constexpr float CLICK_TIME_TRESHOLD = 0.1f;
  static constexpr float CATCH_UP = 0.15f;  // seconds until a lifted pet is where the finger is
  static constexpr int CARRIED = 100;       // drawn over everything in the room

  Ref<PetBehaviour> petBehaviour;
  float holdThreshold = 0;  // with hasPickupThreshold: seconds of a drag until the pet is lifted
  bool hasPickupThreshold = false;
  Table<SceneDragInfoSO> dragInfoSO;
  FIELDS(petBehaviour, holdThreshold, hasPickupThreshold, dragInfoSO)

  void OnPointerDown(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;
  void OnFrame() override;

  void PerformPlacement(bool shouldPerform) override;
  void Place(bool perform);
  void Put(bool perform);  // onto the nearest activity that takes the pet, or down
  ActionColliderTrigger* FindClosestAction() const;
  void ResetActionColliders();
  void AddActionColliderTrigger(ActionColliderTrigger& trigger);
  void RemoveActionColliderTrigger(const ActionColliderTrigger& trigger);
  bool IsDragging() const { return isDragging_; }

 private:
  bool MayStart() const;
  void ExecuteOnPointerDownActions();
  void Lift();
  void MovePet();
  void UpdateCamera();
  float FingerDepth(Vec2 finger) const;  // what its height on the screen means
  Vec3 FingerPoint(Vec2 finger, Vec3 atDepthOf) const;

  bool isDragging_ = false, lifted_ = false;
  bool wasCarried_ = false;  // by the latest press
  float zOffset_ = 0, timeSinceHold_ = 0;
  double dragStartTime_ = 0, liftTime_ = 0;
  Vec2 pressedAt_{0, 0};
  int dragTweenId_ = 0;
  Vec3 clickOffset_{0, 0, 0};
  std::vector<Ref<ActionColliderTrigger>> actionColliders_;  // the drop targets that the pet is in
};
