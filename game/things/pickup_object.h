#pragma once
// PickupObject: base of everything the player picks up, pets and things alike: it is pressed, follows the finger across the room, and
// is let go. Only one can be pressed at a time.
//
// What is held keeps its height and its offset to the finger. The finger's height on the screen is its depth in the room, and near an
// edge of the screen the view goes along.

#include "game/core/fingers.h"
#include "game/core/scene_drag_info.h"
#include "game/pets/neighbours.h"

class PickupObject : public PetHandle {
 public:
  static constexpr float CLICK_TIME_TRESHOLD = 0.1f;  // seconds; a press that ends sooner is a tap

  float holdThreshold = 0;  // with hasPickupThreshold: seconds until it follows the finger
  bool hasPickupThreshold = false;
  Table<SceneDragInfoSO> dragInfoSO;
  FIELDS(holdThreshold, hasPickupThreshold, NEEDED(dragInfoSO))

  static inline Ref<PickupObject> lastPickedObject;
  static inline bool anyObjectIsClicked = false;

  void OnEnded() override;  // a thing that ends while it is held frees the player's hand
  void BecomeLastPicked() override { lastPickedObject = this; }
  Vec2 Finger() const { return engine::Pointer::Event(finger_).position; }  // on the screen, the one that holds it

 protected:
  // --- the press ----------------------------------------------------------------------------------
  virtual void ExecuteOnPointerDownActions();  // the drag begins
  void Press(const PointerEvent& event);
  bool LostItsFinger() const { return !Fingers::IsDown(finger_); }                            // whose release was swallowed
  bool IsHeldBy(const PointerEvent& event) const { return clicked_ && event.id == finger_; }  // other fingers may touch it too
  void StartAtOnce();                                                                         // a finger that moves need not wait
  bool EndPress();  // true: it was only a tap, and nothing is held
  void FreeHand();  // others can be pressed again, and the view scrolled

  // --- carrying -----------------------------------------------------------------------------------
  bool FollowsFinger();                       // every frame of a drag; false while it is too short
  void Grip(Vec3 at) { Grip(at, Finger()); }  // from here on it keeps this offset to the finger
  void Grip(Vec3 at, Vec2 finger);            // or to where the finger was
  Vec3 FollowFinger(Vec3 at) const;
  void ScrollAtEdge(Vec3 at, float margin, float fastest, float speed = 1) const;  // margin: part of the screen's width
  void HoldAt(float height);  // instead of the grip: there is the finger, sideways in the middle
  Vec3 FingerPoint(Vec3 atDepthOf) const { return PointBehind(Finger(), atDepthOf); }

  bool clicked_ = false;  // a press on this very thing is in progress
  bool isDragging_ = false, lifted_ = false;
  float timeSinceHold_ = 0;

 private:
  float DepthOf(Vec2 finger) const;  // what its height on the screen means
  static Vec3 PointBehind(Vec2 finger, Vec3 atDepthOf);
  float MinX(float depth) const { return dragInfoSO->minX - depth * dragInfoSO->minXModByZ; }
  float MaxX(float depth) const { return dragInfoSO->maxX + depth * dragInfoSO->maxXModByZ; }

  double dragStartTime_ = 0;
  int dragTweenId_ = 0, finger_ = -1;
  float zOffset_ = 0;
  Vec3 clickOffset_{0, 0, 0};
};
