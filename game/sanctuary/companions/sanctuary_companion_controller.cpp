/*
 * Keeps a friend without a pet busy: while it idles, two timers rise each frame, and the one that
 * is due starts an idle action or a walk to a random point between two corners. Initialize chooses
 * the breed, puts the friend somewhere and gives the timers a random start. Questions about a pet
 * log an error, except IsPetBusy, which is simply true.
 */
#include "game/sanctuary/companions/sanctuary_companion_controller.h"

namespace Companion {

REGISTER_COMPONENT(SanctuaryCompanionController)
    .Operation("Initialize", &SanctuaryCompanionController::Initialize)
    .Operation("TeleportToRandomPos", &SanctuaryCompanionController::TeleportToRandomPos);

void SanctuaryCompanionController::Initialize() {
  SetHighestBreed();
  TeleportToRandomPos();
  RandomizeActionTimers();
}

void SanctuaryCompanionController::SetHighestBreed() {
  const std::string family = FamilyOf(breed);
  // Goes from the highest tier down and takes the first that exists and is unlocked: with 1 and 2
  // unlocked, 3 fails and 2 is chosen. With none, the object is switched off.
  for (const char* tier : {"3", "2", "1"}) {
    const auto one = EnumFromName<CompanionBreed>(family + tier);
    if (one && PetCompanion::isUnlocked(static_cast<int>(*one))) return SetBreedAndSkin(*one);
  }
  object().SetActive(false);
}

void SanctuaryCompanionController::RandomizeActionTimers() {
  // The idle timer starts between 0 and 15 of its 60 seconds, the walking one between 0 and 1.25
  // of its 5. So friends that appear together don't all set off at once.
  timeSinceLastIdle = Random::Range(0.0f, IDLE_COOLDOWN / 4);
  timeSinceLastMoving = Random::Range(0.0f, MOVING_COOLDOWN / 4);
}

void SanctuaryCompanionController::MoveToRandomPosition() {
  if (!moveBoundBoxStart || !moveBoundBoxEnd) return;
  const Vec3 from = moveBoundBoxStart->Position(), to = moveBoundBoxEnd->Position();
  // One that walks gets height 0; one that flies gets a random height between the corners too.
  SetWalkToPos({Random::Range(from.x, to.x), Flies() ? Random::Range(from.y, to.y) : 0, Random::Range(from.z, to.z)});
}
void SanctuaryCompanionController::TeleportToRandomPos() {
  // The new target has to be set before the teleport. Without both corners it stays what it was.
  MoveToRandomPosition();
  TeleportToPet(true);
}

void SanctuaryCompanionController::ChooseAction() {
  if (currentState != State::Idling) return;
  // The idle action goes first when both are due, and the walking timer keeps its value: at 60 and
  // 5 it acts now and walks on the next idle frame. Time spent in other states doesn't count.
  if (timeSinceLastIdle >= IDLE_COOLDOWN) {
    OnTargetReached(true);
    timeSinceLastIdle = 0;
  } else if (timeSinceLastMoving >= MOVING_COOLDOWN) {
    MoveToRandomPosition();
    timeSinceLastMoving = 0;
  } else {
    timeSinceLastIdle += Time::Delta();
    timeSinceLastMoving += Time::Delta();
  }
}
void SanctuaryCompanionController::StopMoving() {
  // A walk alone is broken off; any other state runs on undisturbed.
  if (currentState != State::Walking) return;
  CancelMoving();
  SetToIdle();
}

// --- it has no pet ------------------------------------------------------------------------------

namespace {
void ReportNoPetInGarden() { engine::Log::Error("Something went wrong. Sanctuary companion shouldn't need to reach this part of code!"); }
}  // namespace

bool SanctuaryCompanionController::IsPetWalking() const { return ReportNoPetInGarden(), false; }
PetTypes::Rotation SanctuaryCompanionController::GetPetRotation() const { return ReportNoPetInGarden(), Rotation::None; }
PetBehaviour* SanctuaryCompanionController::GetPet() const { return ReportNoPetInGarden(), nullptr; }

}  // namespace Companion
