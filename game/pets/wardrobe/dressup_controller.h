#pragma once
// DressUp::DressupController: the scene's wardrobe. The player brings a pet to it or taps the dress-up
// button; the view glides to a podium in front of a curtain, where the room's pets try things on one after
// another.
//
// It is also the scene's only service that puts clothes on skeletons: pets come to it when they start, and
// activities borrow it to show something for a while. Scenes where nobody dresses up have one that only does
// this.
//
// Two lists belong to each pet. The origin list is what it wears and is saved with it; the preview list is
// what it shows now.

#include <map>

#include "game/core/skeleton/skeleton_components.h"
#include "game/pets/action_controller.h"
#include "game/pets/animations_names.h"
#include "game/pets/companion_breed.h"
#include "game/pets/wardrobe/dressup_character.h"

class ClothesPurchasable;
class DressupCompanionSelectionButton;
class TweenAnimator;

namespace DressUp {

class CompanionSwitchPanel;
// A thing to wear. Its name tells where it goes: hat-3 is a hat.
using Attachment = Table<SkeletonSlotAttachment>;

class DressupController : public ActionWithObject {
 public:
  std::vector<Ref<DressupCharacter>> pets;  // who may be dressed here; none listed: all pets of the room
  // The camera: towards the wardrobe, at the podium, back.
  Vec3 zoomPos{0, 0, 0}, dressUpCamPos{0, 0, 0}, roomCamPos{0, 0, 0};
  Vec3 exitPodiumPosRight{0, 0, 0};  // where pets wait for their turn
  Ref<Object> dressUpUi;
  TemplateName clothesSelectParticles;
  Ref<Object> selectParticlesSpawnPos;
  Ref<AnimationsController> wardrobeAnimationsController, podiumAnimationsController;
  std::vector<Ref<Object>> choiceButtons;  // previous and next pet
  std::vector<Ref<Object>> disableDuringDressUp;
  Ref<TweenAnimator> dressUpFadeIn, dressUpFadeOut;
  Ref<NeedGift> correspondingGiftBox;
  Ref<CompanionSwitchPanel> switchPanel;
  std::vector<Ref<DressupCompanionSelectionButton>> companionSelectionButtons;  // none listed: all of the interface
  Ref<Object> companionStandPos, companionFlyRightPos, companionFlyLeftPos, companionHidePos;
  Ref<Object> getMorePanel;
  MORE_FIELDS(ActionWithObject, pets, zoomPos, dressUpCamPos, roomCamPos, exitPodiumPosRight, dressUpUi, clothesSelectParticles,
              selectParticlesSpawnPos, wardrobeAnimationsController, podiumAnimationsController, choiceButtons, disableDuringDressUp,
              dressUpFadeIn, dressUpFadeOut, correspondingGiftBox, switchPanel, companionSelectionButtons, companionStandPos,
              companionFlyRightPos, companionFlyLeftPos, companionHidePos, getMorePanel)

  static inline Ref<DressupController> instance;  // the one created last
  void OnCreated() override;
  void OnFirstRun() override;

  // --- a visit (dressup_controller.cpp) -----------------------------------------------------------
  void PrepareDressUp();  // the dress-up button
  void FinishDressUp();   // the exit buttons
  void ChooseNextPet() { ChooseNeighbour(1, Side::Right); }
  void ChoosePreviousPet() { ChooseNeighbour(-1, Side::Left); }
  void ChoosePetByBreed(PetTypes::Breed breed);
  void SelectPetManually(DressupCharacter* pet) { manuallySelectedPet_ = pet; }
  void RemoveFromAvailablePets(const DressupCharacter& pet);
  const std::vector<Ref<DressupCharacter>>& GetAvailablePets() const { return availablePets_; }
  DressupCharacter* GetSelectedPet() const { return selectedPet_.get(); }
  bool IsDressUpActive() const { return dressUpActive_; }
  bool GetBlockInput() const { return blockInput_; }
  void SetBlockInput(bool value) { blockInput_ = value; }

  // --- as an activity: only the player brings a pet ----------------------------------------------
  bool CanPetBeAssigned() override { return false; }
  void ExecuteActionSequence(PetBehaviour& pet) override;
  void ResetActionController(PetBehaviour&) override {}
  void ResetObject() override {}
  void ResetObjectMidAction(PetBehaviour&) override {}

  // --- clothes (dressup_clothes.cpp) --------------------------------------------------------------
  // Callers select the pet that they dress before each call.
  void SelectPet(DressupCharacter& pet) { selectedPet_ = &pet; }
  void LoadOriginAttachments(DressupCharacter& pet);
  void LoadPreviewAttachments(DressupCharacter& pet);
  // For skeletons that are no pet of the scene.
  void LoadAttachments(engine::Skeleton& skeleton, const std::shared_ptr<const engine::SkinData>& defaultSkin,
                       const std::vector<std::string>& names);
  // A worn one comes off, unless it was just bought.
  void SetAttachment(const Attachment& attachment, bool afterPurchase);
  void SetAttachmentPreview(const Attachment& attachment, bool playSound);  // for a while, not kept
  ClothesPurchasable* GetTriedOn() const;                                   // the last thing that the selected pet shows and doesn't keep
  void DropTriedOn();
  void RemoveAttachment(const Attachment& attachment);
  void AddAttachment(const Attachment& attachment);                 // something that no table describes
  const Attachment* FindAttachmentByName(const std::string& name);  // valid until the next call
  void SetAttachmentRemoveButtonState(const std::string& name, bool state);
  void SetEquippableRemoveButtonsState(DressupCharacter& pet, bool state);
  static std::string SlotWord(std::string name);  // "hat" of "hat-13" and "hat 4 (Christmas)"

  // --- companions (dressup_companions.cpp) --------------------------------------------------------
  // Gives it to the pet on the podium, takes it away, or asks whether it may leave another pet.
  void SetCompanion(DressupCompanionSelectionButton& companionButton);
  void RemoveCompanionFrom();  // from the pet that has the wanted one
  void ChangeCompanionConfirm();
  void OnLockedCompanionClick();
  static inline Signal<> onCompanionChosen;  // a pet has got one

 private:
  enum class Side { Left, Right };
  static constexpr float GLIDE_TIME = 1;

  std::vector<DressupCharacter*> WhoCanDress() const;
  void SetupDressUp();
  void CountVisit();
  void DressupInitialSetup();
  void OnActualDressupFinish();
  void ReturnToRoom();
  void GlideBack(DressupCharacter* towards);
  void SetUiButtonsActive(bool state);
  void ChooseNeighbour(int step, Side side);
  void ChooseAnother(int index, Side side);
  void ChoosePet(int index, Side side);
  void PlaySelectionSequence(DressupCharacter& character, Side side);
  void PlayDeselectionSequence(DressupCharacter& character, Side side);
  void SimulateMovementInFixedDuration(DressupCharacter& character, float duration, int podiumBone);
  Tween Fade(DressupCharacter& character, float from, float to, float duration);
  Vec3 PodiumPlace(int bone) const;
  DressupCharacter* OnPodium() const;

  void Load(DressupCharacter& pet, const DressupCharacter::Clothes& list);
  float HatHeight(const std::vector<std::string>& names);
  void ClearSlotOf(const std::string& name, const DressupCharacter::Clothes& list);
  void PutBackOwn(const std::string& name, std::vector<std::string>& preview);
  void PlayAnimation();

  void SetUpSelectedCompanions();
  std::map<CompanionBreed, PetTypes::Breed> Holders() const;
  std::optional<PetTypes::Breed> HolderOf(CompanionBreed companion) const;
  DressupCompanionSelectionButton* ButtonOf(const PetCompanion* companion) const;
  bool NeedRemoveFromOtherPet(DressupCompanionSelectionButton& companionButton);
  void RemoveCompanion();
  void SetCompanionPosAndRot(Side side);
  void PlaceCompanion(PetCompanion& companion, Side side);

  std::vector<Attachment> attachments_;                     // that were asked for so far
  std::map<std::string, Ref<ClothesPurchasable>> clothes_;  // during a visit, by the name of what they sell
  std::vector<Ref<DressupCharacter>> availablePets_;
  Ref<DressupCharacter> selectedPet_, manuallySelectedPet_;
  DressUpAnimations dressUpAnimations_;
  bool blockInput_ = false, dressUpActive_ = false;
  int selectedPetIndex_ = 0;
  int jumpTargetBone_ = -1, rightSpawnBone_ = -1, leftSpawnBone_ = -1;  // of the podium
  double visitStart_ = 0;
  std::vector<Ref<Object>> hiddenButtons_;
  Ref<DressupCompanionSelectionButton> selectedCompanion_;
  PetTypes::Breed companionSelectedBy_ = PetTypes::Breed::retriever;
};

}  // namespace DressUp
