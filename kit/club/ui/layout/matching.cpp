/*
 * Carries sizes, scales and places over from some objects to others. The classes with an OnFrame
 * of their own read their sources anew each time, so nobody has to announce a change. MatchHeight
 * and MatchWidth work through MatchesReference, which runs them when they are enabled and when the
 * safe area changes, while MatchSizeDelta waits for a call to Execute. References that are empty
 * are passed over.
 */
#include "kit/club/ui/layout/matching.h"

#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(MinMaxRectSizeBasedOnTargets);
REGISTER_COMPONENT(MatchHeight).Operation("Execute", &MatchHeight::Execute);
REGISTER_COMPONENT(MatchWidth).Operation("Execute", &MatchWidth::Execute);
REGISTER_COMPONENT(MatchWidestTarget);
REGISTER_COMPONENT(MatchSizeDelta).Operation("Execute", &MatchSizeDelta::Execute);
REGISTER_COMPONENT(MatchLocalScale);
REGISTER_COMPONENT(MatchPosition);
REGISTER_COMPONENT(FitRemainingSpace);
REGISTER_COMPONENT(OnRectTransformDimensionsChanged);

void MinMaxRectSizeBasedOnTargets::AddTargetRectTransform(engine::Object& rect) {
  // A target listed twice would add its size twice.
  if (std::ranges::find(targets, &rect) == targets.end()) targets.emplace_back(rect);
}
void MinMaxRectSizeBasedOnTargets::RemoveTargetRectTransform(engine::Object& rect) {
  std::erase_if(targets, [&](const auto& one) { return one == &rect; });
}

void MinMaxRectSizeBasedOnTargets::OnFrame() {
  // The sum starts from the padding, so an empty list still gives a size: by default the minimum
  // height of 200.
  engine::Vec2 sum(widthPadding, heightPadding);
  for (const auto& target : targets)
    if (target && (!checkIfActiveRT || target->IsActiveInHierarchy())) sum += SizeOf(*target) * target->LocalScale().y;
  // Targets 300 and 500 high make 800, which the default limit cuts to 750.
  const engine::Vec2 size(engine::Clamp(sum.x, minWidth, maxWidth), engine::Clamp(sum.y, minHeight, maxHeight));
  const auto& sized = isLayoutElement ? layoutElement : local;
  // The size is written as a whole, so an axis that is switched off gets its present value back.
  if (sized) SetWholeSize(*sized, {width ? size.x : SizeOf(*sized).x, height ? size.y : SizeOf(*sized).y});
}

void MatchesReference::OnEnabled() {
  // The flag stays set, and from the first change on OnFrame executes on each frame.
  SafeAreaHelper::OnSafeAreaChanged.Add(*this, [this] { safeAreaChanged_ = true, Execute(); });
  Execute();
}
void MatchesReference::OnDisabled() { SafeAreaHelper::OnSafeAreaChanged.RemoveAll(*this); }
void MatchesReference::OnFrame() {
  if (safeAreaChanged_) Execute();
}

void MatchHeight::Execute() {
  // A reference 100 high at a scale of 1.5 gives 150.
  if (referenceRect) SetHeight(Local(), SizeOf(*referenceRect).y * referenceRect->LocalScale().y);
}
void MatchWidth::Execute() {
  if (!referenceRect) return;
  const engine::Object& local = Local();
  const float scale = local.LocalScale().x * (local.Parent() ? local.Parent()->LocalScale().x : 1) * referenceRect->LocalScale().x;
  // The width is scaled again when drawn, so that is divided out beforehand: for a reference 600
  // wide, an own scale of 0.5 with the other two at 1 gives 1200. At a scale of 0 the width stays
  // as it is.
  if (scale != 0) SetWidth(Local(), SizeOf(*referenceRect).x / scale);
}

void MatchWidestTarget::OnFrame() {
  // Without targets the width becomes 0.
  float widest = 0;
  for (const auto& target : targets)
    if (target) widest = std::max(widest, SizeOf(*target).x);
  if (local) SetWidth(*local, widest);
}

void MatchSizeDelta::Execute() {
  if (target && reference) SetWholeSize(*target, SizeOf(*reference));
}
void MatchLocalScale::OnFrame() {
  if (target && reference && target->LocalScale() != reference->LocalScale()) target->SetLocalScale(reference->LocalScale());
}
void MatchPosition::OnFrame() {
  if (target && reference && target->Position() != reference->Position()) target->SetPosition(reference->Position());
}

void FitRemainingSpace::OnFrame() {
  if (!local || !target || !targetParent) return;
  // A parent 1000 high with a target of 300 leaves 700.
  const engine::Vec2 rest = SizeOf(*targetParent) - SizeOf(*target), own = SizeOf(*local);
  SetWholeSize(*local, {width ? rest.x : own.x, height ? rest.y : own.y});
}

void OnRectTransformDimensionsChanged::OnLateFrame() {
  // size_ starts at -1 by -1, so the first check counts as a change too.
  if (std::exchange(size_, SizeOf(object())) != size_) onChanged();
}

}  // namespace Quillon::Subscription::UI
