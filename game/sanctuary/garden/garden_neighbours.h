#pragma once
// What the beds, the seed shop and the lesson need of the machine beside them and of the tray with the vegetables. Those plug in when
// they are created:
//
//   GardenNeighbours::closeRecipePanel.Answer(*this, [this] { CloseRecipePanel(); });

#include "game/sanctuary/garden/plants.h"

struct GardenNeighbours {
  // The machine.
  static inline Question<void(bool state)> setRecipePanelButtonInteractable;
  static inline Question<void()> closeRecipePanel;

  // The tray. A ripe vegetable flies there from its bed; it is in store already.
  static inline Question<void(Vec3 from, PlantEnum plant)> spawnVegetable;
  static inline Question<void()> updateVegetableAmounts;
};
