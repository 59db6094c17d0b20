#pragma once
// TrashcanController: the map's trash can. It rattles at a tap; while the raccoon is inside, it sometimes laughs.

#include "game/core/skeleton/animations_controller.h"

class RacoonBehaviour;

class TrashcanController : public Component {
 public:
  Ref<Object> walkPosition;               // where the raccoon stands to jump in
  Ref<AnimationsController> animControl;  // with two sources: the rattle, the laugh
  Ref<engine::WorldSkeleton> skeletonRenderer;
  Ref<RacoonBehaviour> racoon;
  Ref<Object> sortingGroupTransform;  // the can with what is in it
  FIELDS(walkPosition, NEEDED(animControl), skeletonRenderer, racoon, sortingGroupTransform)

  Vec3 GetWalkPosition() const { return walkPosition ? walkPosition->Position() : object().Position(); }
  engine::WorldSkeleton* GetSkeletonRenderer() const { return skeletonRenderer.get(); }
  Object* GetSortingGroupTransform() const { return sortingGroupTransform.get(); }
  void PauseAnimations() { animControl->PauseAnimations(); }
  void ResumeAnimations() { animControl->UnpauseAnimations(); }
  void PlayJumpInAnim(std::function<void()> onFinish);
  void OnPointerClick(PointerEvent&) override;

 private:
  bool jumpSequenceIsPlaying_ = false;
};
