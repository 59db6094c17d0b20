#pragma once
// Sizes of elements, whatever their anchors. They are only written when they differ, so what rests causes no work.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

inline engine::Vec2 SizeOf(const engine::Object& element) {
  return element.Rectangle() ? element.Rectangle()->Local().Size() : engine::Vec2(0);
}
inline void SetWholeSize(engine::Object& element, engine::Vec2 size) {
  engine::Rectangle* rectangle = element.Rectangle();
  if (rectangle && SizeOf(element) != size) rectangle->SetSize(rectangle->size + size - SizeOf(element));
}
inline void SetWidth(engine::Object& element, float width) { SetWholeSize(element, {width, SizeOf(element).y}); }
inline void SetHeight(engine::Object& element, float height) { SetWholeSize(element, {SizeOf(element).x, height}); }

}  // namespace Quillon::Subscription::UI
