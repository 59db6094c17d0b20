#include "game/minigames/bubble_shooter/trajectory.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(TrajectoryPoint);
REGISTER_COMPONENT(Trajectory);

void TrajectoryPoint::OnCreated() {
  picture_ = Get<SpriteRenderer>();
  Disable();
}

std::optional<Vec2> TrajectoryPoint::GetCollisionPoint(Vec2 from) const {
  const Vec2 way = Vec2(object().Position()) - from;
  const auto hits =
      engine::Physics2D::CastCircle(from, radius * object().WorldScale().x, way, glm::length(way), obstacles, /*triggers=*/false);
  if (hits.empty()) return {};
  return from + glm::normalize(way) * hits.front().distance;
}

void TrajectoryPoint::PointTowards(Vec3 target) {
  const Vec2 way(target - object().Position());
  if (way == Vec2(0)) return;
  const float angle = std::atan2(way.y, way.x) - std::atan2(forwardVector.y, forwardVector.x);
  object().SetEuler({0, 0, glm::degrees(angle)});
}

void Trajectory::OnFirstRun() {
  for (int i = 0; i < pointsAmount; ++i)
    if (Object* made = engine::Templates::Make(pointPrefab, pointsParent.get())) {
      made->SetLocalScale(Vec3(pointsSize));
      pointsList_.emplace_back(made->Get<TrajectoryPoint>());
    }
}

void Trajectory::UpdateDots(Vec2 ballPos, float ballGravityScale, Vec2 force) {
  const float fall = 0.5f * glm::length(engine::Physics2D::Gravity()) * ballGravityScale;
  float time = 0;
  Vec3 before(ballPos, 0);
  for (std::size_t i = 0; i < pointsList_.size(); ++i) {
    TrajectoryPoint& point = *pointsList_[i];
    time += pointsSpacing;
    const Vec3 place(ballPos + force * time - Vec2(0, fall * time * time), 0);
    point.object().SetPosition(place);
    if (const auto hit = point.GetCollisionPoint(before)) {
      HideFrom(i);
      return MarkEnd(hit);
    }
    point.PointTowards(before);
    point.Enable();
    before = place;
  }
  MarkEnd({});
}

void Trajectory::HideAllPoints() {
  HideFrom(0);
  MarkEnd({});
}

void Trajectory::HideFrom(std::size_t first) {
  for (std::size_t i = first; i < pointsList_.size(); ++i) pointsList_[i]->Disable();
}

void Trajectory::MarkEnd(std::optional<Vec2> place) {
  if (!endMark) return;
  endMark->SetActive(place.has_value());
  if (place) endMark->SetPosition({*place, 0});
}

}  // namespace MiniGames::BubbleShooter
