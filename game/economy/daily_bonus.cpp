/*
 * Keeps a row of reward cards in step with two saved values, the number of cards claimed and the
 * date of the last claim. That number is also the index of the next card to take. The first run
 * and each resume restart Offer, which rebuilds the row from those values and, if a card is due,
 * waits for its turn to show the popup. A card whose timer runs out reports to the controller
 * through SetAvailable, the same way as one that is due at setup. CollectDailyBonus then pays the
 * card, moves both values on and starts the timer of the following card.
 */
#include "game/economy/daily_bonus.h"

#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/popup_panel.h"
#include "game/core/panels/turns.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/dressup_notifications.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(DailyBonusCard);
REGISTER_COMPONENT(DailyBonusController).Operation("CollectDailyBonus", &DailyBonusController::CollectDailyBonus);

// --- a card -------------------------------------------------------------------------------------

void DailyBonusCard::Reset() {
  for (const auto* part : {&lockedImage, &claimedImage, &baseOutline, &availableOutline, &tomorrowText}) SetActive(*part, false);
  if (collectButton) collectButton->interactable = false;
}
void DailyBonusCard::SetAvailable() {
  SetActive(availableOutline, true);
  SetActive(baseOutline, false);
  SetActive(lockedImage, false);
  if (collectButton) collectButton->interactable = true;
  // SetupDailyBonusPanel has hidden the collect button's canvas; this call brings it back, and it
  // also makes collecting possible when the timer runs out with the popup open.
  if (DailyBonusController::instance) DailyBonusController::instance->SetEligibleForDailyBonus();
}
void DailyBonusCard::SetClaimed() {
  if (collectButton) collectButton->interactable = false;
  SetActive(availableOutline, false);
  SetActive(claimedImage, true);
  SetActive(baseOutline, true);
  SetActive(contentImage, false);
}
void DailyBonusCard::SetLocked() {
  SetActive(lockedImage, true);
  SetActive(baseOutline, true);
}
void DailyBonusCard::SetTomorrow(float seconds) {
  timerEnabled_ = true;
  timeLeft_ = seconds;
  SetActive(tomorrowText, true);
  SetLocked();
}
void DailyBonusCard::OnFrame() {
  if (!timerEnabled_) return;
  // Counts frame time only between two setups; each resume works out the rest anew from the saved
  // date.
  timeLeft_ -= Time::Delta();
  if (timeLeft_ > 0) return;
  // Cleared first, so the card becomes available once and not on each later frame.
  timerEnabled_ = false;
  SetActive(tomorrowText, false);
  SetAvailable();
}
void DailyBonusCard::Claim() {
  // A card with no coins pays nothing but still plays its particles and counts as claimed.
  if (coinsToGive != 0 && PlayerController::instance) PlayerController::instance->PerformMoneyAddition(coinsToGive);
  if (collectParticles) collectParticles->Play();
  SetClaimed();
}

// --- the row of cards ---------------------------------------------------------------------------

void DailyBonusController::OnFirstRun() {
  if (popup && PanelsController::instance) PanelsController::instance->AddPanelToList(*popup);
  const auto offer = [this] {
    // A resume may come while an earlier Offer still waits; stopping that one keeps two from
    // waiting side by side.
    offering_.Stop();
    offering_ = StartRoutine(Offer());
  };
  RoomContract::onResumed.Add(*this, offer);
  offer();
}
Routine DailyBonusController::Offer() {
  SetupDailyBonusPanel();
  // Decided before the waiting. A card that comes due later, by its timer, can be collected but
  // doesn't open the popup by itself.
  if (!eligibleForDailyBonus_) co_return;
  co_await Until([] { return ButtonsController::isLessonOver(); });
  co_await Turns::Of(*this, Turns::DailyBonus);
  SetActive(popup, true);
}
int DailyBonusController::GetDailyRewardsClaimed() const { return SavedStats::GetStat(Stats::DAILY_REWARDS_CLAIMED); }

void DailyBonusController::SetupDailyBonusPanel() {
  for (const auto& card : dailyBonusCards)
    if (card) card->Reset();
  SetActive(collectButtonCanvas, false);
  // A date that nobody can read counts as none.
  const std::string last = SavedStats::GetStringStat(Stats::LAST_DAILY_BONUS_DATE, "");
  const bool waits = ParseSaveDate(last).has_value();
  const auto since = waits ? static_cast<float>(SecondsSince(last)) : 0;
  // Settled before ShowCards, which reads it. A claim 80000 seconds ago falls short of 86400, so
  // the next card is locked with 6400 seconds on its timer. Without a readable date the next card
  // is due at once.
  eligibleForDailyBonus_ = HasCardsLeft() && (!waits || since >= SECONDS_BETWEEN_DAILY_BONUSES);
  ShowCards(since);
}

void DailyBonusController::ShowCards(float secondsSinceLast) {
  const int claimed = GetDailyRewardsClaimed();
  // With 2 claimed, cards 0 and 1 show as claimed, card 2 is available or counts down, and the
  // rest are locked. A missing card is skipped but keeps its index, so the days after it don't
  // shift.
  for (int i = 0; i < static_cast<int>(dailyBonusCards.size()); ++i) {
    DailyBonusCard* card = dailyBonusCards[static_cast<std::size_t>(i)].get();
    if (!card) continue;
    if (i < claimed) card->SetClaimed();
    else if (i > claimed) card->SetLocked();
    else if (eligibleForDailyBonus_) card->SetAvailable();
    else card->SetTomorrow(SECONDS_BETWEEN_DAILY_BONUSES - secondsSinceLast);
  }
}

void DailyBonusController::SetEligibleForDailyBonus() {
  eligibleForDailyBonus_ = true;
  SetActive(collectButtonCanvas, true);
}

// Coins, card and date change in one go, so that no save falls between them.
void DailyBonusController::CollectDailyBonus() {
  // Taking the flag down while reading it makes a second press end here, before it can pay twice.
  if (!std::exchange(eligibleForDailyBonus_, false) || !HasCardsLeft()) return;
  if (Sounds::SoundsController::instance)
    Sounds::SoundsController::instance->PlayOneShot("VQ-ui-daily-bonus-collect", dailyBonusAudioSource.get(), 1);
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  SetActive(collectButtonCanvas, false);
  // The count after this claim. With 2 taken before, it is 3: the card paid has index 2 and the
  // one to start next has index 3.
  const int claimed = GetDailyRewardsClaimed() + 1;
  if (const auto& card = dailyBonusCards[static_cast<std::size_t>(claimed - 1)]) card->Claim();
  SavedStats::SetStat(Stats::DAILY_REWARDS_CLAIMED, claimed);
  SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE, SaveDateText(DateTime::NowLocal()));
  // Reads the count saved just above, so it must come after it; a yes means that index claimed
  // lies inside the list.
  if (HasCardsLeft())
    if (const auto& next = dailyBonusCards[static_cast<std::size_t>(claimed)]) next->SetTomorrow(SECONDS_BETWEEN_DAILY_BONUSES);
  QuillPulseEventsManager::SendCustomEvent("Others", "Daily Rewards", "Claimed", Format("day_{0}_claimed", claimed),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  if (dressupBtnNotification) dressupBtnNotification->ShowNotificationIfAvailable();
  StartRoutine(CloseAfterTheCheer());
}

Routine DailyBonusController::CloseAfterTheCheer() {
  co_await Seconds(CHEER);
  // The player may have closed the popup during the wait, so its state is asked for only now.
  if (auto* panel = popup ? popup->Get<PopupPanel>() : nullptr; panel && popup->IsActive()) panel->CloseWithScale();
}
