/*
 * Takes a won gift from its entrance to its collection. Enabling resets the panel and schedules
 * the entrance; once the clip is over the gift can be tapped, and the tap credits the room, flies
 * the gift to its target and refreshes the trackers. The two leave buttons go through the same
 * collection first and then fire the signals that hold their real actions. `giftWasCollected_`
 * joins both roads, so that one opening credits one gift.
 */
#include "game/minigames/scene/gift_gain_controller.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(GiftGainController)
    .Operation("OnGiftButtonPressed", &GiftGainController::OnGiftButtonPressed)
    .Operation("AddDelay", &GiftGainController::AddDelay);

// --- the panel opens and closes -------------------------------------------------------------------

void GiftGainController::OnCreated() {
  // The flight and the checkmark's unrolling change these values, so they are read once, before
  // the first animation, and restored from here.
  if (giftButtonGO) restScale_ = giftButtonGO->LocalScale(), restPlace_ = giftButtonGO->Rectangle()->position;
  if (giftCheckmark && giftCheckmark->Rectangle()) checkmarkSize_ = giftCheckmark->Rectangle()->size;
  if (nextLevelButton) nextLevelButton->onClick.Add(*this, [this] { CollectGiftIfNotCollectedYet([this] { nextLevel_(); }); });
}

// What the home button did before comes after the gift.
void GiftGainController::OnFirstRun() {
  if (!homeButton) return;
  // The exchange leaves the button with an empty signal. Were the old listeners still on it, they
  // would act at once, beside the one that waits for the gift.
  home_ = std::exchange(homeButton->onClick, Signal<>());
  homeButton->onClick.Add(*this, [this] { CollectGiftIfNotCollectedYet([this] { home_(); }); });
}

void GiftGainController::OnEnabled() {
  GiftProgressBar::OnEnabled();
  giftWasCollected_ = false;
  // CollectGiftIfNotCollectedYet measures from this moment how much of the entrance is still to
  // come.
  popupOpenTime_ = Time::Unscaled();
  SetActive(collectedGiftIconGO, false);
  SetActive(giftButtonGO, false);
  for (const auto& hidden : hideObjects) SetActive(hidden, true);
  for (const auto& tracker : giftGainedTrackersToUpdate)
    if (tracker && GiftBoxProgressHandler::instance) tracker->SetRoom(GiftBoxProgressHandler::instance->GetRoomsEnum());
  SetGiftButtonState(false);
  SetGiftEffects(false);
  Tweens::Call(*this, delay, [this] { AnimateSlider(); });
}

void GiftGainController::OnDisabled() {
  Tweens::Cancel(object());
  SetGiftEffects(false);
  // A departure under way has locked both buttons, and this is the one place that unlocks them for
  // the next opening.
  SetLeaveButtons(true);
}

void GiftGainController::AddListenerToNextLevelButton(Tracked& owner, std::function<void()> action) {
  // The last caller wins: earlier actions are dropped, so one press cannot go on twice.
  nextLevel_.Clear();
  nextLevel_.Add(owner, std::move(action));
}

// --- the gift's entrance --------------------------------------------------------------------------

float GiftGainController::EntranceLength() const { return giftAnimation ? giftAnimation->ClipLength(ENTRANCE) : 0; }

void GiftGainController::AnimateSlider() {
  Sounds::SoundsController::PlayShot("VQ-ui-gift-appears");
  Sounds::SoundsController::PlayShot("VQ-ui-gift-received");
  if (giftButtonGO) {
    // An earlier flight left the gift over its target, so place, scale and turn are put back
    // before it shows.
    giftButtonGO->Rectangle()->SetPosition(restPlace_);
    giftButtonGO->SetLocalScale(restScale_);
    giftButtonGO->SetLocalEuler(Vec3(0));
    giftButtonGO->SetActive(true);
    if (!giftGainedExplosionParticles.empty())
      if (Object* burst = engine::Templates::Make(giftGainedExplosionParticles, giftButtonGO->Parent()))
        burst->SetPosition(giftButtonGO->Position());
  }
  if (giftAnimation) giftAnimation->SetTrigger(ENTRANCE);
  Tweens::Call(*this, EntranceLength(), [this] { OnGiftReposition(); });
  for (const auto& hidden : hideObjects) SetActive(hidden, false);
}

void GiftGainController::OnGiftReposition() {
  // A gift collected before the entrance was over must not become tappable again.
  if (giftWasCollected_) return;
  SetGiftButtonState(true);
  SetGiftEffects(true);
}

// --- collecting -----------------------------------------------------------------------------------

void GiftGainController::OnGiftButtonPressed() {
  // A second press ends here; without this the room would receive the same gift twice.
  if (std::exchange(giftWasCollected_, true)) return;
  SetGiftButtonState(false);
  if (GiftBoxProgressHandler::instance) GiftStatus::RoomReceivedGift(GiftBoxProgressHandler::instance->GetRoomsEnum());
  SetGiftEffects(false);
  Sounds::SoundsController::PlayShot("VQ-ui-gift-click");
  HapticFeedbackController::Pulse(HapticDuration::Light);
  MoveGiftButton();
  AnimateCollectedGiftIcon();
}

// Who leaves before the gift has landed waits for it.
void GiftGainController::CollectGiftIfNotCollectedYet(std::function<void()> action) {
  if (giftWasCollected_) return action();
  SetLeaveButtons(false);
  // With a delay of 0.5 and a clip of 1 second the gift has landed at 1.65. Who leaves 0.6 after
  // the opening waits 1.05 more; who leaves after 5 seconds waits 0.
  const float landed = delay + EntranceLength() + 0.15f;
  const float wait = std::max(0.0f, landed - static_cast<float>(Time::Unscaled() - popupOpenTime_));
  Tweens::Call(*this, wait, [this, action = std::move(action)]() mutable {
    // If the gift was tapped during the wait, this call does nothing and the action still follows.
    // The pause of 1.25 seconds outlasts flight and landing, about 0.8 together, so the trackers
    // are told before the action runs.
    OnGiftButtonPressed();
    Tweens::Call(*this, GIFT_COLLECTION_ANIMATION_DELAY, std::move(action));
  });
}

void GiftGainController::MoveGiftButton() {
  if (!giftButtonGO) return;
  if (giftAnimation) giftAnimation->Stop();
  Object& gift = *giftButtonGO;
  const Vec3 from = gift.Position(), to = giftButtonMoveTarget ? giftButtonMoveTarget->Position() : from;
  // Turns the curve's values into world distance, because the flight is computed in world
  // positions: a value of 0.5 shifts the gift by 0.15 * kPixelsPerUnit * the parent's scale.
  const float unit = 0.3f * engine::kPixelsPerUnit * gift.Parent()->WorldScale().x;
  Tweens::RotateEuler(gift, {0, 0, -40}, 0.5f);
  Tweens::Scale(gift, restScale_, 0.25f);
  Tweens::Value(gift, 0.0f, 1.0f, 0.5f, [this, &gift, from, to, unit](float part) {
    // The sideways shift counts at the end, too, so the curve must be back at 0 when part is 1, or
    // the gift stops beside its target. Without a target it swings about its own place.
    gift.SetPosition(Lerp(from, to, Clamp01(part)) + Vec3(giftButtonMoveCurve.At(part) * unit, 0, 0));
  }).OnComplete([this, &gift] { Land(gift); });
}

// It swells over its target and is gone; the badge there counts it.
void GiftGainController::Land(Object& gift) {
  Tweens::RotateEuler(gift, Vec3(0), 0.3f);
  // Out and back take 0.15 each, as long as the turn to upright, so the gift stands straight when
  // it disappears.
  Tweens::Scale(gift, restScale_ * LANDING_SCALE, 0.15f).OnComplete([this, &gift] {
    Tweens::Scale(gift, restScale_, 0.15f).OnComplete([this, &gift] {
      gift.SetActive(false);
      for (const auto& tracker : giftGainedTrackersToUpdate)
        if (tracker) tracker->TryToShowGainedGifts();
    });
  });
}

void GiftGainController::AnimateCollectedGiftIcon() {
  SetActive(collectedGiftIconGO, true);
  if (!giftCheckmark || !giftCheckmark->Rectangle()) return;
  giftCheckmark->Rectangle()->SetSize({0, checkmarkSize_.y});
  Tweens::Size(*giftCheckmark, checkmarkSize_, 1).SetDelay(0.35f).For(*this);
}

void GiftGainController::SetGiftButtonState(bool active) {
  if (giftButton) giftButton->interactable = active;
  if (giftButtonImage) giftButtonImage->catchesHits = active;
}
void GiftGainController::SetGiftEffects(bool on) {
  SetActive(flare, on);
  SetActive(giftLoopParticles, on);
}
void GiftGainController::SetLeaveButtons(bool interactable) {
  for (const auto* button : {&homeButton, &nextLevelButton})
    if (*button) (*button)->interactable = interactable;
}
