/*
 * Stores no flag for its state: the image's override sprite is the state, which On reads and
 * SetState writes.
 */
#pragma once
// ToggleSprite: a picture with two states.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ToggleSprite : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Asset<engine::Sprite> offSprite, onSprite;
  bool defaultState = false;
  FIELDS(image, offSprite, onSprite, defaultState)
  bool On() const { return image && image->overrideSprite && image->overrideSprite.get() == onSprite.get(); }
  void SetState(bool on);
  void Toggle() { SetState(!On()); }
  void OnCreated() override { SetState(defaultState); }
  // An override other than onSprite, or none, counts as off and becomes offSprite.
  void OnEnabled() override { SetState(On()); }
};

}  // namespace Quillon::Subscription::UI
