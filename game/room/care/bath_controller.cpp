/*
 * Runs a bath as one routine, from climbing in to leaping out, with the sponge as a component of
 * its own. Course waits until the sponge is taken, the pet washes by itself or time runs out; then
 * the pet's and the water's animations run side by side, and Course awaits now one, now the other.
 * The sponge tells it no more than whether it is held, and is sent away through Disable.
 * ResetObject may break in at different stages, and isFull_ tells it whether water has to run out.
 */
#include "game/room/care/bath_controller.h"

#include "game/core/fingers.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/room/care/wet_paws.h"
#include "game/room/decor/decoratables.h"

REGISTER_COMPONENT(BathController);
REGISTER_COMPONENT(BathSponge);

using State = PetTypes::State;
using Rotation = PetTypes::Rotation;

void BathController::OnCreated() {
  ActionWithObject::OnCreated();
  PetNeighbours::isSpongeActive.Answer(*this, [this] { return IsSpongeActive(); });
}

// Also true while the sponge is shrinking away, since Disable switches it off at the end of that.
bool BathController::IsSpongeActive() const { return bathSponge && bathSponge->object().IsActive(); }
void BathController::SetFoam(bool on) {
  if (!bubblesParticleSystem) return;
  bubblesParticleSystem->Stop();  // that of every look
  const auto* looks = bubblesParticleSystem->Get<Decor::DecoratableParticles>();
  if (!on || !looks) return;
  for (const auto& foam : looks->GetCurrentParticles())
    if (foam) foam->Play(false);
}
void BathController::SetTapArea(bool on) {
  if (clickCollider && clickCollider->IsEnabled() != on) clickCollider->SetEnabled(on);
}

namespace {
void WashOffDirt(PetBehaviour& pet) {
  pet.GetAnimControl()->SetEmptyAnimation(3);
  pet.GetAnimControl()->SetAnimation(pet.animNames.dirt.dirt0, 4);
}
}  // namespace

// --- the course of a bath -----------------------------------------------------------------------

Routine BathController::Course(PetBehaviour& pet) {
  auto& bather = dynamic_cast<Pet::RoomPetBehaviour&>(pet);
  AnimationsController& body = *pet.GetAnimControl();
  const CareActivityAnimations& care = pet.animNames.care;
  // Taken before ClimbIn, which hangs the pet on the bath; it is put back here at the end.
  const Vec3 before = pet.Position();

  SetTapArea(false);
  ClimbIn(bather);
  co_await Played(body, care.shower1);
  body.SetAnimation(care.shower2, 0).SetLoop();
  if (bathSponge) Tweens::Call(Use(pet), SPONGE_SHOWN_AFTER, [this] { bathSponge->ShowHand(); });
  // The deadline is fixed once, when this is created: 2.5 + 10 = 12.5 seconds after shower1 has
  // ended. Without a sponge, the pet's own doing or the deadline remains to start the wash.
  const auto begins = [this, &bather, latest = Time::Now() + SPONGE_SHOWN_AFTER + TIME_TO_EXIT_BATH] {
    return bather.IsPerformingNeedAutonomously() || Time::Now() >= latest || (bathSponge && bathSponge->IsClicked());
  };
  co_await Until(begins);

  // A sponge in the player's hand stays until the water of bath3 is in; one left lying goes now.
  if (bathSponge && !bathSponge->IsClicked()) bathSponge->Disable();
  isFull_ = true;
  SetFoam(true);
  WashOffDirt(pet);
  // Not awaited: bath3 below sets the pace, and shower4 loops for as long as that still takes.
  body.SetAnimation(care.shower3, 0).SetOnComplete(Use(pet), [&](auto&) { body.SetAnimation(care.shower4, 0).SetLoop(); });
  SetWater("bath3");
  co_await Played(*animationsController, "bath3");

  if (bathSponge) bathSponge->Disable();
  // The water drains beside the pet's next two animations instead of holding them up.
  engine::Routines::Start(Use(pet), Rinse());
  co_await Played(body, care.shower5);
  co_await Played(body, care.shower6);

  // From here on a reset goes straight to the idle bath and no longer plays bath8.
  isFull_ = false;
  SetFoam(false);
  WashOffDirt(pet);
  LeapOut(pet);
  co_await Played(body, care.shower7);

  if (audioSource) audioSource->Stop();
  SetTapArea(true);
  animationsController->SetAnimation("bathIdle", 0).SetLoop();
  // The follower comes off first, or the bone would go on deciding where the pet is.
  pet.DisableBoneFollower();
  pet.object().SetPosition(before);  // the leap ends there
  Leave(pet);
  if (WetPaws::instance) WetPaws::instance->Follow(pet);
  if (!bather.TutorialFinished()) bather.IncreaseTutorialStep();
  bather.RecheckNeedAfter(State::Bathing);
}

void BathController::ClimbIn(Pet::RoomPetBehaviour& pet) {
  pet.SetRotation(Rotation::Right);
  const std::string climbing = "bath0" + EnumName(pet.species);
  SetWater(climbing.c_str()).SetOnComplete(Use(pet), [this](auto&) { SetWater("bath2").SetLoop(); });
  // Seconds until the pet hangs on the bath, as each species gets over the rim at its own moment:
  // a dog after 0.16, a cat after 0.6.
  const float overTheRim = pet.species == PetTypes::Species::dog ? 0.16f : pet.species == PetTypes::Species::cat ? 0.6f : 0.4f;
  Tweens::Call(Use(pet), overTheRim, [this, &pet] { pet.SetParent(parent.get()); });
  if (!pet.IsPerformingNeedAutonomously() && bathSponge) {
    // Off and on again makes OnEnabled run even if the sponge is still active. That cancels the
    // shrinking, whose end would switch it off in the middle of this bath.
    bathSponge->object().SetActive(false);  // it may still be shrinking away from the bath before
    bathSponge->object().SetActive(true);
  }
  if (bathRenderer) pet.EnableBoneFollower(*bathRenderer, "placeholder");
}

Routine BathController::Rinse() {
  SetWater("bath5");
  co_await Played(*animationsController, "bath5");
  SetWater("bath6");
}

void BathController::LeapOut(PetBehaviour& pet) {
  pet.SetRotation(Rotation::Left);
  animationsController->SetAnimation("bath7" + EnumName(pet.species), 0);
  Tweens::Call(Use(pet), OVER_THE_RIM, [&pet] { pet.ResetParent(); });
}

void BathController::ResetObject() {
  SetFoam(false);
  if (bathSponge) bathSponge->Disable();
  if (audioSource) audioSource->Stop();
  SetTapArea(true);
  const auto rest = [this] { animationsController->SetAnimation("bathIdle", 0).SetLoop(); };
  // The flag is cleared as it is read, so a second reset does not let the water out again.
  if (std::exchange(isFull_, false)) animationsController->SetAnimation("bath8", 0).SetOnComplete(*this, [rest](auto&) { rest(); });
  else rest();  // somebody may just have climbed in
}

// --- the sponge ---------------------------------------------------------------------------------

void BathSponge::OnEnabled() {
  Tweens::Cancel(object());
  // Disable's callback clears this too, but its tween may just have been cancelled above.
  ignoreClicks_ = false;
  // Before OnFirstRun has noted the sponge's place, initialPos_ is still the origin.
  if (started_) object().SetPosition(initialPos_);
  SetActive(hand, false);
  wasTaken_ = false;
  ChangeSpongeScaleIn(0.5f, 1);
}
void BathSponge::OnFirstRun() {
  initialPos_ = object().Position();
  started_ = true;
}

void BathSponge::OnFrame() {
  const Camera* camera = Camera::Main();
  if (!clicked_ || !camera) return;
  if (!Fingers::IsDown(finger_)) return SetClicked(false);  // the release got lost
  const engine::Ray ray = camera->ScreenRay(Fingers::Position(finger_));
  const Vec3 normal = object().Rotation() * Vec3(0, 0, 1);
  // Where the finger's ray meets the plane through the sponge's home, facing as the sponge does.
  // If home lies 10 away along the normal and the slope is 0.8, the ray has to run 12.5.
  const float slope = glm::dot(ray.direction, normal), distance = glm::dot(initialPos_ - ray.from, normal) / slope;
  // A ray along the plane, or a plane behind the camera, gives no usable point, so the sponge is
  // let go.
  if (std::abs(slope) < 1e-6f || distance < 0) return SetClicked(false);
  object().SetPosition(ray.from + ray.direction * distance);
  if (glm::distance(object().Position(), initialPos_) > 4.35f) return SetClicked(false);
  if (Sounds::SoundsController::instance)
    Sounds::SoundsController::instance->PlayOnce("VQ-bath-sponge-brushing", true, spongeAudioSource.get());
}

void BathSponge::OnPointerDown(PointerEvent& event) {
  if (clicked_) return;  // by another finger
  finger_ = event.id;
  SetClicked(true);
}
void BathSponge::OnPointerUp(PointerEvent& event) {
  if (event.id == finger_) SetClicked(false);
}
// Who goes on scrubbing when the sponge has left would push the room about.
static Routine LetViewMoveAfter(int finger) {
  co_await Until([finger] { return !Fingers::IsDown(finger); });
  CameraMovementController::ChangeCanMoveState(true);
}
void BathSponge::SetClicked(bool state) {
  if (ignoreClicks_) return;
  wasTaken_ |= state;
  SetActive(hand, false);
  // The view is held or freed just when the state really changes; Disable and a lost release may
  // report false to a sponge nobody holds.
  if (std::exchange(clicked_, state) != state) {
    // The wait runs on the parent because the sponge may be switched off before the finger lifts.
    if (state) CameraMovementController::ChangeCanMoveState(false);
    else engine::Routines::Start(*object().Parent(), LetViewMoveAfter(finger_));
  }
  if (spongeBubble) {
    Tweens::Cancel(spongeBubble->object());
    Tweens::Alpha(spongeBubble->object(), state ? 0 : 1, 0.5f).SetEase(Ease::OutCubic);
  }
  if (state) return;
  ReturnSpongeToInitialPosIn(0.5f);
  if (spongeAudioSource) spongeAudioSource->Stop();
}
void BathSponge::ChangeSpongeScaleIn(float duration, float targetScale, std::function<void()> then) {
  // Growing starts from almost nothing, shrinking from whatever size it has now.
  if (targetScale > 0) object().SetLocalScale(Vec3(0.001f));
  Tweens::Scale(object(), Vec3(targetScale), duration).SetEase(Ease::OutCubic).OnComplete(std::move(then));
}
void BathSponge::ReturnSpongeToInitialPosIn(float duration) {
  Tweens::Cancel(spongeMoveTweenId_);
  if (started_) spongeMoveTweenId_ = Tweens::Move(object(), initialPos_, duration).SetEase(Ease::OutCubic).Id();
}
void BathSponge::ShowHand() { SetActive(hand, !wasTaken_); }
void BathSponge::Disable() {
  if (!object().IsActive() || ignoreClicks_) return;
  // Has to come before ignoreClicks_ is set, which makes SetClicked return at once: the sponge
  // would stay clicked and the view held.
  SetClicked(false);
  ignoreClicks_ = true;
  ChangeSpongeScaleIn(0.5f, 0, [this] {
    if (started_) object().SetPosition(initialPos_);
    ignoreClicks_ = false;
    object().SetActive(false);
  });
}
