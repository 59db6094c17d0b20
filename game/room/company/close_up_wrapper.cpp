/*
 * Runs close-up petting from the place to the farewell. Asking for the start position reserves a
 * place before the camera; Course puts the pet there, makes a CloseUpController for it and waits
 * until that was stroked, was left untouched too long or is far from the view. The controller
 * turns touches into animation, hearts and a hold on the camera, and reports back through
 * WasStroked and IsForgotten. ResetObjectMidAction gives up place and finger together, on the
 * normal way out as well as on a reset.
 */
#include "game/room/company/close_up_wrapper.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/taps.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/pickup_object.h"
#include "kit/analytics/quill_pulse_events_manager.h"

REGISTER_COMPONENT(CloseUpWrapper);
REGISTER_COMPONENT(CloseUpController);

// --- places before the view ---------------------------------------------------------------------

CloseUpWrapper::Place* CloseUpWrapper::Find(const PetBehaviour& pet) {
  const auto found = std::find_if(places_.begin(), places_.end(), [&](const Place& place) { return place.pet == &pet; });
  return found == places_.end() ? nullptr : &*found;
}

// The middle first, then outwards, to the pet's own side before the other one.
float CloseUpWrapper::FindFreeX(const PetBehaviour& pet) const {
  const float middle = Camera::Main()->object().Position().x, side = pet.Position().x <= middle ? -1 : 1;
  const auto isFree = [&](float x) {
    return std::none_of(places_.begin(), places_.end(), [&](const Place& place) { return std::abs(place.x - x) <= TAKEN; });
  };
  if (isFree(middle)) return middle;
  // Neighbours stand 1.7 apart, just beyond the 1.5 that counts as taken. With the middle at 0 and
  // the pet on the left, the order is 0, -1.7, 1.7, -3.4 and so on.
  for (int step = 1; step <= 5; ++step)
    for (const float way : {side, -side})
      if (const float x = middle + way * static_cast<float>(step) * minGapBetweenPets; isFree(x)) return x;
  // With all eleven places taken it goes to the sixth step on its own side, unchecked.
  return middle + side * 6 * minGapBetweenPets;
}

Vec3 CloseUpWrapper::GetActionStartPosition(PetBehaviour& pet) {
  // The place is taken on the first call and found again on later ones, so asking repeatedly
  // doesn't move the pet.
  if (!Find(pet)) places_.push_back({&pet, FindFreeX(pet), {}});
  return {Find(pet)->x, 0, pet.IsAdult() ? adultZPos : childZPos};
}

// The finger that brings a pet has to be at the very edge: many are put down near it, to stay there.
void CloseUpWrapper::OnFrame() {
  const PickupObject* latest = PickupObject::lastPickedObject.get();
  // On a screen 1000 high the finger must be below 80, with a pickup still held.
  closeUpSnapArea->SetActive(latest && latest->IsHeld() && latest->Finger().y < LOWER_EDGE * engine::Screen::Size().y);
  const Vec3 at = closeUpSnapArea->Position();
  closeUpSnapArea->SetPosition({Camera::Main()->object().Position().x, at.y, at.z});
}

// --- pets come and go ---------------------------------------------------------------------------

void CloseUpWrapper::AssignPetToAction(PetBehaviour& pet) { pet.WalkToTarget(GetActionStartPosition(pet)); }

void CloseUpWrapper::OnSnapPetToAction(PetBehaviour& pet) {
  if (auto* inRoom = dynamic_cast<Pet::RoomPetBehaviour*>(&pet)) inRoom->ResetCloseUpTimer();
  // The stat remembers the first time, so the event is sent once and not at each snap.
  if (SavedStats::GetStat(Stats::CLOSE_UP_SNAP_DISCOVERED, 0) != 0) return;
  SavedStats::SetStat(Stats::CLOSE_UP_SNAP_DISCOVERED, 1);
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Actions", "Close Up", Stats::CLOSE_UP_SNAP_DISCOVERED, -1);
}

void CloseUpWrapper::ResetActionController(PetBehaviour& pet) {
  ResetObjectMidAction(pet);
  EndUse(pet);
}
void CloseUpWrapper::ResetObjectMidAction(PetBehaviour& pet) {
  const Place* place = Find(pet);
  // A second call for the same pet finds no place and does nothing, so Course and a reset may both
  // come here.
  if (!place) return;
  if (auto* inRoom = dynamic_cast<Pet::RoomPetBehaviour*>(&pet)) inRoom->DisableTutorialHands();
  if (place->finger) place->finger->object().Destroy();
  std::erase_if(places_, [&](const Place& one) { return one.pet == &pet; });
}

CloseUpController* CloseUpWrapper::Attend(PetBehaviour& pet) {
  const Vec3 at = object().ToLocal(pet.Position());
  Object* made = engine::Templates::Make(closeUpControllerPrefab, &object(), &at);
  auto* finger = made ? made->Get<CloseUpController>() : nullptr;
  // The pet must have its place by now; Course sees to that by asking for the start position
  // first.
  Find(pet)->finger = finger;
  return finger;
}

// --- what happens -------------------------------------------------------------------------------

Routine CloseUpWrapper::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const CloseUpAnimations& closeUp = pet.animNames.closeUp;
  pet.object().SetPosition(GetActionStartPosition(pet));
  CloseUpController* attending = Attend(pet);
  if (!attending) {  // it would wait for ever to be stroked
    ResetObjectMidAction(pet);
    co_return Leave(pet);
  }
  CloseUpController& finger = *attending;
  co_await Played(body, closeUp.stand);

  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  pet.DisableUiModule();
  finger.Await(pet);
  const auto isFar = [&pet] {
    const float way = Camera::Main()->object().Position().x - pet.Position().x;
    // Compared as a square and sideways only: the limit of 130 is reached at about 11.4 units.
    return way * way >= MIN_DISTANCE_TO_CANCEL_CLOSE_UP;
  };
  const auto isOver = [&finger, isFar] { return finger.WasStroked() || finger.IsForgotten(LONGEST_WAIT) || isFar(); };
  co_await Until(isOver);

  // Settled before the reaction plays, so a camera that moves during it no longer changes how the
  // visit ends.
  const bool goesUnseen = isFar();
  if (finger.WasStroked()) {
    if (auto* inRoom = dynamic_cast<Pet::RoomPetBehaviour*>(&pet)) inRoom->DisableTutorialHands();
    pet.EnableUiModule();
    finger.Thank();
    co_await Played(body, closeUp.idleReaction);
  }
  if (!goesUnseen) {
    finger.End();
    co_await Played(body, closeUp.down);
  }
  ResetObjectMidAction(pet);
  Leave(pet);
}

// --- the finger ---------------------------------------------------------------------------------

void CloseUpController::Await(PetBehaviour& pet) {
  pet_ = &pet;
  isActive_ = true;
  // The wait counts from here. Left at 0, the pet would seem forgotten at once in a game that has
  // run longer than the limit.
  lastTouched_ = Time::Now();
  closeUpCol->SetEnabled(true);
  hearts->rate = initialHeartParticlesEmission;
  pet.GetAnimControl()->SetAnimation(pet.animNames.closeUp.idle1, 0).SetLoop();
}
void CloseUpController::Thank() {
  // Further touches no longer stroke it or change the hearts. The finger may still be down, so the
  // camera is released here too.
  isActive_ = false;
  LetCameraMove(true);
  hearts->rate = finalHeartParticlesEmission;
}
void CloseUpController::End() {
  closeUpCol->SetEnabled(false);
  hearts->rate = 0;
}

void CloseUpController::OnPointerDown(PointerEvent&) {
  if (!TapsAreHeard()) return;
  LetCameraMove(false);
  // Outside the time between Await and Thank a touch merely holds the camera.
  if (!isActive_ || !pet_) return;
  lastTouched_ = Time::Now();
  Sounds::SoundsController::PlayShot("VQ-fur-pat");  // at once; its voice takes a moment
  hearts->rate = actionHeartParticlesEmission;
  AnimationsController& body = *pet_->GetAnimControl();
  body.SetAnimation(pet_->animNames.closeUp.idleInteraction, 0).SetOnComplete(*this, [this, &body](auto&) {
    // The stroke counts when its animation is complete, not at the touch; until then Course goes
    // on waiting.
    wasStroked_ = true;
    body.SetAnimation(pet_->animNames.closeUp.idle1, 0).SetLoop();
  });
}
void CloseUpController::OnPointerUp(PointerEvent&) {
  if (isActive_) hearts->rate = initialHeartParticlesEmission;
  LetCameraMove(true);
}
// A finger that is switched off in the middle of a touch may not hear it end.
void CloseUpController::OnDisabled() { LetCameraMove(true); }

void CloseUpController::LetCameraMove(bool may) {
  // Passes on changes only. A release without a hold before it does nothing, so a finger doesn't
  // free a camera it never held.
  if (std::exchange(holdsCamera_, !may) != !may) CameraMovementController::ChangeCanMoveState(may);
}
