/*
 * Wraps one pose of a shared rig and the skin it wears. Readers of bones call Place first, while
 * OverrideBone and LookAt mark the pose as not placed, so that what they set is in the next
 * reading. Callers use world units, the pose uses pixels, and kPixelsPerUnit converts at this
 * border. Skins can also be put together here at run time, in memory only.
 */
#include "engine/skeleton/skeleton.h"

#include <set>

#include "engine/base/log.h"
#include "engine/skeleton/pose.h"

namespace engine {
namespace {

// The cast is unchecked: the data must really be a Rig, as what Load returns is.
const Rig& RigOf(const SkeletonData& data) { return static_cast<const Rig&>(data); }

}  // namespace

// data_ is declared before pose_, so it is set when the pose is built from it and is released
// after it. It must not be null.
Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data) : data_(std::move(data)), pose_(std::make_unique<Pose>(RigOf(*data_))) {}
Skeleton::~Skeleton() = default;

// --- skins --------------------------------------------------------------------------------------

void Skeleton::SetSkin(std::string_view name) {
  if (skin_ && skin_->name == name) return;
  // When the name isn't found, the skin worn so far stays on.
  if (auto found = data_->FindSkin(name)) return SetSkin(std::move(found));
  if (RigOf(*data_).IsFirstMiss("skin " + std::string(name)))
    Log::Warning("there is no skin \"" + std::string(name) + "\"", RigOf(*data_).file.name);
}

void Skeleton::SetSkin(std::shared_ptr<const SkinData> skin) {
  if (skin == skin_) return;
  // The pose gets a bare pointer, and skin_ is the owner. The pose switches first, so it doesn't
  // point at the old skin when that one is let go.
  pose_->SetSkin(skin.get());
  skin_ = std::move(skin);
}

std::shared_ptr<const SkinData> Skeleton::Skin() const { return skin_; }
const std::string& Skeleton::SkinName() const {
  static const std::string none;
  return skin_ ? skin_->name : none;
}

// Rigs forget a skin that nobody wears. As long as a combined one is worn, those that it was made of are, too: the next that is combined
// needn't read their files again.
struct Sources {
  std::set<std::shared_ptr<const SkinData>> skins;
  void Add(const std::shared_ptr<const SkinData>& skin) {
    // Only skins made by CombineSkins carry this deleter. Their sources are taken over instead of
    // the skin itself: if X was made of A and B, combining X with C holds A, B and C, so chains of
    // combined skins don't pile up.
    if (const auto* combined = std::get_deleter<Sources>(skin)) skins.insert(combined->skins.begin(), combined->skins.end());
    else skins.insert(skin);
  }
  void operator()(SkinData* combined) const { delete combined; }  // and they go with it
};

std::shared_ptr<SkinData> Skeleton::CombineSkins(std::string name, const std::vector<std::shared_ptr<const SkinData>>& skins) {
  Sources sources;
  for (const auto& skin : skins)
    if (skin) sources.Add(skin);
  // The deleter gets a copy of the sources, so they must be complete by now.
  const std::shared_ptr<SkinData> all(new SkinData, sources);
  all->name = std::move(name);
  for (const auto& skin : skins) {
    if (!skin) continue;
    // Page numbers shift by what is there already: if the first skin has 2 textures, page 0 of the
    // second becomes page 2.
    const int firstPage = static_cast<int>(all->textures.size());
    all->pages.insert(all->pages.end(), skin->pages.begin(), skin->pages.end());
    all->textures.insert(all->textures.end(), skin->textures.begin(), skin->textures.end());
    all->pictures.resize(std::max(all->pictures.size(), skin->pictures.size()));
    for (std::size_t i = 0; i < skin->pictures.size(); ++i) {
      // A skin without a picture for this part leaves the one from an earlier skin in place.
      if (skin->pictures[i].page < 0) continue;
      all->pictures[i] = skin->pictures[i];
      all->pictures[i].page += firstPage;
    }
    // This is replaced as a whole by the last skin that has any, while the lists below are joined
    // in the order of the skins.
    if (!skin->grown.empty()) all->grown = skin->grown;
    all->build.insert(all->build.end(), skin->build.begin(), skin->build.end());
    all->looks.insert(all->looks.end(), skin->looks.begin(), skin->looks.end());
    all->replaced.insert(all->replaced.end(), skin->replaced.begin(), skin->replaced.end());
  }
  return all;
}

void Skeleton::ReplacePicture(SkinData& skin, std::string_view slot, std::string_view look, const Asset<Sprite>& picture) {
  skin.replaced.push_back({std::string(slot), std::string(look), picture});
}

void Skeleton::HideSlot(SkinData& skin, const SkeletonData& data, std::string_view slot) {
  // A slot that the rig doesn't have is skipped without a log line.
  if (const int at = RigOf(data).FindSlot(slot); at >= 0) skin.looks.push_back({at, -1});
}

// --- slots and bones ----------------------------------------------------------------------------

void Skeleton::ToSetupPose() { pose_->ToRest(); }
void Skeleton::SlotsToSetupPose() { pose_->SlotsToRest(); }

int Skeleton::FindSlot(std::string_view name) const { return pose_->rig.FindSlot(name); }
int Skeleton::FindBone(std::string_view name) const { return pose_->rig.FindBone(name); }

bool Skeleton::SetSlotColor(std::string_view slot, Color newColor) {
  const int at = FindSlot(slot);
  if (at >= 0) pose_->slots[at].color = newColor;
  return at >= 0;
}

Vec2 Skeleton::BonePosition(int bone) const {
  // Const here covers the pointer, not the pose behind it, so a reading may still bring the bones
  // up to date.
  pose_->Place();
  return pose_->bones.at(bone)(pose_->rig.file.bones[bone].place) / kPixelsPerUnit;
}
float Skeleton::BoneAngle(int bone) const {
  pose_->Place();
  const Vec2 x = pose_->bones.at(bone).x;
  // The angle is that of the bone's x axis: an axis of (0, 1) gives 90.
  return std::atan2(x.y, x.x) / kDegrees;
}
Vec2 Skeleton::BoneScale(int bone) const {
  pose_->Place();
  const Affine& at = pose_->bones.at(bone);
  // A negative determinant means mirrored, and the sign goes to y: axes (1, 0) and (0, -1) give -1
  // < 0 and so the scale (1, -1).
  const bool mirrored = at.x.x * at.y.y < at.x.y * at.y.x;
  return {glm::length(at.x), mirrored ? -glm::length(at.y) : glm::length(at.y)};
}

void Skeleton::OverrideBone(int bone, Vec2 position, float angle) {
  // Each bone has one override at most; the newest replaces the one before.
  std::erase_if(pose_->overrides, [&](auto& one) { return one.bone == bone; });
  pose_->overrides.push_back({bone, position * kPixelsPerUnit, angle});
  pose_->placed = false;
}

void Skeleton::LookAt(Vec2 point, float strength) {
  const Vec2 gaze = point * kPixelsPerUnit;
  // The same gaze again leaves the pose placed, so calling this every frame costs no new placing.
  if (pose_->gaze == gaze && pose_->gazeStrength == strength) return;
  pose_->gaze = gaze;
  pose_->gazeStrength = strength;
  pose_->placed = false;
}

}  // namespace engine
