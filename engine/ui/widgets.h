#pragma once
// The interface's widgets.

#include <functional>
#include <string>

#include "engine/base/signal.h"
#include "engine/draw/sprite.h"
#include "engine/input/pointer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

class Texture;

NAMED_ENUM(Fill, None, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise)

class Image : public Graphic {
 public:
  Asset<Sprite> sprite;                  // none: a plain rectangle in the colour
  Asset<Sprite> overrideSprite;          // shown instead while set
  Fill fill = Fill::None;
  float fillAmount = 1;
  bool keepAspect = false, grey = false;
  MORE_FIELDS(Graphic, sprite, overrideSprite, fill, fillAmount, keepAspect, grey)
  void SetNativeSize();
  void Build(DrawList& list) override;
  Vec2 PreferredSize() const override;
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
  void Click();                          // as if it had been tapped
};

class Toggle : public Selectable {
 public:
  bool on = false;
  Ref<Object> mark;                      // shown while on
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
};

class ScrollView : public Component {
 public:
  Ref<Object> content;
  bool horizontal = true, vertical = true, inertia = true, elastic = true;
  float deceleration = 0.135f;           // what is left of the speed after a second
  Signal<Vec2> onScrolled;
  FIELDS(content, horizontal, vertical, inertia, elastic, deceleration, onScrolled)
  Vec2 velocity{0, 0};
  Vec2 Normalized() const;               // 0..1 per axis; (0, 0) is the lower left end
  void SetNormalized(Vec2 place);
  void StopMoving() { velocity = {0, 0}; }
  void OnPotentialDrag(PointerEvent&) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnLateFrame() override;

 private:
  bool dragging_ = false;
  Vec2 grabbed_{0, 0}, started_{0, 0};
  Ref<ScrollView> outer_;                // takes the drag over when it goes along the other axis
};

// Text, shaped for every script, with tags: <color=#ff0000>, <b>, <icon=ui/coin>, <link=id>.
class Text : public Graphic {
 public:
  std::string text;
  float fontSize = 40;
  Align align = Align::MiddleCenter;
  bool wrap = true, bold = false, tags = true;
  float fitDownTo = 0;                   // shrinks to this size when the rectangle is too small; 0 = never
  float lineHeight = 1.2f;
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;
  Signal<const std::string&> onLink;
  MORE_FIELDS(Graphic, text, fontSize, align, wrap, bold, tags, fitDownTo, lineHeight, outline, outlineWidth, onLink)
  void Set(std::string newText);
  void Build(DrawList& list) override;
  Vec2 PreferredSize() const override;
  void OnPointerClick(PointerEvent&) override;

  // Every glyph as it is drawn, for text that bends; changes hold until the text is laid out again.
  struct Glyph {
    std::array<Vec2, 4> corners;         // lower left, upper left, upper right, lower right
    float baseline = 0;
    bool visible = true;
  };
  std::vector<Glyph>& Glyphs();
  void LayOutAgain();

 private:
  struct Laid;
  mutable std::shared_ptr<Laid> laid_;
};

class InputField : public Selectable {
 public:
  Ref<Text> label, placeholder;
  std::string value;
  bool password = false, multiLine = false;
  int maxLength = 0;                     // characters; 0 = no limit
  Signal<const std::string&> onChanged, onSubmit, onEndEdit;
  MORE_FIELDS(Selectable, label, placeholder, value, password, multiLine, maxLength, onChanged, onSubmit, onEndEdit)
  void Set(std::string text, bool notify = true);
  void Focus();
  void Unfocus();
  bool HasFocus() const;
  static InputField* Focused();          // none when nobody types
  void OnPointerClick(PointerEvent&) override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  std::size_t caret_ = 0;
};

}  // namespace engine
