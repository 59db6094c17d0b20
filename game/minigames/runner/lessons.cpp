/*
 * Holds the round during the countdown, stops it again for lessons and moves the distance bar with
 * the dog. When the dog touches a TutorialCollider, the round pauses, a hand appears and the
 * button is wired so that its next press first completes the lesson and then acts. Completion is
 * kept in SavedStats, which is read before a lesson is shown. The countdown and the lessons both
 * steer the same game pause in MovementController.
 */
#include "game/minigames/runner/lessons.h"

#include "game/core/save/saved_stats.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"

using MiniGames::Runner::MovementController;
using MiniGames::Runner::TutorialController;

REGISTER_COMPONENT(CountdownController);
REGISTER_COMPONENT(TutorialCollider);
REGISTER_COMPONENT(DistancePanelController);

// --- three, two, one ------------------------------------------------------------------------------

void CountdownController::OnFirstRun() { ShowStep(); }

// currentStep_ is the step to show next, so the visible one is at currentStep_ - 1. After the last
// step it equals steps.size(), which OnFrame takes as the end.
void CountdownController::ShowStep() {
  if (currentStep_ > 0 && steps[currentStep_ - 1]) steps[currentStep_ - 1]->SetActive(false);
  if (currentStep_ < steps.size() && steps[currentStep_]) steps[currentStep_]->SetActive(true);
  ++currentStep_;
  timeSinceLastStep_ = 0;
}

void CountdownController::OnFrame() {
  if (pause_ || countdownFinished_) return;
  timeSinceLastStep_ += Time::Delta();
  // The last step does not wait for frequency: with three steps and 0.8 seconds they appear at
  // about 0, 0.8 and 1.6, and the round starts in the frame after the third. An empty list ends in
  // the first running frame.
  if (currentStep_ >= steps.size()) {
    countdownFinished_ = true;
    MovementController::instance->SetGamePause(false);
    if (!steps.empty()) Tweens::Call(*this, 1, [last = steps.back()] { last->SetActive(false); });  // it flies away meanwhile
  } else if (timeSinceLastStep_ >= frequency) {
    ShowStep();
  }
}

// --- the lessons ----------------------------------------------------------------------------------

namespace MiniGames::Runner {

REGISTER_COMPONENT(ActionButton);
REGISTER_COMPONENT(TutorialController);

void TutorialController::OnFirstRun() {
  SetupButton(Actions::Jump);
  SetupButton(Actions::Crouch);
}

void TutorialController::SetupButton(Actions action, std::function<void()> first) {
  ActionButton* button = GetActionButton(action);
  if (!button) return;
  // Without clearing, each new setup would add another listener and one press would jump twice.
  button->onDown.Clear();
  button->onUp.Clear();
  // Added before the action, so a lesson has lifted the pause by the time Jump or SetCrouch is
  // called.
  if (first) button->onDown.Add(*this, std::move(first));
  if (action == Actions::Jump) {
    button->onDown.Add(*this, [] { MovementController::instance->Jump(); });
  } else {
    button->onDown.Add(*this, [] { MovementController::instance->SetCrouch(true); });
    button->onUp.Add(*this, [] { MovementController::instance->StopCrouchIn(SHORTEST_CROUCH); });
  }
}

}  // namespace MiniGames::Runner

bool TutorialCollider::IsCompleted() const { return SavedStats::GetStat(Key()) == 1; }

void TutorialCollider::AfterFall(const Object& obstacle) {
  const auto* lesson = obstacle.GetInChildren<TutorialCollider>();
  if (!lesson || lesson->requiredAction != Actions::Crouch) return;
  // GetCurrentLevel starts at 0, so a limit of 2 covers the first two levels. The 0 undoes the 1
  // that IsCompleted looks for.
  if (MiniGames::Runner::LevelGenerator::instance->GetCurrentLevel() < LEVELS_WITH_HELP) SavedStats::SetStat(lesson->Key(), 0);
}

bool TutorialCollider::CanShowTutorialStep() const {
  const MovementController& dog = *MovementController::instance;
  if (IsCompleted() || dog.GetJumpsCount() > 0 || dog.GetPause() || dog.GetGameOver()) return false;
  // A jump lesson comes even under a boost or shield; a crouch lesson waits for a dog that has
  // neither and is not ducking already.
  return requiredAction == Actions::Jump || (!dog.GetIsCrouching() && !dog.IsBoostEnabled() && !dog.IsShieldEnabled());
}

void TutorialCollider::OnTriggerEnter2D(engine::Collider2D& other) {
  TutorialController* lesson = TutorialController::instance.get();
  if (!lesson || !MiniGames::Runner::IsDog(other) || !CanShowTutorialStep()) return;
  // The two enums are separate types, so the cast holds only while both number Jump and Crouch
  // alike.
  const auto action = static_cast<MiniGames::Runner::Actions>(requiredAction);
  lesson->SetWaiting(true);
  // CanShowTutorialStep refuses during a pause, so another of the dog's colliders does not start
  // the lesson again.
  MovementController::instance->SetGamePause(true);
  if (Object* hand = lesson->GetTutorialHand(action)) hand->SetActive(true);
  lesson->SetupButton(action, [step = Ref<TutorialCollider>(*this)] {
    if (step) step->CompleteStep();
  });
}

// The button then does what it does: the press that ends the lesson is the first jump.
void TutorialCollider::CompleteStep() {
  const auto action = static_cast<MiniGames::Runner::Actions>(requiredAction);
  TutorialController& lesson = *TutorialController::instance;
  SavedStats::SetStat(Key(), 1);
  lesson.SetWaiting(false);
  MovementController::instance->SetGamePause(false);
  if (Object* hand = lesson.GetTutorialHand(action)) hand->SetActive(false);
  Tweens::Call(lesson, 0, [&lesson, action] { lesson.SetupButton(action); });  // not while its listeners are being called
}

// --- the distance bar -----------------------------------------------------------------------------

void DistancePanelController::OnFirstRun() { place_ = MovementController::instance->object().Position().x; }

// The first entry already reached wins, hence the order from far to near: with 500, 200 and 0, a
// dog at 300 gets the speed of 200. If none is reached, the former speed stays.
void DistancePanelController::SetMovementSpeed() {
  for (const DistancePanelSpeed& one : speeds)
    if (one.distance <= MovementController::instance->distanceTravelled) {
      currentSpeed_ = one.speed;
      return;
    }
}

void DistancePanelController::OnFrame() {
  if (!distancePanelsParent) return;
  SetMovementSpeed();
  const float place = MovementController::instance->object().Position().x;
  // The way since the last frame, not time, drives the bar, so it rests when the dog does. At
  // speed 4 a way of 0.5 moves the markers 2 to the left, and a headSpeed of 0.5 moves the head 1
  // to the right.
  const float way = place - std::exchange(place_, place);
  engine::Rectangle& markers = *distancePanelsParent->Rectangle();
  markers.SetPosition(markers.position - Vec2(currentSpeed_ * way, 0));
  if (head) head->Rectangle()->SetPosition(head->Rectangle()->position + Vec2(headSpeed * currentSpeed_ * way, 0));
}
