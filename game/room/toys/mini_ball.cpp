/*
 * Moves a ball between three states: rolling under physics, drawn towards a pet with physics off,
 * and hidden in a mouth. Being assigned to a pet starts the walk and a routine that keeps
 * correcting its goal; on arrival Course either kicks the ball or takes it. DrawTo switches
 * physics off and LetRoll gives the ball back to it, or destroys it once isInMouth_ is set. A
 * visit cut short goes through ResetObjectMidAction, which must settle both the ball and what the
 * pet holds.
 */
#include "game/room/toys/mini_ball.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/toys/balls_machine_controller.h"
#include "game/room/toys/balls_machine_data.h"

REGISTER_COMPONENT(MiniBall);

using Sounds::SoundsController;

namespace {
float AnySide() { return Random::Value() < 0.5f ? -1 : 1; }
}  // namespace

// --- coming and going ---------------------------------------------------------------------------

void MiniBall::OnFirstRun() {
  // Otherwise the first frame would count the way from the origin as rolling.
  prevPos_ = object().Position();
  if (SoundsController::instance && audioSource) SoundsController::instance->AddEffectAudioSource(*audioSource);
  // A look given before the first run stays.
  if (!look_.Name().empty()) return;
  auto* machine = dynamic_cast<BallsMachineController*>(GetSpecificAction(PetTypes::State::BallsMachine));
  SetAttachment(machine ? machine->GetRandomAttachment() : fallbackAttachment);
}

void MiniBall::OnEnded() {
  if (SoundsController::instance && audioSource) SoundsController::instance->RemoveEffectAudioSource(*audioSource);
  if (ballsMachineController_) ballsMachineController_->RemoveMiniBallFromSpawnedList(*this);
}

void MiniBall::SetAttachment(const DressUp::Attachment& look) {
  look_ = look;
  // A look without attachments is remembered, but the old sprite stays.
  if (look && !look->attachments.empty()) spriteRenderer->sprite = look->attachments.front().sprite;
}

// From a machine that is small on its shelf comes a small ball, which grows all the way down to the floor.
void MiniBall::AnimateScaleIn(float duration) {
  const Vec3 scale = visualTransform->LocalScale();
  const float machine = ballsMachineController_ ? ballsMachineController_->object().LocalScale().x : 1;
  // With a machine at scale 0.5 the ball starts at 0.35 of its size and takes FALLS_FROM_SHELF to
  // grow; with one at scale 1 it starts at 0.7 and takes the given duration.
  visualTransform->SetLocalScale(scale * 0.7f * machine);
  if (machine < 1) Tweens::Scale(*visualTransform, scale, FALLS_FROM_SHELF).SetEase(Ease::InQuad);
  else Tweens::Scale(*visualTransform, scale, duration);
}

void MiniBall::QueueDisappearSequence() {
  Tweens::Call(*this, DURATION_BEFORE_DESTROY, [this] { DisappearAndDestroySelf(); });
}
void MiniBall::DisappearAndDestroySelf() {
  // Several calls may be queued for the same ball; the first one does the work.
  if (std::exchange(isGettingDestroyed_, true)) return;
  // Off the machine's list at once, not only when the shrinking is over.
  if (ballsMachineController_) ballsMachineController_->RemoveMiniBallFromSpawnedList(*this);
  Tweens::Scale(object(), {0, 0, 0}, 0.3f).OnComplete([this] { object().Destroy(); });
}

// --- whose ball it is ---------------------------------------------------------------------------

void MiniBall::InitializeForSpecificPet(PetBehaviour& pet, BallsMachineController* machine) {
  // Null for a ball from a portal, so each use of the machine asks first.
  ballsMachineController_ = machine;
  AssignPetToAction(pet);
}

// The nearest one that is free: the player waits for it.
void MiniBall::InitializeForRandomPet(BallsMachineController* machine) {
  ballsMachineController_ = machine;
  if (auto* pet = Pet::RoomPetBehaviour::GetNearestFree(object().Position())) AssignPetToAction(*pet);
  else QueueDisappearSequence();
}

// On whichever side the pet is.
Vec3 MiniBall::GetActionStartPosition(PetBehaviour& pet) {
  const Vec3 at = object().Position(), offset = pet.IsAdult() ? walkTargetOffset : childKickTargetOffset;
  // The offset is mirrored: for a ball at x 3, a grown pet coming from the left goes to 1.82, one
  // from the right to 4.18. The ball's height is left out, so a bounce does not lift the goal.
  return {at.x + (pet.Position().x >= at.x ? offset.x : -offset.x), offset.y, at.z + offset.z};
}

void MiniBall::AssignPetToAction(PetBehaviour& pet) {
  // The pet must be free of its former activity before this one takes it.
  if (pet.GetCurrentActionController() && pet.GetCurrentActionController() != this) pet.ResetCurrentActionController();
  assignedPet = &pet;
  // So the pet does not push the ball away as it comes close. KickAway and ResetObjectMidAction
  // undo this.
  IgnoreBodyOf(pet, true);
  pet.ChangeActionSequence(*this);
  pet.WalkToTarget(GetActionStartPosition(pet));
  // Started last: the routine ends at once if it finds the pet not walking to an action.
  engine::Routines::Start(Use(pet), FollowBall(pet));
}

Routine MiniBall::FollowBall(PetBehaviour& pet) {
  // Aims anew ten times a second, since the ball may still roll, and ends by itself once the pet
  // arrives or does something else.
  while (pet.GetCurrentState() == PetTypes::State::WalkingToAction) {
    co_await Seconds(0.1f);
    pet.UpdateAgentDestination(GetActionStartPosition(pet));
  }
}

void MiniBall::CancelPetGoingToAction(PetBehaviour* pet) {
  Activity::CancelPetGoingToAction(pet);
  QueueDisappearSequence();
}

void MiniBall::IgnoreBodyOf(PetBehaviour& pet, bool ignore) {
  if (!pet.collidersHolder) return;
  for (Collider* part : pet.collidersHolder->GetAllInChildren<Collider>(true)) engine::Physics::Ignore(*miniBallCollider, *part, ignore);
}

// --- what pets do with it -----------------------------------------------------------------------

Routine MiniBall::KickAway(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& child = pet.animNames.toys.ballsMachine;
  auto* data = pet.Get<BallsMachineData>();
  pet.SetRotationToLookAt(object().Position());
  // Runs beside the clips below: the kick falls when the glide is over, not when a clip ends.
  // Without data the ball stays in its place and is kicked from there.
  DrawTo(pet, data ? data->miniBallChildKickTransform : nullptr, [this, &pet] { KickBall(pet.Position()); });
  co_await Played(body, child.toyKick0);
  co_await Played(body, child.toyKick1);
  // Only after both clips, so that the ball flies off without striking the kicker.
  IgnoreBodyOf(pet, false);
  Leave(pet);
}

Routine MiniBall::TakeAway(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& grown = pet.animNames.toys.ballsMachine;
  auto* data = pet.Get<BallsMachineData>();
  pet.SetRotationToLookAt(object().Position());
  pet.DisableObstacle();
  // At the grab the ball only hides and hands its look to the pet's data. The object must live on,
  // because this routine still runs on it.
  DrawTo(pet, data ? data->miniBallGrabTransform : nullptr, [this, data] {
    isInMouth_ = true;
    visualTransform->SetActive(false);
    if (shadowTransform) shadowTransform->SetActive(false);
    if (data) data->Take(look_);
  });
  co_await Played(body, grown.toy1);
  // From here on the machine no longer has it on its list, though the object lasts until the clip
  // toy2 is over.
  if (ballsMachineController_) ballsMachineController_->RemoveMiniBallFromSpawnedList(*this);
  co_await Played(body, grown.toy2);
  if (data) data->Hold();
  Leave(pet);
  object().Destroy();
}

// Held still by nobody's hand, it is where the pet's first move wants it.
void MiniBall::DrawTo(PetBehaviour& pet, Ref<Object> place, std::function<void()> then) {
  // Physics would pull against the positions set below. LetRoll switches it on again.
  rb->SetKinematic(true);
  const Vec3 from = object().Position();
  const auto glide = [this, from, place](float part) {
    // The place is read anew at each step because it moves with the pet: at part 0.5 the ball is
    // halfway between its start and where the place is now. With no place it stays put, yet what
    // follows still happens.
    if (place) object().SetPosition(Lerp(from, place->Position(), part));
  };
  Tweens::Value(Use(pet), 0.0f, 1.0f, BallsMachineData::MINIBALL_ANIM_DURATION_UNTIL_GRAB, glide).OnComplete(std::move(then));
}

void MiniBall::LetRoll() {
  // A ball in the mouth is hidden and has nothing left to do on the floor.
  if (isInMouth_) object().Destroy();
  else rb->SetKinematic(false);
}

void MiniBall::KickBall(Vec3 from) {
  // First, because a kinematic body would not answer the push.
  LetRoll();
  const float force = Random::Range(3.5f, 6.0f), away = object().Position().x > from.x ? 1 : -1, side = AnySide();
  // With force 4 and the ball to the right of the pet the push is 3 to the right, 4 up and either
  // 0.4 or -2 in depth.
  rb->Push(Vec3(0.75f * away, 1, side > 0 ? 0.1f : -0.5f) * force);
}

// Whoever is taken away while the ball is in the air loses it. Bunnies never let go of theirs.
void MiniBall::ResetObjectMidAction(PetBehaviour& pet) {
  IgnoreBodyOf(pet, false);
  // No pet is coming for it now, so its time starts to run.
  if (!isInMouth_) QueueDisappearSequence();
  LetRoll();  // or vanish
  auto* data = pet.Get<BallsMachineData>();
  if (!isInMouth_ || !data) return;
  // Only the clip toy2 has the ball in the air; a pet stopped in another one after the grab keeps
  // it.
  const bool isInTheAir = pet.GetAnimControl()->GetCurrentAnimationName(0) == pet.animNames.toys.ballsMachine.toy2;
  if (isInTheAir && pet.species != PetTypes::Species::bunny) data->Lose();
  else data->Hold();
}

// --- rolling ------------------------------------------------------------------------------------

void MiniBall::OnPointerDown(PointerEvent&) {
  // A ball that a pet is after, or that still moves at 0.3 or faster, ignores taps, so pushes do
  // not add up.
  if (GameManager::instance->InputShouldBeBlocked() || assignedPet || glm::length(rb->Velocity()) >= 0.3f) return;
  const float force = Random::Range(3.0f, 6.5f);
  // One of four diagonals: force 4 gives 2 to either side, 4 up and 2 in depth, forwards or back.
  rb->Push(Vec3(0.5f * AnySide(), 1, 0.5f * AnySide()) * force);
}

void MiniBall::OnContactBegin(const engine::Contact& contact) {
  // Soft touches, such as the last small hops, make no sound and no vibration.
  if (contact.speed <= 2) return;
  if (SoundsController::instance) SoundsController::instance->PlayOneShot(TOY_MACHINE_BALL_BOUNCE_SOUND, audioSource.get(), 1);
  if (HapticFeedbackController::instance) HapticFeedbackController::instance->Vibrate(HapticDuration::Light, &object());
}

void MiniBall::OnFrame() {
  const Vec3 at = object().Position();
  if (at == prevPos_ || isInMouth_) return;
  const Vec3 way = (at - std::exchange(prevPos_, at)) * Vec3(1, 0, 1);  // a hop turns nothing
  // With rotateSpeed 191, half a unit to the right turns it by -95.5 degrees. Depth adds to the
  // amount, but only x decides the direction.
  visualTransform->SetLocalEuler({25, 0, visualTransform->LocalEuler().z - rotateSpeed * glm::length(way) * engine::Sign(way.x)});
  PlaceShadow();
}

void MiniBall::PlaceShadow() {
  if (!shadowTransform) return;
  const Vec3 at = object().Position();
  shadowTransform->SetPosition({at.x, 0, at.z});
  if (!shadowSpriteRenderer) return;
  // Fainter the higher the ball: with the default values full at height 0.3, 0.2 at 1.5, and never
  // below 0.1. The 0.01 keeps a ball at floor height from dividing by zero.
  shadowSpriteRenderer->color = shadowSpriteRenderer->color.WithAlpha(Clamp(alphaModifier / std::max(at.y, 0.01f), minAlpha, maxAlpha));
}
