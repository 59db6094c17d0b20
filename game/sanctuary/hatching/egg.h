#pragma once
// Egg: a painted egg with a little friend in it. It comes out of the machine, lies in a basket, and is tapped open there.

#include "game/core/skeleton/animations_controller.h"

class Egg : public Component {
 public:
  Ref<AnimationsController> animController;
  FIELDS(NEEDED(animController))
};
