#pragma once
// What grows in the garden, and what it is good for: seeds, ripe vegetables and the recipes that turn them into eggs.

#include "game/core/purchasable.h"
#include "game/pets/companion_breed.h"

// The names form stats, events and skins, the values are saved.
NAMED_ENUM(PlantEnum, None = 0, Radish, Corn, Cauliflower, Peas, Zucchini, Onion, Carrot)

// A bag of seeds.
struct SeedPurchasableInfoSO : PurchasableInfoSO {
  PlantEnum PlantName = PlantEnum::None;
  bool IsLockedByAd = false;  // costs nothing
  MORE_FIELDS(PurchasableInfoSO, PlantName, IsLockedByAd)
  std::string GetName() const { return EnumName(PlantName); }
};

// So many of one vegetable.
struct ResourceData {
  PlantEnum plantName = PlantEnum::None;
  int plantsAmount = 0;
  FIELDS(plantName, plantsAmount)
};

// The two colours that the machine paints an egg with; the names end those of its animations.
NAMED_ENUM(ColorPair, Rainbow = 0, GreenOrange, BluePurple, RedGreen, PurpleWhite, PurpleYellow, GreenGreen, PinkGreen, PurpleCyan,
           GreenYellow, BlueOrange, PurpleBlue, GreenWhite, BluePink, PinkWhite, YellowWhite, GreenPurple, CyanYellow)

struct RecipeInfoSO {
  ResourceData ResourcesNeeded;
  int IncubateTime = 0;  // seconds
  ColorPair PaintColor = ColorPair::Rainbow;
  CompanionBreed Breed = CompanionBreed::None;
  FIELDS(ResourcesNeeded, IncubateTime, PaintColor, Breed)
};
