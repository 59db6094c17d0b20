/*
 * Looks each frame for touches that end as taps and answers them with a ring, a knock or both. A
 * tap on a target without a camera gets the knock at most.
 */
#include "game/core/life/tap_rings.h"

#include "game/core/session/taps.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(TapRings);

void TapRings::OnFrame() {
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    const PointerEvent& event = engine::Pointer::Event(touch.id);
    if (touch.ended && event.IsTap(LONGEST)) Answer(event);
  }
}

void TapRings::Answer(const PointerEvent& tap) {
  if (tap.target && !tap.camera) {  // a button answers by itself, the shade behind a panel doesn't
    if (!tap.target->GetInParents<Button>()) Sounds::SoundsController::PlayShot(knock);
    return;
  }
  if (!TapsAreHeard()) return;
  PerspectiveRaycaster* raycaster = PerspectiveRaycaster::instance.get();
  if (!raycaster) return;
  if (Object* made = engine::Templates::Make(ring, nullptr)) {
    // Measured along z from the raycaster's object: with depth 4 and that object at z -6, the ring
    // opens 10 away.
    const float distance = depth - raycaster->object().Position().z;
    made->SetPosition(raycaster->ScreenToWorldPosition(tap.position, distance));
  }
  // Comes even when no ring could be made.
  if (!tap.target) Sounds::SoundsController::PlayShot(knock);
}
