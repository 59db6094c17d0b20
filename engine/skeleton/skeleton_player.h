#pragma once
// SkeletonPlayer: a skeleton that lives on an object, with its animation state. WorldSkeleton is drawn in the
// world, InterfaceSkeleton inside a canvas; the operations are the same.

#include <memory>
#include <string>

#include "engine/draw/graphic.h"
#include "engine/draw/renderer.h"
#include "engine/skeleton/animation_state.h"
#include "engine/skeleton/skeleton.h"

namespace engine {

class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer();
  // Makes skeleton and state when they are not there yet; everything below does it by itself.
  void Initialize();
  bool IsUsable();  // false when the skeleton's name is unknown
  AnimationState& State();
  Skeleton& Pose();
  // Advances, then poses and updates the bones; 0 applies the current state at once.
  void Update(float seconds);
  // Poses again if the skeleton was put to rest since the last update, so that no frame shows it in between.
  void Refresh();
  const std::string& AnimationOnTrack0();  // "" when there is none

  Asset<SkeletonData> skeleton;
  std::string skin, animation;  // set when it starts; "" = none
  bool loop = true;
  float timeScale = 1;
  Color flat{0, 0, 0, 0};  // alpha above 0: the whole of it in this one colour

 private:
  // Shared, so that callbacks may destroy the object while its skeleton advances.
  std::shared_ptr<Skeleton> pose_;
  std::shared_ptr<AnimationState> state_;
  std::shared_ptr<const SkeletonData> data_;  // what the two were made for
};

// Refers to whatever shows a skeleton, in the world or inside a canvas; content can set it to nothing else.
struct SkeletonRef : Ref<Component> {
  using Ref::Ref;
  SkeletonPlayer* Player() const { return dynamic_cast<SkeletonPlayer*>(get()); }
};
template <>
struct JsonForm<SkeletonRef> {
  static void Write(Json& out, const SkeletonRef&) { out = nullptr; }
  static void Read(const Json& in, SkeletonRef& value, ReadContext& context);
};

// What --check-content says of an animation or a bone that a skeleton lacks; an object without one has no say.
void CheckAnimation(Component& component, const std::string& name, ReadContext& context);
void CheckBone(SkeletonPlayer* player, const std::string& name, ReadContext& context);

class WorldSkeleton : public Renderer, public SkeletonPlayer {
 public:
  FIELDS(skeleton, skin, animation, loop, timeScale, flat, sortingLayer, order, mask, outlineColor, outlineWidth)
  Color outlineColor{1, 1, 1, 1};
  float outlineWidth = 0;  // pixels of the drawing; 0 = none
  Box3 Bounds() const override;
  void Draw(class DrawList& list) override;

 private:
  friend class SkeletonParts;
  std::vector<char> ownParts_;  // which ones are drawn here; empty = all
};

// Some parts of a world skeleton, drawn on another layer or order: an arm that holds on to a rim, say. While
// this is enabled, the skeleton leaves them out.
class SkeletonParts : public Renderer {
 public:
  Ref<WorldSkeleton> skeleton;
  std::vector<std::string> bones;  // with all bones below them
  std::string from;                // a part of the drawing: this one and all in front of it
  FIELDS(skeleton, bones, from, sortingLayer, order, mask)
  Box3 Bounds() const override;
  void Draw(class DrawList& list) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<char> parts_;
};

class InterfaceSkeleton : public Graphic, public SkeletonPlayer {
 public:
  MORE_FIELDS(Graphic, skeleton, skin, animation, loop, timeScale, flat)
  void Build(class DrawList& list) override;
};

// The object follows a bone of a skeleton for as long as it is enabled; switched off, it stays where it is.
class BoneFollower : public Component {
 public:
  SkeletonRef skeleton;
  std::string bone;
  bool followRotation = true, followScale = false, followZ = true;
  FIELDS(skeleton, bone, followRotation, followScale, followZ)
  void SetBone(std::string name);
  void UpdateNow();

 private:
  int index_ = -1;  // of the bone, in the data below
  const SkeletonData* found_ = nullptr;
  std::string foundName_;
};

// The other way round: an object drives a bone while this is enabled.
class BoneOverride : public Component {
 public:
  Ref<WorldSkeleton> skeleton;
  std::string bone;
  FIELDS(skeleton, bone)
  void Apply();
};

// The character's eyes follow a target, which may change at any time; without one they look straight on.
class EyeLook : public Component {
 public:
  Ref<WorldSkeleton> skeleton;
  Ref<Object> target;
  float strength = 1;
  FIELDS(skeleton, target, strength)
  void Apply(float seconds);

 private:
  Vec2 gaze_{0, 0};
  float strength_ = 0;
};

}  // namespace engine
