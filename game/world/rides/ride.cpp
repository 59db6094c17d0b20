/*
 * Keeps a record of each pet on the ride with the size it had on the ground, and takes pets on and
 * off. ClimbOnto adds the record and shrinks the pet, ClimbDown lets it grow again over time, and
 * PutDown restores it at once and erases the record. Only PutDown erases, so each ride has to end
 * with it.
 */
#include "game/world/rides/ride.h"

std::vector<Ride::Rider>::iterator Ride::Find(const PetBehaviour& pet) {
  return std::find_if(riders_.begin(), riders_.end(), [&](const Rider& rider) { return rider.pet == &pet; });
}
// The cast only saves a second, const Find; nothing is changed through it.
bool Ride::IsRiding(const PetBehaviour& pet) const { return const_cast<Ride*>(this)->Find(pet) != riders_.end(); }

namespace {
Object* FlyerOf(PetBehaviour& pet) {
  PetCompanion* companion = pet.GetAttachedCompanion();
  if (!companion || !companion->Flies()) return nullptr;
  auto* body = companion->object().GetInChildren<engine::SortingGroup>();
  return body ? &body->object() : nullptr;
}
}  // namespace

// It is before the seat's rim until it is over it.
void Ride::ClimbOnto(PetBehaviour& pet, Object& seat, float duration) {
  // Read before the tweens start, since from then on the scale is no longer the one on the ground.
  const Vec3 size = pet.object().LocalScale();
  Object* flyer = FlyerOf(pet);
  riders_.push_back({&pet, size, flyer, flyer ? flyer->LocalScale() : size});
  pet.DisableObstacle();
  pet.SetParent(parent.get());
  pet.SetSortingGroupSortingOrder(BEFORE_THE_RIDE);
  pet.SimulateMovementInFixedDuration(duration, seat, false);
  // The ride's own scale counts too: a petSize of 0.5 on a ride scaled to 0.8 gives 0.4 of the
  // pet's size.
  const float smaller = petSize * object().LocalScale().x;
  Tweens::Scale(pet.object(), size * smaller, duration).For(Use(pet));
  if (flyer) Tweens::Scale(*flyer, flyer->LocalScale() * smaller, duration).For(Use(pet));
  Tweens::Call(Use(pet), 0.6f * duration, [&pet] { pet.SetSortingGroupSortingOrder(0); });
  // The pet hangs below the seat only from the end of the climb, and is then set exactly onto it,
  // wherever the seat has moved meanwhile.
  Tweens::Call(Use(pet), duration, [&pet, seat = Ref(&seat)] {
    pet.SetParent(seat.get());
    pet.object().SetPosition(seat->Position());
  });
}

void Ride::ClimbDown(PetBehaviour& pet, float duration) {
  pet.SetParent(parent.get());
  pet.SetSortingGroupSortingOrder(BEFORE_THE_RIDE);
  const auto rider = Find(pet);
  if (rider == riders_.end()) return;
  Tweens::Scale(pet.object(), rider->size, duration).For(Use(pet));
  if (rider->flyer) Tweens::Scale(*rider->flyer, rider->flyerSize, duration).For(Use(pet));
}

void Ride::PutDown(PetBehaviour& pet, Vec3 place) {
  const auto rider = Find(pet);
  // This also makes a second call for the same pet do nothing.
  if (rider == riders_.end()) return;
  pet.CancelSnappingTween();
  pet.ResetParent();
  pet.GetAnimControl()->SetEmptyAnimation(1);
  // Comes after ResetParent, so that the parent straightened here is the pet's usual one and not
  // the seat.
  if (Object* root = pet.object().Parent()) root->SetRotation(Quat(1, 0, 0, 0));
  pet.object().SetRotation(Quat(1, 0, 0, 0));
  pet.object().SetLocalScale(rider->size);
  if (rider->flyer) rider->flyer->SetLocalScale(rider->flyerSize);
  pet.object().SetPosition(place);
  // Last, because erasing invalidates the iterator through which the sizes above are read.
  riders_.erase(rider);
}

void Ride::ResetActionController(PetBehaviour& pet) {
  // The pet is put down by the ride's own reset first, and only then does its use end.
  ResetObjectMidAction(pet);
  EndUse(pet);
}
