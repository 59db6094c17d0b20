/*
 * Sends a bunny into a toy, through a romp and out again. Course fixes the order of the steps, and
 * each toy fills them in with its own animations, lengths and choice of romp. LeapsIn and LeapsOut
 * start the toy's motion and return its length, which then times the glide. The sack also keeps an
 * open or closed state that is saved and that a tap can change.
 */
#include "game/room/toys/leap_toy.h"

#include "game/core/branches.h"
#include "game/core/save/saved_stats.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(TrampolineController);
REGISTER_COMPONENT(GrassBagController).Operation("OnClickAction", &GrassBagController::OnClickAction);

// --- in and out ---------------------------------------------------------------------------------

Routine LeapToy::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  // Chosen once, so that the bunny's play and the number given to Plays belong together.
  const Romp romp = ChooseRomp(pet);
  const Vec3 middle = object().Position();
  Begin(pet);
  pet.DisableObstacle();
  pet.SetRotationToLookAt(middle);
  // Starts while the bunny crouches, which gives the toy time to open before the leap.
  Opens();
  co_await Played(body, romp.crouchIn);

  Leap(pet, LeapsIn(), pet.Position(), middle);
  co_await Played(body, romp.leapIn);
  // The placeholder carries the bunny during the romp. It gets the usual parent back before it
  // leaps out.
  pet.SetParent(placeholder.get());
  Plays(romp.number);
  co_await Played(body, romp.play);
  Settles();
  const Vec3 landing = FindLanding(*jumpOutPos);
  pet.SetRotationToLookAt(landing);  // before it crouches: whoever leaps looks first
  co_await Played(body, romp.crouchOut);

  pet.SetParent(parent.get());
  Leap(pet, LeapsOut(), middle, landing);
  co_await Played(body, romp.leapOut);
  // The glide may end a little off, so the bunny is put on the very spot it looked at.
  pet.object().SetPosition(landing);
  Closes();
  Finish(pet);
}

void LeapToy::Leap(PetBehaviour& pet, float duration, Vec3 from, Vec3 to) {
  if (auto* follower = placeholder->Get<engine::BoneFollower>()) follower->UpdateNow();  // or the first frame would be as high as the last leap
  // A leap of 1 s changes the parent after 0.4 s. On the way out Course has already set it.
  Tweens::Call(Use(pet), 0.4f * duration, [this, &pet] { pet.SetParent(parent.get()); });
  Glide(pet, duration, from, to, *placeholder, 0.8f);
}

// --- the trampoline -----------------------------------------------------------------------------

LeapToy::Romp TrampolineController::ChooseRomp(PetBehaviour& pet) {
  const auto& bunny = pet.animNames.toys.bunnies.trampoline;
  // Numbers start at 1 and the list at 0, so with three romps the number 3 plays the entry at
  // index 2.
  const int number = Random::Range(1, bunny.GetListCount() + 1);
  return {bunny.jumpIn1, bunny.jumpIn2, bunny.GetByIndex(number - 1), bunny.jumpOut1, bunny.jumpOut2, number};
}
float TrampolineController::LeapsIn() {
  animationsController->SetAnimation("trampolineJumpIn", 0, true);
  return animationsController->GetAnimationDuration("trampolineJumpIn");
}
float TrampolineController::LeapsOut() {
  animationsController->SetAnimation("trampolineJumpOut", 0, true);
  return animationsController->GetAnimationDuration("trampolineJumpOut");
}
void TrampolineController::Rest() {
  // The trampoline has no resting animation; it just empties both tracks.
  animationsController->SetEmptyAnimation(0);
  animationsController->SetEmptyAnimation(1);
}

// --- the sack of grass --------------------------------------------------------------------------

void GrassBagController::OnFirstRun() {
  ActiveBranch::onDecorEnter.Add(*this, [this] { EnsureClosedState(); });
  // Without a saved value the sack starts closed. Either call plays its animation and saves the
  // same state again.
  if (SavedStats::GetStat(GRASS_BAG_OPEN_SAVE_STAT, 0) != 0) Open();
  else Close();
}
void GrassBagController::SetClosed(bool closed) {
  // The flag and the saved value change together here, with 1 for open, so they can't disagree.
  isClosed_ = closed;
  SavedStats::SetStat(GRASS_BAG_OPEN_SAVE_STAT, closed ? 0 : 1);
}
void GrassBagController::Open() {
  // Set before the animation, so a tap while the sack is still opening already closes it.
  SetClosed(false);
  animationsController->SetAnimation("open", 0).SetOnComplete(*this,
                                                              [this](auto&) { animationsController->SetAnimation("opened", 0).SetLoop(); });
}
void GrassBagController::Close() {
  SetClosed(true);
  animationsController->SetAnimation("close", 0).SetOnComplete(*this, [this](auto&) {
    animationsController->SetAnimation("closed", 0).SetLoop();
  });
}
void GrassBagController::OnClickAction() {
  if (Get<ObjectDragController>()->IsInShelf()) return;
  isClosed_ ? Open() : Close();
}

// A bunny that gives up on its way here leaves the sack as the player wants it.
void GrassBagController::ResetObject() {
  // The full reset is only for a bunny that is really using the sack. Otherwise the sack is merely
  // freed, and its lid stays as it was.
  if (assignedPet && IsUsing(*assignedPet)) LeapToy::ResetObject();
  else SetOpen(true);
}

LeapToy::Romp GrassBagController::ChooseRomp(PetBehaviour& pet) {
  const auto& bunny = pet.animNames.toys.bunnies.grassBag;
  // The glitter bunny gets the second romp each time; other breeds get either of the two.
  const int number = pet.breed == PetTypes::Breed::glitterBunny ? 2 : Random::Range(1, 3);
  return {bunny.jumpIn1, bunny.jumpIn2, bunny.GetByIndex(number - 1), bunny.jumpOut1, bunny.jumpOut2, number};
}
void GrassBagController::Opens() {
  // An open sack needs no opening. Here only the animation runs: the flag and the saved value
  // still say closed.
  if (isClosed_) animationsController->SetAnimation("open", 0).SetDuration(OPEN_DURATION);
}
float GrassBagController::LeapsIn() {
  // The sack moves on track 0 and its grass on track 1, but the length of the sack's motion alone
  // times the leap.
  animationsController->SetAnimation("grassBagJumpIn", 0, true);
  animationsController->SetAnimation("grassBagJumpInGrass", 1);
  return animationsController->GetAnimationDuration("grassBagJumpIn");
}
float GrassBagController::LeapsOut() {
  animationsController->SetAnimation("grassBagJumpOut", 0, true);
  // The grass is cleared when its own animation ends, which need not be when the bunny lands.
  animationsController->SetAnimation("grassBagJumpOutGrass", 1).SetOnComplete(*this, [this](auto&) {
    animationsController->SetEmptyAnimation(1);
  });
  return animationsController->GetAnimationDuration("grassBagJumpOut");
}
void GrassBagController::Rest() {
  animationsController->SetEmptyAnimation(1);
  // Closing also saves, so a sack that the player had opened is stored as closed once it rests.
  Close();
}
