#pragma once
// PickupObject: base of everything the player picks up, pets and things alike: it is pressed, follows the finger across the room, and
// is let go. Only one can be pressed at a time.
//
// What is held keeps its height and its offset to the finger. The finger's height on the screen is its depth in the room, and near an
// edge of the screen the view goes along. A finger that was quicker than the lift is caught up with at once, but not in one leap.

#include "game/core/fingers.h"
#include "game/core/scene_drag_info.h"
#include "game/pets/neighbours.h"

class PickupObject : public PetHandle {
 public:
  static constexpr float CATCH_UP = 0.15f;  // seconds until it is where the finger is

  float holdThreshold = 0;  // with hasPickupThreshold: seconds until it follows the finger
  bool hasPickupThreshold = false;
  Table<SceneDragInfoSO> dragInfoSO;
  FIELDS(holdThreshold, hasPickupThreshold, NEEDED(dragInfoSO))

  static inline Ref<PickupObject> lastPickedObject;
  static inline bool anyObjectIsClicked = false;

  void OnEnded() override;  // a thing that ends while it is held frees the player's hand
  void BecomeLastPicked() override { lastPickedObject = this; }
  bool IsHeld() const { return clicked_ || isDragging_; }
  Vec2 Finger() const { return engine::Pointer::Event(finger_).position; }    // on the screen, the one that holds it
  Vec2 FingerSpeed() const { return engine::Pointer::Event(finger_).speed; }  // pixels a second

 protected:
  // --- the press ----------------------------------------------------------------------------------
  virtual void ExecuteOnPointerDownActions();                                                 // the drag begins
  void Press(const PointerEvent& event, float longestTap);                                    // in seconds; who holds longer takes it
  bool LostItsFinger() const { return !Fingers::IsDown(finger_); }                            // whose release was swallowed
  bool IsHeldBy(const PointerEvent& event) const { return clicked_ && event.id == finger_; }  // other fingers may touch it too
  void StartAtOnce();                                                                         // a finger that moves need not wait
  bool EndPress(const PointerEvent& event);  // true: it was only a tap, and nothing is held
  void FreeHand();                           // others can be pressed again, and the view scrolled

  // --- carrying -----------------------------------------------------------------------------------
  bool FollowsFinger();  // every frame of a drag; false while it is too short
  void Grip(Vec3 at);    // from here on it keeps the offset that it had to the finger when it was pressed
  Vec3 FollowFinger(Vec3 at) const;
  void ScrollAtEdge(Vec3 at, float margin, float fastest, float speed = 1) const;  // margin: part of the screen's width
  void HoldAt(float height);  // instead of the grip: there is the finger, sideways in the middle
  Vec3 FingerPoint(Vec3 atDepthOf) const { return PointBehind(Finger(), atDepthOf); }

  bool clicked_ = false;  // a press on this very thing is in progress
  bool isDragging_ = false, lifted_ = false;
  float timeSinceHold_ = 0, longestTap_ = 0;

 private:
  float DepthOf(Vec2 finger) const;  // what its height on the screen means
  static Vec3 PointBehind(Vec2 finger, Vec3 atDepthOf);
  float MinX(float depth) const { return dragInfoSO->minX - depth * dragInfoSO->minXModByZ; }
  float MaxX(float depth) const { return dragInfoSO->maxX + depth * dragInfoSO->maxXModByZ; }

  Vec2 pressedAt_{0, 0};
  double gripTime_ = 0;
  int dragTweenId_ = 0, finger_ = -1;
  float zOffset_ = 0;
  Vec3 clickOffset_{0, 0, 0};
};
