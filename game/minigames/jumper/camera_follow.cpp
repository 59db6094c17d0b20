/*
 * Eases the holder's height towards its target by an exponential share of the elapsed time, so the
 * glide stays much the same at any frame rate.
 */
#include "game/minigames/jumper/camera_follow.h"

namespace Jumper {

REGISTER_COMPONENT(CameraFollow);

void CameraFollow::OnLateFrame() {
  if (!followTarget) return;
  Vec3 at = object().Position();
  const float to = followTarget->Position().y + above;
  at.y = Clamp(Lerp(at.y, to, 1 - std::exp(-Time::Delta() / softness)), to - reach, to + reach);
  object().SetPosition(at);
}

void CameraFollow::JumpToTarget() {
  if (followTarget) object().SetPosition({object().Position().x, followTarget->Position().y + above, object().Position().z});
}

}  // namespace Jumper
