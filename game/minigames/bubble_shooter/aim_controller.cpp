#include "game/minigames/bubble_shooter/aim_controller.h"

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/level_manager.h"

// After the level manager: the release that ends a drag must not throw.
REGISTER_COMPONENT(AimController).Priority(10);

using MiniGames::BubbleShooter::LevelManager;

void AimController::OnFirstRun() {
  hintHandBrushShown_ = SavedStats::GetStat(Stats::HINT_HAND_BRUSH_SHOWN) == 1;
  if (cat && !turnAnimation.empty()) {
    cat->SetAnimation(turnAnimation, TURN_TRACK, true);
    turn_ = cat->CurrentEntry();
    turn_->speed = 0;
  }
  SetEulerAngles();
}

void AimController::OnFrame() {
  LevelManager* manager = LevelManager::instance.get();
  if (!manager) return;
  if (hintHandBrush) hintHandBrush->SetActive(!aimLearnt_ && !hintHandBrushShown_ && !manager->GetGamePaused());
  if (manager->GetGamePaused()) return fingers_.clear();
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    if (IsAiming(touch)) {
      latestDelta_ = touch.delta * (sensitivityAndroid / engine::Screen::Size().y);
      aimBone->SetLocalPosition(aimBone->LocalPosition() + Vec3(latestDelta_.x, 0, 0));
      ClampAimBonePos();
      OnAim();
    }
    if (touch.ended) {
      if (fingers_[touch.id].aims) manager->SetAimDone(true);
      fingers_.erase(touch.id);
    }
  }
}

bool AimController::IsAiming(const engine::Touch& touch) {
  if (touch.began) fingers_[touch.id] = {};
  const auto found = fingers_.find(touch.id);
  if (found == fingers_.end()) return false;
  Finger& finger = found->second;
  finger.way += touch.delta;
  const float threshold = currentBeginThreshold * engine::Screen::Size().y;
  if (std::abs(finger.way.x) > threshold || (std::abs(finger.way.y) > threshold && !StopEulerChangeY())) finger.aims = true;
  return finger.aims;
}

bool AimController::StopEulerChangeY() const {
  const float angle = hand->LocalEuler().z;
  return angle < 3 || angle > 357;
}

void AimController::ClampAimBonePos() {
  Vec3 place = aimBone->LocalPosition();
  place.x = Clamp(place.x, aimRange.x, aimRange.y);
  aimBone->SetLocalPosition(place);
}

void AimController::OnAim() {
  LevelManager::instance->SetAimDone(false);
  SetEulerAngles();
  if (!std::exchange(aimLearnt_, true)) SavedStats::SetStat(Stats::HINT_HAND_BRUSH_SHOWN, 1);
}

void AimController::SetEulerAngles() {
  const float part = Clamp01((aimBone->LocalPosition().x - aimRange.x) / (aimRange.y - aimRange.x));
  hand->SetLocalEuler({0, 0, Lerp(rotationRange.x, rotationRange.y, part)});
  if (turn_) turn_->trackTime = part * turn_->end;
}
