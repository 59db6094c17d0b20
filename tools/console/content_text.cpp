/*
 * Draws the entries of a Lines into rows that are made when needed and then reused. OnLateFrame
 * redraws only when the source's version differs from the one drawn or a scroll to the bottom is
 * due. Row i shows the entry whose number is numbers[i]; the tap handlers go back through that
 * list, change the entry and leave the drawing to a later pass.
 */
#include "tools/console/content_text.h"

namespace Quillon::Utils::Debug::Console {

void ContentText::Show(Lines& some, std::function<bool(const LogEntry&)> filter) {
  // Only the address is kept, so the source must outlive its use here.
  lines = &some;
  isShown = std::move(filter);
  // Forgets what was drawn, so that a new source or filter is drawn even if the version number
  // happens to be the same.
  shownVersion = -1;
}

void ContentText::OnLateFrame() {
  engine::Object& view = scrollRect->object();
  // Done before the early return, because the tools can change height while no line does.
  view.Rectangle()->SetOffsets({0, 0}, {0, -tools->Rectangle()->Local().Size().y});
  if (!lines || (shownVersion == lines->Version() && !shouldScrollDown)) return;
  shownVersion = lines->Version();
  engine::Object& list = *scrollRect->content;
  // How far the view is from the bottom, measured before the rows change. With a list of 1000, a
  // view of 400 and a position of 0.05 this is 30, near enough to follow new lines; at 0.5 it is
  // 300, and the position is kept.
  const float below = scrollRect->Normalized().y * std::max(0.f, list.Rectangle()->Local().Size().y - view.Rectangle()->Local().Size().y);
  numbers.clear();
  for (const LogEntry& entry : lines->All()) {
    if (isShown && !isShown(entry)) continue;
    if (list.ChildCount() == static_cast<int>(numbers.size()) && !MakeRow()) break;
    ShowLine(list.Child(static_cast<int>(numbers.size())), entry);
    numbers.push_back(entry.number);
  }
  for (int i = static_cast<int>(numbers.size()); i < list.ChildCount(); ++i) list.Child(i).SetActive(false);
  if (std::exchange(shouldScrollDown, false) || below <= 40) scrollRect->SetNormalized({0, 0});  // whoever reads further up is left alone
}

bool ContentText::MakeRow() {
  engine::Object* row = engine::Templates::Make("console/line", scrollRect->content.get());
  if (!row) return false;
  // The row's index is fixed here, but the entry in it changes, so each tap looks up the current
  // number. MakeRow must therefore run before that entry's number is added.
  const std::size_t place = numbers.size();
  row->Get<engine::Button>()->onClick.Add(*this, [this, place] {
    if (LogEntry* entry = lines->Find(numbers.at(place))) entry->show_full = !entry->show_full, lines->Changed();
  });
  engine::Object& copy = *row->Find("Text/Copy");
  copy.Get<engine::Button>()->onClick.Add(*this, [this, place, label = copy.GetInChildren<engine::Text>()] {
    const LogEntry* entry = lines->Find(numbers.at(place));
    if (!entry) return;
    engine::Platform::SetClipboard(WithoutColors(entry->full_text));
    label->Set("Coppied!");
    engine::Tweens::Call(*label, 3, [label] { label->Set("Copy"); }).SetUnscaled();
  });
  return true;
}

void ContentText::ShowLine(engine::Object& row, const LogEntry& entry) {
  row.SetActive(true);
  auto& text = *row.Find("Text")->Get<engine::Text>();
  text.tags = entry.has_tags;
  text.color = entry.color;
  text.Set(entry.show_full ? std::string(engine::Trim(entry.full_text)) : entry.ShortText());
  engine::Object& counter = *row.Find("Text/Counter");
  counter.SetActive(entry.counter > 1);
  counter.Get<engine::Text>()->Set(std::to_string(entry.counter));
}

REGISTER_COMPONENT(ContentText);

}  // namespace Quillon::Utils::Debug::Console
