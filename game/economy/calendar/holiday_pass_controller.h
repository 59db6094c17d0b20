#pragma once
// HolidayPassController: the calendar of the weeks before Christmas and of Easter. Every day opens a card in each of its two tracks;
// whoever misses a day finds its cards still there. Which cards wait follows from the date and the record alone, so that it is right
// however the clock runs. The record belongs to the holiday and starts anew each year.

#include "game/core/mono_singleton.h"
#include "game/economy/calendar/holiday_pass_data.h"

class HolidayPassCard;

// One calendar's window.
struct HolidayEventReferences {
  HolidayType holidayType = HolidayType::AdventEvent;
  Ref<Object> passPopUp;
  Ref<Button> collectButton, closeButton;
  Ref<Object> timerImage;
  Ref<Text> timerText;  // until the next day
  Ref<engine::ScrollView> scrollRect;
  Ref<Object> lastDayLockImage;
  std::vector<Ref<HolidayPassCard>> qrvCards, defaultCards;  // in the order of days; none listed: those of the window
  FIELDS(holidayType, passPopUp, collectButton, closeButton, timerImage, timerText, scrollRect, lastDayLockImage, qrvCards, defaultCards)
  std::vector<Ref<HolidayPassCard>>& Of(CardType type) { return type == CardType::QRV ? qrvCards : defaultCards; }
};

class HolidayPassController : public MonoSingleton<HolidayPassController> {
 public:
  static constexpr const char* SAVE_DATA_KEY = "{0}_cards_data";
  static constexpr int MIN_TUTORIAL_PROGRESS = 4;
  static constexpr float AUTO_SCROLL_SPEED = 1;

  std::vector<HolidayEventReferences> holidayEventsReferences;
  Table<HolidayPassRewardsSO> holidayRewardsInfo;
  Ref<Object> passButton, notification;  // the button that opens the calendar, and its badge
  FIELDS(holidayEventsReferences, holidayRewardsInfo, passButton, notification)

  void OnCreated() override;
  void OnFrame() override;

  // --- the window -----------------------------------------------------------------------------------
  void OpenCloseHolidayPassPanel();
  void CollectFirstWaitingReward();  // the big button below the cards
  void ScrollToCardFromDressup(HolidayPassCard& card);
  HolidayPassCard* GetCardThatBrings(const std::string& clothes) const;
  void EnableOrDisableCalendarButton();
  void SetButtonsInteractable(bool value);  // not while a card is being opened

  // --- cards ----------------------------------------------------------------------------------------
  CardState StateOf(CardType type, int day) const;
  void ClaimCard(const HolidayPassCard& card);  // from now on it is empty, whatever happens
  int GetWaitingCardsCount() const;
  int GetCardIndex(const HolidayPassCard& card) const;  // -1 for a stranger
  const std::vector<PassReward>& GetPassReward(const HolidayPassCard& card) const;
  HolidayPassCard* GetFirstWaitingCard();  // else the one of today
  bool CanShowRewardPet() const;           // not for whom had it before the calendar began
  bool IsLastDayReached() const;
  bool IsDayClaimed(int day, bool isQRV) const;  // counted from 1
  bool HasEvent() const { return current_ != nullptr; }
  bool canCollect = true;  // no card is being opened

 private:
  void FindCurrentEvent();
  void LoadRecord();
  void ResetForNewYear();
  bool PetRewardIsOwned() const;
  std::string Key() const { return Format(SAVE_DATA_KEY, EnumName(current_->holidayType)); }
  int DaysSinceStart() const;
  int Days(CardType type) const;
  void RefreshCards();
  void ShowTimer();
  void ShowBadge();
  Routine OfferCalendar();
  Routine PointTo(Ref<HolidayPassCard> card);
  void ScrollTo(HolidayPassCard& card, std::function<void()> then = {});

  static inline bool wasShown = false;  // in this run of the program
  HolidayEventReferences* current_ = nullptr;
  HolidayPassData holidayData_;
  bool panelOpened_ = false;
  int shownDay_ = -1;
  DateTime shownTime_;
};
