#pragma once
// ActionObjectsHighlighter: animates the outlines of all activities of a scene. Flat outline sprites pulse in their transparency,
// objects with a skeleton in the width of the line around them; those of one look pulse together.

#include "game/core/action_outlines.h"
#include "game/core/mono_singleton.h"

class ActionObjectsHighlighter : public MonoSingleton<ActionObjectsHighlighter> {
 public:
  static constexpr float FADE_SPEED = 0.5f, MIN_FADE_ALPHA_VALUE = 0.2f, MAX_WIDTH = 8;
  Color outlineColorGood{0.39f, 0.85f, 0.35f, 1}, outlineColorBad{1, 0.45f, 0.42f, 1};
  FIELDS(outlineColorGood, outlineColorBad)

  void OnCreated() override;
  void OnFrame() override;
  void EnableActionOutline(const ActionHighlight& highlight, bool canPerform);
  void DisableActionOutline(const ActionHighlight& highlight);
  void AnimateSkeletonActionOutline(engine::WorldSkeleton& skeleton, bool canPerform);
  void StopAnimatingSkeletonActionOutline(engine::WorldSkeleton& skeleton);
  void SetOutlineColor(Color color) { outlineColorGood = color; }

 private:
  struct Look {
    std::vector<Ref<engine::WorldSkeleton>> skeletons;
    float time = 0;
  };
  void Pulse(Look& look, Color color);
  void AnimateOutline(const Ref<SpriteRenderer>& sprite, Color color, float from, float to);
  Look good_, bad_;
};
