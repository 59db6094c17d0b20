/*
 * Lays one of two sprites over an image as its override, and writes nothing when that sprite is
 * already there.
 */
#include "kit/club/ui/widgets/toggle_sprite.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ToggleSprite).Operation("SetState", &ToggleSprite::SetState).Operation("Toggle", &ToggleSprite::Toggle);

void ToggleSprite::SetState(bool on) {
  const auto& wanted = on ? onSprite : offSprite;
  if (image && image->overrideSprite.get() != wanted.get()) image->overrideSprite = wanted;
}

}  // namespace Quillon::Subscription::UI
