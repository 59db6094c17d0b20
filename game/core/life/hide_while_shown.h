#pragma once
// HideWhileShown: fades out a part of the interface for as long as this object is shown, like a game's hearts and goals behind its end
// screens. They would lie under the stars and beside what the screen says of them.

#include "game/core/words.h"

class HideWhileShown : public Component {
 public:
  Ref<Group> element;
  float seconds = 0.3f;
  FIELDS(NEEDED(element), seconds)
  void OnEnabled() override { FadeTo(0); }
  void OnDisabled() override { FadeTo(1); }

 private:
  void FadeTo(float alpha);
};
