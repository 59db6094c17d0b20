#pragma once
// BasePetsSkinController: dresses the pets of a game's scene like the one that came along from the room. Who comes to the dogs' game
// with a cat meets the game's own dog.

#include "game/core/places.h"
#include "game/core/words.h"

class BasePetsSkinController : public Component {
 public:
  Scenes correspondingScene = Scenes::DogRoom;
  std::vector<Ref<engine::WorldSkeleton>> skeletonAnimationList;
  std::vector<Ref<engine::InterfaceSkeleton>> skeletonGraphicList;
  std::string defaultPetSkin, petSkin;
  FIELDS(correspondingScene, skeletonAnimationList, skeletonGraphicList, defaultPetSkin, petSkin)

  void OnCreated() override;
  // Whether a skeleton has it; without one, whether the scene's pets have it.
  bool SkinExists(const std::string& skin, engine::SkeletonPlayer* skeleton = nullptr) const;
  void SetPetSkins(const std::string& skin);

  // The skin of the pet that came along, if the game is of its room; otherwise what is given.
  static std::string HandedSkin(std::string otherwise);
  // One skeleton; false when it lacks the skin and wears the other one. Children get their build by an animation.
  static bool Dress(engine::SkeletonPlayer& skeleton, const std::string& skin, const std::string& otherwise);
};
