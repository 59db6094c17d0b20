#include "kit/club/ui/layout/dynamic_layout_text.h"

#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(DynamicLayoutText).Operation("SetText", &DynamicLayoutText::SetText);

void DynamicLayoutText::SetText(const std::string& words) {
  if (!Label()) return;
  Label()->tags = !regularText;
  Label()->Set(words);
  sizeUpdated_ = false;
  UpdateLayout();
}
void DynamicLayoutText::SetColor(engine::Color color) {
  if (Label()) Label()->color = color;
}

// Once more on the next frame: by then everything around it has taken its place.
void DynamicLayoutText::OnFrame() {
  if (!std::exchange(sizeUpdated_, true)) UpdateLayout();
}

engine::Vec2 DynamicLayoutText::GetPreferredSizeDelta() const {
  if (!Label()) return {0, 0};
  const engine::Vec2 preferred = Label()->PreferredSize();
  if (maxWidth > preferred.x + padding.x) return engine::Vec2(preferred.x, minHeight) + padding;
  return {maxWidth, preferred.y + padding.y};
}

void DynamicLayoutText::UpdateLayout() {
  if (!rectTransform || !Label()) return;
  // How high it becomes depends on how wide it is.
  SetWidth(*rectTransform, GetPreferredSizeDelta().x);
  engine::Canvas::LayOutNow(*rectTransform);
  SetWholeSize(*rectTransform, GetPreferredSizeDelta());
  engine::Canvas::LayOutNow(*rectTransform);
}

}  // namespace Quillon::Subscription::UI
