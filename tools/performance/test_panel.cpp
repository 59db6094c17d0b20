/*
 * Keeps panels on one side apart: opening one folds up another that is open there, and MakeRoomFor
 * hides or brings back those beside an element.
 */
#include "tools/performance/test_panel.h"

REGISTER_COMPONENT(TestPanel);

// Compared exactly, so panels that share a side need the very same anchor.
static bool ShareASide(const Object& a, const Object& b) { return a.Rectangle()->anchorMin.x == b.Rectangle()->anchorMin.x; }

void TestPanel::OnExpand() {
  page->object().SetActive(true);
  for (TestPanel* other : engine::Scenes::Active().GetAll<TestPanel>())
    if (other != this && other->page->object().IsActive() && ShareASide(object(), other->object())) other->ExpandCollapse();
}

void TestPanel::MakeRoomFor(const Object& element, bool isOpen) {
  for (TestPanel* panel : engine::Scenes::Active().GetAll<TestPanel>(true))
    if (ShareASide(element, panel->object())) panel->object().SetActive(!isOpen);
}
