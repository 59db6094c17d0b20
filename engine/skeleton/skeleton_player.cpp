/*
 * Lets skeletons live on objects: a stage updates the running players, each of which advances its
 * animation state and then applies it to its pose. Both are made on demand by Initialize, which
 * the accessors call first, and made anew when the skeleton asset changes. Drawing reads the same
 * pose. A SkeletonParts takes parts over by clearing their flags in the ownParts_ of its
 * WorldSkeleton and draws them itself until it is disabled. The check functions report names in
 * content that the skeleton lacks.
 */
#include "engine/skeleton/skeleton_player.h"

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/registry.h"
#include "engine/scene/running.h"
#include "engine/skeleton/drawing.h"
#include "engine/skeleton/pose.h"

namespace engine {

namespace {
template <class T>
void CheckNames(T& player, ReadContext& context) {
  CheckAnimation(player, player.animation, context);
  // FindSkin really loads the skin, so a listed skin whose file can't be read is reported too.
  // Without skeleton data nothing is said here.
  if (const auto data = player.skeleton.Share(); data && !player.skin.empty() && !data->FindSkin(player.skin))
    context.Problem("there is no skin \"" + player.skin + "\"");
}
void CheckParts(SkeletonParts& parts, ReadContext& context) {
  if (!parts.skeleton) return;
  const std::vector<PartData>& drawn = parts.skeleton->Pose().pose().rig.file.parts;
  if (!parts.from.empty() && std::none_of(drawn.begin(), drawn.end(), [&](const PartData& one) { return one.name == parts.from; }))
    context.Problem("the skeleton \"" + parts.skeleton->skeleton.Name() + "\" has no part \"" + parts.from + "\"");
}
}  // namespace

REGISTER_COMPONENT(WorldSkeleton).Check(&CheckNames<WorldSkeleton>);
REGISTER_COMPONENT(SkeletonParts).Check(&CheckParts);
REGISTER_COMPONENT(InterfaceSkeleton).Check(&CheckNames<InterfaceSkeleton>);

void CheckAnimation(Component& component, const std::string& name, ReadContext& context) {
  const auto* player = component.Get<SkeletonPlayer>();
  const auto data = player ? player->skeleton.Share() : nullptr;
  if (data && !name.empty() && !data->FindAnimation(name)) context.Problem("the skeleton \"" + player->skeleton.Name() + "\" has no animation \"" + name + "\"");
}

void CheckBone(SkeletonPlayer* player, const std::string& name, ReadContext& context) {
  // IsUsable comes first because Pose would otherwise fall back to an empty rig, in which no bone
  // is ever found.
  if (player && player->IsUsable() && !name.empty() && player->Pose().FindBone(name) < 0)
    context.Problem("the skeleton \"" + player->skeleton.Name() + "\" has no bone \"" + name + "\"");
}

void JsonForm<SkeletonRef>::Read(const Json& in, SkeletonRef& value, ReadContext& context) {
  Component* found = value.get();
  // SkeletonPlayer isn't a Component, so the filter needs a dynamic_cast: it accepts components
  // that derive from both, like WorldSkeleton and InterfaceSkeleton.
  FindComponent(
      in, context, [](const Component* c) { return dynamic_cast<const SkeletonPlayer*>(c) != nullptr; }, "skeleton", found);
  value = found;
}

AT_STAGE(Skeletons, 0, [] { EachRunning<SkeletonPlayer>([](SkeletonPlayer& one) { one.Update(Time::Delta()); }); });

SkeletonPlayer::~SkeletonPlayer() = default;

void SkeletonPlayer::Initialize() {
  // The pair is kept while the asset stays the same or when the field is emptied. Another skeleton
  // gives a new pose and state, and whatever was set on the old ones is gone.
  if (pose_ && (data_ == skeleton.Share() || !skeleton)) return;
  // The empty rig lets Pose and State return real objects even then; looking up a bone or slot in
  // it gives -1.
  static const auto none = std::make_shared<const Rig>(RigFile{});  // for objects whose skeleton is unknown
  data_ = skeleton.Share();
  const std::shared_ptr<const SkeletonData> data = data_ ? data_ : none;
  pose_ = std::make_shared<Skeleton>(data);
  state_ = std::make_shared<AnimationState>(data);
  if (!data_) return;
  const std::vector<std::string> skins = data->SkinNames();
  // With no skin named, the first one in the rig's list is worn. A name that is unknown doesn't
  // fall back to it: SetSkin logs it and the pose stays without a skin.
  if (!skin.empty()) pose_->SetSkin(skin);
  else if (!skins.empty()) pose_->SetSkin(skins.front());
  if (!animation.empty()) state_->Set(0, animation, loop);
}

bool SkeletonPlayer::IsUsable() { return skeleton.get() != nullptr; }
AnimationState& SkeletonPlayer::State() { return Initialize(), *state_; }
Skeleton& SkeletonPlayer::Pose() { return Initialize(), *pose_; }

void SkeletonPlayer::Update(float seconds) {
  Initialize();
  // Advance may run callbacks that destroy this object or change its skeleton. The local copies
  // keep this state and pose alive and together, and the step is worked out beforehand because
  // timeScale is a member.
  const auto state = state_;
  const auto pose = pose_;
  const float step = seconds * timeScale;
  state->Advance(step);  // this may be gone afterwards
  state->Apply(*pose);
}

void SkeletonPlayer::Refresh() {
  // Applies the state without advancing it, so the animation doesn't run ahead.
  if (pose_ && pose_->pose().wasReset) state_->Apply(*pose_);
}

const std::string& SkeletonPlayer::AnimationOnTrack0() {
  static const std::string none;
  const Entry entry = State().Current(0);
  return entry ? entry->name : none;
}

// --- drawing ------------------------------------------------------------------------------------

namespace {

GroupEffect EffectOf(const Skeleton& pose, const Color& flat) {
  GroupEffect effect;
  // The skeleton's alpha goes into the group effect, so the callers set the alpha of the colour to
  // 1; otherwise it would count twice.
  effect.alpha = pose.color.a;
  effect.flat = flat;
  return effect;
}

}  // namespace

// Pose may have to create the skeleton first and so isn't const.
Box3 WorldSkeleton::Bounds() const { return BoundsOf(const_cast<WorldSkeleton*>(this)->Pose(), object().WorldMatrix()); }

void WorldSkeleton::Draw(DrawList& list) {
  SkeletonPlace place{.matrix = object().WorldMatrix(), .color = Pose().color.WithAlpha(1), .effect = EffectOf(Pose(), flat)};
  place.effect.outline = outlineColor;
  place.effect.outlineWidth = outlineWidth;
  list.SetMaterial({.mask = mask});
  // An outline runs around all of it, also around the parts that are drawn in front later.
  const bool isOutlined = outlineWidth > 0 && outlineColor.a > 0;
  // A null list means that all parts are drawn. With an outline this includes the parts a
  // SkeletonParts has taken over, which are then drawn here and there.
  DrawSkeleton(Pose(), list, place, ownParts_.empty() || isOutlined ? nullptr : &ownParts_);
}

void InterfaceSkeleton::Build(DrawList& list) {
  SkeletonPlace place{.matrix = object().WorldMatrix(), .pixel = 1, .color = ShownColor() * Pose().color, .effect = EffectOf(Pose(), flat)};
  // Replaces the alpha from EffectOf by the product with the graphic's own: 0.5 on the canvas and
  // 0.5 on the skeleton make 0.25 for the group.
  place.effect.alpha = place.color.a;
  place.color.a = 1;
  DrawSkeleton(Pose(), list, place);
}

void SkeletonParts::OnEnabled() {
  if (!skeleton) return;
  const RigFile& rig = skeleton->Pose().pose().rig.file;
  std::vector<char> chosen(rig.bones.size());
  // One pass is enough only if parents stand before their children in the list. With body, leg
  // below it and paw below the leg, naming the leg gives 0, 1, 1.
  for (std::size_t i = 0; i < chosen.size(); ++i)
    chosen[i] = std::find(bones.begin(), bones.end(), rig.bones[i].name) != bones.end() ||
                (rig.bones[i].parent >= 0 && chosen[rig.bones[i].parent]);
  parts_.resize(rig.parts.size());
  // New entries start as drawn, while flags that another SkeletonParts has already cleared stay as
  // they are.
  skeleton->ownParts_.resize(rig.parts.size(), 1);
  bool isInFront = false;
  for (std::size_t i = 0; i < parts_.size(); ++i) {
    // Once true it stays true: if `from` is part 3 of 6, counted from 0, then parts 3, 4 and 5 are
    // taken. The parts are thus expected from back to front.
    isInFront |= !from.empty() && rig.parts[i].name == from;
    parts_[i] = isInFront || chosen[rig.parts[i].bone];
    if (parts_[i]) skeleton->ownParts_[i] = 0;
  }
}
void SkeletonParts::OnDisabled() {
  if (skeleton)
    for (std::size_t i = 0; i < parts_.size() && i < skeleton->ownParts_.size(); ++i)
      if (parts_[i]) skeleton->ownParts_[i] = 1;
  parts_.clear();
}
Box3 SkeletonParts::Bounds() const { return skeleton ? skeleton->Bounds() : Box3{}; }
void SkeletonParts::Draw(DrawList& list) {
  // parts_ is empty while this is disabled, and then there is nothing to draw.
  if (!skeleton || parts_.empty()) return;
  Skeleton& pose = skeleton->Pose();
  list.SetMaterial({.mask = mask});
  // Place, colour and flat colour come from the skeleton, so the parts match the rest of it; only
  // the mask is this component's own. No outline is passed on.
  DrawSkeleton(pose, list,
               {.matrix = skeleton->object().WorldMatrix(), .color = pose.color.WithAlpha(1), .effect = EffectOf(pose, skeleton->flat)},
               &parts_);
}

}  // namespace engine
