/*
 * Plays the colour and size effects that all parts share, leaving the look and the colouring
 * itself to the subclasses. Colours and times come from DecorController, and without one no effect
 * starts. Each kind of effect keeps the id of its current step, so StopEffects can break it off at
 * any point.
 */
#include "game/room/decor/decoratable.h"

#include "game/room/decor/decor_controller.h"

namespace Decor {

constexpr float PAUSE_BETWEEN_PULSES = 1;

void Decoratable::EnableLockedItemEffect() {
  if (DecorController::instance) SetColor(DecorController::instance->lockedItemEffectColor);
}

void Decoratable::OnSelect() {
  initialScale_ = object().LocalScale();
  PlaySelectionEffect();
}

void Decoratable::ChangeItemTheme(Theme targetTheme, bool useSelectionEffect, bool canBounce) {
  // A saved look can be loaded before the part was ever selected, and a bounce needs a size to
  // return to.
  if (initialScale_ == Vec3(0)) initialScale_ = object().LocalScale();
  currentTheme = targetTheme;
  // Running effects end first, so the new look starts from the neutral colour and the resting
  // size.
  OnDeselect();
  ChangeTheme(targetTheme);
  if (useSelectionEffect) PlaySelectedEffect();
  if (canBounce && useBounceAnim) Bounce();
}

void Decoratable::Bounce() {
  const auto& decor = DecorController::instance;
  if (!decor) return;
  // Half the time goes up and half comes back: with 0.3 and 1.1 it grows to 1.1 times its size in
  // 0.15 seconds and shrinks in another 0.15.
  const float half = decor->selectionEffectDuration * 0.5f;
  Tweens::Cancel(bounceTweenId_);
  bounceTweenId_ = Tweens::Scale(object(), initialScale_ * decor->bounceScaleMult, half)
                       .For(*this)
                       .OnComplete([this, half] { bounceTweenId_ = Tweens::Scale(object(), initialScale_, half).For(*this).Id(); })
                       .Id();
}

void Decoratable::PlaySelectionEffect() {
  if (const auto& decor = DecorController::instance) AnimateColor(decor->selectionEffectColor, decor->selectionEffectDuration);
}
void Decoratable::PlaySelectedEffect() {
  if (const auto& decor = DecorController::instance) AnimateColor(decor->selectedEffectColor, decor->selectedEffectDuration);
}

void Decoratable::AnimateColor(Color targetColor, float duration) {
  Tweens::Cancel(colorEffectTweenId_);
  const auto blend = [this, targetColor](float part) { SetColor(Lerp(Color(), targetColor, part)); };
  // Each step stores its own id over the last. After the way back and the pause PlaySelectedEffect
  // takes over, so the first flash also leads into the pulse. With 0.8 seconds each way and a
  // pause of 1, a pulse repeats every 2.6 seconds.
  colorEffectTweenId_ =
      Tweens::Value(*this, 0, 1, duration, blend)
          .SetEase(Ease::InSine)
          .OnComplete([this, blend, duration] {
            colorEffectTweenId_ =
                Tweens::Value(*this, 1, 0, duration, blend)
                    .SetEase(Ease::InSine)
                    .OnComplete(
                        [this] { colorEffectTweenId_ = Tweens::Call(*this, PAUSE_BETWEEN_PULSES, [this] { PlaySelectedEffect(); }).Id(); })
                    .Id();
          })
          .Id();
}

void Decoratable::StopEffects() {
  Tweens::Cancel(std::exchange(colorEffectTweenId_, 0));
  SetColor(Color());
  // The size is put back only during a bounce. A part that was never selected or changed still has
  // initialScale_ at zero and would vanish.
  if (!Tweens::IsRunning(bounceTweenId_)) return;
  Tweens::Cancel(std::exchange(bounceTweenId_, 0));
  object().SetLocalScale(initialScale_);
}

}  // namespace Decor
