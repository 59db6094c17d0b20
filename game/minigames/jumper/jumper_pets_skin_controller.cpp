/*
 * Rebuilds a pet's look as one combined skin: its own, the hat of the place and the magnet. Both
 * setters store their part and dress all pets again, so a new hat keeps the magnet and the other
 * way round. The companion is handed to the bunny and changes hats on its OnEnvironmentChange
 * signal.
 */
#include "game/minigames/jumper/jumper_pets_skin_controller.h"

#include "game/minigames/jumper/bunny.h"
#include "game/minigames/scene/base_companions_skin_controller.h"

REGISTER_COMPONENT(JumperPetsSkinController);

void JumperPetsSkinController::SetHatSkin(const std::string& environmentName) {
  latestEnvironmentName_ = environmentName;
  DressAll();
}

void JumperPetsSkinController::ShowMagnet(bool show) {
  magnetIsActive_ = show;
  DressAll();
}

void JumperPetsSkinController::DressAll() {
  for (const auto& pet : skeletonAnimationList) Dress(*pet, magnetIsActive_);
  // These go without the magnet, whatever magnetIsActive_ says.
  for (const auto& pet : skeletonGraphicList) Dress(*pet, false);
}

void JumperPetsSkinController::Dress(engine::SkeletonPlayer& pet, bool withMagnet) const {
  pet.Initialize();
  const engine::SkeletonData& data = pet.Pose().Data();
  std::vector<std::shared_ptr<const engine::SkinData>> worn{data.FindSkin(pet.skin)};
  const auto add = [&](const std::string& table) {
    // A table that is not found is skipped, and the pet is dressed without that part.
    if (const Table<SkeletonSlotAttachment> item{table}) worn.push_back(item->GetAttachedSkin(data));
  };
  if (!latestEnvironmentName_.empty()) add(HAT_SKIN + latestEnvironmentName_);
  if (withMagnet) add(MAGNET_POWERUP_SKIN);
  pet.Pose().SetSkin(engine::Skeleton::CombineSkins("NewSkin" + latestEnvironmentName_, worn));
  // Slots can keep the old skin's attachments until they are reset; Update(0) then poses the pet
  // again without moving time on.
  pet.Pose().SlotsToSetupPose();
  pet.Update(0);
}

namespace MiniGames {

// The little friend comes along and changes its hat with the pet.
class JumperCompanionSkinController : public BaseCompanionsSkinController {
 public:
  Ref<Jumper::Bunny> bunnyMovementController;
  MORE_FIELDS(BaseCompanionsSkinController, bunnyMovementController)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override { bunnyMovementController->SetCompanion(companion); }
  void SetMinigameHat(Companion::MinigameCompanionController& companion) override {
    // Worn until the first place is announced.
    if (!companion.Flies()) companion.EnableHat("Parachute");
    companion.SetDefaultSkin();
    bunnyMovementController->OnEnvironmentChange.Add(companion, [&companion](const std::string& place) {
      companion.DisableHat();  // the last place's
      companion.EnableHat(place);
    });
  }
};
REGISTER_COMPONENT(JumperCompanionSkinController);

}  // namespace MiniGames
