/*
 * Blows bubbles from a machine and lets a cat ask for them or play in them. The "shoot" event of
 * the machine's animation makes the bubbles, so starting and stopping them means changing that
 * animation. asks_ decides whether Course runs Ask or Play, and a tap can turn the one into the
 * other. A bubble, once enabled, looks after itself until it bursts.
 */
#include "game/room/toys/bubble_machine_controller.h"

#include "game/core/log.h"
#include "game/core/sound/sounds_controller.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(BubbleMachineController).Operation("OnShootButtonClicked", &BubbleMachineController::OnShootButtonClicked);
REGISTER_COMPONENT(BubbleMachineParticles);
REGISTER_COMPONENT(BubbleController);

using Pet::RoomPetBehaviour;
using State = PetTypes::State;

void BubbleMachineController::OnCreated() {
  Toy::OnCreated();
  animationsController->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "shoot") ShootBubble();
  });
}

// --- cats come ----------------------------------------------------------------------------------

void BubbleMachineController::AssignPetToAction(PetBehaviour& pet) {
  Toy::AssignPetToAction(pet);
  // Half of the cats that come will ask first. Course reads this only when it starts, so a later
  // call or tap can still clear it.
  asks_ = Random::Value() < 0.5f;
}
void BubbleMachineController::OnSnapPetToAction(PetBehaviour& pet) {
  Toy::OnSnapPetToAction(pet);
  asks_ = false;
}

// Cats that need something else first say so.
void BubbleMachineController::CallNearestPet() {
  if (Get<ObjectDragController>()->IsInShelf()) return;
  RoomPetBehaviour* nearest = nullptr;
  const auto distance = [this](const RoomPetBehaviour& pet) { return glm::distance(pet.Position(), object().Position()); };
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) {
    // Babies and cats busy with other things are passed over in silence. Of the rest, the nearest
    // without an active need is chosen, and a needy one refuses only if it is idling.
    if (pet->stage == PetTypes::Stage::Baby || !pet->IsState({State::Idling, State::Walking, State::AskingBubbleMachine})) continue;
    if (!pet->HasActiveNeed()) {
      if (!nearest || distance(*pet) < distance(*nearest)) nearest = pet;
    } else if (pet->GetCurrentState() == State::Idling) {
      pet->SetEmotion(true);
      pet->PlayRefuseAnimation();
    }
  }
  if (!nearest) return;
  Log::Message("  >>>  Pet " + nearest->Name() + " is playing with bubble machine");
  nearest->SetWalkToAction(this);
  // Cleared after the walk is set, so that a toss in AssignPetToAction on the way can't leave a
  // called cat asking.
  asks_ = false;
}

void BubbleMachineController::OnShootButtonClicked() {
  if (isSpawningBubbles_) return;
  animationsController->SetAnimation("button", 0);
  // A cat still walking here is called off and the choice made afresh, so another one may come. A
  // cat that sits asking goes straight on to Play. One already playing is left as it is.
  if (!assignedPet || assignedPet->GetCurrentState() == State::WalkingToAction) {
    if (assignedPet) CancelPetGoingToAction(assignedPet.get());
    CallNearestPet();
  } else if (asks_) {
    asks_ = false;
    assignedPet->SetOnlyState(State::BubbleMachine);
    GoOnWith(*assignedPet, Play(*assignedPet));
  }
  // With a cat assigned, the bubbles loop until its play stops them. With none, the animation runs
  // once and stops by itself.
  StartSpawningBubbles(assignedPet != nullptr);
}

// --- and play -----------------------------------------------------------------------------------

Routine BubbleMachineController::Ask(PetBehaviour& pet) {
  Log::Message("   ---  [" + Name() + "] executes asking bubble machine sequence!  ---   ");
  pet.SetOnlyState(State::AskingBubbleMachine);
  pet.SetRotationToLookAt(object().Position());
  // Four rounds of waiting, then the cat gives up. A tap meanwhile puts Play in the place of this
  // routine.
  for (int times = 0; times < 4; ++times) co_await Played(*pet.GetAnimControl(), pet.animNames.toys.cats.bubbleMachine.bubbleIdle);
  Leave(pet);
}

Routine BubbleMachineController::Play(PetBehaviour& pet) {
  Log::Message("   ---  [" + Name() + "] executes bubble machine sequence!  ---   ");
  AnimationsController& body = *pet.GetAnimControl();
  const auto& cat = pet.animNames.toys.cats.bubbleMachine;
  // A direction of 2 plays "direction2" on the machine and the entry at index 1 on the cat, so
  // both must be listed in the same order.
  const int direction = Random::Range(1, 4);
  const std::string follows = cat.GetByIndex(direction - 1);
  Get<ObjectDragController>()->DisableDrag();  // only that: a tap still lets it blow
  pet.DisableUiModule();
  pet.DisableObstacle();
  pet.SetRotationToLookAt(object().Position());
  // A cat that came by itself finds no bubbles yet; after a tap this just starts the loop again.
  StartSpawningBubbles(true);
  co_await Played(body, cat.bubbleIdle);

  StopSpawningBubbles();
  animationsController->SetAnimation("direction" + std::to_string(direction), 1, true);
  // Keeps the cat's distance from the bone. With the bone at x 4 and the cat at 5.5 it is 1.5, so
  // when the bone moves to 3 the cat goes to 4.5. Its depth stays its own.
  const Vec3 offset = pet.Position() - placeholderBone->Position();
  const auto follow = [this, &pet, offset](float) {
    const Vec3 at = placeholderBone->Position() + offset;
    pet.object().SetPosition({at.x, at.y, pet.Position().z});
  };
  // The running value is ignored; the tween serves to call follow for as long as the cat's
  // animation lasts.
  Tweens::Value(Use(pet), 0.0f, 1.0f, body.GetAnimationDuration(follows), follow);
  co_await Played(body, follows);
  // Following the bone also changed the height, so the cat is set back on the floor at 0.
  pet.object().SetPosition({pet.Position().x, 0, pet.Position().z});
  Rest();
  Finish(pet);
}

// --- bubbles ------------------------------------------------------------------------------------

void BubbleMachineController::StartSpawningBubbles(bool loop) {
  isSpawningBubbles_ = true;
  AnimationsController& shoots = animationsController->SetAnimation("shootCat", 0);
  if (loop) shoots.SetLoop();
  else shoots.SetOnComplete(*this, [this](auto&) { StopSpawningBubbles(); });
}
void BubbleMachineController::StopSpawningBubbles() {
  // Also lets taps through again, as OnShootButtonClicked refuses them while this is set.
  isSpawningBubbles_ = false;
  animationsController->SetAnimation("idleCat", 0).SetLoop();
}
void BubbleMachineController::Rest() {
  // Track 1 holds the aim from Play, which would otherwise stay after the cat has left.
  animationsController->SetEmptyAnimation(1);
  StopSpawningBubbles();
}
void BubbleMachineController::ResetObject() {
  Toy::ResetObject();
  asks_ = false;
}

void BubbleMachineController::ShootBubble() {
  const Object* look = bubblesParticlesPrefab->GetCurrentGameObject();
  const auto* own = look ? look->Get<BubbleMachineParticles>() : nullptr;
  // A look without particles blows nothing.
  if (!own) return;
  Object& bubble = Object::Clone(Random::Pick(own->bubblesList)->object(), object().Parent());
  // The position must be set before the copy is made active, because OnEnabled works out the end
  // of the drift from it.
  bubble.SetPosition(bubbleSpawnTransform->Position());
  bubble.SetActive(true);
  Sound("VQ-bubble-machine-shoot");
}

void BubbleController::OnEnabled() {
  // One random time serves both the drift and the burst. A bubble at (0, 1) that drifts by (1, 2)
  // in 3 s bursts as it reaches (1, 3).
  const float lives = Random::Range(2.5f, 5.0f), size = Random::Range(0.5f, 1.1f);
  const Vec3 away(Random::Range(-2.5f, 2.5f), Random::Range(1.5f, 4.0f), 0);
  object().SetLocalScale(Vec3(0.1f));
  Tweens::Scale(object(), Vec3(size), 0.5f).SetEase(Ease::OutBack);
  Tweens::Move(object(), object().Position() + away, lives).SetEase(Ease::OutQuad);
  Tweens::Call(*this, lives, [this] { Burst(); });
}

void BubbleController::OnPointerDown(PointerEvent&) {
  // The pop is heard only for a touch that really bursts the bubble; one that bursts by itself is
  // silent.
  if (!isBurst_) Sounds::SoundsController::PlayShot("VQ-bath-star-pop");
  Burst();
}
void BubbleController::Burst() {
  // The timer and a touch can both get here, and only the first may start the end. A bubble of
  // size 0.8 then swells to 1.0 before it is destroyed.
  if (std::exchange(isBurst_, true)) return;
  picture->sprite = burst;
  Tweens::Scale(object(), object().LocalScale() * 1.25f, 0.12f).OnComplete([this] { object().Destroy(); });
}
