#pragma once
// SanctuaryBuildingHandler: the way into the garden from outside. Who has not been shown the garden yet doesn't see it.

#include "game/core/words.h"

class SanctuaryBuildingHandler : public Component {
 public:
  Ref<Object> sanctuaryHandler;  // what invites there
  FIELDS(sanctuaryHandler)
  void OnFirstRun() override;
};
