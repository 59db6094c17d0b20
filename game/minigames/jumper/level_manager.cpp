/*
 * Runs one round from loading to payout. OnCreated reads the level number, and OnFirstRun sizes
 * the camera, has the level built and lets it follow the pet. A fall leads through GameLost to an
 * offer of one more life or to the lose screen, and reaching the goal leads to GameWon. Both
 * endings share hasEnded_, so a round is paid once and as one of the two. Coins still in flight
 * are paid before either ending is booked.
 */
#include "game/minigames/jumper/level_manager.h"

#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/screen_fitting.h"
#include "game/minigames/jumper/bunny.h"
#include "game/minigames/jumper/collectable.h"
#include "game/minigames/jumper/level_generator.h"
#include "game/minigames/jumper/tutorial_manager.h"
#include "game/minigames/scene/timer_controller.h"

namespace Jumper {

REGISTER_COMPONENT(LevelManager)
    .Operation("Pause", &LevelManager::Pause)
    .Operation("Resume", &LevelManager::Resume)
    .Operation("OnWatchAdClicked", &LevelManager::OnWatchAdClicked)
    .Operation("EnableLoseScreen", &LevelManager::EnableLoseScreen)
    .Operation("AnimateCoinGain", &LevelManager::AnimateCoinGain)
    .Operation("SpawnSpecificLevel", &LevelManager::SpawnSpecificLevel);

namespace {

constexpr MiniGames::MiniGame kGame{"Jumper", Stats::JUMPER_PLAY_TIMES, Stats::JUMPER_LVL};

}  // namespace

// --- a level begins -------------------------------------------------------------------------------

void LevelManager::OnCreated() {
  if (!Claim()) return;
  // The stored level counts from 0, the number on the screen from 1.
  currentLevel_ = SavedStats::GetStat(Stats::JUMPER_LVL);
  if (currentLevelText) currentLevelText->Set(std::to_string(currentLevel_ + 1));
  if (moneyPanel) moneyPanelScale_ = moneyPanel->LocalScale();
  // Kept before SetupCamSize changes it, so that repeated changes of the window don't shrink the
  // view further each time.
  initialCameraSize_ = gameCam->size;
}

void LevelManager::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  AspectRatioListener::AddAspectChangeCallback(*this, [this](float aspect) { SetupCamSize(aspect); });
  kGame.CountEntry();
  kGame.Report("play_times");
  InputAllowed = true;
  // The camera needs its final size before the level is built, because the sky's height and the
  // view's edges are taken from it.
  SetupCamSize(gameCam->Aspect());
  winReward_ = rewardAmount_ = levelGenerator->SpawnLevel(currentLevel_, 2 * gameCam->size);
  vCam->followTarget = bunny->object();
  // Without the jump the camera would have to travel to the pet's start height first.
  vCam->JumpToTarget();
  if (currentLevel_ == 0 && TutorialManager::instance) TutorialManager::instance->PrepareForTutorialLevel();
  SetActive(moneyPanel, false);
}

// Who has a wider window doesn't see more.
void LevelManager::SetupCamSize(float aspect) {
  // Shrinks the height so that the width stays put: aspect 3 against 2.444 is 1.227 times too
  // wide, so size 5 becomes 4.07, and 4.07 * 3 equals 5 * 2.444. The small tolerance ignores
  // rounding.
  const float wider = aspect / WIDEST_VIEW;
  gameCam->size = wider > 1.001f ? initialCameraSize_ / wider : initialCameraSize_;
}

// --- lost -----------------------------------------------------------------------------------------

void LevelManager::GameLost() {
  if (hasEnded_) return;
  // Keeps Pause from opening its popup until a second chance clears this.
  isLost_ = true;
  InputAllowed = false;
  vCam->followTarget = nullptr;
  Tweens::Call(*this, noMoreLivesPopupDelay, [this] { EnableNoMoreLivesScreen(); }).SetUnscaled();
}

void LevelManager::EnableNoMoreLivesScreen() {
  Sounds::SoundsController::PlayShot("VQ-match2-lose");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  // The second chance is offered once; the next fall goes straight to the lose screen.
  if (additionalLifeGiven_) EnableLoseScreen();
  else SetActive(noMoreLivesPopup, true);
}

void LevelManager::OnWatchAdClicked() {
  // hasEnded_ is tested first, so a late click changes nothing. The exchange takes the only extra
  // life, and a double click finds it gone.
  if (hasEnded_ || std::exchange(additionalLifeGiven_, true)) return;
  if (TimerController::instance) TimerController::instance->ResetTimer();
  SetActive(noMoreLivesPopup, false);
  isLost_ = false;
  InputAllowed = true;
  bunny->Respawn();
  vCam->followTarget = bunny->object();
}

void LevelManager::EnableLoseScreen() {
  if (std::exchange(hasEnded_, true)) return;  // paid once
  // Replaces the win reward set at the start, since GetReward and AnimateCoinGain read this field.
  rewardAmount_ = LOSE_REWARD;
  SetActive(noMoreLivesPopup, false);
  PayFlyingCoins();
  MiniGames::MiniGame::PayConsolation(rewardAmount_);
  if (gameOverLevelText) gameOverLevelText->Set(Format("LEVEL {0}", currentLevel_ + 1));
  SetActive(gameOverPopup, true);
  kGame.Report("session_time_lost", static_cast<int>(playTime_));
}

// --- won ------------------------------------------------------------------------------------------

void LevelManager::GameWon() {
  // Also stops a win after the lose screen has already paid.
  if (std::exchange(hasEnded_, true)) return;
  InputAllowed = false;
  rewardAmount_ = winReward_;
  if (doubleCoinsController) doubleCoinsController->currentReward = rewardAmount_;
  PayFlyingCoins();
  // Raised before booking: a level stored as 4 and shown as 5 becomes 5. That is the index of the
  // next level and also the shown number of the one just won, so EnableWinScreen adds no 1.
  kGame.BookWin(++currentLevel_, rewardAmount_, playTime_);
  Tweens::Call(*this, 0.35f, [this] { EnableWinScreen(); });
}

void LevelManager::EnableWinScreen() {
  Sounds::SoundsController::PlayShot("VQ-match2-win");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  if (gameWonLevelText) gameWonLevelText->Set(Format("LEVEL {0}", currentLevel_));
  SetActive(gameWonPopup, true);
  kGame.Report("gold_gained_from_collectables_per_level", moneyCollected_);
}

void LevelManager::AnimateCoinGain() {
  // Both texts are tried, but only one whose screen is showing counts up.
  for (const auto* text : {&rewardText, &rewardGameOverText})
    if (*text && (*text)->object().IsActiveInHierarchy()) (*text)->CountUpTo(rewardAmount_);
}

void LevelManager::OnNextLevelClicked() { ScenesManagement::instance->LoadScene(Scenes::Jumper, true); }

// Takes the index from 0, so 4 brings up the level shown as 5. Negative numbers become 0. The
// stored value takes effect because the reloaded scene reads it in OnCreated.
void LevelManager::SpawnSpecificLevel(int level) {
  SavedStats::SetStat(Stats::JUMPER_LVL, std::max(0, level));
  OnNextLevelClicked();
}

// --- coins ----------------------------------------------------------------------------------------

void LevelManager::CollectableStartFly(float flyDuration) {
  if (!moneyPanel) return;
  // A new coin calls off any pending hiding, so the panel stays for the coin that set off last:
  // with a flight of 0.6 it starts to shrink after 1.15 seconds.
  Tweens::Cancel(moneyPanelDisable_);
  Tweens::Cancel(moneyPanelEnable_);
  // Only a hidden panel starts from zero; one that is just shrinking grows again from its present
  // size.
  if (!moneyPanel->IsActive()) moneyPanel->SetLocalScale(Vec3(0)), moneyPanel->SetActive(true);
  moneyPanelEnable_ = Tweens::Scale(*moneyPanel, moneyPanelScale_, MONEY_PANEL_SCALE_DURATION).Id();
  moneyPanelDisable_ = Tweens::Call(*this, flyDuration + MONEY_GAIN_ANIM_DURATION, [this] { DisableMoneyPanel(); }).Id();
}

void LevelManager::DisableMoneyPanel() {
  // Uses the same id as the timer that led here, so CollectableStartFly can cancel the shrinking
  // too, and with it the switching off at its end.
  moneyPanelDisable_ =
      Tweens::Scale(*moneyPanel, Vec3(0), MONEY_PANEL_SCALE_DURATION).OnComplete([this] { moneyPanel->SetActive(false); }).Id();
}

Vec3 LevelManager::GetCollectableFlyTarget() const {
  // The depth is the camera's distance to the plane z = 0: a camera at z -10 gives 10.
  return gameCam->ScreenToWorld(Vec2(coinUI->Position()), -gameCam->object().Position().z);
}

void LevelManager::AddMoney(int amount) {
  if (PlayerController::instance) PlayerController::instance->IncreaseMoney(amount, true);
  // Counted for the report on a win, even when there is no PlayerController to take the money.
  moneyCollected_ += amount;
}

// The end of a round is saved at once, and they would come after it.
void LevelManager::PayFlyingCoins() {
  // This goes through all collectables of the scene, so telling those in flight from the rest is
  // left to Pay.
  for (Collectable* coin : engine::Scenes::Active().GetAll<Collectable>()) coin->Pay();
}

void LevelManager::CheerForCoin() {
  engine::Templates::Make(coinParticles, coinUI.get());
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot("VQ-coins-collected", 0.4f);
  PulsateOnce(*coinUI, 1.3f, 0.55f);
}

// --- pause ----------------------------------------------------------------------------------------

void LevelManager::Pause() {
  // The exchange comes last, so a refused pause doesn't leave the flag set.
  if (hasEnded_ || isLost_ || std::exchange(isPaused_, true)) return;
  inputBeforePause_ = std::exchange(InputAllowed, false);  // the first lesson may still keep it off
  SetActive(pausePopup, true);
  bunny->FadeOut();
  Time::SetScale(0);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PauseEffectsSources();
}

void LevelManager::Resume() {
  // Without a pause before it this does nothing; otherwise it would overwrite InputAllowed with an
  // old value.
  if (!std::exchange(isPaused_, false)) return;
  InputAllowed = inputBeforePause_;
  SetActive(pausePopup, false);
  bunny->FadeIn();
  Time::SetScale(1);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->UnPauseEffectsSources();
}

}  // namespace Jumper
