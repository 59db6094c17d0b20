// Where a thing stands: restored, settled on the floor, pushed out of others' way, small on the shelf; and the pet it was brought to.

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/ground/trigger_collision_detector.h"
#include "game/core/session/game_manager.h"
#include "game/things/action_collider_trigger.h"
#include "game/things/free_place.h"
#include "game/things/map_item_data_controller.h"
#include "game/things/object_drag_controller.h"
#include "game/things/shelf.h"
#include "game/things/throwable_object.h"

// --- beginning and end --------------------------------------------------------------------------

void ObjectDragController::SetInitialValues() {
  // Only the first call records anything. ResetPositionAndScale, the shelf's scaling and
  // FitObstacle all measure from these values, so a later call must not replace them with a
  // restored place or a reduced size.
  if (std::exchange(initialValuesSet_, true)) return;
  initialPos_ = object().Position();
  initialScale_ = object().LocalScale();
  if (rendererTransform) rendererWorldPosDiff_ = initialPos_ - rendererTransform->Position();
}

void ObjectDragController::OnCreated() { SetInitialValues(); }

void ObjectDragController::OnFirstRun() {
  throwable_ = Get<ThrowableObject>();
  rolling_ = object().GetInChildren<RotateAccordingToMovement>();
  body_ = Get<engine::Body>();
  obstacle_ = Get<engine::WalkObstacle>();
  // FitObstacle overwrites size.y, so the full depth has to be remembered here to be given back at
  // the wall.
  if (obstacle_) obstacleDepth_ = obstacle_->size.y;
  if (objectToLift) liftedRestsAt_ = objectToLift->LocalPosition();
  GameManager::instance->AssignDraggableObject(*this);
  // Comes last, because restoring may already switch the obstacle and start the routine that
  // settles the thing.
  Restore();
}

// A thing that hides while it settles stands where it is.
void ObjectDragController::OnDisabled() {
  // OnObjectPlace switches the obstacle off and leaves it to Settle to switch it on again. If the
  // thing is disabled in between, that is made up for here.
  if (settling_) SetInTheWay(true);
  RemoveAllCollidedPets();
}

void ObjectDragController::OnEnded() {
  if (isDragging_) Place(false);
  PickupObject::OnEnded();
  GameManager::instance->RemoveDraggableObject(*this);
}

void ObjectDragController::Restore() {
  if (isShelfItem && Shelf::instance) {
    // On the shelf neither the clamping nor the settling below applies. A shelf item that stood on
    // the floor, or found no place on the shelf, goes on like the others.
    if (RestoreToShelf()) return;
  } else if (auto* items = MapItemDataController::instance.get(); items && !isShelfItem && saveAsMapItem) {
    // Without a record the place from the scene is used, and SetMapItem starts a record with it.
    const MapItem item = MapItemDataController::LoadMapItemData(Name()).value_or(MapItem{Name(), object().Position()});
    object().SetPosition(item.lastPos);
    items->SetMapItem(item);
  }
  const Vec3 at = object().Position();  // the room may have been larger
  // Only x is clamped: with limits of -5 and 5, a kept x of 7 becomes 5, while y and z stay.
  object().SetPosition({Clamp(at.x, dragInfoSO->minX, dragInfoSO->maxX), at.y, at.z});
  settling_ = StartRoutine(SettleAtStart());
}

bool ObjectDragController::RestoreToShelf() {
  Shelf& shelf = *Shelf::instance;
  ShelfItem item = Shelf::LoadShelfData(Name()).value_or(ShelfItem{Name(), object().Position()});
  // Reads the old flag and clears it in the same step, so the record handed to the shelf says "not
  // there" until the thing has been returned to it.
  const bool wasThere = std::exchange(item.isInShelf, false);
  // If ReturnToShelf fails, the thing is then at its first place in the scene and settles from
  // there, not in the air before the shelf.
  if (wasThere) item.pos = initialPos_;  // in case the shelf has fewer places now
  object().SetPosition(item.pos);
  shelf.SetShelfItem(item);
  if (!wasThere || !shelf.ReturnToShelf(*this, item.shelfIndex)) return false;
  SetInTheWay(false);
  return true;
}

// --- on the floor -------------------------------------------------------------------------------

void ObjectDragController::SetInTheWay(bool inTheWay) {
  // Fitted before it is switched on, so that the obstacle never takes effect with the depth of an
  // earlier place.
  if (inTheWay) FitObstacle();
  if (obstacle_) obstacle_->SetEnabled(inTheWay);
}

// At the wall an obstacle is deep, so that nobody vanishes behind the thing. Anywhere else it would cut the room in two.
void ObjectDragController::FitObstacle() {
  if (!obstacle_ || obstacleDepth_ <= DEPTH_AWAY_FROM_WALL) return;
  // The wall lies towards greater z. With a first z of 3, the thing still counts as at the wall at
  // 2.6, but no longer at 2.4.
  const bool atWall = object().Position().z > initialPos_.z - 0.5f;
  // The front edge stays where it is and only the back moves. With centre 0 and depth 2 the front
  // is at -1; a depth of 1.4 then puts the centre at -0.3, and the obstacle reaches from -1 to
  // 0.4.
  const float front = obstacle_->center.z - obstacle_->size.y / 2, depth = atWall ? obstacleDepth_ : DEPTH_AWAY_FROM_WALL;
  if (depth == obstacle_->size.y) return;
  obstacle_->size.y = depth;
  obstacle_->center.z = front + depth / 2;
  if (triggerCollisionDetector) triggerCollisionDetector->TakeObstacle();
}

// Scenes change: what stood free once may stand in something now.
Routine ObjectDragController::SettleAtStart() {
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();
  SetInTheWay(false);
  // Without a nav mesh the thing counts as standing well. Otherwise a position must be found
  // within 0.2 of it.
  const bool stands =
      !NavMeshController::instance || NavMeshController::instance->FindPositionWithinNavmesh(object().Position(), 0.2f).first;
  SetInTheWay(true);
  // Only a thing without room goes through the full placement. One that stands well keeps its
  // place, and this routine neither fires onPlacementFinish nor sends a pet.
  if (!stands) settling_ = StartRoutine(OnObjectPlace());
}

Routine ObjectDragController::OnObjectPlace() {
  SetInTheWay(false);
  // The obstacle stays off until the end of the frame, and only then is a free place looked for.
  co_await engine::EndOfFrame();
  Settle();
}

void ObjectDragController::Settle() {
  // The depth is fitted first, because the obstacle is what FreePlace measures with. SetInTheWay
  // fits it once more, as the slide may have changed z. SetProperlyPlaced comes last, so that the
  // record gets the final place.
  FitObstacle();
  if (obstacle_) SlideTo(FreePlace::Near(*obstacle_));
  SetInTheWay(true);
  SetProperlyPlaced();
}

// It is there at once, for whoever walks and for its record. What is seen of it takes a moment.
void ObjectDragController::SlideTo(Vec3 place) {
  // Points from the new place back to the old one, in the thing's own space. Moved from x = 2 to x
  // = 3 without scale or rotation, way.x is -1: the visible part starts one unit back and glides
  // to its rest in 1 / 8 = 0.125 seconds.
  const Vec3 way = object().ToLocal(object().Position()) - object().ToLocal(place);
  object().SetPosition(place);
  if (!objectToLift || glm::length(way) < 0.01f) return;
  const float duration = glm::length(way) / SLIDE_SPEED;
  // The height is left as it is, because the part may still be on its way down while it slides.
  objectToLift->SetLocalPosition({liftedRestsAt_.x + way.x, objectToLift->LocalPosition().y, liftedRestsAt_.z + way.z});
  Tweens::MoveLocalX(*objectToLift, liftedRestsAt_.x, duration).SetEase(Ease::OutQuad).For(*this);
  Tweens::MoveLocalZ(*objectToLift, liftedRestsAt_.z, duration).SetEase(Ease::OutQuad).For(*this);
}

void ObjectDragController::PlaceObject() {
  // An enabled obstacle means that the thing has already settled, so repeated calls do nothing. A
  // thing without an obstacle settles at each call.
  if (!inShelf_ && !isDragging_ && !(obstacle_ && obstacle_->IsEnabled())) settling_ = StartRoutine(OnObjectPlace());
}

void ObjectDragController::SetInMotion() {
  // Stopped first, since a waiting Settle would switch the obstacle on again while the thing is
  // moving.
  settling_.Stop();
  SetInTheWay(false);
  ResetProperlyPlaced();
}

void ObjectDragController::SetProperlyPlaced() {
  const Vec3 at = object().Position();
  if (isShelfItem && Shelf::instance) {
    if (ShelfItem* item = Shelf::instance->GetShelfItem(Name())) item->pos = at;
  } else if (saveAsMapItem && MapItemDataController::instance) {
    if (MapItem* item = MapItemDataController::instance->GetMapItem(Name())) item->lastPos = at;
  }
  // Set before the signal, so that listeners already find the thing placed. The pet is sent last,
  // when the record holds the new place.
  wasProperlyPlaced_ = true;
  onPlacementFinish();
  CallPerformAction();
}

void ObjectDragController::ResetPositionAndScale() {
  // Leaves the shelf before place and scale are set, so that the initial values have the last
  // word.
  if (inShelf_ && Shelf::instance) Shelf::instance->RemoveFromShelf(*this);
  object().SetPosition(initialPos_);
  object().SetLocalScale(initialScale_);
  // A placement still waiting would otherwise slide the thing away from its initial place
  // afterwards.
  settling_.Stop();
  SetInTheWay(true);  // on the shelf it was in nobody's way
  SetProperlyPlaced();
}

bool ObjectDragController::CanOffset() const {
  if (isDragging_ || inShelf_ || wasProperlyPlaced_ || settling_.IsRunning()) return false;
  // The thing picked last may be pushed, and so may one that was never pushed before. Any other
  // must be throwable and at rest, with no finger down.
  return lastPickedObject == this || !firstOffsetGranted_ || (!engine::Pointer::IsDown() && throwable_ && throwable_->NotMoving());
}
bool ObjectDragController::CanOffsetThrowable() const { return !throwable_ || throwable_->CanBeOffset(); }

void ObjectDragController::SetOffset(Vec3 offset) {
  Vec3 place = object().Position() + offset;
  // If another thing is at the new place, it goes 0.2 further along both axes, and an offset of 0
  // counts as positive. An offset of (-0.5, 0, 0) thus becomes (-0.7, 0, 0.2).
  if (GameManager::instance->AnyOtherDraggableObjectsInPos(*this, place))
    place += Vec3(offset.x < 0 ? -0.2f : 0.2f, 0, offset.z < 0 ? -0.2f : 0.2f);
  object().SetPosition(place);
  firstOffsetGranted_ = true;
  Settle();
}

// --- on the shelf -------------------------------------------------------------------------------

void ObjectDragController::OnShelfEnter(bool playSound) {
  const Vec3 at = object().Position();
  // An empty shelfPosition_ differs from every place, so the first arrival is heard. Being put
  // back on the same spot is silent.
  if (playSound && shelfPosition_ != at) PlaySound(DEFAULT_SHELF_ENTER_SOUND);
  shelfPosition_ = at;
  // Moving about on the shelf only updates the place. What follows happens once for each stay.
  if (std::exchange(inShelf_, true)) return;
  returnFromShelf_ = false;
  object().SetLocalScale(initialScale_ * shelfSizeReduce);
  SetActivityOpen(false);
  DisableThrowableObject(true);
  if (customShadow) customShadow->OnEnterShelf();
  if (rolling_) rolling_->SetInShelf(true);
  onShelfEnterEvent();
}

void ObjectDragController::OnShelfExit() {
  if (!std::exchange(inShelf_, false)) return;
  returnFromShelf_ = true;
  shelfPosition_.reset();
  // The parent is set before the scale, because a local scale counts relative to the parent.
  if (objectsParentContainer) object().SetParent(objectsParentContainer.get());
  object().SetLocalScale(initialScale_);
  SetActivityOpen(true);
  DisableThrowableObject(false);
  if (customShadow) customShadow->OnExitShelf();
  if (rolling_) rolling_->SetInShelf(false);
  onShelfExitEvent();
}

// The distance shrinks with the thing: 0.5 at full size becomes 0.3 with a shelfSizeReduce of 0.6.
Vec3 ObjectDragController::GetRendererPosDiff() const { return rendererWorldPosDiff_ * shelfSizeReduce; }

void ObjectDragController::SetActivityOpen(bool open) {
  RemoveAllCollidedPets();
  if (actionCollider) actionCollider->SetEnabled(open);
  if (areaColliderGO_) areaColliderGO_->SetActive(open);
}

// With true, throwing is switched off and the body becomes kinematic, so that gravity can't pull
// the thing off the board. Without a ThrowableObject the body is left alone.
void ObjectDragController::DisableThrowableObject(bool state) {
  if (!throwable_) return;
  throwable_->SetEnabled(!state);
  if (body_) body_->SetKinematic(state);
}

// --- brought to a pet ---------------------------------------------------------------------------

void ObjectDragController::AddCollidedPet(PetBehaviour& pet) {
  if (std::find(collidedPets_.begin(), collidedPets_.end(), &pet) == collidedPets_.end()) collidedPets_.emplace_back(pet);
  ChangeClosestPet();
}
void ObjectDragController::RemoveCollidedPet(const PetBehaviour& pet) {
  std::erase_if(collidedPets_, [&](const auto& one) { return one.WasSetTo(&pet); });
  ChangeClosestPet();
}
void ObjectDragController::RemoveAllCollidedPets() {
  collidedPets_.clear();
  if (actionColliderTrigger) actionColliderTrigger->ResetValues();
}

// The current pet is the one to beat, and another must be strictly nearer: at 2 units it loses to
// one at 1.5, but not to one at 2. While there is a current pet, only a pet that can perform may
// replace it. With none, the nearest is taken even if it can't, and CallPerformAction then lets it
// refuse.
void ObjectDragController::ChangeClosestPet() {
  if (!actionColliderTrigger) return;
  const auto distanceTo = [&](const PetBehaviour& pet) { return glm::distance(pet.Position(), object().Position()); };
  PetBehaviour* closest = actionColliderTrigger->GetCurrentPet();
  float nearest = closest ? distanceTo(*closest) : kInfinity;
  for (const auto& pet : collidedPets_) {
    if (!pet || pet == closest || distanceTo(*pet) >= nearest) continue;
    if (actionColliderTrigger->GetCurrentPet() && !actionColliderTrigger->CanPerform(*pet)) continue;
    closest = pet.get();
    nearest = distanceTo(*pet);
  }
  actionColliderTrigger->ChangeClosestPet(closest);
}

void ObjectDragController::CallPerformAction() {
  if (!actionColliderTrigger) return;
  // The pet and its answer are read before RemoveAllCollidedPets resets the trigger that they come
  // from.
  const Ref<PetBehaviour> pet = actionColliderTrigger->GetCurrentPet();
  const bool accepts = pet && actionColliderTrigger->CanPerform(*pet);
  RemoveAllCollidedPets();  // first: the pet may begin at once
  if (accepts) pet->SetWalkToAction(actionColliderTrigger->GetActionController());
  else if (pet) pet->PlayRefuseAnimation();
}
