/*
 * Holds the garden's record in memory: it is loaded once on creation and written back when its
 * save group asks. Beds, baskets, vegetables and friends are plain lists searched by key, and
 * FindOrAdd makes a missing entry on first use, so that callers need not set anything up. Adding
 * to a list can move its entries, which is why references to them don't last.
 */
#include "game/sanctuary/garden/sanctuary_data.h"

#include "game/core/save/data_handler.h"
#include "game/pets/neighbours.h"
#include "game/sanctuary/garden/garden_neighbours.h"

REGISTER_COMPONENT(SanctuaryDataController);

namespace {
constexpr const char* KEY = "sanctuary_data";

template <class Entry, class Key>
auto Find(std::vector<Entry>& entries, Key Entry::*key, Key wanted) {
  // The key is a pointer to a member, so one search serves lists keyed by id, plant or breed.
  return std::find_if(entries.begin(), entries.end(), [&](const Entry& one) { return one.*key == wanted; });
}
template <class Entry, class Key>
Entry& FindOrAdd(std::vector<Entry>& entries, Key Entry::*key, Key wanted) {
  if (const auto at = Find(entries, key, wanted); at != entries.end()) return *at;
  // The new entry has default values except for its key, so the next search finds it and no
  // duplicate arises.
  entries.emplace_back().*key = wanted;
  return entries.back();
}
}  // namespace

void SanctuaryDataController::OnCreated() {
  // Without the claim nothing is loaded, and neither saving nor answering is registered.
  if (!Claim()) return;
  sanctuaryData_ = DataManager::LoadData<SanctuaryData>(KEY).value_or(SanctuaryData());
  SaveGroups::Add(*this, SaveGroup::Sanctuary, [this] { SaveSanctuaryData(); });
  PetCompanion::isUnlocked.Answer(*this, [this](int breed) { return IsCompanionUnlocked(static_cast<CompanionBreed>(breed)); });
}

void SanctuaryDataController::SaveSanctuaryData() const { DataManager::SaveData(KEY, sanctuaryData_); }

Sanctuary::PlantingSpotData& SanctuaryDataController::Spot(int id) {
  return FindOrAdd(sanctuaryData_.plantingSpotsData, &Sanctuary::PlantingSpotData::id, id);
}
ResourceData& SanctuaryDataController::Store(PlantEnum plant) {
  return FindOrAdd(sanctuaryData_.resourcesData, &ResourceData::plantName, plant);
}
BasketData& SanctuaryDataController::Basket(int id) { return FindOrAdd(sanctuaryData_.basketsData, &BasketData::id, id); }

void SanctuaryDataController::Planted(int id, PlantEnum plant, float growTime) {
  // The step stays as it was; UpdatePlantingSequence sets it.
  Spot(id).seedName = plant;
  Spot(id).timeLeft = growTime;
}

void SanctuaryDataController::Harvested(int id, const SeedPurchasableInfoSO& seed) {
  AddRemovePlants(seed.PlantName, 1);
  Sanctuary::PlantingSpotData empty;
  // The fresh entry has id 0. Without its own id the bed would no longer be found, and the next
  // request would add another entry.
  empty.id = id;
  Spot(id) = empty;
}

int SanctuaryDataController::GetPlantsAmount(PlantEnum plant) const {
  for (const ResourceData& one : sanctuaryData_.resourcesData)
    if (one.plantName == plant) return one.plantsAmount;
  // Unlike Store, asking adds no entry.
  return 0;
}

void SanctuaryDataController::Incubated(int id, const RecipeInfoSO& recipe) {
  Basket(id).companion = recipe.Breed;
  Basket(id).timeLeft = static_cast<float>(recipe.IncubateTime);
}

void SanctuaryDataController::HatchedEgg(int id) {
  // Must come before the basket is emptied, which forgets the breed.
  Unlock(Basket(id).companion);
  BasketData empty;
  empty.id = id;
  Basket(id) = empty;
}

// Unlocking a known breed again changes nothing.
void SanctuaryDataController::Unlock(CompanionBreed breed) { FindOrAdd(sanctuaryData_.companionsData, &CompanionData::breed, breed); }

bool SanctuaryDataController::IsCompanionUnlocked(CompanionBreed breed) const {
  const auto& known = sanctuaryData_.companionsData;
  return std::any_of(known.begin(), known.end(), [breed](const CompanionData& one) { return one.breed == breed; });
}

void SanctuaryDataController::UnlockAllCompanions() {
  for (int breed = 0; breed <= static_cast<int>(CompanionBreed::Unicorn3); ++breed) Unlock(static_cast<CompanionBreed>(breed));
}

void SanctuaryDataController::AddFruitsCheat() {
  for (int plant = 0; plant <= static_cast<int>(PlantEnum::Carrot); ++plant) AddRemovePlants(static_cast<PlantEnum>(plant), 10);
  GardenNeighbours::updateVegetableAmounts();
}
