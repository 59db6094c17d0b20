/*
 * Picks the holiday that is running, loads its card record and drives its window. Nearly
 * everything reads current_, which is chosen once in OnCreated and stays null when no calendar
 * runs. StateOf works out each card's state from the record and the date, and the badge, the cards
 * and the timer all draw on it. Collecting locks the window through canCollect, scrolls to the
 * card and hands over to it; HolidayUnboxing then claims the card here and lifts the lock.
 */
#include "game/economy/calendar/holiday_pass_controller.h"

#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/turns.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/economy/calendar/holiday_pass_card.h"
#include "game/pets/wardrobe/clothes_purchasable.h"

REGISTER_COMPONENT(HolidayPassController)
    .Operation("OpenCloseHolidayPassPanel", &HolidayPassController::OpenCloseHolidayPassPanel)
    .Operation("CollectFirstWaitingReward", &HolidayPassController::CollectFirstWaitingReward);

namespace {

constexpr double SECONDS_A_DAY = 24 * 60 * 60;

DateTime DateOf(const DateTime& moment) { return {moment.year, moment.month, moment.day}; }
// Rounding absorbs the hour lost or gained when the clocks change: 23 hours are 0.96 of a day and
// give 1. An earlier `to` gives a negative count.
int DaysBetween(const DateTime& from, const DateTime& to) {  // by the calendar: a day may have 23 hours
  return static_cast<int>(std::lround((DateOf(to).Seconds() - DateOf(from).Seconds()) / SECONDS_A_DAY));
}

}  // namespace

// Returns a reference, so a static empty list stands in for a day outside the table. Callers may
// therefore pass the -1 that GetCardIndex gives for an unknown card.
const std::vector<PassReward>& HolidayPassRewardsSO::TryGetCardReward(HolidayType type, CardType track, int day) const {
  static const std::vector<PassReward> none;
  const auto& days = type == HolidayType::EasterEvent ? easterRewards : adventRewards;
  if ((type != HolidayType::EasterEvent && type != HolidayType::AdventEvent) || day < 0 || day >= static_cast<int>(days.size()))
    return none;
  const RewardDay& row = days[static_cast<std::size_t>(day)];
  return track == CardType::QRV ? row.qrvRewards : row.defaultRewards;
}

// --- which calendar, and which year -------------------------------------------------------------

void HolidayPassController::OnCreated() {
  if (!Claim()) return;
  FindCurrentEvent();
  ButtonsController::onTryToEnableEventButton.Add(*this, [this] { EnableOrDisableCalendarButton(); });
  EnableOrDisableCalendarButton();
  SetActive(notification, false);
  if (!current_) return;
  // The record must be loaded before the save hook below is added, or an early save could write an
  // empty record over the player's.
  LoadRecord();
  SaveGroups::Add(*this, SaveGroup::HolidayCards, [this] { DataManager::SaveData(Key(), holidayData_); });
  RoomContract::onResumed.Add(*this, [this] { StartRoutine(OfferCalendar()); });
  ClothesPurchasable::onEventPrizeWanted.Add(*this, [this](const ClothesPurchasable& prize) {
    if (HolidayPassCard* card = GetCardThatBrings(prize.GetName())) ScrollToCardFromDressup(*card);
  });
  ShowBadge();
}

// Takes the first listed event whose holiday is on. Below the tutorial threshold none is chosen,
// which keeps the whole calendar off.
void HolidayPassController::FindCurrentEvent() {
  if (SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) < MIN_TUTORIAL_PROGRESS) return;
  for (HolidayEventReferences& event : holidayEventsReferences) {
    if (current_ || !GameManager::instance->IsHolidayPeriod(event.holidayType)) continue;
    current_ = &event;
    if (!event.passPopUp) continue;
    if (PanelsController::instance) PanelsController::instance->AddPanelToList(*event.passPopUp);
    // Cards are gathered from the window only if neither list was filled in. Each joins the track
    // of its own cardType, and its place in that list becomes its day.
    if (event.qrvCards.empty() && event.defaultCards.empty())
      for (HolidayPassCard* card : event.passPopUp->GetAllInChildren<HolidayPassCard>(true)) event.Of(card->cardType).emplace_back(card);
  }
}

void HolidayPassController::LoadRecord() {
  holidayData_ = DataManager::LoadData<HolidayPassData>(Key()).value_or(HolidayPassData());
  for (const CardType type : {CardType::QRV, CardType::Default}) {  // it may come from a shorter calendar
    auto& states = holidayData_.Of(type);
    states.resize(static_cast<std::size_t>(Days(type)), CardState::Locked);
    for (CardState& state : states)
      if (state != CardState::Waiting && state != CardState::Claimed) state = CardState::Locked;
  }
  // Comes after the resizing, because a new player's lists are empty until then and have no first
  // card to mark.
  ResetForNewYear();
}

void HolidayPassController::ResetForNewYear() {
  const std::string key = EnumName(current_->holidayType) + Stats::EVENT_LAST_CALENDAR_RESET_YEAR_PREFIX;
  const int year = GameManager::instance->GetHolidayStartDate(current_->holidayType)->year;
  if (SavedStats::GetStat(key) == year) return;
  for (const CardType type : {CardType::QRV, CardType::Default})
    std::fill(holidayData_.Of(type).begin(), holidayData_.Of(type).end(), CardState::Locked);
  // Saved as waiting, so StateOf lets the first default card be collected whatever the date; the
  // other cards open by date.
  if (!holidayData_.defaultCardsList.empty()) holidayData_.defaultCardsList.front() = CardState::Waiting;
  // Holds 1 if the pet was owned at the moment of the reset, and CanShowRewardPet then says no.
  // Winning it later in the season doesn't change this.
  SavedStats::SetStat(Stats::EVENT_PET_SHOULD_UNLOCK, PetRewardIsOwned());
  SavedStats::SetStat(key, year);
}

bool HolidayPassController::PetRewardIsOwned() const {
  if (!holidayRewardsInfo) return false;
  for (const PassReward& reward : holidayRewardsInfo->TryGetCardReward(current_->holidayType, CardType::QRV, Days(CardType::QRV) - 1))
    if (reward.rewardType == RewardType::Pet) return SavedStats::GetStat(EnumName(reward.pet) + "_" + Stats::HATCH_CONFIRMED) == 1;
  return false;
}
bool HolidayPassController::CanShowRewardPet() const { return SavedStats::GetStat(Stats::EVENT_PET_SHOULD_UNLOCK) == 0; }

// --- days and cards -----------------------------------------------------------------------------

int HolidayPassController::Days(CardType type) const { return static_cast<int>(current_->Of(type).size()); }

int HolidayPassController::DaysSinceStart() const {
  return DaysBetween(*GameManager::instance->GetHolidayStartDate(current_->holidayType), GameManager::instance->GetNowDateTime());
}
bool HolidayPassController::IsLastDayReached() const { return current_ && DaysSinceStart() >= Days(CardType::QRV) - 1; }

// A locked card whose day has come reads as waiting, without being written back. Three days after
// the start, indices 0 to 3 wait unless claimed, and index 4 is still locked. A day outside the
// record is locked.
CardState HolidayPassController::StateOf(CardType type, int day) const {
  const auto& states = const_cast<HolidayPassData&>(holidayData_).Of(type);
  if (day < 0 || day >= static_cast<int>(states.size())) return CardState::Locked;
  const CardState saved = states[static_cast<std::size_t>(day)];
  return saved == CardState::Locked && day <= DaysSinceStart() ? CardState::Waiting : saved;
}

int HolidayPassController::GetWaitingCardsCount() const {
  int count = 0;
  if (current_)
    for (const CardType type : {CardType::QRV, CardType::Default})
      for (int day = 0; day < Days(type); ++day) count += StateOf(type, day) == CardState::Waiting;
  return count;
}
// Day 1 is entry 0 of the record. Day 0 becomes -1, which StateOf calls locked, so it is not
// claimed.
bool HolidayPassController::IsDayClaimed(int day, bool isQRV) const {
  return current_ && StateOf(isQRV ? CardType::QRV : CardType::Default, day - 1) == CardState::Claimed;
}

int HolidayPassController::GetCardIndex(const HolidayPassCard& card) const {
  if (!current_) return -1;
  const auto& cards = current_->Of(card.cardType);
  const auto found = std::find(cards.begin(), cards.end(), &card);
  return found == cards.end() ? -1 : static_cast<int>(found - cards.begin());
}

const std::vector<PassReward>& HolidayPassController::GetPassReward(const HolidayPassCard& card) const {
  static const std::vector<PassReward> none;
  if (!current_ || !holidayRewardsInfo) return none;
  return holidayRewardsInfo->TryGetCardReward(current_->holidayType, card.cardType, GetCardIndex(card));
}

HolidayPassCard* HolidayPassController::GetCardThatBrings(const std::string& clothes) const {
  if (!current_) return nullptr;
  for (const auto& card : current_->qrvCards)
    for (const PassReward& reward : GetPassReward(*card))
      if (reward.rewardType == RewardType::Clothes && reward.clothesAttachment.Name() == clothes) return card.get();
  return nullptr;
}

void HolidayPassController::ClaimCard(const HolidayPassCard& card) {
  const int day = GetCardIndex(card);
  if (day >= 0) holidayData_.Of(card.cardType).at(static_cast<std::size_t>(day)) = CardState::Claimed;
}

// The oldest missed day comes first, and within a day the QRV card. When nothing waits, the result
// is today's default card, which may be claimed already, so whoever wants to collect checks the
// count first. Needs current_.
HolidayPassCard* HolidayPassController::GetFirstWaitingCard() {
  const int today = Clamp(DaysSinceStart(), 0, Days(CardType::Default) - 1);
  for (int day = 0; day < std::max(Days(CardType::QRV), Days(CardType::Default)); ++day)
    for (const CardType type : {CardType::QRV, CardType::Default})
      if (day < Days(type) && StateOf(type, day) == CardState::Waiting) return current_->Of(type)[static_cast<std::size_t>(day)].get();
  return today < 0 ? nullptr : current_->defaultCards[static_cast<std::size_t>(today)].get();
}

void HolidayPassController::RefreshCards() {
  shownDay_ = DaysSinceStart();
  for (const CardType type : {CardType::QRV, CardType::Default})
    for (int day = 0; day < Days(type); ++day)
      if (const auto& card = current_->Of(type)[static_cast<std::size_t>(day)]) card->ShowState(StateOf(type, day));
  SetActive(current_->lastDayLockImage, !IsLastDayReached());
}

// --- the window ---------------------------------------------------------------------------------

void HolidayPassController::EnableOrDisableCalendarButton() { SetActive(passButton, HasEvent()); }
void HolidayPassController::ShowBadge() { SetActive(notification, !panelOpened_ && GetWaitingCardsCount() > 0); }

void HolidayPassController::OpenCloseHolidayPassPanel() {
  if (!current_ || !current_->passPopUp || !canCollect) return;
  panelOpened_ = !panelOpened_;
  if (panelOpened_) RefreshCards();
  current_->passPopUp->SetActive(panelOpened_);
  if (panelOpened_) ShowTimer();
  ShowBadge();
}

// At the start of a visit, once, when something waits.
Routine HolidayPassController::OfferCalendar() {
  // The flag is static, so a newly built scene doesn't repeat the offer. It is set before the
  // count is read, so a first call with nothing waiting uses it up too.
  if (std::exchange(wasShown, true) || GetWaitingCardsCount() == 0) co_return;
  co_await Turns::Of(*this, Turns::Calendar);
  // The player may have opened the window while this waited for its turn, and the call below would
  // then close it.
  if (panelOpened_) co_return;
  OpenCloseHolidayPassPanel();
  co_await NextFrame();  // now the cards have their places
  if (HolidayPassCard* card = GetFirstWaitingCard()) ScrollTo(*card);
}

void HolidayPassController::OnFrame() {
  if (!current_) return;
  const DateTime now = GameManager::instance->GetNowDateTime();
  if (now == shownTime_) return;  // once a second
  shownTime_ = now;
  if (!panelOpened_) return ShowBadge();  // a new day may have begun
  // Held back during an unboxing, since it would redraw the card whose parcel is on the stage.
  // shownDay_ keeps its old value meanwhile, so the refresh follows once canCollect is true again.
  if (DaysSinceStart() != shownDay_ && canCollect) RefreshCards();
  ShowTimer();
}

void HolidayPassController::ShowTimer() {
  const bool waits = GetWaitingCardsCount() > 0, isOver = DaysSinceStart() >= Days(CardType::Default) - 1;
  SetActive(current_->timerImage, !waits && !isOver);
  if (current_->collectButton) current_->collectButton->object().SetActive(waits);
  if (waits || isOver || !current_->timerText) return;
  const DateTime now = GameManager::instance->GetNowDateTime();
  // Seconds to the coming midnight: at 22:30:15 they are 5385, shown as 01:29:45.
  const int left = static_cast<int>(DateOf(now).AddDays(1).Seconds() - now.Seconds());
  current_->timerText->Set(Format("{0:D2}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60));
}

void HolidayPassController::SetButtonsInteractable(bool value) {
  for (const auto& button : {current_->collectButton, current_->closeButton})
    if (button) button->interactable = value;
}

// Brings the card to a quarter of the view's width beyond where the first card rests, as far as
// the ends of the content allow.
void HolidayPassController::ScrollTo(HolidayPassCard& card, std::function<void()> then) {
  const auto& view = current_->scrollRect;
  // With nothing to scroll, `then` still runs at once: CollectFirstWaitingReward has locked the
  // window by now and needs it to go on.
  if (!view || !view->content || current_->defaultCards.empty()) return then ? then() : void();
  view->StopMoving();
  const auto anchoredX = [&](Object& element) { return view->content->ToLocal(element.Position()).x; };
  const float range = view->content->Rectangle()->Local().Size().x - view->object().Rectangle()->Local().Size().x;
  const float middle = view->object().Rectangle()->Local().Size().x / 2, first = anchoredX(current_->defaultCards.front()->object());
  // With a view 1000 wide and content of 3000 the range is 2000, so a card 1250 from the first
  // gives (1250 - 250) / 2000 = 0.5. Content that fits the view stays at 0.
  const float target = range > 0 ? Clamp01((anchoredX(card.object()) - first - middle / 2) / range) : 0;
  Tweens::Value(*view, view->Normalized().x, target, AUTO_SCROLL_SPEED,
                [view](float x) {
                  if (view) view->SetNormalized({x, view->Normalized().y});
                })
      .SetEase(Ease::InOutQuart)
      .OnComplete(std::move(then));
}

void HolidayPassController::CollectFirstWaitingReward() {
  if (!canCollect || !current_ || GetWaitingCardsCount() == 0) return;
  HolidayPassCard* card = GetFirstWaitingCard();
  if (!card) return;
  // Locked before the scrolling starts, so that neither a second tap nor closing the window can
  // come in between. HolidayUnboxing unlocks when its play ends.
  canCollect = false;
  SetButtonsInteractable(false);
  ScrollTo(*card, [card = Ref(card)] {
    if (card) card->StartUnboxingSequence();
  });
}

void HolidayPassController::ScrollToCardFromDressup(HolidayPassCard& card) {
  if (!panelOpened_) OpenCloseHolidayPassPanel();
  // Opening is refused while a card is being opened, so the flag is asked again.
  if (panelOpened_ && GetCardIndex(card) >= 0) StartRoutine(PointTo(card));
}

Routine HolidayPassController::PointTo(Ref<HolidayPassCard> card) {
  co_await NextFrame();  // a window that has just opened doesn't know yet where its cards are
  if (!card || !panelOpened_) co_return;
  ScrollTo(*card, [card] {
    if (card) card->StartShortPulsate();
  });
}
