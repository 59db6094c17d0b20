#pragma once
// ObjectDragController: lets the player pick up a thing, carry it across the room or onto the shelf, and put it down. A thing that pets
// use can be brought to them: whoever it is put before goes and uses it. Where it stands is kept in a record, so that it is found there
// the next time.
//
//   "components": { "WalkObstacle": {}, "ObjectDragController": { "objectToLift": "Look", "dragCollider": "Look/Touch" } }
//
// An activity says `DisableDrag` while somebody plays and `EnableDrag` when the thing is free again. Whoever wants to know of a tap
// listens to `OnClickEvent`.

#include "game/core/draggable.h"
#include "game/core/ground/trigger_collision_detector.h"
#include "game/core/life/custom_shadow.h"
#include "game/core/life/rotate_according_to_movement.h"
#include "game/core/sound/sound_name.h"
#include "game/things/pickup_object.h"

class ActionColliderTrigger;
class ThrowableObject;

class ObjectDragController : public PickupObject, public Draggable, public Nudgeable {
 public:
  NAMED_ENUM_IN_CLASS(DropSoundOption, DefaultSound = 0, CustomSound = 1, NoSound = 2)
  static constexpr const char* DEFAULT_DROP_SOUND = "VQ-item-on-shelf";
  static constexpr const char* DEFAULT_SHELF_DROP_SOUND = "VQ-item-on-shelf-drop";
  static constexpr const char* DEFAULT_SHELF_ENTER_SOUND = "VQ-item-on-shelf";
  static constexpr float CLICK_TIME_TRESHOLD = 0.35f;  // seconds; small fingers press long, and most things do something when tapped
  static constexpr float SET_CAN_MOVE_DELAY = 0.2f;
  static constexpr float DEPTH_AWAY_FROM_WALL = 1.4f;  // of its obstacle, at most
  static constexpr float SLIDE_SPEED = 8;              // to where there is room

  bool isShelfItem = true;                                              // may stand on the shelf
  bool saveAsMapItem = false;                                           // if not: whether its place is kept
  Ref<Object> objectToLift;                                             // the part that rises in the hand
  float liftHeight = 0.4f, liftDuration = 0.2f, placeDuration = 0.15f;  // 0: it isn't lowered
  Ref<CustomShadow> customShadow;
  engine::LayerMask activeLayersOnClick{0};  // what fingers feel meanwhile
  Ref<Object> objectsParentContainer;        // gets it back from the shelf; none: its parent stays
  float shelfSizeReduce = 1;                 // its size there
  float shelfHeightOffset = 0, shelfZOffset = 0;
  Ref<Object> rendererTransform;  // what is seen of it, and stands on the board
  Signal<> onShelfEnterEvent, onShelfExitEvent, onPlacementFinish;
  Ref<AudioSource> audioSource;
  DropSoundOption dropSoundOption = DropSoundOption::DefaultSound;
  std::vector<Sounds::SoundName> customDropSounds;
  Ref<ActionColliderTrigger> actionColliderTrigger;  // of the activity that it is
  Ref<Collider> actionCollider;
  Ref<TriggerCollisionDetector> triggerCollisionDetector;
  Ref<Collider> dragCollider, clickCollider;  // where it is taken; where it is tapped, if only there
  MORE_FIELDS(PickupObject, isShelfItem, saveAsMapItem, objectToLift, liftHeight, liftDuration, placeDuration, customShadow,
              activeLayersOnClick, objectsParentContainer, shelfSizeReduce, shelfHeightOffset, shelfZOffset, rendererTransform,
              onShelfEnterEvent, onShelfExitEvent, onPlacementFinish, audioSource, dropSoundOption, customDropSounds, actionColliderTrigger,
              actionCollider, triggerCollisionDetector, dragCollider, clickCollider)

  Signal<> OnClickEvent;

  void OnCreated() override;
  void OnFirstRun() override;
  void OnDisabled() override;
  void OnEnded() override;
  void OnPointerDown(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnFrame() override;

  // --- for activities -----------------------------------------------------------------------------
  void DisableDrag();  // puts it down if it is held
  void EnableDrag() { canDrag_ = true; }
  bool IsDragEnabled() const { return canDrag_; }
  bool IsInShelf() const { return inShelf_; }

  // --- putting it down ----------------------------------------------------------------------------
  void Place(bool executeOnPointerUpActions) override;  // false: it flies on, and settles later
  void PerformPlacement(bool shouldPerform) override { Place(shouldPerform); }
  void PlaceObject();  // settles it where it has come to rest
  void SetInMotion();  // something else than the player moves it: it is in nobody's way until it settles again
  void SetProperlyPlaced();
  void ResetProperlyPlaced() override { wasProperlyPlaced_ = false; }
  bool WasObjectProperlyPlaced() const { return wasProperlyPlaced_; }
  void ResetPositionAndScale();  // as it stood when the scene began
  void SetInitialValues();
  void SetInitialHeight();
  void FlyFromHand();  // the thing itself is where its lifted part was
  void CancelTween();
  void SetShadowActiveState(bool shown);

  // --- on the shelf, which calls these -------------------------------------------------------------
  void OnShelfEnter(bool playSound);
  void OnShelfExit();
  Vec3 GetRendererPosDiff() const;

  // --- pets below it, told by its drop target ------------------------------------------------------
  void AddCollidedPet(PetBehaviour& pet);
  void RemoveCollidedPet(const PetBehaviour& pet);
  void RemoveAllCollidedPets();
  void CallPerformAction();

  // --- as something that can be dragged and nudged --------------------------------------------------
  bool IsDragging() const override { return isDragging_; }
  Vec3 DragPosition() const override { return object().Position(); }
  Component& AsComponent() override { return *this; }
  void SetAreaObject(Object& area) override { areaColliderGO_ = &area; }
  bool CanOffset() const override;
  bool CanOffsetThrowable() const override;
  void SetOffset(Vec3 offset) override;

 private:
  bool MayStart() const;
  bool IsShelfClosed() const;  // it stands there, and nobody may take it
  void ExecuteOnPointerDownActions() override;
  void Lift();
  void Carry();
  void PutDown();
  void ChangeObjectAltitude(float to, float duration, bool placing);
  void PlayDropSound();
  void PlaySound(const std::string& name);
  void Restore();  // where it stood when the scene was left
  bool RestoreToShelf();
  Routine SettleAtStart();
  Routine OnObjectPlace();
  void Settle();
  void SlideTo(Vec3 place);
  void SetInTheWay(bool inTheWay);  // of who walks
  void FitObstacle();
  void DisableThrowableObject(bool state);
  void SetActivityOpen(bool open);  // on the shelf nobody uses it, and it is in nobody's way
  void ChangeClosestPet();

  Ref<ThrowableObject> throwable_;
  Ref<RotateAccordingToMovement> rolling_;
  Ref<engine::Body> body_;
  Ref<engine::WalkObstacle> obstacle_;
  Ref<Object> areaColliderGO_;
  std::vector<Ref<PetBehaviour>> collidedPets_;
  RoutineHandle settling_;
  bool canDrag_ = true, inShelf_ = false, returnFromShelf_ = false;
  bool wasProperlyPlaced_ = false, firstOffsetGranted_ = false;  // since it was picked up; ever
  bool initialValuesSet_ = false;
  static inline int canMoveDelayTweenId = 0;  // of the view, for whatever was put down last
  int heightTween_ = 0;
  Vec3 liftedRestsAt_{0, 0, 0};  // where that part is while nobody lifts it
  float obstacleDepth_ = 0;  // as it was made
  Vec3 initialPos_{0, 0, 0}, initialScale_{1, 1, 1}, rendererWorldPosDiff_{0, 0, 0};
  std::optional<Vec3> shelfPosition_;  // where it stands there
};
