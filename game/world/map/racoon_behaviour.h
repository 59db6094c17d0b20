/*
 * Declares a component that runs scripted visits: each of its four public starters hands one
 * private routine to a shared launcher. The routines share the state at the bottom: a walk agent
 * and an obstacle, the type and side of the walk, an action for when it finishes, and flags such
 * as whether he is in the can. He and the trash can refer to each other, and the can asks here
 * whether he is inside. Code that knows him only as an IMapWalkable reaches his alpha and his
 * object through three short overrides.
 */
#pragma once
// RacoonBehaviour: the raccoon who visits the village. He sneaks about, sticks out his tongue and jumps into the trash can; or he sits in
// there already. Each visit is one routine that reads like its story.

#include "game/core/ground/walk_progress.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/world/map/map_walkable.h"

// Declared only, since a Ref is all this header holds. The can's header does the same the other
// way round, so neither has to include the other.
class TrashcanController;

class RacoonBehaviour : public Component, public IMapWalkable {
 public:
  NAMED_ENUM_IN_CLASS(WalkTypeEnum, Crawl = 0, Walk = 1, Run = 2)
  NAMED_ENUM_IN_CLASS(WalkDirection, none = 0, side = 1, back = 2, front = 3)
  static constexpr float FLIP_MIN_TIME = 0.3f, FLIP_THRESHOLD = 0.1f, AGENT_STOPPING_DISTANCE = 0.1f, DEFAULT_ACCELERATION = 7,
                         SCARES_PETS_WITHIN = 1.7f;

  Ref<Object> behindTreePos, treeTopPos, rightHouseWallPos, rightFrontPos, middleFrontPos, leftFrontPos;
  Ref<TrashcanController> trashcanController;
  Ref<Object> visualContainerTransform;  // turns
  Ref<Object> visualTransform;           // hops, peeps, tilts
  Ref<Object> racoonContainer;           // where he belongs
  Ref<engine::BoneFollower> boneFollower;
  Ref<AnimationsController> animControl;
  Ref<AudioSource> petAudioSource;
  float crawlSpeed = 0.5f, walkingSpeed = 0.8f, runningSpeed = 2.9f;  // as fast as his feet go at his size
  float peepHeight = 10, hopHeight = 3;                               // in the drawing's own units
  FIELDS(behindTreePos, treeTopPos, rightHouseWallPos, rightFrontPos, middleFrontPos, leftFrontPos, trashcanController,
         NEEDED(visualContainerTransform), NEEDED(visualTransform), racoonContainer, NEEDED(boneFollower), NEEDED(animControl),
         petAudioSource, crawlSpeed, walkingSpeed, runningSpeed, peepHeight, hopHeight)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnDisabled() override;
  void OnFrame() override;

  // The story is chosen here by a pointer to a member routine, while the launching lives in one
  // place, Visit.
  void StartTrashcanJumpSequence1() { Visit(&RacoonBehaviour::ComesFromBehindTheTree); }
  void StartTrashcanJumpSequence2() { Visit(&RacoonBehaviour::LooksOverTheTree); }
  void StartTrashcanJumpSequence3() { Visit(&RacoonBehaviour::PassesInFront); }
  void StartTrashcanJumpSequence4() { Visit(&RacoonBehaviour::IsThereAlready); }
  // Read by the trash can at a tap: it can laugh only while this is true.
  bool IsInTrashcan() const { return isInTrashcan_; }

  // Without an argument onFinish is an empty std::function, and calling an empty one throws, so it
  // has to be tested before it is called.
  void WalkToTarget(Vec3 target, WalkTypeEnum walkType, bool setToIdleAfterWalk, std::function<void()> onFinish = {});
  void WalkToRandomTarget();
  void StartWalk(Vec3 from, Vec3 to);
  void ExecuteTrashcanJumpSequence();
  void SetToIdle();
  void SetToObstacle();
  void StopWalking();
  void ResetBehaviour();
  void PlaceToRandomPosition();
  // Only x counts. A point straight above or below him has the same x and makes him face right:
  // standing at x = 2, he faces right for 2 and left for 1.9.
  void SetRotationToLookAt(Vec3 point) { Face(point.x >= object().Position().x); }

  // Goes to the drawing without a null test, as does the getter below, so animControl has to be
  // set before either is used.
  void SetPetAlpha(float alpha) override { animControl->SetAlpha(alpha); }
  float GetPetAlpha() override { return animControl->GetAlpha(); }
  Object& GetTransform() override { return object(); }

 private:
  // --- the visits ---------------------------------------------------------------------------------
  void Visit(Routine (RacoonBehaviour::*story)());
  // Visit takes a routine without parameters, so a new story needs this shape. JumpsIn wants a
  // walk type and therefore cannot be passed to Visit itself.
  Routine ComesFromBehindTheTree();
  Routine LooksOverTheTree();
  Routine PassesInFront();
  Routine IsThereAlready();
  Routine JumpsIn(WalkTypeEnum walkType);

  void PutAt(const Ref<Object>& place);
  engine::Wait Walked(const Ref<Object>& place, WalkTypeEnum walkType, bool idleAfterwards);
  engine::Wait WalkedTo(Vec3 target, WalkTypeEnum walkType, bool idleAfterwards);
  engine::Wait Reacted();
  engine::Wait Rose(float height, float tilt, float seconds);

  // --- walking ------------------------------------------------------------------------------------
  Routine SetOut(Vec3 target);
  Routine Settle();
  void Walk();
  void AnimateWalk(Vec3 velocity);
  void ScarePets();
  void Face(bool right);
  void SetPaused(bool paused);

  Ref<engine::WalkAgent> agent_;
  Ref<engine::WalkObstacle> obstacle_;
  RoutineHandle settingOut_;
  std::function<void()> onWalkFinishAction_;
  WalkProgress progress_;
  WalkDirection currentWalkSide_ = WalkDirection::none;
  WalkTypeEnum currentWalkType_ = WalkTypeEnum::Walk;
  bool isPaused_ = false, isInTrashcan_ = false, setToIdleAfterWalk_ = false, isWalking_ = false, facesRight_ = true;
  float timeSinceLastFlip_ = 0;
};
