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
  if (HasBed(index)) bedSlots[static_cast<std::size_t>(index)].occupied = true;
}
void BedController::FreeBed(int index) {
  if (HasBed(index)) bedSlots[static_cast<std::size_t>(index)].occupied = false;
}

// With every place taken the pet gets the first one all the same.
Object* BedController::GetNearestBedPositionTransform(RoomPetBehaviour& pet) {
  int best = 0;
  float nearest = 500;
  for (int i = 0; i < static_cast<int>(bedSlots.size()); ++i) {
    const BedSlot& place = bedSlots[static_cast<std::size_t>(i)];
    if (place.occupied || !place.slot) continue;
    const float distance = glm::distance(place.slot->Position(), pet.Position());
    if (distance < nearest) nearest = distance, best = i;
  }
  FreeBed(pet.GetReservedBed());
  pet.SetBedPositionIndex(best);
  return GetBedTransform(best);
}

// --- the way to the bed -------------------------------------------------------------------------

void BedController::AssignPetToAction(PetBehaviour& pet) {
  pet.PrepareAgentForAction(0, false);
  pet.WalkToTarget(GetActionStartPosition(pet));
}
void BedController::CancelPetGoingToAction(PetBehaviour* pet) {
  if (!pet) return;
  RoomPet(*pet).FreeBed();
  if (pet->GetCurrentActionController()) pet->CancelActionSequence();
}
Vec3 BedController::GetActionStartPosition(PetBehaviour& pet) { return GetNearestBedPositionTransform(RoomPet(pet))->Position(); }

void BedController::ExecuteActionSequence(PetBehaviour& pet) {
  if (pet.GetPrevState() == State::WalkingToAction) JumpIntoBedAfterWalking(RoomPet(pet));
  else ExecuteSleepSequence(RoomPet(pet));
}
void BedController::ResetObjectMidAction(PetBehaviour& pet) { RoomPet(pet).FreeBed(); }
void BedController::ResetObject() {
  if (BedAnimController::instance) BedAnimController::instance->ResetJumpAnimation();
}

// --- into the bed -------------------------------------------------------------------------------

void BedController::AtHalfJump(RoomPetBehaviour& pet, float jumpDuration, std::function<void()> change) {
  Tweens::Call(
      pet, jumpDuration / 2,
      [jump = Ref<Tracked>(pet.GetAnimControl()->CurrentEntry().get()), change = std::move(change), control = Ref(pet.GetAnimControl())] {
        if (control && jump == control->CurrentEntry().get()) change();
      });
}

void BedController::JumpIntoBedAfterWalking(RoomPetBehaviour& pet) {
  if (BedAnimController::instance) BedAnimController::instance->PlayJumpAnimation();
  Object& place = *GetBedTransform(pet.GetReservedBed());
  AnimationsController& control = *pet.GetAnimControl();
  const SleepAnimations& names = pet.animNames.sleep;
  pet.SetRotationToLookAt(place.Position());
  control.SetAnimation(names.jumpStart, 0).SetOnComplete(*this, [this, &pet, &place, &control, &names](auto&) {
    const float duration = control.GetAnimationDuration(names.jump);
    pet.SimulateMovementInFixedDuration(duration, place, false);
    control.SetAnimation(names.jump, 0).SetOnComplete(*this, [this, &pet, &control, &names](auto&) {
      FollowSlotBone(pet);
      control.SetAnimation(names.jumpEnd, 0).SetOnComplete(*this, [this, &pet](auto&) { LieDown(pet); });
    });
    AtHalfJump(pet, duration, [this, &pet] { ExecuteMidSnapAction(pet); });
  });
}

void BedController::LieDown(RoomPetBehaviour& pet) {
  pet.SetRotation(GetBedRotation(pet.GetReservedBed()));
  EnableBedBoneFollower(pet);
  SetSleepSortingOrder(pet);
  pet.GetAnimControl()->SetAnimation(pet.animNames.sleep.sleepPrepare, 0).SetOnComplete(*this, [&pet](auto&) {
    pet.SetOnlyState(State::Sleeping);
    pet.IncreaseNeed();
  });
}

void BedController::ExecuteSleepSequence(RoomPetBehaviour& pet) {
  EnableBedBoneFollower(pet);
  SetSleepSortingOrder(pet);
  AnimationsController& control = *pet.GetAnimControl();
  control.StopAnimationOnTrack(1);
  const std::string sleep = pet.animNames.sleep.GetRandom();
  // Pets that sleep side by side breathe out of step.
  control.SetAnimation(sleep, 0, Random::Range(0.0f, control.GetAnimationDuration(sleep))).SetLoop();
}

void BedController::FollowSlotBone(RoomPetBehaviour& pet) {
  Object* place = GetBedTransform(pet.GetReservedBed());
  if (auto* skeleton = place->GetInParents<engine::WorldSkeleton>()) pet.EnableBoneFollower(*skeleton, place->Name());
}
void BedController::EnableBedBoneFollower(RoomPetBehaviour& pet) {
  FollowSlotBone(pet);
  pet.SetParent(GetBedTransform(pet.GetReservedBed()));
}
void BedController::SetSleepSortingOrder(RoomPetBehaviour& pet) {
  const int order = GetSortOrder(pet.GetReservedBed());
  if (pet.GetUiModule()) pet.GetUiModule()->OffsetZPosition(-static_cast<float>(order) / 100);
  pet.SetSortingGroupSortingOrder(order);
}
void BedController::ExecuteMidSnapAction(RoomPetBehaviour& pet) {
  pet.SetParent(GetBedTransform(pet.GetReservedBed())->Parent());
  SetSleepSortingOrder(pet);
}

// --- out of the bed -----------------------------------------------------------------------------

void BedController::JumpOutOfBedAndFinishSleeping(RoomPetBehaviour& pet) {
  const float way = Random::Range(1.0f, 1.85f), side = Random::Value() < 0.5f ? 1.0f : -1.0f;
  Vec3 landing = pet.Position() + Vec3(way * side, 0, 0);
  if (NavMeshController::instance) landing = NavMeshController::instance->FindPositionWithinNavmesh(landing, 9).second;
  landing.y = 0;
  AnimationsController& control = *pet.GetAnimControl();
  const SleepAnimations& names = pet.animNames.sleep;
  pet.SetRotationToLookAt(landing);
  control.SetAnimation(names.jumpStart, 0)
      .SetOnComplete(*this,
                     [this, &pet, &control, &names, landing](auto&) {
                       pet.FreeBed();
                       pet.DisableBoneFollower();
                       const float duration = control.GetAnimationDuration(names.jump);
                       pet.SimulateMovementInFixedDuration(duration, landing, false, Vec3(0));
                       control.SetAnimation(names.jump, 0).SetOnComplete(*this, [&pet, &control, &names](auto&) {
                         control.SetAnimation(names.jumpEnd, 0).SetOnComplete(pet, [&pet](auto&) { pet.OnActionFinish(false); });
                       });
                       AtHalfJump(pet, duration, [&pet] { pet.ResetParent(); });
                     })
      .SetOnInterrupt(*this, [&pet](auto&) { pet.FreeBed(); });
}

// --- the bed itself -----------------------------------------------------------------------------

void BedAnimController::PlayJumpAnimation() {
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
void BedAnimController::OnPointerUp(PointerEvent&) {
  if (Time::Now() - clickTime_ < 0.2) OnClick();
}
