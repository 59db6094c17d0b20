#pragma once
// RaiseWhileShown: lifts an element of the interface above the others for as long as this object is shown, like the coins above the shop.

#include "game/core/words.h"

class RaiseWhileShown : public Component {
 public:
  Ref<Object> element;
  int order = 1;  // of its canvas meanwhile
  FIELDS(element, order)
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<engine::Canvas> raised_;
};
