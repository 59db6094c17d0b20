#pragma once
// LoadingIndicatorController: the dots that dance while something is fetched. They fade in and out; shown again while they fade out, they stay
// as they are, and who waited for them to go hears nothing more.

#include "kit/club/ui/effects/circular_loading_animation.h"

namespace Quillon::Subscription::UI {

class LoadingIndicatorController : public engine::Component {
 public:
  engine::Ref<engine::Group> rootCanvasGroup;
  engine::Ref<CircularLoadingAnimation> loadingAnim;
  FIELDS(rootCanvasGroup, loadingAnim)
  void Enable();
  void Disable(std::function<void()> onComplete = {});
  void InstantDisable();
  bool IsDisabling() const { return engine::Tweens::IsRunning(disableAnimationID_); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetTouchable(bool on);
  int disableAnimationID_ = -1;
};

}  // namespace Quillon::Subscription::UI
