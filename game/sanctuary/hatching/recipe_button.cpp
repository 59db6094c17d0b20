#include "game/sanctuary/hatching/recipe_button.h"

#include "game/sanctuary/hatching/companion_hatching.h"

namespace Sanctuary {

REGISTER_COMPONENT(RecipeButton).Operation("SetRecipe", &RecipeButton::SetRecipe);

namespace {
void Show(const Ref<Object>& part, bool shown) {
  if (part) part->SetActive(shown);
}
}  // namespace

void RecipeButton::SetUp(int amount) {
  if (blockAmountChanges_ || !recipe) return;
  const int needed = recipe->ResourcesNeeded.plantsAmount, shown = std::min(amount, needed);
  if (text) text->text = Format("{0}/{1}", shown, needed);
  SetCraftable(shown >= needed);
}

void RecipeButton::SetCraftable(bool able) {
  Show(checkMark, false);
  Show(exclamationMark, able);
  if (auto* egg = eggGraphic ? eggGraphic->Get<engine::Graphic>() : nullptr) egg->color.a = able ? 1 : 0.5f;
  if (text) text->color = able ? textActiveColor : textInactiveColor;
  if (buttonImg) buttonImg->color = able ? btnActiveColor : btnInactiveColor;
}

void RecipeButton::SetHatching() {
  blockAmountChanges_ = true;
  Show(button, false);
  Show(exclamationMark, false);
  Show(checkMark, true);
  if (auto* egg = eggGraphic ? eggGraphic->Get<engine::Graphic>() : nullptr) egg->color.a = 1;
}

void RecipeButton::SetHatched() {
  SetHatching();
  Show(eggGraphic, false);
  Show(companionGraphic, true);
}

void RecipeButton::SetRecipe() {
  if (CompanionHatching::instance) CompanionHatching::instance->SelectRecipe(*this);
}

}  // namespace Sanctuary
