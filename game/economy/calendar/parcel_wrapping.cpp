/*
 * Skins that the skeleton's data lacks are skipped, the others merged in list order, and the pose
 * reset once the result is set.
 */
#include "game/economy/calendar/parcel_wrapping.h"

REGISTER_COMPONENT(ParcelWrapping);

void ParcelWrapping::Wrap() {
  auto* box = Get<engine::InterfaceSkeleton>();
  if (!box || !box->IsUsable()) return;
  std::vector<std::shared_ptr<const engine::SkinData>> worn;
  for (const std::string& name : skins)
    if (auto skin = box->Pose().Data().FindSkin(name)) worn.push_back(skin);
  box->Pose().SetSkin(engine::Skeleton::CombineSkins("Parcel", worn));
  box->Pose().ToSetupPose();
}
