/*
 * Turns the calls that start, end or interrupt a roll into animations on the dog, a separate ball
 * object, a looping sound and bursts of snow. The curl-up leads by its completion to the rolling
 * loop, and EndRoll leads to the burst. Skeleton events inside those animations time when the ball
 * appears and when the roll counts as over. The state shared by all of this is isRolling, the
 * animation on the dog's track 0 and whether the ball object is active; OnLateFrame brings the
 * three back in line when something else takes over the dog.
 */
#include "game/room/powers/husky_run_controller.h"

#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(HuskyRunController);
REGISTER_COMPONENT(HuskySpecialPower);

// --- coming and going ---------------------------------------------------------------------------

void HuskyRunController::OnCreated() {
  // The first controller keeps the place. A later one does not push it out, and OnEnded clears the
  // place only for the one that holds it.
  if (!instance) instance = this;
}
void HuskyRunController::OnEnded() {
  if (instance.WasSetTo(this)) instance = nullptr;
}

void HuskyRunController::OnFirstRun() {
  petBehaviour->onPetRotation.Add(*this, [this](PetTypes::Rotation rotation) { OnPetRotated(rotation); });
  Dog().AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) { OnEvent(event.name); });
  MeltSnowball();
}

// The drawing is mirrored when the dog turns, and its eyes with it.
void HuskyRunController::OnPetRotated(PetTypes::Rotation rotation) {
  // The eye loop has a track of its own, so changes of the body animation on track 0 do not end
  // it; facing left has to empty it.
  if (rotation == PetTypes::Rotation::Right) Dog().SetAnimation(Names().switchEye, EYE_TRACK).SetLoop();
  else Dog().SetEmptyAnimation(EYE_TRACK, 0);
}

// --- rolling ------------------------------------------------------------------------------------

void HuskyRunController::SetToRoll() {
  // Asking again during a roll must not start the curl-up anew.
  if (std::exchange(isRolling, true)) return;
  Dog().SetAnimation(Names().snowballStart, 0).SetOnComplete(*this, [this](auto&) { OnRollStartComplete(); });
}

void HuskyRunController::OnRollStartComplete() {
  Dog().SetAnimation(Names().snowballRoll, 0).SetLoop().PlaySound(true, AUDIO_SNOWBALL_ROLL);
  // Does nothing if the event in the curl-up has already brought the ball. It is needed when
  // OnLateFrame comes straight here without a curl-up.
  ShowSnowball();
}

void HuskyRunController::EndRoll(std::function<void()> actionBeforeRoll) {
  // isRolling stays true until the snow event of the end animation, so the second test keeps a
  // repeated call from starting the end again. When either test stops the call, actionBeforeRoll
  // is not run.
  if (!isRolling || Shows(Names().snowballEnd)) return;
  if (actionBeforeRoll) actionBeforeRoll();
  Dog().SetAnimation(Names().snowballEnd, 0);
  BurstSnowball(0);
}

void HuskyRunController::ConvertToDrag() {
  // Cleared first, or OnLateFrame could start the roll again once the interaction animation is
  // gone.
  isRolling = false;
  Dog().SetAnimation(Names().snowballUserInteraction, 0).SetOnComplete(*this, [this](auto&) {
    Dog().SetAnimation(petBehaviour->animNames.care.userInteraction, 0).SetLoop();
  });
  BurstSnowball(0.18f);
  // Called directly, because OnEvent lets the snow through only during snowballEnd.
  PlaySnowParticles();
}

void HuskyRunController::OnEvent(const std::string& event) {
  if (event == SNOWBALL_EVENT_NAME && Shows(Names().snowballStart)) ShowSnowball();
  // Both the name and the animation must fit. This is where a normal roll ends: EndRoll only
  // starts the animation.
  if (event != SNOW_PARTICLES_EVENT_NAME || !Shows(Names().snowballEnd)) return;
  isRolling = false;
  PlaySnowParticles();
}

bool HuskyRunController::IsInSnowball() const {
  return Shows(Names().snowballStart) || Shows(Names().snowballRoll) || Shows(Names().snowballEnd) ||
         Shows(Names().snowballUserInteraction);
}

// Whatever else the dog begins to do, it does without the ball. If it then walks on, still rolling, it would slide along on its paws.
void HuskyRunController::OnLateFrame() {
  if (IsInSnowball()) return;
  if (snowball->object().IsActive()) MeltSnowball();
  // Goes straight to the loop, without curling up a second time.
  if (isRolling && petBehaviour->IsPetWalkingOrFlying()) OnRollStartComplete();
}

// --- the ball and its snow ----------------------------------------------------------------------

void HuskyRunController::ShowSnowball() {
  // The event and the end of the curl-up both lead here; the second must not make the ball grow
  // again.
  if (snowball->object().IsActive()) return;
  snowball->object().SetActive(true);
  snowball->SetAnimation("roll", 0, true).SetLoop();
  snowball->SetAnimation("01grow", 1);
}

void HuskyRunController::BurstSnowball(float from) {
  StopSound();
  // The roll may end before the ball has appeared, so it is switched on for the burst. Growth on
  // track 1 is stopped, or it would lie over the burst.
  snowball->object().SetActive(true);
  snowball->StopAnimationOnTrack(1);
  snowball->SetAnimation("burst", 0, from, true).SetOnComplete(*this, [this](auto&) { MeltSnowball(); });
}

void HuskyRunController::MeltSnowball() {
  StopSound();
  snowball->StopAnimationOnTrack(1);
  snowball->object().SetActive(false);
}

void HuskyRunController::StopSound() {
  if (Sounds::SoundsController::instance && !Dog().audioSources.empty())
    Sounds::SoundsController::instance->StopPlaying(AUDIO_SNOWBALL_ROLL, Dog().audioSources.front().get());
}

void HuskyRunController::PlaySnowParticles() {
  const float factor = petBehaviour->GetRotationEnum() == PetTypes::Rotation::Left ? -1 : 1;
  const auto burst = [&](const std::string& prefab, const Object& place) {
    Object* made = engine::Templates::Make(prefab);
    if (!made) return;
    made->SetPosition(place.Position());  // not its rotation: the drawing leans back, snow falls straight down
    if (auto* snow = made->Get<engine::Particles>()) SetVelocity(*snow, factor);
  };
  burst(frontSnowParticlesPrefab, *frontSnowParticlesPos);
  burst(backSnowParticlesPrefab, *backSnowParticlesPos);
}

// It flies the way the dog looks.
void HuskyRunController::SetVelocity(engine::Particles& snow, float factor) const {
  snow.floor = snowCollider;
  // The prefab's drift has to be made for a dog that looks right: 2 stays 2 there and becomes -2
  // to the left.
  snow.drift.x *= factor;
}

// --- standing about -----------------------------------------------------------------------------

bool HuskySpecialPower::TryExecuteSpecialIdle(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  // The upper bound is left out, so the number is 1 to 6. The callback holds pet and body by
  // reference; both must still exist when the animation completes.
  body.SetAnimation(pet.animNames.idle.idleSpecial + std::to_string(Random::Range(1, 7)), 0).SetOnComplete(pet, [&pet, &body](auto&) {
    body.SetAnimation(pet.animNames.idle.idle1, 0).SetLoop();
  });
  return true;
}
