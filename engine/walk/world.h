#pragma once
// WalkWorld: the running surfaces, obstacles and agents, and a floor for each kind of agent. A floor is made
// when somebody asks for it after something has changed, so whatever was switched on or off counts at once.

#include <memory>
#include <vector>

#include "engine/walk/floor.h"
#include "engine/walk/walk.h"

namespace engine {

class WalkWorld {
 public:
  struct Floor {
    int agentType = 0;
    WalkFloor ground;
    unsigned version = 0;  // another one each time it was made
    float radius = 0;      // of its walkers
    std::vector<WalkFloor::Piece> pieces;
    unsigned madeFor = 0;  // state of the obstacles
  };

  static WalkWorld& Get();

  void Add(WalkSurface& surface);
  void Remove(WalkSurface& surface);
  void Add(WalkObstacle& obstacle);
  void Remove(WalkObstacle& obstacle);
  void Add(WalkAgent& agent) { agents_.push_back(&agent); }
  void Remove(WalkAgent& agent) { std::erase(agents_, &agent); }

  void ReadSurfaces();
  const Floor& FloorOf(int agentType);
  void Step(float seconds);
  const std::vector<WalkAgent*>& Agents() const { return agents_; }

 private:
  struct ObstacleRecord {
    WalkObstacle* obstacle;
    unsigned placeVersion = 0;
    Vec3 center{0, 0, 0};  // the fields as they were last seen
    Vec2 size{0, 0};
    float radius = 0;
    WalkFloor::Obstacle outline;
  };
  void LookAtObstacles();

  std::vector<WalkSurface*> surfaces_;
  std::vector<ObstacleRecord> obstacles_;
  std::vector<WalkAgent*> agents_;
  std::vector<std::unique_ptr<Floor>> floors_;
  std::vector<WalkFloor::Obstacle> outlines_;
  unsigned obstaclesState_ = 1, lastVersion_ = 0;
};

}  // namespace engine
