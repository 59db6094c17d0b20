#pragma once
// DynamicLayoutText: a label as large as its words. Short ones stand on a line of fixed height; longer ones break at the greatest width and
// grow downwards.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class DynamicLayoutText : public engine::Component {
 public:
  engine::Ref<engine::Object> rectTransform;
  bool regularText = true;
  engine::Ref<engine::Text> text, richText;  // plain, or with tags
  float maxWidth = 650, minHeight = 65;
  engine::Vec2 padding{0, 0};
  FIELDS(rectTransform, regularText, text, richText, maxWidth, minHeight, padding)

  void SetText(const std::string& words);
  std::string MessageText() const { return Label() ? Label()->text : ""; }
  void SetColor(engine::Color color);
  engine::Color GetColor() const { return Label() ? Label()->color : engine::Color(); }
  engine::Vec2 GetPreferredSizeDelta() const;
  void UpdateLayout();
  engine::Object* RectTransform() const { return rectTransform.get(); }
  engine::Text* Text() const { return text.get(); }
  engine::Text* RichText() const { return richText.get(); }
  void OnFrame() override;

 private:
  engine::Text* Label() const { return regularText ? text.get() : richText.get(); }
  bool sizeUpdated_ = false;
};

}  // namespace Quillon::Subscription::UI
