/*
 * Hides a thing until its gift is opened, then lets it grow out of the box. A tap, a carried pet
 * or a connected gift leads to Unbox, which does what belongs to a fresh opening and leaves the
 * showing to Unhide. Unhide with true instead restores a gift opened earlier, without burst or
 * growth. Both pass the opening on through connectedGifts.
 */
#include "game/economy/gift_item.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/view/camera_position_hints.h"
#include "game/economy/gift_box_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(GiftItem).Operation("Unbox", &GiftItem::Unbox).Priority(50);  // after all that it hides

// --- touched ------------------------------------------------------------------------------------

void GiftItem::OnPointerDown(PointerEvent&) {
  const bool blocked = GameManager::instance->InputShouldBeBlocked();
  if (!blocked && giftBoxVisual) giftBoxVisual->PlayClickAnimation();
}
void GiftItem::OnPointerUp(PointerEvent&) {
  if (giftBoxVisual) giftBoxVisual->StartIdleAnimations();
}
void GiftItem::OnPointerClick(PointerEvent&) {
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  Unbox(true);
}

// --- opened -------------------------------------------------------------------------------------

void GiftItem::Unbox(bool playSound) {
  if (unboxed_) return;
  DisableHints();
  if (GiftBoxController::instance) GiftBoxController::instance->AssignOpenedItem(Name());
  // The first argument is false because Unhide activates the item itself.
  if (giftBoxVisual) giftBoxVisual->PlayExplosionAnimation(false, playSound);
  Unhide(false);
  onGiftBoxUnboxed();
  Pet::RoomPetBehaviour::CheckForPetsWithoutNeeds();
  lastGiftOpenTime = Time::Now();
}

void GiftItem::Unhide(bool wasAlreadyUnboxed) {
  // Set before the connected gifts are visited, so gifts that name each other do not call back and
  // forth forever.
  unboxed_ = true;
  if (!wasAlreadyUnboxed) {
    // Runs before the item is activated below, so it first appears at zero width and height, not
    // at full size.
    GrowItem();
  } else if (giftBoxVisual) {
    DisableHints();
    giftBoxVisual->object().SetActive(false);
  }
  if (item) item->SetActive(true);
  if (naveMeshObstacle) naveMeshObstacle->SetActive(false);
  GiftBoxController* room = GiftBoxController::instance.get();
  for (const Ref<GiftItem>& gift : connectedGifts) {
    if (!gift || gift->unboxed_) continue;
    // The room remembers this one as opened, so it is shown at once, without a burst.
    if (room && room->WasGiftboxOpened(gift->Name())) {
      gift->Unhide(true);
      continue;
    }
    // A connected gift may not have its box yet, and without one there would be nothing to burst.
    if (room && !gift->WasSpawned()) room->SpawnNewGiftbox(*gift);
    // Silent, so that a group opens with a single sound.
    gift->Unbox(false);
  }
}

void GiftItem::GrowItem() {
  if (!item) return;
  // The room remembers the place of every movable thing. What is only now unwrapped nobody has moved: that place is an older game's.
  if (auto* movable = item->Get<ObjectDragController>()) movable->ResetPositionAndScale();
  // Depth starts from zero only with scaleItemOnAllAxis; otherwise it grows from its present value
  // to itemScale.z.
  item->SetLocalScale({0, 0, scaleItemOnAllAxis ? 0 : item->LocalScale().z});
  Tweens::Scale(*item, itemScale, GIFT_OPEN_SCALE_DURATION).SetEase(Ease::OutBack).OnComplete([] {
    // The ground is baked anew only when the thing has reached its final size.
    if (NavMeshController::instance) NavMeshController::instance->RebakeSurfaces();
  });
}

// --- wrapped ------------------------------------------------------------------------------------

void GiftItem::OnCreated() {
  // The local position serves as an offset from the item: with the item at x 4 and an offset of
  // 0.5, the gift stands at 4.5.
  if (item) object().SetPosition(item->Position() + object().LocalPosition());
}
void GiftItem::OnNonOpenedGiftAppear() {
  if (!giftBoxVisual || WasSpawned()) return;
  giftBoxVisual->SpawnGiftContainer();
  AssignToArrowHint();
}
// What is wrapped begins like everything else in the scene, at its full size, and is hidden only then.
void GiftItem::OnFirstRun() {
  hasBegun_ = true;
  DisableItemIfNeeded();
  if (isOutOfReach_) object().SetActive(false);
}
void GiftItem::DisableGiftbox() {
  isOutOfReach_ = true;
  // Before the first run only the wish is noted, and OnFirstRun does the hiding.
  if (!hasBegun_) return;
  DisableItemIfNeeded();
  object().SetActive(false);
}
void GiftItem::Appear() {
  isOutOfReach_ = false;
  object().SetActive(true);
  onGiftBoxAppear();
}
void GiftItem::DisableItemIfNeeded() {
  if (item && !unboxed_) item->SetActive(false);
}
void GiftItem::AssignToArrowHint() {
  if (giftBoxVisual) giftBoxVisual->AssignToArrowHint();
}

void GiftItem::DisableHints() {
  // A hand enabled with doNotTurnOff survives this call, but its own timer still hides it.
  if (!doNotTurnOff_) {
    Tweens::Cancel(hintHandTweenId_);
    if (hintHand) hintHand->SetActive(false);
  }
  if (hideTutorialArrowHintGiftIcon && CameraPositionHints::instance) CameraPositionHints::instance->HideGiftIcons();
}

void GiftItem::EnableHintHand(float duration, bool doNotTurnOff) {
  doNotTurnOff_ = doNotTurnOff;
  // An earlier timer would otherwise hide the hand before the new duration is over.
  Tweens::Cancel(hintHandTweenId_);
  if (!hintHand) return;
  hintHand->SetActive(true);
  hintHandTweenId_ = Tweens::Call(*this, duration, [this] { hintHand->SetActive(false); }).Id();
}

bool GiftItem::IsShownBehind(Vec3 place) const {
  constexpr float kCovers = 2.8f;  // half the widest box, and half a pet
  const Vec3 way = place - object().Position();
  // The place must have a smaller z than the gift and lie less than 2.8 to its side: 2.5 counts, 3
  // does not.
  return !unboxed_ && hintHand && hintHand->IsActive() && way.z < 0 && std::abs(way.x) < kCovers;
}
