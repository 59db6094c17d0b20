/*
 * Edits UTF-8 text with a caret. At most one field has the focus; each frame it takes the waiting
 * keystrokes, and Take turns them into caret moves, Insert or Erase. These two build a new text,
 * move the caret and hand the text to Set, which limits, stores, shows and reports it. The caret
 * is kept as a byte offset, while maxLength and Caret() count code points.
 */
#include <unicode/utf8.h>

#include "engine/base/platform.h"
#include "engine/base/time.h"
#include "engine/input/typing.h"
#include "engine/scene/registry.h"
#include "engine/ui/touching.h"
#include "engine/ui/widgets.h"

namespace engine {

REGISTER_COMPONENT(InputField).Operation("Focus", &InputField::Focus).Operation("Unfocus", &InputField::Unfocus);

namespace {

Ref<InputField> focused;
// Shared by all fields, as only the focused one's label is moved; Unfocus must bring it back to 0
// before another field takes over.
float shift = 0;  // of its label, from where that stands

void MoveLabel(Text& label, float to) {
  // Only the difference is applied: from -30 to -50 the label moves by -20, so its resting place
  // need not be stored.
  const float by = to - std::exchange(shift, to);
  if (by != 0) label.object().Rectangle()->SetPosition(label.object().Rectangle()->position + Vec2(by, 0));
}
// Where a text is longer than its place, the part with the caret is seen; without the focus it's the beginning.
void ShowPartAt(Text& label, float caret) {
  const Box2 area = label.object().Rectangle()->Local();
  const float tooLong = std::max(label.CaretPlace(label.text.size()).x - area.max.x, 0.0f);
  // With a place from 0 to 100, the caret at 130 and the text ending at 150, the inner clamp turns
  // a shift of 0 into -30; the outer one allows -50 to 0.
  if (!label.wrap) MoveLabel(label, Clamp(Clamp(shift, area.min.x - caret, area.max.x - caret), -tooLong, 0.0f));
}

std::size_t After(const std::string& text, std::size_t at) {
  U8_FWD_1(text.data(), at, text.size());
  return at;
}
// Needs an offset above 0, which the callers make sure of.
std::size_t Before(const std::string& text, std::size_t at) {
  U8_BACK_1(reinterpret_cast<const std::uint8_t*>(text.data()), 0, at);
  return at;
}
// In the order in which they stand in the scene, and from the last to the first.
void FocusNextTo(InputField& field) {
  Object* screen = &field.object();
  while (screen->Parent()) screen = screen->Parent();
  auto fields = screen->GetAllInChildren<InputField>();
  std::erase_if(fields, [](const InputField* one) { return !one->CanInteract(); });
  const auto own = std::find(fields.begin(), fields.end(), &field);
  if (own == fields.end()) return;
  // For A, B, C with the focus in B this gives C, A, B: the next comes first, and the last field
  // leads back to the first.
  std::rotate(fields.begin(), own + 1, fields.end());
  fields.front()->Focus();
}
int CountCharacters(const std::string& text, std::size_t to) {
  int count = 0;
  for (std::size_t at = 0; at < to; at = After(text, at)) ++count;
  return count;
}

}  // namespace

InputField* InputField::Focused() { return focused.get(); }
bool InputField::HasFocus() const { return focused == this; }
int InputField::Caret() const { return CountCharacters(value, caret_); }

void InputField::Set(std::string text, bool notify) {
  // Cut from the end by whole code points, so no half of a UTF-8 sequence stays behind.
  if (maxLength > 0)
    while (CountCharacters(text, text.size()) > maxLength) text.resize(Before(text, text.size()));
  const bool changed = value != text;
  value = std::move(text);
  caret_ = std::min(caret_, value.size());
  isMarked_ = isMarked_ && !changed;
  Show();
  if (changed && notify) onChanged(value);
}

// --- focus -------------------------------------------------------------------------------------------

void InputField::Focus() {
  if (HasFocus() || !CanInteract()) return;
  // The old field must finish first: its Unfocus stops typing and puts the shared shift back.
  if (focused) focused->Unfocus();
  focused = this;
  MoveCaret(value.size());
  Typing::Start();
}

void InputField::Unfocus() {
  if (!HasFocus()) return;
  // Cleared before onEndEdit, so a listener that calls Unfocus again gets nowhere, and one that
  // focuses another field finds this one put away.
  focused = nullptr;
  Typing::Stop();
  if (label) MoveLabel(*label, 0);
  shift = 0;
  if (caretMark_) caretMark_->SetActive(false);
  onEndEdit(value);
}

void InputField::OnPointerClick(PointerEvent& event) {
  Focus();
  Vec2 place;
  if (!HasFocus() || !label || !PlaceOn(label->object(), event.position, place)) return;
  if (password) return MoveCaret(value.size());  // nobody sees between which letters
  const std::size_t tapped = label->ByteAt(place);
  // Walks from the start by whole characters, so an offset inside one ends up behind it.
  MoveCaret(0);
  while (caret_ < value.size() && caret_ < tapped) caret_ = After(value, caret_);
}

void InputField::OnEnabled() { Show(); }
void InputField::OnDisabled() { Unfocus(); }

// --- typing ------------------------------------------------------------------------------------------

void InputField::OnFrame() {
  // Catches a value or password setting that was changed without Set.
  if (shown_ != value || shownAsPassword_ != password) Show();
  if (!HasFocus()) return;
  while (focused)  // a key may pass the focus on, and the rest is for whoever has it then
    if (const auto stroke = Typing::Next()) focused->Take(*stroke);
    else break;
  for (const Touch& touch : Pointer::Touches()) {
    const Object* target = Pointer::Event(touch.id).target.get();
    if (touch.began && !(target && target->IsInside(object()))) return Unfocus();
  }
  if (HasFocus()) ShowCaret();
}

void InputField::Take(const Keystroke& stroke) {
  blink_ = 0;
  switch (stroke.key) {
    case EditKey::None: return Insert(stroke.text);
    case EditKey::Paste: return Insert(Platform::Clipboard());
    // A marking covers everything from 0 to the caret at the end, so Left goes to its beginning.
    case EditKey::Left: return MoveCaret(caret_ > 0 && !isMarked_ ? Before(value, caret_) : 0);
    case EditKey::Right: return MoveCaret(caret_ < value.size() ? After(value, caret_) : caret_);
    case EditKey::Home: return MoveCaret(0);
    case EditKey::End: return MoveCaret(value.size());
    case EditKey::MarkAll:
      MoveCaret(value.size());
      isMarked_ = !value.empty();
      break;
    case EditKey::Backspace:
      if (caret_ > 0) Erase(isMarked_ ? 0 : Before(value, caret_), caret_);
      break;
    case EditKey::Delete:
      if (isMarked_) Erase(0, caret_);
      else if (caret_ < value.size()) Erase(caret_, After(value, caret_));
      break;
    case EditKey::Escape: return Unfocus();
    case EditKey::Tab: return FocusNextTo(*this);
    case EditKey::Enter:
      if (multiLine) return Insert("\n");
      Unfocus();  // first, so that a listener can go on typing
      onSubmit(value);
      break;
  }
}

void InputField::MoveCaret(std::size_t to) {
  caret_ = to;
  isMarked_ = false;
  blink_ = 0;
}

void InputField::Insert(std::string text) {
  // Compared unsigned, or the bytes of non-ASCII characters could count as negative and be
  // dropped. Pasted tabs go too, and line breaks where the field has one line.
  std::erase_if(text, [&](char c) { return static_cast<unsigned char>(c) < ' ' && !(multiLine && c == '\n'); });
  std::string changed = isMarked_ ? "" : value;
  if (maxLength > 0) {
    // With maxLength 5 and abc there, pasting wxyz leaves wx. Cutting the new text here spares the
    // end of the old one, which Set would cut.
    const int room = maxLength - CountCharacters(changed, changed.size());
    while (!text.empty() && CountCharacters(text, text.size()) > room) text.resize(Before(text, text.size()));
  }
  if (text.empty()) return;
  const std::size_t at = std::min(caret_, changed.size());
  changed.insert(at, text);
  MoveCaret(at + text.size());
  Set(std::move(changed));
}

void InputField::Erase(std::size_t from, std::size_t to) {
  std::string changed = value;
  changed.erase(from, to - from);
  MoveCaret(from);
  Set(std::move(changed));
}

// --- showing -----------------------------------------------------------------------------------------

std::size_t InputField::ToLabel(std::size_t byte) const {
  // Each character stands as one mask in the label: with a mask of 3 bytes, the caret behind 2
  // characters is at byte 6.
  return password ? static_cast<std::size_t>(CountCharacters(value, byte)) * mask.size() : byte;
}

void InputField::Show() {
  shown_ = value, shownAsPassword_ = password;
  if (placeholder) placeholder->object().SetActive(value.empty());
  if (!label) return;
  label->tags = false;  // what somebody typed is no markup
  std::string text = value;
  if (password) {
    text.clear();
    for (int i = CountCharacters(value, value.size()); i > 0; --i) text += mask;
  }
  label->Set(std::move(text));
}

void InputField::ShowCaret() {
  if (!label) return;
  if (!caretMark_) {
    Object& mark = Object::Create("Caret", &label->object());
    mark.Add<Rectangle>();
    mark.Add<Image>().catchesHits = false;
    caretMark_ = mark;
  }
  blink_ += Time::UnscaledDelta();
  caretMark_->SetActive(isMarked_ || std::fmod(blink_, 1.0f) < 0.5f);
  Color& color = caretMark_->Get<Image>()->color;
  color = label->color;
  if (isMarked_) color.a *= 0.3f;  // it lies over the text
  const Vec2 place = label->CaretPlace(ToLabel(caret_));
  const float way = isMarked_ ? place.x - label->CaretPlace(0).x : 0;  // to the left where that is how one reads
  // A marking from 10 to 110 at font size 50 is 103 wide and placed at 60, halfway.
  caretMark_->Rectangle()->SetSize({std::abs(way) + 0.06f * label->fontSize, 1.1f * label->fontSize});
  caretMark_->SetLocalPosition({place + Vec2(-way / 2, 0.35f * label->fontSize), 0});
  ShowPartAt(*label, place.x);
}

}  // namespace engine
