#pragma once
// HidingPlace: a stump, a bush, a flower. It wobbles when it is tapped; once somebody lives in it, it opens, and there they are.

#include "game/core/skeleton/animations_controller.h"

class HidingPlace : public Component {
 public:
  Ref<AnimationsController> animationsController;
  Ref<Object> home;      // shown when somebody lives here
  Ref<Object> guest;     // shown while it is open
  std::string greeting;  // what the guest does then
  float staysOpen = 3;
  FIELDS(NEEDED(animationsController), home, NEEDED(guest), greeting, staysOpen)
  void OnPointerClick(PointerEvent&) override;

 private:
  Routine LetLookOut();
  RoutineHandle visit_;
};
