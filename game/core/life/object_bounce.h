#pragma once
// ObjectBounce: a tapped thing answers with a short bounce.

#include "game/core/words.h"

// Their names are the names of the animator's triggers and clips.
NAMED_ENUM(BounceAnimType, BottomPivot = 0, BottomPivotSmall = 1, TopPivot = 2)

class ObjectBounce : public Component {
 public:
  Ref<Animator> animator;
  BounceAnimType bounceType = BounceAnimType::BottomPivot;
  Ref<Object> shadow;
  bool useShadow = false;
  Signal<> bounceStartEvent, bounceFinishEvent;
  FIELDS(animator, bounceType, shadow, useShadow, bounceStartEvent, bounceFinishEvent)

  void OnCreated() override;
  void OnPointerClick(PointerEvent&) override;

 private:
  void Finish();
  float animLength_ = 0;
  bool isPlaying_ = false;
};
