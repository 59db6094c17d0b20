#include "game/core/life/object_highlight_controller.h"

REGISTER_COMPONENT(ObjectHighlightController);

void ObjectHighlightController::OnCreated() {
  for (auto& one : highlights)
    if (one.spriteRenderer) one.spriteRenderer->object().SetActive(false);
}

void ObjectHighlightController::EnableOutlines(bool canPerform) {
  if (outlinesEnabled_ && canPerform_ == canPerform) return;
  DisableOutlines();
  if (meshRend && ActionOutlines::animateSkeleton) ActionOutlines::animateSkeleton(*meshRend, canPerform);
  for (auto& one : highlights)
    if (ActionOutlines::enable) ActionOutlines::enable(one, canPerform);
  canPerform_ = canPerform;
  outlinesEnabled_ = true;
}

void ObjectHighlightController::DisableOutlines() {
  if (!std::exchange(outlinesEnabled_, false)) return;
  if (meshRend && ActionOutlines::stopSkeleton) ActionOutlines::stopSkeleton(*meshRend);
  for (auto& one : highlights)
    if (ActionOutlines::disable) ActionOutlines::disable(one);
}
