#pragma once
// SanctuaryDataController: what the garden remembers: ripe vegetables, what grows in each bed, which egg lies in each basket, and the
// little friends that have hatched. The garden has one, and so does every scene with a wardrobe, which asks for the friends.

#include "game/core/mono_singleton.h"
#include "game/sanctuary/garden/plants.h"

namespace Sanctuary {

// The steps of a bed; the values are saved.
NAMED_ENUM(PlantingSequence, None = 0, Digging, Planting, Burying, Watering, Growing1, Growing2, Growing3, Harvesting)

struct PlantingSpotData {
  int id = 0;
  PlantEnum seedName = PlantEnum::None;                            // none: the bed is empty
  PlantingSequence lastPlantingSequence = PlantingSequence::None;  // the step it began last
  float timeLeft = 0;                                              // seconds until it is ripe
  FIELDS(id, seedName, lastPlantingSequence, timeLeft)
};

}  // namespace Sanctuary

struct BasketData {
  int id = 0;
  CompanionBreed companion = CompanionBreed::None;  // none: no egg
  float timeLeft = 0;                               // seconds until it is ready
  FIELDS(id, companion, timeLeft)
};
struct CompanionData {
  CompanionBreed breed = CompanionBreed::None;
  FIELDS(breed)
};

// Entries stay in the order in which they came.
// A record: its name and all names in it are data, as players have them in their files.
struct SanctuaryData {
  std::vector<ResourceData> resourcesData;
  std::vector<Sanctuary::PlantingSpotData> plantingSpotsData;
  std::vector<BasketData> basketsData;
  std::vector<CompanionData> companionsData;
  FIELDS(resourcesData, plantingSpotsData, basketsData, companionsData)
};

class SanctuaryDataController : public MonoSingleton<SanctuaryDataController> {
 public:
  FIELDS()
  void OnCreated() override;
  const SanctuaryData& GetSanctuaryData() const { return sanctuaryData_; }
  void SaveSanctuaryData() const;

  // --- beds; one that asks for the first time gets an entry ---------------------------------------
  const Sanctuary::PlantingSpotData& GetPlantingSpotInfo(int id) { return Spot(id); }  // valid until the next new bed
  void Planted(int id, PlantEnum plant, float growTime);
  void UpdatePlantingSequence(int id, Sanctuary::PlantingSequence step) { Spot(id).lastPlantingSequence = step; }
  void UpdateGrowingTime(int id, float seconds) { Spot(id).timeLeft = seconds; }
  void Harvested(int id, const SeedPurchasableInfoSO& seed);  // one more in store, and the bed is empty

  // --- vegetables in store -------------------------------------------------------------------------
  int GetPlantsAmount(PlantEnum plant) const;
  void AddRemovePlants(PlantEnum plant, int amount) { Store(plant).plantsAmount += amount; }

  // --- baskets and friends --------------------------------------------------------------------------
  const BasketData& GetUnlockedBasketInfo(int id) { return Basket(id); }  // valid until the next new basket
  void Incubated(int id, const RecipeInfoSO& recipe);
  void UpdateIncubateTime(int id, float seconds) { Basket(id).timeLeft = seconds; }
  void HatchedEgg(int id);
  bool IsCompanionUnlocked(CompanionBreed breed) const;

  // --- for developers --------------------------------------------------------------------------------
  void UnlockAllCompanions();
  void AddFruitsCheat();  // ten of each

 private:
  Sanctuary::PlantingSpotData& Spot(int id);
  ResourceData& Store(PlantEnum plant);
  BasketData& Basket(int id);
  void Unlock(CompanionBreed breed);
  SanctuaryData sanctuaryData_;
};
