#pragma once
// QuillDragableUI: base of a panel that a finger moves about, and that a button makes larger and smaller. It never leaves the screen,
// however it is dragged and whatever is opened in it.

#include "engine/engine.h"

namespace Quillon::PerformanceMonitor {

class QuillDragableUI : public engine::Component {
 public:
  static constexpr const char *EXPAND_TEXT = "Expand", *COLLAPSE_TEXT = "Collapse";

  engine::Ref<engine::Button> expandCollapseButton;
  engine::Ref<engine::Text> expandCollapseButtonText;
  float margins = 50;  // above and below what stands in it, together
  FIELDS(NEEDED(expandCollapseButton), NEEDED(expandCollapseButtonText), margins)

  void OnCreated() override;
  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  virtual void OnExpand() {}
  virtual void OnCollapse() {}

  void ExpandCollapse();
  void Resize();  // as high as what stands in it

 private:
  void KeepOnScreen();
  engine::Vec3 offset{0, 0, 0};  // from the finger to the panel
  bool expanded = false;
};

}  // namespace Quillon::PerformanceMonitor
