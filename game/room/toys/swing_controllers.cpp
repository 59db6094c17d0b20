/*
 * Runs a swing and a dog as two clips side by side, the swing's starting HANGS_STILL later than
 * the dog's. Each course gets the dog on, starts the swing, waits for the dog's clip and gets it
 * off. The swing returns to rest when its own clip ends, independently of the dog's.
 */
#include "game/room/toys/swing_controllers.h"

REGISTER_COMPONENT(SwingSausageController);
REGISTER_COMPONENT(SwingTireController);

void SwingController::GetOnTheSwing(PetBehaviour& pet) {
  Begin(pet);
  pet.SetRotation(petRotation);
  // Grown dogs follow the swing's bone; puppies only become its children, so GetOff has no bone to
  // release for them.
  if (pet.IsAdult()) GetOn(pet);
  else pet.SetParent(parent.get());
}

void SwingController::Swing(PetBehaviour& pet, const std::string& animation) {
  Tweens::Call(Use(pet), HANGS_STILL,
               [this, animation] { animationsController->SetAnimation(animation, 0).SetOnComplete(*this, [this](auto&) { Rest(); }); });
}

void SwingController::GetOff(PetBehaviour& pet) {
  if (pet.IsAdult()) PutOnTheFloor(pet);
  Finish(pet);
}

// --- the sausage --------------------------------------------------------------------------------

namespace {
// Grown dogs go on growing: a young one is still too short to lie on the sausage like an old one.
const std::string& GetOnTheSausage(const PetBehaviour& pet) {
  const DogToysAnimations& dog = pet.animNames.toys.dogs;
  // A grown dog at alpha 0.6 counts as young, one at 0.75 no longer. Puppies are never young here
  // and take the plain clip.
  const bool isYoung = pet.IsAdult() && pet.GetAgeAnimationAlpha() < 0.75f;
  if (pet.IsAdult() && pet.IsExtraSmallDog()) return isYoung ? dog.toySwingSausageSmallExtra : dog.toySwingSausageExtra;
  return isYoung ? dog.toySwingSausageSmall : dog.toySwingSausage;
}
}  // namespace

Routine SwingSausageController::Course(PetBehaviour& pet) {
  GetOnTheSwing(pet);
  Swing(pet, pet.IsAdult() ? "toySwingSausage" : "toySwingSausageChild");
  co_await Played(*pet.GetAnimControl(), GetOnTheSausage(pet));
  GetOff(pet);
}

// --- the tire -----------------------------------------------------------------------------------

Routine SwingTireController::Course(PetBehaviour& pet) {
  const auto& dog = pet.animNames.toys.dogs.swingTire;
  const int choice = Random::Range(0, dog.GetListCount());
  // The list counts from 0, the swing's clips from 1: choice 0 goes with "00toySwingTire1" and
  // "01toySwingTire1". The list's order must match those numbers.
  const std::string number = std::to_string(choice + 1), climbs = dog.GetByIndex(choice);
  GetOnTheSwing(pet);
  DrawInside(pet);
  Swing(pet, (pet.IsAdult() ? "00toySwingTire" : "00toySwingTireChild") + number);
  // A second track, started with the same delay so that both stay in step.
  Tweens::Call(Use(pet), HANGS_STILL, [this, number] { animationsController->SetAnimation("01toySwingTire" + number, 1, true); });
  co_await Played(*pet.GetAnimControl(), climbs);
  GetOff(pet);
}

void SwingTireController::DrawInside(PetBehaviour& pet) {
  // In front of the tire while hopping in, at order 0 once over the rim, and in front again when
  // the dog's clip sends "out".
  pet.SetSortingGroupSortingOrder(BEFORE_THE_TIRE);
  Tweens::Call(Use(pet), OVER_THE_RIM, [&pet] { pet.SetSortingGroupSortingOrder(0); });
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), [&pet](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "out") pet.SetSortingGroupSortingOrder(BEFORE_THE_TIRE);
  });
}
