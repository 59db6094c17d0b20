#pragma once
// TestPanel: a panel of rows over the game, for those who measure it. It can be dragged out of the way and folded up.

#include "game/core/words.h"
#include "tools/console/page.h"
#include "tools/performance/dragable_ui.h"

class TestPanel : public Quillon::PerformanceMonitor::QuillDragableUI {
 public:
  using Page = Quillon::Utils::Debug::Console::Page;
  Ref<Page> page;
  MORE_FIELDS(QuillDragableUI, page)

  void OnFirstRun() override { ExpandCollapse(); }
  void OnExpand() override { page->object().SetActive(true); }
  void OnCollapse() override { page->object().SetActive(false); }

  static Page& PageOf(const Component& canvas) { return *canvas.object().GetInChildren<TestPanel>(true)->page; }
};
