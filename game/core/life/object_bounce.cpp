/*
 * Plays a bounce between two events: the tap raises the start, and a delayed call, as long as the
 * clip, raises the finish. The flag set meanwhile turns further taps away, so bounces don't
 * overlap.
 */
#include "game/core/life/object_bounce.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(ObjectBounce);

void ObjectBounce::OnCreated() {
  if (shadow) shadow->SetActive(false);
  if (animator) animLength_ = animator->ClipLength(EnumName(bounceType));
  Tweens::Call(*this, 0, [this] { Finish(); });  // listeners of the finish put their things to rest
}

void ObjectBounce::OnPointerClick(PointerEvent&) {
  if (isPlaying_ || GameManager::instance->InputShouldBeBlocked()) return;
  isPlaying_ = true;
  bounceStartEvent();
  if (animator) {
    // Finish switches the animator off, so it has to be on again before the trigger.
    animator->SetEnabled(true);
    animator->SetTrigger(EnumName(bounceType));
  }
  Tweens::Call(*this, animLength_, [this] { Finish(); });
  Sounds::SoundsController::PlayShot("Click");
  HapticFeedbackController::Pulse(HapticDuration::Light);
  if (useShadow && shadow) shadow->SetActive(true);
}

// Also runs once after creation, so listeners must bear a finish that had no start.
void ObjectBounce::Finish() {
  bounceFinishEvent();
  if (animator) animator->SetEnabled(false);
  isPlaying_ = false;
  if (useShadow && shadow) shadow->SetActive(false);
}
