/*
 * Passes the outline on to the skeleton and to each highlight, and remembers whether it is on and
 * in which look, so that repeated calls cost next to nothing.
 */
#include "game/core/life/object_highlight_controller.h"

REGISTER_COMPONENT(ObjectHighlightController);

void ObjectHighlightController::OnCreated() {
  for (auto& one : highlights)
    if (one.spriteRenderer) one.spriteRenderer->object().SetActive(false);
}

void ObjectHighlightController::EnableOutlines(bool canPerform) {
  if (outlinesEnabled_ && canPerform_ == canPerform) return;
  // A change of look goes through off, so the old outline is stopped before the new one begins.
  DisableOutlines();
  if (meshRend) ActionOutlines::animateSkeleton(*meshRend, canPerform);
  for (auto& one : highlights) ActionOutlines::enable(one, canPerform);
  canPerform_ = canPerform;
  outlinesEnabled_ = true;
}

void ObjectHighlightController::DisableOutlines() {
  // Tests and clears the flag in one step; a second call finds nothing to stop.
  if (!std::exchange(outlinesEnabled_, false)) return;
  if (meshRend) ActionOutlines::stopSkeleton(*meshRend);
  for (auto& one : highlights) ActionOutlines::disable(one);
}
