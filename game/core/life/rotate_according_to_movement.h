#pragma once
// RotateAccordingToMovement: rolls a round thing as it moves sideways.

#include "game/core/words.h"

class RotateAccordingToMovement : public Component {
 public:
  float speed = 100;  // degrees for each unit of its way
  FIELDS(speed)
  void OnFirstRun() override { prevPos_ = object().Position(); }
  void OnLateFrame() override;
  void SetCanRotate(bool value) { canRotate_ = value; }  // off while a finger lifts it
  void SetInShelf(bool value) { inShelf_ = value; }

 private:
  Vec3 prevPos_{0, 0, 0};
  bool canRotate_ = true, inShelf_ = false;
};
