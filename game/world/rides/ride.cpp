#include "game/world/rides/ride.h"

std::vector<Ride::Rider>::iterator Ride::Find(const PetBehaviour& pet) {
  return std::find_if(riders_.begin(), riders_.end(), [&](const Rider& rider) { return rider.pet == &pet; });
}
bool Ride::IsRiding(const PetBehaviour& pet) const { return const_cast<Ride*>(this)->Find(pet) != riders_.end(); }

// It is before the seat's rim until it is over it.
void Ride::ClimbOnto(PetBehaviour& pet, Object& seat, float duration) {
  const Vec3 size = pet.object().LocalScale();
  riders_.push_back({&pet, size});
  pet.DisableObstacle();
  pet.SetParent(parent.get());
  pet.SetSortingGroupSortingOrder(BEFORE_THE_RIDE);
  pet.SimulateMovementInFixedDuration(duration, seat, false);
  Tweens::Scale(pet.object(), size * (petSize * object().LocalScale().x), duration).For(Use(pet));
  Tweens::Call(Use(pet), 0.6f * duration, [&pet] { pet.SetSortingGroupSortingOrder(0); });
  Tweens::Call(Use(pet), duration, [&pet, seat = Ref(&seat)] {
    pet.SetParent(seat.get());
    pet.object().SetPosition(seat->Position());
  });
}

void Ride::ClimbDown(PetBehaviour& pet, float duration) {
  pet.SetParent(parent.get());
  pet.SetSortingGroupSortingOrder(BEFORE_THE_RIDE);
  if (const auto rider = Find(pet); rider != riders_.end()) Tweens::Scale(pet.object(), rider->size, duration).For(Use(pet));
}

void Ride::PutDown(PetBehaviour& pet, Vec3 place) {
  const auto rider = Find(pet);
  if (rider == riders_.end()) return;
  pet.CancelSnappingTween();
  pet.ResetParent();
  pet.GetAnimControl()->SetEmptyAnimation(1);
  if (Object* root = pet.object().Parent()) root->SetRotation(Quat(1, 0, 0, 0));
  pet.object().SetRotation(Quat(1, 0, 0, 0));
  pet.object().SetLocalScale(rider->size);
  pet.object().SetPosition(place);
  riders_.erase(rider);
}

void Ride::ResetActionController(PetBehaviour& pet) {
  ResetObjectMidAction(pet);
  EndUse(pet);
}
