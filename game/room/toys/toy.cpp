#include "game/room/toys/toy.h"

void Toy::SetOpen(bool open) {
  if (clickCollider) clickCollider->SetEnabled(open);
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
  pet.DisableBoneFollower();
  const Vec3 seen = pet.Position();
  pet.object().SetPosition({seen.x, 0, seen.z + seen.y / kLean});
}
