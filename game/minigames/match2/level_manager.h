#pragma once
// LevelManager: the flow of Match2 around its board. It starts each level, hears after every turn how things stand, decides, pays, and
// brings up the end screens. An attempt has one result: whatever the board still reports afterwards does not count, until the player
// goes on with more turns.

#include "game/minigames/match2/level_generator.h"
#include "game/minigames/match2/level_layout.h"
#include "game/minigames/scene/double_coins_controller.h"
#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"

class GoalUIContainer;

namespace Match2 {

class LevelManager : public MiniGames::MiniGameBaseManager<LevelManager> {
 public:
  static constexpr int EXTRA_TURNS = 7, LEVELS_WITH_LESSON = 2, FEW_TURNS = 5;

  // What a round has brought.
  struct RewardData {
    static constexpr int LOSE_REWARD = 5;
    int turnsLeft = 0, powerupsCreated = 0, currentLevel = 0;
    LevelParams levelParams;
    int reward = LOSE_REWARD;  // coins
    void CalculateReward();
  };

  Ref<LevelLayout> levelLayout;  // a board that is being tried out: every level has it while the switch is on
  bool overrideLayout = false;
  float onFinishDelay = 1, destroySequenceDuration = 1.2f;
  Ref<AudioSource> effectsAudioSource;
  TemplateName destroyParticle, customDestroyParticle, secondaryParticle, bombSecondaryParticle, rocketSecondaryParticle;
  Ref<Camera> gameCam;                                                          // hangs below a parent that is moved over the board
  float heightOffsetPercent = 32, widthOffsetPercent = 90, boardMargin = 0.5f;  // the last one: units from the window's right edge
  float cameraShakeMagnitude = 0.02f, shakeMultByTileCount = 0.004f;
  Vec2 shakeMagnitudeRange{0.02f, 0.12f};
  std::vector<Ref<GoalUIContainer>> goalUiContainers;
  Ref<Text> turnsLeftText, currentLevelText;
  Ref<GoldNumber> comboRewardText;
  Ref<Image> turnsLeftImage;
  Asset<Sprite> turnsSprite, fewTurnsSprite;
  Ref<Group> gameAreaCanvasGroup, pupCanvasGroup;
  Ref<Object> safeAreaRect, boardFrame;
  Ref<Object> viewCorner;  // below the camera; its children keep their place and size on the screen, seen from the lower left
  Ref<Object> winScreen, outOfMovesScreen, gameOverScreen, pauseScreen;
  Ref<Object> coinVisual, coinVisualGameOver;
  Ref<Text> gameOverLevelText, gameWinLevelText;
  Ref<GoldNumber> rewardText, rewardGameOverText;
  std::vector<Ref<Object>> endScreenGoals;
  Ref<DoubleCoinsController> doubleCoinsController;
  MORE_FIELDS(MiniGameBaseManager, levelLayout, overrideLayout, onFinishDelay, destroySequenceDuration, effectsAudioSource, destroyParticle,
              customDestroyParticle, secondaryParticle, bombSecondaryParticle, rocketSecondaryParticle, gameCam, heightOffsetPercent,
              widthOffsetPercent, boardMargin, cameraShakeMagnitude, shakeMultByTileCount, shakeMagnitudeRange, goalUiContainers,
              turnsLeftText, currentLevelText, comboRewardText, turnsLeftImage, turnsSprite, fewTurnsSprite, gameAreaCanvasGroup,
              pupCanvasGroup, safeAreaRect, boardFrame, viewCorner, winScreen, outOfMovesScreen, gameOverScreen, pauseScreen, coinVisual,
              coinVisualGameOver, gameOverLevelText, gameWinLevelText, rewardText, rewardGameOverText, endScreenGoals,
              doubleCoinsController)

  Ref<Level> spawnedLevel;
  bool gameInputAllowed = true, isGamePaused = false;
  int currentLevel = 0;  // the player sees one more

  void OnFirstRun() override;
  void OnFrame() override;

  // --- levels -------------------------------------------------------------------------------------
  void PrepareNewLevel();
  void RestartLevel();
  void SpawnSpecificLevel(int level);  // for developers
  void OnNextLevelClicked() override { PrepareNewLevel(); }

  // --- called by the board --------------------------------------------------------------------------
  void CheckGameStatus(int turnsLeft, const GoalCounts& goals, int powerupsCreated);
  void RewardForCombo(int movesRewarded);
  void ShowTurns(int turnsLeft);
  void FlapEars(int tilesCleared);  // the frame's, when many burst
  Tiles PowerupExamples(const std::vector<TemplateName>& templates) const;

  // --- called by the screens ------------------------------------------------------------------------
  void Pause();
  void Resume();
  void OnWatchAdClicked();  // go on with more turns
  void ShowEndScreen();     // no thanks, or lost again
  void AnimateCoinGainWin();
  void AnimateCoinGainGameOver();

 private:
  void SpawnLevel(bool isNew);
  void ClearScene();
  Object& MakeBoardRoot(Ref<Object>& root, const char* name);
  void SetupCamera(float aspect);
  void PlaceFrame(Vec3 middle, Vec2 size);
  void BookWin(const RewardData& reward);
  void BookLoss();
  Routine LevelWon();
  Routine LevelLost(GoalCounts goals);
  Routine EndScreenPopup(Ref<Object> screen);
  void KeepPowerups();
  void ShowMissing(const GoalCounts& goals);
  void SetActiveGameCanvas(bool value);
  void SetActiveGameArea(bool value, float duration);
  void SetActiveSceneObjects(bool value);
  void DisableGameOverCanvas();

  Ref<Object> tilesParent_, backgroundTilesParent_, powerupContainer_;
  Tiles powerupClones_;  // kept from the last level
  std::optional<RewardData> rewardData_;
  RoutineHandle ending_;
  float playTime_ = 0;
  bool attemptEnded_ = false, inputBeforePause_ = true;
  bool additionalMovesGiven_ = false;  // the second chance is used
};

}  // namespace Match2
