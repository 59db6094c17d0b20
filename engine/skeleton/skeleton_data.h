#pragma once
// SkeletonData: a character or object as the build made it from one drawing and its motions: joints, slots
// with their looks, skins (breeds, colours) and animations. Shared by all skeletons that show it.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/asset.h"

namespace engine {

struct SkinData;  // engine/skeleton/data.h holds the details
struct AnimationData;

class SkeletonData {
 public:
  static std::shared_ptr<const SkeletonData> Load(const std::string& name);
  virtual ~SkeletonData() = default;
  virtual const AnimationData* FindAnimation(std::string_view name) const = 0;
  virtual float Duration(std::string_view animation) const = 0;  // 0 when there is none
  virtual std::shared_ptr<const SkinData> FindSkin(std::string_view name) const = 0;
  virtual std::vector<std::string> AnimationNames() const = 0;
  virtual std::vector<std::string> SkinNames() const = 0;
  virtual std::vector<std::string> SlotNames() const = 0;
  virtual std::vector<std::string> BoneNames() const = 0;
  virtual std::vector<std::string> EventNames() const = 0;
};

}  // namespace engine
