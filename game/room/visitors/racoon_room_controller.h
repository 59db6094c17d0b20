#pragma once
// RacoonRoomController: the raccoon runs past, back and forth along the front of a room, and at last looks in at a window, pulls a face
// and ducks away. He wants to be seen: he runs wherever the player looks, and chooses the nearest window. Each visit lets the next one wait
// longer. On the way he is a guest among the pets; at the window he stands behind the wall, and is seen only through its glass. Whoever
// taps him on the way gives him a fright; at the window he has one more face for them.

#include "game/core/skeleton/animations_controller.h"

class RacoonRoomController : public Component {
 public:
  static constexpr const char *DEFAULT_LAYER = "Default", *NEAR_WINDOW_LAYER = "Room Walls";
  static constexpr int DEFAULT_LAYER_ORDER = 1, NEAR_WINDOW_LAYER_ORDER = -4;
  static constexpr float PEEP_HEIGHT = 2.3f, RISES = 0.75f, DUCKS = 0.6f;  // seconds

  float defaultSize = 1, nearWindowSize = 1;
  float walkDuration = 5;           // seconds for one way through the room
  Vec2 sequenceDelayRange{20, 60};  // seconds before a visit
  Ref<Object> leftSidePos1, rightSidePos1, leftSidePos2, rightSidePos2;
  Ref<Object> nearWindowLeftPos, nearWindowRightPos;  // his feet while he hides below the window
  std::vector<Ref<Object>> otherWindows;              // and below others
  Ref<Object> visualTransform;
  Ref<engine::WorldSkeleton> rend;
  Ref<AnimationsController> animControl;
  FIELDS(defaultSize, nearWindowSize, walkDuration, sequenceDelayRange, NEEDED(leftSidePos1), rightSidePos1, leftSidePos2, rightSidePos2,
         NEEDED(nearWindowLeftPos), NEEDED(nearWindowRightPos), otherWindows, NEEDED(visualTransform), NEEDED(rend), NEEDED(animControl))

  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override;

  void StartSequence();

 private:
  Routine Visit(float delay);
  Routine PlayWalkSequence();
  Routine PlayNearWindowSequence();
  engine::Wait MoveTo(const Ref<Object>& place, bool right);
  Vec3 WhereOneLooks(const Ref<Object>& place) const;
  Vec3 NearestWindow() const;
  void PullAFace();
  engine::Wait Rises(float height, float seconds);
  void Face(bool right);
  void OnSequenceFinish();
  void GoAway();
  static std::string GetRandomReactionAnimName();

  int sequencesPlayed_ = 0;
  bool isPaused_ = false, isStartled_ = false, isPullingAFace_ = false;
};
