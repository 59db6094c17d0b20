#include "game/things/free_place.h"

#include "game/pets/pet_behaviour.h"

namespace {

constexpr float kStep = 0.25f;   // between the places that are tried
constexpr float kTouch = 0.02f;  // so deep in each other things only touch

Vec2 OnFloor(Vec3 place) { return {place.x, place.z}; }
Box2 Grown(Box2 area, float by) { return {area.min - by, area.max + by}; }

Box2 AreaOf(const engine::WalkObstacle& one) {
  const Vec2 middle = OnFloor(one.object().ToWorld(one.center)), half = one.radius > 0 ? Vec2(one.radius) : one.size * 0.5f;
  return {middle - half, middle + half};
}

// Who walks about is no hindrance.
bool Stays(const engine::WalkObstacle& one) {
  const auto* pet = one.Get<PetBehaviour>();
  return !pet || pet->stage == PetTypes::Stage::Baby;
}

std::vector<Vec2> SpotsOf(const ActionWithObject& activity) {
  std::vector<Vec2> spots;
  for (const auto& spot : activity.dynamicPositions)
    if (spot) spots.push_back(OnFloor(spot->Position()));
  return spots;
}

// The room as the thing finds it, and as pets do, who keep some way from everything.
struct Room {
  explicit Room(engine::WalkObstacle& thing) : own(AreaOf(thing)), at(OnFloor(thing.object().Position())) {
    for (const auto* ground : thing.object().Scene().GetAll<engine::WalkSurface>()) {
      const Vec2 middle = OnFloor(ground->object().ToWorld(ground->center));
      petWidth = std::max(petWidth, ground->agentRadius);
      floors.push_back({middle - ground->size * 0.5f, middle + ground->size * 0.5f});
    }
    for (const auto* other : thing.object().Scene().GetAll<engine::WalkObstacle>())
      if (other != &thing && other->IsEnabled() && Stays(*other)) taken.push_back(AreaOf(*other));
    for (const auto* activity : thing.object().Scene().GetAll<ActionWithObject>()) {
      auto& spots = &activity->object() == &thing.object() ? ownSpots : othersSpots;
      for (const Vec2 spot : SpotsOf(*activity)) spots.push_back(spot);
    }
  }

  bool CanStand(Vec2 spot) const {
    const auto holds = [&](const Box2& area) { return area.Contains(spot); };
    return std::any_of(floors.begin(), floors.end(), [&](const Box2& floor) { return Grown(floor, -petWidth).Contains(spot); }) &&
           std::none_of(taken.begin(), taken.end(), [&](const Box2& area) { return holds(Grown(area, petWidth - kTouch)); });
  }
  bool HasRoom(Vec2 move) const {
    const Box2 area = Grown({own.min + move, own.max + move}, -kTouch), kept = Grown(area, petWidth);
    return std::any_of(floors.begin(), floors.end(), [&](const Box2& floor) { return floor.Contains(at + move); }) &&
           std::none_of(taken.begin(), taken.end(), [&](const Box2& other) { return area.Overlaps(other); }) &&
           std::none_of(othersSpots.begin(), othersSpots.end(), [&](Vec2 spot) { return kept.Contains(spot); }) &&
           std::all_of(ownSpots.begin(), ownSpots.end(), [&](Vec2 spot) { return CanStand(spot + move); });
  }

  Box2 own;
  Vec2 at;
  float petWidth = 0;
  std::vector<Box2> floors, taken;
  std::vector<Vec2> ownSpots, othersSpots;
};

// The shortest first; of equal ones that to the front.
std::vector<Vec2> Moves() {
  std::vector<Vec2> moves;
  const int steps = static_cast<int>(FreePlace::FARTHEST / kStep);
  for (int z = -steps; z <= steps; ++z)
    for (int x = -steps; x <= steps; ++x) moves.push_back(Vec2(x, z) * kStep);
  std::stable_sort(moves.begin(), moves.end(), [](Vec2 a, Vec2 b) { return glm::dot(a, a) < glm::dot(b, b); });
  return moves;
}

}  // namespace

Vec3 FreePlace::Near(engine::WalkObstacle& thing) {
  static const std::vector<Vec2> moves = Moves();
  const Room room(thing);
  const auto free = std::find_if(moves.begin(), moves.end(), [&](Vec2 move) { return room.HasRoom(move); });
  const Vec2 place = room.at + (free == moves.end() ? Vec2(0, 0) : *free);
  return {place.x, 0, place.y};
}
