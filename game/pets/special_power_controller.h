#pragma once
// SpecialPowerController: the hook of breeds with a power of their own (clones, a portal, invisibility ...). The pet calls it;
// the powers themselves live floors above. Ordinary breeds have none.

#include "game/pets/pet_types.h"

class PetBehaviour;

class SpecialPowerController : public Component {
 public:
  PetTypes::State specialActionState = PetTypes::State::None;
  FIELDS(specialActionState)
  bool needsMouth = false;  // as for activities; set by the class
  PetTypes::State GetSpecialActionState() const { return specialActionState; }

  // A power overrides what it has something to say to.
  virtual void SetAlpha(float) {}
  virtual void OnPetStateChanged(PetBehaviour&) {}
  virtual void OnPetHandleAction(PetBehaviour&) {}
  virtual bool ShouldForceStartExecuteSequence() { return false; }  // may start before its cool-down has passed
  virtual bool HasExecuteSequence() { return false; }
  virtual void ExecuteSequence(PetBehaviour&) {}  // brings the pet back to a normal state itself
  virtual bool TryExecuteSpecialIdle(PetBehaviour&) { return false; }
  virtual void ResetSpecialActionController(PetBehaviour&) {}  // safe when nothing runs
};
