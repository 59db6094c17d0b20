/*
 * Switches the sprite each time a random wait has run out. Decor mode suspends this: the sprite is
 * hidden, its state is kept for the way back, and the wait stands still meanwhile.
 */
#include "game/core/life/blink.h"

#include "game/core/branches.h"
#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(Blink);

void Blink::OnFirstRun() {
  waitTime_ = Random::Range(intervals.x, intervals.y);
  sr_ = Get<SpriteRenderer>();
  ActiveBranch::onDecorEnter.Add(*this, [this] {
    if (!sr_) return;
    srEnabledPrevValue_ = sr_->IsEnabled();
    sr_->SetEnabled(false);
  });
  ActiveBranch::onDecorExit.Add(*this, [this] {
    if (sr_) sr_->SetEnabled(srEnabledPrevValue_);
  });
}

void Blink::OnFrame() {
  if (!sr_ || ActiveBranch::IsDecorBranchActive()) return;
  passedTime_ += Time::Delta();
  if (passedTime_ < waitTime_) return;
  // While disabled_ is set a switch can only hide, so a tap shows its effect at the next switch
  // and not at once.
  sr_->SetEnabled(!sr_->IsEnabled() && !disabled_);
  waitTime_ = Random::Range(intervals.x, intervals.y);
  passedTime_ = 0;
}

void Blink::OnPointerClick(PointerEvent&) {
  if (!GameManager::instance->InputShouldBeBlocked()) disabled_ = !disabled_;
}
