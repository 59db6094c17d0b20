/*
 * Takes the player through rounds: spawns a level, decides when the attempt is over, pays and
 * shows the end screens. SpawnLevel clears the old board and resets the flags, and from then on
 * CheckGameStatus judges the attempt. A win is booked at once and LevelWon plays the celebration.
 * A loss goes through LevelLost, which first offers extra moves and books nothing until they are
 * declined or used up. attemptEnded_, additionalMovesGiven_ and isGamePaused are shared by these
 * paths and decide which buttons still work.
 */
#include "game/minigames/match2/level_manager.h"

#include "game/core/game_settings.h"
#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/match2/hint_controller.h"
#include "game/minigames/match2/match2_data_handler.h"
#include "game/minigames/match2/pet_controller.h"
#include "game/minigames/scene/goal_ui_container.h"
#include "game/minigames/scene/timer_controller.h"

namespace Match2 {

REGISTER_COMPONENT(LevelManager)
    .Operation("OnWatchAdClicked", &LevelManager::OnWatchAdClicked)
    .Operation("ShowEndScreen", &LevelManager::ShowEndScreen)
    .Operation("SpawnSpecificLevel", &LevelManager::SpawnSpecificLevel)
    .Operation("RestartLevel", &LevelManager::RestartLevel)
    .Operation("Pause", &LevelManager::Pause)
    .Operation("Resume", &LevelManager::Resume)
    .Operation("AnimateCoinGainWin", &LevelManager::AnimateCoinGainWin)
    .Operation("AnimateCoinGainGameOver", &LevelManager::AnimateCoinGainGameOver);

namespace {

constexpr MiniGames::MiniGame kGame{"Match2", Stats::MATCH2_PLAY_TIMES};
constexpr MiniGames::MiniGame kDifficultLevels{"Match2 Difficult Levels", Stats::MATCH2_PLAY_TIMES};

// Counts may fall below zero and still be met. With no goals at all this is true.
bool IsWon(const GoalCounts& goals) {
  return std::all_of(goals.begin(), goals.end(), [](auto& goal) { return goal.second < 1; });
}

}  // namespace

// --- what a round pays ----------------------------------------------------------------------------

// In single precision, as it always was: some sums lie just beside a whole coin.
void LevelManager::RewardData::CalculateReward() {
  const auto base = [this] {
    if (currentLevel == 7 || currentLevel == 8) return 18.0f;
    return levelParams.difficulty == Difficulty::Easy ? 7.0f : levelParams.difficulty == Difficulty::Medium ? 12.0f : 19.0f;
  };
  const float modifier = GameSettings::GetMatch2RewardModifier();
  // Rounded up before the modifier, cut off after it. A Hard level with 3 turns left gives (19 +
  // 1.05) * 2 = 40.1, so 41; a modifier of 1.5 makes 61.5, paid as 61.
  const int raw = static_cast<int>(std::ceil((base() + static_cast<float>(turnsLeft) * 0.35f) * 2));
  reward = static_cast<int>(static_cast<float>(std::max(10, raw)) * modifier);
  // These replace the sum worked out above. currentLevel counts from 0 and is still the level just
  // won, so 99 is shown to the player as level 100; its reward ignores the modifier.
  if (currentLevel == 0) reward = static_cast<int>(25 * modifier);
  if (currentLevel == 3 || currentLevel == 9) reward = static_cast<int>(50 * modifier);
  if (currentLevel == 99) reward = 100;
}

// --- levels ---------------------------------------------------------------------------------------

void LevelManager::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  engine::Screen::onResized.Add(*this, [this] { SetupCamera(engine::Screen::Aspect()); });
  powerupContainer_ = Object::Create("[Powerup Clones Container]");
  if (auto* generator = LevelGenerator::instance.get()) {
    generator->levelData = Match2DataHandler::LoadLevelData();
    currentLevel = generator->levelData ? generator->levelData->currentLevel : 0;
  }
  kGame.CountEntry();
  PrepareNewLevel();
}

void LevelManager::OnFrame() {
  if (!isGamePaused) playTime_ += Time::Delta();
}

void LevelManager::PrepareNewLevel() {
  SetActiveGameCanvas(true);
  DisableGameOverCanvas();
  kGame.Report("play_times");
  SpawnLevel(false);
}

// A lost level comes back as it was because the record still holds it. After a win currentLevel
// has moved on, so this brings the next one.
void LevelManager::RestartLevel() { PrepareNewLevel(); }

void LevelManager::SpawnSpecificLevel(int level) {
  currentLevel = level;
  SetActiveGameCanvas(true);
  DisableGameOverCanvas();
  SpawnLevel(true);
}

void LevelManager::SpawnLevel(bool isNew) {
  LevelGenerator* generator = LevelGenerator::instance.get();
  if (!generator) return;
  // An ending that is still waiting would otherwise go on to open its screen over the new level.
  ending_.Stop();
  attemptEnded_ = additionalMovesGiven_ = isGamePaused = false;
  playTime_ = 0;
  if (pupCanvasGroup) pupCanvasGroup->interactable = true;
  if (HintController::instance) HintController::instance->DisableHint();
  if (PetController::instance) PetController::instance->OnNewLevel();
  // Asked before the level is made, since GenerateLevel makes the record hold it.
  if (isNew || !generator->levelData || !generator->levelData->Holds(currentLevel)) {  // losses count for one level
    SavedStats::SetStat(Stats::MATCH2_LEVEL_LOSE_COUNTER, 0);
    SavedStats::SetStat(Stats::MATCH2_LEVEL_LOST_AFTER_AD_EVENT_SENT, 0);
  }
  // Must come before MakeBoardRoot, which overwrites the references to the old roots.
  ClearScene();
  Object& tiles = MakeBoardRoot(tilesParent_, "[Tiles]");
  Object& backgrounds = MakeBoardRoot(backgroundTilesParent_, "[Background tiles]");
  spawnedLevel = isNew ? generator->CreateNewLevel(currentLevel) : generator->GenerateLevel(currentLevel);
  if (!spawnedLevel) return;
  if (overrideLayout && levelLayout) spawnedLevel->tilesLines = generator->GetTileLines(*levelLayout);
  spawnedLevel->InitializeLevel(turnsLeftText, nullptr, tiles, backgrounds, powerupClones_);
  SetActive(boardFrame, true);
  if (currentLevel < LEVELS_WITH_LESSON) spawnedLevel->EnableTutorial();
  SetupCamera(engine::Screen::Aspect());
  // The kept power-ups were handed to InitializeLevel above, so the copies can go now. The
  // exchange empties the list for the next win.
  for (const auto& kept : std::exchange(powerupClones_, {}))
    if (kept) kept->object().Destroy();
  gameInputAllowed = true;
  if (currentLevelText) currentLevelText->Set(std::to_string(currentLevel + 1));
  for (const auto* text : {&gameOverLevelText, &gameWinLevelText})
    if (*text) (*text)->Set(Format("LEVEL {0}", currentLevel + 1));
}

Object& LevelManager::MakeBoardRoot(Ref<Object>& root, const char* name) {
  root = Object::Create(name);
  return *root;
}

void LevelManager::ClearScene() {
  for (const auto* one : {&tilesParent_, &backgroundTilesParent_})
    if (*one) (*one)->Destroy();
  if (spawnedLevel) spawnedLevel->object().Destroy();
}

Tiles LevelManager::PowerupExamples(const std::vector<TemplateName>& templates) const {
  Tiles examples;
  for (const std::string& name : templates)
    if (const Ref<Tile> tile = LevelGenerator::instance->Example(name)) examples.push_back(tile);
  return examples;
}

// --- how things stand -----------------------------------------------------------------------------

void LevelManager::CheckGameStatus(int turnsLeft, const GoalCounts& goals, int powerupsCreated) {
  const bool won = IsWon(goals);
  // Meeting the goals with the last turn is a win. Once decided, later calls do nothing until a
  // new level or extra moves clear the flag.
  if (attemptEnded_ || (!won && turnsLeft > 0)) return;
  attemptEnded_ = true;
  gameInputAllowed = false;
  spawnedLevel->EndHints();
  if (!won) {
    ending_ = StartRoutine(LevelLost(goals));
    return;
  }
  RewardData reward{.turnsLeft = turnsLeft, .powerupsCreated = powerupsCreated, .currentLevel = currentLevel};
  if (const auto& data = LevelGenerator::instance->levelData) reward.levelParams = data->levelConfig.levelParams;
  reward.CalculateReward();
  // Booked before the celebration, so that leaving during it does not lose the win.
  BookWin(reward);
  ending_ = StartRoutine(LevelWon());
}

void LevelManager::BookWin(const RewardData& reward) {
  rewardData_ = reward;
  // Raised together with the record's own level. The call to kGame gets the new value, which is
  // the won level's number as players see it.
  ++currentLevel;
  LevelGenerator::instance->OnLevelComplete();
  kGame.BookWin(currentLevel, reward.reward, playTime_);
  if (doubleCoinsController) {
    doubleCoinsController->Initialize();
    doubleCoinsController->currentReward = reward.reward;
  }
}

Routine LevelManager::LevelWon() {
  if (PetController::instance) PetController::instance->Cheer();
  co_await Seconds(onFinishDelay);
  co_await Until([this] { return !isGamePaused; });
  // The copies must be taken before the destroy sequence clears the board.
  KeepPowerups();
  spawnedLevel->StartRoutine(spawnedLevel->TileDestroySequence(destroySequenceDuration));
  co_await Seconds(destroySequenceDuration);
  if (rewardText) rewardText->Show(0);
  Sounds::SoundsController::PlayShot("VQ-match2-win");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  co_await Finished(StartRoutine(EndScreenPopup(winScreen)));
}

// The goals are a copy because the routine outlives the call in CheckGameStatus; a reference could
// dangle after the first wait.
Routine LevelManager::LevelLost(GoalCounts goals) {
  co_await Seconds(onFinishDelay);
  co_await Until([this] { return !isGamePaused; });
  Sounds::SoundsController::PlayShot("VQ-match2-lose");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  ShowMissing(goals);
  // Nothing is booked yet: the player can take the extra moves or go on to ShowEndScreen.
  if (!additionalMovesGiven_) {
    co_await Finished(StartRoutine(EndScreenPopup(outOfMovesScreen)));
    co_return;
  }
  // Reported once for a level, however often it is lost; SpawnLevel resets the mark for another
  // level.
  if (SavedStats::GetStat(Stats::MATCH2_LEVEL_LOST_AFTER_AD_EVENT_SENT) == 0) {
    SavedStats::SetStat(Stats::MATCH2_LEVEL_LOST_AFTER_AD_EVENT_SENT, 1);
    kDifficultLevels.Report(Format("{0}_level_lost_after_ad", currentLevel + 1));
  }
  BookLoss();
  co_await Finished(StartRoutine(EndScreenPopup(gameOverScreen)));
}

// The power-ups that are left come along to the next level.
void LevelManager::KeepPowerups() {
  // The copies hang below a container that ClearScene does not touch, so they outlast the old
  // board. They stay inactive and carry their column and line along.
  for (const auto& powerup : spawnedLevel->GetCurrentPowerups()) {
    Object& copy = Object::Clone(powerup->object(), powerupContainer_.get());
    copy.SetActive(false);
    Tile* tile = copy.Get<Tile>();
    tile->UpdateIndex(powerup->columnIndex, powerup->lineIndex);
    powerupClones_.emplace_back(tile);
  }
}

void LevelManager::ShowMissing(const GoalCounts& goals) {
  for (const auto& slot : endScreenGoals) SetActive(slot, false);
  // Goals already met take no slot: open amounts of 0, 3 and 2 fill the first slot with 3 and the
  // second with 2. Goals beyond the last slot are not shown.
  std::size_t next = 0;
  for (const auto& [type, amount] : goals) {
    if (amount < 1 || next >= endScreenGoals.size()) continue;
    const Ref<Object>& slot = endScreenGoals[next++];
    if (!slot) continue;
    slot->SetActive(true);
    if (Object* picture = slot->Find("Image")) picture->Get<Image>()->sprite = spawnedLevel->GetGoalSprite(type);
    if (Text* number = slot->GetInChildren<Text>(true)) number->Set(std::to_string(amount));
  }
}

// --- lost -----------------------------------------------------------------------------------------

void LevelManager::ShowEndScreen() {
  if (!attemptEnded_ || !outOfMovesScreen || !outOfMovesScreen->IsActive()) return;
  // Hiding the screen makes a second click fail the check above, so the loss is booked once.
  SetActive(outOfMovesScreen, false);
  BookLoss();
  SetActive(gameOverScreen, true);
}

void LevelManager::BookLoss() {
  rewardData_ = RewardData{};
  MiniGames::MiniGame::PayConsolation(RewardData::LOSE_REWARD);
  if (rewardGameOverText) rewardGameOverText->Show(0);
  kGame.Report("session_time_lost", static_cast<int>(playTime_));
  // Counts up over the attempts at one level, so the report goes out at the second loss and at
  // each one after it.
  const int losses = SavedStats::GetStat(Stats::MATCH2_LEVEL_LOSE_COUNTER) + 1;
  SavedStats::SetStat(Stats::MATCH2_LEVEL_LOSE_COUNTER, losses);
  if (losses >= 2) kDifficultLevels.Report(Format("{0}_level_lost_twice_or_more", currentLevel + 1));
}

void LevelManager::OnWatchAdClicked() {
  if (!attemptEnded_ || additionalMovesGiven_ || !outOfMovesScreen || !outOfMovesScreen->IsActive()) return;
  additionalMovesGiven_ = true;
  // Lets CheckGameStatus end the attempt again; additionalMovesGiven_ stays set, so the next loss
  // is final.
  attemptEnded_ = false;
  if (TimerController::instance) TimerController::instance->ResetTimer();
  SetActiveSceneObjects(true);
  SetActiveGameCanvas(true);
  DisableGameOverCanvas();
  spawnedLevel->MakePlayable();
  spawnedLevel->turnsLeft = 0;
  spawnedLevel->IncreaseTurnsLeft(EXTRA_TURNS);
  spawnedLevel->EnableGoals();
  gameInputAllowed = true;
}

// --- pause ----------------------------------------------------------------------------------------

// What is decided already plays to its end.
void LevelManager::Pause() {
  // A second pause would store false as the input state, and Resume could then not give input
  // back.
  if (attemptEnded_ || isGamePaused) return;
  inputBeforePause_ = std::exchange(gameInputAllowed, false);
  isGamePaused = true;
  if (pupCanvasGroup) pupCanvasGroup->interactable = false;
  SetActive(pauseScreen, true);
}
void LevelManager::Resume() {
  if (!std::exchange(isGamePaused, false)) return;
  gameInputAllowed = inputBeforePause_ && !attemptEnded_;  // the last turn may have ended it meanwhile
  if (pupCanvasGroup) pupCanvasGroup->interactable = true;
  SetActive(pauseScreen, false);
}

}  // namespace Match2
