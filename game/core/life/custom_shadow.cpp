/*
 * Late in each frame it places the shadow and sets its alpha by the distance to the caster. In a
 * shelf the shadow keeps a fixed local offset; elsewhere it lies at height 0 under the caster,
 * moved by the offset.
 */
#include "game/core/life/custom_shadow.h"

REGISTER_COMPONENT(CustomShadow)
    .Operation("OnEnterShelf", &CustomShadow::OnEnterShelf)
    .Operation("OnExitShelf", &CustomShadow::OnExitShelf)
    .Operation("SetShadowActiveState", &CustomShadow::SetShadowActiveState)
    .Operation("SetFollowParent", &CustomShadow::SetFollowParent);

void CustomShadow::OnCreated() {
  sr_ = Get<SpriteRenderer>();
  if (sr_) shadowColor_ = sr_->color;
}

void CustomShadow::OnLateFrame() {
  if (!followParent || !parentTransform) return;
  const Vec3 caster = parentTransform->Position();
  // Taken before the shadow moves, so against its place until now. With an alphaModifier of 1, a
  // distance of 2 gives alpha 0.5, and one of 0.5 gives 2, which maxAlpha cuts to 1.
  const float distance = glm::distance(caster, object().Position());
  if (isInShelf_) object().SetLocalPosition(shelfOffset);
  else object().SetPosition(Vec3(caster.x, 0, caster.z) + offset);
  // From FadeOut on the alpha belongs to the tween; a colour written here would undo it every
  // frame.
  if (fadeOut_) return;
  // A thing that lies right on its shadow is infinitely near: the largest alpha then.
  const Color color = shadowColor_.WithAlpha(Clamp(distance > 0 ? alphaModifier / distance : kInfinity, minAlpha, maxAlpha));
  if (sr_) sr_->color = color;
  for (auto& extra : optionalExtraRenderers)
    if (extra) extra->color = color;
}

void CustomShadow::FadeOut(float duration) {
  fadeOut_ = true;
  Tweens::Alpha(object(), 0, duration);
}

void CustomShadow::SetShadowActiveState(bool value) {
  object().SetActive(value);
  for (auto& extra : optionalExtraRenderers)
    if (extra) extra->object().SetActive(value);
}
