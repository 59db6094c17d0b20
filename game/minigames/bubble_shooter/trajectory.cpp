/*
 * Draws a ball's flight as dots at equal steps of time and finds the first obstacle on it. The
 * dots are made once, then moved, shown or hidden, and each also lends its radius and obstacle
 * mask to the test of one step. UpdateDots and FirstOnTheWay walk the same steps, but the second
 * changes nothing on the screen.
 */
#include "game/minigames/bubble_shooter/trajectory.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(TrajectoryPoint);
REGISTER_COMPONENT(Trajectory);

void TrajectoryPoint::OnCreated() {
  picture_ = Get<SpriteRenderer>();
  Disable();
}

std::optional<engine::RayHit2D> TrajectoryPoint::Meets(Vec2 from, Vec2 to) const {
  // The dot's scale counts too: a radius of 0.28 at a world scale of 0.5 tests with 0.14.
  const float size = radius * object().WorldScale().x;
  const auto hits = engine::Physics2D::CastCircle(from, size, to - from, glm::distance(from, to), obstacles, /*triggers=*/false);
  if (hits.empty()) return {};
  return hits.front();
}

void TrajectoryPoint::PointTowards(Vec3 target) {
  const Vec2 way(target - object().Position());
  if (way == Vec2(0)) return;
  // For a print drawn upwards, at 90 degrees, a target to the right, at 0, gives a turn of -90.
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
  const Flight flight{ballPos, force, glm::length(engine::Physics2D::Gravity()) * ballGravityScale};
  float time = 0;
  Vec2 before = ballPos;
  for (std::size_t i = 0; i < pointsList_.size(); ++i) {
    TrajectoryPoint& point = *pointsList_[i];
    // Time grows first, so the first dot lies one step ahead of the ball; 20 dots at 0.05 seconds
    // show one second of flight.
    time += pointsSpacing;
    const Vec2 place = flight.At(time);
    point.object().SetPosition({place, 0});
    if (const auto hit = point.Meets(before, place)) {
      HideFrom(i);
      // The distance is how far the circle got, so the mark shows the ball's centre at the touch:
      // 2 along a step towards (3, 4) adds (1.2, 1.6).
      return MarkEnd(before + glm::normalize(place - before) * hit->distance);
    }
    point.PointTowards({before, 0});
    point.Enable();
    before = place;
  }
  MarkEnd({});
}

const engine::Collider2D* Trajectory::FirstOnTheWay(const Flight& flight) const {
  float time = 0;
  for (const auto& point : pointsList_) {
    // Hidden dots serve as well, since hiding only makes them transparent.
    if (const auto hit = point->Meets(flight.At(time), flight.At(time + pointsSpacing))) return hit->collider.get();
    time += pointsSpacing;
  }
  return nullptr;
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
