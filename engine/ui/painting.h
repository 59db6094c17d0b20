#pragma once
// What surrounds an element: the groups and masks above it.

#include "engine/draw/renderer.h"
#include "engine/ui/element.h"

namespace engine {

// Groups from the outermost down to an element. One that ignores its parents begins anew.
struct Surroundings {
  float alpha = 1;
  bool interactable = true, catchesHits = true;
  void Enter(const Group* group) {
    if (!group) return;
    if (group->ignoresParents) *this = {};
    alpha *= group->alpha;
    interactable = interactable && group->interactable;
    catchesHits = catchesHits && group->catchesHits;
  }
  static Surroundings Of(const Object& element);  // itself included
};

// The shown screen canvases, back to front. Those of equal order lie as they stand in the scene.
const std::vector<Canvas*>& ScreenCanvases();

// Draws a canvas in the world, among the renderers; each has one.
class CanvasRenderer : public Renderer {
 public:
  Box3 Bounds() const override;  // what reaches out of the canvas's rectangle may vanish with it
  void Draw(DrawList& list) override;
};

}  // namespace engine
