#pragma once
// WayShown: how far one came, on the screen after a lost round. A head hurries along the drawn way, from its start to where the player had
// to stop.

#include "game/core/words.h"

class WayShown : public Component {
 public:
  static inline engine::Question<float()> part;  // of the way that lies behind the player, 0 to 1: each game's own answer

  Ref<Object> head;
  Vec2 from{0, 0}, to{0, 0};
  float delay = 0.6f, seconds = 1.2f;
  FIELDS(NEEDED(head), from, to, delay, seconds)
  void OnEnabled() override;
};
