#pragma once
// SkeletonPlayer: a skeleton that lives on an object, with its animation state. WorldSkeleton is drawn in the world,
// InterfaceSkeleton inside a canvas; the operations are the same.

#include <memory>
#include <string>

#include "engine/draw/renderer.h"
#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/skeleton.h"
#include "engine/ui/graphic.h"

namespace engine {

class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer();
  // Makes skeleton and state when they are not there yet; everything below does it by itself.
  void Initialize();
  bool IsUsable();                       // false when the skeleton's name is unknown
  AnimationState& State();
  Skeleton& Pose();
  // Advances, then poses and updates the bones; 0 applies the current state at once.
  void Update(float seconds);
  const std::string& AnimationOnTrack0();  // "" when there is none

  Asset<SkeletonData> skeleton;
  std::string skin, animation;           // set when it starts; "" = none
  bool loop = true;
  float timeScale = 1;

 protected:
  virtual Object& Owner() = 0;

 private:
  std::unique_ptr<Skeleton> pose_;
  std::unique_ptr<AnimationState> state_;
  std::string none_;
};

class WorldSkeleton : public Renderer, public SkeletonPlayer {
 public:
  FIELDS(skeleton, skin, animation, loop, timeScale, sortingLayer, order, mask, outlineColor, outlineWidth)
  Color outlineColor{1, 1, 1, 1};
  float outlineWidth = 0;                // pixels of the drawing; 0 = none
  bool CastsRays() const { return true; }
  Box3 Bounds() const override;
  void Draw(class DrawList& list) override;

 protected:
  Object& Owner() override { return object(); }
};

class InterfaceSkeleton : public Graphic, public SkeletonPlayer {
 public:
  MORE_FIELDS(Graphic, skeleton, skin, animation, loop, timeScale)
  void Build(class DrawList& list) override;

 protected:
  Object& Owner() override { return object(); }
};

// The object follows a bone of a skeleton for as long as it is enabled; switched off, it stays where it is.
class BoneFollower : public Component {
 public:
  Ref<Component> skeleton;               // a WorldSkeleton or InterfaceSkeleton
  std::string bone;
  bool followRotation = true, followScale = false, followZ = true;
  FIELDS(skeleton, bone, followRotation, followScale, followZ)
  void SetBone(std::string name);
  void UpdateNow();
};

// The other way round: an object drives a bone while this is enabled.
class BoneOverride : public Component {
 public:
  Ref<WorldSkeleton> skeleton;
  std::string bone;
  FIELDS(skeleton, bone)
};

}  // namespace engine
