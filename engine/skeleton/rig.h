#pragma once
// Rig: a SkeletonData as it is used: the file with everything that steps of a frame need looked up once.

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/skeleton/data.h"
#include "engine/skeleton/skeleton_data.h"

namespace engine {

class Rig : public SkeletonData {
 public:
  // Skins that are not given are loaded from the pack when somebody asks for them.
  explicit Rig(RigFile file, const std::vector<std::shared_ptr<const SkinData>>& skins = {});

  const AnimationData* FindAnimation(std::string_view name) const override;
  float Duration(std::string_view animation) const override;
  std::shared_ptr<const SkinData> FindSkin(std::string_view name) const override;
  std::vector<std::string> AnimationNames() const override;
  std::vector<std::string> SkinNames() const override { return file.skins; }
  std::vector<std::string> SlotNames() const override;
  std::vector<std::string> BoneNames() const override;
  std::vector<std::string> EventNames() const override;

  int FindBone(std::string_view name) const;  // -1 when there is none
  int FindSlot(std::string_view name) const;
  // True the first time it is asked for this name: what is missing is logged once, not sixty times a second.
  bool IsFirstMiss(const std::string& what) const { return missed_.insert(what).second; }

  const RigFile file;
  std::vector<int> paws;    // per bone: the paw that stands below it, -1 = it is no leg
  bool Walks(int bone) const { return bone == 0 || paws[file.bones[bone].parent] == bone; }  // see engine/skeleton/steps.h
  std::vector<char> isEye;   // per bone: turns towards what the character looks at
  std::vector<char> isMark;  // per bone: a picture on the coat, which keeps its shape however the leg under it gives way
  std::vector<char> isSoft;   // per bone: ears and tails bend softly where it begins, not like a hinge
  std::vector<int> softBelow;  // per bone: the soft one that goes on where it ends, -1 = none

 private:
  std::unordered_map<std::string_view, int> bones_, slots_, animations_;  // into `file`
  mutable std::map<std::string, std::weak_ptr<const SkinData>, std::less<>> skins_;
  std::vector<std::shared_ptr<const SkinData>> given_;
  mutable std::set<std::string> missed_;
};

}  // namespace engine
