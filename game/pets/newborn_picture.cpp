// NewbornPicture: the bubble over an egg shows who is in it.

#include "game/pets/room_pet_behaviour.h"

class NewbornPicture : public Component {
 public:
  Ref<PetBehaviour> pet;
  FIELDS(pet)

  void OnEnabled() override {
    if (auto* picture = Get<engine::InterfaceSkeleton>(); picture && pet)
      picture->Pose().SetSkin(EnumName(pet->breed) + EnumName(PetTypes::Stage::Child));
  }
};
REGISTER_COMPONENT(NewbornPicture);
