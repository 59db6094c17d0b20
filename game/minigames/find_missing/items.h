#pragma once
// The foods of FindMissingObjects: those on the belt, which the raccoon takes, those in his box, where one finds them again, and the
// dishes above the box that show how many are missing.

#include "game/core/words.h"

namespace FindMissingObjects {

class Item : public Component {
 public:
  bool isTarget = false;  // on the belt: it will be stolen; in the box: it was
  Ref<Object> shadow;
  FIELDS(isTarget, shadow)

  const Asset<Sprite>& GetSprite() const { return Get<SpriteRenderer>()->sprite; }
  void SetSprite(const Asset<Sprite>& sprite) { Get<SpriteRenderer>()->sprite = sprite; }
  void SetShadowActive(bool active) {
    if (shadow) shadow->SetActive(active);
  }
};

// On the belt.
class InitialItem : public Item {
 public:
  Vec3 fallTarget{0, 0, 0};  // inside the bread box
  TemplateName hitParticles;
  Ref<Object> trails;                // behind it, while it falls
  Vec2 trailTimeRange{0.25f, 0.4f};  // seconds
  MORE_FIELDS(Item, fallTarget, hitParticles, trails, trailTimeRange)
  void Drop(float seconds);  // the claw has it
};

// In the box.
class DroppedItem : public Item {
 public:
  Curve flyUpCurve;  // sideways, on its way home
  TemplateName checkmark, cross, flyUpParticles;
  Ref<Object> hand;  // taps it in the very first round
  float tableScale = 0.66f;
  int sortingOrderAfterFlyingUp = 0;
  MORE_FIELDS(Item, flyUpCurve, checkmark, cross, flyUpParticles, hand, tableScale, sortingOrderAfterFlyingUp)
  Vec2 syncedPos{0, 0};  // its place on the belt

  void OnPointerClick(PointerEvent&) override;
  void FlyBackToTable(Vec2 from, float seconds);

 private:
  void Mark(const std::string& sign);
  bool wasClicked_ = false;
  Ref<Object> mark_;
};

// A covered dish; what is found stands on it.
class MissingItemHint : public Component {
 public:
  Ref<Image> hintImage, actualItemImage;
  FIELDS(hintImage, actualItemImage)
  void ResetHint();
  void RevealItem(const Asset<Sprite>& sprite);
  bool CanBeRevealed() const { return !isRevealed_; }

 private:
  bool isRevealed_ = false;
};

}  // namespace FindMissingObjects
