/*
 * Lets a guest look out of its hiding place when clicked, or just plays a click animation if the
 * home isn't active or there is no guest.
 */
#include "game/world/map/hiding_place.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(HidingPlace);

void HidingPlace::OnPointerClick(PointerEvent&) {
  // A visit under way swallows further clicks, so two routines never drive the same animations.
  if (GameManager::instance->InputShouldBeBlocked() || visit_) return;
  Sounds::SoundsController::PlayShot("Click");
  if (home && home->IsActive() && guest) visit_ = StartRoutine(LetLookOut());
  else
    animationsController->SetAnimation("click", 0).SetOnComplete(*this, [this](auto&) {
      animationsController->SetAnimation("idle", 0).SetLoop();
    });
}

Routine HidingPlace::LetLookOut() {
  // The guest appears before the door opens and goes only after it has closed, so neither change
  // is seen in the open doorway.
  guest->SetActive(true);
  if (auto* body = guest->GetInChildren<AnimationsController>()) body->SetAnimation(greeting, 0).SetLoop();
  co_await Played(*animationsController, "doorOpen");
  animationsController->SetAnimation("open", 0).SetLoop();
  co_await Seconds(staysOpen);
  co_await Played(*animationsController, "close");
  guest->SetActive(false);
  animationsController->SetAnimation("idle", 0).SetLoop();
}
