#pragma once
// PlaceWhileShown: gives an element of the interface another place for as long as this object is shown, when
// it would be in the way of a full screen.

#include "game/core/words.h"

class PlaceWhileShown : public Component {
 public:
  Ref<engine::Rectangle> element;
  Vec2 anchor{0.5f, 0.5f}, position{0, 0};
  FIELDS(element, anchor, position)
  void OnEnabled() override { Swap(); }
  void OnDisabled() override { Swap(); }

 private:
  void Swap() {
    if (!element) return;
    const Vec2 anchorBefore = element->anchorMin, positionBefore = element->position;
    element->SetAnchors(anchor, anchor);
    element->SetPosition(position);
    anchor = anchorBefore, position = positionBefore;
  }
};
