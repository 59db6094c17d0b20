#pragma once
// Skeleton: one pose of a SkeletonData: where its bones are, which look each slot shows, in which colours.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/skeleton/skeleton_data.h"

namespace engine {

class Sprite;

class Skeleton {
 public:
  explicit Skeleton(std::shared_ptr<const SkeletonData> data);
  ~Skeleton();
  const SkeletonData& Data() const { return *data_; }

  // Skins. Setting the one that is already set changes nothing. A missing name is logged and skipped.
  void SetSkin(std::string_view name);
  void SetSkin(std::shared_ptr<const SkinData> skin);
  std::shared_ptr<const SkinData> Skin() const;
  const std::string& SkinName() const;  // "" without one
  // Made at run time: copies of several skins over each other (the later wins), one slot's picture replaced.
  static std::shared_ptr<SkinData> CombineSkins(std::string name, const std::vector<std::shared_ptr<const SkinData>>& skins);
  // Look "": whatever the slot shows.
  static void ReplacePicture(SkinData& skin, std::string_view slot, std::string_view look, const Asset<Sprite>& picture);
  static void HideSlot(SkinData& skin, const SkeletonData& data, std::string_view slot);  // shows nothing at rest

  void ToSetupPose();
  void SlotsToSetupPose();

  Color color;                                            // of the whole skeleton; its alpha is the skeleton's alpha
  bool SetSlotColor(std::string_view slot, Color color);  // false when there is no such slot
  int FindSlot(std::string_view name) const;              // -1 when there is none
  int FindBone(std::string_view name) const;

  // In the skeleton's own space (world units, y up), readable at any time.
  Vec2 BonePosition(int bone) const;
  float BoneAngle(int bone) const;  // degrees, counter-clockwise
  Vec2 BoneScale(int bone) const;
  void OverrideBone(int bone, Vec2 position, float angle);  // until the next pose
  void LookAt(Vec2 point, float strength);                  // the eyes' target, in the skeleton's own space; 0 = straight on

  struct Pose;  // engine/skeleton/pose.h
  Pose& pose() { return *pose_; }

 private:
  std::shared_ptr<const SkeletonData> data_;
  std::shared_ptr<const SkinData> skin_;
  std::unique_ptr<Pose> pose_;
};

}  // namespace engine
