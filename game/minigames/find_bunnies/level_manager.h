#pragma once
// LevelManager: a level of FindBunnies: little bunnies hide at a fair, and the player finds them all. Nobody can lose and nothing
// presses; who finds nothing for a while is helped: by a hand in the first level, later by a wand that shows two of the hiding places.

#include "game/minigames/find_bunnies/bunny.h"
#include "game/minigames/scene/gold_number.h"
#include "game/minigames/scene/mini_game_base_manager.h"

class Pulsate;

namespace FindBunnies {

NAMED_ENUM(Difficulty, Easy = 0, Medium, Hard)

// A part of the fair, and who hides there.
struct Level {
  Vec3 maskPos{0, 0, 0}, maskScale{1, 1, 1};  // the window through which it is seen
  std::vector<Ref<Bunny>> hiddenBunnies;      // hints show the first ones
  Difficulty difficulty = Difficulty::Easy;
  FIELDS(maskPos, maskScale, hiddenBunnies, difficulty)
};

class LevelManager : public MiniGames::MiniGameBaseManager<LevelManager> {
 public:
  static constexpr int LEVELS_OFFSET = 2, HINTS_LIMIT = 2;  // the first two levels are played once
  static constexpr float TIME_TO_SHOW_TUTORIAL_HAND = 5, TIME_TO_PULSATE_HINT = 15, TIME_TO_SHOW_HINT_HAND = 30;

  std::vector<Level> levels;
  std::vector<Ref<Text>> levelTexts;
  Ref<Text> goalText, hintsLeftText;
  Ref<Object> bunnyTarget;  // into the hat
  Ref<Object> winPanel, pausePanel;
  Ref<GoldNumber> rewardText;
  TemplateName bunniesFlyParticles;
  Ref<Object> maskBackground;  // the window, a mask of 1 x 1 unit
  Ref<Object> mainBackground;  // what lies around it
  Ref<Button> hintButton;
  Ref<Object> hintHand;
  Curve bunnyFlyCurve;  // how high above the straight way
  MORE_FIELDS(MiniGameBaseManager, NEEDED(levels), levelTexts, goalText, hintsLeftText, bunnyTarget, winPanel, pausePanel, rewardText,
              bunniesFlyParticles, NEEDED(maskBackground), mainBackground, NEEDED(hintButton), hintHand, bunnyFlyCurve)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnNextLevelClicked() override;

  // --- told by the bunnies --------------------------------------------------------------------------
  void RemoveBunny(Bunny& bunny);  // it sits in its seat
  void ResetHints();               // one was found
  void DisableAllHints();
  void DisableHintButton() { SetHintButtonInteractable(false); }
  void EnableHintButton();
  void SetHintButtonInteractable(bool state);

  // --- called by the screens ------------------------------------------------------------------------
  void OnHintClicked();
  void PauseGame();
  void UnpauseGame();
  void AnimateCoinGain();
  void PlaySpecificLevel(int levelIndex);  // for developers

  bool IsGamePaused() const { return gamePaused_; }
  int GetCurrentLevelIndex() const { return currentLevelIndex_; }
  int GetReward() const { return reward_; }
  const Level& GetCurrentLevel() const { return levels.at(static_cast<std::size_t>(currentLevelIndex_)); }
  const std::vector<Ref<Bunny>>& BunniesInLevel() const { return bunniesInLevel_; }
  int InitialBunniesCount() const { return initialBunniesCount_; }
  float GetBackgroundWidth() const { return maskBackground->LocalScale().x / 2; }  // half of it
  float GetCameraPosX() const { return maskBackground->Position().x; }

  // Which level comes after so many played ones: after the last one all but the first two start over.
  static int LevelAfter(int played, int count);

 private:
  void UpdateGoals();
  void Win();
  void GiveHint();
  bool HintButtonIsUsable() const { return hintButton && hintButton->interactable; }
  void ShowHintsLeft();

  std::vector<Ref<Bunny>> bunniesInLevel_;
  int currentLevelIndex_ = 0, visibleLevelIndex_ = 1, initialBunniesCount_ = 0, hintsGiven_ = 0, reward_ = 0;
  bool gamePaused_ = false, hasEnded_ = false, pulsatingActivated_ = false;
  float playTime_ = 0, timeSinceLastBunnyFound_ = 0;
};

}  // namespace FindBunnies
