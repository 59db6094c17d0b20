#pragma once
// LevelManager: a level of FindMissingObjects, told as one routine. Food rides along a belt; a raccoon takes some of it; one follows him
// into his box and finds it among other things; it flies home, and all of it becomes juice.

#include "game/minigames/find_missing/items.h"
#include "game/minigames/find_missing/level_creator.h"
#include "game/minigames/scene/double_coins_controller.h"
#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"

class AnimationsController;

namespace FindMissingObjects {

class LevelManager : public MiniGames::MiniGameBaseManager<LevelManager> {
 public:
  static constexpr float TIME_TO_THINK = 5, TIME_TO_SHOW_HAND = 10;  // seconds without a good idea

  Vec2 dropPos{0, 0};  // food falls from here onto the belt
  float dropSetupDuration = 1.3f, conveyorSpeed = 8, conveyorEdgePosX = 0;
  Ref<AnimationsController> conveyor, juicer;
  Ref<AudioSource> conveyorAudioSource;
  Vec2 juicerInsidePos{0, 0}, droppedItemFlyStartPos{0, 0};
  float itemFlyUpDuration = 0.55f, afterWinDelay = 0.6f, afterLoseDelay = 1.2f, camDelayAfterThrows = 0.15f;
  std::vector<Ref<Image>> livesImages;
  Asset<Sprite> heartImage, brokenHeartImage;
  std::vector<Ref<MissingItemHint>> itemHintsUI;
  Ref<Object> thought;  // the chef thinks of what is missing: in the first levels at once, later when the player is at a loss
  Ref<Image> thoughtImage;
  TemplateName itemRevealParticles, itemPlacedParticles, stagesUIPrefab;
  Ref<Object> stagesUIContainer;
  Ref<Object> gameOverPopup, gameWonPopup, pausePopup, noMoreLivesPopup;
  Ref<Text> gameOverLevelText, gameWonLevelText, currentLevelText;
  Ref<GoldNumber> rewardText, rewardGameOverText;
  Ref<DoubleCoinsController> doubleCoinsController;
  MORE_FIELDS(MiniGameBaseManager, dropPos, dropSetupDuration, conveyorSpeed, conveyorEdgePosX, NEEDED(conveyor), NEEDED(juicer),
              conveyorAudioSource, juicerInsidePos, droppedItemFlyStartPos, itemFlyUpDuration, afterWinDelay, afterLoseDelay,
              camDelayAfterThrows, NEEDED(livesImages), heartImage, brokenHeartImage, itemHintsUI, thought, NEEDED(thoughtImage),
              itemRevealParticles, itemPlacedParticles, NEEDED(stagesUIPrefab), stagesUIContainer, gameOverPopup, gameWonPopup, pausePopup,
              noMoreLivesPopup, gameOverLevelText, gameWonLevelText, currentLevelText, rewardText, rewardGameOverText,
              doubleCoinsController)

  bool inputAllowed = false, isPaused = false;

  void OnFirstRun() override;
  void OnFrame() override;
  void OnNextLevelClicked() override;

  // --- taps in the box ----------------------------------------------------------------------------
  void OnCorrectItemClicked(DroppedItem& item);
  void OnWrongItemClicked();
  void ItemPlacedBackToTable(DroppedItem& item);

  // --- called by the screens ------------------------------------------------------------------------
  void OnPause();
  void OnResume();
  void OnWatchAdClicked();  // one more heart
  void EnableLoseScreen();
  void AnimateCoinGain();
  void SpawnSpecificLevel(int level);  // for developers

  int GetReward() const { return rewardAmount_; }
  const Stage& CurrentStage() const { return stages_.at(currentStage_); }

 private:
  void SetupLevel();
  void BuildStageCounter();
  Routine PlayLevel();
  Routine PlayStage(bool isLast);
  Routine FallOntoBelt(Ref<InitialItem> item, float after);
  Routine RideIntoJuicer(Ref<Object> item);
  float Ride(Object& item, float toX);
  void MoveBelt(bool on);
  void PrepareHints(int count);
  const DroppedItem* NextMissing() const;
  void ForgetHints();
  void HelpWhoIsAtALoss();
  Routine Lose();
  void WinLevel();
  void CalculateRewards(bool hasWon);

  std::vector<Stage> stages_;
  std::size_t currentStage_ = 0;
  int currentLevel_ = 0, actualLevelIndex_ = 0, currentLives_ = 0, rewardAmount_ = 0;
  int targetsLeft_ = 0, itemsLeftToPlace_ = 0, itemsOnTheWay_ = 0, itemsLeftForJuicer_ = 0;
  std::vector<Ref<DroppedItem>> clickedDroppedItems_;
  std::vector<Ref<Object>> finalItemsOnTable_;
  bool additionalMovesGiven_ = false, hasEnded_ = false;
  float playTime_ = 0, timeSinceFound_ = 0;
};

}  // namespace FindMissingObjects
