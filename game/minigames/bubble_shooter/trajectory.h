#pragma once
// Trajectory: the dotted line that shows where the ball will fly. It ends at the first thing that the ball would touch.

#include "game/core/mono_singleton.h"

namespace MiniGames::BubbleShooter {

// One dot of it: a paw's print.
class TrajectoryPoint : public Component {
 public:
  Vec3 forwardVector{0, 1, 0};  // how the print is drawn
  float radius = 0.28f;         // the ball's
  engine::LayerMask obstacles;  // what it can hit
  FIELDS(forwardVector, radius, obstacles)
  void OnCreated() override;
  // What the ball meets on its way here from the dot before: nothing, or the place where it does.
  std::optional<Vec2> GetCollisionPoint(Vec2 from) const;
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

 private:
  void HideFrom(std::size_t first);
  void MarkEnd(std::optional<Vec2> place);
  std::vector<Ref<TrajectoryPoint>> pointsList_;
};

}  // namespace MiniGames::BubbleShooter
