/*
 * Fades a hand in and out in turns while it is activated, no hand listed before it shows and no
 * panel is open. Losing any of these fades it out at once; otherwise it first waits out its
 * patience, then alternates by its two durations.
 */
#include "game/core/panels/hint_hand.h"

#include "game/core/panels/panels_controller.h"

REGISTER_COMPONENT(HintHand).Operation("Activate", &HintHand::Activate).Operation("Deactivate", &HintHand::Deactivate);

void HintHand::OnFirstRun() {
  graphic_ = Get<engine::Graphic>();
  if (graphic_ && !visible_) graphic_->color.a = 0;
  // With both values equal the first wait is already over, so the hand appears as soon as its
  // patience allows.
  if (startFromAppeared) currentWaitTime_ = timeSinceStateChanged_ = disappearedTime;
}

bool HintHand::IsAnotherFirst() const {
  return std::any_of(first.begin(), first.end(), [](const Ref<Object>& hand) { return hand && hand->IsActiveInHierarchy(); });
}

void HintHand::OnFrame() {
  const bool isWanted = activated_ && !IsAnotherFirst();
  // Patience starts over when the hand isn't wanted; an open panel merely pauses it.
  if (!isWanted) wantedFor_ = 0;
  const auto& panels = PanelsController::instance;  // what lies under one can't be tapped
  if (!isWanted || (panels && panels->AnyPanelEnabled())) {
    if (std::exchange(visible_, false)) Fade(0);
    return;
  }
  wantedFor_ += Time::Delta();
  if (wantedFor_ < patience) return;
  timeSinceStateChanged_ += Time::Delta();
  if (timeSinceStateChanged_ < currentWaitTime_) return;
  visible_ = !visible_;
  Fade(visible_ ? 1 : 0);
  currentWaitTime_ = visible_ ? appearedTime : disappearedTime;
  timeSinceStateChanged_ = 0;
}

void HintHand::Fade(float to) {
  if (!graphic_) return;
  Tweens::Value(*this, graphic_->color.a, to, appearSpeed, [this](float alpha) {
    if (graphic_) graphic_->color = {1, 1, 1, alpha};
  });
}
