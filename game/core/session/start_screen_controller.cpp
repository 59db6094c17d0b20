#include "game/core/session/start_screen_controller.h"

#include "game/core/branches.h"
#include "game/core/club_gate.h"
#include "game/core/log.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/save_groups.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/time_away.h"
#include "kit/core/indicators.h"

REGISTER_COMPONENT(StartScreenController)
    .Operation("PauseGame", &StartScreenController::PauseGame)
    .Operation("UnpauseGame", &StartScreenController::UnpauseGame);

void StartScreenController::OnCreated() {
  if (Claim()) pauseTime_ = Time::WallSeconds();
}

void StartScreenController::OnFirstRun() {
  ClubGate::onPlayButtonClicked.Add(*this, [this] { UnpauseGame(); });
  ScenesManagement::onStartLoadingScene.Add(*this, [] { ClubGate::close(); });
  SaveGroups::Add(*this, SaveGroup::BeforePets, [this] { HandOnTime(); });
  RefreshSwitches();
  // The first game scene comes from the intro, not through the scene manager, which therefore knows no previous scene yet.
  const bool first = ScenesManagement::instance->GetPreviousSceneName().empty();
  if (first && ClubGate::open) {
    startScreenActive_ = true;
    if (startScreen) startScreen->SetActive(true);
    HandlePauseActions();
    RefreshSwitches();  // once more: the start screen's own sounds may be heard now
    OpenClub();
  } else {
    GameManager::instance->SetGamePaused(false);
    if (startScreen) startScreen->SetActive(false);
    MuteAllSources(false);
    if (fadeScreen) fadeScreen->alpha = 0;
  }
}

void StartScreenController::OpenClub() {
  ClubGate::setBackgroundOverlay(false);
  ClubGate::open(OPEN_FROM);
}

void StartScreenController::RefreshSwitches() {
  if (Sounds::SoundsController::instance) Sounds::SoundsController::instance->UpdateSoundsStates();
  if (HapticFeedbackController::instance) HapticFeedbackController::instance->UpdateHaptics();
}

void StartScreenController::HandlePauseActions() {
  GameManager::instance->SetGamePaused(true);
  MuteAllSources(true);
}

void StartScreenController::MuteAllSources(bool mute) {
  using namespace Quillon::Indicators;
  if (!mute && !IndicatorManager::GetController(IndicatorType::Sounds).Value()) return;
  for (const auto& source : sourcesToMute)
    if (source) source->mute = mute;
}

// Whoever pauses the game and opens something else at the same time gets the first of the two.
void StartScreenController::PauseGame() {
  const bool isElsewhere = ScenesManagement::instance->IsFading() || ActiveBranch::IsDressupBranchActive() ||
                           ActiveBranch::IsBirthdaySequenceActive();  // a party pauses the game itself, and would never end
  if (isElsewhere || std::exchange(fading_, true)) return;
  startScreenActive_ = true;
  Log::Message("Paused the game");
  GameManager::instance->PlaceAllObjects();
  if (HapticFeedbackController::instance) HapticFeedbackController::instance->UpdateHaptics();
  ClubGate::setBackgroundOverlay(false);
  FadeIn([this] {
    fading_ = false;
    pauseTime_ = Time::WallSeconds();
    OpenClub();
    HandlePauseActions();
    RefreshSwitches();
    DataHandler::instance->SaveAllData();
    if (startScreen) startScreen->SetActive(true);
    FadeOut();
    RoomContract::onResetActions();
  });
}

void StartScreenController::UnpauseGame() {
  if (fading_ || !GameManager::instance->IsGamePaused()) return;
  fading_ = true;
  startScreenActive_ = false;
  Log::Message("Unpaused the game");
  if (HapticFeedbackController::instance) HapticFeedbackController::instance->UpdateHaptics();
  FadeIn([this] {
    fading_ = false;
    GameManager::instance->SetGamePaused(false);
    RefreshSwitches();
    if (startScreen) startScreen->SetActive(false);
    FadeOut();
    MuteAllSources(false);
    TimeAway::Pass(Time::WallSeconds() - pauseTime_);
    RoomContract::onResumed();
  });
}

// The player may never come back from the start screen, so what is saved counts the time until now.
void StartScreenController::HandOnTime() {
  if (ActiveBranch::IsBirthdaySequenceActive()) return;  // paused, but not by this screen
  if (GameManager::instance->IsGamePaused()) TimeAway::Pass(Time::WallSeconds() - pauseTime_);
}

void StartScreenController::FadeIn(std::function<void()> then) { Fade(0, 1, FADE_IN_DURATION, std::move(then)); }
void StartScreenController::FadeOut(std::function<void()> then) { Fade(1, 0, FADE_OUT_DURATION, std::move(then)); }
void StartScreenController::Fade(float from, float to, float duration, std::function<void()> then) {
  if (!fadeScreen) {
    if (then) then();
    return;
  }
  Tweens::Cancel(fadeScreen->object());
  fadeScreen->alpha = from;
  fadeScreen->catchesHits = true;  // no tap goes through a curtain that moves
  Tweens::GroupAlpha(fadeScreen->object(), to, duration).SetEase(Ease::InOutQuad).OnComplete([this, then = std::move(then)] {
    fadeScreen->catchesHits = false;
    if (then) then();
  });
}
