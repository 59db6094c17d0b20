/*
 * Puts load on the map by adding, removing, walking and animating pets from rows that Fill makes.
 * Each action asks ShownPets anew for the active pets in MapManager's list, so nothing is
 * remembered between two presses. A pet that AddAgent makes joins that same list and is from then
 * on treated like the others.
 */
#include "tools/performance/test_pets_performance.h"

#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"

REGISTER_COMPONENT(TestPetsPerformance);

// Most of the list sleep in their eggs.
static std::vector<MapPetBehaviour*> ShownPets() {
  // Plain pointers in the order of the map's list, meant for use within one call, since a later
  // removal can leave them stale.
  std::vector<MapPetBehaviour*> shown;
  for (const auto& pet : MapManager::instance->pets)
    if (pet && pet->object().IsActiveInHierarchy()) shown.push_back(pet.get());
  return shown;
}

void TestPetsPerformance::Fill(Quillon::Utils::Debug::Console::Page& page) {
  page.Text([] { return Format("Pets: {0}", ShownPets().size()); });
  page.Buttons({{"Add pet", [this] { AddAgent(); }},
                {"Remove pet", [this] { RemoveAgent(); }, [] { return !ShownPets().empty(); }, {}},
                {"Walk", [this] { StartWalk(); }},
                {"Animate", [this] { Animate(); }},
                {[this] { return panelsHidden ? "Show panels" : "Hide panels"; }, [this] { ShowHidePanels(); }}});
  // The text changes with panelsHidden, so the page is filled again after a press on the last
  // button, and the rows below come or go.
  page.RefillWhen([this] { return std::string(panelsHidden ? "hidden" : ""); });
  if (!panelsHidden) FillPanels(page);
}

void TestPetsPerformance::FillPanels(Quillon::Utils::Debug::Console::Page& page) {
  page.Switch(
      "Walk to one place", [this] { return useWalkTarget; }, [this](bool on) { useWalkTarget = on; });
  page.Slider(
      "Zoom time", 0.1f, 3, [] { return MapManager::instance->zoomDuration; },
      [](float seconds) { MapManager::instance->ChangeZoomDuration(seconds); });
  page.Slider(
      "Zoom", 0, 1, [] { return MapManager::instance->zoomStrength; }, [](float part) { MapManager::instance->ChangeZoomStrength(part); });
  page.Slider(
      "Houses close after", 0.5f, 10, [] { return MapManager::instance->closeHouseTimer; },
      [](float seconds) { MapManager::instance->closeHouseTimer = seconds; });
}

void TestPetsPerformance::Animate() {
  for (MapPetBehaviour* pet : ShownPets()) ChangeAnimatinToRandom(*pet);
}
// As something it does by itself, or a walker would go on at once.
void TestPetsPerformance::ChangeAnimatinToRandom(MapPetBehaviour& pet) const {
  auto& controller = *pet.object().GetInChildren<AnimationsController>();
  std::vector<std::string> known;  // species differ
  std::ranges::copy_if(animations, std::back_inserter(known), [&](const std::string& one) { return controller.AnimationExists(one); });
  // A pet that knows none of the animations is left as it is, and Pick doesn't get an empty list.
  if (known.empty()) return;
  const std::string& name = Random::Pick(known);
  pet.SetToSpecificIdle(name);
  controller.SetAnimation(name, 0).SetLoop();
}

void TestPetsPerformance::StartWalk() {
  // Without a walkTarget the switch has no effect, and each pet gets the two ends of the bounds
  // instead of one place.
  for (MapPetBehaviour* pet : ShownPets())
    if (useWalkTarget && walkTarget) pet->StartWalk(walkTarget->Position());
    else StartWalk(*pet);
}
void TestPetsPerformance::StartWalk(MapPetBehaviour& pet) {
  const WalkBoundsManager& bounds = *WalkBoundsManager::instance;
  pet.StartWalk(bounds.from->Position(), bounds.to->Position());
}

// Pets need a record to live here, so a new one is the twin of somebody who does.
void TestPetsPerformance::AddAgent() {
  const auto shown = ShownPets();
  if (shown.empty()) return;
  // Templates go by species, and a species without one adds nothing.
  Object* holder = engine::Templates::Make("performance/test-pet-" + EnumName(shown.front()->species));
  if (!holder) return;
  auto& pet = *holder->GetInChildren<MapPetBehaviour>(true);
  // Set before the holder is made active, so that whatever starts then already finds the breed.
  pet.breed = shown.front()->breed;
  holder->SetActive(true);
  MapManager::instance->pets.emplace_back(pet);
  StartRoutine(StartFirstWalk(pet));
}
// Once it has dressed and knows its own movements.
Routine TestPetsPerformance::StartFirstWalk(Ref<MapPetBehaviour> pet) {
  co_await NextFrame();
  // The pet may have been removed during that frame, so the reference is tested before use.
  if (pet) StartWalk(*pet);
}

// The oldest of those that are seen.
void TestPetsPerformance::RemoveAgent() {
  const auto shown = ShownPets();
  if (shown.empty()) return;
  // Out of the list first, so that the map holds no entry for a pet that is being destroyed. The
  // pointer in shown is a copy and outlasts the erasing.
  std::erase(MapManager::instance->pets, shown.front());
  shown.front()->object().Destroy();
}
