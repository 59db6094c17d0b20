#include "game/minigames/bubble_shooter/aim_controller.h"

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/bubble_shooter/trajectory.h"

// After the level manager: the release that ends a drag must not throw.
REGISTER_COMPONENT(AimController).Priority(10);

using namespace MiniGames::BubbleShooter;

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
  if (hintHandBrush) hintHandBrush->SetActive(!IsLearnt() && !manager->GetGamePaused());
  if (manager->GetGamePaused()) {
    if (!std::exchange(fingers_, {}).empty()) manager->SetAimDone(true);
    return;
  }
  TurnToFruit();
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    if (IsAiming(touch)) {
      wantedAim_.reset();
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
  const float part = PartOf(aimBone->LocalPosition().x);
  hand->SetLocalEuler({0, 0, Lerp(rotationRange.x, rotationRange.y, part)});
  if (turn_) TurnCat(part), ShowAim(part);
}

// In the middle a finger trembles from one side to the other; the cat doesn't.
void AimController::TurnCat(float part) {
  if (looksRight_ ? part >= 0.5f - LATE_TURN : part <= 0.5f + LATE_TURN) return;
  looksRight_ = !looksRight_;
  Object& body = cat->object();
  Tweens::Value(body, 0.0f, 1.0f, 0.16f, [this, &body, size = body.LocalScale().y](float t) {
    const float near = 2 * std::min(t, 1 - t);  // to the middle of the turn, where it is narrow
    body.SetLocalScale({size * (1 - 0.4f * near * near), size, 1});
    if (t >= 0.5f) isDrawnRight_ = looksRight_;
    ShowAim(PartOf(aimBone->LocalPosition().x));
  });
}
// First come the aims of a cat that looks to the left, then those of one that looks to the right.
void AimController::ShowAim(float part) {
  turn_->trackTime = (part + (isDrawnRight_ ? 2 * LATE_TURN : 0)) / (1 + 2 * LATE_TURN) * turn_->end;
}
float AimController::PartOf(float aim) const { return Clamp01((aim - aimRange.x) / (aimRange.y - aimRange.x)); }

// --- at a fruit that was tapped -------------------------------------------------------------------

void AimController::AimAt(const Target& fruit) {
  wantedAim_ = FindAim(fruit);
  OnAim();
}

void AimController::TurnToFruit() {
  if (!wantedAim_) return;
  Vec3 place = aimBone->LocalPosition();
  if (place.x == *wantedAim_) {  // since the last frame, so the line has been laid for it
    wantedAim_.reset();
    LevelManager::instance->SetAimDone(true);
    return LevelManager::instance->Throw();
  }
  place.x = engine::MoveTowards(place.x, *wantedAim_, TURN_SPEED * Time::Delta());
  aimBone->SetLocalPosition(place);
  OnAim();
}

// The ball's way if the arm pointed there.
Flight AimController::FlightAt(float aim) const {
  Flight flight = LevelManager::instance->NextFlight();
  const float angle = Lerp(rotationRange.x, rotationRange.y, PartOf(aim));
  const engine::Quat turn = engine::FromEuler({0, 0, angle - hand->LocalEuler().z});
  const Vec3 shoulder = hand->Position();
  flight.from = Vec2(shoulder + turn * (Vec3(flight.from, shoulder.z) - shoulder));
  flight.speed = Vec2(turn * Vec3(flight.speed, 0));
  return flight;
}

// Of all ways that meet the fruit first the one nearest to its middle. When others hang before it, they get the ball.
float AimController::FindAim(const Target& fruit) const {
  constexpr int kPlaces = 160;
  constexpr float kLongest = 1, kStep = 0.01f, kTouches = 0.75f;  // seconds of flight; ball and fruit
  const Vec2 middle(fruit.object().Position());
  std::vector<std::pair<float, float>> ways;  // how far they pass, and the aim
  for (int i = 0; i <= kPlaces; ++i) {
    const float aim = Lerp(aimRange.x, aimRange.y, static_cast<float>(i) / kPlaces);
    const Flight flight = FlightAt(aim);
    float nearest = glm::distance(flight.from, middle);
    for (float time = 0; time < kLongest; time += kStep) nearest = std::min(nearest, glm::distance(flight.At(time), middle));
    ways.emplace_back(nearest, aim);
  }
  std::sort(ways.begin(), ways.end());
  for (const auto& [passes, aim] : ways)
    if (passes < kTouches && Trajectory::instance->FirstOnTheWay(FlightAt(aim)) == fruit.col.get()) return aim;
  return ways.front().second;
}
