/*
 * Clones the element under this object at each showing and destroys the clone at each hiding.
 */
#include "game/core/life/copy_while_shown.h"

REGISTER_COMPONENT(CopyWhileShown);

void CopyWhileShown::OnEnabled() {
  if (!element) return;
  copy_ = Object::Clone(*element, &object());
  copy_->Rectangle()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  copy_->Rectangle()->SetPosition({0, 0});
}
void CopyWhileShown::OnDisabled() {
  if (copy_) copy_->Destroy();
}
