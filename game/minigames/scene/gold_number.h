#pragma once
// GoldNumber: coins and turns that the player gets, in drawn golden digits: "+45".

#include "game/core/words.h"

class GoldNumber : public Component {
 public:
  int value = 0;
  float height = 104, spacing = 0.6f;  // canvas units; a digit's share of the height
  FIELDS(value, height, spacing)

  void OnEnabled() override { Show(value); }
  void Show(int amount);  // 0 shows nothing
  void CountUpTo(int amount, float seconds = 0.9f);

 private:
  void Write(int amount);
  void TakeWidthOf(int amount);
  Image& Digit(std::size_t index);
};

// Swells a moment; while it does, another call changes nothing.
void PulsateOnce(Object& object, float factor, float seconds);
