#pragma once
// Background: one picture that always fills the camera's view, whatever its shape.

#include "game/core/words.h"

namespace Match2 {

class Background : public Component {
 public:
  Ref<Camera> gameCam;
  Ref<SpriteRenderer> gameRend;
  FIELDS(gameCam, gameRend)
  void OnLateFrame() override;
};

}  // namespace Match2
