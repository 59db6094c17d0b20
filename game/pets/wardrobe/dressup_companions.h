#pragma once
// The companions in the wardrobe: a button for each kind, and the question before a companion moves from one
// pet to another.

#include "game/pets/companion_breed.h"
#include "game/pets/wardrobe/dressup_menus.h"
#include "game/pets/wardrobe/dressup_notifications.h"

class DressupCompanionSelectionButton : public PrepareableContentElement {
 public:
  Ref<DressupCategoryContent> categoryContent;
  CompanionBreed companionBreed = CompanionBreed::None;
  Ref<Object> lockedDisplay;                            // while the player does not have the companion
  Ref<Object> petDisplayObject;                         // frame and portrait of the pet that has it
  std::vector<Ref<AnimationsControllerUI>> petDisplay;  // one for each species
  Ref<Object> removeButtonImg, backgroundGlowImage;     // while it rides with the pet on the podium
  Ref<DressupCompanionNotification> notification;
  FIELDS(categoryContent, companionBreed, lockedDisplay, petDisplayObject, petDisplay, removeButtonImg, backgroundGlowImage, notification)

  void OnCreated() override;
  void PrepareContent() override;
  virtual void ChooseCompanion();  // bound to the button
  void SetSelectedByPet(std::optional<PetTypes::Breed> pet);
  void SetRemoveButtonActiveState(bool state);
  CompanionBreed GetBreed() const { return companionBreed; }
  std::string GetWasSeenStatKey() const;
  bool IsUnlocked() const;
};

namespace DressUp {

// "The frog leaves the puppy and comes to the kitten?" told with pictures.
class CompanionSwitchPanel : public Component {
 public:
  std::vector<Ref<AnimationsControllerUI>> leftSidePets, leftSideCompanions, rightSidePets, rightSideCompanions;
  FIELDS(leftSidePets, leftSideCompanions, rightSidePets, rightSideCompanions)

  void EnableSwitchPanel(PetTypes::Breed fromPetBreed, bool fromPetIsAdult, PetTypes::Breed toPetBreed, bool toPetIsAdult,
                         CompanionBreed companionBreed);
  void OnConfirmButton();
  void OnCancelButton() { object().SetActive(false); }
};

}  // namespace DressUp
