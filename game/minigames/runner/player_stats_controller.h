#pragma once
// PlayerStatsController: the manager of Runner. It counts bones and hearts of one run, offers the second chance, and pays: one start of
// the scene is one run, and the next level starts the scene anew.

#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"

namespace MiniGames::Runner {

struct PlayerData {
  int money = 0;  // bones
  int maxDistance = 0;
  int livesAmount = 1;
};

class PlayerStatsController : public MiniGameBaseManager<PlayerStatsController> {
 public:
  // A bone is worth 15 hundredths of a coin. Money is counted in whole numbers: sums of fractions lose a coin here and there.
  static constexpr int COINS_REWARD_PERCENT = 15, MIN_COINS_REWARD = 3, MOST_LIVES = 3;
  static constexpr float HARMLESS_AFTER_CONTINUE = 3;

  Ref<Text> playerMoney;
  Ref<Object> noMoreLivesPanel, winPanel, adIcon, timerObject, losePanel;
  float panelDelay = 1.1f;              // first one sees what happened
  float winPanelDelay = 1.6f;           // and the last of the fireworks
  std::vector<Ref<Image>> livesImages;  // hearts
  Asset<Sprite> heart, emptyHeart;
  std::vector<Ref<GoldNumber>> rewardTexts;
  MORE_FIELDS(MiniGameBaseManager, playerMoney, noMoreLivesPanel, winPanel, adIcon, timerObject, losePanel, panelDelay, winPanelDelay,
              livesImages, heart, emptyHeart, rewardTexts)

  PlayerData pd;
  float playTime = 0;
  bool additionalTurnsGiven = false;

  void OnFirstRun() override;
  void OnFrame() override;
  void OnNextLevelClicked() override;

  // --- the run ------------------------------------------------------------------------------------
  void AddMoney(int amount);
  void AddLife();
  void RemoveLife();
  void FinishLevel();

  // --- called by the screens ------------------------------------------------------------------------
  void ContinueGameForAd();
  void ContinueGame(bool completed);
  void EnableLoseScreen();  // no second chance wanted
  void SendAfterGameEvents();
  void PlayPanelSound();
  void AnimateCoinGain();

  static int WinReward(int bones, float modifier);
  static int LossReward(int bones, float modifier, bool isSecondLevel, int wallet);
  int GetReward() const { return reward_; }

 private:
  void UpdateMoneyText();
  void ShowLives();
  void ShowWinPanel();
  int reward_ = 0;
  bool hasEnded_ = false, eventsSent_ = false;
};

}  // namespace MiniGames::Runner
