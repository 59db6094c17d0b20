#pragma once
// The big ball. The player carries and throws it; pets kick it about, each from its own side, but near an end of the room always back
// towards the middle.

#include "game/things/activity.h"
#include "game/things/object_drag_controller.h"
#include "game/things/throwable_object.h"

class BallController : public Activity {
 public:
  static constexpr float NEAR_THE_END = 10;  // of the room

  Ref<ObjectDragController> objectDragController;
  Ref<ThrowableObject> throwableObject;
  Vec2 xRangeToKick{-33, 57};  // where it may be kicked or sent by a portal
  float kickForce = 100;
  float kickDelay = 1;  // seconds until the next kick
  float offset = 1.9f;  // between the ball and who kicks it
  MORE_FIELDS(Activity, NEEDED(objectDragController), NEEDED(throwableObject), xRangeToKick, kickForce, kickDelay, offset)

  void OnCreated() override;
  bool CanPetBeAssigned() override;
  void AssignPetToAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override { return GetWalkPosition(assignedPet ? *assignedPet : pet, false); }
  void ResetObject() override { objectDragController->EnableDrag(); }

  Vec3 GetWalkPosition(PetBehaviour& pet, bool assign);
  bool PosIsInKickRange(Vec3 position) const { return position.x >= xRangeToKick.x && position.x <= xRangeToKick.y; }
  bool IsInRange() const { return PosIsInKickRange(object().Position()) && !objectDragController->IsInShelf(); }
  bool CanTrigger(const PetBehaviour* pet) const;
  bool IsClicked() const { return throwableObject->IsClicked(); }

  // --- for portals --------------------------------------------------------------------------------
  bool CanBeMovedWithPortal(PetBehaviour& pet, Vec3 target);
  void ScaleIn(float duration);
  void ScaleOut(float duration);
  void ResetScale();

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  bool IsNearEnough(PetBehaviour& pet);
  void Kick(PetBehaviour& pet);
  Vec3 initialScale_{1, 1, 1};
};
