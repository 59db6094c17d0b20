#pragma once
// WetPaws: prints on the floor behind the pet that bathed last, whichever way it walks, until it is dry or lifted. They lie on the floor
// like the carpets, under everything, so they belong to the room and not to the pet.

#include "game/core/mono_singleton.h"
#include "game/pets/pet_behaviour.h"

class WetPaws : public MonoSingleton<WetPaws> {
 public:
  static constexpr float ON_THE_FLOOR = 0.05f;  // what jumps onto something is above
  void OnFrame() override;
  void Follow(PetBehaviour& pet);

 private:
  Ref<PetBehaviour> pet_;
};
