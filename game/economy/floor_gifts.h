#pragma once
// Boxes that wait on a room's floor until they are tapped. One holds coins, the other something to wear; when the player has all
// clothes, that one holds coins too.

#include "game/economy/gift_box_visual.h"
#include "game/pets/wardrobe/dressup_notifications.h"

// What is saved of a box.
struct DynamicGiftBox {
  bool hasBeenGenerated = false;  // its place and look were chosen
  int spawnIndex = 0;             // its place on the line, from 1; of birthdays from 1000; -1: somewhere, all were taken; 0: none yet
  Vec3 pos{0, 0, 0};
  GiftBoxVisualPattern pattern;
  virtual ~DynamicGiftBox() = default;
  FIELDS(hasBeenGenerated, spawnIndex, pos, pattern)
  void SetToGenerated(Vec3 place, const GiftBoxVisualPattern& look, int index) {
    hasBeenGenerated = true, pos = place, pattern = look, spawnIndex = index;
  }
};
struct CoinGiftBox : DynamicGiftBox {
  int coinAmount = 0;
  MORE_FIELDS(DynamicGiftBox, coinAmount)
};
struct ClothesGiftBox : DynamicGiftBox {};

class DynamicGiftBoxEntity : public Component {
 public:
  static constexpr float COINS_FOLLOW_AFTER = 0.3f;  // the box bursts first

  Ref<GiftBoxVisual> giftBoxVisual;
  Ref<Text> coinGainText;
  Ref<Object> coinGainedTextTargetPos;  // where the text drifts to
  FIELDS(giftBoxVisual, coinGainText, coinGainedTextTargetPos)

  void OnCreated() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;

  virtual void Unbox();
  void Show(std::shared_ptr<DynamicGiftBox> box) { giftBox_ = std::move(box); }
  void SpawnAlreadyGenerated();
  GiftBoxVisualPattern ChooseLook() { return giftBoxVisual ? giftBoxVisual->RandomizePattern() : GiftBoxVisualPattern(); }
  void AssignToArrowHint();
  const DynamicGiftBox* GetBox() const { return giftBox_.get(); }

 protected:
  void GiveCoins(int coinAmount);
  std::shared_ptr<DynamicGiftBox> giftBox_;

 private:
  void AnimateCoinGainText(int coinAmount);
  bool opened_ = false;
};

class CoinGiftBoxEntity : public DynamicGiftBoxEntity {
 public:
  MORE_FIELDS(DynamicGiftBoxEntity)
  void Unbox() override;

 private:
  void Giggle();
};

class ClothesGiftBoxEntity : public DynamicGiftBoxEntity {
 public:
  Vec2 coinsToGiveInsteadClothes{20, 40};
  MORE_FIELDS(DynamicGiftBoxEntity, coinsToGiveInsteadClothes)
  void Unbox() override;
};

// Something to wear on its way from its box to the wardrobe's button.
class ClothesGift : public Component {
 public:
  Ref<SpriteRenderer> sp;
  Ref<Object> visualTransform;
  Ref<engine::Particles> particles;  // its trail
  FIELDS(sp, visualTransform, particles)
  void Initialize(const Asset<Sprite>& sprite, float scale);
  void EnableEffects();
};
