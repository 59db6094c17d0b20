/*
 * Gives the element a canvas of its own while this is shown, and later removes only the one it
 * added.
 */
#include "game/core/life/raise_while_shown.h"

REGISTER_COMPONENT(RaiseWhileShown);

void RaiseWhileShown::OnEnabled() {
  if (!element || element->Get<engine::Canvas>()) return;  // somebody else holds it up
  raised_ = &element->Add<engine::Canvas>();
  raised_->order = order;
}
void RaiseWhileShown::OnDisabled() {
  if (raised_) Object::Destroy(*raised_);
  raised_ = nullptr;
}
