#pragma once
// Ride: what pets ride on out on the map. A ride is drawn smaller than the pets that walk beside it, so whoever climbs on shrinks
// meanwhile. A rider hangs below its seat, moves and tilts with it, and stands straight and full-sized on the ground again however the
// ride ends. Rides give no coins.

#include "game/room/toys/toy.h"

class Ride : public Toy {
 public:
  float petSize = 1;  // of a pet on it, against one that walks beside the ride at its full size
  MORE_FIELDS(Toy, petSize)

  void ResetActionController(PetBehaviour& pet) override;  // others ride on
  void ResetObject() override {}

 protected:
  static constexpr int BEFORE_THE_RIDE = 2;  // order within the ride: before the rims of its seats

  void ClimbOnto(PetBehaviour& pet, Object& seat, float duration);
  void ClimbDown(PetBehaviour& pet, float duration);  // grows again; the way is the ride's matter
  bool IsRiding(const PetBehaviour& pet) const;
  void PutDown(PetBehaviour& pet, Vec3 place);  // at once; one that has not climbed on yet stays where it is

 private:
  struct Rider {
    Ref<PetBehaviour> pet;
    Vec3 size;          // on the ground
    Ref<Object> flyer;  // the body of a friend that flies beside it
    Vec3 flyerSize{1, 1, 1};
  };
  std::vector<Rider>::iterator Find(const PetBehaviour& pet);
  std::vector<Rider> riders_;
};
