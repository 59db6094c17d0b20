/*
 * Food on the belt and in the box is put in motion here, and the dishes above are switched. A tap
 * in the box goes through OnPointerClick, which asks the LevelManager whether input is open, marks
 * the item and reports right or wrong back. Later the manager calls FlyBackToTable on what was
 * found, and each landing is reported through ItemPlacedBackToTable, which it counts.
 */
#include "game/minigames/find_missing/items.h"

#include "game/core/life/object_bounce.h"
#include "game/core/view/camera_shake.h"
#include "game/minigames/find_missing/level_manager.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(InitialItem);
REGISTER_COMPONENT(DroppedItem);
REGISTER_COMPONENT(MissingItemHint);

void InitialItem::Drop(float seconds) {
  if (!hitParticles.empty())
    if (Object* burst = engine::Templates::Make(hitParticles)) burst->SetPosition(object().Position() - Vec3(0, 0, 0.5f));
  SetShadowActive(false);
  if (auto* area = Get<Collider>()) area->SetEnabled(false);
  if (trails) {
    trails->SetActive(true);
    for (auto* trail : trails->GetAllInChildren<engine::TrailRenderer>()) trail->time = Random::Range(trailTimeRange.x, trailTimeRange.y);
  }
  // Tweens still running on the item would pull against the three below, so they end first.
  Tweens::Cancel(object());
  Tweens::RotateEuler(object(), {0, 0, -200}, seconds);
  Tweens::Scale(object(), object().LocalScale() * 0.6f, seconds).SetEase(Ease::InQuad);
  Tweens::Move(object(), fallTarget, seconds).OnComplete([this] {
    if (CameraShake::instance) CameraShake::instance->Shake();
    object().SetActive(false);
  });
}

// --- in the box -----------------------------------------------------------------------------------

void DroppedItem::OnPointerClick(PointerEvent&) {
  LevelManager* manager = LevelManager::instance.get();
  // Each item answers one tap, as a second would lower the manager's count again. A tap while
  // input is closed leaves wasClicked_ false, so the item can still be tapped later.
  if (wasClicked_ || !manager || !manager->inputAllowed) return;
  wasClicked_ = true;
  PulsateOnce(object(), 1.25f, 0.3f);
  Mark(isTarget ? checkmark : cross);
  if (isTarget) manager->OnCorrectItemClicked(*this);
  else manager->OnWrongItemClicked();
}

void DroppedItem::Mark(const std::string& sign) {
  mark_ = sign.empty() ? nullptr : engine::Templates::Make(sign, &object());
  if (!mark_) return;
  // Read before the scale becomes zero: the tween has to grow back to it.
  const Vec3 rest = mark_->LocalScale();
  mark_->SetLocalScale(Vec3(0));
  Tweens::Scale(*mark_, rest, 0.35f).SetEase(Ease::OutBack);
}

void DroppedItem::FlyBackToTable(Vec2 from, float seconds) {
  if (mark_) mark_->SetActive(false);
  SetShadowActive(false);
  Tweens::Cancel(object());
  object().SetPosition({from, 0});
  if (!flyUpParticles.empty()) engine::Templates::Make(flyUpParticles, &object());
  auto* picture = Get<SpriteRenderer>();
  picture->color.a = 0;
  Tweens::Alpha(object(), 1, 0.35f);
  Tweens::Scale(object(), Vec3(tableScale), seconds);
  // A straight line to syncedPos plus a sideways push; the item ends exactly there only if the
  // curve is 0 at 1.
  Tweens::Value(*this, 0.0f, 1.0f, seconds, [this, from](float part) {
    object().SetPosition({Lerp(from, syncedPos, part) + Vec2(flyUpCurve.At(part), 0), 0});
  }).OnComplete([this, picture] {
    picture->order = sortingOrderAfterFlyingUp;
    SetShadowActive(true);
    if (auto* bounce = Get<ObjectBounce>()) bounce->SetEnabled(true);
    LevelManager::instance->ItemPlacedBackToTable(*this);
  });
}

// --- the dishes -----------------------------------------------------------------------------------

void MissingItemHint::ResetHint() {
  isRevealed_ = false;
  if (hintImage) hintImage->object().SetActive(true);
  if (actualItemImage) actualItemImage->object().SetActive(false);
}

void MissingItemHint::RevealItem(const Asset<Sprite>& sprite) {
  // Set even without an image, so that a dish counts as used until ResetHint.
  isRevealed_ = true;
  if (hintImage) hintImage->object().SetActive(false);
  if (!actualItemImage) return;
  actualItemImage->sprite = sprite;
  actualItemImage->object().SetActive(true);
}

}  // namespace FindMissingObjects
