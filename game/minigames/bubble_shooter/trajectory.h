#pragma once
// Trajectory: the dotted line that shows where the ball will fly. It ends at the first thing that the ball would touch.

#include "game/core/mono_singleton.h"

namespace MiniGames::BubbleShooter {

// The way of a thrown ball.
struct Flight {
  Vec2 from{0, 0}, speed{0, 0};
  float fall = 0;  // units a second, each second
  Vec2 At(float time) const { return from + speed * time - Vec2(0, fall / 2 * time * time); }
};

// One dot of it: a paw's print.
class TrajectoryPoint : public Component {
 public:
  Vec3 forwardVector{0, 1, 0};  // how the print is drawn
  float radius = 0.28f;         // the ball's
  engine::LayerMask obstacles;  // what it can hit
  FIELDS(forwardVector, radius, obstacles)
  void OnCreated() override;
  std::optional<engine::RayHit2D> Meets(Vec2 from, Vec2 to) const;  // what is in the ball's way between two dots
  void PointTowards(Vec3 target);
  void Enable() { picture_->color = {}; }
  void Disable() { picture_->color = Color(1, 1, 1, 0); }

 private:
  Ref<SpriteRenderer> picture_;
};

class Trajectory : public MonoSingleton<Trajectory> {
 public:
  int pointsAmount = 20;
  Ref<Object> pointsParent;
  TemplateName pointPrefab;
  float pointsSpacing = 0.05f;  // seconds of flight
  float pointsSize = 1;
  Ref<Object> endMark;  // where the ball will be when it hits something
  FIELDS(pointsAmount, pointsParent, NEEDED(pointPrefab), pointsSpacing, pointsSize, endMark)

  void OnFirstRun() override;
  void UpdateDots(Vec2 ballPos, float ballGravityScale, Vec2 force);
  void HideAllPoints();
  const engine::Collider2D* FirstOnTheWay(const Flight& flight) const;  // none: nothing as far as the line is long

 private:
  void HideFrom(std::size_t first);
  void MarkEnd(std::optional<Vec2> place);
  std::vector<Ref<TrajectoryPoint>> pointsList_;
};

}  // namespace MiniGames::BubbleShooter
