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

  virtual void SetAlpha(float val) = 0;
  virtual void OnPetStateChanged(PetBehaviour& pet) = 0;
  virtual void OnPetHandleAction(PetBehaviour& pet) = 0;
  virtual bool ShouldForceStartExecuteSequence() = 0;  // may start before its cool-down has passed
  virtual bool HasExecuteSequence() = 0;
  virtual void ExecuteSequence(PetBehaviour& pet) = 0;  // brings the pet back to a normal state itself
  virtual bool TryExecuteSpecialIdle(PetBehaviour& pet) = 0;
  virtual void ResetSpecialActionController(PetBehaviour& pet) = 0;  // safe when nothing runs
};
