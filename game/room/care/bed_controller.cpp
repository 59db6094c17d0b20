/*
 * Gives pets places in the bed and takes them through jumping in, sleeping and jumping out. A
 * walking pet first gets the nearest free place, and its index, kept by the pet, is what the later
 * steps look the place up by. Course then runs twice: after the walk it plays the jump, which ends
 * by setting the state to Sleeping and raising the need, and that leads back to Course for the
 * sleep itself. Jumping out gives the place back and ends the use. The bed's own movements are
 * played by a separate component.
 */
#include "game/room/care/bed_controller.h"

#include "game/core/ground/nav_mesh_controller.h"

REGISTER_COMPONENT(BedController);
REGISTER_COMPONENT(BedAnimController);

using Pet::RoomPetBehaviour;
using State = PetTypes::State;

namespace {
RoomPetBehaviour& RoomPet(PetBehaviour& pet) { return dynamic_cast<RoomPetBehaviour&>(pet); }
}  // namespace

void BedController::OnCreated() {
  if (instance) Object::Destroy(*instance);
  instance = this;
  SleepPlaces::current = this;
  ActionWithObject::OnCreated();
}
void BedController::OnEnded() {
  // A newer bed may have taken over already, and its entry must not be wiped when the old one
  // ends.
  if (SleepPlaces::current == this) SleepPlaces::current = nullptr;
}

// --- places -------------------------------------------------------------------------------------

const BedSlot& BedController::SlotAt(int index) const { return bedSlots.at(static_cast<std::size_t>(HasBed(index) ? index : 0)); }
Object* BedController::GetBedTransform(int index) const { return SlotAt(index).slot.get(); }
int BedController::GetSortOrder(int index) const { return SlotAt(index).sortOrder; }
PetTypes::Rotation BedController::GetBedRotation(int index) const {
  return index >= 0 && index < static_cast<int>(bedRotations.size()) ? bedRotations[static_cast<std::size_t>(index)]
                                                                     : PetTypes::Rotation::Right;
}
void BedController::OccupyBed(int index) {
  // Unlike SlotAt, an unknown index does nothing here, so a pet without a place can't mark the
  // first one.
  if (HasBed(index)) bedSlots[static_cast<std::size_t>(index)].occupied = true;
}
void BedController::FreeBed(int index) {
  if (HasBed(index)) bedSlots[static_cast<std::size_t>(index)].occupied = false;
}

// With every place taken the pet gets the first one all the same.
Object* BedController::GetNearestBedPositionTransform(RoomPetBehaviour& pet) {
  int best = 0;
  // Places 500 or more away are not considered. Of free places at 9 and 12 the one at 9 wins; at
  // equal distance the earlier in the list does.
  float nearest = 500;
  for (int i = 0; i < static_cast<int>(bedSlots.size()); ++i) {
    const BedSlot& place = bedSlots[static_cast<std::size_t>(i)];
    if (place.occupied || !place.slot) continue;
    const float distance = glm::distance(place.slot->Position(), pet.Position());
    if (distance < nearest) nearest = distance, best = i;
  }
  // The old place is given back before the new index is set, while the pet still knows which one
  // it was.
  FreeBed(pet.GetReservedBed());
  pet.SetBedPositionIndex(best);
  return GetBedTransform(best);
}

// --- the way to the bed -------------------------------------------------------------------------

void BedController::AssignPetToAction(PetBehaviour& pet) {
  pet.PrepareAgentForAction(0, false);
  pet.WalkToTarget(GetActionStartPosition(pet));
}
// More than a question: each call chooses a place anew and reserves it for the pet.
Vec3 BedController::GetActionStartPosition(PetBehaviour& pet) { return GetNearestBedPositionTransform(RoomPet(pet))->Position(); }

void BedController::ResetActionController(PetBehaviour& pet) {  // the place stays its own: it may lie down there again
  ResetObject();
  EndUse(pet);
}
void BedController::ResetObjectMidAction(PetBehaviour& pet) {
  if (PetCompanion* companion = pet.GetAttachedCompanion()) companion->JumpOutOfBed();
  // Here the place is given up, while ResetActionController leaves it with the pet.
  RoomPet(pet).FreeBed();
}
void BedController::ResetObject() {
  if (BedAnimController::instance) BedAnimController::instance->ResetJumpAnimation();
}

// --- into the bed -------------------------------------------------------------------------------

Routine BedController::Course(PetBehaviour& pet) {
  // Only a pet that has just walked here jumps. After the jump the previous state is no longer the
  // walk, so the second time round it goes to sleep.
  return pet.GetPrevState() == State::WalkingToAction ? JumpIntoBedAfterWalking(RoomPet(pet)) : ExecuteSleepSequence(RoomPet(pet));
}

// Half-way through a jump the pet changes what it hangs on.
Routine BedController::JumpIntoBedAfterWalking(RoomPetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const SleepAnimations& names = pet.animNames.sleep;
  Object& place = *GetBedTransform(pet.GetReservedBed());
  if (BedAnimController::instance) BedAnimController::instance->PlayJumpAnimation();
  pet.SetRotationToLookAt(place.Position());
  co_await Played(body, names.jumpStart);
  // The movement lasts as long as the jump animation, so both land together. A jump of 0.8 seconds
  // changes the parent after 0.4.
  const float duration = body.GetAnimationDuration(names.jump);
  pet.SimulateMovementInFixedDuration(duration, place, false);
  Tweens::Call(Use(pet), duration / 2, [this, &pet] { ExecuteMidSnapAction(pet); });
  co_await Played(body, names.jump);
  // Not before the landing: during the jump the simulated movement places the pet, and a bone
  // would pull against it.
  FollowSlotBone(pet);
  co_await Played(body, names.jumpEnd);
  pet.SetRotation(GetBedRotation(pet.GetReservedBed()));
  EnableBedBoneFollower(pet);
  SetSleepSortingOrder(pet);
  co_await Played(body, names.sleepPrepare);
  pet.SetOnlyState(State::Sleeping);
  pet.IncreaseNeed();  // which comes back here, to sleep
}

Routine BedController::ExecuteSleepSequence(RoomPetBehaviour& pet) {
  // Done here as well, since a pet may come to sleep without having jumped in.
  EnableBedBoneFollower(pet);
  SetSleepSortingOrder(pet);
  AnimationsController& control = *pet.GetAnimControl();
  control.StopAnimationOnTrack(1);
  const std::string sleep = pet.animNames.sleep.GetRandom();
  // Pets that sleep side by side breathe out of step.
  control.SetAnimation(sleep, 0, Random::Range(0.0f, control.GetAnimationDuration(sleep))).SetLoop();
  co_return;  // until somebody wakes it
}

void BedController::FollowSlotBone(RoomPetBehaviour& pet) {
  Object* place = GetBedTransform(pet.GetReservedBed());
  // The bone is looked up by the name of the place's object, so the two names have to agree. A
  // place that hangs under no skeleton gets no follower.
  if (auto* skeleton = place->GetInParents<engine::WorldSkeleton>()) pet.EnableBoneFollower(*skeleton, place->Name());
}
void BedController::EnableBedBoneFollower(RoomPetBehaviour& pet) {
  FollowSlotBone(pet);
  pet.SetParent(GetBedTransform(pet.GetReservedBed()));
}
void BedController::SetSleepSortingOrder(RoomPetBehaviour& pet) {
  const int order = GetSortOrder(pet.GetReservedBed());
  // A higher order moves the pet's interface further down in z: order 3 gives -0.03.
  if (pet.GetUiModule()) pet.GetUiModule()->OffsetZPosition(-static_cast<float>(order) / 100);
  pet.SetSortingGroupSortingOrder(order);
}
void BedController::ExecuteMidSnapAction(RoomPetBehaviour& pet) {
  // For the rest of the jump the pet hangs beside its place, not on it; EnableBedBoneFollower
  // moves it there after landing.
  pet.SetParent(GetBedTransform(pet.GetReservedBed())->Parent());
  SetSleepSortingOrder(pet);
}

// --- out of the bed -----------------------------------------------------------------------------

Routine BedController::JumpOut(RoomPetBehaviour& pet) {
  const float way = Random::Range(1.0f, 1.85f), side = Random::Value() < 0.5f ? 1.0f : -1.0f;
  // The pet lands 1 to 1.85 to the left or right. From x = 2, a way of 1.5 to the left gives 0.5,
  // which the nav mesh may then shift to where a pet can stand.
  Vec3 landing = pet.Position() + Vec3(way * side, 0, 0);
  if (NavMeshController::instance) landing = NavMeshController::instance->FindPositionWithinNavmesh(landing, 9).second;
  landing.y = 0;
  if (PetCompanion* companion = pet.GetAttachedCompanion()) companion->JumpOutOfBed();
  AnimationsController& body = *pet.GetAnimControl();
  const SleepAnimations& names = pet.animNames.sleep;
  pet.SetRotationToLookAt(landing);
  body.SetAnimation(names.jumpStart, 0).SetOnInterrupt(pet, [&pet](auto&) { pet.FreeBed(); });
  co_await Played(body, names.jumpStart);
  // Free from the take-off on, so another pet can choose the place while this one is still in the
  // air.
  pet.FreeBed();
  // The pet has to be off the bone before the movement below can carry it away.
  pet.DisableBoneFollower();
  const float duration = body.GetAnimationDuration(names.jump);
  pet.SimulateMovementInFixedDuration(duration, landing, false, Vec3(0));
  Tweens::Call(Use(pet), duration / 2, [&pet] { pet.ResetParent(); });
  co_await Played(body, names.jump);
  co_await Played(body, names.jumpEnd);
  Leave(pet);
}

// --- the bed itself -----------------------------------------------------------------------------

void BedAnimController::PlayJumpAnimation() {
  // The jump uses track 2 and the click track 1, so neither cuts off the other.
  if (animControl) animControl->SetAnimation("01jumpIn", 2).SetOnComplete(*this, [this](auto&) { ResetJumpAnimation(); });
}
void BedAnimController::ResetJumpAnimation() {
  if (animControl) animControl->SetEmptyAnimation(2, 0);
}
void BedAnimController::OnClick() {
  if (animControl)
    animControl->SetAnimationWithPlaceholder("01click", 1).SetOnComplete(*this, [this](auto&) {
      animControl->SetEmptyAnimation(1, 0.35f);
    });
}
