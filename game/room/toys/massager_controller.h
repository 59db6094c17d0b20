#pragma once
// The cats' massage rainbow. A cat comes in from the left or from the right, as it likes, and is tickled and brushed.

#include "game/room/toys/toy.h"

class MassagerController : public Toy {
 public:
  std::vector<Ref<Object>> enterPositions;  // from the left, from the right
  MORE_FIELDS(Toy, NEEDED(enterPositions))
  MassagerController() { nearEnough = 5, glides = true; }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;

 protected:
  void Rest() override;
  Routine Course(PetBehaviour& pet) override;

 private:
  void Hum(bool hums);
  Ref<PetBehaviour> guest_;  // comes or is here
  std::size_t entry_ = 0;    // which way
};
