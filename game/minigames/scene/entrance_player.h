#pragma once
// EntrancePlayer: a figure of the interface that makes an entrance whenever it is shown, and then rests.

#include "game/core/skeleton/animations_controller_ui.h"

class EntrancePlayer : public Component {
 public:
  std::string entrance = "show", idle = "idle";
  float lasts = 0;  // seconds of the entrance; 0 = to its end
  FIELDS(entrance, idle, lasts)
  void OnEnabled() override;

 private:
  void Rest();
};
