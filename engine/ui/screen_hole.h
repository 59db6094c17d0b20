#pragma once
// ScreenHole: covers the whole screen in its colour, but for a hole in the shape of its picture. Scaling the object opens
// and closes the hole: a change of scene hides behind it.

#include "engine/ui/widgets.h"

namespace engine {

class ScreenHole : public Image {
 public:
  MORE_FIELDS(Image)
  void Build(DrawList& list) override;
};

}  // namespace engine
