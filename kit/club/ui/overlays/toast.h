#pragma once
// Toasts: short messages that drop in above everything else, can be read for two seconds, and fade. The newest takes the place of the last.
//
//   UI::ToastSystem::Show("Copied");

#include "kit/club/ui/layout/dynamic_layout_text.h"

namespace Quillon::Subscription::UI {

class ToastMessageView : public engine::Component {
 public:
  engine::Ref<engine::Object> localRectTransform;
  engine::Ref<engine::Image> background, outline;
  engine::Ref<DynamicLayoutText> text;
  float showDuration = 3, fadeAfter = 2;  // seconds
  float heightPadding = 50, widthPadding = 50;
  FIELDS(localRectTransform, background, outline, text, showDuration, fadeAfter, heightPadding, widthPadding)

  void Setup(const std::string& message);
  void UpdateLayout();
  engine::Vec2 SizeDelta() const;
  engine::Object* RectTransform() const { return localRectTransform.get(); }

 private:
  void FadeOut();
};

struct ToastSystem {
  static constexpr const char* PREFAB_NAME = "ToastMessagePrefab";
  static void Show(const std::string& message);

 private:
  static inline engine::Ref<ToastMessageView> currentView;
};

}  // namespace Quillon::Subscription::UI
