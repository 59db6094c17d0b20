#pragma once
// TestPanel: a panel of rows over the game, for those who measure it. It can be dragged out of the way and folded up. Each side of the
// screen has room for two, one of them open.

#include "game/core/words.h"
#include "tools/console/page.h"
#include "tools/performance/dragable_ui.h"

class TestPanel : public Quillon::PerformanceMonitor::QuillDragableUI {
 public:
  using Page = Quillon::Utils::Debug::Console::Page;
  Ref<Page> page;
  MORE_FIELDS(QuillDragableUI, page)

  void OnFirstRun() override { ExpandCollapse(); }
  void OnExpand() override;
  void OnCollapse() override { page->object().SetActive(false); }

  // While something else is open, those behind it step aside.
  static void MakeRoomFor(const Object& element, bool isOpen);
  static Page& PageOf(const Component& canvas) { return *canvas.object().GetInChildren<TestPanel>(true)->page; }
};
