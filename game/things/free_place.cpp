#include "game/things/free_place.h"

#include "game/pets/pet_behaviour.h"
#include "game/things/object_drag_controller.h"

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

// What fingers find of a thing: points all over the plate where it is taken, looked at by a camera that stands before it.
struct Plate {
  using Who = std::function<bool(const engine::WalkObstacle&)>;

  explicit Plate(const ObjectDragController& thing) {
    const Box3 box = thing.dragCollider->Bounds();  // it leans, so what is higher is farther back
    eye = Camera::Main()->object().Position();
    eye.x = box.Center().x;
    for (int x = -2; x <= 2; ++x)
      for (int y = -2; y <= 2; ++y) {
        const Vec3 point = box.Center() + box.Size() * 0.2f * Vec3(x, y, y);
        const auto hits = Hits(eye, point + (point - eye) * 0.1f);
        if (std::any_of(hits.begin(), hits.end(), [&](auto& hit) { return hit.collider == thing.dragCollider; })) points.push_back(point);
      }
  }
  static std::vector<engine::RayHit> Hits(Vec3 eye, Vec3 point) {
    constexpr engine::LayerMask kPlates{1};  // of the default layer; the camera's own are none while the player carries something else
    return engine::Physics::CastAll({eye, glm::normalize(point - eye)}, glm::distance(point, eye), kPlates);
  }
  static bool IsCovered(Vec3 eye, Vec3 point, const Who& byWhom) {
    const auto hits = Hits(eye, point);
    return std::any_of(hits.begin(), hits.end(), [&](const engine::RayHit& hit) {
      const auto* owner = hit.collider->object().GetInParents<engine::WalkObstacle>();
      return owner && Stays(*owner) && byWhom(*owner);
    });
  }
  // With the plate and the eye moved so far.
  bool IsSeen(Vec3 plate, Vec3 view, const Who& past) const {
    constexpr std::size_t kLeast = 8;  // points, or all there are
    std::size_t seen = 0;
    for (const Vec3 point : points) seen += !IsCovered(eye + view, point + plate, past);
    return seen >= std::min(kLeast, points.size());
  }

  std::vector<Vec3> points;
  Vec3 eye;
};

// Neither does the thing vanish behind others, nor do they behind it.
class Sight {
 public:
  explicit Sight(const engine::WalkObstacle& thing) : thing_(thing) {
    const auto* own = thing.Get<ObjectDragController>();
    if (!own || !own->dragCollider || !Camera::Main()) return;
    own_.emplace(*own);
    for (const auto* other : thing.object().Scene().GetAll<ObjectDragController>()) {
      const auto* stands = other->Get<engine::WalkObstacle>();
      if (other == own || !other->dragCollider || !stands || !stands->IsEnabled()) continue;
      Plate& plate = others_.emplace_back(*other);
      const auto isThird = [&](const auto& one) { return &one != &thing_ && &one != stands; };
      std::erase_if(plate.points, [&](Vec3 point) { return Plate::IsCovered(plate.eye, point, isThird); });
    }
  }
  bool IsFree(Vec2 move) const {
    const Vec3 way(move.x, 0, move.y);
    const auto isThing = [&](const auto& one) { return &one == &thing_; };
    const auto isAnother = [&](const auto& one) { return &one != &thing_; };
    // The thing stays where it is for now, so it is the others that move.
    const auto isSeen = [&](const Plate& other) { return other.IsSeen(-way, -way, isThing); };
    return !own_ || (own_->IsSeen(way, {move.x, 0, 0}, isAnother) && std::all_of(others_.begin(), others_.end(), isSeen));
  }

 private:
  const engine::WalkObstacle& thing_;
  std::optional<Plate> own_;
  std::vector<Plate> others_;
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
  const Sight sight(thing);
  const auto free = std::find_if(moves.begin(), moves.end(), [&](Vec2 move) { return room.HasRoom(move) && sight.IsFree(move); });
  const Vec2 place = room.at + (free == moves.end() ? Vec2(0, 0) : *free);
  return {place.x, 0, place.y};
}
