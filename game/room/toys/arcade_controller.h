#pragma once
// The arcade machine. A pet that is dropped here chooses a game with the player: it waits at the machine while the panel of the
// mini-games is open, and is the one that plays in the chosen game.

#include "game/room/toys/toy.h"

class ArcadeController : public Toy {
 public:
  MORE_FIELDS(Toy)
  ArcadeController() { actionAccessType = ActionAccessType::NotRandomizable; }  // or idle pets would open the panel

 protected:
  void Rest() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;
};
