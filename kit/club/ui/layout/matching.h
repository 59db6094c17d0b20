#pragma once
// Elements that take their size, scale or place from others.
// For what changes while it is looked at; for the rest anchors, Layout and "when" are enough, and work once.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

// As large as its targets together, within limits.
class MinMaxRectSizeBasedOnTargets : public engine::Component {
 public:
  bool isLayoutElement = false;  // then layoutElement, which stands in a Layout, gets the size instead of `local`
  bool height = true, width = false, checkIfActiveRT = false;
  engine::Ref<engine::Object> local, layoutElement;
  std::vector<engine::Ref<engine::Object>> targets;
  float minHeight = 200, maxHeight = 750, minWidth = 200, maxWidth = 200, widthPadding = 0, heightPadding = 0;
  FIELDS(isLayoutElement, height, width, checkIfActiveRT, local, layoutElement, targets, minHeight, maxHeight, minWidth, maxWidth,
         widthPadding, heightPadding)
  void AddTargetRectTransform(engine::Object& rect);
  void RemoveTargetRectTransform(engine::Object& rect);
  void OnFrame() override;
};

// Follows the reference when it is shown, when the safe area changes, and from then on.
class MatchesReference : public engine::Component {
 public:
  engine::Ref<engine::Object> referenceRect, localRT;  // no localRT: its own
  FIELDS(referenceRect, localRT)
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstRun() override { Execute(); }
  void OnFrame() override;
  virtual void Execute() = 0;

 protected:
  engine::Object& Local() const { return localRT ? *localRT : object(); }

 private:
  bool safeAreaChanged_ = false;
};
class MatchHeight : public MatchesReference {
 public:
  MORE_FIELDS(MatchesReference)
  void Execute() override;
};
class MatchWidth : public MatchesReference {
 public:
  MORE_FIELDS(MatchesReference)
  void Execute() override;
};

class MatchWidestTarget : public engine::Component {
 public:
  engine::Ref<engine::Object> local;
  std::vector<engine::Ref<engine::Object>> targets;
  FIELDS(local, targets)
  void OnFrame() override;
};

class MatchSizeDelta : public engine::Component {
 public:
  engine::Ref<engine::Object> target, reference;
  FIELDS(target, reference)
  void Execute();
};

class MatchLocalScale : public engine::Component {
 public:
  engine::Ref<engine::Object> target, reference;
  FIELDS(target, reference)
  void OnFrame() override;
};

class MatchPosition : public engine::Component {
 public:
  engine::Ref<engine::Object> target, reference;
  FIELDS(target, reference)
  void OnFrame() override;
};

// What is left of the parent beside the target.
class FitRemainingSpace : public engine::Component {
 public:
  engine::Ref<engine::Object> local, target, targetParent;
  bool height = true, width = false;
  FIELDS(local, target, targetParent, height, width)
  void OnFrame() override;
};

class OnRectTransformDimensionsChanged : public engine::Component {
 public:
  engine::Signal<> onChanged;
  FIELDS(onChanged)
  void OnLateFrame() override;

 private:
  engine::Vec2 size_{-1, -1};
};

}  // namespace Quillon::Subscription::UI
