/*
 * Gives toys their common frame: who may come, closing the toy for the visit, and carrying the pet
 * and setting it down. Begin shuts off dragging and tapping; Finish opens them again and pays the
 * coin, while ResetObject opens them without one.
 */
#include "game/room/toys/toy.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(Toy).Check([](auto& toy, auto& context) {
  // Any pet will do for the question; a scene without pets is not checked.
  const auto pets = toy.object().Scene().template GetAll<PetBehaviour>(true);
  if (!pets.empty() && toy.GetActionStartPosition(*pets.front()).x == kInfinity)
    context.Problem("no pet finds its way here: dynamicPositions names no place");
});

bool Toy::CanPetBeAssigned() {
  const auto* drag = Get<ObjectDragController>();
  return Activity::CanPetBeAssigned() && !(drag && (drag->IsHeld() || drag->IsInShelf()));
}
bool Toy::CanPetBeSnappedOn() {
  const auto* drag = Get<ObjectDragController>();
  // Unlike above, a toy being held does not refuse the pet.
  return Activity::CanPetBeSnappedOn() && !(drag && drag->IsInShelf());
}

void Toy::SetOpen(bool open) {
  if (auto* drag = Get<ObjectDragController>()) open ? drag->EnableDrag() : drag->DisableDrag();
  if (!clickCollider) return;
  for (engine::Collider* part : clickCollider->object().GetAllInChildren<engine::Collider>(true)) part->SetEnabled(open);
}

void Toy::Begin(PetBehaviour& pet) {
  SetOpen(false);
  pet.DisableUiModule();
}

void Toy::Finish(PetBehaviour& pet) {
  SetOpen(true);
  DropCoin();
  Leave(pet);
}

void Toy::ResetObject() {
  SetOpen(true);
  if (animationsController) Rest();
}

// --- carried by the toy -------------------------------------------------------------------------

void Toy::GetOn(PetBehaviour& pet, const std::string& bone) {
  pet.DisableObstacle();  // or the floor would be built anew wherever it swings
  pet.SetParent(parent.get());
  if (engine::WorldSkeleton* skeleton = animationsController->GetSkeletonAnimation()) pet.EnableBoneFollower(*skeleton, bone);
}

void Toy::PutOnTheFloor(PetBehaviour& pet) {
  static const float kLean = std::tan(25 * engine::kDegrees);
  // The bone must let go first, or it would go on placing the pet.
  pet.DisableBoneFollower();
  const Vec3 seen = pet.Position();
  // Height is turned into depth: a pet seen 0.47 above the floor lands about 1 further back.
  pet.object().SetPosition({seen.x, 0, seen.z + seen.y / kLean});
}

void Toy::Glide(PetBehaviour& pet, float duration, Vec3 from, Vec3 to, Object& height, float arrivesAt) {
  const auto fly = [this, &pet, from, to, &height, arrivesAt](float t) {
    const Vec3 rise = height.Position() - animationsController->object().Position();
    // The way over the floor is done at arrivesAt, the rise lasts to the end: with 0.5, a quarter
    // of the time covers half the way. arrivesAt must be above 0.
    pet.object().SetPosition(Lerp(from, to, Clamp01(t / arrivesAt)) + Vec3(0, rise.y, rise.z));
  };
  Tweens::Value(Use(pet), 0.0f, 1.0f, duration, fly);
}

Vec3 Toy::FindLanding(const Object& wanted) {
  Vec3 landing = wanted.Position();
  // Without a nav mesh the wanted place itself serves, brought down to the floor.
  if (NavMeshController::instance) landing = NavMeshController::instance->FindPositionWithinNavmesh(landing, 6).second;
  return {landing.x, 0, landing.z};
}
