#pragma once
// ContentText: the part of a page that shows lines, the newest at the bottom. A tap on a line shows all of it.

#include "tools/console/lines.h"

namespace Quillon::Utils::Debug::Console {

class ContentText : public engine::Component {
 public:
  engine::Ref<engine::Object> tools;  // what stands above the lines
  engine::Ref<engine::ScrollView> scrollRect;
  FIELDS(NEEDED(tools), NEEDED(scrollRect))

  void Show(Lines& lines, std::function<bool(const LogEntry&)> isShown = {});
  void OnEnabled() override { shouldScrollDown = true; }
  void OnLateFrame() override;

 private:
  void ShowLine(engine::Object& row, const LogEntry& entry);
  bool MakeRow();  // false without its template
  Lines* lines = nullptr;
  std::function<bool(const LogEntry&)> isShown;
  int shownVersion = -1;
  bool shouldScrollDown = true;
  std::vector<int> numbers;  // of the entries in the rows
};

}  // namespace Quillon::Utils::Debug::Console
