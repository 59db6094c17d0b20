#pragma once
// JumperPetsSkinController: the pet that came along, with the hat of the place where it is, and the magnet while that works.

#include "game/core/skeleton/skeleton_components.h"
#include "game/minigames/scene/base_pets_skin_controller.h"

class JumperPetsSkinController : public BasePetsSkinController {
 public:
  static constexpr const char *HAT_SKIN = "MinigameHat", *MAGNET_POWERUP_SKIN = "MinigameJumperMagnet";  // tables
  MORE_FIELDS(BasePetsSkinController)

  void SetHatSkin(const std::string& environmentName);
  void SetMagnetSkin() { ShowMagnet(true); }
  void RemoveMagnetSkin() { ShowMagnet(false); }
  const std::string& GetCurrentSkin() const { return petSkin; }

 private:
  void ShowMagnet(bool show);
  void DressAll();
  void Dress(engine::SkeletonPlayer& pet, bool withMagnet) const;
  bool magnetIsActive_ = false;
  std::string latestEnvironmentName_;
};
