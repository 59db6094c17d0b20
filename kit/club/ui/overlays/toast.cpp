/*
 * Shows one message at a time: Show removes the present view, makes a new one and hands it the
 * text. Setup fits the box to the text, slides it in and schedules FadeOut, which destroys the
 * object at its end. The tweens and the delay all run on unscaled time.
 */
#include "kit/club/ui/overlays/toast.h"

#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"
#include "kit/club/ui/screens.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ToastMessageView);

// It brings a canvas of its own, the topmost: a popup that closes just now would take it along.
void ToastSystem::Show(const std::string& message) {
  if (currentView) currentView->object().DestroyNow();
  // Checked first because Screens::Make would log a warning for a missing template.
  if (Screens::TemplateOf(PREFAB_NAME).empty()) return;
  currentView = Screens::Make<ToastMessageView>(PREFAB_NAME);
  if (currentView) currentView->Setup(message);
}

engine::Vec2 ToastMessageView::SizeDelta() const {
  // The paddings cover both sides together: a text of 300 by 40 with 50 each gives 350 by 90.
  return (text ? text->GetPreferredSizeDelta() : engine::Vec2(0)) + engine::Vec2(widthPadding, heightPadding);
}
void ToastMessageView::UpdateLayout() {
  if (localRectTransform && text) SetWholeSize(*localRectTransform, SizeDelta());
}

void ToastMessageView::Setup(const std::string& message) {
  if (text) text->SetText(message);
  // Must come before the slide, whose distance depends on the new height.
  UpdateLayout();
  if (localRectTransform) {
    const float height = SizeOf(*localRectTransform).y * localRectTransform->LocalScale().y;
    // A height of 90 at scale 1 and a notch of 60 give -(45 + 60) = -105.
    engine::Tweens::MoveAnchored(*localRectTransform, {0, -(height / 2 + SafeAreaHelper::TopNotchSize())}, 0.35f)
        .SetEase(engine::Ease::InOutCubic)
        .SetUnscaled();
  }
  engine::Tweens::Call(*this, fadeAfter, [this] { FadeOut(); }).SetUnscaled();
}

void ToastMessageView::FadeOut() {
  const auto colourOf = [](const auto& part) { return part ? part->color : engine::Color(); };
  const auto fade = [](const auto& part, engine::Color from, float passed) {
    if (part) part->color = from.WithAlpha(from.a * (1 - passed));
  };
  // The starting colours are copied, so each step scales the original alpha and not one already
  // faded: 0.8 becomes 0.6 at a quarter of the way.
  const engine::Color paper = colourOf(background), line = colourOf(outline), letters = text ? text->GetColor() : engine::Color();
  // showDuration includes the reading time: 3 - 2 leaves one second for the fade.
  engine::Tweens::Value(*this, 0.0f, 1.0f, showDuration - fadeAfter,
                        [=, this](float passed) {
                          fade(background, paper, passed);
                          fade(outline, line, passed);
                          if (text) text->SetColor(letters.WithAlpha(letters.a * (1 - passed)));
                        })
      .SetUnscaled()
      .OnComplete([this] { object().Destroy(); });
}

}  // namespace Quillon::Subscription::UI
