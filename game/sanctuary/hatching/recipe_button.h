#pragma once
// RecipeButton: one egg in the machine's book of recipes. It shows how many vegetables there are for it and how many it takes, whether it
// lies in a basket already, and who came out of it. Each friend is hatched once.

#include "game/sanctuary/garden/plants.h"

namespace Sanctuary {

class RecipeButton : public Component {
 public:
  Ref<Object> companionGraphic, eggGraphic, checkMark, button, exclamationMark;
  Ref<Text> text;
  Ref<Image> buttonImg;
  Color btnActiveColor, btnInactiveColor, textActiveColor, textInactiveColor;
  Table<RecipeInfoSO> recipe;
  FIELDS(companionGraphic, eggGraphic, checkMark, button, exclamationMark, text, buttonImg, btnActiveColor, btnInactiveColor,
         textActiveColor, textInactiveColor, recipe)

  void SetUp(int amount);  // so many vegetables are there
  void SetHatching();
  void SetHatched();
  void SetRecipe();  // a tap
  bool IsTaken() const { return blockAmountChanges_; }

 private:
  void SetCraftable(bool able);
  bool blockAmountChanges_ = false;
};

}  // namespace Sanctuary
