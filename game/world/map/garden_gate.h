#pragma once
// GardenGate: the way to the secret garden. It opens once the garden has been introduced; before that it only rattles.

#include "game/core/skeleton/animations_controller.h"

class GardenGate : public Component {
 public:
  Ref<AnimationsController> animationsController;
  Vec3 camZoomPos{0, 0, 0};
  FIELDS(NEEDED(animationsController), camZoomPos)
  void OnPointerClick(PointerEvent&) override;
  static bool IsOpen();
};
