#pragma once
// CoinCheer: a pet in the interface that cheers for its player whenever there are new coins.

#include "game/core/words.h"

class CoinCheer : public Component {
 public:
  std::string cheer = "adult00birthdayHappy1", idle = "child00idle1";
  FIELDS(cheer, idle)
  void OnCreated() override;
};
