/*
 * Gives each special platform its own motion and its own answer to the pet by overriding the hooks
 * of PlatformBase. Ships wrap around and act as a row through neighbours_, a cracked platform runs
 * timers from its first landing, the tutorial one stops at x 0 and turns on the hints, and the
 * goal locks input on touch and reports the win on landing. Most overrides still call the base,
 * whose flags they rely on.
 */
#include "game/minigames/jumper/platforms.h"

#include "game/core/sound/sounds_controller.h"
#include "game/minigames/jumper/level_generator.h"
#include "game/minigames/jumper/level_manager.h"
#include "game/minigames/jumper/tutorial_manager.h"

namespace Jumper {

REGISTER_COMPONENT(BasicPlatform);
REGISTER_COMPONENT(SpaceshipPlatform);
REGISTER_COMPONENT(CrackedPlatform);
REGISTER_COMPONENT(TutorialPlatform);
REGISTER_COMPONENT(WinPlatform);

// --- spaceships -----------------------------------------------------------------------------------

// From one point to the other it is as far as the whole row is long, so that they keep their distance for ever.
void SpaceshipPlatform::SetPoints(float spawnStepSize, bool movingLeft) {
  const LevelGenerator& level = *LevelGenerator::instance;
  // The ends are one field width plus one step apart. With bounds of -5 and 5 and a step of 5 they
  // are -8.75 and 6.25, which is 15, or three ships at 5 each.
  leftXPoint_ = level.leftMaxBound + PLATFORM_WIDTH / 2 - spawnStepSize;
  rightXPoint_ = level.rightMaxBound + PLATFORM_WIDTH / 2;
  movingLeft_ = movingLeft;
}

void SpaceshipPlatform::InitializeSpaceship(float spawnStepSize, Environment environment) {
  Initialize(false, environment);
  // The first ship draws the direction for the whole row, so it must be initialized before its
  // neighbours, which copy it.
  SetPoints(spawnStepSize, Random::Range(0, 2) == 0);
  SpawnCoin();
}

void SpaceshipPlatform::InitializeSpaceshipNeighbour(float spawnStepSize, Environment environment, const SpaceshipPlatform& initial) {
  Initialize(false, environment);
  SetPoints(spawnStepSize, initial.movingLeft_);
}

void SpaceshipPlatform::Move(float seconds) {
  const float to = movingLeft_ ? leftXPoint_ : rightXPoint_, back = movingLeft_ ? rightXPoint_ : leftXPoint_;
  // On arrival it is put at the other end in one go instead of gliding back. The direction never
  // changes and target_ isn't used.
  if (Glide(to, Speed(), seconds)) object().SetPosition({back, object().Position().y, 0});
}

void SpaceshipPlatform::OnPlatformTouched() {
  // Read before the base call, which sets the flag.
  const bool first = !wasTouched_;
  PlatformBase::OnPlatformTouched();
  if (!first) return;
  for (const auto& one : neighbours_)
    if (one && one != this) one->DestroySelf();
}

void SpaceshipPlatform::SetSpeedMultiplier(float mult) {
  // The list holds this ship too, so it gets its own multiplier here, and AddNeighbours must come
  // first. The call names the base on purpose: the virtual one would land here again for each
  // ship, without end.
  for (const auto& one : neighbours_)
    if (one) one->PlatformBase::SetSpeedMultiplier(mult);
}

// --- cracked --------------------------------------------------------------------------------------

void CrackedPlatform::OnFirstRun() {
  PlatformBase::OnFirstRun();
  if (Sounds::SoundsController::instance && audioSource) Sounds::SoundsController::instance->AddEffectAudioSource(*audioSource);
  // The sound follows an event inside the animation, so it keeps in step when the crumbling is
  // stretched to fit destroyTimer.
  animControl->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "crumble" && Sounds::SoundsController::instance)
      Sounds::SoundsController::instance->PlayRandomOneShot("VQ-jumper-platform-crumble", audioSource.get());
  });
}

void CrackedPlatform::OnPlatformJumped(Vec2 jumpPoint) {
  // Later landings stop here, before the base can play its landing animation over the crumbling,
  // whose end removes the platform. The timers don't start anew either.
  if (std::exchange(wasJumpedOn_, true)) return;
  PlatformBase::OnPlatformJumped(jumpPoint);
  // With a destroyTimer of 5.5 the clock stops after 5.28 s, the ground gives way at 5.5 s, and
  // the crumbling ends at 6.6 s.
  const float counts = 0.96f * destroyTimer;
  clock->object().SetActive(true);
  clock->SetAnimation("count", 0).SetDuration(counts);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce("VQ-jumper-timer", true, audioSource.get());
  Tweens::Call(*this, counts, [this] { StopClock(); });
  Tweens::Call(*this, destroyTimer, [this] { StartFall(); });
  animControl->SetAnimation("crumble", 0).SetDuration(1.2f * destroyTimer).SetOnComplete(*this, [this](auto&) { DestroySelf(); });
}

void CrackedPlatform::StopClock() {
  clock->object().SetActive(false);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->StopPlaying("VQ-jumper-timer", audioSource.get());
}

// Only the collider goes: the pet drops through while the pieces are still seen falling.
void CrackedPlatform::StartFall() { col->SetEnabled(false); }

void CrackedPlatform::DestroySelf() {
  // The pet may leap off before the time is up, with the clock still ticking.
  StopClock();
  PlatformBase::DestroySelf();
}

// --- the first lesson -----------------------------------------------------------------------------

void TutorialPlatform::SetFirstMoveTarget() {
  // Sets a starting place, not a target, since Move heads for x 0. With a left bound of -5 it
  // starts at -6.25 and needs about 2.1 s at speed 3.
  object().SetPosition({LevelGenerator::instance->leftMaxBound - PLATFORM_WIDTH / 2, object().Position().y, 0});
}

void TutorialPlatform::Move(float seconds) {
  // shouldMove_ stays true while it waits, so reachedCenter_ is what keeps the hints from being
  // enabled on every step.
  if (reachedCenter_ || !Glide(0, speed, seconds)) return;
  reachedCenter_ = true;
  if (TutorialManager::instance) TutorialManager::instance->EnableHints();
}

// --- the goal -------------------------------------------------------------------------------------

void WinPlatform::OnPlatformTouched() {
  // The base isn't called, so the generator's UpdateRow is not run for the goal.
  if (std::exchange(wasTouched_, true)) return;
  shouldMove_ = false;
  LevelManager::instance->InputAllowed = false;
}

void WinPlatform::OnPlatformJumped(Vec2 jumpPoint) {
  PlatformBase::OnPlatformJumped(jumpPoint);
  if (finish) finish->SetAnimation("win", 0).SetOnComplete(*this, [this](auto&) { finish->SetAnimation("idle", 0).SetLoop(); });
  LevelManager::instance->GameWon();
}

void WinPlatform::GoOn() {
  // Lets the next touch count again. target_ is kept, so it glides on towards the same bound;
  // input isn't given back here.
  wasTouched_ = false;
  shouldMove_ = true;
}

}  // namespace Jumper
