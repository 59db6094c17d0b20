#pragma once
// ClothesOffer: the button that sells what the pet on the podium only tries on. With several such things it offers the one that came last.
// Whoever leaves without paying leaves them behind.

#include "game/pets/wardrobe/clothes_purchasable.h"

class ClothesOffer : public Component {
 public:
  Ref<Object> button;
  Ref<Text> price;
  FIELDS(NEEDED(button), NEEDED(price))

  void OnFrame() override;
  void OnDisabled() override;
  void Buy();  // bound to the button
};
