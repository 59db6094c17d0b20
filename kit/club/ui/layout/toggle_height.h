#pragma once
// ToggleHeight: something that unfolds and folds up again. Listeners hear when it begins and when it has arrived.
// For what changes while it is looked at; for the rest anchors, Layout and "when" are enough, and work once.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ToggleHeight : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  float time = 0.35f;
  bool predefinedHeights = false;  // the two below; otherwise what SetContractedHeight and SetExpandedHeight have said
  float contractedHeight = 0, expandedHeight = 0;
  engine::Signal<bool> ExpandStateChangeStarted, ExpandStateChangeEnded;
  FIELDS(target, time, predefinedHeights, contractedHeight, expandedHeight, ExpandStateChangeStarted, ExpandStateChangeEnded)

  bool Expanded() const { return expanded_; }
  float Time() const { return time; }
  float ContractedHeight() const { return ownContractedHeight_; }
  float ExpandedHeight() const { return ownExpandedHeight_; }
  void SetContractedHeight(float height) { ownContractedHeight_ = height; }
  void SetExpandedHeight(float height) { ownExpandedHeight_ = height; }
  float GetHeight(bool expanded) const;

  void Toggle() { Change(!expanded_); }
  void Expand(bool expand);
  void Refresh() { Change(expanded_); }  // the heights have changed
  void SetExpanded(bool expanded);       // at once
  void SetTargetHeight(float height);

 private:
  void Change(bool expanded);
  float ownContractedHeight_ = 0, ownExpandedHeight_ = 0;
  int animationID_ = 0;
  bool expanded_ = false;
};

}  // namespace Quillon::Subscription::UI
