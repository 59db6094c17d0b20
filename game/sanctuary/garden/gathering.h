#pragma once
// Gathering: the garden's seed shop. A tap on an empty bed opens it, and so do its button and the tray with the vegetables. What is bought
// is planted at once: into the bed that was tapped, or else into the first empty one.

#include "game/core/mono_singleton.h"
#include "game/sanctuary/garden/plants.h"

class SlideUpPanel;

namespace Sanctuary {

class PlantingSpot;

// A bag of seeds, in the shop or beside the machine's recipes.
class SeedPurchasable : public Purchases::Purchasable {
 public:
  Ref<Object> button, coinImage, adImage;
  SeedPurchasableInfoSO seedPurchasableInfoSO;
  MORE_FIELDS(Purchasable, button, coinImage, adImage, seedPurchasableInfoSO)

  void OnCreated() override;
  int GetPrice() const override { return priceType == PriceType::Free ? 0 : seedPurchasableInfoSO.GetPrice(); }
  std::string GetName() const override { return seedPurchasableInfoSO.GetName(); }
  void TryPurchase();                  // a tap
  void SetButtonAsLocked(bool state);  // false: no bed is empty
  void OnSuccessfulPurchase(bool withAd) override;

 private:
  bool isLocked_ = false;
};

class Gathering : public MonoSingleton<Gathering> {
 public:
  Ref<engine::Button> seedShopButton;
  Ref<Object> seedShopPanel;
  Ref<SlideUpPanel> fruitDisplayPanel;                            // the tray, out of the way while the shop is open
  std::vector<Ref<SeedPurchasable>> seedsPurchasable;             // none listed: all of the shop
  std::vector<Ref<PlantingSpot>> plantingSpots;                   // in the order in which they are filled
  std::vector<Ref<SeedPurchasable>> recipePanelSeedsPurchasable;  // none listed: all that are sold elsewhere
  FIELDS(seedShopButton, seedShopPanel, fruitDisplayPanel, seedsPurchasable, plantingSpots, recipePanelSeedsPurchasable)

  void OnCreated() override;

  void SetSeedButtonInteractable(bool state);
  void UpdateSeedButtonInteractable();
  bool CheckIfAnySpotEmpty() const { return FirstEmptySpot() != nullptr; }
  void SelectPlantingSpot(PlantingSpot& spot);
  void OpenSeedShop();
  void CloseSeedShop();
  void Plant(const SeedPurchasable& item);
  const SeedPurchasableInfoSO* GetSeedPurchasableInfoSO(PlantEnum plant) const;
  void SetToGrownCheat();

 private:
  PlantingSpot* FirstEmptySpot() const;
  Ref<PlantingSpot> selectedPlantingSpot_;
};

}  // namespace Sanctuary
