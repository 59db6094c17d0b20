/*
 * Picks what a map pet does when it is tapped. A tap that passes the checks uses the pet's own
 * species, while the registered operations enter the same choice with a fixed one. Zoomies are
 * tried first, then a grown pet's breed special, then a reaction from the species list.
 */
#include "game/world/map/map_pet_click_controller.h"

#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(MapPetClickController)
    .Operation("SelectRandomDogAction", &MapPetClickController::SelectRandomDogAction)
    .Operation("SelectRandomCatAction", &MapPetClickController::SelectRandomCatAction)
    .Operation("SelectRandomBunnyAction", &MapPetClickController::SelectRandomBunnyAction);

namespace {

// What each species likes to do when it is tapped, child and grown.
const std::vector<std::string>& Reactions(PetTypes::Species species, bool grown) {
  using Names = std::vector<std::string>;
  static const Names catChild{"dressupHappy4", "child00idle3", "child00idle4"},
      catAdult{"dressupHappy4", "adult00idle4", "adult00idle5", "adult00idle6"}, dogChild{"dressupHappy4", "child00idle2", "child00idle3"},
      dogAdult{"dressupHappy4", "adult00idle2", "adult00idle4", "adult00idle5"},
      bunnyChild{"dressupHappy4", "child00idle3", "child00idle4"}, bunnyAdult{"dressupHappy4", "adult00idle3", "adult00idle5"};
  switch (species) {
    case PetTypes::Species::dog: return grown ? dogAdult : dogChild;
    case PetTypes::Species::cat: return grown ? catAdult : catChild;
    default: return grown ? bunnyAdult : bunnyChild;
  }
}

}  // namespace

void MapPetClickController::OnPointerClick(PointerEvent&) {
  // With a cooldown of 1, taps at 10.0 and 10.6 give one reaction and a tap at 11.0 the next.
  // PetIsBusy also answers true without a pet behaviour, so a tap then stops before
  // SelectRandomAction dereferences it.
  if (wasCarried_ || GameManager::instance->InputShouldBeBlocked() || PetIsBusy() || Time::Now() - lastClickTime_ < clickCooldown) return;
  lastClickTime_ = Time::Now();
  SelectRandomAction(petType);
}

void MapPetClickController::SelectRandomAction(PetTypes::Species species) {
  MapPetBehaviour& pet = *petMapBehaviour_;
  if (Random::Range(0, 4) == 0) return pet.SetToZoomies();
  if (pet.IsAdult() && Random::Range(0, 2) == 0) {
    const std::string special = "adult00idleSpecial" + engine::ToUpperFirst(pet.GetBreedString());
    // A breed without this animation, or a pet already playing it, falls through to the list
    // below.
    if (pet.GetAnimControl()->AnimationExists(special) && !pet.GetAnimControl()->IsAnimationPlaying(0, special))
      return pet.SetToSpecificIdle(special);
  }
  std::string next;  // that something changes
  // This ends because each list has at least three different names, so one that isn't playing can
  // be drawn.
  do next = Random::Pick(Reactions(species, pet.IsAdult()));
  while (pet.GetAnimControl()->IsAnimationPlaying(0, next));
  pet.SetToSpecificIdle(next);
}
