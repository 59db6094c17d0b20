#pragma once
// Stacks: children one below the other, or side by side, each as large as it is; hidden ones take no room. What the stack needs in all can be
// given to other rectangles, say to the content of a scroll view. Children hang on the parent's upper left corner: anchors and pivots (0, 1).
//
// The engine's Layout does this too, and more. These are for what grows and shrinks while it is looked at: they place at once, in every frame.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class SimpleLayout : public engine::Component {
 public:
  void OnEnabled() override { Arrange(); }
  void OnFrame() override { Arrange(); }

 protected:
  virtual void Arrange() = 0;
  const std::vector<engine::Ref<engine::Object>>& Children();  // looked up again only when their number has changed

 private:
  std::vector<engine::Ref<engine::Object>> children_;
};

class SimpleVerticalLayout : public SimpleLayout {
 public:
  float spacing = 0, topPadding = 0, botPadding = 0;
  std::vector<engine::Ref<engine::Object>> updateHeight;
  FIELDS(spacing, topPadding, botPadding, updateHeight)
  float Spacing() const { return spacing; }
  void SetSpacing(float value) { spacing = value; }
  float TopPadding() const { return topPadding; }
  void SetTopPadding(float value) { topPadding = value; }
  float BotPadding() const { return botPadding; }
  void SetBotPadding(float value) { botPadding = value; }

 protected:
  void Arrange() override;
};

class SimpleHorizontalLayout : public SimpleLayout {
 public:
  float spacing = 0, leftPadding = 0, rightPadding = 0;
  std::vector<engine::Ref<engine::Object>> updateWidth;
  FIELDS(spacing, leftPadding, rightPadding, updateWidth)

 protected:
  void Arrange() override;
};

}  // namespace Quillon::Subscription::UI
