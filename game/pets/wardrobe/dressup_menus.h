#pragma once
// The wardrobe's interface: round tabs, and for each a panel with cards to scroll through. Tabs whose panel
// has nothing to show are left out.

#include "game/core/panels/scroll_rect_extended.h"
#include "game/core/session/new_content_panel.h"
#include "game/core/skeleton/animations_controller_ui.h"
#include "game/pets/pet_types.h"

class DressupCategory;

// A tab's panel.
class DressupCategoryContent : public Component {
 public:
  Ref<ScrollRectExtended> scrollRect;
  Ref<Object> contentTransform;  // the cards are its children
  FIELDS(scrollRect, contentTransform)
  Signal<> OnContentOpen;

  void OpenCategoryContent();
  void CloseCategoryContent() { object().SetActive(false); }
  void PrepareContent();
  void ResetScrollRects();
  bool HasActiveElements() const;
};

class DressupCategoriesContainer : public Component {
 public:
  Ref<DressupCategory> firstSelection;  // opens first
  FIELDS(firstSelection)
  std::vector<Ref<DressupCategory>> categories;  // they come by themselves

  void OnEnabled() override;
  void OnFirstRun() override;
  void OnDressupOpen();
  void AssignCategory(DressupCategory& category) { categories.emplace_back(category); }
  void OnCategoryChanged(const DressupCategory& selectedCategory);

 private:
  Routine WakeFigures();
  bool initialized_ = false;
};

class DressupCategory : public Component {
 public:
  Ref<Object> activeSelectionImage;  // shown while it is selected
  Ref<DressupCategoriesContainer> categoriesContainer;
  Ref<DressupCategoryContent> categoryContent;
  FIELDS(activeSelectionImage, categoriesContainer, categoryContent)

  void OnCreated() override;
  void SelectCategory();  // bound to the tab
  void PrepareCategory();
  virtual void SetCategoryActiveState(bool activeState);
  bool IsCategoryOpen() const { return categoryContent && categoryContent->object().IsActiveInHierarchy(); }
};

// Brings a pet onto the podium. It shows itself while that pet is among several who dress up.
class DressupPetSelectionButton : public PrepareableContentElement {
 public:
  Ref<AnimationsControllerUI> animControl;  // the pet in the button
  PetTypes::Breed petBreed = PetTypes::Breed::retriever;
  FIELDS(NEEDED(animControl), petBreed)

  void PrepareContent() override;
  void ChoosePet();  // bound to the button
  void SetSkin() { animControl->SetSkin(EnumName(petBreed) + "Child"); }
  void SetAgeAlpha(float alpha, bool isAdult);
};
