#pragma once
// The arcade machine. A pet that is dropped here, or called by a tap, chooses a game with the player: it waits at the machine while the panel of the
// mini-games is open, and is the one that plays in the chosen game.

#include "game/room/toys/toy.h"

class ArcadeController : public Toy {
 public:
  PetTypes::Species species = PetTypes::Species::dog;  // whose room this is, as its sign tells
  MORE_FIELDS(Toy, species)
  ArcadeController() {
    actionAccessType = ActionAccessType::NotRandomizable;  // or idle pets would open the panel
    petsRunHere = true;                                    // the player waits
  }
  void CallPet();  // the nearest that has time; without one the player chooses alone
  void OnFirstRun() override {
    Toy::OnFirstRun();
    animationsController->SetAnimation("02" + EnumName(species), 2);
  }

 protected:
  void Rest() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;
};
