/*
 * Plays the trash can's jump-in sequence and its answer to a tap. The two share a flag that is up
 * from the start of the jump until the closing animation has completed, and taps are ignored
 * meanwhile.
 */
#include "game/world/map/trashcan_controller.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/world/map/racoon_behaviour.h"

REGISTER_COMPONENT(TrashcanController);

void TrashcanController::PlayJumpInAnim(std::function<void()> onFinish) {
  jumpSequenceIsPlaying_ = true;
  // The caller's onFinish runs when the jump-in completes, with the closing only just begun; the
  // flag falls later, when that has completed too.
  animControl->SetAnimation("racoonJumpIn", 0, true).SetOnComplete(*this, [this, onFinish = std::move(onFinish)](auto&) {
    animControl->SetAnimation("close", 0).SetOnComplete(*this, [this](auto&) { jumpSequenceIsPlaying_ = false; });
    if (onFinish) onFinish();
  });
}

void TrashcanController::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked() || jumpSequenceIsPlaying_) return;
  Sounds::SoundsController* sounds = Sounds::SoundsController::instance.get();
  // With fewer than two sources the tap makes no sound, but the click animation below still plays.
  if (sounds && animControl->audioSources.size() >= 2) {
    AudioSource *rattle = animControl->audioSources[0].get(), *laugh = animControl->audioSources[1].get();
    // While a click is still playing, a further tap does not cut its sounds off.
    if (!animControl->IsAnimationPlaying(1, "click")) {
      sounds->StopPlaying("VQ-map-trashcan-click", rattle);
      sounds->StopPlaying("VQ-map-trashcan-click-laugh", laugh);
    }
    if (racoon && racoon->IsInTrashcan() && Random::Range(0, 3) == 0) sounds->PlayOnce("VQ-map-trashcan-click-laugh", false, laugh);
    sounds->PlayOnce("VQ-map-trashcan-click", false, rattle);
  }
  animControl->SetAnimation("click", 1).SetOnComplete(*this, [this](auto&) { animControl->SetEmptyAnimation(1); });
}
