/*
 * Runs a cannon from the tap to its removal. The shared state is confettiPositionList, where a
 * place with a pet set is taken, whether that pet has arrived or still walks. A tap books the
 * nearest visible pet; Course books one more and then asks WaitToShoot, which can fire once no
 * booked pet is outside the Confetti state. After the shot the animation leads: its "explode"
 * event starts the burst and its end starts FadeAway, then the pets are released and the object is
 * destroyed. wasUsed_ is set at the shot and not cleared again, so CanPetBeAssigned and
 * ShootConfetti refuse from then on.
 */
#include "game/economy/confetti_handler.h"

#include "game/core/branches.h"
#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/session/start_screen_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/economy/confetti_controller.h"
#include "game/pets/room_pet_behaviour.h"

REGISTER_COMPONENT(ConfettiHandler);

using State = PetTypes::State;

namespace {

// Returned by value, so the caller can filter and sort the result without touching the lists kept
// elsewhere.
std::vector<PetBehaviour*> PetsHere() {
  if (ScenesManagement::IsActiveScene(Scenes::MainMap)) return PetNeighbours::getMapPets();
  const auto pets = Pet::RoomPetBehaviour::PetsInRoom();
  return {pets.begin(), pets.end()};
}

// Wardrobe, decor mode and start screen cover the room, and send all pets home.
bool IsAnybodyLooking() {
  // There may be no start screen at all; that counts as one that covers nothing.
  const auto* start = StartScreenController::instance.get();
  return !ActiveBranch::IsDressupBranchActive() && !ActiveBranch::IsDecorBranchActive() && !(start && start->IsStartScreenActive());
}

}  // namespace

void ConfettiHandler::OnFirstRun() {
  if (dragController) dragController->OnClickEvent.Add(*this, [this] { OnClickAction(); });
  // The burst hangs on an event inside the "activate" animation, so its moment is set there and
  // not by a delay in code.
  animationsController->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "explode") Explode();
  });
}
void ConfettiHandler::StandReady() {
  // Keeps a cannon that has fired from taking taps again when its object is enabled once more.
  if (wasUsed_ || !object().IsActiveInHierarchy()) return;
  performingSequence_ = false;
  DisableEnableColliders(true);
  if (dragController) dragController->EnableDrag();
  if (animationsController) animationsController->SetAnimation("idle", 0).SetLoop();
}

void ConfettiHandler::DisableEnableColliders(bool state) {
  for (const auto& one : colliders)
    if (one) one->SetActive(state);
}

// --- places -------------------------------------------------------------------------------------

bool ConfettiHandler::IsUsable(const ConfettiPosition& place) {
  // Without a nav mesh no place is usable, so nobody can be called and a tap fires at once.
  return place.placeholder && NavMeshController::instance &&
         NavMeshController::instance->FindPositionWithinNavmesh(place.placeholder->Position(), MAX_DISTANCE).first;
}

ConfettiHandler::ConfettiPosition* ConfettiHandler::FindClosestPosition(const PetBehaviour& pet) {
  ConfettiPosition* best = nullptr;
  float nearest = kInfinity;
  for (ConfettiPosition& place : confettiPositionList) {
    // A pet that has a place gets that one back, even if a nearer free place came earlier in the
    // list. That lets the booking, the pose and GetActionStartPosition agree on one place per pet.
    if (place.pet == &pet) return &place;
    if (place.pet || !IsUsable(place)) continue;
    const float distance = glm::distance(place.placeholder->Position(), pet.Position());
    if (distance < nearest) nearest = distance, best = &place;
  }
  return best;
}

bool ConfettiHandler::CanPetBeAssigned() {
  return !wasUsed_ && std::any_of(confettiPositionList.begin(), confettiPositionList.end(),
                                  [](const ConfettiPosition& place) { return !place.pet && IsUsable(place); });
}
Vec3 ConfettiHandler::GetActionStartPosition(PetBehaviour& pet) {
  const ConfettiPosition* place = FindClosestPosition(pet);
  // With no place to offer the answer is infinitely far away, so it can't win a comparison of
  // distances.
  return place ? place->placeholder->Position() : Vec3(kInfinity);
}

// --- pets come ----------------------------------------------------------------------------------

void ConfettiHandler::OnClickAction() {
  const bool blocked = GameManager::instance->InputShouldBeBlocked();
  // During a birthday sequence a tap counts even while input is blocked or a sequence is running.
  if ((!blocked && !performingSequence_) || ActiveBranch::IsBirthdaySequenceActive()) CallPetsOnClick();
}

void ConfettiHandler::CallPetsOnClick() {
  // In a birthday sequence nobody is called, so a cannon with no pets fires right here. With a pet
  // booked, the shot is left to WaitToShoot.
  if (!ActiveBranch::IsBirthdaySequenceActive()) InitializeForRandomPet();
  if (!HasPets()) ShootConfetti();
}

bool ConfettiHandler::IsPetVisible(const PetBehaviour& pet) const {
  const Camera* camera = Camera::Main();
  if (!camera) return false;
  const float middle = camera->WorldToViewport(object().Position()).x;
  const Vec3 seen = camera->WorldToViewport(pet.Position());
  // Height must lie within the screen, but width is measured from the cannon. With the cannon at x
  // 0.3 and a radius of 0.5, pets from -0.2 to 0.8 count, so one slightly past the left edge is
  // still called.
  return seen.z > 0 && seen.y >= 0 && seen.y <= 1 && std::abs(seen.x - middle) <= detectionRadius;
}

void ConfettiHandler::InitializeForRandomPet() {
  std::vector<PetBehaviour*> pets = PetsHere();
  // Nulls go first, because the sort below reads the position of each pet left.
  std::erase_if(pets, [this](PetBehaviour* pet) { return !pet || !IsPetVisible(*pet); });
  const auto distance = [this](const PetBehaviour* pet) { return glm::distance(pet->Position(), object().Position()); };
  std::stable_sort(pets.begin(), pets.end(), [&](auto* a, auto* b) { return distance(a) < distance(b); });
  // Despite the method's name the choice is not random: the nearest pet that is free and may do
  // this action is taken, and the return stops after that one. Asking CanPetBeAssigned first makes
  // sure that there is a place to book.
  for (PetBehaviour* pet : pets)
    if (!pet->IsBusy() && pet->CanPerformAction(actionType, State::WalkingToAction) && CanPetBeAssigned()) return AssignPetToAction(*pet);
}

void ConfettiHandler::AssignPetToAction(PetBehaviour& pet) {
  ConfettiPosition* place = FindClosestPosition(pet);
  if (!place) return;
  DisableEnableColliders(false);
  // Booked before the pet sets off, so the next search passes over this place and WaitToShoot
  // counts the pet as coming.
  place->pet = &pet;
  pet.WalkToTarget(place->placeholder->Position());
  pet.ChangeActionSequence(*this);
}
void ConfettiHandler::OnSnapPetToAction(PetBehaviour& pet) {
  ConfettiPosition* place = FindClosestPosition(pet);
  if (!place) return;
  // The same booking as in AssignPetToAction but without the walk, as the player has put the pet
  // here by hand.
  DisableEnableColliders(false);
  place->pet = &pet;
  lastTimeWasPetDraggedOn_ = Time::Now();
}

Routine ConfettiHandler::Course(PetBehaviour& pet) {
  performingSequence_ = true;
  if (dragController) dragController->DisableDrag();
  // The next pet must be booked before WaitToShoot looks at the list; the other way round it would
  // see nobody coming and fire too early. So the first pet books a second and waits, and if the
  // second finds no third, its own turn in Course can bring the shot.
  InitializeForRandomPet();
  WaitToShoot(&pet);
  co_return;
}

void ConfettiHandler::WaitToShoot(PetBehaviour* pet) {
  if (wasUsed_ || !object().IsActiveInHierarchy()) return;
  const bool somebodyComes = std::any_of(confettiPositionList.begin(), confettiPositionList.end(),
                                         [](auto& place) { return place.pet && place.pet->GetCurrentState() != State::Confetti; });
  // While another screen covers the room the shot is held back, even with nobody on the way.
  if (!somebodyComes && IsAnybodyLooking()) return ShootConfetti();
  // No pet is passed when somebody has just left; then only the question of the shot matters and
  // no pose is changed.
  const ConfettiPosition* place = pet ? FindClosestPosition(*pet) : nullptr;
  if (!place) return;
  pet->SetRotationToLookAt(object().Position());
  pet->GetAnimControl()->SetAnimation(IsPlaceInFront(*place) ? "adult00confettiFront1" : "adult00confettiSide1", 0).SetLoop();
}

// Whoever is taken away, on the way here too. The others don't wait for it any longer.
void ConfettiHandler::ResetObjectMidAction(PetBehaviour& pet) {
  for (ConfettiPosition& place : confettiPositionList)
    if (place.pet == &pet) {
      // Emptied before WaitToShoot, or the one who leaves would still count as coming and hold up
      // the others.
      place.pet = nullptr;
      WaitToShoot(nullptr);
      if (!HasPets()) StandReady();
    }
}
void ConfettiHandler::ResetActionController(PetBehaviour& pet) {
  ResetObjectMidAction(pet);
  EndUse(pet);
}

// --- and off it goes ----------------------------------------------------------------------------

void ConfettiHandler::ShootConfetti() {
  // Tests and sets the flag in one step, so a second call, from a tap or from WaitToShoot, ends
  // here.
  if (std::exchange(wasUsed_, true)) return;
  if (dragController) dragController->DisableDrag();
  DisableEnableColliders(false);
  for (const ConfettiPosition& place : confettiPositionList) {
    if (!place.pet) continue;
    place.pet->SetRotationToLookAt(object().Position());
    place.pet->GetAnimControl()->SetAnimation(IsPlaceInFront(place) ? "adult00confettiFront2" : "adult00confettiSide2", 0).SetLoop(false);
  }
  // For ConfettiType::Love the sound is "VQ-confetti-love-explosion", so a new type needs a sound
  // named after it.
  if (auto* sounds = Sounds::SoundsController::instance.get())
    sounds->PlayOneShot(Format("VQ-confetti-{0}-explosion", engine::ToLower(EnumName(type))),
                        animationsController->audioSources.empty() ? nullptr : animationsController->audioSources.front().get(), 1);
  animationsController->SetAnimation("activate", 0).SetLoop(false).SetOnComplete(*this, [this](auto&) { FadeAway(); });
}

void ConfettiHandler::Explode() {
  if (confettiParticles) {
    // Where the cannon stands between the two depths, as a share. With depths 1 and 6, z 3.5 gives
    // 2.5 / 5 = 0.5, a tilt halfway between the extremes. The two depths must differ, since their
    // difference is the divisor.
    const float depth = (object().Position().z - zDepthExtremum.x) / (zDepthExtremum.y - zDepthExtremum.x);
    confettiParticles->object().SetLocalEuler({Lerp(xRotExtremum.x, xRotExtremum.y, depth), 0, 0});
    confettiParticles->Play();
  }
  // A copy, so the loop holds whatever the cancelling does to the list itself.
  const std::vector<ConfettiPosition> places = confettiPositionList;
  for (const ConfettiPosition& place : places)  // who comes too late turns back
    if (place.pet && place.pet->GetCurrentState() == State::WalkingToAction) CancelPetGoingToAction(place.pet.get());
}

void ConfettiHandler::FadeAway() {
  AnimationsController& control = *animationsController;
  Tweens::Value(control, 1, 0, 0.5f, [&control](float alpha) { control.SetAlpha(alpha); }).SetEase(Ease::OutQuart);
  performingSequence_ = false;
  if (ConfettiController::instance) ConfettiController::instance->Forget(*this);
  StartRoutine(LetPetsGoHome());
}

Routine ConfettiHandler::LetPetsGoHome() {
  // The object stays for 17 seconds after the animation ends: 2 until the pets are released, then
  // 15 more for the particles.
  co_await Seconds(2);
  for (ConfettiPosition& place : confettiPositionList)
    if (const Ref<PetBehaviour> pet = std::exchange(place.pet, nullptr)) Leave(*pet, true);
  co_await Seconds(15);  // the last pieces sink to the floor
  DestroyConfetti();
}

void ConfettiHandler::DestroyConfetti() {
  // ResetObject can come here before any shot. With the flag set first, late calls to StandReady,
  // WaitToShoot or ShootConfetti return at once.
  wasUsed_ = true;
  object().Destroy();
}
void ConfettiHandler::ResetObject() {
  if (ConfettiController::instance) ConfettiController::instance->Forget(*this);
  DestroyConfetti();
}
