#pragma once
// DailyBonusController: a row of cards with coins, one for each day on which the player comes. A card can be taken a day after the one
// before it; days away are not lost, they only come later. After the last card the bonus is over for good.
//
// It greets whoever comes into a room, from the start screen or from another place, once the room's first pet has taught its lesson. When
// the coins are taken its pets cheer, and it goes.

#include "game/core/mono_singleton.h"

class DressupButtonNotification;

class DailyBonusCard : public Component {
 public:
  Ref<Object> lockedImage, claimedImage, baseOutline, availableOutline, tomorrowText, contentImage;
  Ref<Button> collectButton;
  int coinsToGive = 0;
  Ref<engine::InterfaceParticles> collectParticles;
  FIELDS(lockedImage, claimedImage, baseOutline, availableOutline, tomorrowText, contentImage, collectButton, coinsToGive, collectParticles)

  void OnFrame() override;
  void Reset();
  void SetAvailable();
  void SetClaimed();
  void SetLocked();
  void SetTomorrow(float seconds);  // locked; becomes available by itself
  void Claim();

 private:
  bool timerEnabled_ = false;
  float timeLeft_ = 0;
};

class DailyBonusController : public MonoSingleton<DailyBonusController> {
 public:
  static constexpr float SECONDS_BETWEEN_DAILY_BONUSES = 86400;
  static constexpr float CHEER = 2.2f;  // seconds

  Ref<Object> popup;
  std::vector<Ref<DailyBonusCard>> dailyBonusCards;
  Ref<Object> collectButtonCanvas;
  Ref<DressupButtonNotification> dressupBtnNotification;
  Ref<AudioSource> dailyBonusAudioSource;
  FIELDS(popup, NEEDED(dailyBonusCards), collectButtonCanvas, dressupBtnNotification, dailyBonusAudioSource)

  void OnFirstRun() override;
  void CollectDailyBonus();  // bound to the collect button and the cards
  void SetEligibleForDailyBonus();
  int GetDailyRewardsClaimed() const;

 private:
  void SetupDailyBonusPanel();
  void ShowCards(float secondsSinceLast);
  bool HasCardsLeft() const { return GetDailyRewardsClaimed() < static_cast<int>(dailyBonusCards.size()); }
  Routine Offer();
  Routine CloseAfterTheCheer();
  bool eligibleForDailyBonus_ = false;
  RoutineHandle offering_;
};
