#pragma once
// The bunnies' xylophone. A grown bunny stands behind it and plays with mallets; a small one hops along the bars.

#include "game/room/toys/toy.h"

class XylophoneController : public Toy {
 public:
  static constexpr int ON_THE_BARS = 2;  // order within the xylophone

  Ref<Object> adultPlace, childPlace;
  MORE_FIELDS(Toy, adultPlace, childPlace)
  XylophoneController() { nearEnough = 1.2f, glides = true, needsMouth = true; }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override { return (pet.IsAdult() ? adultPlace : childPlace)->Position(); }

 protected:
  void Rest() override;
  Routine Course(PetBehaviour& pet) override;
};
