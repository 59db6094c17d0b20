/*
 * Dresses and places a friend for a game: one info gives its face, side, size and layers, and hats
 * are then combined onto the skin it wears. SetDefaultSkin has to run before EnableHat, because
 * DisableHat goes back to the skin stored there and does nothing without one. Questions about a
 * pet in the scene have no answer here, so they log an error and return a neutral value.
 */
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace Companion {

REGISTER_COMPONENT(MinigameCompanionController);

void MinigameCompanionController::Initialize(CompanionBreed newBreed, const SpawnCompanionInfo& info) {
  SetBreedAndSkin(newBreed);
  animControl->SetAnimation(IDLE_ANIM, 0).SetLoop();
  SetEmotion(info.startingEmotion);
  SetRotation(info.startingRotation);
  Object& look = animControl->object();
  // The scale multiplies what the object already has: two calls with 0.5 leave it at a quarter of
  // its size.
  look.SetLocalScale(look.LocalScale() * info.scale);
  if (!info.gameObjectLayer.empty()) look.SetLayer(engine::Layers::Named(info.gameObjectLayer));
  SetSortingLayer(info.gameObjectLayer);
  SetSortingOrder(info.sortingOrder);
}

void MinigameCompanionController::SetEmotion(CompanionEmotion feeling) {
  switch (feeling) {
    case CompanionEmotion::Happy: return SetToHappy();
    case CompanionEmotion::Sad: return SetToSad();
    case CompanionEmotion::Sleepy: return SetToSleepy();
    // A feeling without a case of its own clears the emotion track, so no earlier face stays on.
    default: animControl->SetEmptyAnimation(EMOTION_TRACK);
  }
}

void MinigameCompanionController::SetRotation(Rotation rotation) {
  // None keeps the side it looks to; Left is the drawing as it is, and Right turns it by 180
  // degrees.
  if (rotation != Rotation::None) animControl->object().SetLocalEuler({0, rotation == Rotation::Left ? 0.0f : 180.0f, 0});
}

void MinigameCompanionController::EnableMovement(engine::WorldSkeleton& pet) {
  // The follower is set up before the teleport, so that the friend is put down by the new pet's
  // bone. The bone's name ends in the movement type, so the pet's skeleton needs one for each type
  // in use.
  EnableBoneFollower(pet, "companionFollowTarget" + EnumName(movementType));
  TeleportToPet(false);
  if (Flies()) EnableMovement();
}

// --- hats ---------------------------------------------------------------------------------------

void MinigameCompanionController::Wear(std::shared_ptr<const engine::SkinData> skin) {
  engine::Skeleton& pose = animControl->GetSkeletonAnimation()->Pose();
  pose.SetSkin(std::move(skin));
  // The slots go back to their setup pose so that they take their pictures from the new skin and
  // keep none of the old one.
  pose.SlotsToSetupPose();
}

void MinigameCompanionController::SetDefaultSkin() {
  defaultSkin = engine::Skeleton::CombineSkins("Default skin", {animControl->GetSkeletonAnimation()->Pose().Skin()});
}

void MinigameCompanionController::EnableHat(const std::string& hat) {
  // A part of the name is enough and the first match wins: "cap" also finds "redcap" if that is
  // listed earlier.
  const auto found = std::find_if(minigamesHatsList.begin(), minigamesHatsList.end(),
                                  [&](const auto& one) { return one.Name().find(hat) != std::string::npos; });
  if (found == minigamesHatsList.end()) return engine::Log::Error("Could not find " + hat + " hat in " + Name() + " minigame hats list");
  const engine::Skeleton& pose = animControl->GetSkeletonAnimation()->Pose();
  // The hat is added to the skin worn now, not to the default one. A second hat without DisableHat
  // in between is therefore combined with the first.
  Wear(engine::Skeleton::CombineSkins(pose.SkinName(), {pose.Skin(), (*found)->GetAttachedSkin(pose.Data())}));
}

void MinigameCompanionController::DisableHat() {
  if (defaultSkin) Wear(defaultSkin);
}

// --- its pet plays somewhere else -----------------------------------------------------------------

namespace {
void ReportNoPetInGame() { engine::Log::Error("Something went wrong. Minigame companion shouldn't need to reach this part of code!"); }
}  // namespace

PetTypes::Rotation MinigameCompanionController::GetPetRotation() const { return ReportNoPetInGame(), Rotation::None; }
bool MinigameCompanionController::IsPetBusy() const { return ReportNoPetInGame(), false; }
PetBehaviour* MinigameCompanionController::GetPet() const { return ReportNoPetInGame(), nullptr; }

}  // namespace Companion
