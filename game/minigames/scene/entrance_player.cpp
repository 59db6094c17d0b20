#include "game/minigames/scene/entrance_player.h"

REGISTER_COMPONENT(EntrancePlayer);

void EntrancePlayer::OnEnabled() {
  auto* control = Get<AnimationsControllerUI>();
  if (!control) return;
  control->StopAnimationOnTrack(0);
  control->SetAnimation(entrance, 0, true).SetOnComplete(*this, [this, control](auto&) { control->SetAnimation(idle, 0).SetLoop(); });
}
