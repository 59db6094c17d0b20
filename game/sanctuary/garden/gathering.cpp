/*
 * Sells seeds and plants them in the same call: TryPurchase looks for an empty bed, a success goes
 * to Gathering::Plant, and that chooses the bed, closes the panels and refreshes the buttons. A
 * tapped bed is remembered in selectedPlantingSpot_ until CloseSeedShop forgets it. The beds ask
 * for a refresh of the buttons when they start and after a harvest, since both change whether
 * there is room.
 */
#include "game/sanctuary/garden/gathering.h"

#include "game/core/panels/slide_up_panel.h"
#include "game/core/save/player_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/purchasables.h"
#include "game/sanctuary/garden/garden_neighbours.h"
#include "game/sanctuary/garden/planting_spot.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "game/sanctuary/hatching/basket.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(Sanctuary::SeedPurchasable).Operation("TryPurchase", &Sanctuary::SeedPurchasable::TryPurchase);
REGISTER_COMPONENT(Sanctuary::Gathering)
    .Operation("OpenSeedShop", &Sanctuary::Gathering::OpenSeedShop)
    .Operation("CloseSeedShop", &Sanctuary::Gathering::CloseSeedShop);

namespace Sanctuary {

// --- a bag of seeds -----------------------------------------------------------------------------

void SeedPurchasable::OnCreated() {
  if (coinImage) coinImage->SetActive(!seedPurchasableInfoSO.IsLockedByAd);
  if (adImage) adImage->SetActive(seedPurchasableInfoSO.IsLockedByAd);
  if (!seedPurchasableInfoSO.IsLockedByAd && priceTextField) priceTextField->Set(std::to_string(GetPrice()));
}

// Read it the other way round from its name: true shows the button and lets the seed be bought,
// false locks it.
void SeedPurchasable::SetButtonAsLocked(bool state) {
  if (button) button->SetActive(state);
  isLocked_ = !state;
}

// The coins go only when there is a bed: two quick taps buy one bag.
void SeedPurchasable::TryPurchase() {
  Gathering* garden = Gathering::instance.get();
  if (!garden) return;
  // Both checks are needed. Gathering locks the seeds beside the recipes, also while an egg
  // hatches, whereas those in the shop rely on the question to the beds. A refused tap moves the
  // view to the garden instead.
  if (isLocked_ || !garden->CheckIfAnySpotEmpty()) {
    if (auto* camera = CameraMovementController::instance.get()) camera->UpdateHorizontalPosition(garden->object().Position().x, 0.3f);
    return;
  }
  if (seedPurchasableInfoSO.IsLockedByAd) return OnSuccessfulPurchase(true);
  // Without a PlayerController nothing can be paid, so that counts as a failed purchase.
  if (PlayerController::instance && PlayerController::instance->PerformPurchase(GetPrice())) OnSuccessfulPurchase(false);
  else OnFailedPurchase();
}

void SeedPurchasable::OnSuccessfulPurchase(bool withAd) {
  PurchaseEvents::Count(GetName(), "Sanctuary", withAd ? "Seeds Purchased With Ad" : "Seeds Purchased With Coins");
  if (Gathering::instance) Gathering::instance->Plant(*this);
}

// --- the shop -----------------------------------------------------------------------------------

void Gathering::OnCreated() {
  if (!Claim()) return;
  // The scene is searched when both lists are empty; one filled list is enough to leave them as
  // they are. Seeds inside the shop panel go to the shop, and without a panel all go to the
  // recipes.
  if (seedsPurchasable.empty() && recipePanelSeedsPurchasable.empty())
    for (SeedPurchasable* seed : object().Scene().GetAll<SeedPurchasable>(true))
      (seedShopPanel && seed->object().IsInside(*seedShopPanel) ? seedsPurchasable : recipePanelSeedsPurchasable).emplace_back(seed);
  // Off until the beds have restored themselves: each one calls UpdateSeedButtonInteractable at
  // the end of its first run.
  SetSeedButtonInteractable(false);
}

void Gathering::SetSeedButtonInteractable(bool state) {
  const bool lesson = !SanctuaryManager::IsTutorialFinished();
  // During the lesson the button stays off even when state is true, and the seeds beside the
  // recipes are left untouched.
  if (seedShopButton) seedShopButton->interactable = state && !lesson;
  if (lesson) return;
  for (const auto& item : recipePanelSeedsPurchasable)
    if (item) item->SetButtonAsLocked(state);
}

void Gathering::UpdateSeedButtonInteractable() { SetSeedButtonInteractable(CheckIfAnySpotEmpty() && !Basket::IsHatching()); }

PlantingSpot* Gathering::FirstEmptySpot() const {
  for (const auto& spot : plantingSpots)
    if (spot && !spot->HasPlant()) return spot.get();
  return nullptr;
}

void Gathering::SelectPlantingSpot(PlantingSpot& spot) {
  // Set before the shop opens and kept even if it doesn't, so the next purchase still goes to this
  // bed if it is empty.
  selectedPlantingSpot_ = &spot;
  OpenSeedShop();
}

void Gathering::OpenSeedShop() {
  if (!SanctuaryManager::IsTutorialStep(SanctuaryTutorial::BuySeeds) || !CheckIfAnySpotEmpty()) return;
  // A shop that is open already is left alone, and the tray is hidden only once the panel really
  // opens.
  if (!seedShopPanel || seedShopPanel->IsActive() || Basket::IsHatching()) return;
  seedShopPanel->SetActive(true);
  if (fruitDisplayPanel) fruitDisplayPanel->Hide();
}

void Gathering::CloseSeedShop() {
  // This also runs when the player leaves without buying; otherwise a later purchase would go to a
  // bed tapped long ago.
  selectedPlantingSpot_ = nullptr;
  if (seedShopPanel) seedShopPanel->SetActive(false);
  if (fruitDisplayPanel) fruitDisplayPanel->Show();
}

void Gathering::Plant(const SeedPurchasable& item) {
  // The tapped bed is asked again, as it may have been filled since. With bed 1 full and 2 and 3
  // empty, a tap on 3 plants in 3; without a tap it is 2.
  const bool chosen = selectedPlantingSpot_ && !selectedPlantingSpot_->HasPlant();
  PlantingSpot* spot = chosen ? selectedPlantingSpot_.get() : FirstEmptySpot();
  if (spot) {
    // Asked before CloseSeedShop below hides the panel, or the event would name the wrong way.
    const bool fromShop = seedShopPanel && seedShopPanel->IsActiveInHierarchy();
    const char* way = chosen ? "seeds_planted_from_spot" : fromShop ? "seeds_planted_from_shop" : "seeds_planted_from_eggs_shop";
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Sanctuary", "Seeds Planted From", way,
                                             static_cast<int>(Quillon::SavedData::total_play_time));
    spot->Plant(item.seedPurchasableInfoSO);
  }
  SanctuaryManager::Passed(SanctuaryTutorial::BuySeeds, true);
  GardenNeighbours::closeRecipePanel();
  CloseSeedShop();
  // Comes after the planting, so that the bed just filled no longer counts as empty.
  UpdateSeedButtonInteractable();
}

const SeedPurchasableInfoSO* Gathering::GetSeedPurchasableInfoSO(PlantEnum plant) const {
  // Looks through the shop's seeds alone. PlantingSpot::Restore needs this answer: a saved plant
  // that isn't found here doesn't come back.
  for (const auto& item : seedsPurchasable)
    if (item && item->seedPurchasableInfoSO.PlantName == plant) return &item->seedPurchasableInfoSO;
  return nullptr;
}

void Gathering::SetToGrownCheat() {
  for (const auto& spot : plantingSpots)
    if (spot) spot->SetToGrownCheat();
}

}  // namespace Sanctuary
