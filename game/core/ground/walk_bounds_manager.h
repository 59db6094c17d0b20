#pragma once
// WalkBoundsManager: the rectangles of the floor in which pets wander and in which new ones appear. Each is
// marked by two opposite corners, in either order.
//
// Rooms are many screens long, and pets shall be where the player is: of each rectangle they use the part that the player sees.

#include "game/core/mono_singleton.h"

class WalkBoundsManager : public MonoSingleton<WalkBoundsManager> {
 public:
  Ref<Object> from, to, spawnFrom, spawnTo;
  float tutorialMaxX = 0;  // the right edge while the room's tutorial runs
  float viewReach = 0;     // how far to both sides of the view's middle that part goes; 0 = everywhere
  FIELDS(NEEDED(from), NEEDED(to), spawnFrom, NEEDED(spawnTo), tutorialMaxX, viewReach)

  Vec3 GetRandomWalkTarget(const Object& walker) const { return RandomBetween(from, to, walker); }
  Vec3 GetRandomSpawnPosition(const Object& walker) const { return RandomBetween(spawnFrom, spawnTo, walker); }
  std::pair<float, float> GetXClamp() const { return NearPlayer(from->Position().x, to->Position().x); }
  std::pair<float, float> GetZClamp() const { return {from->Position().z, to->Position().z}; }
  void SetToTutorialWalkingClampX();
  void EndTutorialWalkingClampX();

 private:
  std::pair<float, float> NearPlayer(float oneX, float otherX) const;
  Vec3 RandomBetween(const Ref<Object>& a, const Ref<Object>& b, const Object& walker) const;
  std::optional<std::pair<Vec3, Vec3>> endsAfterTutorial_;  // `to` and `spawnTo`, as they were set
};
