/*
 * Runs a popup's opening and closing from the moments its object is switched on and off. Enabling
 * springs the panel up from zero and brings in the fade; when the spring ends, onOpenEvent is sent
 * and the inner groups appear. Disabling stops the tweens on the panel and sends onCloseEvent.
 */
#include "game/core/panels/popup_panel.h"

#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(PopupPanel)
    .Operation("Open", &PopupPanel::Open)
    .Operation("Close", &PopupPanel::Close)
    .Operation("CloseWithScale", &PopupPanel::CloseWithScale);

void PopupPanel::OnEnabled() {
  for (const auto& group : fadeInCanvasGroups)
    if (group) group->alpha = 0, group->interactable = !disableInteractibleBeforeFade;
  object().SetLocalScale(Vec3(0));
  Tweens::Scale(object(), initialScale_, scaleDuration).SetEase(Ease::Spring).SetUnscaled().OnComplete([this] {
    onOpenEvent();
    ShowInnerGroups();
  });
  if (fade) ShowFade();
  // Added before the signal is sent, so this opening places the objects too. OnDisabled removes
  // it, or the calls would pile up with each opening.
  placeAllObjects_ = onStartOpenEvent.Add(*GameManager::instance, [] { GameManager::instance->PlaceAllObjects(); });
  onStartOpenEvent();
}

void PopupPanel::ShowInnerGroups() {
  for (const auto& group : fadeInCanvasGroups) {
    if (!group) continue;
    group->interactable = true;
    // A fade left over from an earlier opening would pull at the same alpha.
    Tweens::Cancel(group->object());
    Tweens::GroupAlpha(group->object(), 1, fadeInCanvasGroupDuration).SetUnscaled();
  }
}

void PopupPanel::ShowFade() {
  PanelsController* panels = PanelsController::instance.get();
  if (panels && !persistentFade) {
    if (panels->AnyOtherPopupEnabled(this)) return;  // the open one covers the screen already
    panels->SetActiveFade(fade.get());
  }
  fade->catchesHits = true;
  Tweens::GroupAlpha(fade->object(), 1, bgFadeDuration).SetEase(Ease::InOutQuad).SetUnscaled();
}

void PopupPanel::OnDisabled() {
  Tweens::Cancel(object());
  if (fade && removeFadeOnDisable) RemoveFade();
  onStartOpenEvent.Remove(std::exchange(placeAllObjects_, 0));
  onCloseEvent();
}

void PopupPanel::RemoveFade() {
  Group* hidden = fade.get();
  PanelsController* panels = PanelsController::instance.get();
  if (panels && !persistentFade) {
    if (panels->AnyOtherPopupEnabled(this)) return;
    // The fade on screen may be another popup's. If A opens with its fade and B opens over it, B
    // shows none; A closes first and leaves its fade for B, and B then hides A's.
    if (Group* shared = panels->GetActiveFade()) hidden = shared;
  }
  Tweens::Cancel(hidden->object());
  hidden->catchesHits = false;
  Tweens::GroupAlpha(hidden->object(), 0, 0.2f).SetUnscaled();
}

void PopupPanel::CloseWithScale() {
  Tweens::Scale(object(), Vec3(0), 0.2f).OnComplete([this] {
    object().SetActive(false);
    object().SetLocalScale(Vec3(1));
  });
}
