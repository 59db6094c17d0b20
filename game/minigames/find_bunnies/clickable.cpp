/*
 * Answers a tap with a sound, a tap animation where there is a skeleton, and a hop whose end makes
 * it ready for the next tap.
 */
#include "game/minigames/find_bunnies/clickable.h"

#include "game/core/sound/sounds_controller.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"

namespace FindBunnies {

REGISTER_COMPONENT(Clickable).Check([](auto& clickable, auto& context) {
  context.where = {"soundName"};
  if (!clickable.soundName.empty()) engine::CheckName<Sounds::AnySound>(Clickable::SOUNDS_PREFIX + clickable.soundName, context);
});

void Clickable::OnPointerClick(PointerEvent&) {
  const auto* camera = CameraMovementController::instance.get();
  if (wasClicked_ || (camera && camera->GetBlockInput())) return;
  wasClicked_ = true;
  Sounds::SoundsController::PlayShot(soundName.empty() ? "Click" : SOUNDS_PREFIX + soundName);
  if (auto* picture = Get<engine::WorldSkeleton>()) picture->State().Set(1, "tap", false);
  // Both ways are measured from the scale stored at creation, so hops don't add up; with the
  // defaults it grows to 1.1 times and is back after 0.4 seconds.
  Tweens::Scale(object(), initialScale_ * bounceStrength, bounceDuration).SetEase(Ease::OutQuad).OnComplete([this] {
    Tweens::Scale(object(), initialScale_, bounceDuration).SetEase(Ease::OutQuad).OnComplete([this] { wasClicked_ = false; });
  });
}

}  // namespace FindBunnies
