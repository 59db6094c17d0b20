/*
 * Fills the wardrobe's tabs at each opening and switches between them. The container has each
 * category prepare its content, whose elements decide for themselves whether to show; a tab left
 * without an active card hides, and firstSelection opens. After that a tap goes through
 * SelectCategory, which opens its own content and lets the container close the rest. Pet buttons
 * draw on the DressupController's available pets and hand the choice back to it.
 */
#include "game/pets/wardrobe/dressup_menus.h"

#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/dressup_controller.h"

REGISTER_COMPONENT(DressupCategoryContent);
REGISTER_COMPONENT(DressupCategoriesContainer);
REGISTER_COMPONENT(DressupCategory).Operation("SelectCategory", &DressupCategory::SelectCategory);
REGISTER_COMPONENT(DressupPetSelectionButton).Operation("ChoosePet", &DressupPetSelectionButton::ChoosePet);

// --- panels -------------------------------------------------------------------------------------

void DressupCategoryContent::OpenCategoryContent() {
  Log::Message("Open category: " + Name());
  object().SetActive(true);
  OnContentOpen();
}

void DressupCategoryContent::PrepareContent() {
  ResetScrollRects();
  for (PrepareableContentElement* element : object().GetAllInChildren<PrepareableContentElement>(true)) element->PrepareContent();
}

// Lists begin at the top and at the left.
void DressupCategoryContent::ResetScrollRects() {
  if (!scrollRect) return;
  // Stopped first, or a list still rolling from the last swipe would drift away from the place set
  // next.
  scrollRect->StopMoving();
  scrollRect->SetNormalized({0, 1});
}

// Looks only at the direct children of contentTransform, and only makes sense after
// PrepareContent, when the cards have settled whether they show.
bool DressupCategoryContent::HasActiveElements() const {
  if (!contentTransform) return false;
  const auto cards = contentTransform->Children();
  return std::any_of(cards.begin(), cards.end(), [](auto& card) { return card && card->IsActive(); });
}

// --- tabs ---------------------------------------------------------------------------------------

// The first time the tabs are not there yet.
void DressupCategoriesContainer::OnEnabled() {
  if (initialized_) OnDressupOpen();
}
// The first enabling finds initialized_ false and leaves the opening to this method; each later
// one goes through OnEnabled.
void DressupCategoriesContainer::OnFirstRun() {
  initialized_ = true;
  OnDressupOpen();
}

void DressupCategoriesContainer::OnDressupOpen() {
  for (const auto& category : categories) {
    if (!category) continue;
    category->PrepareCategory();
    category->SetCategoryActiveState(category == firstSelection);
  }
  StartRoutine(WakeFigures());
}

// All friends at once would hold up the tap on their tab.
Routine DressupCategoriesContainer::WakeFigures() {
  // Collects the figures first and then wakes one per frame, so 12 figures take 12 frames. They
  // are held by Ref because one may be gone before its turn comes.
  std::vector<Ref<engine::InterfaceSkeleton>> figures;
  for (const auto& category : categories)
    if (category && category->categoryContent && category->categoryContent->contentTransform)
      for (const auto& card : category->categoryContent->contentTransform->Children())
        for (auto* figure : card->GetAllInChildren<engine::InterfaceSkeleton>()) figures.emplace_back(figure);
  for (const auto& figure : figures) {
    co_await NextFrame();
    if (figure) figure->Initialize();
  }
}

void DressupCategoriesContainer::OnCategoryChanged(const DressupCategory& selectedCategory) {
  for (const auto& category : categories)
    if (category && category != &selectedCategory) category->SetCategoryActiveState(false);
}

void DressupCategory::OnCreated() {
  if (categoriesContainer) categoriesContainer->AssignCategory(*this);
}
void DressupCategory::SelectCategory() {
  SetCategoryActiveState(true);
  if (categoriesContainer) categoriesContainer->OnCategoryChanged(*this);
}
void DressupCategory::PrepareCategory() {
  // A tab without content is neither hidden nor shown here; it keeps the state it had.
  if (!categoryContent) return;
  categoryContent->PrepareContent();
  object().SetActive(categoryContent->HasActiveElements());
}
void DressupCategory::SetCategoryActiveState(bool activeState) {
  if (categoryContent) activeState ? categoryContent->OpenCategoryContent() : categoryContent->CloseCategoryContent();
  if (activeSelectionImage) activeSelectionImage->SetActive(activeState);
}

// --- pets ---------------------------------------------------------------------------------------

void DressupPetSelectionButton::PrepareContent() {
  const auto* wardrobe = DressUp::DressupController::instance.get();
  DressupCharacter* pet = nullptr;
  // With a single pet there is nothing to choose, so even the button of its own breed hides.
  if (wardrobe && wardrobe->GetAvailablePets().size() > 1)
    for (const auto& one : wardrobe->GetAvailablePets())
      if (one && one->GetBreed() == petBreed) pet = one.get();
  object().SetActive(pet != nullptr);
  // SetSkin and SetAgeAlpha come after this check because SetAgeAlpha uses animControl without
  // testing it.
  if (!pet || !animControl || !pet->GetAnimControl()) return;
  SetSkin();
  // The portrait copies the alpha of the pet's own track 6, so both show the same age; with
  // nothing on that track it is 0.
  const engine::Entry age = pet->GetAnimControl()->GetSkeletonAnimation()->State().Current(6);
  SetAgeAlpha(age ? age->alpha : 0, SavedStats::GetStat(EnumName(petBreed) + "_" + Stats::ADULT_TRANSITION_CONFIRMED) == 1);
}

void DressupPetSelectionButton::ChoosePet() {
  if (auto wardrobe = DressUp::DressupController::instance) wardrobe->ChoosePetByBreed(petBreed);
}

void DressupPetSelectionButton::SetAgeAlpha(float alpha, bool isAdult) {
  animControl->StopAnimationOnTrack(6);
  if (isAdult) animControl->SetAnimation("07ageDiaperPacifier", 7).SetLoop();
  animControl->SetAnimation("06age", 6).SetLoop();
  // Alpha belongs to the entry and not to the track, so it can be set only after SetAnimation has
  // made the new entry.
  if (const engine::Entry age = animControl->GetSkeletonGraphic()->State().Current(6)) age->alpha = alpha;
  animControl->UpdateSkeleton();
}
