#pragma once
// LoadingPopup: keeps the player from touching anything while something is fetched, until somebody calls Disable, a condition holds, or it has
// taken too long. There is one, which is used again and again.

#include "kit/club/ui/overlays/loading_indicator_controller.h"
#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class LoadingPopup : public SubscriptionPopup {
 public:
  engine::Ref<UI::LoadingIndicatorController> loadingIndicatorController;
  MORE_FIELDS(SubscriptionPopup, loadingIndicatorController)

  static void Open() { Open({}, std::numeric_limits<float>::max()); }
  static void Open(std::function<bool()> isLoaded, float maxLoadTime);  // seconds of game time
  static void Disable();
  static void InstantDisable();
  static bool IsOpened() { return Current && Current->object().IsActive(); }
  static inline engine::Ref<LoadingPopup> Current;

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void Show() override {}
  void Close() override { Disable(); }

 private:
  std::function<bool()> isLoaded_;
  float maxLoadTime_ = std::numeric_limits<float>::max(), loadTime_ = 0;
};

// Takes all touches, and shows nothing.
class BlockerPopup : public SubscriptionPopup {
 public:
  MORE_FIELDS(SubscriptionPopup)
  static void Open();
  static void Disable();
  static bool IsOpened() { return Current && Current->object().IsActive(); }
  static inline engine::Ref<BlockerPopup> Current;
  void Show() override {}
  void Close() override { Disable(); }
};

}  // namespace Quillon::Subscription::Popups
