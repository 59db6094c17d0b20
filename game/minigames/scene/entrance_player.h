#pragma once
// EntrancePlayer: a figure of the interface that makes an entrance whenever it is shown, and then rests.

#include "game/core/skeleton/animations_controller_ui.h"

class EntrancePlayer : public Component {
 public:
  std::string entrance = "show", idle = "idle";
  FIELDS(entrance, idle)
  void OnEnabled() override;
};
