#pragma once
// WetPaws: prints on the floor behind the pet that bathed last, whichever way it walks, until it is dry or lifted. They lie on the floor
// like the carpets, under everything, so they belong to the room and not to the pet.

#include "game/core/mono_singleton.h"

class WetPaws : public MonoSingleton<WetPaws> {
 public:
  void OnFrame() override;
  void Follow(Object& pet);

 private:
  Ref<Object> pet_;
};
