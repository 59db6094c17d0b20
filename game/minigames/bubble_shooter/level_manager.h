#pragma once
// LevelManager: a level of BubbleShooter. The cat throws balls at fruits; the level asks for some of each kind and gives so many balls.
// It is decided only when the last ball has left the picture, so a ball that is still bouncing may always save the day.

#include <map>
#include <optional>

#include "game/core/life/tween_animator.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/minigames/bubble_shooter/level.h"
#include "game/minigames/bubble_shooter/trajectory.h"
#include "game/minigames/scene/double_coins_controller.h"
#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace MiniGames::BubbleShooter {

class Ball;
class Target;

class LevelManager : public MiniGameBaseManager<LevelManager> {
 public:
  static constexpr const char *BACKGROUND_NAME_ONE = "Bg_Room", *IDLE_ANIM = "adult00minigameIdle", *AIM_ANIM = "adult00minigameAim";
  static constexpr int LOSE_REWARD = 5, EXTRA_BALLS = 2, FEW_BALLS = 3;
  static constexpr float THROW_DELAY = 0.2f;  // until the ball leaves the paw
  static constexpr float TAP_CIRCLE = 0.07f;  // of the window's height: a finger is broader than a fruit

  std::vector<Level> levels;
  Ref<Object> throwingHand, ballsParent;
  Ref<Object> paw;  // as it is drawn
  Ref<AnimationsController> animationsController;
  std::vector<Ref<Object>> goalSlots;  // of the play screen; lists below: one entry for each goal
  std::vector<Ref<Image>> goalsThumbnails, goalsThumbnailsLost;
  std::vector<Ref<TweenAnimator>> goalsAnimators;
  std::vector<Ref<Object>> goalsCheckMarks;
  std::vector<Ref<Text>> goalsAmountsTexts, goalsAmountsTextsLost;
  TemplateName goalParticles;  // when one is met
  TemplateName ballPrefab;
  Vec2 ballSpawnPos{0, 0};
  Ref<Text> ballsLeftText;
  Ref<Image> ballsLeftImage;
  Asset<Sprite> ballsSprite, fewBallsSprite;
  Ref<Object> outOfMovesScreen, winScreen, gameOverPanel, pauseScreen;
  std::vector<Ref<Text>> levelTexts;
  Ref<Text> difficultyText;
  Ref<Object> layoutParent;
  float throwForce = 14;
  Ref<GoldNumber> coinsEarned, coinsEarnedGameOver;
  Ref<Object> coinVisual, hintHandTap;
  Ref<DoubleCoinsController> doubleCoinsController;
  float scoreCountDuration = 1.3f;
  float levelScaleModifier = 1, ballScaleModifier = 1;
  Vec3 catPosWithWalkComp{0, 0, 0};
  Ref<Object> sitPosOne, sitPosTwo, flyPosOne, flyPosTwo;  // the little friend's places, in the room and in the orchard
  MORE_FIELDS(MiniGameBaseManager, NEEDED(levels), NEEDED(throwingHand), ballsParent, paw, NEEDED(animationsController), goalSlots,
              NEEDED(goalsThumbnails), NEEDED(goalsThumbnailsLost), NEEDED(goalsAnimators), NEEDED(goalsCheckMarks), goalsAmountsTexts,
              NEEDED(goalsAmountsTextsLost), goalParticles, NEEDED(ballPrefab), ballSpawnPos, ballsLeftText, ballsLeftImage, ballsSprite,
              fewBallsSprite, outOfMovesScreen, winScreen, gameOverPanel, pauseScreen, levelTexts, difficultyText, layoutParent, throwForce,
              coinsEarned, coinsEarnedGameOver, coinVisual, hintHandTap, doubleCoinsController, scoreCountDuration, levelScaleModifier,
              ballScaleModifier, catPosWithWalkComp, sitPosOne, sitPosTwo, flyPosOne, flyPosTwo)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnNextLevelClicked() override;

  // --- called by balls and targets ------------------------------------------------------------------
  void InstantiateNewBall();
  void AddBallToList(Ball& ball);
  void RemoveBallFromList(Ball& ball);
  void UpdateGoals(const Target& target);
  void CheckGameStatus();

  // --- asked and told by the aim, the targets and the power-up ----------------------------------------
  const GoalInfo& GetGoalInfo(int goalIndex) const;
  bool CanSpawnPowerUps() const { return currentLevel_ && currentLevel_->canSpawnPowerUps; }
  bool GetGamePaused() const { return gamePaused_; }
  void SetAimDone(bool value);
  void SetCanThrow(bool value) { canThrow_ = value; }
  Flight NextFlight() const;
  void Throw();  // if it can be
  void SetCompanion(Companion::MinigameCompanionController& companion);

  // --- called by the screens ------------------------------------------------------------------------
  void OnPause();
  void OnResume();
  void PauseGame();
  void UnpauseGame();
  void GiveAdditionalMovesForAd();  // go on with two more balls
  void GiveAdditionalMoves(bool completed);
  void EnableLoseScreen();  // no thanks
  void SendLoseEvent();
  void AnimateCoins();
  void AnimateCoinGain(float duration, float scaleRatio);
  void PlaySpecificLevel(int level);  // for developers

  void CheckLevels(engine::ReadContext& context) const;
  int GetLevelIndex(int played) const;  // of a level past the end of the list
  int BallsLeft() const { return ballsLeft_; }
  const std::map<TargetType, int>& GoalsLeft() const { return goalsList_; }
  const std::vector<Ref<Ball>>& ActiveBalls() const { return activeBalls_; }

 private:
  void SetupLevel();
  void AdjustScaleToAspect(float aspect);
  void PrepareGoals();
  void UpdateUserInterface(bool initial);
  void CheerForGoal(Object& slot);
  void ThrowStep();
  bool CanThrow() const { return !goalComplete_ && ballsLeft_ > 0 && canThrow_ && currentBall_; }
  Target* FruitAt(Vec2 screen) const;
  void Want(Target* fruit);
  void ThrowBall();
  void Release(Vec3 place);
  void Rest();
  void HoldBall();
  void Win();
  void Lose();

  std::map<TargetType, int> goalsList_;  // hits still needed
  std::vector<Ref<Ball>> activeBalls_;   // thrown and still in play
  const Level* currentLevel_ = nullptr;
  Ref<Object> level_;
  Ref<AnimationsController> little_;  // the friend that watches
  Vec3 initialLevelScale_{1, 1, 1};
  Ref<Ball> currentBall_;  // in the paw
  struct Wish {
    bool isAimed = false;
    Ref<Target> fruit;
  };
  std::optional<Wish> wish_;  // the latest tap, until the cat can throw
  Ref<Target> aimedAt_;
  Vec2 currentThrowForce_{0, 0};
  int currentLevelIndex_ = 0, visibleLevelIndex_ = 1, ballsLeft_ = 0, reward_ = 0;
  bool goalComplete_ = false, gamePaused_ = false, canThrow_ = true, downPressed_ = false, additionalTurnsGiven_ = false;
  float playTime_ = 0;
};

}  // namespace MiniGames::BubbleShooter
