/*
 * Chooses a skin for the pets of a game scene and puts it on every listed skeleton, in the world
 * and in the interface. OnCreated takes the skin handed over from the room, falls back to the
 * default if it is empty or unknown, and passes it to Dress.
 */
#include "game/minigames/scene/base_pets_skin_controller.h"

#include "game/core/session/scenes_management.h"
#include "game/economy/gift_box_progress_handler.h"

REGISTER_COMPONENT(BasePetsSkinController);

std::string BasePetsSkinController::HandedSkin(std::string otherwise) {
  const auto* room = GiftProgressHandlerController::instance.get();
  if (!room || EnumName(room->GetCorrespondingSceneName()) != ScenesManagement::previousRoomName) return otherwise;
  return ScenesManagement::instance->GetMiniGamePetSkin();
}

void BasePetsSkinController::OnCreated() {
  petSkin = HandedSkin(petSkin);
  if (petSkin.empty() || !SkinExists(petSkin)) petSkin = defaultPetSkin;
  SetPetSkins(petSkin);
}

bool BasePetsSkinController::SkinExists(const std::string& skin, engine::SkeletonPlayer* skeleton) const {
  if (!skeleton && !skeletonAnimationList.empty()) skeleton = skeletonAnimationList.front().get();
  if (!skeleton && !skeletonGraphicList.empty()) skeleton = skeletonGraphicList.front().get();
  // With no skeleton to ask, the answer is yes, so the skin is kept.
  return !skeleton || (skeleton->skeleton && skeleton->skeleton->FindSkin(skin));
}

bool BasePetsSkinController::Dress(engine::SkeletonPlayer& skeleton, const std::string& skin, const std::string& otherwise) {
  const bool has = skeleton.skeleton && skeleton.skeleton->FindSkin(skin);
  skeleton.Initialize();
  skeleton.skin = has ? skin : otherwise;
  skeleton.Pose().SetSkin(skeleton.skin);
  skeleton.Pose().SlotsToSetupPose();
  // Goes by the skin asked for, even if the other one is worn. Track 6 is cleared first and the
  // looped age animation mixed in at half strength.
  if (skin.ends_with("Child")) {
    skeleton.State().Clear(6);
    skeleton.State().Set(6, "06age", true)->alpha = 0.5f;
  }
  return has;
}

void BasePetsSkinController::SetPetSkins(const std::string& skin) {
  const auto dress = [&](const auto& list) {
    for (const auto& one : list)
      if (one && Dress(*one, skin, defaultPetSkin)) one->object().SetActive(true);
  };
  dress(skeletonAnimationList);
  dress(skeletonGraphicList);
}
