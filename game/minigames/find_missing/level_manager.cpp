/*
 * One level runs here as nested routines. OnFirstRun builds all stages, then PlayLevel plays them
 * in turn and ends with the juicer and the reward. Within PlayStage the steps wait for counters
 * that other code lowers: falling food, taps, landings and rides into the juicer. Taps come in
 * from the items while inputAllowed is true, and wrong ones cost hearts until Lose takes over.
 * hasEnded_ marks a level as won or finally lost, so that it is not paid as lost afterwards.
 */
#include "game/minigames/find_missing/level_manager.h"

#include "game/core/game_settings.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/find_missing/cat_controller.h"
#include "game/minigames/find_missing/difficulty_controller.h"
#include "game/minigames/find_missing/racoon_controller.h"
#include "game/minigames/find_missing/transition_controller.h"
#include "game/minigames/scene/timer_controller.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(LevelManager)
    .Operation("OnPause", &LevelManager::OnPause)
    .Operation("OnResume", &LevelManager::OnResume)
    .Operation("OnWatchAdClicked", &LevelManager::OnWatchAdClicked)
    .Operation("EnableLoseScreen", &LevelManager::EnableLoseScreen)
    .Operation("AnimateCoinGain", &LevelManager::AnimateCoinGain)
    .Operation("SpawnSpecificLevel", &LevelManager::SpawnSpecificLevel);

using engine::Finished;

namespace {

constexpr MiniGames::MiniGame kGame{"Duror Edezu", Stats::TRASH_PANDA_PLAY_TIMES, Stats::TRASH_PANDA_LVL};

void PlayFruitDrop() { Sounds::SoundsController::PlayShot(Format("VQ-findMissing-fruit-drop-{0}", Random::Range(1, 4))); }

}  // namespace

// --- the level ------------------------------------------------------------------------------------

void LevelManager::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  kGame.CountEntry();
  kGame.Report("play_times");
  // One life for each heart image, so lives also serve as an index into the images.
  currentLives_ = static_cast<int>(livesImages.size());
  currentLevel_ = SavedStats::GetStat(Stats::TRASH_PANDA_LVL);
  if (currentLevelText) currentLevelText->Set(std::to_string(currentLevel_ + 1));
  // PlayLevel needs the stages, so they are built before it starts.
  SetupLevel();
  StartRoutine(PlayLevel());
}

void LevelManager::SetupLevel() {
  const LevelCreator& creator = *LevelCreator::instance;
  int offset = 0;  // other foods, for levels that come again
  // Levels played for the first time stay as written; repeated ones keep their saved offset until
  // they are won.
  if (currentLevel_ >= creator.LevelCount()) {
    offset = SavedStats::GetStat(Stats::TRASH_PANDA_LEVEL_SPRITE_OFFSET);
    if (offset == 0) offset = creator.CreateSpriteOffset(0);
  }
  // After a loss the level comes back with other foods, even on its first round. The flag stays
  // until a win, so each new try picks again.
  if (SavedStats::GetStat(Stats::TRASH_PANDA_LVL_WAS_LOST) == 1) offset = creator.CreateSpriteOffset(offset);
  if (offset != 0) SavedStats::SetStat(Stats::TRASH_PANDA_LEVEL_SPRITE_OFFSET, offset);
  actualLevelIndex_ = creator.CalculateActualLevelIndex(currentLevel_);
  for (const SavedStage& saved : creator.GetLevel(actualLevelIndex_).stages) stages_.push_back(creator.MakeStage(saved, offset));
  // The juicer runs after the last stage, so that stage's foods give the colour.
  TransitionController::instance->SetJuiceColor(creator.JuiceColor(stages_.back()));
  // Difficulty goes by the level actually shown, so a repeated level is as hard as it was before.
  RacoonController::instance->InitializeParams(DifficultyController::instance->GetDifficultyParams(actualLevelIndex_));
  BuildStageCounter();
}

void LevelManager::BuildStageCounter() {
  if (!stagesUIContainer || stages_.size() < 2) return;
  for (std::size_t i = 0; i < stages_.size(); ++i) engine::Templates::Make(stagesUIPrefab, stagesUIContainer.get());
}

Routine LevelManager::PlayLevel() {
  for (currentStage_ = 0; currentStage_ < stages_.size(); ++currentStage_) {
    const engine::RoutineHandle stage = StartRoutine(PlayStage(currentStage_ + 1 == stages_.size()));
    co_await Finished(stage);
  }
  // The loop leaves the index one past the end, where CurrentStage() would throw.
  currentStage_ = stages_.size() - 1;
  const engine::RoutineHandle juice = TransitionController::instance->StartRoutine(TransitionController::instance->JuicerSequence());
  co_await Finished(juice);
  WinLevel();
  co_await Seconds(afterWinDelay);
  Sounds::SoundsController::PlayShot("VQ-match2-win");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  // WinLevel has already raised currentLevel_, so the number is right without adding 1: index 4
  // becomes 5 and reads LEVEL 5. EnableLoseScreen has to add it.
  if (gameWonLevelText) gameWonLevelText->Set(Format("LEVEL {0}", currentLevel_));
  SetActive(gameWonPopup, true);
}

// --- a stage --------------------------------------------------------------------------------------

Routine LevelManager::PlayStage(bool isLast) {
  const Stage stage = stages_.at(currentStage_);
  for (const Stage& one : stages_) one.root->SetActive(one.root.get() == stage.root.get());  // foods of other stages would take its taps
  clickedDroppedItems_.clear();
  finalItemsOnTable_.clear();
  ForgetHints();
  std::vector<Ref<InitialItem>> targets;
  // What is not stolen stays on the belt and is already counted for the juicer; the stolen ones
  // join it when they land.
  for (const auto& item : stage.initial) {
    if (item->isTarget) targets.push_back(item);
    else finalItemsOnTable_.emplace_back(item->object());
  }

  // Food falls and rides to its place.
  PrepareHints(0);
  RacoonController* racoon = RacoonController::instance.get();
  racoon->BeginStealingSequence();
  MoveBelt(true);
  // With 1.3 seconds a fall takes 0.39, which leaves 0.91 for the starts: 3 foods follow each
  // other every 0.3 seconds, while 5 would get 0.18 and are held at 0.25.
  const float fall = 0.3f * dropSetupDuration,
              step = std::max(0.25f, (dropSetupDuration - fall) / static_cast<float>(stage.initial.size()));
  // Set before the routines start, as each of them lowers it at its end.
  itemsOnTheWay_ = static_cast<int>(stage.initial.size());
  // The last food of the list falls first, each earlier one a step later.
  for (std::size_t i = 0; i < stage.initial.size(); ++i)
    StartRoutine(FallOntoBelt(stage.initial[stage.initial.size() - 1 - i], step * static_cast<float>(i)));
  co_await Until([this] { return itemsOnTheWay_ == 0; });
  MoveBelt(false);

  // The raccoon takes some of it.
  PrepareHints(static_cast<int>(targets.size()));
  // Two counters with the same start: taps lower the first, landings the second.
  targetsLeft_ = itemsLeftToPlace_ = static_cast<int>(targets.size());
  const engine::RoutineHandle theft = racoon->StartRoutine(racoon->StealItems(targets));
  co_await Finished(theft);
  co_await Seconds(camDelayAfterThrows * 1.5f);

  // After him! All of it has to be found.
  TransitionController* camera = TransitionController::instance.get();
  const engine::RoutineHandle in = camera->StartRoutine(camera->TransitionToBox());
  co_await Finished(in);
  inputAllowed = true;
  // A loss does not end this routine. It goes on waiting here, so after OnWatchAdClicked the
  // search continues with what was already found.
  co_await Until([this] { return targetsLeft_ == 0; });
  const engine::RoutineHandle out = camera->StartRoutine(camera->TransitionOutOfBox());
  co_await Finished(out);

  // It flies home.
  Sounds::SoundsController::Play("VQ-findMissing-fruit-fly");
  for (const auto& item : clickedDroppedItems_) item->FlyBackToTable(droppedItemFlyStartPos, itemFlyUpDuration);
  // Every landing has to be in before the ride, because the landed foods are added to
  // finalItemsOnTable_ on the way.
  co_await Until([this] { return itemsLeftToPlace_ == 0; });
  // A level with one stage has no counter, so the child may be missing.
  if (stagesUIContainer && static_cast<int>(currentStage_) < stagesUIContainer->ChildCount())
    if (Object* done = stagesUIContainer->Child(static_cast<int>(currentStage_)).Find("Done")) done->SetActive(true);

  // And into the juicer. The last of it still falls while the chef goes to the button.
  MoveBelt(true);
  itemsLeftForJuicer_ = static_cast<int>(finalItemsOnTable_.size());
  const int all = itemsLeftForJuicer_;
  for (const auto& item : finalItemsOnTable_) StartRoutine(RideIntoJuicer(item));
  // Before another stage all of it must be gone. In the last stage 5 foods leave the wait when 3
  // remain, and 2 foods when 1 remains: all - 1 makes sure that at least one has gone in. The
  // other rides run on by themselves.
  co_await Until([this, isLast, all] { return itemsLeftForJuicer_ <= (isLast ? std::min(3, all - 1) : 0); });
}

void LevelManager::PrepareHints(int count) {
  for (std::size_t i = 0; i < itemHintsUI.size(); ++i) {
    // Dishes beyond the count are hidden, but reset too, so none keeps a food from the stage
    // before.
    itemHintsUI[i]->object().SetActive(static_cast<int>(i) < count);
    itemHintsUI[i]->ResetHint();
  }
}

const DroppedItem* LevelManager::NextMissing() const {
  for (const auto& item : CurrentStage().dropped) {
    // Compared by object and not by sprite, since two missing foods may look alike.
    const auto isIt = [&](const Ref<DroppedItem>& found) { return found.get() == item.get(); };
    if (item->isTarget && std::none_of(clickedDroppedItems_.begin(), clickedDroppedItems_.end(), isIt)) return item.get();
  }
  return nullptr;
}

void LevelManager::ForgetHints() {
  // Runs at the start of a stage and after each find, so the waiting time counts from the last
  // success.
  timeSinceFound_ = 0;
  SetActive(thought, false);
  for (const auto& item : CurrentStage().dropped) SetActive(item->hand, false);
}

// First the chef thinks of it, then a hand points at it. In the very first search both are there at once: it is the lesson.
void LevelManager::HelpWhoIsAtALoss() {
  if (!inputAllowed || isPaused) return;
  timeSinceFound_ += Time::Delta();
  const DroppedItem* missing = NextMissing();
  // Without a thought object the hand stays away too.
  if (!missing || !thought) return;
  // The picture is chosen only while the thought is hidden. ForgetHints hides it after a find, and
  // the next frame that qualifies shows the next missing food.
  if (!thought->IsActive() && (currentLevel_ < LevelCreator::TUTORIAL_LEVEL_COUNT || timeSinceFound_ >= TIME_TO_THINK)) {
    thoughtImage->sprite = missing->GetSprite();
    thought->SetActive(true);
  }
  if ((currentLevel_ == 0 && currentStage_ == 0) || timeSinceFound_ >= TIME_TO_SHOW_HAND) SetActive(missing->hand, true);
}

// --- the belt -------------------------------------------------------------------------------------

Routine LevelManager::FallOntoBelt(Ref<InitialItem> item, float after) {
  Object& food = item->object();
  // The place has to be read before the food is moved up to dropPos.
  const Vec3 place = food.Position();
  const float fall = 0.3f * dropSetupDuration;
  food.SetPosition({dropPos, 0});
  item->SetShadowActive(false);
  co_await Seconds(after);
  Tweens::MoveY(food, place.y, fall).SetEase(Ease::InQuad);
  co_await Seconds(fall);
  PlayFruitDrop();
  conveyor->SetAnimation("01land", 1);
  item->SetShadowActive(true);
  co_await Seconds(Ride(food, place.x));
  // Puts the food exactly on its place, whatever the tweens have left over.
  food.SetPosition(place);
  --itemsOnTheWay_;
}

float LevelManager::Ride(Object& item, float toX) {
  // Speed is the same for every distance: 12 units at speed 8 take 1.5 seconds. The caller waits
  // for the returned time.
  const float seconds = std::abs(toX - item.Position().x) / conveyorSpeed;
  Tweens::MoveX(item, toX, seconds);
  return seconds;
}

Routine LevelManager::RideIntoJuicer(Ref<Object> item) {
  // All foods start together at one speed, so those nearest to the edge fall in first.
  co_await Seconds(Ride(*item, conveyorEdgePosX));
  if (auto* area = item->Get<Collider>()) area->SetEnabled(false);
  // The list holds foods from the belt and from the box, so the shadow is reached through their
  // common base.
  for (auto* food : item->GetAll<Item>()) food->SetShadowActive(false);
  Tweens::RotateEuler(*item, {0, 0, -30}, 0.5f);
  Tweens::Scale(*item, item->LocalScale() * 0.4f, 0.5f);
  // Sideways it slows down while downwards it speeds up, which bends the path into an arc.
  Tweens::MoveX(*item, juicerInsidePos.x, 0.5f).SetEase(Ease::OutQuad);
  Tweens::MoveY(*item, juicerInsidePos.y, 0.5f).SetEase(Ease::InQuad);
  // The two waits add up to the 0.5 seconds of the tweens, with the sound halfway.
  co_await Seconds(0.25f);
  PlayFruitDrop();
  co_await Seconds(0.25f);
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  juicer->SetAnimation("01gulp", 1);
  item->SetActive(false);
  // Whichever food is last stops the belt, in the last stage possibly after PlayStage has ended.
  if (--itemsLeftForJuicer_ == 0) MoveBelt(false);
}

void LevelManager::MoveBelt(bool on) {
  conveyor->SetAnimation(on ? "run" : "idle", 0).SetLoop();
  // Set after SetAnimation, on the entry now playing; speed 8 plays it 3.2 times as fast.
  if (on) conveyor->CurrentEntry()->speed = conveyorSpeed / 2.5f;  // it was drawn for 2.5 units a second
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!sounds) return;
  if (on) sounds->PlayOnce("VQ-findMissing-conveyor", true, conveyorAudioSource.get());
  else sounds->StopPlaying("VQ-findMissing-conveyor", conveyorAudioSource.get());
}

// --- taps in the box ------------------------------------------------------------------------------

void LevelManager::OnCorrectItemClicked(DroppedItem& item) {
  --targetsLeft_;
  // From here on NextMissing passes over this item, and PlayStage will fly it home.
  clickedDroppedItems_.emplace_back(item);
  Sounds::SoundsController::PlayShot("VQ-findMissing-click-item-correct");
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  RacoonController::instance->ReactToCorrectClick();
  CatController::instance->ReactToCorrectClick();
  for (const auto& hint : itemHintsUI) {
    // Dishes fill in the order of the finds: the first one that is shown and still covered takes
    // the food, whichever it is.
    if (!hint->CanBeRevealed() || !hint->object().IsActive()) continue;
    hint->RevealItem(item.GetSprite());
    if (!itemRevealParticles.empty()) engine::Templates::Make(itemRevealParticles, &hint->object());
    break;
  }
  // Closed at once and not when PlayStage wakes, so that no late tap costs a heart while the
  // camera leaves.
  if (targetsLeft_ == 0) inputAllowed = false;
  ForgetHints();
}

void LevelManager::OnWrongItemClicked() {
  Sounds::SoundsController::PlayShot("VQ-findMissing-click-item-wrong");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  RacoonController::instance->ReactToWrongClick();
  CatController::instance->ReactToWrongClick();
  // Lowered first, then used as the index: with 3 lives the first mistake breaks heart 2, the last
  // in the list.
  Image& heart = *livesImages.at(static_cast<std::size_t>(--currentLives_));
  heart.overrideSprite = brokenHeartImage;
  PulsateOnce(heart.object(), 1.6f, 0.5f);
  Tweens::Alpha(heart.object(), 0.5f, 0.5f);
  // The thought can come with the next frame, and the hand at most 5 seconds later; a longer wait
  // is kept.
  timeSinceFound_ = std::max(timeSinceFound_, TIME_TO_THINK);  // who errs is at a loss
  if (currentLives_ == 0) StartRoutine(Lose());
}

void LevelManager::ItemPlacedBackToTable(DroppedItem& item) {
  --itemsLeftToPlace_;
  finalItemsOnTable_.emplace_back(item.object());
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayRandom("VQ-match2-tile-pop", 0.4f);  // often three at once
  if (!itemPlacedParticles.empty()) engine::Templates::Make(itemPlacedParticles, &item.object());
}

// --- won or lost ----------------------------------------------------------------------------------

void LevelManager::CalculateRewards(bool hasWon) {
  int amount = 5;
  if (hasWon) {
    const Difficulty difficulty = DifficultyController::instance->GetLevelDifficulty(actualLevelIndex_);
    const float base = difficulty == Difficulty::Easy ? 27.0f : difficulty == Difficulty::Medium ? 35.0f : 44.0f;
    // The lives left add 1 to 1.5 coins each, rounded up: Medium with 3 lives gives 38 to 40. A
    // loss stays at 5.
    amount = std::max(10, static_cast<int>(std::ceil(base + Random::Range(1.0f, 1.5f) * static_cast<float>(currentLives_))));
  }
  // The modifier comes last and fractions are cut off: 39 times 1.5 is 58.
  rewardAmount_ = static_cast<int>(static_cast<float>(amount) * GameSettings::GetTrashPandaRewardModifier());
}

void LevelManager::WinLevel() {
  // From now on pausing, the extra heart and the lose screen do nothing.
  hasEnded_ = true;
  SavedStats::SetStat(Stats::TRASH_PANDA_LEVEL_SPRITE_OFFSET, 0);
  SavedStats::SetStat(Stats::TRASH_PANDA_LVL_WAS_LOST, 0);
  // The reward must be known before it is handed to the doubling and booked.
  CalculateRewards(true);
  if (doubleCoinsController) doubleCoinsController->currentReward = rewardAmount_;
  kGame.BookWin(++currentLevel_, rewardAmount_, playTime_);
}

Routine LevelManager::Lose() {
  inputAllowed = false;
  Sounds::SoundsController::PlayShot("VQ-match2-lose");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  RacoonController::instance->HideFromBox(afterLoseDelay);
  CatController::instance->HideFromBox(afterLoseDelay);
  co_await Seconds(afterLoseDelay);
  // The extra heart is offered once; after it the next loss goes straight to the end.
  if (additionalMovesGiven_) EnableLoseScreen();
  else SetActive(noMoreLivesPopup, true);
}

void LevelManager::EnableLoseScreen() {
  if (std::exchange(hasEnded_, true)) return;  // paid once
  CalculateRewards(false);
  SetActive(noMoreLivesPopup, false);
  MiniGames::MiniGame::PayConsolation(rewardAmount_);
  // SetupLevel reads this at the next try and chooses other foods.
  SavedStats::SetStat(Stats::TRASH_PANDA_LVL_WAS_LOST, 1);
  kGame.Report("session_time_lost", static_cast<int>(playTime_));
  if (gameOverLevelText) gameOverLevelText->Set(Format("LEVEL {0}", currentLevel_ + 1));
  SetActive(gameOverPopup, true);
}

void LevelManager::OnWatchAdClicked() {
  // hasEnded_ is asked first, so a call after the end does not use up the extra heart.
  if (hasEnded_ || std::exchange(additionalMovesGiven_, true)) return;
  if (TimerController::instance) TimerController::instance->ResetTimer();
  SetActive(noMoreLivesPopup, false);
  currentLives_ = 1;
  // One life means index 0, which is also the heart that broke last.
  Image& heart = *livesImages.front();
  // The fading and pulsing of the last mistake may still run and would work against the new look.
  Tweens::Cancel(heart.object());
  heart.overrideSprite = {};
  heart.color = {};
  heart.object().SetLocalScale(Vec3(0));
  Tweens::Scale(heart.object(), Vec3(1), 0.5f).SetEase(Ease::OutBack);
  RacoonController::instance->ShowInsideBox();
  CatController::instance->ShowInsideBox();
  // PlayStage is still waiting for the remaining targets, so opening the input is enough to go on.
  inputAllowed = true;
}

void LevelManager::OnNextLevelClicked() { ScenesManagement::instance->LoadScene(Scenes::FindMissingObjects, true); }

// The level is only written to the stats; the reloaded scene reads it in OnFirstRun. Negative
// numbers become the first level.
void LevelManager::SpawnSpecificLevel(int level) {
  SavedStats::SetStat(Stats::TRASH_PANDA_LEVEL_SPRITE_OFFSET, 0);
  SavedStats::SetStat(Stats::TRASH_PANDA_LVL_WAS_LOST, 0);
  SavedStats::SetStat(Stats::TRASH_PANDA_LVL, std::max(0, level));
  OnNextLevelClicked();
}

void LevelManager::AnimateCoinGain() {
  // Both texts show the same reward, but only one on a visible screen counts up.
  for (const auto* text : {&rewardText, &rewardGameOverText})
    if (*text && (*text)->object().IsActiveInHierarchy()) (*text)->CountUpTo(rewardAmount_);
}

// --- pause ----------------------------------------------------------------------------------------

void LevelManager::OnFrame() {
  // Time spent in the pause is left out of the reported play time.
  if (!isPaused) playTime_ += Time::Delta();
  HelpWhoIsAtALoss();
}

void LevelManager::OnPause() {
  // isPaused is exchanged last, so a refused pause leaves it false and OnResume has nothing to
  // undo.
  if (hasEnded_ || currentLives_ == 0 || std::exchange(isPaused, true)) return;  // chef and raccoon are leaving, and would come back
  SetActive(pausePopup, true);
  Time::SetScale(0);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PauseEffectsSources();
  CatController::instance->Fade(0);
  if (TransitionController::instance->IsInsideBox()) CatController::instance->HideFromBox(0.1f);
}
void LevelManager::OnResume() {
  // Without a pause before it nothing happens, so a stray call neither changes the time scale nor
  // brings the chef back.
  if (!std::exchange(isPaused, false)) return;
  SetActive(pausePopup, false);
  Time::SetScale(1);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->UnPauseEffectsSources();
  CatController::instance->Fade(1);
  if (TransitionController::instance->IsInsideBox()) CatController::instance->ShowInsideBox();
}

}  // namespace FindMissingObjects
