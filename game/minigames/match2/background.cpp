/*
 * Stretches the picture to the camera's view in each late frame, and touches its transform only
 * when the needed scale has changed.
 */
#include "game/minigames/match2/background.h"

namespace Match2 {

REGISTER_COMPONENT(Background);

void Background::OnLateFrame() {
  if (!gameCam || !gameRend || !gameRend->sprite) return;
  const Vec2 picture = gameRend->sprite->size / engine::kPixelsPerUnit;
  // The camera's size is half its height: size 5 and aspect 0.5 show 5 by 10 units.
  const Vec3 fitting(2 * gameCam->size * gameCam->Aspect() / picture.x, 2 * gameCam->size / picture.y, 1);
  if (gameRend->object().LocalScale() == fitting) return;
  gameRend->object().SetLocalScale(fitting);
  const Vec2 corner = (gameRend->sprite->pivot - 0.5f) * picture * Vec2(fitting);  // drawings begin in their corner
  gameRend->object().SetLocalPosition({corner, gameRend->object().LocalPosition().z});
}

}  // namespace Match2
