/*
 * Tapping a box bursts it, reports its record to the room's progress handler and then pays out
 * what it holds. Show has to hand over the record before SpawnAlreadyGenerated places the box from
 * it. The base class bursts and reports, the two kinds add coins or clothes, and a clothes box
 * falls back to GiveCoins when the shop has nothing locked.
 */
#include "game/economy/floor_gifts.h"

#include <cmath>

#include "game/core/branches.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/economy/coin_controller.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/shop_controller.h"
#include "game/pets/wardrobe/clothes_purchasable.h"

REGISTER_COMPONENT(CoinGiftBoxEntity);
REGISTER_COMPONENT(ClothesGiftBoxEntity);
REGISTER_COMPONENT(ClothesGift);

void DynamicGiftBoxEntity::OnCreated() {
  if (coinGainText) coinGainText->object().SetActive(false);
}

// --- touched ------------------------------------------------------------------------------------

void DynamicGiftBoxEntity::OnPointerDown(PointerEvent&) {
  const bool blocked = GameManager::instance->InputShouldBeBlocked();
  if (!blocked && giftBoxVisual) giftBoxVisual->PlayClickAnimation();
}
void DynamicGiftBoxEntity::OnPointerUp(PointerEvent&) {
  if (giftBoxVisual) giftBoxVisual->StartIdleAnimations();
}
void DynamicGiftBoxEntity::OnPointerClick(PointerEvent&) {
  // A second tap pays nothing, yet it can still be felt: the pulse stands outside the test.
  if (!opened_) Unbox();
  HapticFeedbackController::Pulse(HapticDuration::Medium);
}

void DynamicGiftBoxEntity::Unbox() {
  opened_ = true;
  if (giftBoxVisual) giftBoxVisual->PlayExplosionAnimation(false, true);
  if (GiftBoxProgressHandler::instance && giftBox_) GiftBoxProgressHandler::instance->OnFloorGiftUnboxed(*giftBox_);
}

void CoinGiftBoxEntity::Unbox() {
  // Leaving before the base call keeps opened_ false and the handler uninformed, so the same box
  // can still be opened later.
  if (ActiveBranch::IsBirthdaySequenceActive()) return Giggle();
  DynamicGiftBoxEntity::Unbox();
  // The entity holds its own share of the record, so the amount can still be read after the
  // handler was told. A missing record casts to null and pays nothing.
  if (const auto* coins = dynamic_cast<const CoinGiftBox*>(giftBox_.get())) GiveCoins(coins->coinAmount);
}

// It waits for the end of the party, and can hardly.
void CoinGiftBoxEntity::Giggle() {
  if (giftBoxVisual) giftBoxVisual->PlayClickAnimation();
  Sounds::SoundsController::PlayShot("VQ-bath-toy-click");
}

void ClothesGiftBoxEntity::Unbox() {
  DynamicGiftBoxEntity::Unbox();
  ShopController* shop = ShopController::instance.get();
  const ClothesPurchasable* clothes = shop ? shop->GetRandomLockedClothes() : nullptr;
  // The cast drops the fraction: a draw of 27.9 pays 27 coins.
  if (!clothes) return GiveCoins(static_cast<int>(Random::Range(coinsToGiveInsteadClothes.x, coinsToGiveInsteadClothes.y)));
  // The unlocking is not told which clothes were drawn, so keep the order: draw, unlock, then ask
  // for the sprite.
  shop->UnlockRewardedClothes();
  if (GiftBoxProgressHandler::instance)
    GiftBoxProgressHandler::instance->AnimateClothesGiftUnbox(shop->GetRewardedClothesSprite(), clothes->panelElementScale,
                                                              object().Position());
}

// --- on the floor -------------------------------------------------------------------------------

void DynamicGiftBoxEntity::SpawnAlreadyGenerated() {
  object().SetPosition(giftBox_->pos);
  if (giftBoxVisual) giftBoxVisual->ApplyPattern(giftBox_->pattern);
}
void DynamicGiftBoxEntity::AssignToArrowHint() {
  if (giftBoxVisual) giftBoxVisual->AssignToArrowHint();
}

// The wallet owes the coins from now on, though they only come out when the box has burst.
void DynamicGiftBoxEntity::GiveCoins(int coinAmount) {
  // One piece for 2.5 coins, rounded up, but at least 8: 40 coins make 16 pieces, while 10 coins
  // would make 4 and get 8. The exact amount is passed beside it.
  const int pieces = std::max(8, static_cast<int>(std::ceil(static_cast<float>(coinAmount) / 2.5f)));
  if (CoinController::instance) CoinController::instance->SpawnCoinsFromBox(pieces, coinAmount, object().Position(), COINS_FOLLOW_AFTER);
  Tweens::Call(*this, COINS_FOLLOW_AFTER, [this, coinAmount] { AnimateCoinGainText(coinAmount); });
}

void DynamicGiftBoxEntity::AnimateCoinGainText(int coinAmount) {
  if (!coinGainText) return;
  Object& text = coinGainText->object();
  coinGainText->Set(Format("+{0}", coinAmount));
  // The size must be read before the text is shrunk to nothing, or it would grow to zero. Growing,
  // resting and shrinking take 0.8 + 0.2 + 0.4 = 1.4 seconds.
  const Vec3 size = text.LocalScale();
  text.SetLocalScale(Vec3(0));
  text.SetActive(true);
  Tweens::Scale(text, size, 0.8f).SetEase(Ease::Spring).OnComplete([&text] {
    Tweens::Scale(text, Vec3(0), 0.4f).SetDelay(0.2f).SetEase(Ease::Spring);
  });
  if (coinGainedTextTargetPos) Tweens::Move(text, coinGainedTextTargetPos->Position(), 0.25f);
}

// --- clothes on their way -----------------------------------------------------------------------

void ClothesGift::Initialize(const Asset<Sprite>& sprite, float scale) {
  if (sp) sp->sprite = sprite;
  if (visualTransform) visualTransform->SetLocalScale(Vec3(scale));
  if (ScenesManagement::IsActiveScene(Scenes::MainMap)) object().SetLocalEuler(Vec3(0));
}
void ClothesGift::EnableEffects() {
  if (!particles) return;
  if (ScenesManagement::IsActiveScene(Scenes::MainMap)) particles->object().SetLocalScale(Vec3(5));
  particles->Play();
}
