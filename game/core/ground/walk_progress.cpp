/*
 * Measures a walker's way once the frames since the last look add up to STUCK_TIMER, and lets what
 * it finds thin the agent on the frames after.
 */
#include "game/core/ground/walk_progress.h"

std::optional<float> WalkProgress::Follow(engine::WalkAgent& agent, Vec3 position) {
  if (!agent.IsEnabled()) return {};
  if (gotStuck) agent.radius = std::max(agent.radius - 0.004f, 0.02f);
  // So the fourth look that finds it stuck turns avoidance off, one frame later.
  if (stuckCount > 3) agent.avoidance = false;
  currentStuckTime += Time::Delta();
  if (currentStuckTime < STUCK_TIMER) return {};
  currentStuckTime = 0;
  const float way = glm::distance(position, std::exchange(lastPos, position));
  isStuck = way < STUCK_DISTANCE_MAGNITUDE;
  if (isStuck) gotStuck = true, ++stuckCount;
  return way;
}
