/*
 * Caches an element's parts beside its rectangle and looks them up anew only when its components
 * change.
 */
#include "engine/ui/element.h"

namespace engine {

ElementParts& ElementParts::Of(Object& object) {
  auto& kept = Rectangle::Of(object).kept;
  if (!kept) kept = std::make_unique<ElementParts>();
  auto& parts = static_cast<ElementParts&>(*kept);
  // Mixes addresses and types in order. Starting at 1, it differs from the initial 0 of seen_ even
  // without components.
  std::uintptr_t seen = 1;
  for (auto& component : object.Components())
    seen = seen * 31 + reinterpret_cast<std::uintptr_t>(component.get()) * 7 + reinterpret_cast<std::uintptr_t>(&component->Type());
  if (parts.seen_ == seen) return parts;
  parts.canvas = object.Get<Canvas>();
  parts.group = object.Get<Group>();
  parts.mask = object.Get<RectangleMask>();
  parts.layout = object.Get<Layout>();
  parts.fitter = object.Get<AspectFitter>();
  parts.graphics = object.GetAll<Graphic>();
  parts.seen_ = seen;
  return parts;
}

}  // namespace engine
