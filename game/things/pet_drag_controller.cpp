/*
 * Lets a finger carry a pet and decides what the pet does when it is let go. A press starts in
 * OnPointerDown; OnFrame lifts the pet once the finger is being followed and then moves it every
 * frame. Triggers that report themselves meanwhile are collected. Release, or a lost finger, leads
 * through Place to Put, which prefers the nearest trigger that accepts the pet, then the thing it
 * wishes for, and otherwise just sets it down.
 */
#include "game/things/pet_drag_controller.h"

#include "game/core/session/game_manager.h"
#include "game/core/session/taps.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/action_collider_trigger.h"

REGISTER_COMPONENT(PetDragController);

// --- press, drag, release -----------------------------------------------------------------------

bool PetDragController::MayStart() const {
  return petBehaviour && petBehaviour->stage != PetBehaviour::Stage::Baby && !GameManager::instance->InputShouldBeBlocked() &&
         petBehaviour->CanDrag();
}

void PetDragController::OnPointerDown(PointerEvent& event) {
  if (isDragging_) return;
  // Cleared at the next press and not at release, because OnPointerClick needs it to tell a stroke
  // from a carry.
  wasCarried_ = false;
  if (MayStart() && !anyObjectIsClicked) Press(event, CLICK_TIME_TRESHOLD);
}
void PetDragController::OnDrag(PointerEvent& event) {
  if (IsHeldBy(event) && MayStart() && lastPickedObject == this) StartAtOnce();
}

void PetDragController::ExecuteOnPointerDownActions() {
  PickupObject::ExecuteOnPointerDownActions();
  // Without a threshold the pet learns of it at the press, with one only in Lift. Either way it is
  // told once.
  if (!hasPickupThreshold) petBehaviour->OnPetPickUp();
}

void PetDragController::OnPointerUp(PointerEvent& event) {
  if (!IsHeldBy(event) || EndPress(event)) return;
  PerformPlacement(true);
  HapticFeedbackController::Pulse(HapticDuration::Light);
}

// Also for pets that may not be taken now, in their bed or bath.
void PetDragController::OnPointerClick(PointerEvent&) {
  if (!wasCarried_ && petBehaviour && TapsAreHeard()) petBehaviour->OnStroked();
}

// --- carrying -----------------------------------------------------------------------------------

void PetDragController::Lift() {
  lifted_ = wasCarried_ = true;
  if (hasPickupThreshold) petBehaviour->OnPetPickUp();
  petBehaviour->SetSortingGroupSortingOrder(CARRIED);
  Sounds::SoundsController::PlayShot("VQ-item-pick-up");
  Grip(petBehaviour->Position());
}

void PetDragController::OnFrame() {
  if (!isDragging_) return;
  if (LostItsFinger()) return PerformPlacement(true);
  // MayStart is asked only until the pet is lifted; after that the carry goes on to its end.
  if (!FollowsFinger() || (!lifted_ && !MayStart())) return;  // it may have climbed into its bath meanwhile
  ScrollAtEdge(petBehaviour->Position(), 0.1f, 1.5f, 0.5f);   // it hangs from a small hand
  if (!lifted_) Lift();
  petBehaviour->object().SetPosition(FollowFinger(petBehaviour->Position()));
}

// --- letting go ---------------------------------------------------------------------------------

void PetDragController::PerformPlacement(bool shouldPerform) { Place(shouldPerform); }

void PetDragController::Place(bool perform) {
  // Read before the hand is freed, while lifted_ still speaks of this press. A pet that was never
  // told of a pick-up must not be told that it was put down.
  const bool wasPickedUp = lifted_ || !hasPickupThreshold;
  FreeHand();
  if (!wasPickedUp) return;
  Put(perform);
}

void PetDragController::Put(bool perform) {
  const bool isOverSomething = perform && !actionColliders_.empty();
  // May be null even over something, when none of the triggers accepts the pet.
  ActionColliderTrigger* target = isOverSomething ? FindClosestAction() : nullptr;
  // Taken before the triggers are reset, as that may change what they hold.
  ActionControllerBase* action = target ? target->GetActionController() : nullptr;
  ResetActionColliders();
  if (target && target->GetObjectDragController()) target->GetObjectDragController()->DisableDrag();  // until the pet has used it
  auto* roomPet = dynamic_cast<Pet::RoomPetBehaviour*>(petBehaviour.get());
  if (action && roomPet) roomPet->ShowPlace(target->object().Position());
  if (action) return petBehaviour->SnapToAction(*action);
  const bool isShown = perform && IsShownItsWish();
  // True only if the pet was let go over something that it can't use and wasn't shown its wish
  // either.
  petBehaviour->OnPetDown(isOverSomething && !isShown);
  // roomPet can't be null here, since IsShownItsWish is true only for a RoomPetBehaviour. The need
  // is read again after OnPetDown and may be gone by then.
  const Pet::PetNeed* wish = isShown ? roomPet->GetCurrentNeed() : nullptr;
  if (!wish) return;
  roomPet->ShowActivity(wish->state);
  roomPet->PerformNeedTagAction();
}

// From the front of the room a pet doesn't reach what is behind it, though the finger does. Small hands have aimed well enough, and what it
// wishes for may still be wrapped.
bool PetDragController::IsShownItsWish() const {
  const auto* pet = dynamic_cast<const Pet::RoomPetBehaviour*>(petBehaviour.get());
  const Pet::PetNeed* wish = pet ? pet->GetCurrentNeed() : nullptr;
  const ActionControllerBase* thing = wish ? ActionControllerBase::GetSpecificAction(wish->state) : nullptr;
  const Camera* camera = Camera::Main();
  if (!thing || !camera) return false;
  const float height = engine::Screen::Size().y;
  Vec2 beside = Finger() - Vec2(camera->WorldToScreen(thing->object().Position() + Vec3(0, 0.7f, 0)));
  // A finger above the thing is forgiven up to ABOVE, a share of the screen's height. If that came
  // to 100 pixels, 150 above would count as 50, and 80 as 0. Sideways and below, the full distance
  // counts.
  if (beside.y > 0) beside.y = std::max(0.0f, beside.y - ABOVE * height);
  return glm::length(beside) < AIMED * height;
}

ActionColliderTrigger* PetDragController::FindClosestAction() const {
  ActionColliderTrigger* best = nullptr;
  float nearest = kInfinity;
  for (const auto& trigger : actionColliders_) {
    if (!trigger || !trigger->CanPerform(*petBehaviour)) continue;
    const float distance = glm::distance(trigger->object().Position(), petBehaviour->Position());
    // Only a strictly nearer trigger wins, so of two at the same distance the one collected first
    // stays.
    if (distance < nearest) nearest = distance, best = trigger.get();
  }
  return best;
}

void PetDragController::ResetActionColliders() {
  // The list is emptied before the loop, so a trigger that takes itself out during ResetValues
  // doesn't disturb it.
  for (const auto& trigger : std::exchange(actionColliders_, {}))
    if (trigger) trigger->ResetValues();
}
void PetDragController::AddActionColliderTrigger(ActionColliderTrigger& trigger) {
  if (std::none_of(actionColliders_.begin(), actionColliders_.end(), [&](auto& one) { return one == &trigger; }))
    actionColliders_.emplace_back(trigger);
}
void PetDragController::RemoveActionColliderTrigger(const ActionColliderTrigger& trigger) {
  std::erase_if(actionColliders_, [&](auto& one) { return one.WasSetTo(&trigger); });
}
