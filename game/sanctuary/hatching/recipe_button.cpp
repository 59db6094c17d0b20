/*
 * Turns a count of vegetables into the look of one recipe, until the egg is taken and later counts
 * are ignored; a tap hands the button itself to CompanionHatching.
 */
#include "game/sanctuary/hatching/recipe_button.h"

#include "game/sanctuary/hatching/companion_hatching.h"

namespace Sanctuary {

REGISTER_COMPONENT(RecipeButton).Operation("SetRecipe", &RecipeButton::SetRecipe);

void RecipeButton::SetUp(int amount) {
  if (blockAmountChanges_ || !recipe) return;
  // With 5 needed, a count of 7 shows 5/5 and is craftable, while a count of 3 shows 3/5 and is
  // not.
  const int needed = recipe->ResourcesNeeded.plantsAmount, shown = std::min(amount, needed);
  if (text) text->text = Format("{0}/{1}", shown, needed);
  SetCraftable(shown >= needed);
}

void RecipeButton::SetCraftable(bool able) {
  SetActive(checkMark, false);
  SetActive(exclamationMark, able);
  if (text) text->color = able ? textActiveColor : textInactiveColor;
  if (buttonImg) buttonImg->color = able ? btnActiveColor : btnInactiveColor;
}

void RecipeButton::SetHatching() {
  blockAmountChanges_ = true;
  SetActive(button, false);
  SetActive(exclamationMark, false);
  SetActive(checkMark, true);
}

void RecipeButton::SetHatched() {
  // Sets the block on amounts too, so a recipe can go straight to hatched without having been
  // shown as hatching.
  SetHatching();
  SetActive(eggGraphic, false);
  SetActive(companionGraphic, true);
}

void RecipeButton::SetRecipe() {
  if (CompanionHatching::instance) CompanionHatching::instance->SelectRecipe(*this);
}

}  // namespace Sanctuary
