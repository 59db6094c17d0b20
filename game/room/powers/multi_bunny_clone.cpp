/*
 * Runs one bunny of the group, from popping up to vanishing in smoke. Clone copies the pet's look
 * and starts the appearance, which leads into a cycle of running and taunting that its own
 * callbacks keep going. A tap or the exit timer breaks the cycle through
 * ExecuteCloneDisappearActions, which reports to the controller, and DestroyClone removes the
 * object. The tweens are bound to the object, so cancelling on it stops whichever is pending.
 */
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/room/powers/multi_bunny_controller.h"

REGISTER_COMPONENT(MultiBunnyClone);

namespace {
constexpr float kAppearDuration = 0.15f, kBeforeRunning = 0.2f;
constexpr int kAgeTrack = 6;
}  // namespace

// --- like the real one --------------------------------------------------------------------------

void MultiBunnyClone::Clone(PetBehaviour& pet, bool real, MultiBunnyController& controller) {
  isReal = real;
  cam = Camera::Main();
  multiBunnyController = &controller;
  multiplyAnimations.UpdateNames(pet);
  if (rotationTransform && pet.kidAdultStageVisual) rotationTransform->SetLocalScale(pet.kidAdultStageVisual->LocalScale());
  SetSkin(pet);
  SetAge(pet);
  SetColliders(pet);
  PlayAppearSequence();
}

void MultiBunnyClone::SetSkin(PetBehaviour& pet) {
  // Has to come first: the clothes below are added to a skin combined from the one the body wears
  // at that moment.
  animControl->SetSkin(pet.GetSkinName());
  auto* wardrobe = DressUp::DressupController::instance.get();
  if (!wardrobe) return;
  engine::Skeleton& body = animControl->GetSkeletonAnimation()->Pose();
  const auto clothes = pet.GetOriginAttachments();
  wardrobe->LoadAttachments(body, engine::Skeleton::CombineSkins("Default Skin", {body.Skin()}),
                            clothes ? *clothes : std::vector<std::string>{});
}

void MultiBunnyClone::SetAge(PetBehaviour& pet) {
  // The same alpha as the pet's, so that the clone looks just as old.
  animControl->SetAnimation("06age", kAgeTrack).SetLoop().CurrentEntry()->alpha = pet.GetAgeAnimationAlpha();
}

void MultiBunnyClone::SetColliders(PetBehaviour& pet) {
  // Exactly one of the two colliders is on.
  adultColliderGO->SetActive(pet.IsAdult());
  childColliderGO->SetActive(!pet.IsAdult());
}

void MultiBunnyClone::PlayAppearSequence() {
  // Read before it is set to zero, because it is the size the tween grows back to.
  const Vec3 scale = object().LocalScale();
  object().SetLocalScale({0, 0, 0});
  animControl->SetAnimation(APPEAR_ANIM, 0).SetLoop();
  Tweens::Scale(object(), scale, kAppearDuration).OnComplete([this] {
    Tweens::Call(object(), kBeforeRunning, [this] {
      // Taps count only from here on, 0.15 + 0.2 = 0.35 seconds after the start.
      canClick = true;
      RunToRandomPosition();
    });
  });
}

// --- running and teasing ------------------------------------------------------------------------

void MultiBunnyClone::RunToRandomPosition() {
  Vec3 target = object().Position();
  if (WalkBoundsManager::instance) {
    target = WalkBoundsManager::instance->GetRandomWalkTarget(object());
  } else if (cam) {
    const float depth = cam->WorldToScreen(target).z;
    // Without walk bounds, x lies between 3% and 97% of the view's width, measured at the clone's
    // own depth. With no camera either, the target stays where the clone stands.
    target.x = Random::Range(cam->ViewportToWorld({0.03f, 0.5f}, depth).x, cam->ViewportToWorld({0.97f, 0.5f}, depth).x);
    target.z = Random::Range(zWalkRange.x, zWalkRange.y);
  }
  // Whatever the source of the target, the clone keeps its height.
  target.y = object().Position().y;
  MoveToTarget(target);
  runStartTime = Time::Now();
}

void MultiBunnyClone::OnMoveTargetReached() {
  // After a short run it sets off again without a taunt.
  if (Time::Now() - runStartTime <= MIN_TIME_FOR_TAUNT) return RunToRandomPosition();
  const std::string taunt = multiplyAnimations.GetRandom();
  // The taunt's name serves both the sound and the animation, so the two must be named alike.
  soundsPlayer->PlayOnce(SOUND_PREFIX + taunt);
  animControl->SetAnimation(taunt, 0).SetOnComplete(*this, [this](auto&) { RunToRandomPosition(); });
}

// --- found --------------------------------------------------------------------------------------

void MultiBunnyClone::OnPointerDown(PointerEvent&) {
  if (!canClick) return;
  Log::Message(Format("Multi Bunny Clicked! Is real: {0}", isReal));
  // Tells DestroyClone that the smoke has already been shown.
  wasClicked = true;
  ExecuteCloneDisappearActions();
}

// The controller may end all clones in its answer, this one too.
void MultiBunnyClone::ExecuteCloneDisappearActions() {
  canClick = false;
  // Also drops an exit timer still waiting, which would otherwise run all this a second time.
  Tweens::Cancel(object());
  animControl->SetAlpha(0);
  animControl->object().SetActive(false);
  adultColliderGO->SetActive(false);  // it must not catch the taps for the others
  childColliderGO->SetActive(false);
  StopMovement(true);
  DisableObstacle();
  PlaySmokeEffect();
  soundsPlayer->PlayOnce(std::string(SOUND_PREFIX) + CLICK_SOUND);
  // Stays last: the clone may be gone when this returns, so no member may be used after it.
  if (multiBunnyController) multiBunnyController->OnCloneDisappear(isReal);
}

void MultiBunnyClone::PlaySmokeEffect() {
  // A local place, matching the parent that is handed over with it. The real bunny leaves no
  // smoke.
  const Vec3 place = object().LocalPosition() + MultiBunnyController::SMOKE_PLACE;
  if (!isReal) engine::Templates::Make(smokeAnimation, object().Parent(), &place);
}

void MultiBunnyClone::StartCloneExitTimer(float seconds) {
  // Takes the same way out as a tap but leaves wasClicked false.
  Tweens::Call(object(), seconds, [this] { ExecuteCloneDisappearActions(); });
}

void MultiBunnyClone::DestroyClone() {
  Tweens::Cancel(object());
  // The smoke needs the object's place and parent, so it comes before Destroy.
  if (!wasClicked) PlaySmokeEffect();
  object().Destroy();
}
