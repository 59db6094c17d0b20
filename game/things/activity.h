#pragma once
// Activity: whatever pets use. A bed, a bath, a ride writes two things: `Course`, what one pet does there from its arrival to `Leave`,
// read from top to bottom like the story it is; and `ResetObject`, which puts the thing to rest at once.
//
//   class Drum : public Activity {
//    public:
//     Ref<AnimationsController> animationsController;
//     MORE_FIELDS(Activity, animationsController)
//     Drum() { nearEnough = 5, glides = true; }
//     void ResetObject() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
//
//    protected:
//     Routine Course(PetBehaviour& pet) override {
//       pet.SetRotation(PetTypes::Rotation::Right);
//       animationsController->SetAnimation("shakes", 0).SetLoop();
//       Tweens::Call(Use(pet), 0.5f, [] { Sounds::SoundsController::PlayShot("VQ-drum"); });
//       co_await Played(*pet.GetAnimControl(), pet.animNames.idle.idleSpecial);
//       DropCoin();
//       ResetObject();
//       Leave(pet);
//     }
//   };
//   REGISTER_COMPONENT(Drum);
//
// A toy derives from Toy (game/room/toys/toy.h), which knows what all toys share: it writes `Rest` in place of `ResetObject`, and its
// course runs from `Begin` to `Finish`.
//
// The player takes a pet away whenever they like, and things are hidden and destroyed under their pets. So everything has an owner:
//
// - `Use(pet)` owns what shall end with this pet's use: callbacks, delayed calls, tweens (`.For(Use(pet))`), event handlers, and routines
//   that run beside the course (`engine::Routines::Start(Use(pet), Sings(pet))`). The course itself belongs to it too.
// - The thing (`*this`) owns what goes on without the pet, like a lid that closes.
// - What ends a use lets its course run on to the next co_await and no further. So behind Leave, a reset or SetState stand only plain
//   statements, or co_return.
//
// Several pets may be here at once: each has a use and a course of its own. A course may end without Leave; then the pet waits until
// somebody says `GoOnWith`: its partner has landed, the ride begins, the player has tapped it. Which seat is whose the toy remembers
// itself. It gives a seat back in ResetObjectMidAction, which comes for whoever is taken away, on the way here too.
//
// Don't ask for the start position inside a course, since asking may draw another place: remember where the pet stood at the beginning.

#include <memory>
#include <vector>

#include "game/pets/pet_behaviour.h"

class Activity : public ActionWithObject {
 public:
  // Sets all pets free that use this or come here. Hiding and destroying the thing do it by themselves.
  void LetPetsGo();
  void OnDisabled() override { LetPetsGo(); }
  void OnDestroying() override { LetPetsGo(); }

  // --- called by pets ---------------------------------------------------------------------------
  // The resets ask the toy first, which still sees how far the use had come, and then end this pet's use.
  void ExecuteActionSequence(PetBehaviour& pet) override { GoOnWith(pet, Course(pet)); }
  void CancelPetGoingToAction(PetBehaviour* pet) override;  // none: the assigned one
  void ResetActionController(PetBehaviour& pet) override;   // while others are here, only what this pet leaves behind is reset
  void ResetActionControllerMidAction(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour&) override { ResetObject(); }

 protected:
  virtual Routine Course(PetBehaviour& pet) = 0;
  void GoOnWith(PetBehaviour& pet, Routine next);               // instead of what its course does now
  void Leave(PetBehaviour& pet, bool randomizeOffset = false);  // the end of every course; the place is free again
  void Sound(const std::string& name);                          // from where the thing stands
  void DropCoin();                                              // for play that met no need
  void EndUse(PetBehaviour& pet);                               // frees the place and forgets the pet, which stays as it is
  bool IsUsing(const PetBehaviour& pet) const;                  // it has arrived, and was not let go
  Tracked& Use(PetBehaviour& pet);

 private:
  struct PetUse : Tracked {
    Ref<PetBehaviour> pet;
    std::unique_ptr<Tracked> course;  // owner of the running one
  };
  PetUse* Find(const PetBehaviour& pet) const;
  bool IsForeign(const PetBehaviour& pet) const { return assignedPet && assignedPet != &pet && !IsUsing(pet); }
  std::vector<std::unique_ptr<PetUse>> uses_;
};
