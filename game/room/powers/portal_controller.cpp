/*
 * Opens and closes a portal in time with a dog's animation events, and in the room brings a treat
 * or a ball out of it. Portal turns the events into OpenPortal, ClosePortal and ThrowTreat;
 * PortalController overrides the first two to add the sound and the change between treat and ball.
 * ExecuteSequence chooses the item, and SpawnPortalItem then chains the animations: start,
 * opening, the item itself, closing. The choice is passed along by value, because OpenPortal flips
 * the flag it was read from.
 */
#include "game/room/powers/portal_controller.h"

#include "engine/skeleton/rig_check.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/core/sound/sounds_controller.h"
#include "game/room/toys/mini_ball.h"

REGISTER_COMPONENT(PortalController);
REGISTER_COMPONENT(MapPortalController);

using Sounds::SoundsController;
using State = PetTypes::State;

ASK_FOR_ANIMATIONS([] {
  return engine::AnimationWishes{{"portal", Portal::CLOSED_ANIM},
                                 {"portal", Portal::OPENED_ANIM},
                                 {"portal", Portal::OUT_ANIM},
                                 {"dog", "08sparkle"},
                                 {"cat", "08sparkle"}};
});

// --- opens and closes ---------------------------------------------------------------------------

void Portal::OnEnabled() {
  // PetControl comes from the subclass and may give null; then nothing is subscribed. OnDisabled
  // uses the stored handle to take the callback off again.
  if (AnimationsController* dog = PetControl())
    petEvents_ = dog->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) { HandlePortalEvent(event.name); });
}
void Portal::OnDisabled() {
  if (AnimationsController* dog = PetControl()) dog->RemoveEventHandleCallback(petEvents_);
}

void Portal::HandlePortalEvent(const std::string& event) {
  if (event == OPEN_PORTAL_EVENT_NAME) OpenPortal();
  else if (event == CLOSE_PORTAL_EVENT_NAME) ClosePortal(false);
  else if (event == TREAT_EVENT_NAME) ThrowTreat();
}

void Portal::ClosePortal(bool dontBlend) {
  if (!animControl) return;
  isOpen_ = false;
  // The follower is switched off here as well, since the portal may close before the first pass of
  // the opened animation has done so.
  portalBoneFollower->SetEnabled(false);
  animControl->SetAnimation(CLOSED_ANIM, 0, dontBlend).SetLoop();
}

void Portal::OpenPortal() {
  isOpen_ = true;
  visualContainer->SetLocalPosition(treatSequenceContainerPos);
  portalBoneFollower->SetEnabled(true);
  // Puts the portal at the bone at once, before the opened animation is set.
  portalBoneFollower->UpdateNow();
  animControl->SetAnimation(OPENED_ANIM, 0).SetLoop().SetOnComplete(*this, [this](auto&) { portalBoneFollower->SetEnabled(false); });
}

void Portal::ThrowTreat() {
  // treat and mouth are optional fields, and a treat event without an open portal does nothing.
  if (!isOpen_ || !treat || !mouth) return;
  // Track 1 leaves the opened loop running on track 0.
  animControl->SetAnimation(OUT_ANIM, 1, true);
  // Ends a flight that is still under way, so that two tweens don't move the same treat.
  Tweens::Cancel(*treat);
  treat->SetActive(true);
  treat->SetPosition(visualContainer->Position());
  Tweens::MoveTo(*treat, *mouth, TREAT_FLIGHT).OnComplete([this] { treat->SetActive(false); });
}

// --- in the room --------------------------------------------------------------------------------

void PortalController::OnFirstRun() {
  // Chance decides just the first item; after that OpenPortal alternates.
  shouldPlayTreatSequence_ = Random::Value() <= 0.5f;
  Portal::OnFirstRun();
}

AudioSource* PortalController::Voice() const { return animControl->audioSources.empty() ? nullptr : animControl->audioSources[0].get(); }

void PortalController::ClosePortal(bool dontBlend) {
  // Also needed before Voice(), which uses animControl unchecked.
  if (!animControl) return;  // the scene ends
  Portal::ClosePortal(dontBlend);
  if (SoundsController::instance) SoundsController::instance->StopPlaying(ACTIVE_PORTAL_SOUND, Voice());
}

void PortalController::OpenPortal() {
  // Read before the flag is flipped below. The base class puts the container at the treat place,
  // so the ball place has to be set after it. For a child the answer is false whatever the flag
  // says, yet the flag still flips.
  const bool isTreat = ShouldPlayTreatSequence();
  Portal::OpenPortal();
  if (!isTreat) visualContainer->SetLocalPosition(ballSequenceContainerPos);
  if (SoundsController::instance) SoundsController::instance->PlayOnce(ACTIVE_PORTAL_SOUND, true, Voice());
  shouldPlayTreatSequence_ = !shouldPlayTreatSequence_;
}

void PortalController::ResetSpecialActionController(PetBehaviour& dog) {
  // The portal closes whatever state the dog is in; the lines after the check are for a dog that
  // is really in this action.
  ClosePortal(true);
  if (isBeginning_ || dog.GetCurrentState() != specialActionState) return;  // what the dog did before ends when this begins
  dog.OnActionFinish(false);
  // SpawnBall may have left the ball half grown.
  if (ballController) ballController->ResetScale();
}

// --- something comes out ------------------------------------------------------------------------

void PortalController::ExecuteSequence(PetBehaviour& dog) {
  Log::Message("Execute portal sequence!");
  // Covers the calls up to the preparation animation: a reset that arrives from within them closes
  // the portal but doesn't finish the dog's action.
  isBeginning_ = true;
  dog.SetToIdle(false);
  EnsureCorrectPetRotation();
  const bool isTreat = ShouldPlayTreatSequence();
  const auto& names = dog.animNames.special.portal;
  dog.GetAnimControl()->SetAnimation(isTreat ? names.spawnTreatPreparation : names.spawnBallPreparation, 0, true);
  isBeginning_ = false;
  SpawnPortalItem(isTreat);
}

// Whatever comes out stays within the room.
void PortalController::EnsureCorrectPetRotation() {
  if (!WalkBoundsManager::instance) return;
  const auto [left, right] = WalkBoundsManager::instance->GetXClamp();
  // With limits of -5 and 5, a place at -6 turns the dog to the right and one at 6 to the left;
  // between them it keeps its rotation.
  const float place = spawnPosition->Position().x;
  if (place < left) pet->SetRotation(PetTypes::Rotation::Right);
  else if (place > right) pet->SetRotation(PetTypes::Rotation::Left);
}

void PortalController::SpawnPortalItem(bool isTreat) {
  AnimationsController& body = *pet->GetAnimControl();
  body.SetAnimation(pet->animNames.special.portal.spawnStart, 0).SetOnComplete(*this, [this, isTreat, &body](auto&) {
    OpenPortal();
    const auto& names = pet->animNames.special.portal;
    body.SetAnimation(isTreat ? names.GetRandom() : std::string(names.spawnOpen), 0, true).SetOnComplete(*this, [this, isTreat](auto&) {
      if (!isTreat) SpawnObject();
      ClosePortal(false);
      // After a treat the dog goes idle here. After a ball SpawnObject has already given it
      // something to do.
      if (isTreat) pet->SetToIdle(true);
    });
  });
}

// The large ball needs both the even chance and a fitting place, so the mini ball comes out at
// least about half the time.
void PortalController::SpawnObject() { Random::Value() <= 0.5f && CanSpawnBall() ? SpawnBall() : SpawnMiniBall(); }

bool PortalController::CanSpawnBall() {
  return ballController && ballController->object().IsActiveInHierarchy() &&
         ballController->CanBeMovedWithPortal(*pet, spawnPosition->Position());
}

void PortalController::SpawnBall() {
  ballController->object().SetPosition(spawnPosition->Position());
  ballController->throwableObject->PreparePlacementParamsForKick();  // it falls
  ballController->AssignPetToAction(*pet);
  ballController->ScaleIn(0.35f);
  pet->SetWalkToAction(ballController.get());
}

void PortalController::SpawnMiniBall() {
  Object* made = engine::Templates::Make(miniballPrefab, pet->GetPetContainer());
  MiniBall* ball = made ? made->GetInChildren<MiniBall>() : nullptr;
  // Without a ball to play with the dog would be left with nothing to follow its animation.
  if (!ball) return pet->SetToIdle(true);
  made->SetPosition(spawnPosition->Position());
  made->SetLocalScale(Vec3(miniBallScale));
  ball->InitializeForPortal(*pet);
}
