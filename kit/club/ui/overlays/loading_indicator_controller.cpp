/*
 * Shows and hides a loading indicator with tweens on unscaled time. OnEnabled sets the zero alpha
 * and scale from which Enable fades and grows it; Disable fades the group out and switches the
 * object off only when that has finished. The two meet in disableAnimationID_, which is -1 while
 * no fade-out is pending.
 */
#include "kit/club/ui/overlays/loading_indicator_controller.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(LoadingIndicatorController);

namespace {
constexpr float kFadeTime = 0.35f;
}

void LoadingIndicatorController::OnEnabled() {
  if (rootCanvasGroup) rootCanvasGroup->alpha = 0;
  if (loadingAnim) loadingAnim->object().SetLocalScale({0, 0, 0});
}
void LoadingIndicatorController::OnDisabled() {
  if (loadingAnim) engine::Tweens::Cancel(loadingAnim->object());
  if (rootCanvasGroup) engine::Tweens::Cancel(rootCanvasGroup->object());
}

void LoadingIndicatorController::SetTouchable(bool on) {
  if (rootCanvasGroup) rootCanvasGroup->interactable = rootCanvasGroup->catchesHits = on;
}

void LoadingIndicatorController::Enable() {
  // The ID is reset before the cancel is called, so IsDisabling no longer refers to the old
  // fade-out.
  engine::Tweens::Cancel(std::exchange(disableAnimationID_, -1));
  SetTouchable(true);
  // The object stays active until a fade-out has ended, so a call during one returns here,
  // touchable again but without a second fade-in.
  if (object().IsActive()) return;
  object().SetActive(true);
  if (rootCanvasGroup)
    engine::Tweens::GroupAlpha(rootCanvasGroup->object(), 1, kFadeTime).SetEase(engine::Ease::InOutSine).SetUnscaled().For(*this);
  if (loadingAnim)
    engine::Tweens::Scale(loadingAnim->object(), {1, 1, 1}, kFadeTime)
        .SetEase(engine::Ease::InOutSine)
        .SetUnscaled()
        .For(*this)
        .OnComplete([this] { loadingAnim->StartAnimation(); });
}

void LoadingIndicatorController::Disable(std::function<void()> onComplete) {
  // A call during a fade-out is dropped together with its onComplete; the callback of the first
  // call stays.
  if (IsDisabling() || !rootCanvasGroup) return;
  SetTouchable(false);
  disableAnimationID_ = engine::Tweens::GroupAlpha(rootCanvasGroup->object(), 0, kFadeTime)
                            .SetEase(engine::Ease::InOutSine)
                            .SetUnscaled()
                            .For(*this)
                            .OnComplete([this, onComplete = std::move(onComplete)] {
                              disableAnimationID_ = -1;
                              // Switched off before the callback, so that onComplete finds the
                              // indicator already hidden.
                              object().SetActive(false);
                              if (onComplete) onComplete();
                            })
                            .Id();
}

void LoadingIndicatorController::InstantDisable() {
  engine::Tweens::Cancel(object());
  SetTouchable(false);
  object().SetActive(false);
  disableAnimationID_ = -1;
}

}  // namespace Quillon::Subscription::UI
