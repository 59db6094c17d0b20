#pragma once
// The interface's widgets.

#include <functional>
#include <string>

#include "engine/base/signal.h"
#include "engine/draw/graphic.h"
#include "engine/draw/sprite.h"
#include "engine/input/pointer.h"
#include "engine/ui/canvas.h"

namespace engine {

class Texture;

NAMED_ENUM(Fill, None, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise)

class Image : public Graphic {
 public:
  Asset<Sprite> sprite;          // none: a plain rectangle in the colour
  Asset<Sprite> overrideSprite;  // shown instead while set
  Fill fill = Fill::None;
  float fillAmount = 1;
  bool keepAspect = false, grey = false;
  MORE_FIELDS(Graphic, sprite, overrideSprite, fill, fillAmount, keepAspect, grey)
  void SetNativeSize();
  void Build(DrawList& list) override;
  Vec2 PreferredSize() const override;

 private:
  Box2 FilledPart() const;
  void DrawFilled(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& area, const Box2& uv);
  void DrawSector(DrawList& list, const std::shared_ptr<Texture>& texture, const Box2& area, const Box2& uv, float part);
  void DrawSliced(DrawList& list, const Sprite& shown);
};

// A curtain over the whole window, with a hole in the shape of its picture: scaled down to nothing it closes, scaled up beyond
// the window's edges it opens.
class CurtainHole : public Image {
 public:
  MORE_FIELDS(Image)
  void Build(DrawList& list) override;
};

// A texture made at run time: a video, a render texture, a download.
class RawImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  Box2 uv{{0, 0}, {1, 1}};
  MORE_FIELDS(Graphic)
  void Build(DrawList& list) override;
};

// Base of what can be pressed: refuses while switched off or inside a group that is not interactable.
class Selectable : public Component {
 public:
  bool interactable = true;
  FIELDS(interactable)
  bool CanInteract() const;
};

class Button : public Selectable {
 public:
  Signal<> onClick;
  MORE_FIELDS(Selectable, onClick)
  void OnPointerClick(PointerEvent&) override;
  void Click();  // as if it had been tapped
};

class Toggle : public Selectable {
 public:
  bool on = false;
  Ref<Object> mark;  // shown while on
  Signal<bool> onChanged;
  MORE_FIELDS(Selectable, on, mark, onChanged)
  void Set(bool value, bool notify = true);
  void OnEnabled() override;
  void OnPointerClick(PointerEvent&) override;
};

class Slider : public Selectable {
 public:
  float value = 0, min = 0, max = 1;
  Ref<Object> filling, handle;
  Signal<float> onChanged;
  MORE_FIELDS(Selectable, value, min, max, filling, handle, onChanged)
  void Set(float newValue, bool notify = true);
  void OnEnabled() override;
  void OnPointerDown(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;

 private:
  void Show();
  void Follow(const PointerEvent& event);
};

// Shows a part of something larger, which a finger moves. The view is the rectangle that the content hangs in.
class ScrollView : public Component {
 public:
  Ref<Object> content;
  bool horizontal = true, vertical = true, inertia = true, elastic = true;
  float deceleration = 0.135f;  // what is left of the speed after a second
  Signal<Vec2> onScrolled;      // whenever the content has moved, whoever moved it
  FIELDS(content, horizontal, vertical, inertia, elastic, deceleration, onScrolled)
  Vec2 velocity{0, 0};      // of the content, in canvas units a second
  Vec2 Normalized() const;  // 0..1 per axis, beyond while pulled over the end; (0, 0) is the lower left end
  void SetNormalized(Vec2 place);
  void StopMoving() { velocity = {0, 0}; }
  void OnPotentialDrag(PointerEvent&) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnLateFrame() override;

 private:
  struct Boxes;  // of view and content
  bool Measure(Boxes& boxes) const;
  void MoveContent(Vec2 by);
  void Glide(float seconds);
  ScrollView* Outer() const;
  bool dragging_ = false;
  Vec2 grabbed_{0, 0}, started_{0, 0};  // finger and content when the drag began
  Vec2 last_{kInfinity, kInfinity};     // where the content was in the last frame
};

// Text, shaped for every script, with tags: <color=#ff0000>, <b>, <icon=ui/coin>, <link=id>.
class Text : public Graphic {
 public:
  std::string text;
  float fontSize = 40;
  Align align = Align::MiddleCenter;
  bool wrap = true, bold = false, tags = true;
  float fitDownTo = 0;  // shrinks to this size when the rectangle is too small; 0 = never
  float lineHeight = 1.2f;
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;
  Signal<const std::string&> onLink;  // the id of a link that was tapped
  MORE_FIELDS(Graphic, text, fontSize, align, wrap, bold, tags, fitDownTo, lineHeight, outline, outlineWidth, onLink)
  Text();
  ~Text() override;
  void Set(std::string newText);
  void Build(DrawList& list) override;
  Vec2 PreferredSize() const override;  // one line without wrapping is this wide; so high it is at its present width

  // Every glyph as it is drawn, for text that bends; changes hold until the text is laid out again.
  struct Glyph {
    std::array<Vec2, 4> corners;  // lower left, upper left, upper right, lower right
    float baseline = 0;
    bool visible = true;
  };
  std::vector<Glyph>& Glyphs();
  void LayOutAgain();
  unsigned LayoutVersion();  // another one whenever the glyphs were laid out anew

  // Places in the text, as bytes of it, for whoever edits; and the link under a point of the element, none = "".
  Vec2 CaretPlace(std::size_t byte);  // on the baseline
  std::size_t ByteAt(Vec2 place);
  const std::string& LinkAt(Vec2 place);
  void NoticeLinks();  // once a frame: a text with links catches taps

 private:
  struct Laid;  // engine/ui/text.cpp
  Laid& Shaped() const;
  Laid& Arranged();
  void FindPictures(Laid& laid, float pixelsPerUnit);
  mutable std::unique_ptr<Laid> laid_;
};

class InputField : public Selectable {
 public:
  Ref<Text> label, placeholder;
  std::string value;
  bool password = false, multiLine = false;
  std::string mask = "\u2022";  // shown for each character of a password
  int maxLength = 0;            // characters; 0 = no limit
  Signal<const std::string&> onChanged, onSubmit, onEndEdit;
  MORE_FIELDS(Selectable, label, placeholder, value, password, multiLine, mask, maxLength, onChanged, onSubmit, onEndEdit)
  void Set(std::string text, bool notify = true);
  void Focus();
  void Unfocus();
  bool HasFocus() const;
  int Caret() const;             // characters before it
  bool IsMarked() const { return isMarked_ && HasFocus(); }
  static InputField* Focused();  // none when nobody types
  void OnPointerClick(PointerEvent&) override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Take(const struct Keystroke& stroke);
  void Insert(std::string text);
  void Erase(std::size_t from, std::size_t to);
  void MoveCaret(std::size_t to);
  void Show();
  void ShowCaret();
  std::size_t ToLabel(std::size_t byte) const;  // a password's label is longer or shorter than its value
  std::size_t caret_ = 0;                       // bytes before it
  bool isMarked_ = false;                       // all of it, with the caret behind: what is typed next takes its place
  float blink_ = 0;
  Ref<Object> caretMark_;
  std::string shown_;  // what the label was made from
  bool shownAsPassword_ = false;
};

}  // namespace engine
