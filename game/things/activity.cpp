#include "game/things/activity.h"

#include "game/core/sound/sounds_controller.h"

using State = PetTypes::State;

// --- uses ---------------------------------------------------------------------------------------

Activity::PetUse* Activity::Find(const PetBehaviour& pet) const {
  for (const auto& use : uses_)
    if (use->pet == &pet) return use.get();
  return nullptr;
}
bool Activity::IsUsing(const PetBehaviour& pet) const { return Find(pet); }

Tracked& Activity::Use(PetBehaviour& pet) {
  if (PetUse* use = Find(pet)) return *use;
  uses_.push_back(std::make_unique<PetUse>());
  uses_.back()->pet = &pet;
  return *uses_.back();
}

// The course that runs now may be the one that says so: it loses its owner, and ends at its next wait.
void Activity::GoOnWith(PetBehaviour& pet, Routine next) {
  auto& use = static_cast<PetUse&>(Use(pet));
  use.course = std::make_unique<Tracked>();
  engine::Routines::Start(*use.course, std::move(next));
}

void Activity::EndUse(PetBehaviour& pet) {
  if (assignedPet == &pet) assignedPet = nullptr;
  std::erase_if(uses_, [&](const auto& use) { return use->pet == &pet; });
}

void Activity::Leave(PetBehaviour& pet, bool randomizeOffset) {
  EndUse(pet);  // first: the pet may go to its next activity inside
  pet.OnActionFinish(randomizeOffset);
}

void Activity::Sound(const std::string& name) {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot(name, object().GetInChildren<AudioSource>(), 1);
}
void Activity::DropCoin() {
  if (PetNeighbours::spawnCoins) PetNeighbours::spawnCoins(false, actionType);
}

// --- taken away ---------------------------------------------------------------------------------

void Activity::CancelPetGoingToAction(PetBehaviour* pet) {
  const Ref<PetBehaviour> leaving = pet ? pet : assignedPet.get();
  if (!leaving || IsForeign(*leaving)) return;
  ResetObjectMidAction(*leaving);
  EndUse(*leaving);
  if (leaving->GetCurrentActionController() == this) leaving->CancelActionSequence();
}

void Activity::ResetActionController(PetBehaviour& pet) {
  if (IsForeign(pet)) return;
  const bool isLast = std::all_of(uses_.begin(), uses_.end(), [&](const auto& use) { return use->pet == &pet; });
  if (isLast) ResetObject();
  else ResetObjectMidAction(pet);
  EndUse(pet);
}

void Activity::ResetActionControllerMidAction(PetBehaviour& pet) {
  if (IsForeign(pet)) return ActionWithObject::ResetActionControllerMidAction(pet);  // only says so
  ResetObjectMidAction(pet);
  EndUse(pet);
}

// Pets hang below what they use and would go with it. When the whole room goes, they stay where they are.
void Activity::LetPetsGo() {
  for (const auto& pet : PetBehaviour::Everybody()) {
    if (!pet || pet->GetCurrentActionController() != this) continue;
    if (const Object* home = pet->GetPetContainer(); home && !home->IsActiveInHierarchy()) continue;
    pet->CancelAllActions(true);
    pet->ResetPetMidAction();
  }
}
