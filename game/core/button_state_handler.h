#pragma once
// ButtonStateHandler: swaps a button's picture between on and off: music, effects, vibration.

#include "game/core/words.h"

class ButtonStateHandler : public Component {
 public:
  Ref<Image> buttonImage;
  Asset<Sprite> enabledSprite, disabledSprite;
  FIELDS(buttonImage, enabledSprite, disabledSprite)
  void SetButtonImage(bool disabled) {
    if (buttonImage) buttonImage->sprite = disabled ? disabledSprite : enabledSprite;
  }
};
