#pragma once
// GiftGainController: the win screen's level bar and the gift that the win brought. The gift springs up, can be tapped, flies to the
// home button and is counted there; whoever leaves without touching it gets it on the way out.

#include "game/core/places.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/gift_status.h"

class GiftGainController : public GiftProgressBar {
 public:
  static constexpr float GIFT_COLLECTION_ANIMATION_DELAY = 1.25f, LANDING_SCALE = 1.6f;
  static constexpr const char* ENTRANCE = "GiftIconReposition";  // the clip of `giftAnimation`

  float delay = 0.5f;                              // from the panel's opening to the gift's entrance
  Ref<Object> giftButtonGO, giftButtonMoveTarget;  // the gift, and where it flies
  Ref<Button> giftButton, homeButton, nextLevelButton;
  Ref<Image> giftButtonImage;
  Curve giftButtonMoveCurve;                       // sideways, in units of 0.3 of the window's height
  Ref<Object> collectedGiftIconGO, giftCheckmark;  // marks it as collected
  Ref<Object> flare, giftLoopParticles;
  TemplateName giftGainedExplosionParticles;
  Ref<Animator> giftAnimation;
  std::vector<Ref<Object>> hideObjects;
  std::vector<Ref<GiftGainedTracker>> giftGainedTrackersToUpdate;
  MORE_FIELDS(GiftProgressBar, delay, giftButtonGO, giftButtonMoveTarget, giftButton, homeButton, nextLevelButton, giftButtonImage,
              giftButtonMoveCurve, collectedGiftIconGO, giftCheckmark, flare, giftLoopParticles, giftGainedExplosionParticles,
              giftAnimation, hideObjects, giftGainedTrackersToUpdate)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void AddListenerToNextLevelButton(Tracked& owner, std::function<void()> action);
  void OnGiftButtonPressed();
  void AddDelay(float seconds) { delay += seconds; }

 private:
  float EntranceLength() const;
  void AnimateSlider();
  void OnGiftReposition();
  void CollectGiftIfNotCollectedYet(std::function<void()> action);
  void MoveGiftButton();
  void Land(Object& gift);
  void AnimateCollectedGiftIcon();
  void SetGiftButtonState(bool active);
  void SetGiftEffects(bool on);
  void SetLeaveButtons(bool interactable);

  Signal<> nextLevel_, home_;  // what the two buttons do once the gift is collected
  Vec3 restScale_{1, 1, 1};
  Vec2 restPlace_{0, 0}, checkmarkSize_{0, 0};
  double popupOpenTime_ = 0;
  bool giftWasCollected_ = false;
};
