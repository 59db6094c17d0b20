/*
 * Takes the camera from the kitchen into the bread box and back, and runs the juice scene. Each
 * way joins a smooth move near the box with a hard jump between two distant places, and the cover
 * hides the jump. isInsideBox_ and the two sizes tell a resize which view to fit. Both transitions
 * need the raccoon and the cat to exist, the juice scene the cat, and its colour has to be set
 * before it starts.
 */
#include "game/minigames/find_missing/transition_controller.h"

#include "engine/draw/texture.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/find_missing/cat_controller.h"
#include "game/minigames/find_missing/racoon_controller.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(TransitionController);

// --- the camera -----------------------------------------------------------------------------------

void TransitionController::OnFirstRun() {
  // The way back ends here, so the holder must still stand over the kitchen at this time.
  rest_ = Vec2(cameraHolder->LocalPosition());
  if (insideBox) insideBox->SetActive(false);
  SetupCamSize(engine::Screen::Aspect());
  engine::Screen::onResized.Add(*this, [this] { SetupCamSize(engine::Screen::Aspect()); });
}

// Narrow windows see more from top to bottom, so that all of the width fits.
void TransitionController::SetupCamSize(float aspect) {
  // 0 at 16:9 or wider, 1 at 4:3 or narrower. An aspect of 1.6 is 0.9 of 16:9 and gives 0.1 / 0.25
  // = 0.4, so by default the kitchen's size becomes 5.4 + 0.4 * 2.26 = 6.304.
  const float narrow = Clamp01((1 - aspect / (16.0f / 9)) / 0.25f);
  kitchenSize_ = Lerp(initialCamSize, MAX_INITIAL_CAM_SIZE, narrow);
  boxSize_ = Lerp(insideBoxCamSize, MAX_INSIDE_BOX_CAM_SIZE, narrow);
  // While a tween works on the camera its size is left alone, and only the two stored sizes
  // change.
  if (!Tweens::IsRunning(cam->object())) cam->size = isInsideBox_ ? boxSize_ : kitchenSize_;
}

void TransitionController::MoveCamera(Vec2 to, float size, float seconds) {
  Tweens::MoveLocal(*cameraHolder, {to, cameraHolder->LocalPosition().z}, seconds).SetEase(Ease::InOutQuad);
  Tweens::CameraSize(*cam, size, seconds).SetEase(Ease::InOutQuad);
}
void TransitionController::JumpTo(Vec2 to, float size) {
  // Place and size are tweened on two objects; both tweens must go, or they would pull the camera
  // away again after the jump.
  Tweens::Cancel(*cameraHolder);
  Tweens::Cancel(cam->object());
  cameraHolder->SetLocalPosition({to, cameraHolder->LocalPosition().z});
  cam->size = size;
}
void TransitionController::Fade(float from, float to, float seconds) {
  if (!canvasGroup) return;
  Tweens::Cancel(canvasGroup->object());
  // The start value holds at once, so a fade from 1 already covers a jump made just before it.
  canvasGroup->alpha = from;
  Tweens::GroupAlpha(canvasGroup->object(), to, seconds).SetEase(Ease::InOutQuad);
}

// --- into the box and back ------------------------------------------------------------------------

// Its walls are one large picture, which comes while the camera moves.
static Routine PrepareInside(Ref<Object> box) {
  // With &= each texture is asked on every check, even after one has said no, so they get ready
  // side by side. If the box is gone, the wait ends.
  const auto isReady = [&box] {
    bool areAll = true;
    if (box)
      for (const SpriteRenderer* one : box->GetAllInChildren<SpriteRenderer>(true))
        if (one->sprite) areAll &= one->sprite->texture->PrepareAhead();
    return areAll;
  };
  co_await Until(isReady);
}

Routine TransitionController::TransitionToBox() {
  Sounds::SoundsController::Play("VQ-findMissing-breadbox-transition");
  RacoonController::instance->OpenBreadBox(breadBoxOpenSpeed);
  MoveCamera(enterBoxCamPos, enterBoxCamSize, camMoveDuration);
  // Runs beside the move and is not waited for: the jump comes after camMoveDuration either way.
  engine::Routines::Start(*this, PrepareInside(insideBox));
  co_await Seconds(camMoveDuration);
  if (insideBox) insideBox->SetActive(true);
  JumpTo(insideBoxCamPos, boxSize_);
  isInsideBox_ = true;
  const Vec3 middle(insideBoxCamPos, -1);
  if (!dustParticles.empty()) engine::Templates::Make(dustParticles, nullptr, &middle);
  Fade(1, 0, fadeOutDuration);
  RacoonController::instance->ShowInsideBox();
  CatController::instance->ShowInsideBox();
  co_await Seconds(fadeOutDuration);
}

Routine TransitionController::TransitionOutOfBox() {
  co_await Seconds(delayBeforeExitingBox);
  isInsideBox_ = false;
  RacoonController::instance->HideFromBox(fadeInDuration);
  CatController::instance->HideFromBox(fadeInDuration);
  Sounds::SoundsController::Play("VQ-findMissing-breadbox-transition");
  Tweens::CameraSize(*cam, exitBoxCamSize, fadeInDuration);
  Fade(0, 1, fadeInDuration);
  co_await Seconds(fadeInDuration);
  // The cover has reached its full strength, so the camera can go back to the spot where it went
  // in, and the box can be switched off.
  JumpTo(enterBoxCamPos, enterBoxCamSize);
  if (insideBox) insideBox->SetActive(false);
  Fade(1, 0, 0.2f);
  MoveCamera(rest_, kitchenSize_, camMoveDuration);
  co_await Seconds(camMoveDuration);
  // The routine ends here; the lid starts to close 0.5 s later and takes breadBoxOpenSpeed as its
  // time in seconds.
  Tweens::Call(*this, 0.5f, [this] { RacoonController::instance->CloseBreadBox(breadBoxOpenSpeed); });
}

// --- the juice ------------------------------------------------------------------------------------

float TransitionController::PlayJuicer(const char* animation, bool dontBlend) {
  const float seconds = juicerAnimControl->GetAnimationDuration(animation) / juicerSpeed;
  juicerAnimControl->SetAnimation(animation, 0, dontBlend).SetDuration(seconds);
  return seconds;
}

Routine TransitionController::JuicerSequence() {
  for (const char* slot : {"juice", "drop", "juiceGlass", "running"})
    juicerAnimControl->GetSkeletonAnimation()->Pose().SetSlotColor(slot, juiceColor_);
  const Vec3 glassPlace = glass->Position();
  CatController::instance->PlayJuicerAnimation(juicerSpeed);
  co_await Seconds(PlayJuicer("turnOn"));
  Sounds::SoundsController::Play("VQ-findMissing-juice-machine");
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  // With its delay the glass arrives after 0.9 s by default. Mixing must last at least that long,
  // since the glass is hidden when it ends.
  Tweens::Move(*glass, {glassFillTarget, glassPlace.z}, glassMoveDuration).SetDelay(0.5f).SetEase(Ease::InOutQuad);
  co_await Seconds(PlayJuicer("mixing"));

  CatController::instance->PlayGameWonAnimation();
  glass->SetActive(false);  // the juicer has it now
  co_await Seconds(PlayJuicer("juiceRunning", true));

  glass->SetActive(true);
  juicerAnimControl->SetAnimation("idle", 0).SetLoop();
  if (auto* juice = glassFill ? glassFill->Get<SpriteRenderer>() : nullptr) juice->color = juiceColor_;
  for (const auto* part : {&glassFill, &glassTreat})
    if (*part) (*part)->SetActive(true);
  // Not waited for: the routine ends while the glass is still on its way back.
  Tweens::Move(*glass, glassPlace, glassMoveDuration).SetEase(Ease::InOutQuad);
}

}  // namespace FindMissingObjects
