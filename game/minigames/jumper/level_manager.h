#pragma once
// LevelManager: one level of the Jumper for each load of its scene. It has the level built, says when the pet may leap, pays coins as they
// are picked up, and brings up the screens: lost for now, lost, won, paused.

#include "game/minigames/jumper/camera_follow.h"
#include "game/minigames/scene/double_coins_controller.h"
#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"

namespace Jumper {

class Bunny;
class LevelGenerator;

class LevelManager : public MiniGames::MiniGameBaseManager<LevelManager> {
 public:
  static constexpr float MONEY_PANEL_SCALE_DURATION = 0.2f, MONEY_GAIN_ANIM_DURATION = 0.55f, WIDEST_VIEW = 22.0f / 9;
  static constexpr int LOSE_REWARD = 5;

  Ref<CameraFollow> vCam;
  Ref<Camera> gameCam;
  Ref<Bunny> bunny;
  Ref<LevelGenerator> levelGenerator;
  float noMoreLivesPopupDelay = 0.4f;
  Ref<Object> gameOverPopup, noMoreLivesPopup, gameWonPopup, pausePopup;
  Ref<Object> moneyPanel, coinUI;  // the panel shows while coins fly to it
  TemplateName coinParticles;
  Ref<Text> gameOverLevelText, gameWonLevelText, currentLevelText;
  Ref<GoldNumber> rewardText, rewardGameOverText;
  Ref<DoubleCoinsController> doubleCoinsController;
  MORE_FIELDS(MiniGameBaseManager, NEEDED(vCam), NEEDED(gameCam), NEEDED(bunny), NEEDED(levelGenerator), noMoreLivesPopupDelay,
              gameOverPopup, noMoreLivesPopup, gameWonPopup, pausePopup, moneyPanel, NEEDED(coinUI), NEEDED(coinParticles),
              gameOverLevelText, gameWonLevelText, currentLevelText, rewardText, rewardGameOverText, doubleCoinsController)

  bool InputAllowed = false;

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override { playTime_ += Time::Delta(); }
  void OnNextLevelClicked() override;

  // --- called by the pet and its goal ---------------------------------------------------------------
  void GameWon();
  void GameLost();

  // --- called by the screens ------------------------------------------------------------------------
  void Pause();
  void Resume();
  void OnWatchAdClicked();  // one more try, from the last platform
  void EnableLoseScreen();
  void AnimateCoinGain();
  void SpawnSpecificLevel(int level);  // for developers

  // --- coins ----------------------------------------------------------------------------------------
  void CollectableStartFly(float flyDuration);
  Vec3 GetCollectableFlyTarget() const;
  void AddMoney(int amount);
  void CheerForCoin();  // it has arrived

  void EnableFlyMode() { flyModeEnabled_ = true; }  // for developers: nobody falls
  bool IsFlyModeEnabled() const { return flyModeEnabled_; }
  int GetReward() const { return rewardAmount_; }
  bool HasEnded() const { return hasEnded_; }

 private:
  void SetupCamSize(float aspect);
  void EnableNoMoreLivesScreen();
  void EnableWinScreen();
  void DisableMoneyPanel();
  void PayFlyingCoins();

  int currentLevel_ = 0;  // after a win the number that the player knows
  int winReward_ = 0, rewardAmount_ = 0, moneyCollected_ = 0;
  float playTime_ = 0, initialCameraSize_ = 5;
  bool flyModeEnabled_ = false, additionalLifeGiven_ = false, hasEnded_ = false, isLost_ = false, isPaused_ = false,
       inputBeforePause_ = false;
  Vec3 moneyPanelScale_{1, 1, 1};
  int moneyPanelEnable_ = 0, moneyPanelDisable_ = 0;
};

}  // namespace Jumper
