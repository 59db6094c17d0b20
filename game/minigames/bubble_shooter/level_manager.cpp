/*
 * Runs a level from its set-up to the win or the loss. The first run picks the level and builds
 * its layout, ball and goals. After that OnFrame turns taps into a wish and the wish into a throw,
 * Release lets the ball go after a delay, and OnLateFrame works out the force that both the dotted
 * line and the next throw use. Balls and targets report back, and their reports end in
 * CheckGameStatus, which decides the outcome. While gamePaused_ is set, by a pause or by the end
 * of the level, no taps are handled; canThrow_ is off between a throw and its release.
 */
#include "game/minigames/bubble_shooter/level_manager.h"

#include <set>

#include "game/core/game_settings.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/screen_fitting.h"
#include "game/minigames/bubble_shooter/aim_controller.h"
#include "game/minigames/bubble_shooter/ball.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/scene/timer_controller.h"
#include "kit/core/saved_data.h"

namespace MiniGames::BubbleShooter {

// Before the aim: on release it asks whether somebody was aiming, and only then the aim is over.
REGISTER_COMPONENT(LevelManager)
    .Operation("OnPause", &LevelManager::OnPause)
    .Operation("OnResume", &LevelManager::OnResume)
    .Operation("GiveAdditionalMovesForAd", &LevelManager::GiveAdditionalMovesForAd)
    .Operation("EnableLoseScreen", &LevelManager::EnableLoseScreen)
    .Operation("SendLoseEvent", &LevelManager::SendLoseEvent)
    .Operation("AnimateCoins", &LevelManager::AnimateCoins)
    .Operation("PlaySpecificLevel", &LevelManager::PlaySpecificLevel)
    .Check([](auto& manager, auto& context) { manager.CheckLevels(context); })
    .Priority(-10);

namespace {

constexpr MiniGame kGame{"Bubble Shooter", Stats::BUBBLE_SHOOTER_PLAY_TIMES, Stats::CURRENT_BUBBLE_SHOOTER_LVL};

int Bonus(Level::Difficulty difficulty) {
  switch (difficulty) {
    case Level::Difficulty::Easy: return 15;
    case Level::Difficulty::Medium: return 25;
    case Level::Difficulty::Hard: return 30;
  }
  return 0;
}
// The cast drops the fraction: 5 coins with a modifier of 1.5 become 7.
int Coins(int amount) { return static_cast<int>(GameSettings::GetBubbleShooterRewardModifier() * static_cast<float>(amount)); }

}  // namespace

// --- the level ------------------------------------------------------------------------------------

void LevelManager::OnFirstRun() {
  MiniGameBaseManager::OnFirstRun();
  const int played = std::max(0, SavedStats::GetStat(Stats::CURRENT_BUBBLE_SHOOTER_LVL));
  visibleLevelIndex_ = played + 1;
  // The saved count serves as an index from zero, while the number on the screen is one higher.
  // Without levels the index is -1, SetupLevel is skipped, and currentLevel_ stays null, which
  // OnFrame checks.
  currentLevelIndex_ = played < static_cast<int>(levels.size()) ? played : GetLevelIndex(played);
  if (currentLevelIndex_ >= 0) SetupLevel();
  kGame.CountEntry();
  kGame.Report("play_times");
}

// Past the end each place goes on with levels as hard as its own, taken in turn from there to the end of the list.
int LevelManager::GetLevelIndex(int played) const {
  const int count = static_cast<int>(levels.size());
  if (count == 0) {
    engine::Log::Error("Loop count maxed out!", Name());
    engine::Log::Error("Level not found!", Name());
    return -1;
  }
  std::vector<int> alike;
  // With 10 levels and 23 played the search starts at index 3. If 3, 5 and 8 are equally hard, 23
  // / 10 = 2 picks index 8. The list is never empty, as the starting level matches itself.
  for (int i = played % count; i < count; ++i)
    if (levels[static_cast<std::size_t>(i)].difficulty == levels[static_cast<std::size_t>(played % count)].difficulty) alike.push_back(i);
  return alike[static_cast<std::size_t>(played / count) % alike.size()];
}

void LevelManager::SetupLevel() {
  currentLevel_ = &levels[static_cast<std::size_t>(currentLevelIndex_)];
  for (const auto& text : levelTexts)
    if (text) text->Set(Format("LEVEL {0}", visibleLevelIndex_));
  if (difficultyText) difficultyText->Set(Format("({0})", EnumName(currentLevel_->difficulty)));
  ballsLeft_ = currentLevel_->ballsAmount;
  level_ = engine::Templates::Make(currentLevel_->layout, layoutParent.get());
  // Kept so that each change of the aspect starts from the layout's own scale and not from the
  // last result.
  if (level_) initialLevelScale_ = level_->LocalScale();
  engine::Templates::Make(currentLevel_->background);
  AdjustScaleToAspect(engine::Screen::Aspect());
  AspectRatioListener::AddAspectChangeCallback(*this, [this](float aspect) { AdjustScaleToAspect(aspect); });
  InstantiateNewBall();
  PrepareGoals();
  // The goals must be in goalsList_ by now: an empty list counts as complete, and with no ball in
  // play that would be a win at once. Rest comes after it because it reads goalComplete_.
  CheckGameStatus();
  Rest();
}

void LevelManager::AdjustScaleToAspect(float aspect) {
  // The root makes the layout shrink less than the screen narrows: an aspect of 0.5625 gives a
  // factor of 0.75.
  if (level_) level_->SetLocalScale(initialLevelScale_ * (std::sqrt(aspect) * levelScaleModifier));
}

// The next level is the same scene loaded again; OnFirstRun then picks the level from the saved
// count.
void LevelManager::OnNextLevelClicked() { ScenesManagement::instance->LoadScene(Scenes::BubbleShooter, true); }

// Counts from zero, so 0 opens the one shown as LEVEL 1. The reload is needed because the stat is
// read in OnFirstRun.
void LevelManager::PlaySpecificLevel(int level) {
  SavedStats::SetStat(Stats::CURRENT_BUBBLE_SHOOTER_LVL, std::max(0, level));
  ScenesManagement::instance->ReloadCurrentScene();
}

void LevelManager::SetCompanion(Companion::MinigameCompanionController& companion) {
  const bool walks = companion.movementType == Companion::CompanionMovementType::Walking;
  const bool inRoom = currentLevel_ && currentLevel_->background.ends_with(BACKGROUND_NAME_ONE);
  const Ref<Object>& place = walks ? (inRoom ? sitPosOne : sitPosTwo) : (inRoom ? flyPosOne : flyPosTwo);
  if (!place) return;
  place->SetActive(true);
  companion.object().SetParent(place.get(), false);
  companion.object().SetLocalPosition(Vec3(0));
  little_ = companion.object().GetInChildren<AnimationsController>();
  // Past this point there is just the walker in the room, for whom the cat moves to another spot.
  if (!little_ || !walks || !inRoom) return;
  little_->SetAnimation("06shadowOff", 6).SetLoop();  // the cushion has its own
  little_->GetSkeletonAnimation()->order = 1;
  animationsController->object().SetLocalPosition(catPosWithWalkComp);
}

// Each kind of fruit has one place on the sign.
void LevelManager::CheckLevels(engine::ReadContext& context) const {
  if (levels.empty()) context.Problem("there are no levels");
  for (std::size_t i = 0; i < levels.size(); ++i) {
    std::set<std::string> kinds;
    for (const GoalInfo& info : levels[i].goals) kinds.insert(info.goal.Name());
    // A set drops repeated names: three goals of two kinds leave 2, which is less than 3. An empty
    // name is a goal that points to no kind.
    if (kinds.empty() || kinds.size() < levels[i].goals.size() || kinds.contains(""))
      context.Problem(Format("level {0} asks for nothing, or twice for the same", i + 1));
  }
}

// --- goals ----------------------------------------------------------------------------------------

const GoalInfo& LevelManager::GetGoalInfo(int goalIndex) const {
  return currentLevel_->goals.at(static_cast<std::size_t>(Clamp(goalIndex, 0, static_cast<int>(currentLevel_->goals.size()) - 1)));
}

void LevelManager::PrepareGoals() {
  // The map is keyed by the type, and emplace keeps the first entry, so a second goal of the same
  // type would not add to the amount.
  for (const GoalInfo& info : currentLevel_->goals) goalsList_.emplace(info.goal->targetType, info.amount);
  for (std::size_t i = 0; i < goalSlots.size(); ++i) SetActive(goalSlots[i], i < currentLevel_->goals.size());
  for (std::size_t i = 0; i < goalsThumbnailsLost.size(); ++i)
    if (Object* slot = goalsThumbnailsLost[i]->object().Parent()) slot->SetActive(i < currentLevel_->goals.size());
  UpdateUserInterface(true);
}

void LevelManager::UpdateUserInterface(bool initial) {
  for (std::size_t i = 0; i < currentLevel_->goals.size() && i < goalsAmountsTexts.size(); ++i) {
    const Goal& goal = *currentLevel_->goals[i].goal;
    const int left = goalsList_.at(goal.targetType);
    const std::string before = goalsAmountsTexts[i]->text, now = left > 0 ? std::to_string(left) : "";
    // The text on the sign serves as the memory of the last state. From "3" to "2" the slot
    // bounces, from "1" to empty it is cheered as well. Once empty it stays quiet, even if more
    // fruits of that kind are hit.
    if (!initial && !before.empty() && before != now) {
      goalsAnimators[i]->PerformTween(0);
      if (now.empty()) CheerForGoal(goalsAnimators[i]->object());
    }
    goalsAmountsTexts[i]->Set(now);
    goalsAmountsTexts[i]->object().Parent()->SetActive(left > 0);
    goalsAmountsTextsLost[i]->Set(now);
    goalsThumbnails[i]->sprite = goalsThumbnailsLost[i]->sprite = goal.thumbnail;
    SetActive(goalsCheckMarks[i], left <= 0);
    if (Object* slot = goalsThumbnailsLost[i]->object().Parent()) slot->SetActive(left > 0);
  }
}

void LevelManager::CheerForGoal(Object& slot) {
  if (!goalParticles.empty()) engine::Templates::Make(goalParticles, &slot);
  if (little_) little_->SetAnimation("04specialIdle", 4).SetOnComplete(*this, [this](auto&) { little_->SetEmptyAnimation(4); });
}

void LevelManager::UpdateGoals(const Target& target) {
  // The count may fall below zero when more are hit than asked for, so a goal is met at zero or
  // less. Fruits that the level doesn't ask for change nothing.
  if (const auto goal = goalsList_.find(target.GetTargetType()); goal != goalsList_.end()) --goal->second;
  UpdateUserInterface(false);
  CheckGameStatus();
}

// --- balls ----------------------------------------------------------------------------------------

void LevelManager::InstantiateNewBall() {
  // With no balls left currentBall_ keeps pointing to the last one, which has been thrown; others
  // ask GetThrown before they use it.
  if (ballsLeft_ <= 0) return;
  Object* made = engine::Templates::Make(ballPrefab, throwingHand.get());
  if (!made) return;
  made->SetLocalPosition({ballSpawnPos, 0});
  made->SetLocalScale(Vec3(ballScaleModifier * engine::Screen::Aspect()));
  currentBall_ = made->Get<Ball>();
}

void LevelManager::AddBallToList(Ball& ball) {
  --ballsLeft_;
  // The ball has to be in the list before the status is checked. Otherwise the last one would
  // leave no balls and none in play, and the level would be lost at the moment of the throw.
  activeBalls_.emplace_back(ball);
  CheckGameStatus();
}
void LevelManager::RemoveBallFromList(Ball& ball) {
  // References whose ball no longer exists go too, since they would keep the list from ever
  // becoming empty.
  std::erase_if(activeBalls_, [&](auto& one) { return !one || one == &ball; });
  CheckGameStatus();
}

void LevelManager::CheckGameStatus() {
  if (ballsLeftText) ballsLeftText->Set(std::to_string(ballsLeft_));
  if (ballsLeftImage) ballsLeftImage->sprite = ballsLeft_ <= FEW_BALLS ? fewBallsSprite : ballsSprite;
  goalComplete_ = std::all_of(goalsList_.begin(), goalsList_.end(), [](auto& goal) { return goal.second <= 0; });
  if (goalComplete_) {
    if (Trajectory::instance) Trajectory::instance->HideAllPoints();
    if (currentBall_ && !currentBall_->GetThrown()) currentBall_->object().SetActive(false);
    // In the middle of a throw the animation is left alone; it calls Rest itself when it is over.
    if (canThrow_) Rest();
    if (activeBalls_.empty() && !gamePaused_) Win();
  }
  // Win sets gamePaused_, so when the last ball has met the last goal and leaves, the same call
  // doesn't also count it as a loss.
  if (!gamePaused_ && ballsLeft_ <= 0 && activeBalls_.empty()) Lose();
}

// What the cat does between throws.
void LevelManager::Rest() { animationsController->SetAnimation(goalComplete_ || ballsLeft_ <= 0 ? IDLE_ANIM : AIM_ANIM, 0).SetLoop(); }

// --- aim and throw --------------------------------------------------------------------------------

void LevelManager::OnFrame() {
  if (gamePaused_ || !currentLevel_) return;
  // Time spent on the pause screen is not counted, as the return above comes first.
  playTime_ += Time::Delta();
  ThrowStep();
}

void LevelManager::ThrowStep() {
  std::optional<Vec2> tapped;
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    // The press and the release must both be off the interface. A finger that goes down on a
    // button and lifts beside it throws nothing.
    if (touch.began) downPressed_ = !GameManager::instance->IsPointerOverUI(touch.id);
    const bool isTap = touch.ended && engine::Pointer::Event(touch.id).IsTap();
    if (isTap && !GameManager::instance->IsPointerOverUI(touch.id)) tapped = touch.position;
  }
  if (tapped && std::exchange(downPressed_, false)) Want(FruitAt(*tapped));
  AimController& aim = *Get<AimController>();
  // The wish stays stored while a throw is under way or the arm still turns, and is looked at
  // again in the next frame.
  if (!wish_ || !canThrow_ || aim.IsTurning()) return;
  // Taken out before the checks, so a wish that can't be met now is dropped and doesn't come back
  // later.
  const Wish wish = *std::exchange(wish_, {});
  if (!CanThrow()) return;
  if (!wish.isAimed) ThrowBall();
  else if (wish.fruit && !wish.fruit->GetHit()) aimedAt_ = wish.fruit, aim.AimAt(*wish.fruit);
}

// Fingers are quicker than the cat: their last tap is kept until it has the next ball. But many a child taps a fruit twice and wants it
// once.
void LevelManager::Want(Target* fruit) {
  const AimController& aim = *Get<AimController>();
  const bool isBusy = !canThrow_ || aim.IsTurning();
  // A fruit counts if the cat is free, or if it is another one than the cat aimed at last. A
  // second tap on the same fruit during the throw is ignored, but after it the fruit can be chosen
  // again. A tap beside the fruits counts once aiming is learnt.
  if (fruit ? !isBusy || aimedAt_ != fruit : aim.IsLearnt()) wish_ = Wish{fruit != nullptr, fruit};  // unaimed it would only fly straight up
}

Target* LevelManager::FruitAt(Vec2 screen) const {
  Target* nearest = nullptr;
  // The radius is the first distance to beat: on a window 1000 high a fruit must be less than 70
  // away. Each nearer one then lowers the limit.
  float distance = TAP_CIRCLE * engine::Screen::Size().y;
  for (Target* fruit : engine::Scenes::Active().GetAll<Target>()) {
    const float away = glm::distance(Vec2(Camera::Main()->WorldToScreen(fruit->object().Position())), screen);
    if (!fruit->GetHit() && away < distance) nearest = fruit, distance = away;
  }
  return nearest;
}

void LevelManager::Throw() {
  if (CanThrow()) ThrowBall();
}

void LevelManager::ThrowBall() {
  // Set on the first throw, so SetAimDone won't show the hint again.
  SavedStats::SetStat(Stats::HINT_HAND_TAP_SHOWN, 1);
  SetActive(hintHandTap, false);
  canThrow_ = false;
  animationsController->SetAnimation(Format("adult00minigameThrow{0}", Random::Range(3, 5)), 0).SetOnComplete(*this, [this](auto&) {
    Rest();
  });
  Sounds::SoundsController::PlayShot("VQ-crouch");
  currentBall_->SetForce(currentThrowForce_.x, currentThrowForce_.y);
  // The throwing animation may move the hand and the ball with it. Release puts the ball back
  // here, so that it starts where the force was worked out.
  const Vec3 place = currentBall_->object().Position();
  // The call belongs to throwingHand because PauseGame pauses that object's tweens; a release that
  // is due then waits for the end of the pause.
  Tweens::Call(*throwingHand, THROW_DELAY, [this, place] { Release(place); });
}

void LevelManager::Release(Vec3 place) {
  // Set before the early return, or the cat could not throw again after a release that came to
  // nothing.
  canThrow_ = true;
  if (!currentBall_ || goalComplete_) return;  // a ball on its way has just finished it
  currentBall_->object().SetPosition(place);
  currentBall_->Throw(ballsParent.get());
  InstantiateNewBall();
  // The throw above has lowered ballsLeft_. If it was the last ball no new one was made, and
  // currentBall_ is still the one in the air, which must not appear a second time.
  if (currentBall_ && !currentBall_->GetThrown()) currentBall_->Appear();
}

void LevelManager::SetAimDone(bool value) {
  if (value && SavedStats::GetStat(Stats::HINT_HAND_BRUSH_SHOWN) == 1 && SavedStats::GetStat(Stats::HINT_HAND_TAP_SHOWN) == 0)
    SetActive(hintHandTap, true);
}

// The ball flies from where the aim says; until then one sees it in the paw, whatever the cat does.
void LevelManager::HoldBall() {
  if (!paw || !currentBall_ || currentBall_->GetThrown()) return;
  // The difference between the drawn paw and the throwing hand shifts the picture alone; the
  // ball's own position, from which the aim is worked out, stays.
  currentBall_->ShowAt(currentBall_->object().Position() + paw->Position() - throwingHand->Position());
}

Flight LevelManager::NextFlight() const {
  // Gravity is passed on as a positive length, scaled as for the ball itself, so a predicted
  // flight bends like the real one.
  const float gravity = glm::length(engine::Physics2D::Gravity()) * currentBall_->Get<engine::Body2D>()->gravityScale;
  return {Vec2(currentBall_->object().Position()), currentThrowForce_, gravity};
}

void LevelManager::OnLateFrame() {
  Trajectory* line = Trajectory::instance.get();
  if (gamePaused_ || goalComplete_ || !line) return;
  HoldBall();
  if (!currentBall_ || currentBall_->GetThrown() || ballsLeft_ <= 0) return line->HideAllPoints();
  const Vec2 ball(currentBall_->object().Position());
  // The line from the hand through the ball gives the direction, throwForce the strength. With the
  // hand at (0, 0), the ball at (3, 4) and a force of 14 this is (8.4, 11.2).
  currentThrowForce_ = glm::normalize(ball - Vec2(throwingHand->Position())) * throwForce;
  line->UpdateDots(ball, currentBall_->Get<engine::Body2D>()->gravityScale, currentThrowForce_);
}

// --- won or lost ----------------------------------------------------------------------------------

void LevelManager::Win() {
  Sounds::SoundsController::PlayShot("VQ-match2-win");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  gamePaused_ = true;
  // An easy level won with 4 balls to spare gives 4 + 15 = 19 coins before the modifier.
  reward_ = Coins(ballsLeft_ + Bonus(currentLevel_->difficulty));
  if (doubleCoinsController) doubleCoinsController->currentReward = reward_;
  kGame.BookWin(visibleLevelIndex_, reward_, playTime_, static_cast<int>(Quillon::SavedData::total_play_time));
  SetActive(winScreen, true);
  PauseGame();
}

// Every loss is paid, so one that follows a second chance is paid as well.
void LevelManager::Lose() {
  reward_ = Coins(LOSE_REWARD);
  MiniGame::PayConsolation(reward_);
  Sounds::SoundsController::PlayShot("VQ-match2-lose");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  // Sets gamePaused_, which keeps later checks from paying the same loss again.
  PauseGame();
  // The offer of more balls comes once; after it a loss leads straight to the end.
  SetActive(additionalTurnsGiven_ ? gameOverPanel : outOfMovesScreen, true);
}

void LevelManager::EnableLoseScreen() {
  if (!outOfMovesScreen || !outOfMovesScreen->IsActive()) return;
  SetActive(outOfMovesScreen, false);
  SetActive(gameOverPanel, true);
}

void LevelManager::SendLoseEvent() { kGame.Report("session_time_lost", static_cast<int>(playTime_)); }

void LevelManager::GiveAdditionalMovesForAd() {
  // The flag is set last in the condition, so a call while the screen is closed doesn't use up the
  // second chance.
  if (!outOfMovesScreen || !outOfMovesScreen->IsActive() || std::exchange(additionalTurnsGiven_, true)) return;
  GiveAdditionalMoves(true);
}
void LevelManager::GiveAdditionalMoves(bool completed) {
  if (!completed) {
    if (TimerController::instance) TimerController::instance->timerEndEvent();
    return;
  }
  // The order matters: InstantiateNewBall makes nothing while ballsLeft_ is zero, and
  // CheckGameStatus would report the loss again if it ran on the old count after the pause is
  // lifted.
  ballsLeft_ = EXTRA_BALLS;
  InstantiateNewBall();
  SetActive(outOfMovesScreen, false);
  UnpauseGame();
  CheckGameStatus();
  Rest();
}

// When the win or the lose screen has opened.
void LevelManager::AnimateCoins() {
  for (const auto* text : {&coinsEarned, &coinsEarnedGameOver})
    if (*text && (*text)->object().IsActiveInHierarchy()) (*text)->CountUpTo(reward_, scoreCountDuration - 0.4f);
  AnimateCoinGain(0.55f, 1.5f);
}
void LevelManager::AnimateCoinGain(float duration, float scaleRatio) {
  if (coinVisual) PulsateOnce(*coinVisual, scaleRatio, duration);
}

// --- pause ----------------------------------------------------------------------------------------

void LevelManager::OnPause() {
  if (gamePaused_) return;  // it is over already
  PauseGame();
  SetActive(pauseScreen, true);
}
void LevelManager::OnResume() {
  // Asking for the pause screen keeps a resume from waking a level that has been won or lost,
  // since gamePaused_ is set there as well.
  if (!pauseScreen || !pauseScreen->IsActive()) return;
  SetActive(pauseScreen, false);
  UnpauseGame();
}

void LevelManager::PauseGame() {
  downPressed_ = false;
  // A tap made before the pause would otherwise cause a throw as soon as the game goes on.
  wish_.reset();
  gamePaused_ = true;
  Tweens::Pause(*throwingHand);
  animationsController->PauseAnimations();
  // The ball in the paw is not in this list and needs no pause, as its body isn't moving by itself
  // yet.
  for (const auto& ball : activeBalls_)
    if (ball) ball->Pause();
}
void LevelManager::UnpauseGame() {
  gamePaused_ = false;
  // Wakes a release that was held back, so a throw begun before the pause is carried to its end.
  Tweens::Resume(*throwingHand);
  animationsController->UnpauseAnimations();
  for (const auto& ball : activeBalls_)
    if (ball) ball->Unpause();
}

}  // namespace MiniGames::BubbleShooter
