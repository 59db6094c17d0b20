/*
 * Greys a button's picture while the button isn't interactable, and writes the colour only when
 * that state changes.
 */
#include "game/core/panels/grey_while_locked.h"

REGISTER_COMPONENT(GreyWhileLocked);

void GreyWhileLocked::OnFrame() {
  const auto* button = Get<engine::Button>();
  auto* picture = Get<Image>();
  if (!button || !picture || std::exchange(locked_, !button->interactable) == !button->interactable) return;
  picture->color = locked_ ? grey : Color(1, 1, 1, 1);
}
