// A thing in the player's hand: pressed, lifted, carried and put down. Where it then comes to rest: object_placement.cpp.

#include "game/things/object_drag_controller.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/things/action_collider_trigger.h"
#include "game/things/shelf.h"
#include "game/things/throwable_object.h"

REGISTER_COMPONENT(ObjectDragController)
    .Operation("DisableDrag", &ObjectDragController::DisableDrag)
    .Operation("EnableDrag", &ObjectDragController::EnableDrag);

// --- press and release --------------------------------------------------------------------------

bool ObjectDragController::IsShelfClosed() const { return inShelf_ && !(Shelf::instance && Shelf::instance->ShelfEnabled()); }

// Asked again at press, drag, lift and release, since input may become blocked or the shelf may
// close in between.
bool ObjectDragController::MayStart() const { return canDrag_ && !IsShelfClosed() && !GameManager::instance->InputShouldBeBlocked(); }

void ObjectDragController::OnPointerDown(PointerEvent& event) {
  // A hit on a child of the collider's object counts too; a collider that isn't set matches
  // nothing.
  const auto isOn = [&](const Ref<Collider>& part) { return part && event.target && event.target->IsInside(part->object()); };
  if (!MayStart() || anyObjectIsClicked || !(isOn(dragCollider) || isOn(clickCollider))) return;
  Press(event, CLICK_TIME_TRESHOLD);
  // Who is still on its way here gives up. Who is busy with the thing stays.
  ActionControllerBase* activity = actionColliderTrigger ? actionColliderTrigger->GetActionController() : nullptr;
  if (activity && activity->assignedPet && activity->assignedPet->GetCurrentState() == PetTypes::State::WalkingToAction)
    activity->CancelPetGoingToAction(activity->assignedPet.get());
}

void ObjectDragController::OnDrag(PointerEvent& event) {
  // A movement that no longer passes for a tap starts the drag at once.
  if (IsHeldBy(event) && MayStart() && !event.IsTap(CLICK_TIME_TRESHOLD)) StartAtOnce();
}

void ObjectDragController::OnPointerUp(PointerEvent& event) {
  if (!IsHeldBy(event)) return;
  const bool wasTap = EndPress(event);
  // Comes before the check below, so a carried thing is put down even if input has been blocked
  // meanwhile.
  if (!wasTap) Place(true);
  if (!MayStart()) return;
  if (throwable_) throwable_->Release(wasTap);
  // With a click collider the finger must be released on exactly that object, while without one
  // any tap will do.
  if (wasTap && (!clickCollider || event.target == &clickCollider->object())) OnClickEvent();
}

void ObjectDragController::ExecuteOnPointerDownActions() {
  // Things may have changed since the press; then the hand is freed and nothing below is switched.
  if (!MayStart()) return FreeHand();
  PickupObject::ExecuteOnPointerDownActions();
  PetNeighbours::clickedObject.Answer(*this, [this] { return &object(); });
  wasProperlyPlaced_ = false;
  // The routine from the last time it was put down must not go on placing a thing that is in the
  // hand again.
  settling_.Stop();
  SetInTheWay(false);
  // Place switches this collider and the camera's layers back, so a drag that started here has to
  // end there.
  if (dragCollider) dragCollider->SetEnabled(false);
  if (CameraMovementController::instance) CameraMovementController::instance->ChangeRaycasterLayers(activeLayersOnClick);
}

void ObjectDragController::DisableDrag() {
  canDrag_ = false;
  // A thing already carried is put down properly, as if the finger had let go; one merely pressed
  // has nothing to undo but the hold.
  if (isDragging_) Place(true);
  else if (clicked_) FreeHand();
}

// --- in the hand --------------------------------------------------------------------------------

void ObjectDragController::OnFrame() {
  if (!isDragging_) return;
  if (LostItsFinger()) return Place(true);
  // Stands before the check of the finger, so the closest pet is kept up to date even in frames in
  // which the thing doesn't move.
  if (!collidedPets_.empty()) ChangeClosestPet();
  if (!FollowsFinger()) return;
  // A delayed call from the last Place may still be waiting; it would let the view move in the
  // middle of this carry.
  Tweens::Cancel(canMoveDelayTweenId);
  ScrollAtEdge(object().Position(), 0.05f, 1);
  // Lifting waits for the first frame that follows the finger and isn't repeated while the flag
  // stays set.
  if (!std::exchange(lifted_, true)) Lift();
  Carry();
}

void ObjectDragController::Lift() {
  if (isShelfItem && Shelf::instance) Shelf::instance->OnObjectSelection(*this);
  // Physics must not pull at the thing while Carry sets its position; PutDown gives it back.
  if (body_) body_->SetKinematic(true);
  if (rolling_) rolling_->SetCanRotate(false);
  Grip(object().Position());
  // Only what is on the shelf or near the floor is raised. The rise takes 0.05 less than
  // liftDuration, but never less than zero: 0.3 gives 0.25, and 0.02 gives 0.
  if (inShelf_ || object().Position().y < 0.1f) ChangeObjectAltitude(liftHeight, std::max(0.0f, liftDuration - 0.05f), false);
}

void ObjectDragController::Carry() {
  // While the thing is in the shelf, or the open shelf is selected, its position is left alone
  // here.
  if (inShelf_ || (isShelfItem && Shelf::instance && Shelf::instance->ShelfEnabled() && Shelf::instance->IsShelfSelected())) return;
  if (std::exchange(returnFromShelf_, false)) {
    // The grip height is that of the collider's centre, scaled: a centre at 0.5 with scale 2 is
    // held at 1.
    HoldAt(dragCollider ? dragCollider->center.y * object().LocalScale().y : 0);
    object().SetPosition(FollowFinger({FingerPoint(object().Position()).x, 0, dragInfoSO->maxZ}));
  }
  // After a return from the shelf this follows from the position just set, not from the old one.
  object().SetPosition(FollowFinger(object().Position()));
}

void ObjectDragController::ChangeObjectAltitude(float to, float duration, bool placing) {
  // Two tweens would otherwise pull the same picture to different heights.
  CancelTween();
  if (!objectToLift) return;
  Tween rise = Tweens::MoveLocalY(*objectToLift, to, duration).SetEase(Ease::InQuad).For(*this);
  if (placing)
    rise.OnComplete([this] {
      PlayDropSound();
      HapticFeedbackController::Pulse(HapticDuration::Light);
    });
  // Kept so that the next change of height can cancel this one.
  heightTween_ = rise.Id();
}
void ObjectDragController::CancelTween() { Tweens::Cancel(std::exchange(heightTween_, 0)); }
void ObjectDragController::SetInitialHeight() {
  CancelTween();
  if (!objectToLift) return;
  // Only the height is reset; sideways the picture stays where it is. No tween runs, so there is
  // no drop sound either.
  const Vec3 at = objectToLift->LocalPosition();
  objectToLift->SetLocalPosition({at.x, liftedRestsAt_.y, at.z});
}
// Nobody sees that from here on all of it is as high as only its picture was.
void ObjectDragController::FlyFromHand() {
  if (!objectToLift) return;
  // Has to be measured before the reset. With the picture at 1.5, its rest at 0.5 and no scaling,
  // the picture sinks by 1 and the whole thing rises by 1.
  const float height = objectToLift->LocalPosition().y - liftedRestsAt_.y;
  SetInitialHeight();
  object().SetPosition(object().Position() + Vec3(0, height, 0));
}

// --- put down -----------------------------------------------------------------------------------

void ObjectDragController::Place(bool executeOnPointerUpActions) {
  // The hand is freed first, whatever ended the carry. The flag matters only at the end, where it
  // allows settling to start.
  FreeHand();
  PetNeighbours::clickedObject.Withdraw();
  PutDown();
  if (dragCollider) dragCollider->SetEnabled(true);
  if (CameraMovementController* view = CameraMovementController::instance.get()) {
    view->ChangeRaycasterLayersToDefault();
    // A finger that lifts a little later than the thing leaves it doesn't push the view.
    view->ChangeCanMoveState(false);
    // The view owns the delayed call, so it doesn't depend on this thing living on; the id lets
    // OnFrame cancel it when a new carry begins.
    canMoveDelayTweenId = Tweens::Call(*view, SET_CAN_MOVE_DELAY, [] { CameraMovementController::ChangeCanMoveState(true); }).Id();
  }
  if (isShelfItem && Shelf::instance) Shelf::instance->OnObjectDeselect();
  // What can be thrown settles when it has stopped.
  if (executeOnPointerUpActions && !inShelf_ && !throwable_) settling_ = StartRoutine(OnObjectPlace());
}

void ObjectDragController::PutDown() {
  // In the shelf the body stays kinematic, or it would fall out of its place.
  if (body_ && !inShelf_) body_->SetKinematic(false);
  if (rolling_) rolling_->SetCanRotate(true);
  // Drop sound and pulse hang on the end of this tween, so a picture already at its rest height
  // lands silently.
  if (objectToLift && placeDuration > 0 && objectToLift->LocalPosition().y != liftedRestsAt_.y)
    ChangeObjectAltitude(liftedRestsAt_.y, placeDuration, true);
}

void ObjectDragController::PlayDropSound() {
  std::string sound = inShelf_ ? DEFAULT_SHELF_DROP_SOUND : DEFAULT_DROP_SOUND;
  // Custom sounds replace the shelf's default as well; with an empty list the default stays.
  if (dropSoundOption == DropSoundOption::CustomSound && !customDropSounds.empty()) sound = Random::Pick(customDropSounds);
  // NoSound silences the thing only outside the shelf, where it would otherwise land audibly; in
  // the shelf the default still plays.
  if (dropSoundOption == DropSoundOption::NoSound && !inShelf_) return;
  PlaySound(sound);
}

void ObjectDragController::PlaySound(const std::string& name) {
  auto* sounds = Sounds::SoundsController::instance.get();
  // The thing's own source is preferred, then the main one; without a SoundsController nothing is
  // played.
  if (sounds) sounds->PlayOneShot(name, audioSource ? audioSource.get() : sounds->GetMainSource(), 1);
}

void ObjectDragController::SetShadowActiveState(bool shown) {
  if (customShadow) customShadow->SetShadowActiveState(shown);
}
