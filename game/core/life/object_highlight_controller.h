#pragma once
// ObjectHighlightController: the outline of a thing, on in one of two looks ("can" and "cannot") or off.

#include "game/core/action_outlines.h"

class ObjectHighlightController : public Component {
 public:
  std::vector<ActionHighlight> highlights;
  Ref<engine::WorldSkeleton> meshRend;  // a thing with a skeleton is outlined itself
  FIELDS(highlights, meshRend)

  void OnCreated() override;
  void EnableOutlines(bool canPerform);  // may be called every frame
  void DisableOutlines();

 private:
  bool outlinesEnabled_ = false, canPerform_ = false;
};
