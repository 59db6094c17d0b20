/*
 * Runs one level from the saved progress to the win panel. The first run picks the level, sets the
 * window to the one before it and wakes the bunnies; a bunny that is seated leaves
 * bunniesInLevel_, and an empty list wins. Meanwhile OnFrame adds up the time without a find and
 * brings on help step by step until ResetHints starts the wait anew. gamePaused_ stops both clocks
 * during a pause and after the win, and hasEnded_ keeps pause and unpause from changing that.
 */
#include "game/minigames/find_bunnies/level_manager.h"

#include "game/core/game_settings.h"
#include "game/core/life/pulsate.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/magician_bunny_controller.h"

namespace FindBunnies {

// The camera reads the level when it starts.
REGISTER_COMPONENT(LevelManager)
    .Operation("OnHintClicked", &LevelManager::OnHintClicked)
    .Operation("PauseGame", &LevelManager::PauseGame)
    .Operation("UnpauseGame", &LevelManager::UnpauseGame)
    .Operation("AnimateCoinGain", &LevelManager::AnimateCoinGain)
    .Operation("PlaySpecificLevel", &LevelManager::PlaySpecificLevel)
    .Priority(-5);

namespace {

constexpr MiniGames::MiniGame kGame{"Find Bunnies", Stats::FIND_BUNNIES_PLAY_TIMES, Stats::CURRENT_FIND_BUNNIES_LEVEL};

int BaseReward(Difficulty difficulty) {
  switch (difficulty) {
    case Difficulty::Easy: return 15;
    case Difficulty::Medium: return 20;
    case Difficulty::Hard: return 25;
  }
  return 5;
}

}  // namespace

// --- the level ------------------------------------------------------------------------------------

int LevelManager::LevelAfter(int played, int count) {
  // Counts straight through the list first, then goes round the entries from LEVELS_OFFSET on.
  // With 10 levels, 9 played gives index 9, 10 played gives 1 % 8 + 2 = 3, and 17 played gives 8 %
  // 8 + 2 = 2. The inner max keeps the divisor above zero for short lists.
  return played < count ? std::max(0, played) : (played + 1 - count) % std::max(1, count - LEVELS_OFFSET) + LEVELS_OFFSET;
}

void LevelManager::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  if (levels.size() <= LEVELS_OFFSET) return engine::Log::Error("needs at least three levels", Name());
  ShowHintsLeft();
  const int played = SavedStats::GetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL);
  kGame.CountEntry();
  // This number keeps rising when levels repeat, while currentLevelIndex_ goes round.
  visibleLevelIndex_ = played + 1;
  if (hintButton) hintButton->object().SetActive(visibleLevelIndex_ > 1);
  currentLevelIndex_ = LevelAfter(played, static_cast<int>(levels.size()));
  kGame.Report("play_times");
  for (const auto& text : levelTexts)
    if (text) text->Set(Format("LEVEL {0}", visibleLevelIndex_));

  // The window starts out where the previous level lies; level 0 has none, so it starts at its own
  // place.
  const Level& before = levels[static_cast<std::size_t>(std::max(0, currentLevelIndex_ - 1))];
  if (mainBackground) mainBackground->SetPosition({Vec2(before.maskPos), mainBackground->Position().z});
  maskBackground->SetPosition(before.maskPos);
  maskBackground->SetLocalScale(before.maskScale);

  // A copy, so that taking out found bunnies leaves the level's own list whole.
  bunniesInLevel_ = GetCurrentLevel().hiddenBunnies;
  initialBunniesCount_ = static_cast<int>(bunniesInLevel_.size());
  for (const auto& bunny : bunniesInLevel_) bunny->object().SetActive(true);
  UpdateGoals();
}

// Also called at the start, so a level without bunnies is won at once.
void LevelManager::UpdateGoals() {
  const int left = static_cast<int>(bunniesInLevel_.size());
  if (goalText) goalText->Set(Format("{0}/{1}", initialBunniesCount_ - left, initialBunniesCount_));
  if (left == 0) Win();
}

void LevelManager::RemoveBunny(Bunny& bunny) {
  const auto found =
      std::find_if(bunniesInLevel_.begin(), bunniesInLevel_.end(), [&](const Ref<Bunny>& one) { return one.get() == &bunny; });
  if (found == bunniesInLevel_.end()) return engine::Log::Error(Format("Bunny {0} not found!", bunny.Name()), Name());
  bunniesInLevel_.erase(found);
  UpdateGoals();
}

void LevelManager::Win() {
  if (std::exchange(hasEnded_, true)) return;
  Sounds::SoundsController::PlayShot("VQ-match2-win");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  // The cast drops fractions: Hard with a modifier of 1.5 gives 37, not 37.5.
  reward_ = static_cast<int>(static_cast<float>(BaseReward(GetCurrentLevel().difficulty)) * GameSettings::GetFindBunniesRewardModifier());
  kGame.BookWin(visibleLevelIndex_, reward_, playTime_);
  SetActive(pausePanel, false);
  SetActive(winPanel, true);
  // Ends both clocks for good, since UnpauseGame refuses once hasEnded_ is set.
  gamePaused_ = true;
}

void LevelManager::OnNextLevelClicked() {
  // Saves played + 1, from which the next OnFirstRun picks the following level.
  SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, visibleLevelIndex_);
  ScenesManagement::instance->LoadScene(Scenes::FindBunnies, true);
}
void LevelManager::PlaySpecificLevel(int levelIndex) {
  SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, std::max(0, levelIndex));
  ScenesManagement::instance->LoadScene(Scenes::FindBunnies, true);
}

void LevelManager::AnimateCoinGain() {
  if (rewardText) rewardText->CountUpTo(reward_);
}

// --- help -----------------------------------------------------------------------------------------

void LevelManager::OnFrame() {
  if (gamePaused_) return;
  playTime_ += Time::Delta();
  // In the first level the button is hidden but must still be interactable, as this also gates the
  // tutorial hand. While a hint has it switched off, the wait for help stands still.
  if (!HintButtonIsUsable()) return;
  timeSinceLastBunnyFound_ += Time::Delta();
  if (visibleLevelIndex_ == 1) {
    if (timeSinceLastBunnyFound_ <= TIME_TO_SHOW_TUTORIAL_HAND || bunniesInLevel_.empty()) return;
    for (const auto& bunny : bunniesInLevel_)
      if (bunny->TutorialHandActive()) return;
    return bunniesInLevel_.front()->EnableTutorialHand();
  }
  // The exchange runs only once the time is reached, so the pulsating starts once per wait.
  if (timeSinceLastBunnyFound_ >= TIME_TO_PULSATE_HINT && !std::exchange(pulsatingActivated_, true))
    if (auto* pulsate = hintButton->Get<Pulsate>()) pulsate->StartPulsate(false);
  if (timeSinceLastBunnyFound_ >= TIME_TO_SHOW_HINT_HAND) SetActive(hintHand, true);
}

void LevelManager::ResetHints() {
  if (auto* pulsate = hintButton ? hintButton->Get<Pulsate>() : nullptr) pulsate->StopPulsate();
  pulsatingActivated_ = false;
  timeSinceLastBunnyFound_ = 0;
  SetActive(hintHand, false);
  for (const auto& bunny : bunniesInLevel_) bunny->DisableTutorialHand();
}
void LevelManager::DisableAllHints() {
  for (const auto& bunny : bunniesInLevel_) bunny->DisableHint();
}

void LevelManager::SetHintButtonInteractable(bool state) {
  if (!hintButton) return;
  hintButton->interactable = state;
  if (auto* picture = hintButton->Get<Image>()) picture->color = state ? Color(1, 1, 1, 1) : Color(0.72f, 0.7f, 0.8f, 1);
}
void LevelManager::EnableHintButton() {
  // Refuses after the last hint, so the button stays off and the waiting clock in OnFrame stands
  // still.
  if (!bunniesInLevel_.empty() && hintsGiven_ < HINTS_LIMIT) SetHintButtonInteractable(true);
}

void LevelManager::OnHintClicked() {
  if (gamePaused_ || !HintButtonIsUsable() || hintsGiven_ >= HINTS_LIMIT) return;
  ++hintsGiven_;
  ShowHintsLeft();
  GiveHint();
}
void LevelManager::ShowHintsLeft() {
  if (hintsLeftText) hintsLeftText->Set(std::to_string(HINTS_LIMIT - hintsGiven_));
}

// Not at somebody who is on the way to the hat.
void LevelManager::GiveHint() {
  const auto hidden = std::find_if(bunniesInLevel_.begin(), bunniesInLevel_.end(), [](const auto& one) { return !one->WasClicked(); });
  if (hidden == bunniesInLevel_.end()) return;
  Bunny& bunny = **hidden;
  DisableHintButton();
  // Ends the pulsating and the hands before the hint itself shows, and sets the wait back to zero.
  ResetHints();
  bunny.EnableHint();
  // Looped, so the magician doesn't idle again until some trick is played without a loop.
  if (MagicianBunnyController::instance) MagicianBunnyController::instance->PlayAnimation("Hint", true);
  if (CameraMovementController::instance) CameraMovementController::instance->MoveCameraToBunny(bunny);
}

// --- pause ----------------------------------------------------------------------------------------

void LevelManager::PauseGame() {
  // hasEnded_ is tested first, so after a win gamePaused_ isn't touched; a second call finds it
  // already true and leaves.
  if (hasEnded_ || std::exchange(gamePaused_, true)) return;
  SetActive(pausePanel, true);
  Time::SetScale(0);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PauseEffectsSources();
}
void LevelManager::UnpauseGame() {
  if (hasEnded_ || !std::exchange(gamePaused_, false)) return;
  SetActive(pausePanel, false);
  Time::SetScale(1);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->UnPauseEffectsSources();
}

}  // namespace FindBunnies
