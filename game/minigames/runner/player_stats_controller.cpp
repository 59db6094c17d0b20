/*
 * Counts the bones and hearts of a run and brings it to one of two ends. Losing the last heart
 * stops the dog and, after a delay, offers a single second chance or shows the lose screen;
 * rolling out behind the finish leads to the win panel. Both ends share hasEnded_, so once one is
 * reached, the other and the second chance are shut out. The reward is worked out in FinishLevel
 * or SendAfterGameEvents, and one of them has to run before AnimateCoinGain counts up to it.
 */
#include "game/minigames/runner/player_stats_controller.h"

#include "game/core/game_settings.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/scene/timer_controller.h"

namespace MiniGames::Runner {

REGISTER_COMPONENT(PlayerStatsController)
    .Operation("ContinueGameForAd", &PlayerStatsController::ContinueGameForAd)
    .Operation("EnableLoseScreen", &PlayerStatsController::EnableLoseScreen)
    .Operation("SendAfterGameEvents", &PlayerStatsController::SendAfterGameEvents)
    .Operation("PlayPanelSound", &PlayerStatsController::PlayPanelSound)
    .Operation("AnimateCoinGain", &PlayerStatsController::AnimateCoinGain);

namespace {

// The modifier is rounded to whole percent first, and the rest is integer arithmetic that drops
// fractions: 1.15 and 7 coins give 115 * 7 / 100 = 8.
int Modified(float modifier, int coins) { return static_cast<int>(std::lround(modifier * 100)) * coins / 100; }

}  // namespace

void PlayerStatsController::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  UpdateMoneyText();
  ShowLives();
}

void PlayerStatsController::OnFrame() {
  // Time spent in a pause, the opening countdown included, isn't part of the play time that is
  // saved and reported.
  if (!MovementController::instance->GetPause()) playTime += Time::Delta();
}

void PlayerStatsController::OnNextLevelClicked() { ScenesManagement::instance->LoadScene(Scenes::Runner, true); }

// --- bones and hearts -----------------------------------------------------------------------------

void PlayerStatsController::AddMoney(int amount) {
  pd.money += amount;
  UpdateMoneyText();
  if (playerMoney) PulsateOnce(playerMoney->object(), 1.25f, 0.2f);
}
void PlayerStatsController::UpdateMoneyText() {
  if (playerMoney) playerMoney->Set(std::to_string(pd.money));
}

void PlayerStatsController::AddLife() {
  pd.livesAmount = std::min(pd.livesAmount + 1, MOST_LIVES);
  ShowLives();
}

void PlayerStatsController::ShowLives() {
  for (std::size_t i = 0; i < livesImages.size(); ++i) {
    const Asset<Sprite>& picture = static_cast<int>(i) < pd.livesAmount ? heart : emptyHeart;
    // A heart that already shows the right picture is skipped, so only the one won or lost
    // pulsates.
    if (!livesImages[i] || livesImages[i]->sprite == picture) continue;
    livesImages[i]->sprite = picture;
    // Filling the row at the start of the scene is no gain or loss and shouldn't pulsate.
    if (Time::Frame() > 1) PulsateOnce(livesImages[i]->object(), 1.5f, 0.4f);
  }
}

void PlayerStatsController::RemoveLife() {
  // Hits after the last heart are ignored, so the losing sequence below starts only once.
  if (pd.livesAmount <= 0) return;
  --pd.livesAmount;
  ShowLives();
  if (pd.livesAmount > 0) return;
  MovementController::instance->PlayEffect("VQ-lose");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  MovementController::instance->SetGameOver(true);
  Tweens::Call(*this, panelDelay, [this] {
    // Looked up after the delay: whoever has had the second chance goes straight to the lose
    // screen.
    if (additionalTurnsGiven) return EnableLoseScreen();
    SetActive(adIcon, false);
    SetActive(timerObject, false);
    SetActive(noMoreLivesPanel, true);
  });
}

// --- the second chance ----------------------------------------------------------------------------

void PlayerStatsController::ContinueGameForAd() {
  // The end is checked first, so a call that comes too late doesn't mark the chance as used.
  if (hasEnded_ || std::exchange(additionalTurnsGiven, true)) return;
  ContinueGame(true);
}

void PlayerStatsController::ContinueGame(bool completed) {
  TimerController* timer = TimerController::instance.get();
  if (!completed) {
    // Without a completed ad the timer's end is brought on at once, instead of letting it run
    // down.
    if (timer) timer->timerEndEvent();
    return;
  }
  if (timer) timer->ResetTimer();
  SetActive(noMoreLivesPanel, false);
  MovementController::instance->SetGameOver(false);
  AddLife();
  // The obstacles are made harmless before the collider returns, or the dog could be hit at once
  // by the one it lies in. SetGameOver(false) doesn't bring the collider back by itself.
  CollisionsHandler::instance->DisableObstacles(HARMLESS_AFTER_CONTINUE);
  MovementController::instance->EnableCollider();
}

void PlayerStatsController::EnableLoseScreen() {
  if (std::exchange(hasEnded_, true)) return;
  SetActive(noMoreLivesPanel, false);
  SetActive(losePanel, true);
}

// --- won or lost ----------------------------------------------------------------------------------

int PlayerStatsController::WinReward(int bones, float modifier) {
  // The minimum is applied before the modifier, so the modifier raises or lowers the minimum too.
  return Modified(modifier, std::max(MIN_COINS_REWARD, bones * COINS_REWARD_PERCENT / 100));
}
// Whoever fails early and has little gets enough for something nice.
int PlayerStatsController::LossReward(int bones, float modifier, bool isSecondLevel, int wallet) {
  // On the second level the coins fill the wallet up to 20, with at least 5: a wallet of 8 gives
  // 12, one of 30 gives 5. A modifier of 1.5 makes that 18 and 7. The bones don't count here.
  return isSecondLevel ? Modified(modifier, std::max(5, 20 - wallet)) : WinReward(bones, modifier);
}

void PlayerStatsController::FinishLevel() {
  if (std::exchange(hasEnded_, true)) return;
  // The pause stops the dog's motions too, so it has to come before they are let go again in the
  // next line.
  MovementController::instance->SetGamePause(true);
  MovementController::instance->animationsController->UnpauseAnimations();  // it watches the fireworks
  reward_ = WinReward(pd.money, GameSettings::GetRunnerRewardModifier());
  LevelGenerator::instance->SaveCurrentLevel(reward_, playTime);
  Tweens::Call(*this, winPanelDelay, [this] { ShowWinPanel(); });
}

void PlayerStatsController::ShowWinPanel() {
  // Both sources are silenced only now, so the fireworks can be heard during the delay before the
  // panel.
  for (const auto* source : {&MovementController::instance->loopsAudioSource, &MovementController::instance->effectsAudioSource})
    if (*source) (*source)->Stop();
  SetActive(winPanel, true);
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
}

// Bound to the lose screen.
void PlayerStatsController::SendAfterGameEvents() {
  if (std::exchange(eventsSent_, true)) return;  // it pays
  kRunner.Report("session_time_lost", static_cast<int>(playTime));
  const bool isSecondLevel = LevelGenerator::instance->GetCurrentLevel() == 1;
  // Without a player the wallet counts as empty, which gives the highest consolation on the second
  // level.
  const int wallet = PlayerController::player ? PlayerController::player->GetMoney() : 0;
  reward_ = LossReward(pd.money, GameSettings::GetRunnerRewardModifier(), isSecondLevel, wallet);
  MiniGame::PayConsolation(reward_);
  kRunner.Report("gold_gained_per_level", reward_);
}

void PlayerStatsController::PlayPanelSound() {
  Sounds::SoundsController::PlayShot(pd.livesAmount > 0 ? "VQ-match2-win" : "VQ-match2-lose");
}

void PlayerStatsController::AnimateCoinGain() {
  // Both end panels may have such a text; only those on a visible panel count up.
  for (const auto& text : rewardTexts)
    if (text && text->object().IsActiveInHierarchy()) text->CountUpTo(reward_);
}

}  // namespace MiniGames::Runner
