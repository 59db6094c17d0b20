#include "game/core/life/tap_rings.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(TapRings);

void TapRings::OnFrame() {
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    if (touch.began) presses_.push_back({touch.id, Time::Now(), touch.position});
    if (touch.ended) Answer(touch);
  }
}

void TapRings::Answer(const engine::Touch& touch) {
  const auto press = std::find_if(presses_.begin(), presses_.end(), [&](const Press& one) { return one.finger == touch.id; });
  if (press == presses_.end()) return;
  const bool isTap =
      Time::Now() - press->time <= LONGEST && glm::distance(press->place, touch.position) <= WIDEST * engine::Screen::Size().y;
  presses_.erase(press);
  if (!isTap) return;
  const engine::PointerEvent& event = engine::Pointer::Event(touch.id == 0 ? -1 : touch.id);
  if (event.target && !event.camera) {  // a button answers by itself, the shade behind a panel doesn't
    if (!event.target->GetInParents<Button>()) Sounds::SoundsController::PlayShot(knock);
    return;
  }
  if (GameManager::instance->InputShouldBeBlocked()) return;
  PerspectiveRaycaster* raycaster = PerspectiveRaycaster::instance.get();
  if (!raycaster) return;
  if (Object* made = engine::Templates::Make(ring, nullptr)) {
    const float distance = depth - raycaster->object().Position().z;
    made->SetPosition(raycaster->ScreenToWorldPosition(touch.position, distance));
  }
  if (!event.target) Sounds::SoundsController::PlayShot(knock);
}
