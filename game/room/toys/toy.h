#pragma once
// Toy: what a pet plays with for fun, and what all toys share. While somebody plays, the toy is closed for the player's finger; in the
// end a coin drops, if the last one was long enough ago.
//
// A toy whose parts move carries its pet by a bone ("placeholder"). Its picture leans back like all pictures, so what is high up in it
// is also further back: a pet that gets off stands on the floor where one has seen it last.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity.h"

class Toy : public Activity {
 public:
  Ref<AnimationsController> animationsController;
  Ref<Collider> clickCollider;  // where the player taps the toy
  Ref<Object> parent;           // who plays is drawn here, between the toy's back and its front
  MORE_FIELDS(Activity, NEEDED(animationsController), clickCollider, parent)

  void OnFirstRun() override { Rest(); }
  bool CanPetBeAssigned() override;  // not while it is in the player's hand or on the shelf
  bool CanPetBeSnappedOn() override;
  void ResetObject() override;

 protected:
  virtual void Rest() = 0;  // how the toy looks while nobody plays

  void Begin(PetBehaviour& pet);   // every course begins and ends with these
  void Finish(PetBehaviour& pet);  // the pet may be anywhere else afterwards
  void SetOpen(bool open);

  void GetOn(PetBehaviour& pet, const std::string& bone = "placeholder");
  static void PutOnTheFloor(PetBehaviour& pet);
  // Carries the pet over the floor, as high as the toy's bone rises meanwhile; it is there after a part of the time.
  void Glide(PetBehaviour& pet, float duration, Vec3 from, Vec3 to, Object& height, float arrivesAt = 1);
  static Vec3 FindLanding(const Object& wanted);
};
