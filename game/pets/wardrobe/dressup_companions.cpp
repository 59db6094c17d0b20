/*
 * Gives companions to pets so that a companion belongs to one pet at a time. A button's
 * ChooseCompanion calls SetCompanion, which takes the companion off, gives it at once or, if
 * another pet holds it, opens the switch panel and waits. Confirming there frees it from the old
 * holder and then runs ChangeCompanionConfirm, the step that a free companion takes directly.
 * selectedCompanion_ and companionSelectedBy_ carry the choice across that wait. Who holds what is
 * worked out by Holders from the pets in availablePets_ and the saved records of the other breeds.
 */
#include "game/pets/wardrobe/dressup_companions.h"

#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/core/utilities.h"
#include "game/pets/pet_data.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "kit/analytics/quill_pulse_events_manager.h"

namespace {
// Of several skeletons only the one that has such a skin shows.
void ShowTheOneWith(const std::vector<Ref<AnimationsControllerUI>>& side, const std::string& skinName) {
  const std::string skin = ExtensionMethods::ToLowerFirst(skinName);
  for (const auto& one : side) {
    if (!one) continue;
    // A skeleton without the skin is switched off, so the side stays empty when none of them has
    // it.
    const bool fits = one->HasSkin(skin);
    if (fits) one->SetSkin(skin);
    one->object().SetActive(fits);
  }
}
// Gives names such as retrieverAdult or retrieverChild, which the skins of the skeletons must
// match.
std::string SkinOf(PetTypes::Breed breed, bool isAdult) { return EnumName(breed) + (isAdult ? "Adult" : "Child"); }
bool IsAdult(PetTypes::Breed breed) { return SavedStats::GetStat(EnumName(breed) + "_" + Stats::ADULT_TRANSITION_CONFIRMED) == 1; }
}  // namespace

// --- a companion's button -----------------------------------------------------------------------

REGISTER_COMPONENT(DressupCompanionSelectionButton).Operation("ChooseCompanion", &DressupCompanionSelectionButton::ChooseCompanion);

void DressupCompanionSelectionButton::OnCreated() {
  // The refresh hangs on the category's signal and not on the button's own activity, as
  // PrepareContent may have switched its object off.
  if (categoryContent) categoryContent->OnContentOpen.Add(*this, [this] { PrepareContent(); });
}

void DressupCompanionSelectionButton::PrepareContent() {
  object().SetActive(SavedStats::GetStat(Stats::SANCTUARY_PANEL_SHOWN) == 1);
  if (lockedDisplay) lockedDisplay->SetActive(!IsUnlocked());
  if (!IsUnlocked()) object().MoveToLast();  // who has hatched stands before the eggs
  if (notification) notification->ResetNotification();
}

void DressupCompanionSelectionButton::ChooseCompanion() {
  const auto wardrobe = DressUp::DressupController::instance;
  if (!wardrobe) return;
  if (!IsUnlocked()) return wardrobe->OnLockedCompanionClick();
  if (notification) notification->SaveEquipableStatOnFirstPreview();
  wardrobe->SetCompanion(*this);
}

void DressupCompanionSelectionButton::SetSelectedByPet(std::optional<PetTypes::Breed> pet) {
  if (petDisplayObject) petDisplayObject->SetActive(pet.has_value());
  if (pet) ShowTheOneWith(petDisplay, SkinOf(*pet, IsAdult(*pet)));
}
void DressupCompanionSelectionButton::SetRemoveButtonActiveState(bool state) {
  if (removeButtonImg) removeButtonImg->SetActive(state);
  if (backgroundGlowImage) backgroundGlowImage->SetActive(state);
}

std::string DressupCompanionSelectionButton::GetWasSeenStatKey() const { return EnumName(companionBreed) + Stats::EQUIPABLE_SEEN_SUFFIX; }
bool DressupCompanionSelectionButton::IsUnlocked() const { return PetCompanion::isUnlocked(static_cast<int>(companionBreed)); }

namespace DressUp {

// --- the question -------------------------------------------------------------------------------

REGISTER_COMPONENT(CompanionSwitchPanel)
    .Operation("OnConfirmButton", &CompanionSwitchPanel::OnConfirmButton)
    .Operation("OnCancelButton", &CompanionSwitchPanel::OnCancelButton);

void CompanionSwitchPanel::EnableSwitchPanel(PetTypes::Breed fromPetBreed, bool fromPetIsAdult, PetTypes::Breed toPetBreed,
                                             bool toPetIsAdult, CompanionBreed companionBreed) {
  ShowTheOneWith(leftSidePets, SkinOf(fromPetBreed, fromPetIsAdult));
  ShowTheOneWith(rightSidePets, SkinOf(toPetBreed, toPetIsAdult));
  ShowTheOneWith(leftSideCompanions, EnumName(companionBreed));
  ShowTheOneWith(rightSideCompanions, EnumName(companionBreed));
  object().SetActive(true);
}

void CompanionSwitchPanel::OnConfirmButton() {
  if (const auto wardrobe = DressupController::instance) {
    // The old holder must lose the companion before the selected pet gets it, or both would have
    // it. RemoveCompanionFrom goes by companionSelectedBy_, which was set when the panel was
    // opened.
    wardrobe->RemoveCompanionFrom();
    wardrobe->ChangeCompanionConfirm();
  }
  object().SetActive(false);
}

// --- the wardrobe's side ------------------------------------------------------------------------

// Who has whom. Pets that are here know best; those of other rooms have their records.
std::map<CompanionBreed, PetTypes::Breed> DressupController::Holders() const {
  std::map<CompanionBreed, PetTypes::Breed> holders;
  std::vector<PetTypes::Breed> here;
  for (const auto& pet : availablePets_) {
    if (!pet) continue;
    here.push_back(pet->GetBreed());
    // try_emplace keeps the first holder entered, so a pet that is here wins over a record that
    // names the same companion.
    if (pet->GetAttachedCompanion()) holders.try_emplace(static_cast<CompanionBreed>(pet->GetAttachedCompanion()->Breed()), here.back());
  }
  for (const auto& [number, name] : engine::EnumEntries<PetTypes::Breed>()) {
    const auto breed = static_cast<PetTypes::Breed>(number);
    // A breed that is here is skipped even when it has no companion, so an older record can't give
    // it one.
    if (std::find(here.begin(), here.end(), breed) != here.end()) continue;
    const auto record = DataManager::LoadData<PetData>(PetTypes::RecordKey(name));
    // In a record, 0 stands for no companion; RemoveCompanionFrom writes it.
    if (record && record->attachedCompanion != 0) holders.try_emplace(static_cast<CompanionBreed>(record->attachedCompanion), breed);
  }
  return holders;
}

std::optional<PetTypes::Breed> DressupController::HolderOf(CompanionBreed companion) const {
  const auto holders = Holders();
  const auto found = holders.find(companion);
  return found == holders.end() ? std::nullopt : std::optional(found->second);
}

void DressupController::SetUpSelectedCompanions() {
  if (companionSelectionButtons.empty() && dressUpUi)
    for (auto* button : dressUpUi->GetAllInChildren<DressupCompanionSelectionButton>(true)) companionSelectionButtons.emplace_back(button);
  if (companionSelectionButtons.empty()) return;
  // Asked once for the whole loop: Holders loads records for the breeds that aren't here, and
  // calling HolderOf for each button would repeat that.
  const auto holders = Holders();
  for (const auto& button : companionSelectionButtons)
    if (button)
      if (const auto holder = holders.find(button->GetBreed()); holder != holders.end()) button->SetSelectedByPet(holder->second);
}

DressupCompanionSelectionButton* DressupController::ButtonOf(const PetCompanion* companion) const {
  for (const auto& button : companionSelectionButtons)
    if (companion && button && static_cast<int>(button->GetBreed()) == companion->Breed()) return button.get();
  return nullptr;
}

void DressupController::SetCompanion(DressupCompanionSelectionButton& companionButton) {
  if (!selectedPet_ || blockInput_) return;
  // A tap on the companion that the pet already has takes it off. This must come before the search
  // for a holder, which would find this same pet and ask the player to move the companion from it
  // to itself.
  if (ButtonOf(selectedPet_->GetAttachedCompanion()) == &companionButton) return RemoveCompanion();
  selectedCompanion_ = &companionButton;
  if (!NeedRemoveFromOtherPet(companionButton)) ChangeCompanionConfirm();
}

bool DressupController::NeedRemoveFromOtherPet(DressupCompanionSelectionButton& companionButton) {
  const auto holder = HolderOf(companionButton.GetBreed());
  if (!holder) return false;
  // Kept for RemoveCompanionFrom, which runs once the player confirms.
  companionSelectedBy_ = *holder;
  const PetTypes::Breed wants = selectedPet_->GetBreed();
  if (switchPanel) switchPanel->EnableSwitchPanel(*holder, IsAdult(*holder), wants, IsAdult(wants), companionButton.GetBreed());
  // True makes SetCompanion stop there; the change then waits for OnConfirmButton.
  return true;
}

void DressupController::RemoveCompanionFrom() {
  for (const auto& pet : availablePets_)
    if (pet && pet->GetBreed() == companionSelectedBy_) return pet->RemoveAttachedCompanion();
  // Without an object in availablePets_ to call, the saved record is edited instead; if there is
  // none, nothing happens.
  const std::string key = PetTypes::RecordKey(EnumName(companionSelectedBy_));  // it lives in another room
  if (auto record = DataManager::LoadData<PetData>(key)) {
    record->attachedCompanion = 0;
    DataManager::SaveData(key, *record);
  }
}

void DressupController::RemoveCompanion() {
  if (!selectedPet_ || !selectedPet_->GetAttachedCompanion()) return;
  // The button is looked up through the companion, so this has to come before
  // RemoveAttachedCompanion.
  if (DressupCompanionSelectionButton* button = ButtonOf(selectedPet_->GetAttachedCompanion())) {
    button->SetSelectedByPet(std::nullopt);
    button->SetRemoveButtonActiveState(false);
  }
  selectedPet_->RemoveAttachedCompanion();
}

void DressupController::ChangeCompanionConfirm() {
  if (!selectedPet_ || !selectedCompanion_) return;
  // Takes off what the pet had until now; after SetAttachedCompanion it would take off the new
  // one.
  RemoveCompanion();
  const CompanionBreed breed = selectedCompanion_->GetBreed();
  selectedCompanion_->SetSelectedByPet(selectedPet_->GetBreed());
  selectedCompanion_->SetRemoveButtonActiveState(true);
  selectedPet_->SetAttachedCompanion(static_cast<int>(breed));
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Companions Chosen", EnumName(breed) + "_chosen", -1);
  if (PetCompanion* companion = selectedPet_->GetAttachedCompanion()) {
    companion->PrepareForDressup();
    // A pet that looks left gets its companion on the right, and otherwise on the left, so it
    // stands behind the pet.
    PlaceCompanion(*companion, selectedPet_->GetRotationEnum() == PetTypes::Rotation::Left ? Side::Right : Side::Left);
  }
  onCompanionChosen();
}

void DressupController::OnLockedCompanionClick() {
  if (getMorePanel) getMorePanel->SetActive(true);
}

void DressupController::PlaceCompanion(PetCompanion& companion, Side side) {
  // Companions that fly have a place on each side; the others share one, so for them the side
  // doesn't change the place.
  const Ref<Object>& place = !companion.Flies() ? companionStandPos : side == Side::Right ? companionFlyRightPos : companionFlyLeftPos;
  if (place) companion.TeleportToPos(place->Position());
}

void DressupController::SetCompanionPosAndRot(Side side) {
  PetCompanion* companion = selectedPet_ ? selectedPet_->GetAttachedCompanion() : nullptr;
  if (!companion) return;
  PlaceCompanion(*companion, side);
  // The companion looks away from its own side: on the right it turns left, the same way as a pet
  // that looks left.
  companion->SetRotation(side == Side::Right ? PetTypes::Rotation::Left : PetTypes::Rotation::Right);
}

}  // namespace DressUp
