// Who rides: the pet that came along from the room, and its little friend.
#include "game/core/session/scenes_management.h"
#include "game/core/utilities.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/scene/base_companions_skin_controller.h"
#include "game/minigames/scene/base_pets_skin_controller.h"

namespace MiniGames::Runner {

// A pet that has a look of its own for the ride wears that; its name begins small there.
class RunnerPetsSkinController : public BasePetsSkinController {
 public:
  Ref<engine::WorldSkeleton> gameAreaPet;
  std::string gameAreaPetSkinName;
  MORE_FIELDS(BasePetsSkinController, NEEDED(gameAreaPet), gameAreaPetSkinName)

  void OnCreated() override {
    BasePetsSkinController::OnCreated();
    const std::string own = ExtensionMethods::ToLowerFirst(ScenesManagement::instance->GetMiniGamePetName());
    const bool isFromHere = !HandedSkin("").empty();
    gameAreaPetSkinName = isFromHere && !own.empty() && SkinExists(own, gameAreaPet.get()) ? own : petSkin;
    Dress(*gameAreaPet, gameAreaPetSkinName, defaultPetSkin);
  }
};
REGISTER_COMPONENT(RunnerPetsSkinController);

// Who walks gets a small board of its own, and a rope.
class RunnerCompanionSkinController : public BaseCompanionsSkinController {
 public:
  Table<SkeletonSlotAttachment> skateboard;
  MORE_FIELDS(BaseCompanionsSkinController, skateboard)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override {
    if (companion.movementType == Companion::CompanionMovementType::Walking && skateboard) {
      engine::Skeleton& pose = companion.animControl->GetSkeletonAnimation()->Pose();
      pose.SetSkin(engine::Skeleton::CombineSkins("minigameSkateboard", {pose.Skin(), skateboard->GetAttachedSkin(pose.Data())}));
      pose.SlotsToSetupPose();
    }
    companion.SetDefaultSkin();
    MovementController::instance->SetCompanion(companion);
  }
};
REGISTER_COMPONENT(RunnerCompanionSkinController);

}  // namespace MiniGames::Runner
