/*
 * Turns the screen's aspect into a part between 0 and 1, by which the derived classes blend their
 * two settings. AspectDriven looks at the aspect on each frame and calls Apply only when it
 * differs from the one remembered. A change of the safe area, or disabling, sets that memory to 0,
 * so that the next frame applies again. The derived classes write only a value that has changed.
 */
#include "kit/club/ui/layout/aspect.h"

#include "kit/club/subscription_root.h"
#include "kit/club/ui/layout/safe_area_helper.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(AspectRatioScaler);
REGISTER_COMPONENT(AspectPositionInterpolator);
REGISTER_COMPONENT(SizeDeltaBasedOnAspectRatio);
REGISTER_COMPONENT(RichTextFontSizeBasedOnAspectRatio);

void AspectDriven::OnEnabled() {
  SafeAreaHelper::OnSafeAreaChanged.Add(*this, [this] { previousAspect_ = 0; });
}
void AspectDriven::OnDisabled() {
  SafeAreaHelper::OnSafeAreaChanged.RemoveAll(*this);
  previousAspect_ = 0;
}

void AspectDriven::OnFrame() {
  const float aspect = engine::Screen::Aspect();
  if (std::exchange(previousAspect_, aspect) == aspect) return;
  // With 1 as narrowest and 2 as widest, an aspect of 1.5 gives -0.5 / -1, which is 0.5. Equal
  // settings, as by default, would divide by zero and count as the widest.
  const float range = narrowestAspect - widestAspect;
  Apply(range == 0 ? 0 : engine::Clamp01((aspect - widestAspect) / range));
}

void AspectRatioScaler::OnCreated() {
  if (targetTransform) initialScale_ = targetTransform->LocalScale();
}
void AspectRatioScaler::Apply(float towardsNarrow) {
  if (!targetTransform) return;
  const float scale = engine::Lerp(scaleAtWidestResolution, scaleAtNarrowestResolution, towardsNarrow);
  // An axis that is switched off returns to its scale from creation, not to the present one.
  const engine::Vec3 wanted(x ? scale : initialScale_.x, y ? scale : initialScale_.y, z ? scale : initialScale_.z);
  if (targetTransform->LocalScale() == wanted) return;
  targetTransform->SetLocalScale(wanted);
  // Raised after the write, so listeners read the new scale.
  onScaleChanged();
}

void AspectPositionInterpolator::Apply(float towardsNarrow) {
  engine::Rectangle* rectangle = targetTransform ? targetTransform->Rectangle() : nullptr;
  if (!rectangle) return;
  const engine::Vec2 place = engine::Lerp(positionAtWidestResolution, positionAtNarrowestResolution, towardsNarrow);
  // Here an axis left out keeps the place it has now, so others may move it.
  const engine::Vec2 wanted(affectX ? place.x : rectangle->position.x, affectY ? place.y : rectangle->position.y);
  if (rectangle->position != wanted) rectangle->SetPosition(wanted);
}

void SizeDeltaBasedOnAspectRatio::Apply(float towardsNarrow) {
  engine::Rectangle* rectangle = targetTransform ? targetTransform->Rectangle() : nullptr;
  if (!rectangle) return;
  const engine::Vec2 size = engine::Lerp(sizeDeltaAtWidestResolution, sizeDeltaAtNarrowestResolution, towardsNarrow);
  const engine::Vec2 wanted(affectWidth ? size.x : rectangle->size.x, affectHeight ? size.y : rectangle->size.y);
  if (rectangle->size != wanted) rectangle->SetSize(wanted);
}

// The part goes unused: GetDynamicSize picks the size, and the base class only decides when to
// ask.
void RichTextFontSizeBasedOnAspectRatio::Apply(float) {
  if (!targetText) return;
  const float size = SubscriptionRoot::GetDynamicSize(narrowestSize, widestSize);
  if (targetText->fontSize != size) targetText->fontSize = size;
}

}  // namespace Quillon::Subscription::UI
